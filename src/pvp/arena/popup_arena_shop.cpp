/*
 * Sells heroes and bonuses for the coins of a run. Show loads the offers before there is a popup:
 * RequestShopItems fetches the existing ones, or lets SendOpenShop draw new ones and send them to
 * the server. UpdateUI then builds the rows and calls OnSelectItem, which marks the selected one
 * and fills the card through UpdateRightUI. Refresh and Purchase share m_request, so a tap on
 * either button does nothing while one of them runs. m_selected is an index into the shop's items,
 * and the rows carry that index as their name.
 */
#include "pvp/arena/popup_arena_shop.h"

#include "core/battle/random_generater.h"
#include "core/client_const.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sprites_lib.h"
#include "core/scene_util.h"
#include "core/texts/number_util.h"
#include "data/job_util.h"
#include "data/passive_util.h"
#include "data/tables/arena.h"
#include "data/tables/items.h"
#include "data/tables/jobs.h"
#include "data/tables/units.h"
#include "engine/widgets/grid.h"
#include "net/http_request.h"
#include "net/plugin_manager.h"
#include "player/contests/user_arena_units.h"
#include "player/contests/user_arenas.h"
#include "player/missions/common_missions_distribution.h"
#include "player/missions/user_achievements.h"
#include "player/my_user_data.h"
#include "player/units/user_units.h"
#include "pvp/arena/arena_shop_picks.h"
#include "pvp/arena/arena_shows.h"
#include "pvp/arena/arena_synergy.h"
#include "pvp/arena/arena_util.h"
#include "pvp/arena/popup_arena_units_info.h"
#include "ui/construction.h"
#include "ui/popups/consuming_popups.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/popups/popup_question.h"
#include "ui/widget_util.h"
#include "ui/widgets/goods/item_ui.h"
#include "ui/widgets/heroes/special_state_ui.h"

COMPONENT(PopupArenaShop)

using EnumData::GoodsType;

// The type also decides which table saleId belongs to: ArenaPreset for a hero, ArenaGetBonus for
// anything else.
static bool IsHero(const UserArenaShopItem& item) {
    return item.saleType == EnumData::ArenaPresetType::Preset;
}
static const ArenaLevel* LevelNow() {
    const auto level = Mine().userArenas->GetCurrentArenaLevel();
    return level ? level->GetPd() : nullptr;
}
// The hero that is for sale, with all passives that he will have.
static ArenaUnitEntry HeroOf(const UserArenaShopItem& item, const ArenaPreset& preset) {
    // Works on a copy, so the offer itself keeps just the passives that were drawn for it.
    ArenaUnitEntry hero = item.saleDetail;
    hero.passives = PermanentDataUtil::GetPresetPassives(preset, item.saleDetail.passives);
    return hero;
}
static std::string_view BonusName(const ArenaGetBonus& bonus) {
    if (const Item* const treasure = Rows<Item>()[bonus.treasure]) return treasure->name;
    const ArenaPassiveList* const passive = Rows<ArenaPassiveList>()[bonus.passive];
    return passive ? Util::GetPassiveName(passive->passive, passive->value) : Text();
}

void PopupArenaShop::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("OnRefreshButton", &PopupArenaShop::OnRefreshButton);
    type.Operation("OnPurchaseButton", &PopupArenaShop::OnPurchaseButton);
    type.Operation("OnPromotionButton", &PopupArenaShop::OnPromotionButton);
}

// ---- Loading the offers

void PopupArenaShop::Show() { HttpRequest::instance().StartRoutine(Open()); }
// Runs on HttpRequest, since there is no popup yet that could carry the routine. The popup is
// created only if the offers were loaded.
engine::Routine PopupArenaShop::Open() {
    if (!co_await RequestShopItems()) co_return;
    if (auto* const popup = Util::InstantiateOnUIRoot<PopupArenaShop>(PrefabsLib::popupArenaShop()))
        popup->ShowPanel();
}

engine::RoutineOf<bool> PopupArenaShop::RequestShopItems() {
    const auto run = Mine().userArenas->GetCurrentArenaInfo();
    // The shop has to have been opened for the level that the run is on now; one from another
    // level gives false.
    if (!run || !LevelNow() || run->openShopLevel != run->curLevel) co_return false;
    // Without offers there is nothing to fetch, so new ones are drawn and sent.
    if (run->shopItemCnt < 1) co_return co_await SendOpenShop();
    co_return ArenaUtil::CheckHttpResponse(co_await HttpRequest::SendAndWait("/arena/getShopItems", {}));
}

