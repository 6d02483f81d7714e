/*
 * Draws random effects for a treasure and lets the player settle the result, for enhancement
 * effects and for the special effect of crafted treasures. Both pages share one flow: a treasure
 * is taken, Run collects the consent and the number of draws, the server makes the draw, and
 * Decide opens the popup with the results. Each UpdateUI drops a treasure that has left the
 * inventory, fills the widgets and ends with OfferUndecided, which looks for a draw left
 * unfinished. A place is an index of an enhancement effect on one page and a fixed constant on the
 * other.
 */
#include "heroes/treasures/effect_pages.h"

#include "core/build.h"
#include "core/client_const.h"
#include "core/outside_pages.h"
#include "data/passive_util.h"
#include "data/tables/items.h"
#include "data/treasure_passives.h"
#include "data/treasure_workshop.h"
#include "heroes/treasures/enhance_page.h"
#include "heroes/treasures/panel_treasure_craft.h"
#include "heroes/treasures/popup_treasure_create_passive_list.h"
#include "heroes/treasures/popup_treasure_effect_result.h"
#include "heroes/treasures/popup_treasure_enhance_passive_list.h"
#include "net/http_request.h"
#include "player/goods/goods.h"
#include "player/goods/user_treasures.h"
#include "player/missions/common_missions_distribution.h"
#include "player/missions/user_achievements.h"
#include "player/my_user_data.h"
#include "player/user_daily_counts.h"
#include "ui/popups/consuming_popups.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/button_dim.h"
#include "ui/widgets/goods/item_ui.h"
#include "ui/widgets/heroes/special_state_ui.h"

COMPONENT(TreasurePassiveChangePage)
COMPONENT(TreasureSocketPage)

using EnumData::GoodsType;
using Toast = PanelPopupCenterText;

// ---- Effects in general

void EffectPage::Clear() {
    // Goes through the virtual Take, so that TreasurePassiveChangePage resets its place along with
    // the treasure.
    Take(nullptr);
    // Allows one new search for unfinished draws. The flag starts as false, so nothing is offered
    // before the first Clear.
    m_looksForUndecided = true;
}
engine::Routine EffectPage::Choose(Treasure treasure) {
    // Has to be read before Take, which changes what IsChosen compares with. PlaySwap needs the
    // former treasure for the same reason.
    const bool isGivenBack = IsChosen(treasure->srl);
    PlaySwap(m_treasure, treasure);
    Take(isGivenBack ? nullptr : treasure);
    workshop().UpdateChoice();
    Toast::Show(isGivenBack ? "보물이 해제되었습니다." : "보물이 선택되었습니다.", 2);
    co_return;
}

void EffectPage::OfferUndecided() {
    // The order matters: while a decision is open the flag isn't touched and the search stays due.
    // Otherwise it is used up here, even when nothing is found, so later refreshes don't ask again
    // until Clear.
    if (m_isDeciding || !std::exchange(m_looksForUndecided, false)) return;
    for (const Treasure& treasure : GetItems()) {
        const auto place = GetUndecided(*treasure);
        if (!place) continue;
        // Stops at the first unfinished treasure of the current list. The callback holds copies of
        // the treasure and the place, since the loop's variables are gone when the player
        // confirms.
        PanelPopupConfirm::ShowPopup(
            "알림",
            "강화 효과 부여를 완료하지 않은 보물이 존재합니다.\n확인을 누르시면 효과 선택으로 이동합니다. ",
            {.onConfirm = {this, [this, treasure, place] {
                               // The treasure is taken first, so that the page behind the popup
                               // shows the one being decided on.
                               Take(treasure);
                               Decide(treasure, *place);
                           }}});
        return;
    }
}
void EffectPage::Decide(const Treasure& treasure, int place) {
    // Set before the refresh, because UpdateUI ends with OfferUndecided, which could otherwise
    // offer this very draw again. The callback resets it ahead of its own refresh.
    m_isDeciding = true;
    workshop().UpdateChoice();
    PopupTreasureEffectResult::Show(treasure, place, {this, [this, treasure] {
                                                          m_isDeciding = false;
                                                          CheckWearer(*treasure);
                                                          workshop().UpdateChoice();
                                                      }});
}

