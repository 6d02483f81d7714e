// Questions about the player, the turn and what scripts remember.

#include "core/battle/random_generater.h"
#include "core/battle/running_battle.h"
#include "core/battle/scene_data_pipe.h"
#include "core/enums/scripts.h"
#include "core/enums/signs.h"
#include "core/game_time.h"
#include "core/loaded_scene_check_util.h"
#include "data/tables/story.h"
#include "engine/application.h"
#include "modes/raids/raid_battle.h"
#include "net/server_time.h"
#include "player/missions/user_interactives.h"
#include "player/missions/user_save_flags.h"
#include "player/missions/user_scenarios.h"
#include "player/my_user_data.h"
#include "player/units/user_units.h"
#include "script/event_scenario.h"

using EnumData::CheckCompare;
using EnumData::CompareSign;

namespace {

// One comparison of a stored number with value; the stored number goes on the left of the sign, so
// a test of value 2 that asks for "greater" needs a stored 3 or more.
struct FlagTest {
    int id = 0, value = 0;
    CompareSign sign = CompareSign::EQUAL;
    PARAMETERS(id, value, sign)
};

// Checks variables of the script, and decisions of the player.
struct EventCmd0x05 final : EventCondition {
    COMMAND(EventCmd0x05, 701, "CheckVariable", trueVariable, falseVariable, saveFlagInfo, scenarioFlagInfo)
    std::vector<int> trueVariable, falseVariable;
    std::vector<FlagTest> saveFlagInfo;      // SaveFlags ids
    std::vector<FlagTest> scenarioFlagInfo;  // ScenarioFlags ids: how a hero likes the player

