// An expedition: heroes whom the player has sent out to clear instances by themselves.
#pragma once

#include "core/enums/world.h"
#include "core/json.h"
#include "engine/objects/callback.h"

class UserInstanceExpedition {
public:
    void Deserialize(const JsonObject& myData);
    engine::Event<> updateCallback;  // raised after each reading

    std::uint64_t Srl = 0;
    DateTime StartDate, EndDate;
    std::array<int, 4> units{};  // Units ids
    std::vector<int> Instances;  // Instances ids that the heroes clear

    // The least TimeSpan when no heroes are on the way.
    TimeSpan GetExpeditionRemainTime() const;
    EnumData::ExpeditionStateType GetExpeditionStateType() const;
    // The seconds that heroes with this combat power need for all instances that an expedition can clear now.
    static int CalculateExpeditionTime(int totalCombatPower);
};