// Lets the player pick a number of draws on a slider and waits for the answer. The functions for
// text and price are called again at each move: at 100 per draw, position 3 shows 300, and a yes
// returns 3. Cancelling gives 0, and so does a popup that couldn't be created, so callers need one
// check.
engine::RoutineOf<int> EffectPage::AskCount(LocalizedText title, engine::Callback<LocalizedText(int)> textOf,
                                            std::function<Price(int)> priceOf) {
    constexpr int most = 5;
    const engine::Ref popup = PanelPopup2Buttons::CreateInstance();
    if (!popup) co_return 0;
    // Shared between this routine and the slider's handler. It starts at 1 like the slider, so a
    // yes without a move means one draw.
    const auto chosen = std::make_shared<int>(1);
    popup->SetTitle(title);
    popup->SetSlider({.min = 1, .max = most, .value = 1}, 0, 0, textOf(1));
    popup->SetPurchase("부여", priceOf(1));
    popup->SetCancel("취소");
    popup->OnSlider.Add([chosen, textOf, priceOf, popup](int count) {
        *chosen = count;
        popup->SetLabel1(textOf(count));
        popup->UpdatePurchase(priceOf(count));
    });
    popup->ShowPanel();
    co_return co_await WaitForYes(popup) ? *chosen : 0;
}

// ---- Effects by enhancement

void TreasurePassiveChangePage::Describe(engine::ComponentClass& type) {
    type.Operation("ShowTreasurePassiveList", &TreasurePassiveChangePage::ShowTreasurePassiveList);
    type.Operation("ProbabilityInformationClicked",
                   &TreasurePassiveChangePage::ProbabilityInformationClicked);
}

std::vector<LocalizedText> TreasurePassiveChangePage::GetTiers() const {
    return TreasureEnhancePage::GetAllTiers();
}
UserItems::List TreasurePassiveChangePage::GetItems() const {
    UserItems::List treasures = TreasureEnhancePage::GetTreasures(tier);
    // Place 0 is the least a treasure needs here; without it there is nothing to draw for.
    std::erase_if(treasures, [](const Treasure& each) { return !each->CheckEnhancePassiveUnlocked(0); });
    return treasures;
}
std::optional<int> TreasurePassiveChangePage::GetUndecided(const UserItem& treasure) const {
    // Compared with zero because index 0 is a real place; a negative index means that no draw is
    // waiting.
    return treasure.suggestedEnhancePassiveIndex < 0 ? std::optional<int>()
                                                     : treasure.suggestedEnhancePassiveIndex;
}
// Keeps m_place in step with the treasure. A waiting draw at index 1 selects place 1; an index of
// -1 becomes place 0 through max; no treasure, or one with place 0 closed, gives -1.
void TreasurePassiveChangePage::Take(Treasure treasure) {
    m_place = treasure && treasure->CheckEnhancePassiveUnlocked(0)
                  ? std::max(treasure->suggestedEnhancePassiveIndex, 0)
                  : -1;
    // Comes last, as the move empties the parameter that the lines above read.
    EffectPage::Take(std::move(treasure));
}

// The first tap on an open place selects it, and a tap on the selected one shows its effect.
// Closed places don't react.
void TreasurePassiveChangePage::SelectEnhancePassive(int place) {
    if (!m_treasure) return Toast::Show("선택된 보물이 없습니다.", 2);
    if (!m_treasure->CheckEnhancePassiveUnlocked(place)) return;
    if (m_place == place)
        return PopupTreasureEffectResult::ShowEffect(place, m_treasure->GetDBEnhancePassiveId(place));
    m_place = place;
    workshop().UpdateChoice();
}
void TreasurePassiveChangePage::ShowTreasurePassiveList() {
    if (m_treasure) PopupTreasureEnhancePassiveList::Show(*m_treasure->itemInfo);
}

void TreasurePassiveChangePage::ProbabilityInformationClicked() { Util::ShowTreasureProbability(); }

