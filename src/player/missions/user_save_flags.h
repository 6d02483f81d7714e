// Save flags are small numbers that say what the player has decided and what has happened. The SaveFlags
// table says whether the server or this device keeps a flag.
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

    // The value of a flag; 0 for a flag that was never set.
    int GetSaveFlagValue(int flagID) const { return (*this)[flagID] ? (*this)[flagID]->saveValue : 0; }
    bool CheckNoneZeroValue(const Ints& flagIDs) const {  // whether any of these flags is set
        return std::ranges::any_of(flagIDs, [this](int id) { return id > 0 && GetSaveFlagValue(id) > 0; });
    }
    // Whether the player has made a decision in this scenario that moves a gauge.
    bool IsUsedSaveFlag(int scenarioId) const;

    // ---- Changes by the client. A battle reports its flags at its end; code that sets a flag elsewhere has
    // to tell the server, or to call RegisterClientSaveFlag

    void RegisterSaveFlag(int flagID, int saveValue);
    void RegisterClientSaveFlag(int flagID, int saveValue);
    void UnregisterSaveFlag(int flagID) { Remove(flagID); }
    void SaveLocalSaveFlags() const;
    engine::Event<> registerCallback;

    // ---- Gauges of a storybook: the ambition, or for a ScenarioFlags id how much a hero likes the player

    // The gauge up to a scenario, with or without (include) the decisions in that scenario; and the gauge
    // now.
    int GetAmbition(int scenarioId, bool include, int storybookId, int scenarioFlagId = 0) const;
    int GetCurrentAmbition(int storybookId, int scenarioFlagId = 0) const;
    // The ambition just after a decision, or with include == false just before it.
    int GetAmbientBySaveFlag(int saveFlagId, bool include) const;

private:
    bool IsMine() const;
    bool DeserializeLocalSaveFlags();
    const std::vector<SavedFlag>& Decisions() const;
    std::vector<SavedFlag> GetSaveFlagsUntilScenario(int scenarioId, bool include, int storybookId,
                                                     int scenarioFlagId) const;

    mutable std::vector<SavedFlag> m_decisions;  // the flags that can move a gauge
    mutable std::pair<int, int> m_decisionsVersion;
};
