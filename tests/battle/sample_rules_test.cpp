// The descriptions of the sample's passives, conditions and skills must show in the numbers of a battle. Each
// is used once, with the sample's own tables; a new one there needs a line here.
#include <gmock/gmock.h>

#include "battle/ai/action_search.h"
#include "battle/effects/effect_condition.h"
#include "battle/effects/effect_integer.h"
#include "battle/effects/effect_use_item.h"
#include "battle/field/battle_missions.h"
#include "battle/field/geo_man.h"
#include "battle/flow/control_flow.h"
#include "battle/record/battle_recorder.h"
#include "battle/rules/attack_rules.h"
#include "battle/rules/experience.h"
#include "battle/rules/skill_process.h"
#include "battle/rules/skill_result.h"
#include "battle/rules/skill_rules.h"
#include "battle/rules/skill_util.h"
#include "battle/skills/skill_base.h"
#include "battle/units/troop_man.h"
#include "core/battle/random_generater.h"
#include "core/battle/running_battle.h"
#include "core/battle/scene_data_pipe.h"
#include "core/rounding.h"
#include "core/texts/format.h"
#include "core/texts/localized_text.h"
#include "data/tables/battle_formations.h"
#include "data/tables/conditions.h"
#include "data/tables/items.h"
#include "data/tables/jobs.h"
#include "data/tables/lords.h"
#include "data/tables/passives.h"
#include "data/tables/skills.h"
#include "player/contests/user_battle_formations.h"
#include "player/goods/user_items.h"
#include "pvp/annihilation/annihilation_war_manager.h"
#include "support/known_player.h"

using EnumData::UnitResType;
using Zorvik::UnitSide;

namespace {

// The passive that the hero is given, and the hero's kind: a lord, or the kind that the passive is for.
struct Gift {
    // The default passive 0 has no row, so a Gift without arguments adds nothing and serves for
    // comparison.
    int passive = 0, value = 0, unitId = 1100001;
};

// A lord beside a friend, in the middle of enemies who can hurt him.
struct Skirmish : KnownPlayer {
    // The skills that Measure tries out, by their ids in the sample.
    enum Skill { fire = 2000001, water = 2000006, cure = 2000042, dragon = 2000065, song = 2000129 };

    // User 7 matches the uid that Add gives to own units, so they profit from the items and techs
    // taken here. Nine pieces of bread are in stock for the passive that eats. The battle has to
    // look idle and begun, with one turn in its history, before units act in it.
    Skirmish() {
        Take(R"({"user":{"user_id":7},"items":{"upserted":[{"srl":1,"item_id":3000001,"amount":9}]}})");
        runningBattle = {.controlStatus = ControlStatus::IDLE, .currentTurnOwner = UnitSide::OWN};
        runningBattle.isBattleStart = true;
        BattleRecorder::Manager::history = {};
        BattleRecorder::Manager::history.turns.push_back(std::make_unique<BattleRecorder::Turn>());
        constexpr int plain = 4200001;
        GeoMan::instance().SetTiles({12, 9}, std::vector<GeoMan::Cell>(12 * 9, {.terrain = plain}));
        // Each loss of HP is noted as attacker and target, as in "lord>bandit ". Healing and
        // changes of MP are passed over. The order of the entries later tells who struck first.
        EffectPointsBase::onPointsChanged.Add([this](const EffectPointsBase& effect, bool) {
            if (effect.resType() == UnitResType::HP && effect.toValue() < effect.fromValue())
                m_blows += effect.triggerUnitData()->nickName + ">" + effect.targetUnitData()->nickName + " ";
        });
    }
    // The listener holds a pointer to this object and must go with it. The running battle and the
    // list of draws are shared by the tests, so they are put back as well.
    ~Skirmish() {
        EffectPointsBase::onPointsChanged.Clear();
        runningBattle = {};
        RandomGenerater::ClearList();
    }

    // Places all units anew, wounded.
    void Begin(Gift gift = {}) {
        // The pointers to the six units are set here, so this must run before anything is
        // measured. Units and weather start anew, but items, techs and the battle mode stay as
        // they were.
        TroopMan& troops = TroopMan::instance();
        for (UnitData* const unit : TroopMan::Units(troops.allUnitData())) troops.UnregisterUnit(*unit);
        runningBattle.weather = Zorvik::Weather::serenity;
        lord = &Add("lord", gift.unitId, {4, 4});
        comrade = &Add("friend", 1100004, {3, 4});
        bandit = &Add("bandit", 1100201, {5, 4}, 45);
        rider = &Add("rider", 1100204, {5, 5}, 45);
        archer = &Add("archer", 1100202, {6, 4}, 45);
        wizard = &Add("wizard", 1100205, {9, 4}, 45);
        // The row decides the scale: a value of 10 with a divisorVal of 100 is stored as 1000.
        // Without a row the lord stays as he is.
        if (const Passive* const row = Rows<Passive>()[gift.passive])
            lord->userUnit().AddSpAction(row->id, static_cast<float>(gift.value * row->divisorVal),
                                         SpActionBase::Origin::Cheat);
    }

