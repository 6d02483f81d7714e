// Fair rules limit how far bought or built-up strength counts, in modes where players meet on even terms.
#pragma once

#include <map>
#include <set>

#include "core/client_const.h"
#include "core/enums/battle.h"
#include "core/json.h"
#include "core/singleton.h"
#include "core/texts/localized_text.h"

// A rule has no limits by default.
struct FairRule {
    int tier = 1;              // the players' tier grade for which the rule is
    int treasureEnhance = 12;  // the highest treasure enhancement that counts
    // The highest enhancement whose treasure passives count.
    int treasureEnhancePassive = ClientConst::treasureEnhancePassiveUnlockLevel[1];
    bool rune = true, runeSet = true;  // whether runes and rune sets count
    int runeEnhance = 5;               // the highest rune level that counts
    std::string desc = {};             // a key for the notice before a battle, or empty

    void Read(const JsonObject& json);
    void Serialize(JsonWriter& writer) const;
    std::string ToString() const;  // the rule as JSON, for the match's server
    // A line for each limit, or a single line that says there is none.
    std::vector<LocalizedText> Limits() const;
};

FairRule FairRuleOf(EnumData::BattleMode battleMode, int tierGrade);  // as the game data tells it

// The fair rules of each mode and tier: from the game data, or from the server as long as it tells its own.
class FairRuleManager : public Singleton<FairRuleManager> {
public:
    using BattleMode = EnumData::BattleMode;

    // The rule in force in the current battle mode, or in another.
    FairRule GetFairRule() const;
    FairRule GetFairRule(BattleMode battleMode) const;
    FairRule GetFairRuleByTier(BattleMode battleMode, int tierGrade) const;
    int GetTierGrade(BattleMode battleMode) const;  // the player's tier grade

    // Whether the current mode applies its rules. No mode does before SetApplyFairRule.
    bool WillApplyFairRule() const;
    void SetApplyFairRule(BattleMode battleMode, bool applies);
    // Takes "gameModeRule" of the reply; without it the game data's rules hold.
    void SetFairRulesByTier(BattleMode battleMode, const JsonObject& reply);
    void OverrideFairRule(BattleMode battleMode, FairRule rule);  // holds until the battle mode changes
    void ClearOverriden(BattleMode battleMode) { m_overrides.erase(battleMode); }

    // Call UpdateFairRule after any change above: it applies the rule to the player's treasures and runes.
    void UpdateFairRule();

    void OnCreated() override;

private:
    void OnBattleModeChanged();

    std::map<BattleMode, std::vector<FairRule>> m_toldRules;  // the server's rules by tier, from 1
    std::map<BattleMode, FairRule> m_overrides;
    std::set<BattleMode> m_appliesTo;
};