engine::RoutineOf<bool> PopupArenaShop::SendOpenShop() {
    // The client draws the offers and reports them. LevelNow() must not be null here, and the ids
    // of the heroes in the run go into the draw.
    const auto picks =
        ArenaShopPicks::Make(*LevelNow(), Mine().userArenaUnits->GetUnitIds(),
                             [](int least, int limit) { return RandomGenerater::Next(least, limit, true); });
    if (!picks) co_return false;
    const auto orNone = [](const char* name, const auto& list) {
        return list.empty() ? RequestArgument(name, json::value()) : RequestArgument(name, list);
    };
    const Reply reply = co_await HttpRequest::SendAndWait(
        "/arena/openShop", {orNone("preset_data", picks->heroes), orNone("bonus_data", picks->bonuses)});
    co_return ArenaUtil::CheckHttpResponse(reply);
}

// ---- The list of offers

void PopupArenaShop::ShowPanelImpl() {
    // UpdateUI is registered to redraw the list whenever this callback fires; the direct call
    // after it fills the list for the first time.
    Mine().userArenas->deserializeCallback.Add({this, &PopupArenaShop::UpdateUI});
    UpdateUI();
}

void PopupArenaShop::UpdateUI() {
    const auto run = Mine().userArenas->GetCurrentArenaInfo();
    const ArenaLevel* const level = LevelNow();
    engine::Object* const list = object().Find("List/Scroll View/Grid");
    if (!run || !level || !list) return;
    Util::SetUILabel(object().Find("Coin/Value"), Util::Commify(run->coin));
    // Shows how many refreshes are left: a limit of 3 with 1 used gives 2/3.
    Util::SetUILabel(
        object().Find("Bottom/BtnRefresh/Label"),
        {"새로 고침 ({0}/{1})", level->shopRefreshLimit - run->shopRefreshCnt, level->shopRefreshLimit});
    Extensions::DeleteChild(*list);
    for (int i = 0; i < run->shopItemCnt; ++i) {
        const auto& item = (*Mine().userArenaShopItems)[i];
        // A missing item leaves no row, so a row's position can differ from its shop index. That's
        // why the row is named after i, and why the click captures i.
        if (!item) continue;
        engine::Object* const row = Util::InstantiateOn(
            IsHero(*item) ? PrefabsLib::popupArenaShopPresetItem() : PrefabsLib::popupArenaShopBonusItem(),
            list, {.targetName = std::to_string(i)});
        if (!row) continue;
        const engine::Callback<void()> select{this, [this, i] { OnSelectItem(i); }};
        IsHero(*item) ? UpdateUnitItemUI(*row, *item) : UpdateBonusItemUI(*row, *item, select);
        Util::SetUILabel(row->Find("Price/Value"), ArenaUtil::CoinColor(item->cost),
                         Util::Commify(item->cost));
        Util::SetObjectVisible(row->Find("Dim"), item->purchased);
        Util::ReplaceButtonClick(row, select);
    }
    if (auto* const layout = list->Get<engine::Grid>()) layout->Reposition();
    // The rebuilt rows have lost their mark, and the selected offer may have been sold, so the
    // selection is applied again.
    OnSelectItem(m_selected);
}

void PopupArenaShop::UpdateUnitItemUI(engine::Object& row, const UserArenaShopItem& item) const {
    const Unit* const unit = Rows<Unit>()[item.saleDetail.unitId];
    const ArenaPreset* const preset = Rows<ArenaPreset>()[item.saleId];
    const JobType* const job = unit ? Rows<JobType>()[unit->jobType] : nullptr;
    if (!unit || !preset || !job) return;
    // The face uses the skin of the player's own hero of this kind, or 0 if he has none.
    const auto& own = Mine().units->GetUserUnitFromID(unit->id);
    const bool isSpecial = preset->group > ArenaUtil::highestCommonGroup;
    Util::SetUITexture(row.Find("Face"),
                       SpritesLib::GetFaceTextureByUnitIdAndSkinItemId(unit->id, own ? own->skinItemId : 0));
    Util::SetUISprite(row.Find("Frame"), isSpecial ? "goldFrame" : "silverFrame");
    Util::SetUILabel(row.Find("Name"), isSpecial ? engine::Color{1, 0.86f, 0.3f} : engine::Color(),
                     unit->name);
    if (auto* const kind = Util::GetSpecificComponent<ArenaSynergyTypeUI>(&row, "Type"))
        kind->SetSynergyType(unit->arenaSynergy);
    Util::SetUILabel(row.Find("Cost"), {"{0}", Util::GetArenaUnitCost(*unit, LevelNow()->unitLevel)});
    Util::SetUILabel(row.Find("Job"), {"{0} · {1}", LocalizedText(preset->presetName).Build(),
                                       LocalizedText(job->name).Build()});
}