void TreasurePassiveChangePage::UpdateUI() {
    // Take is used rather than a plain reset, so that m_place becomes -1 as well and the offers
    // don't show the price of a vanished choice.
    if (m_treasure && !(*Mine().items)[m_treasure->srl]) Take(nullptr);
    ShowTreasure(object().Find("Treasure"), m_treasure);
    Util::SetUILabel(object().Find("Name"),
                     m_treasure
                         ? LocalizedText("+{0} {1}", m_treasure->dbEnhanceLevel(), m_treasure->itemInfo->name)
                         : LocalizedText("보물을 선택해 주세요."));
    ButtonDim::Toggle(object().Find("BtnTreasurePassiveList"), !m_treasure);
    Util::SetObjectVisible(object().Find("Btn_Infomation"),
                           Util::IsValidCountryCode(EnumData::CountryCode::JPN));
    constexpr engine::Color open, closed{0.5f, 0.5f, 0.5f};
    for (int place = 0; place < ClientConst::maxTreasureEnhancePassive; ++place) {
        engine::Object* const row = object().Find("Effects/" + std::to_string(place));
        if (!row) continue;
        const int unlockLevel = Util::GetTreasurePassiveUnlockLevel(place);
        const bool isOpen = m_treasure && m_treasure->CheckEnhancePassiveUnlocked(place);
        // Gives three states for the labels below: closed, open with an effect (id above 0), and
        // open but still empty (id 0). The effect's id is asked for open places alone.
        const int id = isOpen ? m_treasure->GetDBEnhancePassiveId(place) : 0;
        if (auto* const icon = row->GetInChildren<EnhancePassiveUI>(true)) {
            isOpen ? icon->UpdateUI(id) : icon->SetDim();
            // The icon gets no action of its own; the row's click, set at the end of the loop,
            // handles the place.
            icon->SetClickHandler({});
        }
        Util::SetUILabel(row->Find("Title"), {"LV {0} {1}", unlockLevel, "강화 효과"});
        Util::SetUILabel(row->Find("Name"), isOpen ? open : closed,
                         !isOpen  ? LocalizedText("LV {0} {1}", unlockLevel, "강화 필요")
                         : id > 0 ? LocalizedText(Util::GetTreasureEnhancePassiveName(id))
                                  : LocalizedText());
        Util::SetUILabel(row->Find("Desc"), isOpen ? open : closed,
                         !isOpen  ? LocalizedText("비활성")
                         : id > 0 ? Util::GetTreasureEnhancePassiveDesc(id, true)
                                  : LocalizedText("활성화"));
        Util::SetObjectVisible(row->Find("Select"), m_place == place);
        // The click is replaced and not added, since this runs at every refresh and handlers would
        // pile up.
        Util::ReplaceButtonClick(row, {this, [this, place] { SelectEnhancePassive(place); }});
    }
    OfferUndecided();
}

WorkshopPage::Offer TreasurePassiveChangePage::GetOffer() const {
    // Free draws come before paid ones, as in Run, so the button and the request agree.
    const int free = Mine().dailyCounts->GetFreeChangePassiveCount();
    if (free > 0) return {{"무료 부여 ({0}회)", free}};
    // The check for a negative place keeps -1 from being used as an index into the costs; the
    // price is then 0.
    return {"부여",
            {{GoodsType::Silver, m_place < 0 ? 0 : ClientConst::treasureEnhancePassiveSetCost[m_place]}}};
}
std::optional<WorkshopPage::Offer> TreasurePassiveChangePage::GetTicketOffer() const {
    return OfferForItems("효과 선택", ClientConst::treasureEnhancePassiveTicketId,
                         m_place < 0 ? 0 : ClientConst::treasureEnhancePassiveSetCostTicket[m_place]);
}

// Reports one obtained effect: the achievement counts treasures from highTier up, while the
// missions are checked for any tier. Both ways through Run below call it.
static void CountEffect(const UserItem& treasure) {
    if (treasure.itemInfo->tier >= TreasureWorkshop::highTier)
        Mine().achievements->OnUpdateAchievement(EnumData::AchievementCheckType::DO_ENHANCE_EFFECT_TIER_67, 0,
                                                 1);
    CommonMissionsDistribution::CheckMissions();
}

