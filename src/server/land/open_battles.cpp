/*
 * Keeps one record for each player, under key 1 of "_battle", of the battle that was begun last; a
 * "openSrl" other than 0 marks it as open. Modes register their rules through BattleKind, and the
 * functions here look them up for the time limit, the check before a march and the way to lose.
 * BeginBattle settles a battle that was left, then writes the new one over it; CloseBattle zeroes
 * its id and "openSrl", so that a second report is refused. Going on with a battle moves its
 * "due", and SettleBattles loses those whose "due" has passed.
 */
#include "server/land/open_battles.h"

#include "server/heroes/decks.h"
#include "server/people/mail.h"

namespace {

// A static inside a function is built at its first use, so BattleKind objects of other sources can
// register during start-up in whatever order they are constructed.
std::vector<BattleRules>& Kinds() {
    static std::vector<BattleRules> kinds;
    return kinds;
}
const BattleRules* RulesOf(std::string_view kind) {
    const auto found =
        std::ranges::find_if(Kinds(), [&](const BattleRules& rules) { return rules.kind == kind; });
    return found == Kinds().end() ? nullptr : &*found;
}
// The id of a battle is also stored in a member named after its kind. A record without "kind" is
// recognized by that: {"siege": 7} finds the rules of "siege", if they have a `lose`.
const BattleRules* RulesOf(const json::object& battle) {
    if (battle.contains("kind")) return RulesOf(JsonObject(battle).Get("kind", ""));
    const auto found = std::ranges::find_if(Kinds(), [&](const BattleRules& rules) {  // of an older world
        return rules.lose && NumberOf(battle, rules.kind) != 0;
    });
    return found == Kinds().end() ? nullptr : &*found;
}

// Times of battles are milliseconds.
std::int64_t Milliseconds(const World& world) {
    return static_cast<std::int64_t>((world.Now() - DateTime::UnixEpoch).totalMilliseconds());
}
// When the battle's time is over; 0 for battles that wait for ever.
std::int64_t DueAfter(std::int64_t begin, const json::object& battle) {
    const BattleRules* const rules = RulesOf(battle);
    // Widened before the multiplication, as an int would overflow beyond 35,791 minutes. 50
    // minutes add 3,000,000.
    return rules && rules->minutes > 0 ? begin + std::int64_t{rules->minutes} * 60'000 : 0;
}
void SetTime(const World& world, json::object& battle) {
    // Counts from now and finds the limit by the battle's kind, so the kind must be in the record
    // before this is called.
    battle["due"] = DueAfter(Milliseconds(world), battle);
}

// The player's battle, which was begun and not reported; none when there is nothing to settle.
const json::object* LeftBattle(Holder& player) {
    const json::object* const battle = player["_battle"].Find(1);
    const BattleRules* const rules = battle && NumberOf(*battle, "openSrl") != 0 ? RulesOf(*battle) : nullptr;
    return rules && rules->lose && NumberOf(*battle, rules->kind) != 0 ? battle : nullptr;
}
void LoseLeftBattle(World& world, Holder& player) {
    const json::object* const left = LeftBattle(player);
    if (!left) return;
    const BattleRules& rules = *RulesOf(*left);
    // `lose` reads the battle from the record, so the record is cleared only afterwards. Once
    // cleared, LeftBattle finds nothing, and the battle can't be lost twice.
    rules.lose(world, player);
    SetAll(player["_battle"].Change(1), {rules.kind, "openSrl"}, 0);
    if (rules.title)
        SendMail(world, player,
                 {{"type", mailOfTheGame},
                  {"title", rules.title},
                  {"message", "전투를 끝까지 치르지 않아 패배로 처리되었습니다."}});
}

}  // namespace

// The rules are copied, but their texts are only pointers, which must stay valid as long as the
// program runs, as literals do.
BattleKind::BattleKind(const BattleRules& rules) { Kinds().push_back(rules); }

