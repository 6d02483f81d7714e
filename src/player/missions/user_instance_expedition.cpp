/*
 * Holds the expedition that the server reports and derives its state from EndDate and the server's
 * time. No state is stored, so an expedition turns from running to complete without new data. The
 * estimate of its length depends on how many instances UserInstances finds fit for one.
 */
#include "player/missions/user_instance_expedition.h"

#include "core/rounding.h"
#include "net/server_time.h"
#include "player/missions/user_instances.h"
#include "player/my_user_data.h"
#include "player/user_data.h"
#include "player/user_options.h"

PLAYER_PART(UserInstanceExpedition)

using EnumData::ExpeditionStateType;

void UserInstanceExpedition::Deserialize(const JsonObject& myData) {
    // Answers without this key leave the expedition as it is and don't raise updateCallback.
    if (!myData.Find("instanceExpedition")) return;
    const JsonObject json = myData.Object("instanceExpedition");
    json.Read("srl", Srl);
    StartDate = json.Get("start_date", DateTime::MinValue);
    EndDate = json.Get("end_date", DateTime::MinValue);
    // The keys count from 1: unit1 to unit4.
    for (std::size_t i = 0; i < units.size(); ++i) json.Read("unit" + std::to_string(i + 1), units[i]);
    Instances.clear();
    ReadJson(json.Nested("instances"), Instances);
    updateCallback.Raise();
}

ExpeditionStateType UserInstanceExpedition::GetExpeditionStateType() const {
    // An EndDate of MinValue means that no heroes are out. With the option switched off, a running
    // expedition is ignored as well.
    if (!UserOptions::instance().instanceExpeditionEnabled || EndDate == DateTime::MinValue)
        return ExpeditionStateType::Enable;
    return EndDate > ServerTime::Now() ? ExpeditionStateType::Expedition
                                       : ExpeditionStateType::CompleteNotReward;
}
TimeSpan UserInstanceExpedition::GetExpeditionRemainTime() const {
    // The least TimeSpan can't be mistaken for an expedition that is just ending, whose rest is
    // near zero.
    return GetExpeditionStateType() == ExpeditionStateType::Expedition ? EndDate - ServerTime::Now()
                                                                       : TimeSpan(INT64_MIN);
}
// More power shortens the time, more instances lengthen it: a power of 50,000 takes 20 seconds for
// each instance, so 100 for five. A power of 0 or less gives 0 and never reaches the division.
int UserInstanceExpedition::CalculateExpeditionTime(int totalCombatPower) {
    const int count = Mine().instances->GetEnableExpeditionCount();
    return count == 0 || totalCombatPower <= 0
               ? 0
               : RoundToInt(1'000'000.f / static_cast<float>(totalCombatPower) * static_cast<float>(count));
}