    // Numbers by name that tell what the lord can do, and what becomes of him.
    using Numbers = std::map<std::string, int>;
    // Takes the lord's numbers without letting a fight happen, so two calls can be compared before
    // and after a change. Names must stay the same as in the lists of promises below, because the
    // sign of the change is attached to them.
    Numbers Measure() {
        Draw(50);
        const UserUnit& hero = lord->userUnit();
        Numbers n = {{"atk", hero.atk()},
                     {"def", hero.def()},
                     {"inte", hero.inte()},
                     {"agi", hero.agi()},
                     {"mor", hero.mor()},
                     {"move", hero.move()},
                     {"rains", runningBattle.weather == Zorvik::Weather::rain},
                     {"shoots", hero.isProjectile()}};
        AddPoints(n, "");
        using namespace UnitCommonFunc;
        // The draw is set again for each blow. Otherwise a call would depend on how many draws the
        // ones before it had used, and a difference between two blows would mean nothing.
        const auto hit = [](UnitData& from, UnitData& to, bool isCritical = false) {
            Draw(50);
            return GetRawAttackDamage({.attacker = from, .defender = to, .isCritical = isCritical});
        };
        // Rates are kept as whole numbers in tenths: 42.57 becomes 425. Without the factor, a
        // change of less than one percent could vanish.
        n["hits"] = TruncToInt(GetAttackSuccessRate({.attacker = *lord, .defender = *bandit}) * 10);
        n["is hit"] = TruncToInt(GetAttackSuccessRate({.attacker = *bandit, .defender = *lord}) * 10);
        n["strikes"] = hit(*lord, *bandit);
        // The blow at the bandit is taken off, so an equal gain against both enemies leaves this
        // number alone. A bonus against riders shows here.
        n["strikes riders"] = hit(*lord, *rider) - hit(*lord, *bandit);
        n["strikes hard"] = hit(*lord, *bandit, true) - hit(*lord, *bandit);
        n["is struck"] = hit(*bandit, *lord);
        n["is shot"] = hit(*archer, *lord);
        const auto cast = [](UnitData& from, UnitData& to, int skill) {
            Draw(50);
            return GetRawSkillDamage({.attacker = from, .defender = to, .skillId = skill});
        };
        n["charms"] = TruncToInt(GetSkillSuccessRate(*lord, *bandit, *bandit, fire, false) * 10);
        n["is charmed"] = TruncToInt(GetSkillSuccessRate(*wizard, *lord, *lord, fire, false) * 10);
        n["charms twice"] = TruncToInt(GetDoubleSkillRate(*lord, *bandit, fire, false) * 10);
        n["burns"] = cast(*lord, *bandit, fire);
        n["drowns"] = cast(*lord, *bandit, water);
        n["sends dragons"] = cast(*lord, *bandit, dragon);
        n["is burnt"] = cast(*wizard, *lord, fire);
        n["meets dragons"] = cast(*wizard, *lord, dragon);
        Draw(50);
        n["heals"] = SkillUtil::GetHealAmount(cure, *lord, *comrade, false);
        n["learns"] = CaculateUnitExp(ResultPerUnit(*lord, *bandit, 0, true));
        n["reaches"] = static_cast<int>(lord->GetAttackableGrid(lord->gridPos()).size());
        ControlFlow& flow = ControlFlow::instance();
        // The flags read below belong to the controlling unit, so the lord must be made that unit
        // first.
        flow.SetControllingUnit(lord);
        n["can attack"] = runningBattle.controllingUnit->canAttack;
        n["can cast"] = runningBattle.controllingUnit->canUseArtifice;
        n["can eat"] = runningBattle.controllingUnit->canUseItem;
        n["can call dragons"] = lord->CheckEnvoySkill(dragon);
        n["can sing"] = lord->CheckSongSkill(song);
        n["acts"] = !lord->isCompleteAction();
        // Conditions are split in two: those that count as debuffs here, and the rest as blessings
        // in the next line. A lord with three conditions, one of them a debuff, has 1 and 2.
        n["is ill"] = lord->GetDebuffConditionCount();
        n["is blessed"] = static_cast<int>(hero.conditions().size()) - lord->GetDebuffConditionCount();
        constexpr int river = 4200014, swamp = 4200008;
        // The tile needn't be on the field, since the defence is asked for by the id of the
        // terrain.
        n["stands in rivers"] = hero.GetTileJobDefenese(river);
        n["stands in swamps"] = hero.GetTileJobDefenese(swamp);
        return n;
    }
    // Adds the changes of the lord at the beginning of his next turn.
    void MeasureTurn(Numbers& n) {
        // The lord may recover from this illness.
        lord->AddUnitCondition(0, ToInt(EnumData::Conditions::NOITEM_ID), bandit);
        // The turn number is set for the start of the turn and goes back to 0 at the end, so a
        // later measurement doesn't see it.
        runningBattle.currentTurn = 5;
        Draw(50);
        // The points are taken after the illness is added and before the turn starts, so that just
        // the turn itself is counted.
        Numbers before;
        AddPoints(before, "each turn ");
        ControlFlow::instance().ProcessTurnStart();
        // The status may still be idle right after the call. One step lets the turn get going, or
        // else the wait below could end at once.
        app.Step(1);
        EXPECT_TRUE(app.StepUntil([] { return runningBattle.controlStatus == ControlStatus::IDLE; }));
        AddPoints(n, "each turn ");
        // Turns the totals into differences: 200 HP before and 180 after leave -20 under "each
        // turn hp". The weapon and armour entries are experience.
        for (const auto& [name, value] : before) n[name] -= value;
        // This is 1 while the illness lasts and 0 when the lord has shaken it off.
        n["each turn is ill"] = lord->HasConditions(EnumData::Conditions::NOITEM_ID);
        runningBattle.currentTurn = 0;
    }
    // Adds the changes of the lord in fights: in his own, in those of others, and alone.
    void MeasureFights(Numbers& n, Gift gift) {
        // Counts the lord's entries in the notes of the last fight. The notes end in a space, and
        // an empty piece after it wouldn't begin with "lord>".
        const auto blows = [this] {
            int own = 0;
            for (const std::string_view blow : text::Split(m_blows, ' ')) own += blow.starts_with("lord>");
            return own;
        };
        const auto hp = [this] { return lord->userUnit().res()[UnitResType::HP]; };
        // Each fight begins with fresh units, as the one before has cost HP and may have left
        // conditions or a fallen enemy. The gift has to be given again for the same reason.
        Begin(gift);
        Attack(*lord, *bandit);
        n["deals blows"] = blows();
        // The sign is turned round so that a larger number means a greater loss: 80 HP left is
        // -80, which is less than the -60 of a lord who has 60 left.
        n["is drained"] = -hp();
        n["poisons"] = bandit->GetDebuffConditionCount();
        Begin(gift);
        // Now the bandit attacks, so a first entry by the lord means that he got in before the
        // attacker.
        Attack(*bandit, *lord);
        n["strikes first"] = m_blows.starts_with("lord>");
        n["strikes back"] = blows();
        n["survives"] = hp();
        Begin(gift);
        // The lord is neither attacker nor target here. Blows of his can come just from joining
        // his friend's attack.
        Attack(*comrade, *bandit);
        n["joins in"] = blows();
        Begin(gift);
        // With 1 HP the bandit falls at the first hit. Further blows by the lord then show that he
        // goes on to the rider.
        for (UnitData* const enemy : {bandit, rider}) enemy->userUnit().res().Set(UnitResType::HP, 1);
        Attack(*lord, *bandit);
        n["goes on"] = blows();
        Begin(gift);
        // The bandit gets the passive that strikes first. A gift that prevents this leaves the
        // lord's blow at the front of the notes.
        bandit->userUnit().AddSpAction(ToInt(EnumData::spAction::FIRST_ATK), 0, SpActionBase::Origin::Cheat);
        Attack(*lord, *bandit);
        n["is forestalled"] = m_blows.starts_with("bandit>");

        Begin(gift);
        // The move runs over several steps, so its handle is watched until it ends. The lord goes
        // from (4, 4) to (5, 3), which is next to the bandit.
        const auto way = ControlFlow::instance().StartRoutine(ControlFlow::instance().Move(lord, {5, 3}));
        EXPECT_TRUE(app.StepUntil([&] { return !way.IsRunning(); }));
        Draw(50);
        // The damage after the move is set against the same blow from a standing start. Measure
        // must have filled "strikes" before, or the difference would be taken from 0.
        n["charges"] =
            UnitCommonFunc::GetRawAttackDamage({.attacker = *lord, .defender = *bandit}) - n["strikes"];
        Begin(gift);
        // The friend goes to the corner, out of the lord's neighbourhood. Stats are kept once
        // worked out, so they must be dropped for the new position to count in atk.
        comrade->SetGridPos({0, 0});
        lord->userUnit().InvalidateStat();
        n["stands alone"] = lord->userUnit().atk() - n["atk"];
    }
    // Notes whose blows land when one unit attacks the other.
    void Attack(UnitData& attacker, UnitData& target) {
        // The draw and the notes are reset before each attack, so what the caller reads afterwards
        // belongs to this fight alone.
        Draw(50);
        m_blows.clear();
        bool isOver = false;
        ControlFlow& flow = ControlFlow::instance();
        // The listener refers to a local variable. It has to be cleared before this function
        // returns, or a later action would write to a variable that is gone.
        flow.OnUnitActionCompleted.Add([&] { isOver = true; });
        flow.Attack(attacker, target, EnumData::AttackType::normalAttack, false);
        EXPECT_TRUE(app.StepUntil([&] { return isOver; }));
        flow.OnUnitActionCompleted.Clear();
    }