engine::Routine TreasurePassiveChangePage::Run(bool withTickets) {
    // Copies, because the selection may change while the popups and the request are waited for.
    // The rest of the routine works with what was chosen at the start.
    const Treasure treasure = m_treasure;
    const int place = m_place;
    // Also guards the cost tables below, which are indexed with the place.
    if (!treasure || place < 0) {
        Toast::Show(treasure      ? "선택된 효과가 없습니다."
                    : withTickets ? "보물을 선택해 주세요."
                                  : "재료 아이템이 부족합니다.",
                    1.6f);
        co_return;
    }
    if (withTickets) {
        if (Util::GetItemCount(ClientConst::treasureEnhancePassiveTicketId) <
            ClientConst::treasureEnhancePassiveSetCostTicket[place]) {
            Toast::Show("강화 효과 선택권이 부족합니다.", 1.6f);
            co_return;
        }
        // With tickets the player picks an effect instead of drawing one, so neither AskCount nor
        // Decide is involved. The callback therefore does the wearer check, the counting and the
        // refresh itself.
        PopupSelectTreasurePassive::Show(treasure, place, {this, [this, treasure] {
                                                               CheckWearer(*treasure);
                                                               CountEffect(*treasure);
                                                               workshop().UpdateChoice();
                                                           }});
        co_return;
    }

    // A free draw is made one at a time: with 3 free ones left the request still asks for 1. The
    // slider belongs to paid draws.
    int count = 1;
    if (const int free = Mine().dailyCounts->GetFreeChangePassiveCount(); free > 0) {
        if (!co_await Ask(
                "강화 효과 부여",
                {"무료로 강화 효과를 부여합니다.\n(오늘 남은 무료 강화 효과 부여 횟수 : {0} 회)", free},
                "부여"))
            co_return;
    } else {
        const int price = ClientConst::treasureEnhancePassiveSetCost[place];
        count = co_await AskCount(
            "강화 효과 부여",
            [place](int draws) {
                return LocalizedText("LV {0} 강화 효과를 {1}번 부여합니다.",
                                     Util::GetTreasurePassiveUnlockLevel(place), draws);
            },
            [price](int draws) { return Price(GoodsType::Silver, price * draws); });
        // Zero means cancelled, and nothing has been sent yet.
        if (count == 0) co_return;
        // The price has been agreed to: only missing silver is talked about.
        if (Util::GetOwnedGoods(GoodsType::Silver) < price * count &&
            !co_await ConsumingGoodsPopupController::WaitForPayment({.title = "강화 효과 부여",
                                                                     .text = "강화 효과를 부여합니다.",
                                                                     .button = "부여",
                                                                     .skipStartingPopup = true},
                                                                    {{GoodsType::Silver, price * count}}))
            co_return;
    }
    // The request carries no price and no mark for a free draw, just the treasure, the place and
    // the count.
    const Reply reply = co_await HttpRequest::SendAndWait(
        "/Item/changeEnhancePassive",
        {{"srl", treasure->srl}, {"passiveIndex", place}, {"requestCount", count}});
    if (!reply.success()) co_return;
    // Counted once per accepted request, before the player decides: five draws in one request are
    // reported as one.
    CountEffect(*treasure);
    Decide(treasure, place);
}

// ---- Special effects of crafted treasures

void TreasureSocketPage::Describe(engine::ComponentClass& type) {
    type.Operation("OnPassiveListButton", &TreasureSocketPage::OnPassiveListButton);
}
void TreasureSocketPage::OnPassiveListButton() { PopupTreasureCreatePassiveList::Show(m_treasure.get()); }

// Searches backwards from the treasure to the recipe that results in it. Null without a treasure
// or when no recipe makes it, so callers must check.
const CraftTreasure* TreasureSocketPage::Recipe() const {
    return m_treasure ? Rows<CraftTreasure>().First(&CraftTreasure::resultTreasure, m_treasure->id) : nullptr;
}
LocalizedText TreasureSocketPage::GetDescription() const {
    return m_treasure ? "(2/2) 연마석을 사용하여 무작위 특수효과를 부여합니다."
                      : "(1/2) 특수효과를 부여할 보물을 선택하세요.";
}
UserItems::List TreasureSocketPage::GetItems() const {
    return Mine().items->GetItemWithTreasureType(EnumData::TreasureType::HERO_OWNED, TreasureWorkshop::tiers);
}
std::optional<int> TreasureSocketPage::GetUndecided(const UserItem& treasure) const {
    const auto& socket = Mine().treasureSockets->GetSocketByItemSrl(treasure.srl);
    // A previous effect other than 0 marks a draw that still awaits a decision. The constant takes
    // the role of the place, because the effect isn't one of the enhancement indexes.
    return socket && socket->prevPassiveId != 0 ? std::optional(PopupTreasureEffectResult::socket)
                                                : std::optional<int>();
}

