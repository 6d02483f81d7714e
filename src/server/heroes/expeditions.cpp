// Heroes whom players of the local game server have sent out to clear instances of their provinces by
// themselves.
#include "core/rounding.h"
#include "data/tables/instances.h"
#include "server/heroes/decks.h"
#include "server/land/instances.h"

using Key = ServerRecords::Key;

namespace {

json::object& Expedition(Call& call) { return call.player["instanceExpedition"].ChangeOrAdd(0); }
// This date is the whole state of the one expedition that a player has: the least date lets Start
// begin, a date to come lets Cancel call the heroes back, and one that has passed lets End give
// the spoils.
DateTime EndOf(const json::object& expedition) {  // the least date while nobody is out
    return JsonObject(expedition).Get("end_date", DateTime::MinValue);
}

// The instances that could be cleared at once now.
std::vector<int> Clearable(Call& call) {
    std::vector<int> ids;
    for (const auto& [id, record] : call.player["instances"]) {
        const Instance* const row = Rows<Instance>()[static_cast<int>(id)];
        const bool isNormal = row && row->eventType == 0 && row->autoClear == 1;
        if (!isNormal || NumberOf(record, "active") != 1 || NumberOf(record, "stamp") != 3) continue;
        const json::object* const state = call.player["states"].Find(static_cast<Key>(row->state));
        if (state && JsonObject(*state).Get("isConquered", false)) ids.push_back(row->id);
    }
    return ids;
}

void Start(Call& call) {
    const std::vector<int> ids = Clearable(call);
    const int power = call.arguments.Get("totalCombatPower", 0);
    // The power divides in the reckoning of the time below, so it has to be above 0.
    Require(!ids.empty() && power > 0, "nothing to clear");
    Require(EndOf(Expedition(call)) == DateTime::MinValue, "still out");
    std::vector<Key> heroes;
    ReadJson(call.arguments.Nested("unitSrls"), heroes);
    Require(!heroes.empty(), "no heroes");
    call.reply["cost"] = PayMarch(
        call,
        {.mode = EnumData::BattleMode::InstanceExpeditionDeck, .instances = static_cast<int>(ids.size())},
        false);
    json::object& expedition = Expedition(call);
    // Notes the first four heroes by their Units ids, by which LevelOfThoseOut finds them. With
    // two heroes, unit3 and unit4 become 0 and forget those of the expedition before.
    for (std::size_t i = 0; i < 4; ++i)
        expedition["unit" + std::to_string(i + 1)] =
            i < heroes.size() ? NumberOf(call.player["units"][heroes[i]], "unit_id") : 0;
    const DateTime now = call.world.Now();
    // More power shortens the journey, more instances lengthen it: a power of 50,000 and 3
    // instances take 20 * 3 = 60 seconds, before Shorten is applied.
    const int seconds = RoundToInt(1'000'000.f / static_cast<float>(power) * static_cast<float>(ids.size()));
    expedition["start_date"] = DateOf(now);
    expedition["end_date"] = DateOf(now + call.world.Shorten(TimeSpan::FromSeconds(seconds)));
    expedition["instances"] = json::value_from(ids);
}

// Goes by the levels at the time of the return. Heroes who are gone don't count; if none is left,
// the 1 becomes 40 in End.
int LevelOfThoseOut(Call& call, const json::object& expedition) {
    int sum = 0, count = 0;
    for (const char* const place : {"unit1", "unit2", "unit3", "unit4"})
        if (const json::object* const hero =
                call.player["units"].First("unit_id", NumberOf(expedition, place))) {
            sum += LevelOf(*hero);
            ++count;
        }
    return count == 0 ? 1 : sum / count;
}

void Close(json::object& expedition) {
    // Has to read back as the least date, or Start would refuse the next expedition.
    expedition["end_date"] = "0000-00-00 00:00:00";
    expedition["instances"] = json::array();
}
void Cancel(Call& call) {
    json::object& expedition = Expedition(call);
    // Also refuses while nobody is out, since the least date lies before now.
    Require(EndOf(expedition) > call.world.Now(), "already back");  // their spoils are waiting
    Close(expedition);
}

// Ends an expedition and gives what the heroes bring home from its province.
void End(Call& call) {
    json::object& expedition = Expedition(call);
    const DateTime end = EndOf(expedition);
    Require(end != DateTime::MinValue && end <= call.world.Now(), "not back yet");
    // Their price hardly goes by their levels, so their provisions don't, either.
    const int level = std::clamp(LevelOfThoseOut(call, expedition), 40, 60);
    json::array left;
    json::object rewards;
    for (const json::value& id : JsonObject(expedition).Array("instances")) {
        const Instance* const row = Rows<Instance>()[static_cast<int>(id.as_int64())];
        // Each request collects one province. If instances 1 and 2 lie in state 3 and instance 5
        // in state 4, a request for state 3 leaves 5 in the list. The date stays too, so End works
        // again for state 4, and Start has to wait until then. Instances without a row are
        // dropped.
        if (row && row->state != call.arguments.Get("state", 0)) {
            left.push_back(id);
        } else if (row) {
            NoteVictory(call, *row);
            GiveSpoils(call, *row, rewards, level);
            GiveProvisions(call, rewards, level);
        }
    }
    call.reply["rewardSet"] = std::move(rewards);
    if (left.empty())
        Close(expedition);
    else
        expedition["instances"] = std::move(left);
}

const Serves expeditions({{"/instance/onStartInstanceExpedition", Start},
                          {"/instance/onCancelInstanceExpedition", Cancel},
                          {"/instance/onEndInstanceExpedition", End}});

}  // namespace