    // The names of the numbers that have changed, as in "atk+", "is hit-".
    static std::set<std::string> Changes(const Numbers& from, const Numbers& to) {
        // An atk of 100 that becomes 110 gives "atk+", and equal values give nothing. A name that
        // is missing from the first map throws, so both sides must have gone through the same
        // measurements.
        std::set<std::string> changes;
        for (const auto& [name, value] : to)
            if (const int before = from.at(name); value != before)
                changes.insert(name + (value > before ? "+" : "-"));
        return changes;
    }
    // Half a percent is added so that the number lies in the middle of its percent and rounding
    // can't push it into the one below: 50 becomes 50.5 percent of the greatest value. The index
    // goes back to 0 so the new list is read from its start.
    static void Draw(int percent) {
        constexpr int most = RandomGenerater::MaxValue;
        RandomGenerater::SetRandomList(std::vector{percent * most / 100 + most / 200});
        RandomGenerater::SetRandomIndex(0);
    }

    // Begin sets these, and they point to units held by TroopMan. Take them anew after each Begin
    // instead of keeping a copy from before.
    UnitData *lord, *comrade, *bandit, *rider, *archer, *wizard;

private:
    // The level decides the side as well: with the default of 0 the unit belongs to player 7 at
    // level 15, and with any level above 0 it is an enemy of uid 8.
    UnitData& Add(const char* name, int unitId, IntVector2 at, int enemyLevel = 0) {
        const UnitSide side = enemyLevel > 0 ? UnitSide::ENEMY : UnitSide::OWN;
        // The srl keeps counting through all calls of Begin, so no two units of a battle share
        // one.
        auto hero = std::make_shared<UserUnit>(UserUnit::Description{
            .uid = enemyLevel > 0 ? 8u : 7u, .srl = ++m_srl, .id = unitId, .nickName = name});
        hero->SetId(unitId);
        hero->SetLevel(enemyLevel > 0 ? enemyLevel : 15);
        auto unit = std::make_unique<UnitData>(std::move(hero), side, at);
        unit->nickName = name;
        unit->userUnit().SetStat(true);
        // The pointer is moved into TroopMan, so from here on the unit is reached through the
        // returned reference.
        UnitData& added = TroopMan::instance().Add(std::move(unit));
        UserUnit& joined = added.userUnit();
        using enum UserUnit::EquipSlot;
        // The kind of hero names a row of AutoEquip for weapon and armour, and the first piece of
        // that row is put on. Without this, units would fight bare-handed, which has a test of its
        // own at the end.
        const JobType& kind = *joined.jobDesc();
        for (const auto& [slot, pieces] : {std::pair(Weapon, kind.autoWeaponId), {Armor, kind.autoArmorId}})
            joined.SetPiece(slot, Rows<AutoEquip>()[pieces]->equip[0]);
        // The equipment comes first and the wounds after it. A maximum of 500 HP leaves 200, so
        // there is room both to heal and to lose HP.
        joined.res().Set(UnitResType::HP, joined.maxRes()[UnitResType::HP] * 2 / 5);
        joined.res().Set(UnitResType::MP, 10);
        return added;
    }
    void AddPoints(Numbers& n, const std::string& prefix) const {
        const UserUnit& hero = lord->userUnit();
        n[prefix + "hp"] = hero.res()[UnitResType::HP];
        n[prefix + "mp"] = hero.res()[UnitResType::MP];
        n[prefix + "exp"] = hero.exp();
        for (const auto& [name, slot] :
             {std::pair("weapon", UserUnit::EquipSlot::Weapon), {"armour", UserUnit::EquipSlot::Armor}}) {
            // An empty slot counts as 0, so the entries exist for both slots and can be compared
            // with any other run.
            const auto item = hero.GetEquipment(slot);
            n[prefix + name] = item ? item->exp() : 0;
        }
    }

