/*
 * Lets the player take one thing from each of the current level's offers, the run's first heroes
 * included. UpdateUI finds the offer to show from how many decisions the level already holds, so
 * the popup keeps no progress of its own. A card's button leads through Pick to SelectSupply,
 * which sends the choice; after a good reply UpdateUI runs again, directly or once the gain has
 * been shown, and moves to the next offer or closes. Picking and refreshing share m_request, so
 * one of them runs at a time.
 */
#include "pvp/arena/popup_arena_supply.h"

#include "core/looks/prefabs_lib.h"
#include "data/job_util.h"
#include "data/tables/arena.h"
#include "data/tables/units.h"
#include "heroes/details/panel_unit_tree_info.h"
#include "net/http_request.h"
#include "net/plugin_manager.h"
#include "player/contests/arena_own_data.h"
#include "player/contests/user_arenas.h"
#include "player/missions/common_missions_distribution.h"
#include "player/missions/user_achievements.h"
#include "player/my_user_data.h"
#include "pvp/arena/arena_shows.h"
#include "pvp/arena/arena_util.h"
#include "pvp/arena/popup_arena_stage_info.h"
#include "pvp/arena/popup_arena_units_info.h"
#include "ui/construction.h"
#include "ui/popups/consuming_popups.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/widget_util.h"

COMPONENT(PopupArenaSupply)

using EnumData::GoodsType;

// Anything that isn't an array counts as an empty list. The result is a view into the JSON value,
// which has to outlive it.
static std::span<const json::value> ListOf(const json::value& list) {
    return list.is_array() ? std::span(list.get_array()) : std::span<const json::value>();
}

void PopupArenaSupply::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("OnRefreshButton", &PopupArenaSupply::OnRefreshButton);
    type.Operation("OnCommandButton", &PopupArenaSupply::OnCommandButton);
    type.Operation("OnStageInfoButton", &PopupArenaSupply::OnStageInfoButton);
}

PopupArenaSupply* PopupArenaSupply::Show() {
    auto* const popup = Util::InstantiateOnUIRoot<PopupArenaSupply>(PrefabsLib::popupArenaSupply());
    if (!popup) return nullptr;
    popup->ShowPanel();
    // With nothing left to choose this closes the panel at once, so it has to follow ShowPanel;
    // the caller then still gets the pointer to the popup.
    popup->UpdateUI();
    return popup;
}

// Whether this step of the stage offers special heroes or bonuses.
static bool IsSpecial(const UserArenaLevel& level, int step) {
    const ArenaStage* const stage = level.GetStagePd();
    return stage && stage->getPresetGroupMax.Get(step, 0) > ArenaUtil::highestCommonGroup;
}

