/*
 * Lets the player turn the cards of an opened time box and keep one of them. Show checks the box,
 * turns its choices into cards for the base class and opens the scene. Once the cards are turned,
 * OnAllOpen offers the choice, Select records it in m_selected, and DecideBox sends it to the
 * server. The index of a card is also the index of its entry in the box's timeBoxDecideList, so
 * both must keep the same order.
 */
#include "commerce/time_boxes/time_box_open.h"

#include "commerce/time_boxes/time_box_util.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sprites_lib.h"
#include "data/tables/time_boxes.h"
#include "net/http_request.h"
#include "player/goods/goods.h"
#include "player/my_user_data.h"
#include "ui/construction.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/popups/popup_get_reward.h"
#include "ui/reward_grid.h"
#include "ui/widget_util.h"

COMPONENT(TimeBoxOpen)

using TreasurePurchasePopup::TreasureBoxItemType;
using TreasurePurchasePopup::TreasureBoxResult;

static TreasureBoxResult CardOf(const UserTimeBox& box, const TimeBoxDecide& decide) {
    const TimeBoxDecide replacement = TimeBoxUtil::GetReplaceItem(box.seasonId, decide);
    // Goods have no item of their own in the choice, so their type is turned into an item id, and
    // the count comes from goodsValue instead of itemAmount.
    return {.id = decide.IsGoodsReward() ? Util::GoodTypeToItemID(decide.goodsType) : decide.itemId,
            .count = decide.IsGoodsReward() ? decide.goodsValue : decide.itemAmount,
            .type = TreasureBoxItemType::Item,
            .replaceItemId = replacement.itemId,
            .replaceItemCount = replacement.itemAmount,
            .cardTier = decide.cardTier};
}

void TimeBoxOpen::Describe(engine::ComponentClass& type) {
    TreasureBoxOpen::Describe(type);
    type.Operation("DecideBox", &TimeBoxOpen::OnDecide);
}

bool TimeBoxOpen::Show(int slotIndex) {
    const auto box = Mine().userTimeBoxes->GetBoxByIndex(slotIndex);
    // Tested before anything is created, so a refusal leaves no scene behind.
    if (!box || !box->timeBoxPd() || box->timeBoxDecideList.empty()) return false;
    auto* const scene = Util::InstantiateOnUIRoot<TimeBoxOpen>(PrefabsLib::timeBoxOpen());
    if (!scene) return false;
    scene->m_box = box;
    Results cards;
    for (const TimeBoxDecide& decide : box->timeBoxDecideList) cards.push_back(CardOf(*box, decide));
    scene->Fill({SpritesLib::GetCompetitionBoxTexture(box->timeBoxPd()->icon), box->timeBoxPd()->boxEffect},
                cards);
    for (engine::Object* const card : scene->Cards())
        Util::SetUILabel(card->Find("Front/Replaced/Label"), "중복 보상");
    Util::SetObjectVisible(scene->object().Find("Bonus"), !box->timBoxFixedRewards.empty());
    Util::AddRewardUI(scene->object().Find("Bonus/Grid"), box->timBoxFixedRewards,
                      {.scale = 0.9f, .depth = 2});
    scene->ShowPanel();
    return true;
}

void TimeBoxOpen::OnAllOpen() {
    TreasureBoxOpen::OnAllOpen();
    const auto cards = Cards();
    // A single card needs no choice and is selected at once. With more cards, BtnClose stays
    // disabled until Select has run.
    if (cards.size() == 1) return Select(0);
    Util::SetButtonEnable(object().Find("BtnClose"), false);
    Util::SetObjectVisible(object().Find("Choose"), true);
    for (int i = 0; i < static_cast<int>(cards.size()); ++i) {
        engine::Object* const button = cards[static_cast<std::size_t>(i)]->Find("Choose");
        Util::SetObjectVisible(button, true);
        // The index is captured by value, so a button still passes its own number after the loop
        // has ended.
        Util::ReplaceButtonClick(button, {this, [this, i] { Select(i); }});
    }
}

// May run again while the panel is open, so the player can change their mind. With three cards and
// index 1, card 1 shows "Chosen" and cards 0 and 2 show "Choose".
void TimeBoxOpen::Select(int index) {
    m_selected = index;
    const auto cards = Cards();
    // "Choose" covers the whole card. Without it, a tap on the picture of the chosen one tells more of it.
    for (int i = 0; i < static_cast<int>(cards.size()); ++i) {
        const engine::Object& card = *cards[static_cast<std::size_t>(i)];
        Util::SetObjectVisible(card.Find("Chosen"), cards.size() > 1 && i == index);
        Util::SetObjectVisible(card.Find("Choose"), cards.size() > 1 && i != index);
    }
    Util::SetButtonEnable(object().Find("BtnClose"), true);
}

engine::Routine TimeBoxOpen::DecideBox() {
    if (m_selected < 0) co_return;
    JsonWriter decide;
    // The request carries the chosen entry itself, written as JSON, and not its index.
    m_box->timeBoxDecideList[static_cast<std::size_t>(m_selected)].Serialize(decide);
    const Reply reply = co_await HttpRequest::SendAndWait(
        "/timebox/decideTimeBox", {{"open_box_index", m_box->index}, {"decide", decide.text()}});
    if (reply.failed()) PanelPopupCenterText::Show("보상 획득에 실패했습니다. 다시 시도해 주세요.", 1);
    if (reply.errorType() == "timeBoxStatusError") ClosePanel();  // there is nothing to choose any more
    // After other errors the panel stays open with its selection, so that the player can try
    // again.
    if (!reply.success()) co_return;
    TimeBoxDecide replacement;
    // The reply names a replacement if the server gave something else for the chosen card. An
    // itemId of 0 counts as none, and then no reward popup follows.
    if (reply.packet().Find("replaceItem")) replacement.Read(reply.packet().Object("replaceItem"));
    ClosePanel();
    if (replacement.itemId != 0)
        Util::ShowGetRewardPopup({RewardInfo::CreateItemInfo(replacement.itemId, replacement.itemAmount)},
                                 {});
}
