// Attacks on the castles of guilds: who marches, what becomes of the battles, and the people of the computer,
// who attack as well.
#include "core/client_const.h"
#include "data/tables/guild_siege.h"
#include "guild/siege/siege_slots.h"
#include "server/goods.h"
#include "server/guild/guild_siege.h"
#include "server/heroes/decks.h"
#include "server/land/open_battles.h"
#include "server/people/mail.h"

using GuildPermission = EnumData::GuildPermission;

namespace Siege {

namespace {

// The client's clock begins when the map stands, and the report takes its time, too.
constexpr int minutesOfBattle = ClientConst::GuildSiegeWarBattleExpireTime + 5;

// A lock needs both a holder and a recent date, so one left by a battle that never reports runs
// out by itself. A deck without lock_date reads as MinValue and is free.
bool IsLocked(const World& world, const json::object& deck) {
    const DateTime locked = JsonObject(deck).Get("lock_date", DateTime::MinValue);
    return IdOf(deck, "lock_user") != 0 && locked + TimeSpan::FromMinutes(minutesOfBattle) > world.Now();
}

// ---- Decks for attacks, and lent heroes

json::object* MyDeck(Call& call, const char* kind) {
    // The kind is the name of the record collection. The guild belongs to the key, so a deck made
    // in another guild is not found. Callers have to expect a null pointer.
    return Find(call.world, kind, OwnGuild(call), {{"user_id", call.player.uid}});
}
json::object& AttackDeck(Call& call) {
    json::object* const deck = MyDeck(call, "siegeAttackDecks");
    Require(deck, "gswar_err_atk_deck_not_exists");
    return *deck;
}
// The heroes of an attacking deck; those who fought in an earlier war are ready again.
json::array Attackers(Call& call, const json::object& deck) {
    // This is a copy. The stored deck changes only when the caller hands the list to SetAttackers.
    json::array units = ListIn(deck, "unit_list");
    const Season season = SeasonOf(call.world);
    // The second war begins three sequences after the season. A deck last stored in the first war,
    // say 1.5 sequences in, is older than that, so its marks read as 0 as soon as warOrder gives
    // 2.
    if (JsonObject(deck).Get("upd_date", DateTime::MinValue) < season.WarBegin(season.warOrder()))
        for (json::value& unit : units) unit.as_object()["t"] = 0;
    return units;
}
// Replaces the whole list and stamps upd_date, by which Attackers tells marks of this war from old
// ones. Read the list through Attackers before storing it here: the new stamp would make old marks
// count for this war.
void SetAttackers(Call& call, json::array units) {
    json::object* deck = MyDeck(call, "siegeAttackDecks");
    // A member's first deck in a guild creates the record; later ones overwrite its list and date
    // but keep reg_date.
    if (!deck)
        deck = &call.world.common()["siegeAttackDecks"].Add({{"guild_id", OwnGuild(call)},
                                                             {"user_id", call.player.uid},
                                                             {"reg_date", DateOf(call.world.Now())}});
    (*deck)["unit_list"] = std::move(units);
    (*deck)["upd_date"] = DateOf(call.world.Now());
    call.packet["guild_siegewar_attack_deck"] = *deck;
}
void GetAttackDeck(Call& call) {
    if (const json::object* const deck = MyDeck(call, "siegeAttackDecks"))
        call.packet["guild_siegewar_attack_deck"] = *deck;
}
void InitAttackDeck(Call& call) {
    const auto ids = call.arguments.Get("unit_list", std::vector<int>());
    // A set drops duplicates, so equal sizes prove that no hero is named twice. A missing list
    // reads as empty and fails the count.
    Require(std::ssize(ids) == ClientConst::GuildSiegeWarAttackDeckUnit &&
                std::set(ids.begin(), ids.end()).size() == ids.size(),
            "gswar_err_atk_deck_not_exist");
    json::array units;
    for (const int id : ids) {
        // Each hero has to be among the player's own units; one unknown id refuses the whole deck.
        Require(call.player["units"].First("unit_id", id), "gswar_err_atk_deck_not_exist");
        units.push_back({{"u", id}, {"t", 0}});
    }
    SetAttackers(call, std::move(units));
}
// Marks heroes as used by setting their "t", which must still be 0. The work is done on a copy, so
// a refusal at the third hero leaves the first two unmarked in the stored deck.
void Spend(Call& call, const std::vector<int>& ids, int usedType) {
    json::array units = Attackers(call, AttackDeck(call));
    for (const int id : ids) {
        const auto found =
            std::ranges::find_if(units, [&](const JsonObject& unit) { return unit.Get("u", 0) == id; });
        // With a usedType other than 0 this also refuses an id that is named twice: for 7, 7 and
        // type 1 the first pass sets t to 1 and the second finds it there.
        Require(found != units.end() && Number(found->as_object(), "t") == 0,
                "gswar_err_already_attacked_facility_type");
        found->as_object()["t"] = usedType;
    }
    SetAttackers(call, std::move(units));
}
void UpdateAttackDeck(Call& call) {
    Spend(call, call.arguments.Get("unit_list", std::vector<int>()), call.arguments.Get("used_type", 0));
}
void InheritAttackDeck(Call& call) {
    // The stored list is read directly and not through Attackers, since the marks are cleared in
    // any case.
    json::array units = ListIn(AttackDeck(call), "unit_list");
    for (json::value& unit : units) unit.as_object()["t"] = 0;
    SetAttackers(call, std::move(units));
}

void GetSupportDeck(Call& call) {
    if (const json::object* const deck = MyDeck(call, "siegeSupportDecks"))
        call.packet["guild_support_deck"] = *deck;
}
void SetSupportDeck(Call& call) {
    const json::array units = LineUp(call, "unit_list", ClientConst::GuildSiegeWarSupportNum);
    json::object* deck = MyDeck(call, "siegeSupportDecks");
    // There is one support deck for each member and guild; setting it again replaces the heroes in
    // the same record.
    if (!deck)
        deck = &call.world.common()["siegeSupportDecks"].Add(
            {{"guild_id", OwnGuild(call)}, {"user_id", call.player.uid}});
    (*deck)["unit_list"] = units;
    call.packet["guild_support_deck"] = *deck;
}

// ---- Battles

void ReconDefenceDeck(Call& call) {
    const Key guildId = RequireRight(call, GuildPermission::SiegeWarMng);
    // The right is checked first. WarOf is asked for the war in which the guild attacks, so its
    // own defence can't be named here.
    const Key warId = WarOf(call.world, guildId, true), enemy = OpponentOf(call.world, guildId);
    // A missing war_id reads as 0, which would match a guild without a war; hence the separate
    // test for 0.
    Require(warId != 0 && warId == call.arguments.Get("war_id", Key{0}), "gswar_not_found_war");
    json::object& war = call.world.common()["siegeWars"].Change(warId);
    // The count is kept in the war, so all members of the attacking guild draw on the same number
    // of recons.
    Require(Number(war, "recon_num") < ClientConst::GuildSiegeWarReconNum, "gswar_no_recon_num");
    json::object& deck =
        DeckOf(call.world, enemy, call.arguments.Get("recon_user_id", Key{0}), call.arguments.Get("slot", 0));
    const Season season = SeasonOf(call.world);
    // The date is kept in the deck. One at or after the beginning of this war bars another recon
    // by whichever member, while one from the earlier war does not count.
    Require(JsonObject(deck).Get("recon_date", DateTime::MinValue) < season.WarBegin(season.warOrder()),
            "gswar_already_recon");
    // Changes start only after the last check, so a refused request uses up no recon.
    war["recon_num"] = NumberOf(war, "recon_num") + 1;
    deck["recon_date"] = DateOf(call.world.Now());
    TellDecks(call, enemy, {deck});
    call.packet["wars"] = ToldLeague(call.world, guildId).at("wars").at("upserted");
}

// The place of the defender whom the request names.
json::object& AttackedPlace(Call& call, Key enemy) {
    const Key uid = call.arguments.Get("enemy_user_id", Key{0});
    const int facilityId = call.arguments.Get("facility_id", 0),
              deckSlot = call.arguments.Get("defence_deck_slot", 0);
    // Slots without a place are passed over. The facility, the member and the number of the
    // member's deck must all match, because a member may have several decks and a place several
    // defenders.
    for (int slot = 0; slot < ClientConst::GuildSiegeWarFacilityTotalNum; ++slot)
        if (json::object* const place = FindPlace(call.world, enemy, slot);
            place && Number(*place, "facility_id") == facilityId)
            for (const JsonObject member : ListIn(*place, "loaded_member"))
                if (member.Get("u", Key{0}) == uid && member.Get("s", 0) == deckSlot) return *place;
    throw Refusal("gswar_err_facility_war_not_exist");
}
// The deck that the request names, which has to be open to the player's attack.
json::object& AttackedDeck(Call& call) {
    const Key guildId = OwnGuild(call), enemy = OpponentOf(call.world, guildId);
    const Key warId = WarOf(call.world, guildId, true);
    Require(enemy != 0 && enemy == call.arguments.Get("enemy_guild_id", Key{0}), "gswar_err_not_in_league");
    Require(warId == call.arguments.Get("war_id", Key{0}), "gswar_not_found_war");
    // The order matters: AttackedPlace refuses by itself when it finds nothing, and it is asked
    // only in an attack sequence. Outside of one the player therefore learns of the phase, not of
    // a missing place.
    Require(SeasonOf(call.world).isAttack() &&
                IsOpen(call.world, warId, Slot{Number(AttackedPlace(call, enemy), "slot")}, call.world.Now()),
            "gswar_err_not_in_attack_phase");
    json::object& deck = DeckOf(call.world, enemy, call.arguments.Get("enemy_user_id", Key{0}),
                                call.arguments.Get("defence_deck_slot", 0));
    // The player's own lock is no obstacle, so the check can be passed again by whoever already
    // holds the deck.
    Require(!IsLocked(call.world, deck) || IdOf(deck, "lock_user") == call.player.uid,
            "gswar_somone_already_attack_now");
    Require(!IsFallen(deck), "gswar_err_def_deck_not_exists");
    return deck;
}
// Other clients name the deck only when the battle begins.
void CheckMarch(Call& call, int) {
    // Called for its refusals only; the deck is not used. StartBattle makes the same checks again,
    // so a march without a named deck is still checked there.
    if (call.arguments.Find("enemy_user_id")) AttackedDeck(call);
}
void StartBattle(Call& call) {
    json::object& deck = AttackedDeck(call);
    const json::object& place = AttackedPlace(call, IdOf(deck, "guild_id"));
    const Slot slot{Number(place, "slot")};
    const auto ids = call.arguments.Get("unit_list", std::vector<int>());
    // At least one hero has to march, and at most as many as this kind of slot admits.
    Require(!ids.empty() && std::ssize(ids) <= GuildManager::GetMaxFacilityAtkUnitNum(slot),
            "gswar_err_atk_deck_not_exist");
    // The type tells where a hero was used, but Spend asks only for 0. A hero marked 1 at an
    // ordinary facility is therefore refused at a fortress too, within the same war.
    Spend(call, ids, GuildManager::IsFortressSlot(slot) ? 2 : 1);
    BeginBattle(call, "guildSiege", Number(deck, "srl"));
    // From here on IsLocked keeps others away until Count clears the holder or the time runs out.
    deck["lock_user"] = call.player.uid;
    deck["lock_date"] = DateOf(call.world.Now());
    // Count and EndBattle rely on these two ids. They are fixed now, so that the result goes to
    // this war and place even if the player is in another guild by then.
    json::object& battle = call.player["_battle"].ChangeOrAdd(1);
    battle["siegeWar"] = WarOf(call.world, OwnGuild(call), true);
    battle["siegePlace"] = IdOf(place, "srl");
    Tell(call);
}

// Fallen defenders stay fallen for the rest of the war.
void TakeLosses(const JsonObject& defenders, json::object& deck, bool isWon) {
    // The remaining health by hero, as the report gives it; a reported hero without "h" counts as
    // fallen.
    std::map<int, int> left;
    for (const JsonObject unit : defenders.Array("units")) left[unit.Get("u", 0)] = unit.Get("h", 0);
    json::array units = ListIn(deck, "unit_list");
    // A victory fells the whole deck, whatever was reported. After a defeat only reported heroes
    // change: with heroes 5 and 8 in the deck and a report of -3 for 5 alone, 5 gets 0 and 8 keeps
    // its health. On a victory the iterator may be the end and is not read.
    for (json::value& unit : units)
        if (const auto found = left.find(Number(unit.as_object(), "u")); isWon || found != left.end())
            unit.as_object()["h"] = isWon ? 0 : std::max(0, found->second);
    deck["unit_list"] = std::move(units);
}
// The defender is 0 when the deck no longer exists. The time is given by the caller because
// attacks of the computer's members are entered later than they took place.
struct Outcome {
    Key attacker, defender;
    bool isWin;
    DateTime time;
};
// Adds one battle to the war's totals and to the list of battles. The points go to the winner, so
// a failed attack on a place other than a fortress gives the defenders 10 and the attackers 0.
void Record(World& world, Key warId, const json::object& place, const Outcome& battle) {
    json::object& war = world.common()["siegeWars"].Change(warId);
    const int points = GuildManager::IsFortressSlot(Slot{Number(place, "slot")}) ? 20 : 10;
    const char* const winner = battle.isWin ? "atk_point" : "def_point";
    war[winner] = NumberOf(war, winner) + points;
    war["battle_cnt"] = NumberOf(war, "battle_cnt") + 1;
    // LetPeopleAttack finds in these rows who has fought in a war. The guilds are taken from the
    // war, not from where the two players are now.
    world.common()["siegeBattles"].Add({{"league_id", war.at("league_id")},
                                        {"war_id", warId},
                                        {"facility_id", place.at("facility_id")},
                                        {"atk_guild_id", war.at("atk_guild_id")},
                                        {"def_guild_id", war.at("def_guild_id")},
                                        {"atk_user_id", battle.attacker},
                                        {"def_user_id", battle.defender},
                                        {"atk_win", battle.isWin ? 1 : 0},
                                        {"reg_date", DateOf(battle.time)},
                                        {"atk_point", battle.isWin ? points : 0},
                                        {"def_point", battle.isWin ? 0 : points}});
}
// A place falls with its last defender.
bool HasJustFallen(World& world, json::object& place) {
    // The old mark has to be read before it is overwritten: only the change from 0 to 1 gives
    // true, so a place that is already down is not reported again. Losses must be stored in the
    // decks before this call.
    const bool hasStood = Number(place, "fall") == 0;
    const bool isTaken = IsTaken(world, place);
    place["fall"] = isTaken ? 1 : 0;
    return hasStood && isTaken;
}

void RewardCapture(Call& call, int facilityId) {
    const GuildSiegeTownFacility* const row = Rows<GuildSiegeTownFacility>()[facilityId];
    // Facilities without a row or without a reward send no mail.
    if (!row || row->reward0 == 0) return;
    SendMail(
        call.world, call.player,
        {{"type", mailOfTheGame},
         {"title", std::string(row->name)},
         {"message", "연합 공방전 함락 보상"},
         {"rewards", DrawReward(call.world, call.player, EnumData::RewardType{row->type0}, row->reward0)}});
}

// Counts the siege battle of a player's "_battle" for the war in which it was begun, whatever has become of
// the guilds and their members since. Returns the attacked deck, or none when its owner has left the guild.
json::object* Count(World& world, Key attacker, const json::object& battle, bool isWin) {
    ServerRecords& decks = world.common()["siegeDecks"];
    const Key srl = IdOf(battle, "guildSiege");
    // Change is called only for a deck that Find has confirmed.
    json::object* const deck = decks.Find(srl) ? &decks.Change(srl) : nullptr;
    // The lock may have run out and passed to another player; that player's lock has to stay.
    if (deck && IdOf(*deck, "lock_user") == attacker) (*deck)["lock_user"] = 0;
    const Key warId = IdOf(battle, "siegeWar");
    const json::object* const place = world.common()["siegePlaces"].Find(IdOf(battle, "siegePlace"));
    // Points need both the war and the place. If either record is gone, the battle is not entered,
    // but the lock has been released all the same.
    if (place && world.common()["siegeWars"].Find(warId))
        Record(world, warId, *place, {attacker, deck ? IdOf(*deck, "user_id") : 0, isWin, world.Now()});
    return deck;
}
// Counts as a defeat without any report: the defenders get the points and the deck is released,
// but its heroes keep their health.
void LoseBattle(World& world, Holder& player) { Count(world, player.uid, player["_battle"][1], false); }
// Season and order must both match. The first war of a season stops being this war as soon as
// sequence 2 begins.
bool IsOfThisWar(World& world, const json::object& war) {
    const Season season = SeasonOf(world);
    return IdOf(war, "season") == season.id() && Number(war, "war_order") == season.warOrder();
}

// When the war has ended meanwhile, all defenders stand again. The attacker may have been expelled.
void EndBattle(Call& call) {
    // A copy, because Count still needs the ids after CloseBattle has dealt with the player's
    // record.
    const json::object battle = call.player["_battle"].ChangeOrAdd(1);
    const Key warId = IdOf(battle, "siegeWar");
    Require(warId != 0 && warId == call.arguments.Get("war_id", Key{0}), "gswar_err_no_attack_battle");
    Require(IdOf(battle, "guildSiege") != 0, "gswar_err_battle_was_lost");
    CloseBattle(call, "guildSiege", Number(battle, "guildSiege"));
    const bool isWin = call.arguments.Get("isWin", false);
    // Read anew at each call, before and after Count. A victory at a fortress takes atk_point from
    // 40 to 60 and tells 20; a defeat tells 0, since its points go to def_point.
    const auto points = [&] { return NumberOf(call.world.common()["siegeWars"][warId], "atk_point"); };
    const std::int64_t before = points();
    json::object* const deck = Count(call.world, call.player.uid, battle, isWin);
    call.packet["gained_point"] = points() - before;
    if (IsOfThisWar(call.world, call.world.common()["siegeWars"][warId])) {
        json::object& place = call.world.common()["siegePlaces"].Change(IdOf(battle, "siegePlace"));
        if (deck) TakeLosses(call.arguments.Object("defenders"), *deck, isWin);
        // HasJustFallen has to stand first: it also stores the place's mark, which must happen
        // after a defeat as well. It comes after TakeLosses, whose result it looks at.
        if (HasJustFallen(call.world, place) && isWin) RewardCapture(call, Number(place, "facility_id"));
    }
    if (GuildOf(call.world, call.player.uid) != 0) Tell(call);
}
void StartShamBattle(Call& call) {
    const Key guildId = OwnGuild(call), opponent = call.arguments.Get("opponent_id", Key{0});
    // The opponent is a member of the player's own guild. The deck itself isn't used; the call
    // refuses the request if that member has none in slot 0.
    DeckOf(call.world, guildId, opponent, 0);
    BeginBattle(call, "guildSiegeSham", 1);
}

// The minutes are those of IsLocked, so a battle and the lock on its deck are given the same time.
const BattleKind kind({.kind = "guildSiege",
                       .mode = EnumData::BattleMode::GuildSiegeWar,
                       .check = CheckMarch,
                       .minutes = minutesOfBattle,
                       .lose = LoseBattle,
                       .title = "연합 공방전"});

const Serves attacks({{"/guildSiegeWar/getAttackDeck", GetAttackDeck},
                      {"/guildSiegeWar/initAttackDeck", InitAttackDeck},
                      {"/guildSiegeWar/updateAttackDeck", UpdateAttackDeck},
                      {"/guildSiegeWar/inheritAttackDeck", InheritAttackDeck},
                      {"/guildSiegeWar/getSupportDeck", GetSupportDeck},
                      {"/guildSiegeWar/setSupportDeck", SetSupportDeck},
                      {"/guildSiegeWar/reconDefenceDeck", ReconDefenceDeck},
                      {"/guildSiegeWar/startBattle", StartBattle},
                      {"/guildSiegeWar/endBattle", EndBattle},
                      {"/guildSiegeWar/startShamBattle", StartShamBattle}});

}  // namespace

// The side with the higher level wins.
void LetPeopleAttack(World& world, Key warId) {
    // A copy from before the changes below, which go through Change and Record to the stored war.
    const json::object war = world.common()["siegeWars"][warId];
    const Key attacking = IdOf(war, "atk_guild_id"), defending = IdOf(war, "def_guild_id");
    // The mark makes this happen once a war, and before the first of the computer's attacks looks
    // for a deck.
    if (!war.contains("has_lent_heroes")) {
        world.common()["siegeWars"].Change(warId)["has_lent_heroes"] = 1;
        SendLentHeroes(world, defending);
    }
    // This function runs repeatedly during a war, so the list of battles decides who has had a
    // turn.
    std::set<Key> haveFought;
    for (const auto& [srl, battle] : world.common()["siegeBattles"])
        if (IdOf(battle, "war_id") == warId) haveFought.insert(IdOf(battle, "atk_user_id"));
    std::vector<Key> people;
    for (const auto& [uid, member] : world.common()["guildMembers"])
        if (member.contains("computer") && GuildOf(world, uid) == attacking) people.push_back(uid);
    // From the quarter in which each war has begun, whoever leads it, to its end.
    const Season season = SeasonOf(world, war);
    const DateTime end = season.WarEnd(Number(war, "war_order"));
    // Example: with sequences of 120 minutes and two people this is 90 / 3 = 30, so they attack 60
    // and 30 minutes before the end. The added 1 keeps the first attack off the start of the
    // window and avoids a division by zero when there is nobody.
    const double each = season.minutes * 0.75 / static_cast<double>(people.size() + 1);
    for (std::size_t i = 0; i < people.size(); ++i) {
        const DateTime time = end - TimeSpan::FromMinutes(each * static_cast<double>(people.size() - i));
        // The times rise with i, so nobody after this one is due either; a later call goes on from
        // here.
        if (time > world.Now()) return;
        if (haveFought.contains(people[i])) continue;
        json::object *place = nullptr, *deck = nullptr;
        // The search stops at the first slot with a deck that can be attacked, which leaves place
        // pointing to that deck's place for Record.
        for (int slot = 0; slot < ClientConst::GuildSiegeWarFacilityTotalNum && !deck; ++slot) {
            // Asks about the time of the attack, not the present, since the call may come long
            // after it.
            place = IsOpen(world, warId, Slot{slot}, time) ? FindPlace(world, defending, slot) : nullptr;
            if (!place) continue;
            for (const JsonObject member : ListIn(*place, "loaded_member"))
                if (json::object* const its =
                        FindDeck(world, defending, member.Get("u", Key{0}), member.Get("s", 0));
                    !deck && its && !IsFallen(*its) && !IsLocked(world, *its))
                    deck = its;
        }
        // Nothing is recorded, so this member is tried again at the next call.
        if (!deck) continue;
        // Equal levels are a defeat: a lord of level 40 loses to an average of 40.
        const bool isWin = LordLevel(world.Of(people[i])) > Number(*deck, "average_unit_lv");
        json::array units = ListIn(*deck, "unit_list");
        if (isWin)
            for (json::value& unit : units) unit.as_object()["h"] = 0;
        (*deck)["unit_list"] = std::move(units);
        Record(world, warId, *place, {people[i], IdOf(*deck, "user_id"), isWin, time});
        // Called to update the place's mark; the result is dropped, as captures by the computer's
        // members bring no mail.
        HasJustFallen(world, *place);
    }
}

}  // namespace Siege