    std::uint64_t m_srl = 1000;
    std::string m_blows;
};

// The changes that a row of the sample must bring, whatever else it does.
struct Promise {
    // The changes are names from Numbers with "+" or "-" at the end. A misspelt name is never
    // found among the changes, and so its row fails.
    int id;
    std::vector<std::string> changes;
    int value = 10;  // of a passive
    int unitId = Gift().unitId;
};
// A missing id is reported as a failure, but the caller still gets an empty promise, so the
// remaining rows are tried too. The reference otherwise points into the list that was passed in,
// which must live longer than the result.
const Promise& Find(const std::vector<Promise>& promises, int id) {
    static const Promise none{};
    const auto found = std::ranges::find(promises, id, &Promise::id);
    EXPECT_NE(found, promises.end()) << "What does " << id << " do?";
    return found == promises.end() ? none : *found;
}

}  // namespace

TEST(SampleRules, PassivesDoWhatTheySay) {
    constexpr int infantry = 1100005, spears = 1100010, archers = 1100006, bread = 3000001;
    // The number after the changes replaces the usual value of 10, and the last one the lord's
    // kind. For 2200091 the value is the id of the bread, which the constructor has put in stock.
    const std::vector<Promise> promises = {
        {2200001, {"shoots+"}},
        {2200002, {"reaches+"}, 35},
        {2200005, {"deals blows+"}, 2},
        {2200007, {"stands alone+"}},
        {2200008, {"atk+", "def+", "inte+", "agi+", "mor+"}, 10, infantry},
        {2200009, {"charges+"}},
        {2200011, {"atk+", "def+", "inte+", "agi+", "mor+"}},
        {2200016, {"hits+", "charms+"}},
        {2200021, {"strikes first+"}},
        {2200023, {"deals blows+"}},
        {2200024, {"charms twice+"}},
        {2200028, {"hits+"}},
        {2200029, {"is hit-"}},
        {2200030, {"charms+"}},
        {2200032, {"is charmed-"}},
        {2200036, {"stands in rivers+"}},
        {2200041, {"strikes+"}, 10, spears},
        {2200043, {"strikes riders+"}},
        {2200044, {"strikes+"}},
        {2200045, {"is struck-"}},
        {2200046, {"is shot-"}, 50},
        {2200048, {"burns+"}},
        {2200050, {"drowns+"}},
        {2200053, {"heals+"}},
        {2200056, {"is burnt-"}},
        {2200062, {"strikes hard+"}},
        {2200067, {"is drained-"}},
        {2200082, {"poisons+"}, 100},
        {2200091, {"survives+"}, bread},
        {2200092, {"deals blows+"}},
        {2200097, {"joins in+"}},
        {2200099, {"goes on+"}},
        {2200117, {"move+"}},
        {2200122, {"learns+"}},
        {2200130, {"each turn exp+"}},
        {2200131, {"each turn weapon+"}},
        {2200132, {"each turn armour+"}},
        {2200176, {"can call dragons+"}, 1000},
        {2200234, {"strikes+"}},
        {2200235, {"burns+", "sends dragons+"}},
        {2200236, {"strikes+"}},
        {2200237, {"strikes+"}, 10, archers},
        {2200238, {"burns+"}},
        {2200239, {"sends dragons+"}},
        {2200240, {"strikes riders+"}},
        {2200242, {"is struck+", "is shot+"}},
        {2200243, {"is burnt+", "meets dragons+"}},
        {2200244, {"is struck+"}},
        {2200245, {"is shot+"}},
        {2200246, {"is burnt+"}},
        {2200247, {"meets dragons+"}},
        {2200248, {"is struck+"}},
        {2200249, {"move+"}},
        {2200250, {"each turn is ill-"}},
        {2200251, {"each turn hp+"}},
        {2200252, {"each turn mp+"}},
        {2200253, {"stands in swamps+"}},
        {2200257, {"is forestalled-"}},
        {2200403, {"is hit-"}},
        {2200404, {"is charmed-"}},
        {2200405, {"is hit-", "is charmed-"}},
        {2200406, {"hits+"}},
        {2200407, {"charms+"}},
        {2200408, {"hits+", "charms+"}},
        {2200410, {"can sing+"}},
        {2200421, {"is struck-"}},
        {2200422, {"is burnt-"}},
        {2200471, {"is burnt-"}},
        {2200580, {"move-"}},
        {2200599, {"is blessed+"}, 1},  // the passive raises a guard
        {2200624, {"is struck+", "is burnt+"}},
    };
    Skirmish battle;
    // Measure has to come first, because the fights subtract its "strikes" and "atk".
    const auto run = [&](const Gift& gift) {
        battle.Begin(gift);
        Skirmish::Numbers n = battle.Measure();
        battle.MeasureTurn(n);
        battle.MeasureFights(n, gift);
        return n;
    };
    // The loop goes over the table and not over the promises, so a passive without a line fails in
    // Find.
    for (const Passive& passive : Rows<Passive>()) {
        const Promise& promise = Find(promises, passive.id);
        // Both runs use the same kind of hero, so the passive makes the difference. Changes beyond
        // the promised ones are allowed: a passive that raises atk may well raise "strikes" too.
        EXPECT_THAT(
            Skirmish::Changes(run({0, 0, promise.unitId}), run({passive.id, promise.value, promise.unitId})),
            testing::IsSupersetOf(promise.changes))
            << passive.name << ' ' << passive.id;
    }
}