void PopupArenaShop::UpdateBonusItemUI(engine::Object& row, const UserArenaShopItem& item,
                                       const engine::Callback<void()>& select) const {
    const ArenaGetBonus* const bonus = Rows<ArenaGetBonus>()[item.saleId];
    if (!bonus) return;
    Util::SetUILabel(row.Find("Name"), BonusName(*bonus));
    engine::Object* const treasure = row.Find("Item");
    Util::SetObjectVisible(treasure, bonus->treasure > 0);
    if (auto* const icon = treasure ? treasure->GetInChildren<ItemUI>(true) : nullptr) {
        icon->SetItem(bonus->treasure);
        // The icon takes clicks of its own, so it gets the same callback as the row. It's copied,
        // as the parameter is only a reference and the click comes after this method has returned.
        icon->OnClickHandler = [select](ItemUI&) { select(); };
    }
    engine::Object* const passive = row.Find("Passive");
    // Treasure and passive exclude each other: with a treasure, given is null even if the bonus
    // names a passive as well.
    const ArenaPassiveList* const given =
        bonus->treasure > 0 ? nullptr : Rows<ArenaPassiveList>()[bonus->passive];
    if (PassiveUI* const icon = passive ? ArenaUtil::ShowPassive(*passive, given) : nullptr) {
        icon->SetIsTreasurePassive(bonus->tier > 1);
        icon->OnClickCallback = [select](SpecialStateUI&) { select(); };
    }
}

// ---- The selected offer

void PopupArenaShop::OnSelectItem(int shopIndex) {
    // Set even if no row has this index; UpdateRightUI hides the card if there is no such item
    // either.
    m_selected = shopIndex;
    const engine::Object* const list = object().Find("List/Scroll View/Grid");
    for (int i = 0; list && i < list->childCount(); ++i)
        Util::SetObjectVisible(list->Child(i)->Find("Select"),
                               list->Child(i)->name() == std::to_string(shopIndex));
    UpdateRightUI();
}

void PopupArenaShop::UpdateRightUI() const {
    const auto& item = (*Mine().userArenaShopItems)[m_selected];
    const ArenaLevel* const level = LevelNow();
    engine::Object* const detail = object().Find("Detail");
    Util::SetObjectVisible(detail, item != nullptr);
    if (!detail || !item || !level) return;
    // saleId is looked up in one table only, so at most one of the two pointers is set and at most
    // one card is visible.
    const ArenaPreset* const preset = IsHero(*item) ? Rows<ArenaPreset>()[item->saleId] : nullptr;
    const ArenaGetBonus* const bonus = IsHero(*item) ? nullptr : Rows<ArenaGetBonus>()[item->saleId];
    engine::Object *const heroCard = detail->Find("Hero"), *const bonusCard = detail->Find("Bonus");
    Util::SetObjectVisible(heroCard, preset != nullptr);
    Util::SetObjectVisible(bonusCard, bonus != nullptr);
    if (heroCard && preset) {
        // What was drawn tells this offer from others, and comes first on the card.
        const ArenaUnitEntry hero = HeroOf(*item, *preset);
        ArenaUnitEntry shown = hero;
        // The default passives stand first and are moved to the end: with two defaults, A B C
        // becomes C A B. The list must hold at least as many passives as there are defaults. hero
        // keeps the old order for the popup below.
        std::ranges::rotate(shown.passives, shown.passives.begin() + preset->defaultPassive.size());
        ArenaUtil::ShowHeroCard(*heroCard, *preset, shown, *level);
        Util::ReplaceButtonClick(heroCard->Find("Face"),
                                 [hero, level] { ArenaUtil::ShowArenaUnitInfoPopup(hero, *level); });
    }
    if (bonusCard && bonus) ArenaUtil::ShowBonusCard(*bonusCard, *bonus);
    Util::SetObjectVisible(detail->Find("Sold"), item->purchased);
    Util::SetUILabel(detail->Find("Sold/Label"), preset ? "이미 합류한 장수입니다."
                                                 : bonus && bonus->treasure > 0 ? "이미 구입한 보물입니다."
                                                                                : "이미 구입한 효과입니다.");
    Util::SetObjectVisible(detail->Find("BtnPurchase"), !item->purchased);
    Util::SetUILabel(detail->Find("BtnPurchase/Icon/Label"), ArenaUtil::CoinColor(item->cost),
                     Util::Commify(item->cost));
}

