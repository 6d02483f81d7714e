/*
 * Leads the player through two dialogues of the classic mode: resetting a storybook for tokens,
 * and opening boxes for stamps. Each runs as a routine that shows a popup, lets the button
 * callbacks note the choice in a shared variable, and sends its request only once the popup is
 * gone. The server decides in the end, and its refusal for want of items ends in the same shortage
 * popup as the check made here.
 */
#include "social/stages/classic_scenario.h"

#include "commerce/boxes/treasure_box_open.h"
#include "core/client_const.h"
#include "core/looks/sprites_lib.h"
#include "data/tables/story.h"
#include "net/http_request.h"
#include "player/goods/user_items.h"
#include "player/missions/user_scenarios.h"
#include "player/my_user_data.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/popups/panel_popup_3buttons.h"
#include "ui/popups/panel_popup_center_text.h"

static constexpr int resetToken = ClientConst::ScenarioClassicResetItemID;

static void TellShortage(int itemId, int needed) {
    auto* const popup = PanelPopup2Buttons::CreateInstance();
    if (!popup) return;
    popup->SetTitle("수량 부족");
    popup->SetLabel1("아래 아이템이 부족합니다.");
    // The popup gets the whole amount needed, not the part that is missing.
    popup->SetResource(Price::OfItem(itemId, needed));
    popup->SetConfirm("확인");
    popup->ShowPanel();
}

engine::Routine PanelPopupResetClassicScenario::Show(int storybookId) {
    const Storybook* const storybook = Rows<Storybook>()[storybookId];
    const engine::Ref<PanelPopup2Buttons> popup = storybook ? PanelPopup2Buttons::CreateInstance() : nullptr;
    if (!popup) co_return;
    const MyUserData& mine = Mine();
    // one token for each battle of the storybook
    const int cost = Util::GetTotalScenarioMissionCount(storybookId) / 3;
    // Shared with the callback, which runs while this routine is waiting. It stays false when the
    // popup is closed in another way, and that counts as a no.
    const auto wants = std::make_shared<bool>(false);
    popup->SetTitle("무극 연의 초기화");
    popup->SetLabel1({"무극 <{0}>을(를) 초기화하시겠습니까?\n진행 정도에 관계없이 아래 수량이 소모됩니다.",
                      storybook->name});
    Price price = Price::OfItem(resetToken, cost);
    price.owned.reset();  // a question tells only the price
    popup->SetResource(price);
    popup->SetYes("확인");
    popup->OnYes.Add([wants] { *wants = true; });
    popup->ShowPanel();
    // The reference becomes empty when the popup is gone, so this one wait covers both an answer
    // and a plain closing.
    co_await engine::Until([popup] { return !popup; });
    if (!*wants) co_return;

    // Without a grade in the classic mode there is nothing to reset, so the routine ends before
    // any token is spent.
    if (mine.scenarios->GetAchievedGradesCount(storybookId, EnumData::ScenarioModeLevel::Classic) == 0) {
        PanelPopup1BtnConfirm::ShowPopup("초기화 확인",
                                         "해당 무극 연의는 진행된 내용이 없어 초기화할 수 없습니다.");
        co_return;
    }
    // Spares a request that would be refused anyway.
    if (Util::GetItemCount(resetToken) < cost) {
        TellShortage(resetToken, cost);
        co_return;
    }
    const Reply reply =
        co_await HttpRequest::SendAndWait("/scenario/ResetClassicScenario", {{"storybook_id", storybookId}});
    // The server counts the tokens itself. The comparison needs exactly this text; a reply without
    // an error needs no message here.
    if (reply && reply.errorType() == "not enough reset-token items") TellShortage(resetToken, cost);
}

// ---- Boxes for stamps

engine::Routine PanelPopupClassicStampBox::Show() {
    const auto& boxes = Rows<StoryStampBox>();
    const StoryStampBox *const one = boxes[ClientConst::ScenarioClassicStampBoxID_1],
                               *const ten = boxes[ClientConst::ScenarioClassicStampBoxID_10];
    const engine::Ref<PanelPopup3Buttons> popup = one && ten ? PanelPopup3Buttons::CreateInstance() : nullptr;
    if (!popup) co_return;
    // Null means that neither box was picked. The callbacks store a pointer to the row of the
    // table, so the request and the shortage text use the same box.
    const auto chosen = std::make_shared<const StoryStampBox*>(nullptr);
    popup->SetTitle("구매");
    popup->SetLabel2("무극 모드의 인장을 사용해 인장 상자를 열 수 있습니다.");
    popup->SetButton2("열기", Price::OfItem(one->needItemId, one->needItemCount));
    popup->SetButton3("열기", Price::OfItem(ten->needItemId, ten->needItemCount));
    popup->Btn2Pressed.Add([chosen, one] { *chosen = one; });
    popup->Btn3Pressed.Add([chosen, ten] { *chosen = ten; });
    popup->ShowPanel();
    co_await engine::Until([popup] { return !popup; });
    if (!*chosen) co_return;

    const StoryStampBox& box = **chosen;
    // The stamps aren't counted beforehand here; a shortage shows in the reply.
    const Reply reply = co_await HttpRequest::SendAndWait("/storybookReward/openStoryStampBox",
                                                          {{"story_stamp_box_id", box.id}});
    if (!reply) co_return;
    if (reply.success()) {
        TreasureBoxOpen::Results results;
        reply.With("gainedItems").Read("gainedItems", results);
        // The look follows the number of results: a single one gets the icon and effect of the
        // small box, several those of the box for ten.
        const StoryStampBox& opened = results.size() == 1 ? *one : *ten;
        if (!results.empty())
            TreasureBoxOpen::Show({SpritesLib::GetShopIcon(opened.icon), opened.boxEffect}, results);
    } else if (reply.errorType().find("not enough needItemCount") != std::string::npos) {
        // The text is searched for inside the error, so the server may add details around it.
        TellShortage(box.needItemId, box.needItemCount);
    } else {
        PanelPopupCenterText::Show("무극모드 상자 열기에 실패했습니다.", 1);
    }
}
