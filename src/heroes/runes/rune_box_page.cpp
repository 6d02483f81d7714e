/*
 * Sells rune boxes for items and shows what came out of them. The page fills a grid with the valid
 * boxes; a row draws its box and passes a press back to the page, which runs the purchase.
 * RunBuying checks payment and space before asking the player, then sends the request and reads
 * the new runes from the inventory by the srls in the reply. Row displays are refreshed both when
 * the player's items change and after a purchase.
 */
#include "heroes/runes/rune_box_page.h"

#include "commerce/boxes/treasure_box_open.h"
#include "core/looks/sprites_lib.h"
#include "core/scene_util.h"
#include "data/tables/items.h"
#include "data/tables/runes.h"
#include "engine/widgets/progress_bar.h"
#include "guild/missions/guild_missions.h"
#include "heroes/runes/rune_requests.h"
#include "net/http_request.h"
#include "player/goods/goods.h"
#include "player/goods/user_boxes.h"
#include "player/goods/user_items.h"
#include "player/goods/user_runes.h"
#include "player/my_user_data.h"
#include "player/user_options.h"
#include "ui/navigation/common_mission_short_cut.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/widget_util.h"

COMPONENT(RuneBoxPage)
COMPONENT(RuneBoxItem)

using EnumData::ShortCutType;

void RuneBoxPage::Describe(engine::ComponentClass& type) {
    type.Operation("OpenDecomposition", &RuneBoxPage::OpenDecomposition);
    type.Operation("OpenComposition", &RuneBoxPage::OpenComposition);
}

void RuneBoxPage::OnEnabled() {
    Util::SetObjectVisible(object().Find("BtnCombine"), UserOptions::instance().runeComposeEnable);
    std::vector<const RuneBoxShop*> boxes;
    for (const RuneBoxShop& box : Rows<RuneBoxShop>())
        if (PermanentDataUtil::isRuneShopValid(box.id)) boxes.push_back(&box);
    // Sorted by type first and by id within a type: (2,5), (1,9), (1,3) become (1,3), (1,9),
    // (2,5).
    std::ranges::sort(boxes, {}, [](const RuneBoxShop* box) { return std::pair(box->boxType, box->id); });
    if (auto* const grid = object().GetInChildren<UIReuseGrid>(true)) grid->ChangeItem(std::move(boxes));
    // Added after the grid has been filled and removed in OnDisabled, so that changed item counts
    // redraw the rows only while the page is enabled.
    Mine().items->deserializeCallback.Add({this, &RuneBoxPage::UpdateBoxes});
}
void RuneBoxPage::OnDisabled() { Mine().items->deserializeCallback.Remove({this, &RuneBoxPage::UpdateBoxes}); }
void RuneBoxPage::UpdateBoxes() {
    // Redraws the existing rows without building the list again, as the set of boxes stays the
    // same.
    if (auto* const grid = object().GetInChildren<UIReuseGrid>(true)) grid->Refresh();
}

// ---- A box

void RuneBoxItem::Describe(engine::ComponentClass& type) {
    type.Operation("BuyOne", &RuneBoxItem::BuyOne);
    type.Operation("BuyEleven", &RuneBoxItem::BuyEleven);
}
void RuneBoxItem::UpdateData(const RuneBoxShop* const& box) {
    m_box = box;
    Util::SetUILabel(object().Find("Name"), box->name);
    Util::SetUILabel(object().Find("Desc"), box->perDesc);
    constexpr int boxesToSureRune = 40;
    // A box the player has never opened may have no entry. Its mileage then counts as 0.
    const auto& opened = (*Mine().treasureBoxes)[box->id];
    const int mileage = opened ? opened->mileage : 0;
    Util::SetUILabel(object().Find("Bonus"), box->bonusDesc);
    Util::SetUILabel(object().Find("Gauge/Value"), {"{0}/{1}", mileage, boxesToSureRune});
    // The bar takes a fraction: a mileage of 10 shows "10/40" and fills a quarter.
    if (auto* const bar = Util::GetSpecificComponent<engine::ProgressBar>(&object(), "Gauge"))
        bar->SetValue(static_cast<float>(mileage) / boxesToSureRune);
    Util::SetUITexture(object().Find("Picture"), SpritesLib::GetShopIcon(box->icon));
    Util::SetUILabel(object().Find("Owned"), {"보유 {0}", Util::GetItemCount(box->needItemId)});
    for (const auto& [button, count] : {std::pair("One", 1), {"Eleven", 11}}) {
        // A missing button leads to null targets for its label and price, and the loop still
        // handles the other one.
        engine::Object* const offer = object().Find(button);
        Util::SetUILabel(offer ? offer->Find("Label") : nullptr, {"{0}개", count});
        Price::OfItem(box->needItemId, PermanentDataUtil::GetRuneBoxPrice(*box, count))
            .Show(offer ? offer->Find("Icon") : nullptr);
    }
}
void RuneBoxItem::Buy(int count) const {
    // The page carries out the purchase, so the routine isn't tied to a row that the grid may give
    // to another box.
    if (auto* const page = object().GetInParents<RuneBoxPage>()) page->Buy(*m_box, count);
}

