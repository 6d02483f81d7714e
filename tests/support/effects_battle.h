// A battle for effects: good and bad conditions, things to use, and a mode in which units learn.
#pragma once

#include "battle/rules/attack_result.h"
#include "support/sample_battle.h"

// The base class gets the tables first, and only then are the items handed out that refer to them.
struct EffectsBattle : SampleBattle {
    static constexpr int potion = 31, tonic = 32, herb = 33;  // Items ids: 100 HP, 20 MP, against poison

    // All units are of the class with that style.
    explicit EffectsBattle(std::initializer_list<spAction> passives = {}, int style = 1,
                           const SampleData::Tables& own = {})
        : SampleBattle(passives, Tables(style, own)) {
        // Adds two potions (31) and one herb (33). The tonic (32) is in the table of items, but a
        // test that uses it has to hand it out itself.
        Take(
            R"({"items":{"upserted":[{"srl":301,"item_id":31,"amount":2},{"srl":302,"item_id":33,"amount":1}]}})");
    }

    // Carries out all that has come of an attack, and tells how that changes the unit's hit points.
    static int Carry(AttackBase& attack, const UnitData& unit) {
        // Reads the points anew at each call, once before and once after the effects. Effects on
        // all targets are applied, though only this unit's change is counted. They are applied
        // again with each call, so carry an attack out once.
        const auto points = [&unit] { return unit.userUnit().res()[EnumData::UnitResType::HP]; };
        const int before = points();
        for (auto& [target, reached] : attack.resultPerUnit)
            for (const ResultPerUnit& result : reached.listResultPerUnit)
                for (const auto* const effects : {&result.triggerEffects, &result.targetEffects})
                    for (const EffectBase::Pointer& effect : *effects) effect->Apply();
        // Negative for a loss: from 100 down to 70 gives -30, and healing gives a positive number.
        return points() - before;
    }

private:
    // The style goes into job 70, the only row of Jobs here. With style 1 that row reads 70 5 1 10
    // 1,9 1 100.
    static SampleData::Tables Tables(int style, SampleData::Tables tables) {
        // A table of the test's own stays and replaces the one here as a whole, so it must bring
        // every row that other tables name. WeakPassives names conditions 2100075 and 2100076, and
        // the ids 31 to 33 in Items must agree with the constants above. Conditions 2100005 to
        // 2100010 cancel 2100011 to 2100016 one by one, and the other way round: 2100005 names
        // 2100011, which names 2100005. Only rows with isStack 1 list stack values.
        tables.merge(SampleData::Tables{
            {"Jobs",
             Sheet("id:int move:int style:int hpPlus:int itemType:ints targetArea:int skillFold:int\n70 5 " +
                   std::to_string(style) + " 10 1,9 1 100")},
            {"Conditions",
             Sheet(
                 R"(id:int buffType:int conditionType:int cancelType:int minEffect:int cancelCondition:int prevCondition:int isStack:int stackVal:ints
2100001 0 0 0 1 0 2100999 0 .
2100002 0 0 4 2 0 2100999 0 .
2100003 0 0 3 0 0 2100999 0 .
2100004 0 0 0 0 0 2100999 0 .
2100005 0 2 2 0 2100011 2100999 0 .
2100006 0 2 2 0 2100012 2100999 0 .
2100007 0 2 2 0 2100013 2100999 0 .
2100008 0 2 2 0 2100014 2100999 0 .
2100009 0 2 2 0 2100015 2100999 0 .
2100010 0 2 2 0 2100016 2100999 0 .
2100011 1 1 2 0 2100005 2100999 0 .
2100012 1 1 2 0 2100006 2100999 0 .
2100013 1 1 2 0 2100007 2100999 0 .
2100014 1 1 2 0 2100008 2100999 0 .
2100015 1 1 2 0 2100009 2100999 0 .
2100016 1 1 2 0 2100010 2100999 0 .
2100021 0 0 4 0 0 2100999 0 .
2100022 0 2 2 0 0 2100005 0 .
2100035 0 0 0 0 0 2100999 0 .
2100039 1 1 4 0 0 2100999 0 .
2100053 0 0 4 0 0 2100999 0 .
2100060 1 0 4 0 0 2100999 1 1,2,3,4
2100061 0 0 4 0 0 2100999 1 5,10,15,20
2100075 0 0 4 0 0 2100999 1 1,2,3,4
2100076 0 0 4 0 0 2100999 0 .
2100083 0 0 4 0 0 2100999 1 1,2,3,4
2100095 0 0 4 0 0 2100999 0 .)")},
            {"GameModeRules",
             Sheet(
                 R"(id:int multipleHPBase:int toughFightRange:int multipleHeal:int canGetExp:int isItemOn:int pRawDmg:int randDmg:int multipleDmg:int
0 10000 50 10000 1 1 10000 1 10000)")},
            {"Tiles", Sheet("id:int ignitionRate:int\n1 50\n2 100\n3 0")},
            {"Skills", Sheet("id:int skillPower:int skillType:int ignitionRate:int\n91 25 0 0\n92 30 48 "
                             "0\n93 0 0 25\n95 25 3 0")},
            {"WeakPassives",
             Sheet(
                 R"(id:int weakAttackType:texts weakOpenType:texts maxArmor:int addArmor:int conditionHarden:int conditionSoften:int weakDamageRate:int strongDamageRate:int softenDamageRate:int
1 110|101|011 1|1|1 3 1 2100075 2100076 150 50 200)")},
            {"Items",
             Sheet(
                 R"(id:int slot:int itemType:int itemEffect:int effectValue:int maxLv:int passive:ints passiveVal:ints
11 1 1 0 20 10 . .
12 2 9 0 20 10 . .
13 4 1 0 100 1 . .
14 4 8 0 10 1 . .
31 10 40 1 100 1 . .
32 10 41 3 20 1 . .
33 10 42 6 0 1 . .)")},
        });
        return tables;
    }
};