void PopupArenaShop::OnPromotionButton() { PopupArenaUnitsInfo::Show(true); }

// ---- New offers, and buying

void PopupArenaShop::OnRefreshButton() {
    if (!m_request.IsRunning()) m_request = StartRoutine(Refresh());
}
engine::Routine PopupArenaShop::Refresh() {
    const auto run = Mine().userArenas->GetCurrentArenaInfo();
    const ArenaLevel* const level = LevelNow();
    if (!run || !level) co_return;
    // Tested before the payment, so the player isn't asked to pay for a refresh that the limit
    // rules out. With a limit of 3 the fourth is refused.
    if (run->shopRefreshCnt >= level->shopRefreshLimit) {
        PanelPopup1BtnConfirm::ShowPopup("새로고침 불가", "더 이상 교체할 수 없습니다");
        co_return;
    }
    if (!co_await ConsumingGoodsPopupController::WaitForPayment(
            {.title = "새로고침", .text = "새로운 호송 마차를 불러들입니다.", .button = "예"},
            {{GoodsType::Gold, level->shopRefreshCost}}))
        co_return;
    // A refresh takes two requests: this one has it granted and charged, and SendOpenShop then
    // delivers the new offers.
    const Reply reply = co_await HttpRequest::SendAndWait("/arena/refreshShop", {{"arena_srl", run->srl}});
    if (!ArenaUtil::CheckHttpResponse(reply)) co_return;
    if (const int cost = reply.body().Get("cost", 0); cost > 0)
        PluginManager::TrackCommodity(GoodsType::Gold, "무장전 상점 새로고침", cost, true);
    // The old index would point to an unrelated new offer, so the first one is selected before
    // UpdateUI redraws the list.
    m_selected = 0;
    if (co_await SendOpenShop()) UpdateUI();
}

void PopupArenaShop::OnPurchaseButton() {
    const auto& item = (*Mine().userArenaShopItems)[m_selected];
    // Purchase takes the pointer by value, so it keeps the offer that was tapped, although the
    // reference here leads into the shop's items.
    if (item && !item->purchased && !m_request.IsRunning()) m_request = StartRoutine(Purchase(item));
}
engine::Routine PopupArenaShop::Purchase(ItemPointer item) {
    const auto run = Mine().userArenas->GetCurrentArenaInfo();
    // Kept for the show at the end, so that it uses the level on which the purchase began.
    const auto level = Mine().userArenas->GetCurrentArenaLevel();
    const Unit* const unit = IsHero(*item) ? Rows<Unit>()[item->saleDetail.unitId] : nullptr;
    const ArenaGetBonus* const bonus = IsHero(*item) ? nullptr : Rows<ArenaGetBonus>()[item->saleId];
    const Item* const coin = Rows<Item>()[ClientConst::ArenaCoinItemId];
    // Either unit or bonus is set from here on, so the code below may use bonus whenever unit is
    // null.
    if (!run || !level || !coin || (!unit && !bonus)) co_return;
    if (!ArenaUtil::CheckCoins(item->cost)) co_return;
    const std::string price = Util::Commify(item->cost);
    const LocalizedText text =
        unit ? LocalizedText("{0} {1}개로 {2}을(를) 합류시킵니다.", coin->name, price, unit->name)
             : LocalizedText("{0} {1}개로 {2}을(를) 구입합니다.", coin->name, price, BonusName(*bonus));
    if (!co_await PopupQuestion::Ask({.title = unit                  ? "장수 합류"
                                               : bonus->treasure > 0 ? "보물 구입"
                                                                     : "효과 구입",
                                      .text = text,
                                      .yes = "예",
                                      .no = "아니오"}))
        co_return;
    // Copied before the request, so the achievement counts the price that the player agreed to
    // even if the item changes with the reply.
    const int cost = item->cost;
    const Reply reply = co_await HttpRequest::SendAndWait("/arena/purchaseShopItem",
                                                          {{"arena_srl", run->srl}, {"index", item->index}});
    if (!ArenaUtil::CheckHttpResponse(reply)) co_return;
    // Reached only after the server has accepted the purchase. The list is redrawn first, then the
    // spent coins are counted and the new hero or bonus is shown.
    UpdateUI();
    Mine().achievements->OnUpdateAchievement(EnumData::AchievementCheckType::ARENA_USE_COIN, 0, cost);
    CommonMissionsDistribution::CheckMissions();
    unit ? ArenaUtil::ShowSelectedUnit(unit->id, *level, {}) : ArenaUtil::ShowSelectedBonus(bonus->id, {});
}
