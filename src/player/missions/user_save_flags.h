// The player's save flags: what was decided and what has happened, each a small number. The SaveFlags table
// tells which of them the server keeps and which this device does.
#pragma once

#include "data/columns.h"
#include "data/story_gauge.h"
#include "player/records.h"

struct UserSaveFlag {
    std::uint64_t uid = 0;
    int flagId = 0;  // SaveFlags id
    int saveValue = 0;

    void Read(const JsonObject& json) {
        json.Read("user_id", uid);
        json.Read("flag_id", flagId);
        json.Read("save_value", saveValue);
    }
    void Serialize(JsonWriter& writer) const {
        writer.BeginObject();
        writer.Write("flag_id", flagId);
        writer.Write("save_value", saveValue);
        writer.EndObject();
    }
};

class UserSaveFlags : public Records<UserSaveFlag, int> {
public:
    UserSaveFlags() : Records("saveFlags", "flag_id") {}
    void Deserialize(const JsonObject& myData);

    // 0 also for a flag that was never set.
    int GetSaveFlagValue(int flagID) const { return (*this)[flagID] ? (*this)[flagID]->saveValue : 0; }
    bool CheckNoneZeroValue(const Ints& flagIDs) const {  // whether any of them is set
        return std::ranges::any_of(flagIDs, [this](int id) { return id > 0 && GetSaveFlagValue(id) > 0; });
    }
    // Whether a decision that moves a gauge was made in a scenario.
    bool IsUsedSaveFlag(int scenarioId) const;

    // ---- Changes on this side. A battle reports them at its end; whoever sets a flag elsewhere tells the
    // server, or has it kept on the device.

    void RegisterSaveFlag(int flagID, int saveValue);
    void RegisterClientSaveFlag(int flagID, int saveValue);
    void UnregisterSaveFlag(int flagID) { Remove(flagID); }
    void SaveLocalSaveFlags() const;
    engine::Event<> registerCallback;

    // ---- The gauges of a storybook: the ambition, or, for a ScenarioFlags id, how a hero likes the player

    // Up to a scenario, with its own decisions or without them; and as it stands now.
    int GetAmbition(int scenarioId, bool include, int storybookId, int scenarioFlagId = 0) const;
    int GetCurrentAmbition(int storybookId, int scenarioFlagId = 0) const;
    // The ambition just after a decision, or just before it.
    int GetAmbientBySaveFlag(int saveFlagId, bool include) const;

private:
    bool IsMine() const;
    bool DeserializeLocalSaveFlags();
    const std::vector<SavedFlag>& Decisions() const;
    std::vector<SavedFlag> GetSaveFlagsUntilScenario(int scenarioId, bool include, int storybookId,
                                                     int scenarioFlagId) const;

    mutable std::vector<SavedFlag> m_decisions;  // the few that can move a gauge
    mutable std::pair<int, int> m_decisionsVersion;
};
