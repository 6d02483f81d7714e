// The castles of guilds on the local game server, and who defends them. Members have three decks: the first
// for a fortress, the others for facilities. The heroes whom they lend to the guild stand in a fourth one
// during attacks. Where members are missing the computer's soldiers stand, whose ids every guild has.
#include "server/guild/guild_siege.h"

#include "core/client_const.h"
#include "data/level_util.h"
#include "data/tables/guild_siege.h"
#include "guild/siege/siege_slots.h"
#include "server/contests/seasons.h"
#include "server/goods.h"
#include "server/heroes/decks.h"
#include "server/people/beginnings.h"

using EnumData::GoodsType;
using GuildPermission = EnumData::GuildPermission;
using SlotType = EnumData::GuildSiegeFacilitySlotType;

namespace Siege {

// ---- Places and decks

json::object* Find(World& world, const char* kind, Key guildId,
                   std::initializer_list<std::pair<const char*, Key>> members) {
    // Gives the guild's first record whose named members all have the given values, or null. It
    // looks through the records of all guilds. Values are compared as keys, which is why callers
    // cast slot numbers.
    ServerRecords& records = world.common()[kind];
    for (const auto& [srl, record] : records)
        if (IdOf(record, "guild_id") == guildId && std::ranges::all_of(members, [&](const auto& member) {
                return IdOf(record, member.first) == member.second;
            }))
            return &records.Change(srl);
    return nullptr;
}

json::object* FindPlace(World& world, Key guildId, int slot) {
    return Find(world, "siegePlaces", guildId, {{"slot", static_cast<Key>(slot)}});
}
// Guild and user are both needed: the computer's soldiers have the same user ids in each guild.
// Slots below decksOfMember are a member's own decks, and lentDeck is the one after them.
json::object* FindDeck(World& world, Key guildId, Key uid, int slot) {
    return Find(world, "siegeDecks", guildId, {{"user_id", uid}, {"slot", static_cast<Key>(slot)}});
}
// For callers that cannot go on without the deck; FindDeck is for those to whom a missing one is
// ordinary.
json::object& DeckOf(World& world, Key guildId, Key uid, int slot) {
    json::object* const deck = FindDeck(world, guildId, uid, slot);
    Require(deck, "gswar_err_def_deck_not_exists");
    return *deck;
}

// A unit is out when its "h" is 0, and one without that member counts as standing. An empty deck
// counts as fallen, because the test holds for a list with nothing in it.
bool IsFallen(const json::object& deck) {
    return std::ranges::all_of(ListIn(deck, "unit_list"),
                               [](const JsonObject& unit) { return unit.Get("h", -1) == 0; });
}
// Taken when each loaded deck has fallen or no longer exists. A place with no one in it is
// therefore taken as well, so callers have to check whether attacks have begun.
bool IsTaken(World& world, const json::object& place) {
    return std::ranges::all_of(ListIn(place, "loaded_member"), [&](const JsonObject& member) {
        const json::object* const deck =
            FindDeck(world, IdOf(place, "guild_id"), member.Get("u", Key{0}), member.Get("s", 0));
        return !deck || IsFallen(*deck);
    });
}

namespace {

// The lent deck comes right after a member's own ones, so loops that run below decksOfMember leave
// it out.
constexpr int decksOfMember = ClientConst::GuildSiegeWarDefaultDefenceDeckNum, lentDeck = decksOfMember;
// User ids 1 to 6 belong to the computer's soldiers, and code that handles real members must leave
// them out.
constexpr Key soldiers = 6;

// ---- Facilities

json::object* FindFacility(World& world, Key guildId, int facilityId) {
    return Find(world, "siegeFacilities", guildId, {{"facility_id", static_cast<Key>(facilityId)}});
}
json::object& PlaceOf(World& world, Key guildId, int slot) {
    json::object* const place = FindPlace(world, guildId, slot);
    Require(place, "gswar_err_facility_war_not_exist");
    return *place;
}
// Also serves as a mere check of an id from a request, with the result dropped.
const GuildSiegeTownFacility& RowOf(int facilityId) {
    const GuildSiegeTownFacility* const row = Rows<GuildSiegeTownFacility>()[facilityId];
    Require(row, "gswar_err_facility_not_exist");
    return *row;
}
int GuildLevel(World& world, Key guildId) {
    return LevelUtil::GetGuildLevel(Number(world.common()["guilds"][guildId], "exp"));
}

// Builds a facility for the guild. It stands at once when the castle has a place for it.
void Build(World& world, Key guildId, const GuildSiegeTownFacility& facility) {
    // Adds a record each time, so callers must make sure that the guild lacks the facility.
    world.common()["siegeFacilities"].Add({{"guild_id", guildId}, {"facility_id", facility.id}, {"exp", 0}});
    // The facility goes only to places that have it as their default and still stand empty, so
    // nothing that an officer has chosen is replaced. The places must exist by then, which is why
    // Prepare adds them first.
    for (const GuildSiegeSlot& slot : Rows<GuildSiegeSlot>())
        if (slot.defaultFacility == facility.id)
            if (json::object* const place = FindPlace(world, guildId, slot.slotNo);
                place && Number(*place, "facility_id") == 0)
                (*place)["facility_id"] = facility.id;
}

// ---- Defenders

json::object Defender(int unitId, Key weapon = 0, Key armor = 0, Key kit = 0) {
    // The common form of a unit in a deck. "h" starts at -1, the value to which Prepare returns
    // it, and not at 0, which IsFallen takes for defeated.
    return {{"u", unitId}, {"w", weapon}, {"a", armor}, {"k", kit}, {"r", -1}, {"p", -1}, {"h", -1}};
}
// Units with a soldier's row take the level from it, and others from the member's heroes. A hero
// who is not found adds 0 but still counts in the division: levels 40, 40 and an unknown one give
// 80 / 3 = 26. An empty deck gives 0 without dividing.
int AverageLevel(World& world, Key uid, const json::array& units) {
    int levels = 0;
    for (const JsonObject unit : units) {
        const auto* const soldier = Rows<GuildSiegeObjectByLV>()[unit.Get("d", 0)];
        const json::object* const hero =
            soldier ? nullptr : world.Of(uid)["units"].First("unit_id", unit.Get("u", 0));
        levels += soldier ? soldier->unitLv : hero ? LevelOf(*hero) : 0;
    }
    return units.empty() ? 0 : levels / static_cast<int>(units.size());
}
// Adds the deck or overwrites it. An old deck keeps its facility_id, but its obstacles are
// emptied, so callers who want some must set them afterwards. The average has to be worked out
// before the units are moved into the record.
void Store(World& world, Key guildId, Key uid, int slot, json::array units) {
    json::object* deck = FindDeck(world, guildId, uid, slot);
    if (!deck)
        deck = &world.common()["siegeDecks"].Add(
            {{"guild_id", guildId}, {"user_id", uid}, {"slot", slot}, {"facility_id", 0}});
    (*deck)["average_unit_lv"] = AverageLevel(world, uid, units);
    (*deck)["unit_list"] = std::move(units);
    (*deck)["obstacles"] = json::array();
}
int SizeOf(int deckSlot) {
    return deckSlot == 0 ? ClientConst::GuildSiegeWarFortressDefDeckNum
                         : ClientConst::GuildSiegeWarFacilityDefDeckNum;
}

// Arms a member whom the computer plays: the first heroes fill the decks.
void ArmMember(World& world, Key guildId, Key uid) {
    constexpr int heroes = 22;
    Holder& member = world.Of(uid);
    const int level = LordLevel(member);
    // Heroes are given only when there are too few, so arming a member again does not start him
    // anew.
    if (member["units"].size() < heroes)
        BeginWith(member, {.lordLevel = level, .unitLevel = level, .heroes = heroes});
    // One iterator runs through all the decks, so no hero stands in two of them. If the heroes run
    // out, the later decks are shorter or empty.
    auto hero = member["units"].begin();
    for (int slot = 0; slot < decksOfMember; ++slot) {
        json::array units;
        for (int i = 0; i < SizeOf(slot) && hero != member["units"].end(); ++i, ++hero) {
            const json::object& unit = hero->second;
            units.push_back(Defender(Number(unit, "unit_id"), IdOf(unit, "weapon_tr"), IdOf(unit, "armor_tr"),
                                     IdOf(unit, "kit_tr")));
        }
        Store(world, guildId, uid, slot, std::move(units));
    }
}
// A soldier's decks are those of his setting, arranged as an officer has left them.
void ArmSoldier(World& world, Key guildId, Key uid) {
    const auto& settings = Rows<GuildSiegeNPCSetting>();
    if (settings.empty()) return;
    // Reduces a deck to the pairs that make up its setting. As these are sets, neither the order
    // of the units nor their positions matter in the comparison below.
    const auto kindsOf = [](const json::array& units) {
        std::set<std::pair<int, int>> kinds;
        for (const JsonObject unit : units) kinds.emplace(unit.Get("d", 0), unit.Get("e", 0));
        return kinds;
    };
    // The remainder keeps the index within the table: with 4 settings, soldier 6 gets the one at
    // index 2, the same as soldier 2.
    const GuildSiegeNPCSetting& setting = settings.begin()[static_cast<int>(uid) % settings.size()];
    for (int slot = 0; slot < decksOfMember; ++slot) {
        json::array units;
        for (int i = 0; i < std::min(SizeOf(slot), setting.unit.size()); ++i) {
            const GuildSiegeObjectByLV* const row = Rows<GuildSiegeObjectByLV>()[setting.unit[i]];
            // Units without a row are left out, and the deck is simply shorter.
            if (!row) continue;
            json::object unit = Defender(row->targetUnit);
            unit["d"] = row->id;
            unit["e"] = i < setting.equip.size() ? setting.equip[i] : 0;
            units.push_back(std::move(unit));
        }
        const json::object* const deck = FindDeck(world, guildId, uid, slot);
        // A deck with the same kinds stays untouched, which preserves an officer's arrangement
        // over repeated calls. When the setting has changed, the deck is built anew and the
        // arrangement is lost.
        if (!deck || kindsOf(ListIn(*deck, "unit_list")) != kindsOf(units))
            Store(world, guildId, uid, slot, std::move(units));
    }
}

// Writes the place's list back without the members for whom isLeaving is true. The list is kept as
// JSON text, so it is read, filtered and stored whole.
template <class Leaving>
void Unload(json::object& place, const Leaving& isLeaving) {
    json::array members;
    for (const json::value& member : ListIn(place, "loaded_member"))
        if (!isLeaving(JsonObject(member))) members.push_back(member);
    place["loaded_member"] = ToJson(members);
}
// Assigns the first deck to a fortress, and the others to two facilities; neighbours get different ones.
void Assign(World& world, Key guildId, Key uid) {
    std::vector<int> fortresses, facilities;
    // Counts the first decks already placed in the guild, which makes it the number of this member
    // in the order of assignment.
    int assigned = 0;
    for (const auto& [srl, place] : world.common()["siegePlaces"]) {
        if (IdOf(place, "guild_id") != guildId || Number(place, "facility_id") == 0) continue;
        const int slot = Number(place, "slot");
        (GuildManager::IsFortressSlot(Slot{slot}) ? fortresses : facilities).push_back(slot);
        for (const JsonObject member : ListIn(place, "loaded_member")) {
            // A member with a deck of his own in some place is assigned already, and nothing
            // changes. Lent heroes do not count, as they are placed separately.
            if (member.Get("u", Key{0}) == uid && member.Get("s", 0) != lentDeck) return;
            assigned += member.Get("s", 0) == 0;
        }
    }
    // The remainder wraps the number around the places, and without any suitable place the deck
    // stays unassigned.
    const auto load = [&](const std::vector<int>& places, int number, int deckSlot) {
        if (places.empty()) return;
        json::object& place =
            PlaceOf(world, guildId, places[static_cast<std::size_t>(number) % places.size()]);
        json::array members = ListIn(place, "loaded_member");
        members.push_back({{"u", uid}, {"s", deckSlot}, {"r", 0}});
        place["loaded_member"] = ToJson(members);
    };
    // Example with 2 fortresses and 5 facilities: the third member has number 2 and gets fortress
    // 2 % 2 = 0 and facilities 4 and 5 % 5 = 0. The fourth gets fortress 1 and facilities 1 and 2.
    load(fortresses, assigned, 0);
    load(facilities, 2 * assigned, 1);
    load(facilities, 2 * assigned + 1, 2);
}

// ---- Replies

json::array Those(World& world, const char* kind, Key guildId) {
    // Returns copies, so what callers hide or mark in them does not reach the world's records.
    json::array told;
    for (const auto& [srl, record] : world.common()[kind])
        if (IdOf(record, "guild_id") == guildId) told.push_back(record);
    return told;
}
// A place without defenders counts as fallen once attacks have begun.
json::array ToldPlaces(World& world, Key guildId) {
    json::array places = Those(world, "siegePlaces", guildId);
    // The mark is set only in the copies that are sent. Places without a facility are left alone,
    // as nothing there can be attacked.
    for (json::value& place : places)
        if (Number(place.as_object(), "facility_id") != 0 && SeasonOf(world).isAttack() &&
            IsTaken(world, place.as_object()))
            place.as_object()["fall"] = 1;
    return places;
}
json::object ToldCastle(World& world, Key guildId) {
    return {{"guild_id", guildId},
            {"facilities", Those(world, "siegeFacilities", guildId)},
            {"facility_wars", ToldPlaces(world, guildId)},
            {"stat", ToldStanding(world, guildId)}};
}
// Fills the same member of the packet as TellDecks, so in one reply the later of the two calls
// wins.
void TellCastle(Call& call, Key guildId) { call.packet["guild_siegewar"] = ToldCastle(call.world, guildId); }
// The heroes in another guild's deck show only once the deck was scouted in this war, and while the player
// attacks it.
void HideHeroes(Call& call, json::array& decks) {
    // Changes the decks that it is given, so it must get copies; with the stored records the
    // heroes would be lost.
    const Key guildId = GuildOf(call.world, call.player.uid);
    const Season season = SeasonOf(call.world);
    for (json::value& value : decks) {
        json::object& deck = value.as_object();
        // A deck that was never scouted falls back to the earliest date, and a scouting from an
        // earlier war lies before the beginning of this one, so neither opens the deck.
        const bool isScouted =
            JsonObject(deck).Get("recon_date", DateTime::MinValue) >= season.WarBegin(season.warOrder());
        const bool isAttacked = IdOf(deck, "lock_user") == call.player.uid;
        if (IdOf(deck, "guild_id") == guildId || isScouted || isAttacked) continue;
        json::array hidden;
        // Only "h" remains of each unit, so the player still sees how many there are and who has
        // fallen.
        for (const JsonObject unit : ListIn(deck, "unit_list")) hidden.push_back({{"h", unit.Get("h", -1)}});
        deck["unit_list"] = std::move(hidden);
    }
}

// The guild that the request names: the player's own, or the one that it fights against.
Key AskedGuild(Call& call, const char* argument = "guild_id") {
    // A request that names no guild means the player's own.
    const Key own = OwnGuild(call), asked = call.arguments.Get(argument, own);
    Require(asked == own || asked == OpponentOf(call.world, own), "gswar_err_not_in_league");
    return asked;
}

void GetInfo(Call& call) {
    // Unlike AskedGuild, this answers for any guild that exists, whether or not the player's guild
    // fights against it.
    const Key guildId = call.arguments.Get("guild_id", Key{0});
    Require(call.world.common()["guilds"].Find(guildId), "no such guild exist");
    call.packet["guilds"] = json::array{ToldGuild(call.world, guildId)};
    TellMembers(call.world, guildId, call.packet);
    // The result is not used, so the call is here for its effect and has to stay before the castle
    // is read.
    LeagueOf(call.world, guildId);
    TellCastle(call, guildId);
    // A member who looks at his own guild gets the full state of the war in addition.
    if (GuildOf(call.world, call.player.uid) == guildId) Tell(call);
}
void GetCastle(Call& call) {
    const Key guildId = AskedGuild(call);
    LeagueOf(call.world, guildId);
    TellCastle(call, guildId);
}
void GetAllDefenceDecks(Call& call) {
    const Key guildId = AskedGuild(call);
    TellDecks(call, guildId, Those(call.world, "siegeDecks", guildId));
}
void GetFacilityDefenceInfo(Call& call) {
    const Key guildId = AskedGuild(call);
    // The set drops decks that the request names twice. Decks that do not exist are left out of
    // the reply without an error.
    std::set<std::pair<Key, int>> asked;
    for (const JsonObject member : call.arguments.Array("member_list"))
        asked.emplace(member.Get("user_id", Key{0}), member.Get("slot", 0));
    json::array decks;
    for (const auto& [uid, slot] : asked)
        if (const json::object* const deck = FindDeck(call.world, guildId, uid, slot)) decks.push_back(*deck);
    TellDecks(call, guildId, std::move(decks));
}

// ---- Building

void PayGuildMoney(Call& call, Key guildId, int amount) {
    Require(PayFromGuild(call.world, guildId, GoodsType::GuildMoney, amount),
            "gswar_err_facility_not_enough");
}
// The price is taken after all the checks and before building, so a refused request costs nothing
// and an unpaid one builds nothing.
void ConstructFacility(Call& call) {
    const Key guildId = RequireRight(call, GuildPermission::SiegeWarMng);
    const GuildSiegeTownFacility& row = RowOf(call.arguments.Get("facility_id", 0));
    Require(!FindFacility(call.world, guildId, row.id), "gswar_err_facility_already_constructed");
    Require(GuildLevel(call.world, guildId) >= row.needGuildLv, "gswar_failed_construct_facility");
    PayGuildMoney(call, guildId, row.costValue);
    Build(call.world, guildId, row);
    Tell(call);
}
// Where members have placed the best that a facility offered, its new best takes over. A fortress has towers,
// barracks and obstacles of the facilities that help it.
void RenewObstacles(World& world, Key guildId, const GuildSiegeTownFacility& facility,
                    const GuildSiegeTownFacilityByLV& before, const GuildSiegeTownFacilityByLV& now) {
    using enum EnumData::GuildSiegeObjectType;
    using Helper = EnumData::GuildFacilityType;
    // Ties each type of obstacle to the facility that helps a fortress with it, and to the list in
    // a level's row that offers it. The member pointers let one loop compare the old and the new
    // row for all three.
    constexpr struct {
        EnumData::GuildSiegeObjectType type;
        Helper helper;
        Ints GuildSiegeTownFacilityByLV::*offered;
    } kinds[] = {{Tower, Helper::Tower, &GuildSiegeTownFacilityByLV::tower},
                 {Barracks, Helper::Barracks, &GuildSiegeTownFacilityByLV::spawner},
                 {Obstacle, Helper::Obstacle, &GuildSiegeTownFacilityByLV::obstacle}};
    ServerRecords& decks = world.common()["siegeDecks"];
    for (const auto& [srl, deck] : decks) {
        const GuildSiegeTownFacility* const place =
            Rows<GuildSiegeTownFacility>()[Number(deck, "facility_id")];
        if (IdOf(deck, "guild_id") != guildId || !place) continue;
        json::array obstacles = ListIn(deck, "obstacles");
        for (json::value& each : obstacles)
            for (const auto& [type, helper, offered] : kinds) {
                // Another facility's new level matters only to decks in a fortress, and only for
                // the type that this facility provides.
                const bool isHelped =
                    facility.facilityType == ToInt(helper) && place->slotType == ToInt(SlotType::Fortress);
                json::object& obstacle = each.as_object();
                // "s" is an index into the offered list, and only the last entry moves on: when a
                // list grows from 2 to 3, an obstacle with 1 becomes 2, and one with 0 stays as
                // the member chose it. Comparing addresses works because both rows come from the
                // same table.
                if ((place == &facility || isHelped) && Number(obstacle, "u") == ToInt(type) &&
                    Number(obstacle, "s") == (before.*offered).size() - 1)
                    obstacle["s"] = (now.*offered).size() - 1;
            }
        decks.Change(srl)["obstacles"] = std::move(obstacles);
    }
}
void ReinforceFacility(Call& call) {
    const Key guildId = RequireRight(call, GuildPermission::SiegeWarMng);
    const GuildSiegeTownFacility& row = RowOf(call.arguments.Get("facility_id", 0));
    json::object* const facility = FindFacility(call.world, guildId, row.id);
    Require(facility, "gswar_err_no_facility_to_reinforce");
    const int exp = Number(*facility, "exp"), target = call.arguments.Get("targetLv", 0);
    const int level = LevelUtil::GetGuildFacilityLevel(row.id, exp);
    // The client says which level it saw. A request sent twice, or after another officer's, no
    // longer matches and is not paid for again.
    Require(level == call.arguments.Get("curLv", 0), "gswar_err_already_reinforce_facility");
    const int most = LevelUtil::GetGuildSiegeMaxLevelByGuildLevel(row.id, GuildLevel(call.world, guildId));
    // Levels count from 1 and the list from 0, so the target must not exceed the list's size,
    // besides the limit that the guild's level sets.
    Require(target > level && target <= std::min(most, row.byLv.size()), "gswar_err_facility_reinforce");
    const auto* const reached = Rows<GuildSiegeTownFacilityByLV>()[row.byLv[target - 1]];
    Require(reached, "gswar_err_facility_reinforce");
    // Only the missing experience is paid: from 200 to a sum of 500, at a price of 3 for each
    // point, this is 300 * 3 = 900. The price has to be worked out before exp is overwritten.
    PayGuildMoney(call, guildId, (reached->expSum - exp) * ClientConst::GuildSiegeWarFacilityLvUpCostPerExp);
    (*facility)["exp"] = reached->expSum;
    // Uses the level read before the change, so it finds the row whose offers the members knew. At
    // level 0 there is none, and the obstacles stay.
    if (const auto* const before = Rows<GuildSiegeTownFacilityByLV>()[row.byLv.Get(level - 1, 0)])
        RenewObstacles(call.world, guildId, row, *before, *reached);
    Tell(call);
}

// The defenders of a replaced facility stay in the guild's defence, but need new places.
void Replace(World& world, Key guildId, int slot, int facilityId) {
    // Clears only the facility noted in each deck. The units stay stored, and so does the place's
    // list of members.
    json::object& place = PlaceOf(world, guildId, slot);
    place["facility_id"] = facilityId;
    for (const JsonObject member : ListIn(place, "loaded_member"))
        if (json::object* const deck = FindDeck(world, guildId, member.Get("u", Key{0}), member.Get("s", 0)))
            (*deck)["facility_id"] = 0;
}
bool IsLeft(int slot) {
    return GuildManager::GetFacilityColor(Slot{slot}) == GuildManager::FacilityColor::Red;
}
// Guilds without a league may rearrange at any time, the others whenever attacks are not under
// way.
void RequireCalm(Call& call, Key guildId) {
    Require(LeagueOf(call.world, guildId) == 0 || !SeasonOf(call.world).isAttack(),
            "gswar_err_not_in_set_defence_phase");
}
void ChangeFacility(Call& call) {
    const Key guildId = RequireRight(call, GuildPermission::SiegeWarMng);
    RequireCalm(call, guildId);
    const int slot = call.arguments.Get("slot", -1);
    const GuildSiegeTownFacility& row = RowOf(call.arguments.Get("facility_id", 0));
    Require(FindFacility(call.world, guildId, row.id), "gswar_err_facility_not_exist");
    // Relies on the free places standing next to each other in the enumeration, from LeftFree1 to
    // RightFree2.
    const bool isFree = slot >= ToInt(Slot::LeftFree1) && slot <= ToInt(Slot::RightFree2);
    const SlotType type{row.slotType};
    // A free facility fits only a free place, and a common one only the common place. Fortresses
    // and their linked facilities are left to ChangeFortress.
    Require(isFree ? type == SlotType::Free : slot == ToInt(Slot::Common) && type == SlotType::Common,
            "gswar_err_facility_war_not_exist");
    // The same facility may stand once on each side of the castle. The chosen place is compared
    // too, so putting a facility where it already stands is refused as well.
    for (const auto& [srl, place] : call.world.common()["siegePlaces"])
        Require(IdOf(place, "guild_id") != guildId || Number(place, "facility_id") != row.id ||
                    IsLeft(Number(place, "slot")) != IsLeft(slot),
                "gswar_err_facility_already_constructed");
    Replace(call.world, guildId, slot, row.id);
    Tell(call);
}
// Two fortresses change places, each with its linked facility.
void ChangeFortress(Call& call) {
    const Key guildId = RequireRight(call, GuildPermission::SiegeWarMng);
    RequireCalm(call, guildId);
    const int slot = call.arguments.Get("slot", -1);
    const GuildSiegeTownFacility& row = RowOf(call.arguments.Get("fortress_id", 0));
    Require(GuildManager::IsFortressSlot(Slot{slot}) && SlotType{row.slotType} == SlotType::Fortress &&
                FindFacility(call.world, guildId, row.id),
            "gswar_err_facility_war_not_exist");
    // The fortress places are 0 and 1, so 1 - slot is the other one. What stood here must be read
    // now, before anything is replaced.
    const int before = Number(PlaceOf(call.world, guildId, slot), "facility_id"), other = 1 - slot;
    // The linked places follow each other in the same order as the fortresses, so adding the first
    // one's number finds the right side.
    const auto stand = [&](int fortress, int id) {
        const int dependent = fortress + ToInt(Slot::LeftDependency);
        Replace(call.world, guildId, fortress, id);
        Replace(call.world, guildId, dependent, RowOf(id).linkedFacility);
    };
    // Only when the wanted fortress stands on the other side does that side get the old one.
    // Otherwise the other side stays as it is.
    if (Number(PlaceOf(call.world, guildId, other), "facility_id") == row.id) stand(other, before);
    stand(slot, row.id);
    Tell(call);
}

// ---- The defence

bool MayArrange(Call& call, Key uid) {
    // Players arrange their own decks without any special right, and an officer those of the
    // soldiers. For a soldier, a missing right ends the request in RequireRight; another member's
    // deck gives false.
    if (uid == call.player.uid) return true;
    if (uid == 0 || uid > soldiers) return false;
    RequireRight(call, GuildPermission::SiegeWarMng);
    return true;
}
void LoadMembers(Call& call) {
    const Key guildId = RequireRight(call, GuildPermission::SiegeWarMng);
    RequireCalm(call, guildId);
    // Everything is gathered and checked before the first place is written, so a refused request
    // leaves the whole defence as it was.
    std::map<int, json::array> loaded;
    std::set<std::pair<Key, int>> decks;
    for (const auto& [slot, members] : call.arguments.Object("facilities").members())
        for (const JsonObject member : members.as_array()) {
            // A name that is no number becomes -1, for which no place is found below.
            const int place = text::Parse<int>(std::string_view(slot)).value_or(-1);
            const Key uid = member.Get("user_id", Key{0});
            const int deckSlot = member.Get("slot", 0);
            DeckOf(call.world, guildId, uid, deckSlot);
            // First decks go to fortresses and the others to facilities, and the set refuses a
            // deck that is named for two places.
            Require(GuildManager::IsFortressSlot(Slot{place}) == (deckSlot == 0) &&
                        decks.emplace(uid, deckSlot).second,
                    "gswar_err_facility_war_not_exist");
            loaded[place].push_back({{"u", uid}, {"s", deckSlot}, {"r", 0}});
        }
    for (const auto& [slot, members] : loaded)
        Require(std::ssize(members) <= GuildManager::GetMaxFacilityMemberNum(Slot{slot}) &&
                    FindPlace(call.world, guildId, slot),
                "gswar_err_facility_war_not_exist");
    // The request describes the whole defence: indexing the map gives an empty list for a place
    // that was not named, so that place is cleared.
    for (int slot = 0; slot < ClientConst::GuildSiegeWarFacilityTotalNum; ++slot)
        if (json::object* const place = FindPlace(call.world, guildId, slot))
            (*place)["loaded_member"] = ToJson(loaded[slot]);
    TellCastle(call, guildId);
}

void SetDefenceDeck(Call& call) {
    const Key guildId = OwnGuild(call), uid = call.arguments.Get("user_id", Key{0});
    const int slot = call.arguments.Get("slot", -1), facilityId = call.arguments.Get("facility_id", 0);
    Require(MayArrange(call, uid) && slot >= 0 && slot < decksOfMember, "gswar_fail_insert_defence_deck");
    RequireCalm(call, guildId);
    // Only checks that the facility exists.
    RowOf(facilityId);
    const json::value units = call.arguments.Nested("unit_list"),
                      obstacles = call.arguments.Nested("obstacles");
    Require(units.is_array() && obstacles.is_array() && !units.get_array().empty() &&
                std::ssize(units.get_array()) <= SizeOf(slot) && obstacles.get_array().size() <= 20,
            "gswar_fail_insert_defence_deck");
    json::array stored;
    // An officer can arrange the computer's soldiers, but neither replace them nor send them away.
    const json::array soldiersThere =
        uid == call.player.uid ? json::array() : ListIn(DeckOf(call.world, guildId, uid, slot), "unit_list");
    const auto isSoldier = [&](const JsonObject& told) {
        return std::ranges::any_of(soldiersThere, [&](const JsonObject& soldier) {
            return soldier.Get("u", 0) == told.Get("u", 0) && soldier.Get("d", 0) == told.Get("d", 0) &&
                   soldier.Get("e", 0) == told.Get("e", 0);
        });
    };
    // Holds the units placed so far, so that none stands twice. The loop for forgotten soldiers
    // uses it again.
    std::set<int> known;
    for (const JsonObject told : units.get_array()) {
        const int unitId = told.Get("u", 0);
        const bool isOwn = uid == call.player.uid ? call.player["units"].First("unit_id", unitId) != nullptr
                                                  : isSoldier(told);
        Require(isOwn && known.insert(unitId).second, "gswar_fail_insert_defence_deck");
        // A player's hero may stand in only one of his own decks. The deck being set is skipped,
        // as its old units are about to be replaced, and the lent deck lies outside the loop.
        for (int other = 0; other < decksOfMember && uid == call.player.uid; ++other)
            if (const json::object* const deck = FindDeck(call.world, guildId, uid, other);
                deck && other != slot)
                Require(
                    std::ranges::none_of(ListIn(*deck, "unit_list"),
                                         [&](const JsonObject& unit) { return unit.Get("u", 0) == unitId; }),
                    "gswar_fail_insert_defence_deck");
        json::object unit =
            Defender(unitId, told.Get("w", Key{0}), told.Get("a", Key{0}), told.Get("k", Key{0}));
        for (const char* const number : {"r", "p"}) unit[number] = told.Get(number, -1);
        // Copied only when told, so that heroes do not get the members by which AverageLevel and
        // ArmSoldier know soldiers.
        for (const char* const number : {"d", "e"})
            if (told.Find(number)) unit[number] = told.Get(number, 0);
        stored.push_back(std::move(unit));
    }
    // Only their deck knows the soldiers: whoever was left out would be lost, and takes a free place instead.
    for (const JsonObject soldier : soldiersThere) {
        // Example: the deck has soldiers 5, 8 and 9 and the request names 8 and 9. Both are known
        // by now, so only 5 is added, with -1 for its position.
        if (!known.insert(soldier.Get("u", 0)).second) continue;
        json::object unit = Defender(soldier.Get("u", 0));
        for (const char* const number : {"d", "e"}) unit[number] = soldier.Get(number, 0);
        stored.push_back(std::move(unit));
    }
    // Has to come before the facility and the obstacles are set, because Store adds a missing deck
    // and empties the obstacles.
    Store(call.world, guildId, uid, slot, std::move(stored));
    json::object& deck = DeckOf(call.world, guildId, uid, slot);
    deck["facility_id"] = facilityId;
    json::array& built = deck["obstacles"].emplace_array();
    for (const JsonObject told : obstacles.get_array()) {
        json::object obstacle;
        for (const char* const member : {"u", "s", "r", "p"}) obstacle[member] = told.Get(member, -1);
        built.push_back(std::move(obstacle));
    }
    TellDecks(call, guildId, {deck});
}

// Registers decks for a player who has never arranged any.
void RegistDefaultDeck(Call& call) {
    const Key guildId = OwnGuild(call);
    LeagueOf(call.world, guildId);
    // The first deck stands for all of them: if it is there, the request does nothing, and the
    // member's own arrangement survives.
    if (FindDeck(call.world, guildId, call.player.uid, 0)) return;
    constexpr const char* lists[] = {"fortress_unit_list", "facility_unit_list_0", "facility_unit_list_1"};
    for (int slot = 0; slot < decksOfMember; ++slot) {
        const json::value told = call.arguments.Nested(lists[slot]);
        Require(told.is_array(), "gswar_fail_insert_defence_deck");
        json::array units;
        std::set<int> known;
        // Unlike SetDefenceDeck, this passes over surplus units, repeated ones and heroes whom the
        // player lacks, instead of refusing the request.
        for (const JsonObject unit : told.get_array())
            if (std::ssize(units) < SizeOf(slot) && known.insert(unit.Get("u", 0)).second &&
                call.player["units"].First("unit_id", unit.Get("u", 0)))
                units.push_back(Defender(unit.Get("u", 0), unit.Get("w", Key{0}), unit.Get("a", Key{0}),
                                         unit.Get("k", Key{0})));
        Store(call.world, guildId, call.player.uid, slot, std::move(units));
    }
    // Assign loads all the decks by number, including one that was stored empty.
    Assign(call.world, guildId, call.player.uid);
}

const Serves siege({{"/guildSiegeWar/getInfo", GetInfo},
                    {"/guildSiegeWar/initFacilities", GetCastle},
                    {"/guildSiegeWar/initFacilityWars", GetCastle},
                    {"/guildSiegeWar/getAllFacilityWars", GetCastle},
                    {"/guildSiegeWar/getAllDefenceDecks", GetAllDefenceDecks},
                    {"/guildSiegeWar/getFacilityDefenceInfo", GetFacilityDefenceInfo},
                    {"/guildSiegeWar/constructFacility", ConstructFacility},
                    {"/guildSiegeWar/reinforceFacility", ReinforceFacility},
                    {"/guildSiegeWar/changeFacility", ChangeFacility},
                    {"/guildSiegeWar/changeFortress", ChangeFortress},
                    {"/guildSiegeWar/loadMembers", LoadMembers},
                    {"/guildSiegeWar/setDefenceDeck", SetDefenceDeck},
                    {"/guildSiegeWar/registDefaultDeck", RegistDefaultDeck}});

}  // namespace

// Makes the guild's castle ready for a war, and creates it on the first call. Each call heals the
// defenders, takes back lent heroes and frees locked decks, so a call during attacks would undo
// their results.
void Prepare(World& world, Key guildId) {
    const json::object guild = ToldGuild(world, guildId);
    const json::object* const commander = world.common()["guildMembers"].Find(IdOf(guild, "owner"));
    const bool isComputers = commander && commander->contains("computer");
    // The first place stands for the whole castle, as all of them are added together.
    if (!FindPlace(world, guildId, 0)) {
        for (int slot = 0; slot < ClientConst::GuildSiegeWarFacilityTotalNum; ++slot)
            world.common()["siegePlaces"].Add({{"guild_id", guildId},
                                               {"slot", slot},
                                               {"facility_id", 0},
                                               {"loaded_member", "[]"},
                                               {"fall", 0}});
        // Players build the facilities that cost something themselves.
        for (const GuildSiegeTownFacility& row : Rows<GuildSiegeTownFacility>())
            if (row.costValue == 0 || isComputers) Build(world, guildId, row);
        // Counted last in the condition, so only this guild's computer members use up the two
        // posts. They are armed before they are assigned, and the facilities are built earlier
        // still, since Assign passes over empty places.
        int officers = 0;
        for (const auto& [uid, member] : world.common()["guildMembers"])
            if (member.contains("computer") && GuildOf(world, uid) == guildId && officers++ < 2) {
                ArmMember(world, guildId, uid);
                Assign(world, guildId, uid);
            }
        for (Key uid = 1; uid <= soldiers; ++uid) Assign(world, guildId, uid);
    }
    // Done at each call, so that soldiers follow a changed setting; an unchanged one leaves their
    // decks alone.
    for (Key uid = 1; uid <= soldiers; ++uid) ArmSoldier(world, guildId, uid);
    // In worlds from earlier versions members have left their decks behind.
    std::set<Key> gone;
    // The ids are gathered first because RemoveMember deletes from the very records that this loop
    // walks through. Soldiers are left out, as they are not to be looked up as members.
    for (const auto& [srl, deck] : world.common()["siegeDecks"])
        if (const Key uid = IdOf(deck, "user_id");
            IdOf(deck, "guild_id") == guildId && uid > soldiers && GuildOf(world, uid) != guildId)
            gone.insert(uid);
    for (const Key uid : gone) RemoveMember(world, guildId, uid);
    for (const auto& [srl, place] : world.common()["siegePlaces"])
        if (IdOf(place, "guild_id") == guildId) {
            json::object& ready = world.common()["siegePlaces"].Change(srl);
            ready["fall"] = 0;
            // Lent decks leave their places here and are emptied below, so SendLentHeroes has to
            // run after this function.
            Unload(ready, [](const JsonObject& member) { return member.Get("s", 0) == lentDeck; });
        }
    for (const auto& [srl, record] : world.common()["siegeDecks"]) {
        if (IdOf(record, "guild_id") != guildId) continue;
        json::object& deck = world.common()["siegeDecks"].Change(srl);
        json::array units = ListIn(deck, "unit_list");
        for (json::value& unit : units) unit.as_object()["h"] = -1;
        // The member's own units stay, now with -1 again, whereas the lent deck is kept as an
        // empty record for the next time.
        deck["unit_list"] = Number(deck, "slot") == lentDeck ? json::array() : std::move(units);
        deck["lock_user"] = 0;
    }
}

void SendLentHeroes(World& world, Key guildId) {
    for (const auto& [srl, lent] : world.common()["siegeSupportDecks"]) {
        const Key uid = IdOf(lent, "user_id");
        // A loan no longer counts once its owner has left the guild.
        if (IdOf(lent, "guild_id") != guildId || GuildOf(world, uid) != guildId) continue;
        json::array units;
        // Heroes whom the owner no longer has are dropped from the loan.
        for (const JsonObject unit : ListIn(lent, "unit_list"))
            if (const int id = unit.Get("u", 0); world.Of(uid)["units"].First("unit_id", id))
                units.push_back(
                    Defender(id, unit.Get("w", Key{0}), unit.Get("a", Key{0}), unit.Get("k", Key{0})));
        json::object* weakest = nullptr;
        // Starting from the limit means that full places are never chosen. The comparison below is
        // strict, so the earliest wins a tie: with 3, 2 and 2 members it is the second place.
        std::size_t fewest = ClientConst::GuildSiegeWarFacilityMemberNum;
        // Runs from the first linked facility to the common one, so the fortresses before them get
        // no lent heroes.
        for (int slot = ToInt(Slot::LeftDependency); slot <= ToInt(Slot::Common); ++slot) {
            json::object* const place = FindPlace(world, guildId, slot);
            if (!place || Number(*place, "facility_id") == 0) continue;
            const json::array members = ListIn(*place, "loaded_member");
            const bool isThere = std::ranges::any_of(
                members, [uid](const JsonObject& member) { return member.Get("u", Key{0}) == uid; });
            // A place where the owner already defends is passed over.
            if (isThere || members.size() >= fewest) continue;
            weakest = place;
            fewest = members.size();
        }
        // Nothing is stored when no hero is left or no place has room, so no deck remains without
        // a place.
        if (units.empty() || !weakest) continue;
        Store(world, guildId, uid, lentDeck, std::move(units));
        json::array members = ListIn(*weakest, "loaded_member");
        members.push_back({{"u", uid}, {"s", lentDeck}, {"r", 0}});
        (*weakest)["loaded_member"] = ToJson(members);
    }
}

void RemoveMember(World& world, Key guildId, Key uid) {
    // Takes the member's defence, attack and lent decks, but only those in this guild.
    for (const char* const kind : {"siegeDecks", "siegeAttackDecks", "siegeSupportDecks"}) {
        // Keys are gathered first, since removing records while walking through them would upset
        // the loop.
        std::vector<Key> decks;
        for (const auto& [srl, deck] : world.common()[kind])
            if (IdOf(deck, "guild_id") == guildId && IdOf(deck, "user_id") == uid) decks.push_back(srl);
        for (const Key srl : decks) world.common()[kind].Remove(srl);
    }
    // Matches by user alone, so the member's own decks and his lent one leave their places
    // together.
    for (const auto& [srl, place] : world.common()["siegePlaces"])
        if (IdOf(place, "guild_id") == guildId)
            Unload(world.common()["siegePlaces"].Change(srl),
                   [uid](const JsonObject& member) { return member.Get("u", Key{0}) == uid; });
}

void TellDecks(Call& call, Key guildId, json::array decks) {
    // The decks were passed by value, so hiding heroes here changes only the reply.
    HideHeroes(call, decks);
    json::array results;
    for (const json::value& deck : decks) {
        const Key uid = IdOf(deck.as_object(), "user_id");
        int won = 0, lost = 0;
        // Results older than 30 days do not count. They are seen from the defender's side: an
        // attacker's win adds to the losses.
        const DateTime monthAgo = call.world.Now() - TimeSpan::FromDays(30);
        for (const auto& [srl, battle] : call.world.common()["siegeBattles"])
            if (IdOf(battle, "def_user_id") == uid && IdOf(battle, "def_guild_id") == guildId &&
                JsonObject(battle).Get("reg_date", DateTime::MinValue) > monthAgo)
                ++(Number(battle, "atk_win") != 0 ? lost : won);
        json::object result{{"user_id", uid}, {"defence_win", won}, {"defence_lose", lost}};
        // Names the season as of seven days ago, not the running one.
        const std::string season = SeasonAt(call.world.Now() - TimeSpan::FromDays(7));
        if (const auto standing =
                uid <= soldiers ? std::nullopt
                                : StandingOf(call.world, call.world.Of(uid), annihilationSeasons, season)) {
            const SeasonPlace place = PlaceOf(call.world, *standing, annihilationSeasons, season);
            // The place counts from 0 and the rank from 1. Soldiers, and members without a
            // standing, get neither of these two members.
            result["pvp_rank"] = place.place + 1;
            result["pvp_rank_total"] = place.participants;
        }
        results.push_back(std::move(result));
    }
    call.packet["guild_siegewar"] = {
        {"guild_id", guildId}, {"defence_decks", std::move(decks)}, {"defence_etc_info", std::move(results)}};
}

// Gives the player the whole state of the war: his own guild openly, and the enemy with its heroes
// hidden as in TellDecks.
void Tell(Call& call) {
    const Key guildId = OwnGuild(call), enemy = OpponentOf(call.world, guildId);
    // Attacks in both directions are brought up to date before anything is read, so that the
    // castles and the league below already show their results.
    if (enemy != 0 && SeasonOf(call.world).isAttack())
        for (const bool attacks : {true, false})
            LetPeopleAttack(call.world, WarOf(call.world, guildId, attacks));
    json::object mine = ToldCastle(call.world, guildId);
    mine["guild"] = ToldGuild(call.world, guildId);
    mine["guild_storage"] = Those(call.world, "guildStorage", guildId);  // building has its price
    mine["defence_decks"] = Those(call.world, "siegeDecks", guildId);
    call.packet["myGuildData"] = std::move(mine);
    call.packet["leagueData"] = ToldLeague(call.world, guildId);
    // Without an opponent the reply ends here, and has neither the enemy's data nor the player's
    // points.
    if (enemy == 0) return;
    json::object theirs = ToldCastle(call.world, enemy);
    theirs["guild"] = ToldGuild(call.world, enemy);
    json::array decks = Those(call.world, "siegeDecks", enemy);
    // Must come before the decks are moved into the reply, or the enemy's heroes would be shown.
    HideHeroes(call, decks);
    theirs["defence_decks"] = std::move(decks);
    TellMembers(call.world, enemy, theirs);
    call.packet["enemyGuildData"] = std::move(theirs);
    int attack = 0, defence = 0;
    const json::value league = call.packet["leagueData"];
    // Adds up the player's own points from the league data just told: two attacks worth 30 and 20
    // make 50. Each list has its own name for the points, and battles of other members are passed
    // over.
    for (const auto& [battles, points, sum] :
         {std::tuple("atks", "atk_point", &attack), {"defs", "def_point", &defence}})
        for (const JsonObject battle : JsonObject(league).Object(battles).Array("upserted"))
            if (battle.Get("user_id", Key{0}) == call.player.uid) *sum += battle.Get(points, 0);
    call.myData["stat"] = {
        {"user_id", call.player.uid}, {"guild_id", guildId}, {"atk_point", attack}, {"def_point", defence}};
}

}  // namespace Siege
