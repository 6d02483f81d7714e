/*
 * Holds the flags of the server and of this device in one set of records, and works out the
 * story's gauges from them. Deserialize merges the server's reply and then lays the device's flags
 * over it; the register methods change a flag in memory and tell the listeners. The gauge methods
 * pick the decisions up to a point in the story and leave the calculation to StoryGauge.
 */
#include "player/missions/user_save_flags.h"

#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "core/enums/scripts.h"
#include "core/loaded_scene_check_util.h"
#include "data/tables/story.h"
#include "engine/application.h"
#include "engine/device/preferences.h"
#include "engine/files/files.h"
#include "player/missions/common_missions_distribution.h"
#include "player/missions/user_common_missions.h"
#include "player/missions/user_scenarios.h"
#include "player/my_user_data.h"
#include "player/user_data.h"

PLAYER_PART(UserSaveFlags)

using EnumData::SaveFlagUseType;

namespace {

std::string LocalSettingKey() { return "localSetting_" + std::to_string(Mine().info->uid) + ".xml"; }

// The save flags of this device, as JSON in spite of the key's ending. Earlier versions kept them in a file
// with the key's name, which is taken over here.
std::string LocalSetting() {
    const std::string key = LocalSettingKey();
    engine::Application& application = engine::Application::instance();
    if (!application.preferences().HasKey(key)) {
        const auto text = application.files().Read(key);
        if (!text) return {};
        application.preferences().SetText(key, *text);
        // The text has to be stored before the file goes, which until then is the only copy.
        application.preferences().Flush();
        application.files().Delete(key);
    }
    return application.preferences().GetText(key);
}

}  // namespace

// Tells the player's own records from other objects of this class, which must not take in this
// device's flags or set off mission checks.
bool UserSaveFlags::IsMine() const { return MyUserData::hasInstance() && &*Mine().saveflags == this; }

void UserSaveFlags::Deserialize(const JsonObject& myData) {
    if (!myData.Find("saveFlags")) return;
    // Has to be asked before the merge. The first load only fills in what was reached earlier, so
    // it raises the callback without checking missions.
    const bool isFirstLoad = empty();
    bool hasChanged(Merge(myData));
    if (IsMine()) hasChanged |= DeserializeLocalSaveFlags();
    if (!hasChanged) return;
    if (IsMine() && !isFirstLoad) {
        Mine().commonMissions->OnCheckCommonMission();
        CommonMissionsDistribution::CheckSaveFlag();
    }
    deserializeCallback.Raise();
}

// ---- Flags on this device

bool UserSaveFlags::DeserializeLocalSaveFlags() {
    const std::string setting = LocalSetting();
    bool hasChanged = false;
    if (setting.empty()) return false;
    engine::Guard("local save flags", [&] {
        const json::value json = ParseJson(setting);
        const json::array& rows = JsonObject(json).Array("saveFlags");
        // Has to compare before Upsert, after which each told value would equal the held one.
        hasChanged = std::ranges::any_of(rows, [&](const json::value& row) {
            UserSaveFlag told;
            told.Read(row);
            const Pointer& held = (*this)[told.flagId];
            return !held || held->saveValue != told.saveValue;
        });
        Changes changes;
        Upsert(rows, changes);
    });
    return hasChanged;
}
void UserSaveFlags::SaveLocalSaveFlags() const {
    JsonWriter writer;
    writer.BeginObject();
    writer.Key("saveFlags");
    writer.BeginArray();
    for (const Pointer& flag : *this) {
        const SaveFlag* const row = Rows<SaveFlag>()[flag->flagId];
        // Flags that the server keeps are left out, so an old local copy can't replace the
        // server's value at the next load; flags unknown to the table stay on the device.
        if (!row || row->useType == ToInt(SaveFlagUseType::ClientSave)) writer.Write(*flag);
    }
    writer.EndArray();
    writer.EndObject();
    engine::Stored().SetText(LocalSettingKey(), writer.text());
    engine::Stored().Flush();
}

