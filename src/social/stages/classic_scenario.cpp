#include "social/stages/classic_scenario.h"

#include "data/permanent_data.h"
#include "data/tables/story.h"
#include "net/http_request.h"
#include "player/my_user_data.h"
#include "player/user_items.h"
#include "player/user_scenarios.h"
#include "ui/popups/panel_popup_1btn_confirm.h"

static constexpr int resetToken = 3100109;  // Items id

static void TellShortage(int missing) {
    auto* const popup = PanelPopup2Buttons::CreateInstance();
    if (!popup) return;
    popup->SetTitle("수량 부족");
    popup->SetLabel1("아래 아이템이 부족합니다.");
    popup->SetResource(Price::OfItem(resetToken, missing));
    popup->SetConfirm("확인");
    popup->ShowPanel();
}

engine::Routine ClassicScenario::AskToReset(int storybookId) {
    const Storybook* const storybook = PermanentData::instance().storybooks[storybookId];
    const engine::Ref<PanelPopup2Buttons> popup = storybook ? PanelPopup2Buttons::CreateInstance() : nullptr;
    if (!popup) co_return;
    const MyUserData& mine = MyUserData::instance();
    const int cost = Util::GetTotalScenarioMissionCount(storybookId) / 3;  // one for each battle
    const auto wants = std::make_shared<bool>(false);
    popup->SetTitle("무극 연의 초기화");
    popup->SetLabel1({"무극 <{0}>을(를) 초기화하시겠습니까?\n진행 정도에 관계없이 아래 수량이 소모됩니다.",
                      storybook->name});
    popup->SetResource(Price::OfItem(resetToken, cost));
    popup->SetYes("확인");
    popup->OnYes.Add([wants] { *wants = true; });
    popup->ShowPanel();
    co_await engine::Until([popup] { return !popup; });
    if (!*wants) co_return;

    const int missing = cost - mine.items->GetItemCount(resetToken);
    if (mine.scenarios->GetAchievedGradesCount(storybookId, EnumData::ScenarioModeLevel::Classic) == 0) {
        PanelPopup1BtnConfirm::ShowPopup("초기화 확인",
                                         "해당 무극 연의는 진행된 내용이 없어 초기화할 수 없습니다.");
        co_return;
    }
    if (missing > 0) {
        TellShortage(missing);
        co_return;
    }
    const Reply reply =
        co_await HttpRequest::SendAndWait("/scenario/ResetClassicScenario", {{"storybook_id", storybookId}});
    if (reply && reply.errorType() == "not enough reset-token items")
        TellShortage(cost - MyUserData::instance().items->GetItemCount(resetToken));
}
