/*
 * Ends a siege: it works out how much of the town was taken, reports it, shows the rewards and
 * then leads the player through what follows a conquest. ShowFinish starts SendMultiBattleEnd,
 * whose successful reply goes to OnProcessBattleEnd and from there to OnPostEffect. The last of
 * these plays the celebrations one after another and enables the buttons at its end. The
 * provisional mayor is chosen before the request and kept in m_mayor until AfterVictory needs him.
 * FinishSham reuses the occupation, the rewards and OnPostEffect, and replaces the step after a
 * victory.
 */
#include "battle/results/finish_siege.h"

#include "battle/flow/control_flow.h"
#include "battle/results/finish_user_profile_exp.h"
#include "battle/units/troop_man.h"
#include "core/back_button.h"
#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "core/looks/prefabs_lib.h"
#include "core/rounding.h"
#include "core/texts/number_util.h"
#include "data/tables/texts.h"
#include "data/tables/towns.h"
#include "modes/pedlar_state_manager.h"
#include "player/contests/opponent_user_data.h"
#include "player/land/user_defense_decks.h"
#include "player/land/user_towns.h"
#include "player/missions/common_missions_distribution.h"
#include "player/missions/user_achievements.h"
#include "player/missions/user_common_missions.h"
#include "player/my_user_data.h"
#include "player/user_info.h"
#include "pvp/history/popup_provoke.h"
#include "script/event_scenario.h"
#include "ui/celebrations/pending_effect_manager.h"
#include "ui/widget_util.h"
#include "world/court/panel_select_mayor.h"
#include "world/map/world_map_control_flow.h"

COMPONENT(FinishSiege)

static bool IsCastle(int townId) {
    // A town without a row in the table does not count as a castle, so it takes the branches of
    // ordinary towns.
    const Town* const row = Rows<Town>()[townId];
    return row && row->type == 0;
}

// Both stores weigh the same, whatever their size: 75 percent of the food and 50 of the silver
// give 62.5.
float FinishSiege::GetOccupationPct() {
    using enum EnumData::TownBuildingType;
    const TroopMan& troops = TroopMan::instance();
    return static_cast<float>(troops.GetPlunderPct(FOOD_STORAGE) + troops.GetPlunderPct(SILVER_STORAGE)) *
           0.5f;
}

float FinishSiege::ShowOccupation(int bonus) const {
    const float occupationPct = GetOccupationPct();
    // The bonus only raises something that was really taken: with a bonus of 5, 60 is shown as 65,
    // but 0 stays 0.
    const float shown = occupationPct > 0 ? occupationPct + static_cast<float>(bonus) : 0;
    Util::SetUILabel(object().Find("Occupation"), {"점령 : {0}%", shown});
    // The gauge takes a fraction, so 65 percent fills it to 0.65.
    Util::SetUIGauge(object().Find("Share/Fill"), shown / 100);
    if (const Town* const town = Rows<Town>()[ActingTownId()])
        Util::SetUILabel(object().Find("TownName"), town->name);
    // The report needs the bare percentage; the bonus is for display alone.
    return occupationPct;
}

void FinishSiege::ShowFinish() {
    FinishBase::ShowFinish();
    constexpr std::array sieges{ToInt(EnumData::LeaderEffectRange::SiegeBattle)};
    const MyUserData& mine = Mine();
    const float occupationPct = ShowOccupation(mine.GetOccupationPctBonus(sieges));
    if (isWin())
        mine.achievements->OnUpdateAchievement(EnumData::AchievementCheckType::VICTORY_SIEGE_WARFARE, 0, 1);
    StartRoutine(SendMultiBattleEnd(occupationPct));
}

// ---- The report to the server

static std::string FirstTaunt() {
    const auto& texts = Rows<AutoText>();
    // The first row of type 0 in table order is sent along as the message; a table without one
    // falls back to a fixed word.
    const auto found = std::ranges::find(texts, 0, &AutoText::type);
    return found == texts.end() ? "provoke" : std::string(found->txt);
}

engine::Routine FinishSiege::SendMultiBattleEnd(float occupationPct) {
    constexpr int siegeRanking = ClientConst::RANK_SIEGE;
    // Only a castle gets a provisional mayor. For other towns the unit is 0, both in the report
    // and in the lookup below.
    const int townId = ActingTownId(), mayor = IsCastle(townId) ? GetTemporaryMayorUnitID(townId) : 0;
    // The deck entry is copied, so m_mayor stays as it was at this moment, whatever the reply
    // changes in the decks. Without an entry it keeps its default value.
    if (const auto& defender = (*Mine().defenseDecks)[mayor]) m_mayor = *defender;
    const std::string result = PrepareBattleResult(isWin(), true, true);
    const Reply reply = co_await HttpRequest::SendAndWait(
        "/battle/multiBattleEnd", {{"townId", townId},
                                   {"opponentId", OpponentUserData::instance().info->uid},
                                   {"unitId", mayor},
                                   {"isWin", isWin()},
                                   {"occupationPct", TruncToInt(occupationPct)},
                                   {"rankID", siegeRanking},
                                   {"battlePlayTime", RoundToInt(runningBattle.used.battlePlayTime)},
                                   {"battleStartDateTime", TheBattle().battleStartDateTime},
                                   {"data", result},
                                   {"message", FirstTaunt()},
                                   {"gainedItems", EventScenario::instance().SerializeGainedRewards()}});
    if (reply.success())
        OnProcessBattleEnd(reply);
    else
        co_await ShowResultFail(reply);
}