TEST(SampleRules, ConditionsDoWhatTheySay) {
    // Fights aren't measured for conditions, so the names here must come from Measure or
    // MeasureTurn. An empty list promises nothing and passes with any change.
    const std::vector<Promise> promises = {
        {2100001, {"each turn hp-"}},
        {2100002, {"can attack-", "can cast-", "is hit+", "move-"}},
        {2100003, {"move-"}},
        {2100004, {"can cast-"}},
        {2100005, {"atk-"}},
        {2100006, {"def-"}},
        {2100007, {"inte-"}},
        {2100008, {"agi-"}},
        {2100009, {"mor-"}},
        {2100010, {"move-"}},
        {2100011, {"atk+"}},
        {2100012, {"def+"}},
        {2100013, {"inte+"}},
        {2100014, {"agi+"}},
        {2100015, {"mor+"}},
        {2100016, {"move+"}},
        {2100017, {"can attack-"}},
        {2100018, {"can eat-"}},
        {2100022, {"atk-"}},
        {2100023, {"def-"}},
        {2100024, {"inte-"}},
        {2100025, {"agi-"}},
        {2100026, {"mor-"}},
        {2100028, {"atk+"}},
        {2100029, {"def+"}},
        {2100030, {"inte+"}},
        {2100031, {"agi+"}},
        {2100032, {"mor+"}},
        {2100033, {"each turn hp-", "def-"}},
        {2100039, {"is blessed+"}},  // songs protect by the skill that began them
        {2100040, {"is blessed+"}},
        {2100034, {"each turn hp-", "agi-"}},
        {2100051, {"def-", "inte-", "move-"}},
        {2100055, {"is blessed+"}},  // a sign of the skill that it prepares
        {2100061, {"is burnt+"}},
        {2100073, {"is ill+"}},      // only a second one does harm
        {2100075, {"is blessed+"}},  // this one and the next belong to the passive 2200599
        {2100076, {"is ill+"}},
        {2100999, {}},  // only the look of a cure
    };
    Skirmish battle;
    for (const Condition& condition : Rows<Condition>()) {
        // Both runs differ just in the condition, which the bandit gives after Begin and before
        // the first measurement.
        const auto run = [&](bool isThere) {
            battle.Begin();
            if (isThere) battle.lord->AddUnitCondition(0, condition.id, battle.bandit);
            Skirmish::Numbers n = battle.Measure();
            battle.MeasureTurn(n);
            return n;
        };
        EXPECT_THAT(Skirmish::Changes(run(false), run(true)),
                    testing::IsSupersetOf(Find(promises, condition.id).changes))
            << condition.name << ' ' << condition.id;
    }
}