void TreasureSocketPage::UpdateUI() {
    if (m_treasure && !(*Mine().items)[m_treasure->srl]) Take(nullptr);
    ShowTreasure(object().Find("Treasure"), m_treasure);
    Util::SetUILabel(object().Find("Name"), m_treasure ? LocalizedText(m_treasure->itemInfo->name)
                                                       : LocalizedText("보물을 선택해 주세요."));
    const CraftTreasure* const recipe = Recipe();
    // True implies a recipe, which lets the lines below read it without another check.
    const bool hasBook = recipe && Util::GetItemCount(recipe->recipe) > 0;
    if (auto* const icon = object().Find("Recipe")->GetInChildren<ItemUI>(true))
        icon->SetItem(hasBook ? recipe->recipe : 0);
    Util::SetUILabel(object().Find("Recipe/Name"), hasBook ? LocalizedText(Rows<Item>()[recipe->recipe]->name)
                                                   : m_treasure ? LocalizedText("비법서가 없습니다")
                                                                : LocalizedText());
    // Without a treasure the lookup uses id 0. A missing socket is handled in the next line, where
    // it leads to effect id 0.
    const auto& socket = Mine().treasureSockets->GetSocketByItemSrl(m_treasure ? m_treasure->srl : 0);
    const CraftTreasurePassive* const effect = Rows<CraftTreasurePassive>()[socket ? socket->passiveId : 0];
    if (auto* const icon = object().Find("Effect")->GetInChildren<EnhancePassiveUI>(true)) {
        icon->UpdateWithPassiveListId(effect ? effect->passiveListId : 0);
        // Captures the id by value, so the handler doesn't depend on the local pointer; 0 stands
        // for no effect.
        icon->SetClickHandler([id = effect ? effect->id : 0] {
            PopupTreasureEffectResult::ShowEffect(PopupTreasureEffectResult::socket, id);
        });
    }
    Util::SetUILabel(object().Find("Effect/Name"),
                     effect ? LocalizedText(Util::GetPassiveNameByList(effect->passiveListId))
                            : LocalizedText("부여된 효과 없음"));
    // without a description the name is centred beside the icon
    if (engine::Object* const name = object().Find("Effect/Name"))
        name->SetLocalPosition({name->localPosition().x, effect ? 15.0f : 0.0f, 0});
    Util::SetUILabel(object().Find("Effect/Desc"),
                     effect ? Util::GetPassiveDescByList(effect->passiveListId, true) : LocalizedText());
    OfferUndecided();
}

WorkshopPage::Offer TreasureSocketPage::GetOffer() const {
    const CraftTreasure* const recipe = Recipe();
    // The cost shown is for one draw; Run multiplies it by the number chosen on the slider.
    return OfferForItems("부여", TreasureWorkshop::stone, recipe ? recipe->passiveStoneCount : 0);
}

engine::Routine TreasureSocketPage::Run(bool) {
    const Treasure treasure = m_treasure;
    const CraftTreasure* const recipe = Recipe();
    // Needs no return of its own: Recipe gives null without a treasure, so the next check ends the
    // routine.
    if (!treasure) Toast::Show("보물을 선택해 주세요.", 1.6f);
    if (!recipe) co_return;
    // The book must be owned for drawing too, and not just for making the treasure.
    if (Util::GetItemCount(recipe->recipe) == 0) {
        PanelPopupConfirm::ShowPopup("알림", "비법서가 없습니다.");
        co_return;
    }
    const int price = recipe->passiveStoneCount;
    // Checks the stones for a single draw before the slider opens, and the total after it. At 10
    // stones per draw, an owner of 25 passes here, but 3 draws need 30 and stop at the second
    // check.
    if (!HasStones(price)) co_return;
    const int count = co_await AskCount(
        "특수효과 부여",
        [](int draws) { return LocalizedText("무작위 특수효과를 {0}번 부여합니다.", draws); },
        [price](int draws) { return Price::OfItem(TreasureWorkshop::stone, price * draws); });
    if (count == 0 || !HasStones(price * count)) co_return;
    const Reply reply = co_await HttpRequest::SendAndWait(
        "/item/changeTreasureSocketPassive", {{"item_srl", treasure->srl}, {"requestCount", count}});
    // After a failure the page stays as it is, with the treasure still selected.
    if (reply.success()) Decide(treasure, PopupTreasureEffectResult::socket);
}
