// Heroes whom the player has sent out to clear instances by themselves.
#pragma once

#include "core/enums/world.h"
#include "core/json.h"
#include "engine/objects/callback.h"

class UserInstanceExpedition {
public:
    void Deserialize(const JsonObject& myData);
    engine::Event<> updateCallback;  // after each reading

    std::uint64_t Srl = 0;
    DateTime StartDate, EndDate;
    std::array<int, 4> units{};  // Units ids
    std::vector<int> Instances;  // Instances ids that they clear

    // The least span when nobody is on the way.
    TimeSpan GetExpeditionRemainTime() const;
    EnumData::ExpeditionStateType GetExpeditionStateType() const;
    // How many seconds heroes of so much power together take for all instances that they can clear now.
    static int CalculateExpeditionTime(int totalCombatPower);
};
