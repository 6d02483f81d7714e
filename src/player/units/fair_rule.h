// How far the strength that players have bought or built up counts, in modes where they meet on even terms.
#pragma once

#include <map>
#include <set>

#include "core/client_const.h"
#include "core/enums/battle.h"
#include "core/json.h"
#include "core/singleton.h"
#include "core/texts/localized_text.h"

// One without limits as long as nothing else is told.
struct FairRule {
    int tier = 1;              // the grade of the players for whom it is
    int treasureEnhance = 12;  // highest level of enhancement that counts
    int treasureEnhancePassive =
        ClientConst::treasureEnhancePassiveUnlockLevel[1];  // … up to which its passives do
    bool rune = true, runeSet = true;                       // runes count, and what they give together
    int runeEnhance = 5;                                    // highest level of a rune that counts
    std::string desc = {};  // what players are told before a battle: a key, or empty

    void Read(const JsonObject& json);
    void Serialize(JsonWriter& writer) const;
    std::string ToString() const;  // its JSON, for the match's server
    // A line for each limit, or one that says there is none.
    std::vector<LocalizedText> Limits() const;
};

// The rules of each mode and tier: those of the game data, or those that the server tells for a time.
class FairRuleManager : public Singleton<FairRuleManager> {
public:
    using BattleMode = EnumData::BattleMode;

    // The rule in force, of the current battle mode or another.
    FairRule GetFairRule() const;
    FairRule GetFairRule(BattleMode battleMode) const;
    FairRule GetFairRuleByTier(BattleMode battleMode, int tierGrade) const;
    int GetTierGrade(BattleMode battleMode) const;  // of the player

    // No mode has rules in force before somebody has switched them on.
    bool WillApplyFairRule() const;
    void SetApplyFairRule(BattleMode battleMode, bool applies);
    void SetFairRulesByTier(BattleMode battleMode, const JsonObject& reply);  // "gameModeRule", or none
    void OverrideFairRule(BattleMode battleMode, FairRule rule);              // until the battle mode changes
    void ClearOverriden(BattleMode battleMode) { m_overrides.erase(battleMode); }

    // After any of these: lets it count for what the player has.
    void UpdateFairRule();

    void OnCreated() override;

private:
    void OnBattleModeChanged();

    std::map<BattleMode, std::vector<FairRule>> m_toldRules;  // by tier, from 1
    std::map<BattleMode, FairRule> m_overrides;
    std::set<BattleMode> m_appliesTo;
};