    // The four lists are joined by "and", and an empty list passes, so a command without entries
    // holds.
    bool Holds() override {
        const EventScenario& script = EventScenario::instance();
        // The two lambdas look for the wrong value instead of the right one: a variable that holds
        // 2 is neither off nor on, and passes in trueVariable as well as in falseVariable.
        const auto isOff = [&](int index) { return script.GetVariable(index) == 0; };
        const auto isOn = [&](int index) { return script.GetVariable(index) == 1; };
        return std::ranges::none_of(trueVariable, isOff) && std::ranges::none_of(falseVariable, isOn) &&
               std::ranges::all_of(saveFlagInfo, HasDecided) &&
               std::ranges::all_of(scenarioFlagInfo, [](const FlagTest& test) {
                   // The ambition is looked up for the current storybook and mode level, so the
                   // same test can turn out differently in another mode. Here the sign counts in
                   // and out of battle, unlike in HasDecided.
                   return CheckCompare(Mine().interactives->GetCurrentAmbition(
                                           TheBattle().storybookId, test.id, TheBattle().scenarioModeLevel),
                                       test.value, test.sign);
               });
    }
    // The sign counts only for a decision made in this very battle; saved decisions must be equal.
    static bool HasDecided(const FlagTest& test) {
        // Null if the player has no saved decision under this id.
        const auto& flag = (*Mine().saveflags)[test.id];
        // During a battle an undecided flag falls back on the script variable with the same number
        // as the flag. A test for 0 passes here without a look at that variable.
        if (!flag && LoadedSceneCheckUtil::isBattleState()) {
            if (test.value != 0 &&
                !CheckCompare(EventScenario::instance().GetVariable(test.id), test.value, test.sign))
                return false;
        } else if ((flag ? flag->saveValue : 0) != test.value) {
            // Outside battle a missing flag counts as 0. With value 2 and nothing saved, 0 != 2
            // fails; with value 0 the test goes on to the storybook.
            return false;
        }
        // Storybooks with rollBack 1 keep a second record of the decision, for each storybook and
        // mode level, and it must agree as well. If there is none, value_or puts in the wanted
        // value and the test passes; a saved 2 with a record of 3 fails a test for 2.
        const Storybook* const book = Rows<Storybook>()[TheBattle().storybookId];
        if (!book || book->rollBack != 1) return true;
        return Mine()
                   .interactives
                   ->GetInteractiveSaveflag(TheBattle().storybookId, TheBattle().scenarioModeLevel, test.id)
                   .value_or(test.value) == test.value;
    }
};

// The player has chosen whom to send into battle.
struct EventCmd0x07 final : EventCondition {
    COMMAND(EventCmd0x07, 702, "CheckBattleReady")
    bool Holds() override { return runningScript.battleReady; }
};

// Compares one of the player's goods with param. goal is a position in the array in Holds, so
// scripts depend on the order there: goal 1 asks for food, goal 5 for gold.
struct EventCmd0x37 final : EventCondition {
    COMMAND(EventCmd0x37, 708, "CheckUserParam", goal, param, sign)
    int goal = 0, param = 0;
    CompareSign sign = {};
    bool Holds() override {
        const UserInfo& info = *Mine().info;
        const int goods[] = {info.silver(), info.food(), Mine().scenarios->ambition,
                             info.stamp(),  info.fame(), info.gold};
        // A goal outside the array, such as -1 or 6, makes the condition hold; the range is tested
        // first so that the array is not read there.
        return goal < 0 || goal >= static_cast<int>(std::size(goods)) ||
               CheckCompare(goods[goal], param, sign);
    }
};

// Like EventCmd0x37, but the goods are chosen by CheckUserInfoType and include exploit and level.
struct EventCmd716 final : EventCondition {
    COMMAND(EventCmd716, 716, "CheckStamp", target, amount, sign)
    EnumData::CheckUserInfoType target = {};
    int amount = 0;
    CompareSign sign = {};
    bool Holds() override {
        const UserInfo& info = *Mine().info;
        // The order follows the numbers of CheckUserInfoType and differs from the array in
        // EventCmd0x37, where silver comes before food; the two can't be exchanged.
        const int goods[] = {info.food(),  info.silver(), info.gold,  info.stamp(),
                             info.exploit, info.level(),  info.fame()};
        return CheckCompare(goods[ToInt(target)], amount, sign);
    }
};

// Whether the player has the hero.
struct EventCmd0x3C final : EventCondition {
    COMMAND(EventCmd0x3C, 709, "CheckUnitExist", unitID, joining)
    int unitID = 0;
    EnumData::UnitJoining joining = {};
    bool Holds() override {
        // A serial of 0 means that the player has no such unit. DEMISE fails even for a hero that
        // the player has; the other values of joining make no difference.
        return joining != EnumData::UnitJoining::DEMISE && Mine().units->GetSrlFromID(unitID) != 0;
    }
};

// ---- The turn

struct EventCmd0x3F final : EventCondition {
    COMMAND(EventCmd0x3F, 710, "CheckTurnCount", param, sign)
    int param = 0;  // counted from 1
    CompareSign sign = {};
    // currentTurn counts from 0, hence the 1 taken off: a script that asks for turn 3 is compared
    // with 2.
    bool Holds() override { return CheckCompare(runningBattle.currentTurn, param - 1, sign); }
};

struct EventCmd0x40 final : EventCondition {
    COMMAND(EventCmd0x40, 711, "CheckTurnForce", precedence)
    int precedence = 0;  // a Zorvik::UnitSide; the enemy's allies never match
    bool Holds() override {
        // Sides with a number above ENEMY are turned away before the owner of the turn is looked
        // at.
        return precedence <= ToInt(Zorvik::UnitSide::ENEMY) &&
               ToInt(runningBattle.currentTurnOwner) == precedence;
    }
};

// Asks whether a trigger of the script has occurred and, unless the type is None, how many turns
// ago that first happened.
struct EventCmd731 final : EventCondition {
    COMMAND(EventCmd731, 731, "CheckVariableTrigger", triggerIndex, conditionType, conditionComparison,
            conditionIntValue)
    using Type = EnumData::EventScenarioTriggerCondition;
    int triggerIndex = 0;
    Type conditionType = Type::TurnCountFromFirstTriggered;
    CompareSign conditionComparison = {};
    int conditionIntValue = 0;  // turns since the trigger has occurred
    bool Holds() override {
        const EventScenario& script = EventScenario::instance();
        // None ignores the comparison and its number.
        if (conditionType == Type::None) return script.IsTriggered(triggerIndex);
        // IsTriggered comes first, so the first turn is read only for a trigger that has one; a
        // negative currentTurn fails. The turn of the trigger itself counts as 1: first triggered
        // on turn 4, the number is 1 on turn 4 and 3 on turn 6.
        return script.IsTriggered(triggerIndex) && runningBattle.currentTurn >= 0 &&
               CheckCompare(runningBattle.currentTurn - script.GetTriggeredFirstTurn(triggerIndex) + 1,
                            conditionIntValue, conditionComparison);
    }
};

// Holds while currentTurn is ahead of prevTurn, and stops once prevTurn has caught up.
struct EventCmd738 final : EventCondition {
    COMMAND(EventCmd738, 738, "CheckArenaTurnStart")
    bool Holds() override { return runningBattle.prevTurn < runningBattle.currentTurn; }
};

// ---- The kind of battle

struct EventCmd733 final : EventCondition {
    COMMAND(EventCmd733, 733, "CheckBattleOption", battleOptionInfos)
    struct BattleOptionInfo {
        EnumData::BattleOption battleOption = {};
        // The wanted state: false asks for the option to be off, it doesn't mean that the option
        // is ignored.
        bool onOff = false;
        void ImportFromXml(const ScriptElement& script) {
            script.ReadAttribute("BattleOption", battleOption);
            script.ReadAttribute("OnOff", onOff);
        }
    };
    std::vector<BattleOptionInfo> battleOptionInfos;
    bool Holds() override {
        // One option in the wrong state is enough to fail; an empty list holds.
        return std::ranges::all_of(battleOptionInfos, [](const BattleOptionInfo& info) {
            return TheBattle().IsOnBattleOption(info.battleOption) == info.onOff;
        });
    }
};

struct EventCmd736 final : EventCondition {
    COMMAND(EventCmd736, 736, "CheckBattleMode", battleMode)
    bool checkBattleMode = true;  // true: asks for battleMode, false: asks for userSpell
    EnumData::BattleMode battleMode = {};
    bool userSpell = false;
    // COMMAND names battleMode alone, so the other two attributes are read by hand after the usual
    // parameters.
    void ImportXmlData(const ScriptElement& script) override {
        ReadParameters(script);
        script.ReadAttribute("CheckBattleMode", checkBattleMode);
        script.ReadAttribute("UserSpell", userSpell);
    }
    // Just one of the two questions is asked, and the field of the other has no effect.
    bool Holds() override {
        return checkBattleMode ? battleMode == TheBattle().battleMode()
                               : userSpell == TheBattle().IsOnBattleOption(EnumData::BattleOption::UserSpell);
    }
};

struct EventCmd729 final : EventCondition {
    COMMAND(EventCmd729, 729, "CheckRaid", raidType, raidUseType, raidDifficulty)
    using RaidUseType = EnumData::RaidUseType;
    EnumData::RaidType raidType = EnumData::RaidType::NONE;  // NONE: any type
    RaidUseType raidUseType = RaidUseType::PERSONAL;
    // the only difficulty that doesn't match
    EnumData::RaidDifficulty raidDifficulty = EnumData::RaidDifficulty::EASY;
    // The four tests must pass together. With raidDifficulty EASY an easy raid fails and a raid of
    // another difficulty can pass; NONE lets each difficulty through.
    bool Holds() override {
        const RaidSelectInfo& raid = TheBattle().raidSelectInfo;
        // A use type other than these two puts no limit on the raid's own use type.
        const bool hasUseType = raidUseType == RaidUseType::PERSONAL || raidUseType == RaidUseType::GUILD;
        // A negative RaidType fails at once, even if the script accepts any type.
        return raid.RaidType >= 0 &&
               (raidType == EnumData::RaidType::NONE || ToInt(raidType) == raid.RaidType) &&
               (!hasUseType || ToInt(raidUseType) == raid.UseType) &&
               (raidDifficulty == EnumData::RaidDifficulty::NONE || ToInt(raidDifficulty) != raid.Difficulty);
    }
};

// Whether the raid's boss was hit in this battle.
struct EventCmd727 final : EventCondition {
    COMMAND(EventCmd727, 727, "CheckDamage")
    bool Holds() override {
        // hasInstance is asked first, so a battle without the controller fails the condition and
        // instance() isn't called.
        return RaidBattleController::hasInstance() && RaidBattleController::instance().Hitted();
    }
};

// ---- Chance, time, screens

struct EventCmd724 final : EventCondition {
    COMMAND(EventCmd724, 724, "CheckRand", value)
    int value = 0;  // in ten-thousandths
    // Draws a new number at each call, so asking twice can give two answers.
    bool Holds() override { return RandomGenerater::Next(10000, false) <= value; }
};

struct EventCmd725 final : EventCondition {
    COMMAND(EventCmd725, 725, "CheckPeriod", start, end)
    std::string start, end;
    bool Holds() override {
        // Taken once, so that both ends are compared with the same moment, and from the server's
        // clock instead of the device's. Both ends belong to the period; a date that ReadDate
        // can't give leaves its end open.
        const DateTime now = ServerTime::Now();
        return now >= Util::ReadDate(start).value_or(DateTime::MinValue) &&
               now <= Util::ReadDate(end).value_or(DateTime::MaxValue);
    }
};

struct EventCmd721 final : EventCondition {
    COMMAND(EventCmd721, 721, "CheckObjectActive", path, active)
    std::string path;
    bool active = false;
    bool Holds() override {
        const engine::Object* const object = engine::Application::instance().stage().Find(path);
        // An object that can't be found counts as inactive, so with active false the condition
        // holds for a missing path too.
        return (object && object->IsActive()) == active;
    }
};

// Whether scenarioId is the latest scenario that the player can play.
struct EventCmd720 final : EventCondition {
    COMMAND(EventCmd720, 720, "CheckRecentScenarioId", scenarioId)
    int scenarioId = 0;
    bool Holds() override {
        if (!LoadedSceneCheckUtil::isStageSelect()) return false;
        // Stays 0 if no scenario can be played.
        int latest = 0;
        // The latest is the one with the highest id, whatever the order of the list: of 11, 14 and
        // 12 it is 14. Scenarios that the current mode level doesn't allow are passed over.
        for (const auto& each : Mine().scenarios->GetPlayableStorybookScenarios(TheBattle().storybookId))
            if (Mine().scenarios->CanPlayScenario(each->id, TheBattle().scenarioModeLevel))
                latest = std::max(latest, each->id);
        // Without the test for 0, a scenarioId left at its default would match when nothing can be
        // played.
        return latest != 0 && latest == scenarioId;
    }
};

}  // namespace
