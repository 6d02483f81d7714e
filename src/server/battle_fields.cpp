// Battle fields on the local game server: who waits before one, and whom he finds there. Each has two
// grounds: nobody holds the first, though it is guarded, and one of the computer's nations the second.
#include "data/tables/battle_fields.h"
#include "data/permanent_data.h"
#include "server/towns.h"

using Key = ServerRecords::Key;

namespace {

// Handlers also call this for its check: an id without a battle field is refused before anything
// changes.
int FieldOf(const Call& call) {
    const int id = call.arguments.Get("fieldId", 0);
    Require(PermanentData::instance().battleFields[id] != nullptr, "disabled");
    return id;
}

// ---- The queue

ServerRecords& Queue(Call& call) { return call.world.common()["_battleFieldQueue"]; }
// Does nothing for a player who isn't waiting, so cancelling and searching can both call it
// without asking first.
void LeaveQueue(Call& call) {
    if (Queue(call).Find(call.player.uid)) Queue(call).Remove(call.player.uid);
}

// Whoever hasn't asked for a while has gone.
void CheckWaitUser(Call& call) {
    const int fieldId = FieldOf(call);
    const DateTime now = call.world.Now();
    // This is the record that AddWaitUser made. Each call renews its time, which keeps the player
    // counted in the places of those behind him.
    json::object& mine = Queue(call).Change(call.player.uid);
    mine["asked"] = DateOf(now);
    // One more than the number of players who wait for the same field, have a lower number and
    // asked within the last 45 seconds. With number 8 behind 3 and 5, where 5 last asked a minute
    // ago, the place is 2. The player's own record doesn't count, as its number isn't lower than
    // itself.
    int place = 1;
    for (const auto& [uid, other] : Queue(call))
        place += NumberOf(other, "field") == fieldId &&
                 NumberOf(other, "number") < NumberOf(mine, "number") &&
                 JsonObject(other).Get("asked", DateTime::MinValue) + TimeSpan::FromSeconds(45) > now;
    call.packet["waitUserIndex"] = place;
}
void AddWaitUser(Call& call) {
    const int fieldId = FieldOf(call);
    // The highest number over all fields, the player's own included, so whoever joins again goes
    // to the end: after 4 and 7 comes 8. An empty queue starts with 1.
    std::int64_t last = 0;
    for (const auto& [uid, other] : Queue(call)) last = std::max(last, NumberOf(other, "number"));
    json::object& mine = Queue(call).ChangeOrAdd(call.player.uid);
    mine["field"] = fieldId;
    mine["number"] = last + 1;
    // Forgets the last search, so the next one begins again with the ground that the player
    // prefers.
    call.player["_battleFieldSearch"].ChangeOrAdd(1)["field"] = 0;
    // Sets the time of asking, without which the new record would count as gone, and answers with
    // the place.
    CheckWaitUser(call);
}

// ---- The grounds

Holder& DefenderOf(Call& call, int index) {
    // Nations are the holders with ids between 0 and firstPlayer, both excluded, that have units.
    // The index wraps around: with three of them, index 1 takes the second, and with a single one
    // it takes that one. The check for an empty list also protects the division.
    std::vector<Holder*> nations;
    for (auto& [uid, holder] : call.world.holders())
        if (uid != 0 && uid < World::firstPlayer && holder["units"].size() > 0) nations.push_back(&holder);
    Require(!nations.empty(), "disabled");
    return *nations[static_cast<std::size_t>(index) % nations.size()];
}
json::object GroundOf(Call& call, int fieldId, int index) {
    const bool isHeld = index == 1;
    return {{"pd_id", fieldId},
            {"pd_index", index},
            {"owner_id", isHeld ? DefenderOf(call, index).uid : 0},
            {"owner_change_date", DateOf(call.world.Now().date())}};
}

// The one that the player likes better, and then the other.
void SearchBattleField(Call& call) {
    const int fieldId = FieldOf(call);
    const int wanted = call.arguments.Get("searchType", 0) == 1 ? 1 : 0;
    json::object& search = call.player["_battleFieldSearch"].ChangeOrAdd(1);
    // Repeated searches alternate. With type 1, the first finds ground 1; the second sees that it
    // is known and gives 0; the third finds 0 stored, which isn't the wanted one, and gives 1
    // again.
    const bool isKnown = Number(search, "field") == fieldId && Number(search, "index") == wanted;
    const int index = isKnown ? 1 - wanted : wanted;
    search["field"] = fieldId;
    search["index"] = index;
    // Whoever has been given a ground no longer waits, and those behind him move up.
    LeaveQueue(call);
    call.packet["battleField"] = GroundOf(call, fieldId, index);
}

// Heroes in areas of five.
json::array DefenceOf(Holder& defender, int fieldId) {
    constexpr int areaSize = 5;
    const int most = PermanentData::instance().battleFields[fieldId]->defUni;
    std::vector<json::array> areas;
    int count = 0;
    for (const auto& [srl, unit] : defender["units"]) {
        if (count == most) break;
        // Seven heroes fill two areas: positions 0 to 4 in the first, 0 and 1 in the second.
        // Position 0 opens a new area, so areas.back() exists whenever it is used.
        const int position = count++ % areaSize;
        if (position == 0) areas.emplace_back();
        areas.back().push_back(json::object{{"p", position}, {"u", Number(unit, "unit_id")}});
    }
    json::array groups;
    // Both numbers come from the groups so far: the first group gets srl 1 and area 0, the second
    // srl 2 and area 1.
    for (const json::array& area : areas)
        groups.push_back(json::object{{"srl", groups.size() + 1},
                                      {"field_id", fieldId},
                                      {"area_id", groups.size()},
                                      {"units", ToJson(area)}});
    return groups;
}

void GetOpponentData(Call& call) {
    const int fieldId = FieldOf(call), index = call.arguments.Get("index", 0);
    const json::object& search = call.player["_battleFieldSearch"][1];
    // Only the ground that the last search gave can be looked at; a new search or joining the
    // queue makes an earlier one invalid.
    Require(Number(search, "field") == fieldId && Number(search, "index") == index, "changed status");
    // Ground 0 gets a nation here as well, as its guard, although GroundOf gives its owner as 0.
    Holder& defender = DefenderOf(call, index);
    json::object shown = ShownData(defender);
    shown["battleFields"] = {{"upserted", json::array{GroundOf(call, fieldId, index)}}};
    shown["battleFieldDefenseGroups"] = {{"upserted", DefenceOf(defender, fieldId)}};
    call.packet["targetUserData"] = std::move(shown);
}

void GetBattleFieldUnits(Call& call) { FieldOf(call); }  // the player's own come with his data

const Serves battleFields({{"/battleField/addWaitUser", AddWaitUser},
                           {"/battleField/checkWaitUser", CheckWaitUser},
                           {"/battleField/cancelWaitUser", LeaveQueue},
                           {"/battleField/searchBattleField", SearchBattleField},
                           {"/battleField/getOpponentData", GetOpponentData},
                           {"/battleField/getBattleFieldUnits", GetBattleFieldUnits}});

}  // namespace