// For missions, the buildings of a town that was taken count as built up to their levels.
static void CheckCommonMissionForDefaultUpgrade(int townId) {
    const MyUserData& mine = Mine();
    const auto& town = (*mine.towns)[townId];
    if (!town) return;
    using enum EnumData::CommonMissionCheckType;
    // Each mission type is paired with the level of its building; the names differ, as the silver
    // plant's level is in market and the food plant's in farm.
    const std::pair<EnumData::CommonMissionCheckType, int> levels[] = {
        {DO_UP_TOWN_CASTLE, town->durability},        {DO_UP_TOWN_SILVER_STORAGE, town->silverStorage},
        {DO_UP_TOWN_FOOD_STORAGE, town->foodStorage}, {DO_UP_TOWN_SILVER_PLANT, town->market},
        {DO_UP_TOWN_FOOD_PLANT, town->farm},          {DO_UP_TOWN_SAFE, town->depository}};
    // The mission for all buildings gets the lowest level, since only that one has been reached
    // everywhere: levels 5, 3, 4, 4, 6 and 5 report 3.
    int lowest = town->durability;
    for (const auto& [what, level] : levels) {
        mine.commonMissions->OnUpdateCommonMission(what, townId, level, true);
        lowest = std::min(lowest, level);
    }
    mine.commonMissions->OnUpdateCommonMission(DO_UP_TOWN_ALL, townId, lowest, true);
}

// FinishSham calls this as well, so it holds only what both replies have in common; the amounts of
// silver, food and the like are shown by OnProcessBattleEnd.
void FinishSiege::TakeRewards(const Reply& reply) {
    const JsonObject body = reply.body();
    SetRewardsGainedInThisBattle(reply.packet().Array("gainedItemsInBattle"));
    pedlarStoreOpened = body.Get("pedlarStoreOpened", false);
    UpdateRewardUI(1, RewardInfo::Deserialize(body.Object("sealRewardItems")),
                   object().Find("Item/Scroll View/Grid"), true);
}

void FinishSiege::OnProcessBattleEnd(const Reply& reply) {
    const int addUserExp = TakeResult(reply, [&] {
        // The label names and the reply's keys do not run parallel: "Stamp" shows addHonor, while
        // "Honor" shows addFame. A key that the reply lacks shows as 0.
        for (const auto& [label, key] : {std::pair("UserExp", "addUserExp"),
                                         {"Silver", "addSilver"},
                                         {"Food", "addFood"},
                                         {"Stamp", "addHonor"},
                                         {"Honor", "addFame"}})
            Util::SetUILabel(object().Find("Reward/" + std::string(label)),
                             Util::Commify(reply.body().Get(key, 0)));
        TakeRewards(reply);
    });
    // The building levels are handed in before CheckMissions runs, so that its check can take them
    // into account.
    if (isWin()) CheckCommonMissionForDefaultUpgrade(ActingTownId());
    CommonMissionsDistribution::CheckMissions();
    StartRoutine(OnPostEffect(addUserExp));
}

// ---- After the report: celebrations, and the town's first day

engine::Routine FinishSiege::OnPostEffect(int addUserExp) {
    // Each step is awaited, so no popup opens over the effect before it. The buttons come last;
    // enabling them earlier would let the player leave in the middle of the sequence.
    co_await ShowCelebrations(addUserExp);
    // A virtual call: a subclass changes what follows a victory without touching the order of the
    // other steps.
    if (isWin()) co_await AfterVictory();
    co_await PedlarStateManager::CheckPedlarConditionAndProcess();
    co_await ShowPedlarInstanceEffect();
    SetButtonsEnable(true);
}

// A castle needs a governor, so the panel opens with the mayor stored before the report. Any other
// town offers a taunt to its former opponent instead. Both ways then wait for the conquest before
// OnPostEffect goes on.
engine::Routine FinishSiege::AfterVictory() {
    if (IsCastle(ActingTownId()))
        PanelSelectMayor::Show(m_mayor);
    else
        PopupProvoke::Show(OpponentUserData::instance().info->uid, ActingTownId());
    co_await WaitForConquest();
}