TEST(SampleRules, WhoeverIsWoundedTwiceFalls) {
    Skirmish battle;
    battle.Begin();
    // The wound is applied as an effect and not simply added to the unit, so that the second one
    // meets the first in the way it does in battle.
    for (int i = 0; i < 2; ++i)
        std::make_shared<EffectCondition>(*battle.lord, *battle.lord, EnumData::Conditions::DEADLY_WOUND)
            ->Apply();
    // The map starts empty, which is fine here: MeasureTurn needs no number from Measure. The
    // lord's death is looked for after the turn has started.
    Skirmish::Numbers n;
    battle.MeasureTurn(n);
    EXPECT_TRUE(battle.lord->isDead());
}

// Enemies cast the bad skills, a friend the others.
TEST(SampleRules, SkillsDoWhatTheySay) {
    // The signs are seen from the lord, who is the target throughout. That is why a skill that
    // wounds has "hp-", and why "rains-" means that the weather has changed.
    const std::vector<Promise> promises = {
        {2000001, {"hp-"}},
        {2000002, {"hp-"}},
        {2000003, {"hp-"}},
        {2000006, {"hp-"}},
        {2000007, {"hp-"}},
        {2000011, {"hp-"}},
        {2000016, {"hp-"}},
        {2000024, {"agi-"}},
        {2000026, {"mor-"}},
        {2000028, {"atk-"}},
        {2000032, {"can attack-", "can cast-"}},
        {2000034, {"hp-", "is ill+"}},
        {2000036, {"hp-", "move-"}},
        {2000038, {"can cast-"}},
        {2000040, {"hp+"}},
        {2000041, {"hp+"}},
        {2000042, {"hp+"}},
        {2000045, {"mp+"}},
        {2000047, {"is ill-"}},
        {2000049, {"move+"}},
        {2000050, {"agi+"}},
        {2000052, {"mor+"}},
        {2000054, {"atk+"}},
        {2000056, {"def+"}},
        {2000058, {"acts+"}},
        {2000059, {"rains+"}},
        {2000060, {"rains-"}},
        {2000065, {"hp-"}},
        {2000122, {"hp-"}},
        {2000129, {"is struck-"}},
        {2000130, {"is burnt-"}},
        {2000137, {"hp-", "def-"}},
        {2000143, {"is blessed+"}},
    };
    Skirmish battle;
    for (const Skill& skill : Rows<Skill>()) {
        // Ids from SPAWN on are left out and need no promise.
        if (skill.id >= ToInt(EnumData::Skills::SPAWN)) continue;  // skills of things on the map
        battle.Begin();
        // The lord starts ill and with his action done. Otherwise a cure would have nothing to
        // take away, and a skill that lets him act again would show no change.
        battle.lord->AddUnitCondition(0, ToInt(EnumData::Conditions::NOITEM_ID), battle.bandit);
        battle.lord->SetCompleteAction(true, {});
        const bool isForRain = skill.id == ToInt(EnumData::Skills::WEATHER1);
        // It rains already, except for the skill that brings rain. So both the coming and the
        // ending of rain can be seen.
        runningBattle.weather = isForRain ? Zorvik::Weather::serenity : Zorvik::Weather::rain;
        const Skirmish::Numbers before = battle.Measure();
        using enum EnumData::TargetType;
        const auto target = static_cast<EnumData::TargetType>(skill.targetType);
        // The wizard casts what is aimed at enemies, the lord what is aimed at himself, and the
        // friend everything else.
        UnitData& caster = target == ENEMY ? *battle.wizard : target == ME ? *battle.lord : *battle.comrade;
        SkillAttack attack(skill.id, 0);
        // The skill is handed a pointer to this attack, so the result for the lord is entered
        // first, and the attack stays alive until Apply is done.
        attack.AddResultPerUnit(caster, *battle.lord, true);
        // Skills without a damage type skip the calculation. The damage is passed on with a minus,
        // as a change of HP: 40 becomes -40.
        const int damage = skill.damageType == 0
                               ? 0
                               : UnitCommonFunc::GetRawSkillDamage(
                                     {.attacker = caster, .defender = *battle.lord, .skillId = skill.id});
        UnitCommonFunc::GenerateSkill({.skillId = skill.id,
                                       .caster = caster,
                                       .target = *battle.lord,
                                       .attack = &attack,
                                       .skillDamage = -damage,
                                       .successRate = 100})
            ->Apply();
        EXPECT_THAT(Skirmish::Changes(before, battle.Measure()),
                    testing::IsSupersetOf(Find(promises, skill.id).changes))
            << skill.name << ' ' << skill.id;
        // Looks at what the skill has left on the lord, so that a skill can't point to a condition
        // that the sample's table lacks.
        for (const auto& condition : battle.lord->userUnit().conditions())
            EXPECT_TRUE(Rows<Condition>()[condition->conditionId])
                << skill.id << " leads to " << condition->conditionId << ", which has no row and never ends";
    }
}

