// A player with heroes, in a game of round numbers: a level takes 100 experience, and of the classes 70 to 74
// heroes end their job levels at 20, 40, 60, 80 and 90. A test names the passives that it needs, and can
// bring tables of its own.
#pragma once

#include "player/units/user_units.h"
#include "support/known_player.h"

// Builds a small set of game tables as tab-separated text, hands them to KnownPlayer and then
// gives the player two items and two heroes. The tables refer to each other by id, from a unit to
// its job type, from there to its jobs, and on to passives, so an id changed in one has to be
// changed in the others. Tests reach a hero through Hero and change the first one through
// TakeHero, which sends a record the way the constructor does.
struct Heroes : KnownPlayer {
    explicit Heroes(const std::set<int>& passives = {}, const SampleData::Tables& own = {})
        : KnownPlayer(Tables(passives, own)) {
        Take(R"({"user":{"user_id":7},
                 "items":{"upserted":[{"srl":101,"item_id":13},{"srl":102,"item_id":14}]},
                 "units":{"upserted":[{"srl":1,"user_id":7,"unit_id":1},{"srl":2,"user_id":7,"unit_id":2}]}})");
    }

    // Serials 1 and 2 exist from the start; the record found is dereferenced at once, so any other
    // has to be taken first.
    UserUnit& Hero(std::uint64_t srl) { return *(*mine.units)[srl]; }
    // The members are JSON without braces, such as "exp":300, and must not be empty, because a
    // comma already stands before them.
    void TakeHero(const std::string& members) {
        Take(R"({"units":{"upserted":[{"srl":1,)" + members + "}]}}");
    }

    // A table with blanks between its cells; "." is an empty one.
    static std::string Sheet(std::string text) {
        // The order of the two steps doesn't matter, but no cell may hold a blank or a period of
        // its own: "1 . 5" becomes 1, two tabs and 5, so the middle cell is empty.
        std::ranges::replace(text, ' ', '\t');
        std::erase(text, '.');
        return text;
    }

private:
    // Static because it runs before the base is built. The merge keeps entries that are already
    // there, so a table that a test brings replaces the one of that name here as a whole, not row
    // by row.
    static SampleData::Tables Tables(const std::set<int>& passives, SampleData::Tables tables) {
        tables.merge(SampleData::Tables{
            {"Units",
             Sheet(
                 R"(id:int name:text jobType:int str:int cha:int wis:int dex:int luck:int hp:int mp:int cost:int
1 A 7 50 50 50 50 50 1000 100 20
2 B 7 80 60 60 60 60 1000 100 2)")},
            {"JobTypes",
             Sheet(
                 R"(id:int lv:ints job:ints atkLv:int defLv:int intLv:int agiLv:int morLv:int maxAtk:int maxDef:int maxInt:int maxAgi:int maxMor:int maxHp:int maxMp:int resourceType:int autoWeaponId:int
7 20,40,60,80,90 70,71,72,73,74 2 2 2 2 2 900 900 900 900 900 5000 500 1 5)")},
            {"Jobs", Sheet(R"(id:int move:int style:int hpPlus:int itemType:ints passive:ints passiveVal:ints
70 5 1 10 1,9 . .
71 5 1 10 1,9 2200107 30
72 5 1 10 1 . .
73 5 1 10 1 . .
74 5 1 10 1 . .)")},
            {"AutoEquips", Sheet("id:int Lv:ints equip:ints\n5 1,10,30 11,12,11")},
            {"TierUps", Sheet("id:int tier:ints atkUp:ints\n7 1,2,3 5,6,7")},
            {"Items",
             Sheet(
                 R"(id:int slot:int itemType:int tresureType:int atk:int effectValue:int unitId:int passive:ints passiveVal:ints
11 1 1 0 20 0 0 2200109 7
12 1 1 0 40 0 0 . .
13 4 1 2 100 0 2 2200107 50
14 4 8 1 10 0 0 . .
3090007 13 0 0 0 1 0 . .)")},
            {"Conditions",
             Sheet(R"(id:int cancelType:int cancelCondition:int prevCondition:int isStack:int stackVal:ints
2100005 2 2100011 2100999 0 .
2100011 2 2100005 2100999 0 .
2100022 2 2100028 2100005 0 .
2100028 2 2100022 2100011 0 .
2100035 2 0 2100999 0 .
2100052 1 0 2100999 0 .
2100083 1 0 2100999 1 1,2,3)")},
            {"Skills", Sheet("id:int skillPower:int skillType:int\n91 25 0\n92 30 48")},
            {"GetSkills", Sheet("id:int skillId:ints lv:ints\n7 92,91,93 5,1,0")},
            {"GameModeRules", Sheet(R"(id:int multipleHPBase:int toughFightRange:int blackListPassive:ints
0 10000 50 .
2 10000 50 2200107)")},
            {"Passives", Passives(passives)},
            {"LevelExps", Levels()},
        });
        return tables;
    }
    static std::string Passives(std::set<int> ids) {
        // The jobs and items above refer to these two, so they are there whatever a test names;
        // the set drops duplicates.
        ids.insert({2200107, 2200109});
        std::string rows = "id:int\tdivisorVal:int\n";
        for (const int id : ids) rows += std::to_string(id) + "\t1\n";
        return rows;
    }
    // The table of levels, the same for players, heroes, weapons and armour.
    static std::string Levels() {
        std::string rows = "id:int\tneedEnergy:int\tcureByLV:int";
        for (const char* of : {"user", "unit", "weapon", "armor"})
            rows += "\t" + std::string(of) + "NeedEXP:int\t" + of + "ExpSum:int";
        // The last level has no next one and needs -1. The sum is what the levels before it took:
        // 0 at level 1, 200 at level 3, 9800 at level 99.
        for (int level = 1; level <= 99; ++level) {
            rows += "\n" + std::to_string(level) + "\t5\t2";
            // One pair of cells for each of the four names in the heading; another name there
            // needs another round here.
            for (int i = 0; i < 4; ++i)
                rows += (level == 99 ? "\t-1\t" : "\t100\t") + std::to_string((level - 1) * 100);
        }
        return rows;
    }
};