void BeginBattle(Call& call, const char* kind, int id) {
    constexpr int most = 40, seconds = 300;  // nobody fights so many, however fast they are forwarded
    call.world.RequireRate(call.player.uid, "battles", most, seconds);
    // Comes before the record is written, since the new battle takes the place of the old one. It
    // comes after the check of the rate, so that a refused start leaves the earlier battle as it
    // was.
    LoseLeftBattle(call.world, call.player);
    json::object& battle = call.player["_battle"].ChangeOrAdd(1);
    battle["kind"] = kind;
    SetAll(battle, {kind, "id"}, id);
    // The serial tells when the battle began, in milliseconds: a saved siege goes by that.
    const std::int64_t srl = std::max(Milliseconds(call.world), NumberOf(battle, "battleSrl") + 1);
    // "battleSrl" stays when the battle is closed, so serials keep growing even if the clock
    // stands still or goes back: after 1000, a clock at 990 gives 1001.
    SetAll(battle, {"battleSrl", "openSrl"}, srl);
    SetTime(call.world, battle);
    call.packet["battleSrl"] = srl;
    battle["finds"] = json::array();
    call.reply["battleRewardItems"] = json::array();
}
void CloseBattle(Call& call, const char* kind, int id, std::optional<bool> isWin) {
    json::object& battle = call.player["_battle"].ChangeOrAdd(1);
    // A closed battle has the id 0, so a request with 0 would match it without the first
    // condition.
    Require(id != 0 && NumberOf(battle, kind) == id, "duplicatedRequest");
    SetAll(battle, {kind, "openSrl"}, 0);
    if (isWin.value_or(call.arguments.Get("isWin", false))) CountVictory(call);
    TakeOver(call, JsonObject(ParseJson(call.arguments.Get("data", "{}"))));
    GiveFinds(call);  // the client's count of an item doesn't hold what was found
}

bool IsMarchOpen(Call& call, EnumData::BattleMode mode, int id) {
    for (const BattleRules& rules : Kinds())
        if (rules.mode == mode && rules.check) rules.check(call, id);
    // A check refuses by throwing or by an "errorType" in the packet. Modes without a check are
    // open.
    return !call.packet.contains("errorType");
}

bool IsBattleOpen(Holder& player, std::uint64_t battleSrl) {
    const json::object* const battle = player["_battle"].Find(1);
    // 0 is what a closed battle holds, so it never counts as a match.
    return battleSrl != 0 && battle && IdOf(*battle, "openSrl") == battleSrl;
}
bool ContinueBattle(World& world, Holder& player, std::uint64_t battleSrl) {
    const bool isOpen = IsBattleOpen(player, battleSrl);
    // Reckoned from the serial, which is the time of the begin, and not from "due", which SetTime
    // moves. With 50 minutes, a battle that went on at minute 49 is still lost when asked for at
    // minute 51.
    const std::int64_t due =
        isOpen ? DueAfter(static_cast<std::int64_t>(battleSrl), player["_battle"][1]) : 0;
    const bool canGoOn = isOpen && (due == 0 || due > Milliseconds(world));  // the device counts so, too
    if (canGoOn)
        SetTime(world, player["_battle"].Change(1));
    else
        LoseLeftBattle(world, player);
    return canGoOn;
}
bool IsContinued(Call& call, const char* kind, int id, std::string_view member, std::int64_t value) {
    const json::object* const open = call.player["_battle"].Find(1);
    if (!call.arguments.Get("continued", false) || !open || JsonObject(*open).Get("kind", "") != kind ||
        NumberOf(*open, kind) != id || NumberOf(*open, "openSrl") == 0 ||
        (!member.empty() && NumberOf(*open, member) != value))
        return false;
    json::object& battle = call.player["_battle"].Change(1);
    SetTime(call.world, battle);
    // The serial and the finds stay those of the first start, so the client's end still fits the
    // open battle.
    call.packet["battleSrl"] = battle["openSrl"];
    call.reply["battleRewardItems"] = JsonObject(battle).Array("finds");
    return true;
}

void SettleBattles(World& world) {
    for (auto& [uid, player] : world.holders()) {
        const json::object* const left = uid < World::firstPlayer ? nullptr : LeftBattle(player);
        const std::int64_t due = left ? NumberOf(*left, "due") : 0;
        if (due != 0 && due < Milliseconds(world)) LoseLeftBattle(world, player);
    }
}