void UserSaveFlags::RegisterSaveFlag(int flagID, int saveValue) {
    MyUserData& mine = Mine();
    Add(flagID, std::make_shared<UserSaveFlag>(UserSaveFlag{mine.info->uid, flagID, saveValue}));
    const SaveFlag* const row = Rows<SaveFlag>()[flagID];
    // During a battle, the ids of flags that the server keeps are noted for the battle's result.
    // Other flags stay in memory until SaveLocalSaveFlags runs.
    if (row && LoadedSceneCheckUtil::isBattleState() &&
        (row->useType == ToInt(SaveFlagUseType::Server) ||
         row->useType == ToInt(SaveFlagUseType::ServerItem)))
        mine.battleResult.RegisterSaveFlag(flagID);
    registerCallback.Raise();
}
void UserSaveFlags::RegisterClientSaveFlag(int flagID, int saveValue) {
    RegisterSaveFlag(flagID, saveValue);
    SaveLocalSaveFlags();
}

// ---- Gauges

bool UserSaveFlags::IsUsedSaveFlag(int scenarioId) const {
    return std::ranges::any_of(Rows<SaveFlag>(), [&](const SaveFlag& row) {
        // The record's presence counts, not its value: a decision saved as 0 is still made.
        return row.scenarioFlag != 0 && row.useScenarioId == scenarioId && (*this)[row.id];
    });
}

const std::vector<SavedFlag>& UserSaveFlags::Decisions() const {
    const std::pair version(this->version(), TableBase::version());
    // exchange stores the new versions and hands back the old ones, so the list is built again
    // just once after the flags or the tables change.
    if (std::exchange(m_decisionsVersion, version) == version) return m_decisions;
    m_decisions.clear();
    for (const auto& [id, flag] : byKey())
        if (StoryGauge::CanBeMovedBy(id)) m_decisions.push_back({id, flag->saveValue});
    return m_decisions;
}
std::vector<SavedFlag> UserSaveFlags::GetSaveFlagsUntilScenario(int scenarioId, bool include, int storybookId,
                                                                int scenarioFlagId) const {
    return StoryGauge{storybookId, scenarioFlagId}.GetSaveFlagsUntilScenario(
        scenarioId, include, Decisions(), [](int scenario) {
            // Asks for reachability in the chart, always in Normal mode. Util::IsAvailableScenario
            // wouldn't do here: for some scenarios it needs the ambition itself and would call
            // back into this method.
            return Mine().scenarios->IsAvailableRoot(scenario, EnumData::ScenarioModeLevel::Normal);
        });
}
int UserSaveFlags::GetAmbition(int scenarioId, bool include, int storybookId, int scenarioFlagId) const {
    return StoryGauge{storybookId, scenarioFlagId}.CalculateAmbitions(
        GetSaveFlagsUntilScenario(scenarioId, include, storybookId, scenarioFlagId));
}
int UserSaveFlags::GetCurrentAmbition(int storybookId, int scenarioFlagId) const {
    return GetAmbition(StoryGauge{storybookId}.GetCurrentScenarioId(), true, storybookId, scenarioFlagId);
}

int UserSaveFlags::GetAmbientBySaveFlag(int saveFlagId, bool include) const {
    const auto& rows = Rows<SaveFlag>();
    const SaveFlag* const decision = rows[saveFlagId];
    // An unknown flag falls back to the battle's scenario, and the order -1 drops that scenario's
    // decisions with an order of 0 or more.
    const int scenarioId = decision ? decision->useScenarioId : TheBattle().scenarioId;
    const int order = decision ? decision->orderInScenario : -1;
    auto flags = GetSaveFlagsUntilScenario(scenarioId, true, ClientConst::STORYBOOK_ZORVIK, 0);
    // With orders 1, 2 and 3 in the scenario and the decision at 2, the one at 3 is removed, and
    // the one at 2 stays only with include.
    std::erase_if(flags, [&](const SavedFlag& flag) {
        const SaveFlag& row = *rows[flag.id];
        return (row.useScenarioId == scenarioId && row.orderInScenario > order) ||
               (flag.id == saveFlagId && !include);
    });
    return StoryGauge{ClientConst::STORYBOOK_ZORVIK}.CalculateAmbitions(flags);
}