// ---- Buying a box

static void TellWhatIsMissing(const RuneBoxShop& box, int price) {
    auto* const popup = PanelPopup2Buttons::CreateInstance();
    if (!popup) return;
    popup->SetTitle("수량 부족");
    popup->SetLabel1(box.desc);
    popup->SetResource(Price::OfItem(box.needItemId, price));
    // The box's row says where its price item can be found. With NONE there is nowhere to go, so
    // the popup gets a single button instead of a choice.
    const ShortCutType way{box.getPlace};
    if (way == ShortCutType::NONE) {
        popup->SetConfirm("확인");
    } else {
        popup->SetYes("바로 가기");
        popup->SetCancel("취소");
        // Captures the destination by value, because the button is pressed after this function has
        // returned.
        popup->OnYes.Add([way] { CommonMissionShortCut::ShortCut(way, 0, {.closeAllPanelPopup = true}); });
    }
    popup->ShowPanel();
}

engine::Routine RuneBoxPage::RunBuying(const RuneBoxShop& box, int count) {
    const int price = PermanentDataUtil::GetRuneBoxPrice(box, count);
    // Having exactly the price is enough. The price is that of the whole offer, so for eleven
    // boxes it is looked up once with count 11.
    if (Util::GetItemCount(box.needItemId) < price) {
        TellWhatIsMissing(box, price);
        co_return;
    }
    const UserRuneItems& inventory = *Mine().userRuneItems;
    // Tested for the full count before anything is paid: an offer of eleven needs room for all its
    // runes.
    if (inventory.isInvenMaxAmount(count)) {
        PanelPopup1BtnConfirm::ShowPopup("보패 보유량 초과",
                                         "보패 보유량을 초과하여\n상자를 수령할 수 없습니다.");
        co_return;
    }
    const Item* const souls = Rows<Item>()[box.needItemId];
    const engine::Ref question = PanelPopup2Buttons::CreateInstance();
    // Both are used below without further tests: the item for the question and for the opening
    // picture.
    if (!question || !souls) co_return;
    question->SetTitle("구매");
    question->SetLabel2({"{0} {1}개로 {2} {3}개를\n구매하시겠습니까?", souls->name, price, box.name, count});
    question->SetYes("수령");
    question->SetCancel("취소");
    question->ShowPanel();
    // Nothing has been spent up to here, so declining simply ends the routine.
    if (!co_await WaitForYes(question)) co_return;

    const Reply reply =
        co_await HttpRequest::SendAndWait("/rune/openRuneBox", {{"boxId", box.id}, {"openCount", count}});
    if (RuneUtil::ShowResponseError(reply)) co_return;
    // Position of the guaranteed rune in the reply's list. The default -1 matches no index, so
    // then no rune is marked.
    const int sure = reply.body().Get("fixedTierIndex", -1);
    const auto srls = reply.body().Object("gainedItems").Get("runeSrls", std::vector<std::uint64_t>());
    TreasureBoxOpen::Results results;
    // The inventory is held by reference, so it is searched in its state after the reply. Runes
    // not found are skipped, but i still counts them: with index 10, the eleventh srl is marked
    // even if an earlier one was left out.
    for (std::size_t i = 0; i < srls.size(); ++i)
        if (inventory[srls[i]])
            results.push_back({.srl = srls[i],
                               .type = TreasurePurchasePopup::TreasureBoxItemType::Rune,
                               .isSure = static_cast<int>(i) == sure});
    if (!results.empty()) TreasureBoxOpen::Show({SpritesLib::GetItemTexture(souls), box.boxEffect}, results);
    // The boxes count towards the guild mission even if there was nothing to present. Manually
    // leaves the sending to the Flush that follows.
    GuildMissions::OnUpdateMission(EnumData::GuildMissionCheckType::GET_TREASURE_BOX_ANY, count,
                                   GuildMissions::FlushType::Manually);
    GuildMissions::Flush();
    // The mileage shown in the rows comes from the box data, not from the items, so the items'
    // callback alone isn't relied on to redraw it.
    UpdateBoxes();
}
