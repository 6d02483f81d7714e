// A player with heroes, in a game of round numbers: a level takes 100 experience; of the class 70 to 74
// heroes end their job levels at 20, 40, 60, 80 and 90. A test names the passives that it needs.
#pragma once

#include "player/user_units.h"
#include "support/known_player.h"

struct Heroes : KnownPlayer {
    explicit Heroes(const std::set<int>& passives = {})
        : KnownPlayer({
              {"Units",
               "id:int\tname:text\tjobType:int\tstr:int\tcha:int\twis:int\tdex:int\tluck:int\thp:int\tmp:"
               "int\t"
               "cost:int\n"
               "1\tA\t7\t50\t50\t50\t50\t50\t1000\t100\t20\n"
               "2\tB\t7\t80\t60\t60\t60\t60\t1000\t100\t2\n"},
              {"JobTypes",
               "id:int\tlv:ints\tjob:ints\tmaxAtk:int\tmaxDef:int\tmaxInt:int\tmaxAgi:int\tmaxMor:int\t"
               "maxHp:int\tmaxMp:int\tatkLv:int\tdefLv:int\tintLv:int\tagiLv:int\tmorLv:int\tresourceType:"
               "int\t"
               "autoWeaponId:int\n"
               "7\t20,40,60,80,90\t70,71,72,73,"
               "74\t900\t900\t900\t900\t900\t5000\t500\t2\t2\t2\t2\t2\t1\t5\n"},
              {"Jobs",
               "id:int\tmove:int\tstyle:int\thpPlus:int\titemType:ints\tpassive:ints\tpassiveVal:ints\n"
               "70\t5\t1\t10\t1,9\t\t\n71\t5\t1\t10\t1,"
               "9\t2200107\t30\n72\t5\t1\t10\t1\t\t\n73\t5\t1\t10\t1\t\t\n"
               "74\t5\t1\t10\t1\t\t\n"},
              {"LevelExps", Levels()},
              {"AutoEquips", "id:int\tLv:ints\tequip:ints\n5\t1,10,30\t11,12,11\n"},
              {"TierUps", "id:int\ttier:ints\tatkUp:ints\n7\t1,2,3\t5,6,7\n"},
              {"Items",
               "id:int\tslot:int\titemType:int\ttresureType:int\tatk:int\tatkUp:int\teffectValue:int\tunitId:"
               "int\t"
               "passive:ints\tpassiveVal:ints\n"
               "11\t1\t1\t0\t20\t1\t0\t0\t2200109\t7\n12\t1\t1\t0\t40\t1\t0\t0\t\t\n"
               "13\t4\t1\t2\t100\t0\t0\t2\t2200107\t50\n14\t4\t8\t1\t10\t0\t0\t0\t\t\n"
               "3090007\t13\t0\t0\t0\t0\t1\t0\t\t\n"},
              {"Passives", Passives(passives)},
              {"Conditions",
               "id:int\tcancelType:int\tcancelCondition:int\tprevCondition:int\tisStack:int\tstackVal:ints\n"
               "2100005\t2\t2100011\t2100999\t0\t\n2100011\t2\t2100005\t2100999\t0\t\n"
               "2100022\t2\t2100028\t2100005\t0\t\n2100028\t2\t2100022\t2100011\t0\t\n"
               "2100035\t2\t0\t2100999\t0\t\n2100052\t1\t0\t2100999\t0\t\n2100083\t1\t0\t2100999\t1\t1,2,"
               "3\n"},
              {"Skills",
               "id:int\tskillPower:int\tskillType:int\tprevSkill:int\n91\t25\t0\t0\n92\t30\t48\t0\n"},
              {"GetSkills", "id:int\tskillId:ints\tlv:ints\n7\t92,91,93\t5,1,0\n"},
              {"GameModeRules",
               "id:int\tmultipleHPBase:int\tmultipleHPByLv:int\ttoughFightRange:int\t"
               "blackListPassive:ints\n0\t10000\t0\t50\t\n2\t10000\t9800\t50\t2200107\n"},
              {"PassiveLists", "id:int\tpassive:int\tval:int\tpoint:int\n31\t2200107\t12\t4\n"},
          }) {
        Take(R"({"user":{"user_id":7},
                 "items":{"upserted":[{"srl":101,"item_id":13},{"srl":102,"item_id":14}]},
                 "units":{"upserted":[{"srl":1,"user_id":7,"unit_id":1},{"srl":2,"user_id":7,"unit_id":2}]}})");
    }

    UserUnit& Hero(std::uint64_t srl) { return *(*mine.units)[srl]; }
    void TakeHero(const std::string& members) {
        Take(R"({"units":{"upserted":[{"srl":1,)" + members + "}]}}");
    }

private:
    static std::string Passives(std::set<int> ids) {
        ids.insert({2200107, 2200109});
        std::string rows = "id:int\tdivisorVal:int\n";
        for (const int id : ids) rows += std::to_string(id) + "\t1\n";
        return rows;
    }
    // The same for players, heroes, weapons and armour.
    static std::string Levels() {
        std::string rows = "id:int\tneedEnergy:int\tcureByLV:int";
        for (const char* of : {"user", "unit", "weapon", "armor"})
            rows += "\t" + std::string(of) + "NeedEXP:int\t" + of + "ExpSum:int";
        for (int level = 1; level <= 99; ++level) {
            rows += "\n" + std::to_string(level) + "\t5\t2";
            for (int i = 0; i < 4; ++i)
                rows += (level == 99 ? "\t-1\t" : "\t100\t") + std::to_string((level - 1) * 100);
        }
        return rows;
    }
};