TEST(SampleRules, SuppliesDoWhatTheySay) {
    // The consumables of the sample, each used by the lord on himself. The wounds and the 10 MP
    // from Begin give them something to restore.
    const std::vector<Promise> promises = {
        {3000001, {"hp+"}}, {3000396, {"hp+"}}, {3000397, {"hp+"}},     {3000398, {"hp+"}},
        {3000399, {"mp+"}}, {3000400, {"hp+"}}, {3000401, {"is ill-"}}, {3000410, {}},  // casts 2000001
    };
    Skirmish battle;
    for (const Item& item : Rows<Item>()) {
        // Equipment and other items share the table but can't be eaten, so they need no line
        // above.
        if (item.slot != ToInt(EnumData::ItemSlotType::CONSUMABLE)) continue;
        // One piece of the item is put in stock under srl 2, and the next item takes over the same
        // entry. The bread under srl 1 isn't touched.
        battle.Take(R"({"items":{"upserted":[{"srl":2,"amount":1,"item_id":)" + std::to_string(item.id) +
                    "}]}}");
        battle.Begin();
        // The poison is there for the item that cures, which promises "is ill-".
        battle.lord->AddUnitCondition(0, ToInt(EnumData::Conditions::POISON_ID), battle.bandit);
        const Skirmish::Numbers before = battle.Measure();
        std::make_shared<EffectUseItem>(*battle.lord, *battle.lord, item.id)->Apply();
        EXPECT_THAT(Skirmish::Changes(before, battle.Measure()),
                    testing::IsSupersetOf(Find(promises, item.id).changes))
            << item.name << ' ' << item.id;
    }
}

TEST(SampleRules, TheComputerEatsOnlyWhereItIsAllowed) {
    Skirmish battle;
    battle.Take(R"({"items":{"upserted":[{"srl":2,"amount":1,"item_id":3000396}]}})");
    // With 1 HP left the lord has good reason to eat. The search counts as eating if any action it
    // has considered uses an item, whether or not that action is the best.
    const auto eats = [&](EnumData::BattleMode mode) {
        SceneDataPipe::instance().SetBattleMode(mode);
        battle.Begin();
        battle.lord->userUnit().res().Set(UnitResType::HP, 1);
        nAI::ActionSearch search;
        search.FindBestAction(*battle.lord);
        return std::ranges::any_of(search.actions(), [](const auto& action) { return action.itemID != 0; });
    };
    EXPECT_TRUE(eats(EnumData::BattleMode::Scenario));
    EXPECT_FALSE(eats(EnumData::BattleMode::AnnihilationWar));
    // The mode is kept outside this battle, so it is set back. The mission below belongs to a
    // scenario as well.
    SceneDataPipe::instance().SetBattleMode(EnumData::BattleMode::Scenario);

    SceneDataPipe::instance().scenarioId = 4110001;  // "Raising the Banner"
    // The missions are set up from the scenario chosen in the line above. If eating didn't
    // endanger a star, the expectations after the ASSERT would prove nothing, so the test stops
    // there.
    BattleMissions& missions = BattleMissions::instance();
    missions.InitMissions();
    ASSERT_TRUE(missions.WouldFailByConsumables());
    EXPECT_FALSE(eats(EnumData::BattleMode::Scenario)) << "a star is worth more";
    // Reports an item as used. From then on the mission can't be kept, and the search weighs food
    // as it did at first.
    missions.UpdateNoConsumablesMission(Rows<Item>()[3000396]);
    EXPECT_TRUE(eats(EnumData::BattleMode::Scenario)) << "the star is lost";
}

TEST(SampleRules, BuildingsBringUnitsOut) {
    Skirmish battle;
    battle.Begin();
    // The bandit serves as the building: the flag lets the search consider bringing out units, and
    // spawnInfo says which, where and how many.
    UnitData& den = *battle.bandit;
    den.aiOrders.isSpawner = true;
    den.spawnInfo = {.pos = den.gridPos(),
                     .creatureId = 1100201,
                     .creatureLevel = 5,
                     .spawnAmount = 2,
                     .spawnDirection = Zorvik::UnitDirection::front};
    nAI::ActionSearch search;
    search.FindBestAction(den);
    // The test stops here without a best action, as the line that uses its skill would go through
    // an empty result.
    ASSERT_TRUE(search.bestAction());
    // The spawnAmount of 2 must show in full, so the units are counted right before the skill is
    // carried out.
    const std::size_t before = TroopMan::instance().allUnitData().size();
    UnitCommonFunc::CaculateSkillProcess(den, den, search.bestAction()->skillID);
    EXPECT_EQ(TroopMan::instance().allUnitData().size(), before + 2);
}