void PopupArenaSupply::UpdateUI() {
    const auto level = Mine().userArenas->GetCurrentArenaLevel();
    const auto offers = level ? ListOf(level->supplyList) : std::span<const json::value>();
    const std::size_t decided = level ? ListOf(level->decideList).size() : 0;
    // The number of decisions is the index of the next offer: with 3 offers and 1 decision,
    // offers[1] is shown, and with 3 decisions the popup closes. Without a level both counts are
    // 0, which closes it too.
    if (decided >= offers.size()) return ClosePanel();
    const auto offer = ListOf(offers[decided]);
    if (offer.empty()) return;

    // The first choice decides the kind of the whole offer, so an offer must not mix heroes and
    // bonuses. A positive "u" marks a hero.
    const bool isOfHeroes = JsonObject(offer[0]).Get("u", 0) > 0, isBeginning = level->level < 1;
    Util::SetUILabel(object().Find("Title/Label"), isOfHeroes ? "합류할 장수 선택" : "추가 지원품!");
    engine::Object* const heroes = object().Find("Unit");
    engine::Object* const bonuses = object().Find("Item");
    Util::SetObjectVisible(heroes, isOfHeroes);
    Util::SetObjectVisible(bonuses, !isOfHeroes);
    // Bottom and the deck setting exclude each other: the deck setting takes over just while the
    // first heroes are chosen.
    Util::SetObjectVisible(object().Find("Bottom"), !isBeginning || !isOfHeroes);
    Util::SetObjectVisible(object().Find("ArenaDeckSetting"), isBeginning && isOfHeroes);
    const engine::Object* const cards = isOfHeroes ? heroes : bonuses;
    for (int i = 0; cards && i < cards->childCount(); ++i) {
        engine::Object& card = *cards->Child(i);
        const bool isThere = i < static_cast<int>(offer.size());
        // The cards come from the prefab: with 4 cards and 3 choices the fourth is hidden, and
        // choices beyond the last card aren't shown.
        card.SetActive(isThere);
        if (!isThere) continue;
        const JsonObject choice(offer[static_cast<std::size_t>(i)]);
        if (!isOfHeroes)
            Util::SetObjectVisible(card.Find("Special"), IsSpecial(*level, static_cast<int>(decided)));
        isOfHeroes ? UpdateUnitSupplyUI(card, choice) : UpdateBonusSupplyUI(card, choice);
    }
    if (isBeginning) return UpdateDeckSettingUI(*level);
    const ArenaLevel* const row = level->GetPd();
    // The label gives the refreshes left, then the limit: a limit of 3 with 1 used reads 3 - 1 =
    // 2, so 2/3.
    const int limit = row ? row->refreshLimit : 0;
    Util::SetUILabel(object().Find("Bottom/BtnRefresh/Label"),
                     {"새로고침 ({0}/{1})", limit - level->refreshCnt, limit});
}

void PopupArenaSupply::UpdateUnitSupplyUI(engine::Object& card, const JsonObject& choice) {
    const ArenaPreset* const preset = Rows<ArenaPreset>()[choice.Get("s", 0)];
    const auto level = Mine().userArenas->GetCurrentArenaLevel();
    const ArenaLevel* const row = level ? level->GetPd() : nullptr;
    if (!preset || !row) return;
    ArenaUnitEntry hero;
    hero.Read(choice);
    // The passives read from the offer go in and are replaced by the result, so this has to come
    // after Read and before the card is drawn.
    hero.passives = PermanentDataUtil::GetPresetPassives(*preset, hero.passives);
    ArenaUtil::ShowHeroCard(card, *preset, hero, *row);
    Util::ReplaceButtonClick(card.Find("BtnSelect"),
                             {this, [this, id = hero.unitId] { Pick("unit_id", id); }});
}
void PopupArenaSupply::UpdateBonusSupplyUI(engine::Object& card, const JsonObject& choice) {
    const ArenaGetBonus* const bonus = Rows<ArenaGetBonus>()[choice.Get("id", 0)];
    if (!bonus) return;
    ArenaUtil::ShowBonusCard(card, *bonus);
    Util::ReplaceButtonClick(card.Find("BtnSelect"),
                             {this, [this, id = bonus->id] { Pick("bonus_id", id); }});
}

void PopupArenaSupply::UpdateDeckSettingUI(const UserArenaLevel& level) const {
    const ArenaLevel* const row = level.GetPd();
    std::vector<int> heroes;
    int cost = 0;
    // The decisions so far are the chosen heroes; entries without a known unit are skipped. Costs
    // are summed at the level row's unitLevel, so heroes costing 5 and 7 give 12.
    for (const json::value& decision : ListOf(level.decideList))
        if (const Unit* const unit = Rows<Unit>()[JsonObject(decision).Get("u", 0)]) {
            heroes.push_back(unit->id);
            if (row) cost += Util::GetArenaUnitCost(*unit, row->unitLevel);
        }
    engine::Object* const faces = object().Find("ArenaDeckSetting/Grid");
    ArenaUtil::ShowFaces(faces, heroes);
    for (std::size_t i = 0; faces && i < heroes.size() && static_cast<int>(i) < faces->childCount(); ++i)
        Util::ReplaceButtonClick(faces->Child(static_cast<int>(i)), [id = heroes[i]] {
            if (const auto& hero = ArenaOwnData::instance().units->GetUserUnitFromID(id))
                PanelUnitTreeInfo::ShowPopup(hero);
        });
    Util::SetUILabel(object().Find("ArenaDeckSetting/TotalCost"), {"{0}", cost});
}

