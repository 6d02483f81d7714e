/*
 * Writes the missions of a battle into numbered rows, each with its text, colour and mark for
 * success or failure. ShowCurrentMissions gathers the lines, from the running battle or else from
 * the player's chosen mission ids, and hands them to SetMissions; it also lights the seals of the
 * grade. SetMissions can be given other lines as well. For missions that count duels, TextOf adds
 * the pairs found in the battle's script.
 */
#include "social/missions/mission_info_ui.h"

#include "battle/field/battle_missions.h"
#include "core/battle/running_battle.h"
#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "core/loaded_scene_check_util.h"
#include "core/texts/format.h"
#include "core/texts/localization.h"
#include "data/mission_func.h"
#include "data/tables/battle_maps.h"
#include "data/tables/missions.h"
#include "data/tables/units.h"
#include "player/my_user_data.h"
#include "script/battle_script.h"
#include "script/commands/battle_settings.h"
#include "script/event_scenario.h"
#include "ui/widget_util.h"

COMPONENT(MissionInfoUI)

using EnumData::MISSION_STATUS;

// After the battle, missions that held until its end count as achieved.
static std::vector<MissionInfoUI::Line> CurrentMissions() {
    std::vector<MissionInfoUI::Line> lines;
    // Outside a battle only the ids are known, so the lines keep their default status.
    if (!LoadedSceneCheckUtil::isBattleMap()) {
        for (const int id : UserData::GetMissionIds()) lines.push_back({id});
        return lines;
    }
    for (const BattleMission& mission : BattleMissions::instance().missions())
        lines.push_back({mission.row->id, runningBattle.isEndBattle && mission.IsSucceed()
                                              ? MISSION_STATUS::Success
                                              : mission.GetMissionState()});
    return lines;
}

void MissionInfoUI::ShowCurrentMissions() {
    SetMissions(CurrentMissions());
    const int grade = Mine().GetMissionGrade();
    // Seals are numbered from 1 and the loop ends at the first number that is missing, so a
    // template may have as many as it likes without gaps. Grade 2 with three seals lights Seal1
    // and Seal2.
    for (int i = 1; engine::Object* const seal = object().Find("Seal" + std::to_string(i)); ++i)
        Util::SetUISprite(seal, i <= grade ? "mission_seal_s" : "mission_seal_d");
}

// Each pair starts with a line break, so the result can be put straight behind a mission's text. A
// duel is left out if either unit is missing from the table.
static std::string DuelsOf(const EventScenes& scenes) {
    const auto& units = Rows<Unit>();
    std::string duels;
    for (const DuelOfUnitsCmd* const duel : EventScenario::Find<DuelOfUnitsCmd>(scenes)) {
        const Unit* const one = units[duel->targetUnitInfo1.unitID];
        const Unit* const other = units[duel->targetUnitInfo2.unitID];
        if (one && other)
            duels += Format("\n - {0} vs {1}", Localization::Get(one->name), Localization::Get(other->name));
    }
    return duels;
}

// Duels of the battle that is fought, or that the scenario map leads to. Other scenes have no battle yet.
static std::string DuelsOfBattle() {
    if (LoadedSceneCheckUtil::isBattleMap()) return DuelsOf(EventScenario::instance().scenes());
    const BattleMap* const map =
        LoadedSceneCheckUtil::isScenarioMap() ? Rows<BattleMap>()[TheBattle().battlemapID] : nullptr;
    // A map without an event script has no duels to offer, so reading it is skipped.
    return map && !map->eventScript.empty() ? DuelsOf(BattleScript::Read(map->id)) : "";
}

std::string MissionInfoUI::TextOf(const Line& line) {
    std::string text = MissionFunc::GetMissionString(line.missionId).Build();
    const Mission* const mission = Rows<Mission>()[line.missionId];
    // The duels are a hint for what is still to be done: they are left out once the mission has
    // succeeded, but stay when it has failed.
    if (!mission || mission->mission != ToInt(EnumData::BattleMissionType::DuelCount) ||
        line.status == MISSION_STATUS::Success)
        return text;
    // Kept after the first find, so that redraws needn't search the script again. An empty result
    // isn't remembered and is looked for each time.
    if (m_duels.empty()) m_duels = DuelsOfBattle();
    return text + m_duels;
}

void MissionInfoUI::SetMissions(const std::vector<Line>& missions) {
    constexpr engine::Color open{0.957f, 0.918f, 0.824f}, achieved{0.31f, 0.765f, 0.416f},
        failed{0.55f, 0.53f, 0.5f};
    constexpr std::size_t most = ClientConst::MAX_ALL_MISSION_IN_BATTLE;
    for (std::size_t i = 0; i < most; ++i) {
        // Row names start at 1 while the list starts at 0: missions[0] goes to MissionInfo1. A
        // template may lack some rows, and those are skipped.
        engine::Object* const row = object().Find("MissionInfo" + std::to_string(i + 1));
        if (!row) continue;
        // The size is tested before the element is read. Rows beyond the list, or with an id of 0,
        // are hidden.
        row->SetActive(i < missions.size() && missions[i].missionId > 0);
        // Also keeps the lines below from reading past the end of the list, as a row without a
        // mission was just switched off.
        if (!row->IsActiveSelf()) continue;
        const MISSION_STATUS status = missions[i].status;
        Util::SetObjectVisible(row->Find("State/check_success"), status == MISSION_STATUS::Success);
        Util::SetObjectVisible(row->Find("State/check_fail"), status == MISSION_STATUS::Fail);
        // Success is green and failure grey; any other status gets the colour of an open mission.
        // The finished text is passed as an argument and not as the pattern itself.
        Util::SetUILabel(row->Find("Label"),
                         status == MISSION_STATUS::Success ? achieved
                         : status == MISSION_STATUS::Fail  ? failed
                                                           : open,
                         {"{0}", TextOf(missions[i])});
    }
}
