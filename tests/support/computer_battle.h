// A battle whose units the computer leads, by weights that the test tells. All others are 0, and chance has
// no part in what is chosen.
//
//     ComputerBattle battle({{"cAtk", 100}});
#pragma once

#include "battle/ai/action_search.h"
#include "battle/units/unit_data.h"
#include "support/sample_battle.h"

// Call Choose first: Find looks through the actions that the last search left. Use its pointers
// before the next Choose, which searches anew.
struct ComputerBattle : SampleBattle {
    using Weights = std::map<std::string, int>;
    using Type = nAI::Action::ActionType;

    explicit ComputerBattle(const Weights& tendency, const Weights& likings = {},
                            std::initializer_list<spAction> passives = {}, SampleData::Tables own = {})
        : SampleBattle(passives, With(tendency, likings, std::move(own))) {}

    const nAI::Action* Choose(UnitData& unit, nAI::ActionSearch::Offer offer = {{}, 0}) {
        // The 1 matches the id of the only row of AISets in With, which leads on to the weights of
        // the test.
        unit.userUnit().aiType = 1;
        search.FindBestAction(unit, offer);
        return search.bestAction();
    }
    // The action of that type against the target, among those that the search has found.
    const nAI::Action* Find(Type type, const UnitData* target = nullptr, int skillId = 0) const {
        // Type, target and skill must all match. A null target finds only actions without one, not
        // actions against anybody.
        for (const nAI::Action& action : search.actions())
            if (action.type == type && action.target == target && action.skillID == skillId) return &action;
        return nullptr;
    }
    // Throws for a tile that the action doesn't list, so a wrong place fails the test instead of
    // passing as a score.
    static float ScoreAt(const nAI::Action& action, IntVector2 gridPos) {
        for (const auto& tile : action.tiles)
            if (tile.node->gridPos == gridPos) return tile.score;
        throw std::out_of_range("the action can't be done from there");
    }
    static void SetHp(UnitData& unit, int hp) { unit.userUnit().res().Set(EnumData::UnitResType::HP, hp); }

    nAI::ActionSearch search;

private:
    static SampleData::Tables With(Weights tendency, const Weights& likings, SampleData::Tables tables) {
        // Added only if the test gives no cRand of its own, as emplace leaves an existing entry
        // alone.
        tendency.emplace("cRand", 100);
        // Merging keeps tables that are there already, so one from the test replaces the whole
        // table of that name here. AITendencies gets a second row with empty cells, one tab for
        // each weight, because hpRecoverTendency names row 2.
        tables.merge(SampleData::Tables{
            {"AIs", Sheet("id:int aiRole:ints aiSet:ints\n9500002 0 1")},
            {"AISets", Sheet("id:int hpAI1:int tendencyParts:ints spellParts:ints hpRecoverTendency:ints "
                             "hpRecoverSpell:ints mpAI:int mpRecoverTendency:ints mpRecoverSpell:ints\n"
                             "1 25 1 1 2 1 -1 1 1")},
            {"AITendencies", Row(tendency) + "\n2" + std::string(tendency.size(), '\t')},
            {"AISkills", Row(likings)},
            {"Jobs", Sheet("id:int move:int style:int hpPlus:int itemType:ints targetArea:int canPincers:int "
                           "skillFold:int projectileFold:int catapultFold:int hasTurn:int\n"
                           "70 5 1 10 1,9 1 1 100 80 50 1")},
        });
        return tables;
    }
    static std::string Row(const Weights& weights) {
        // Names and values grow in the same pass, so the columns stay aligned. With cAtk 100 and
        // cRand 100 the header is id:int, cAtk:int, cRand:int and the row is 1, 100, 100,
        // separated by tabs.
        std::string names = "id:int", values = "\n1";
        for (const auto& [name, value] : weights) {
            names += '\t' + name + ":int";
            values += '\t' + std::to_string(value);
        }
        return names + values;
    }
};