void PopupArenaSupply::OnCommandButton() { PopupArenaUnitsInfo::Show(false); }
void PopupArenaSupply::OnStageInfoButton() { PopupArenaStageInfo::Show(PopupArenaStageInfo::TabType::All); }

// ---- The choice

void PopupArenaSupply::Pick(const char* argument, int id) {
    // Taps during a running request are dropped, so a double tap takes one thing. The argument is
    // both the request's field name and what SelectSupply uses to tell bonuses from heroes.
    if (!m_request.IsRunning()) m_request = StartRoutine(SelectSupply(argument, id));
}
// The name is taken as a string by value because the routine goes on after Pick has returned.
engine::Routine PopupArenaSupply::SelectSupply(std::string argument, int id) {
    const auto level = Mine().userArenas->GetCurrentArenaLevel();
    if (!level) co_return;
    const Reply reply =
        co_await HttpRequest::SendAndWait("/arena/selectSupply", {{argument, id}, {"level_srl", level->srl}});
    if (!ArenaUtil::CheckHttpResponse(reply)) co_return;
    const engine::Callback<void()> goOn{this, &PopupArenaSupply::UpdateUI};
    if (argument == "bonus_id") co_return ArenaUtil::ShowSelectedBonus(id, goOn);
    if (level->level > 0) co_return ArenaUtil::ShowSelectedUnit(id, *level, goOn);
    // The first heroes join without a popup of their own.
    if (const ArenaLevel* const row = level->GetPd()) ArenaUtil::SetOwnUnitLevel(row->unitLevel);
    // Reached for the first heroes alone, as the branches above have returned for bonuses and for
    // later heroes.
    Mine().achievements->OnUpdateAchievement(EnumData::AchievementCheckType::ARENA_SUPPLY_UNIT, id, 1);
    CommonMissionsDistribution::CheckMissions();
    UpdateUI();
}

void PopupArenaSupply::OnRefreshButton() {
    if (!m_request.IsRunning()) m_request = StartRoutine(RefreshSupply());
}
engine::Routine PopupArenaSupply::RefreshSupply() {
    const auto level = Mine().userArenas->GetCurrentArenaLevel();
    const ArenaLevel* const row = level ? level->GetPd() : nullptr;
    if (!row) co_return;
    const int left = row->refreshLimit - level->refreshCnt;
    if (left <= 0) {
        PanelPopup1BtnConfirm::ShowPopup("새로고침 불가", "더 이상 교체할 수 없습니다.");
        co_return;
    }
    // Nothing is sent unless this yields true. The routine counts as running meanwhile, so picks
    // are ignored while the question is open.
    if (!co_await ConsumingGoodsPopupController::WaitForPayment(
            {.title = "새로고침", .text = {"새로운 목록으로 교체합니다. ({0}회 남음)", left}, .button = "예"},
            {{GoodsType{row->refreshType}, row->refreshCost}}))
        co_return;
    const Reply reply =
        co_await HttpRequest::SendAndWait("/arena/refreshSupply", {{"level_srl", level->srl}});
    if (!ArenaUtil::CheckHttpResponse(reply)) co_return;
    // Records what the reply says was spent, not the table's price: gold under costGold, and under
    // cost an amount whose type is in costType. Amounts of 0 and a missing type are skipped, so
    // costGold 0 with cost 50 and a type makes one record.
    for (const auto& [key, type] :
         {std::pair("costGold", GoodsType::Gold), {"cost", GoodsType{reply.body().Get("costType", 0)}}})
        if (const int cost = reply.body().Get(key, 0); cost > 0 && type != GoodsType{})
            PluginManager::TrackCommodity(type, "무장전 보급 새로고침", cost, true);
    UpdateUI();
}