// Research into weapons and classes, each for those whom it is about.
TEST(SampleRules, ResearchHelpsInBattle) {
    constexpr int archers = 1100006, spears = 1100010, infantry = 1100005, catapults = 1100016,
                  climbers = 1100018, strategists = 1100020, performers = 1100024;
    // The third number is the value of a passive, which plays no part here. It is written to reach
    // the fourth, the kind of hero that the research is for.
    const std::vector<Promise> promises = {
        {2500004, {"strikes+"}, 0, infantry},
        {2500008, {"strikes+"}, 0, spears},
        {2500012, {"strikes+"}, 0, archers},
        {2500028, {"strikes riders+"}, 0, spears},
        {2500006, {"is hit-"}, 0, infantry},
        {2500016, {"strikes+"}, 0, climbers},
        {2500017, {"strikes+"}, 0, strategists},
        {2500018, {"strikes+"}, 0, catapults},
        {2500023, {"strikes+"}, 0, archers},
        {2500025, {"stands in swamps+"}},
        {2500026, {"is hit-", "is charmed-"}, 0, performers},
    };
    Skirmish battle;
    // Here the loop follows the promises, so a research without a line isn't reported.
    for (const Promise& promise : promises) {
        // The tech has to be taken before Begin, so that the new units are built with it. Each run
        // sets its own level, so it doesn't matter which of the two is carried out first. Techs
        // from earlier rounds stay but are the same in both runs.
        const auto run = [&](int level) {
            battle.Take(R"({"techs":{"upserted":[)" +
                        Format(R"({"tech_id":{0},"lev":{1}})", promise.id, level) + "]}}");
            battle.Begin({0, 0, promise.unitId});
            return battle.Measure();
        };
        EXPECT_THAT(Skirmish::Changes(run(0), run(Rows<Tech>()[promise.id]->maxLv)),
                    testing::IsSupersetOf(promise.changes))
            << promise.id;
    }
}

TEST(SampleRules, FormationsHelpTheirUnits) {
    constexpr int archers = 1100006;
    const std::vector<Promise> promises = {
        {6800001, {"is struck-", "is burnt-"}}, {6800002, {"strikes+"}, 0, archers},
        {6800003, {"strikes+", "burns+"}},      {6800004, {"is struck-", "is burnt-"}},
        {6800005, {"strikes+"}, 0, archers},    {6800006, {"strikes+", "burns+"}},
    };
    Skirmish battle;
    // As with passives, the loop follows the table, and a formation without a promise fails.
    for (const BattleFormation& formation : Rows<BattleFormation>()) {
        const Promise& promise = Find(promises, formation.id);
        battle.Begin({0, 0, promise.unitId});
        // Both measurements are taken on the same lord, with no Begin in between, since a new lord
        // wouldn't have the passives that are applied to the old one.
        const Skirmish::Numbers before = battle.Measure();
        UserBattleFormation own;
        own.ApplyDeck(formation);
        // The lord takes the first place of the formation, and the other places stay empty. The
        // strength of the effects comes from the player's own copy, which the deck has filled just
        // before.
        AnnihilationWarManager::ApplyPassives(
            formation, {{formation.formationIdx[0], &battle.lord->userUnit()}},
            [&](EnumData::BattleFormationEffectType type) { return own.GetEffectValue(type); });
        EXPECT_THAT(Skirmish::Changes(before, battle.Measure()), testing::IsSupersetOf(promise.changes))
            << formation.name << ' ' << formation.id;
    }
}

TEST(SampleRules, HeroesFightWithoutEquipment) {
    Skirmish battle;
    battle.Begin();
    const Skirmish::Numbers armed = battle.Measure();
    using enum UserUnit::EquipSlot;
    // The piece 0 empties a slot. The kit is cleared too, although Begin hands out just weapon and
    // armour.
    for (const auto slot : {Weapon, Armor, Kit}) battle.lord->userUnit().SetPiece(slot, 0);
    const Skirmish::Numbers bare = battle.Measure();
    EXPECT_LT(bare.at("strikes"), armed.at("strikes"));
    EXPECT_GT(bare.at("is struck"), armed.at("is struck"));
    // Both get their full HP back before the real fights, as Begin has left them with two fifths.
    for (UnitData* const unit : {battle.lord, battle.bandit})
        unit->userUnit().res().Set(UnitResType::HP, unit->userUnit().maxRes()[UnitResType::HP]);
    // The lord fights bare-handed once as attacker and once as target. What counts is that both
    // actions come to their end, which Attack checks itself.
    battle.Attack(*battle.lord, *battle.bandit);
    battle.Attack(*battle.bandit, *battle.lord);
}
