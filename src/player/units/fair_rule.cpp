/*
 * Decides which limits hold for treasures and runes in a battle mode, and puts them into effect.
 * Modes outside m_appliesTo get a rule without limits; in the others an override comes first, then
 * the rules told by the server, then the game data, the last two by the player's tier.
 * UpdateFairRule hands the result to treasures and rune pages and has the units renew their rune
 * stats. It runs by itself when the battle mode or the multiplay mode changes, while the setters
 * only store.
 */
#include "player/units/fair_rule.h"

#include "core/battle/scene_data_pipe.h"
#include "data/tables/battle_maps.h"
#include "player/contests/user_competition_stats.h"
#include "player/goods/user_items.h"
#include "player/goods/user_runes.h"
#include "player/my_user_data.h"
#include "player/units/user_units.h"
#include "pvp/multiplay/multiplay_manager.h"

// ---- A rule

void FairRule::Read(const JsonObject& json) {
    // These names are the ones that Serialize writes; rename a field in both, or it gets lost on
    // the way through JSON.
    json.Read("tier", tier);
    json.Read("treasureEnhance", treasureEnhance);
    json.Read("treasureEnhancePassive", treasureEnhancePassive);
    json.Read("rune", rune);
    json.Read("runeSet", runeSet);
    json.Read("runeEnhance", runeEnhance);
    json.Read("desc", desc);
}
void FairRule::Serialize(JsonWriter& writer) const {
    writer.BeginObject();
    writer.Write("tier", tier);
    writer.Write("treasureEnhance", treasureEnhance);
    writer.Write("treasureEnhancePassive", treasureEnhancePassive);
    writer.Write("rune", rune);
    writer.Write("runeSet", runeSet);
    writer.Write("runeEnhance", runeEnhance);
    writer.Write("desc", desc);
    writer.EndObject();
}
std::string FairRule::ToString() const {
    JsonWriter writer;
    Serialize(writer);
    return writer.text();
}

std::vector<LocalizedText> FairRule::Limits() const {
    // A default rule marks where a limit stops being one: a treasureEnhance of 10 is below its 12
    // and gets a line, 12 or more gets none.
    const FairRule none;
    std::vector<LocalizedText> lines;
    if (treasureEnhance < none.treasureEnhance) lines.push_back({"보물 강화 제한 : +{0}", treasureEnhance});
    if (treasureEnhancePassive < none.treasureEnhancePassive)
        lines.push_back({"보물 강화 효과 제한 : +{0}", treasureEnhancePassive});
    // Without runes their sets and levels don't matter, so one line stands for all three.
    if (!rune) {
        lines.push_back("보패 미적용");
    } else {
        if (!runeSet) lines.push_back("보패 조합 효과 미적용");
        // Level 1 means not enhanced. A runeEnhance of 3 gets the line that names the level, the
        // default of 5 none.
        if (runeEnhance <= 1)
            lines.push_back("보패 강화 미적용");
        else if (runeEnhance < none.runeEnhance)
            lines.push_back({"보패 강화 제한", runeEnhance});
    }
    if (lines.empty()) lines.push_back("제한 없음");
    return lines;
}

// ---- Rules by mode and tier

// A list that ends before the tier makes a rule without limits. Each list has a value for each tier, from 1:
// treasure levels, levels of treasure passives, runes, rune sets, rune levels.
static FairRule RuleOf(int tierGrade, const std::array<std::span<const int>, 5>& limits,
                       std::string_view desc) {
    // Tier 1 is at place 0. For tier 4 the place is 3, so a single list with only three values is
    // enough to lift all limits for that tier, and the notice goes with them.
    const auto place = static_cast<std::size_t>(tierGrade - 1);
    if (std::ranges::any_of(limits, [=](const auto& list) { return place >= list.size(); }))
        return {.tier = tierGrade};
    return {.tier = tierGrade,
            .treasureEnhance = limits[0][place],
            .treasureEnhancePassive = limits[1][place],
            .rune = limits[2][place] == 1,
            .runeSet = limits[3][place] == 1,
            .runeEnhance = limits[4][place],
            .desc = std::string(desc)};
}

COMPONENT(FairRuleManager)

FairRule FairRuleManager::GetFairRule() const { return GetFairRule(TheBattle().battleMode()); }
FairRule FairRuleManager::GetFairRule(BattleMode battleMode) const {
    const int tier = GetTierGrade(battleMode);
    // This comes before the look at m_overrides, so an override has no effect in a mode that
    // doesn't apply its rules. The tier is filled in even so.
    if (!m_appliesTo.contains(battleMode)) return {.tier = tier};
    const auto override_ = m_overrides.find(battleMode);
    return override_ == m_overrides.end() ? GetFairRuleByTier(battleMode, tier) : override_->second;
}
FairRule FairRuleManager::GetFairRuleByTier(BattleMode battleMode, int tierGrade) const {
    // Once the server has told rules for a mode, the game data no longer counts for it: a tier
    // missing from the told list is without limits rather than taken from the table.
    if (const auto told = m_toldRules.find(battleMode); told != m_toldRules.end()) {
        const auto rule = std::ranges::find(told->second, tierGrade, &FairRule::tier);
        return rule == told->second.end() ? FairRule{.tier = tierGrade} : *rule;
    }
    return FairRuleOf(battleMode, tierGrade);
}
FairRule FairRuleOf(EnumData::BattleMode battleMode, int tierGrade) {
    const GameModeRule* const row = Rows<GameModeRule>()[ToInt(battleMode)];
    if (!row) return {.tier = tierGrade};
    const auto by = [](const Ints& list) { return std::span(list.begin(), list.end()); };
    return RuleOf(tierGrade,
                  {by(row->fairTreasureEnhance), by(row->fairTreasureEnhancePassive), by(row->fairRune),
                   by(row->fairRuneSet), by(row->fairRuneEnhance)},
                  row->fairDesc[static_cast<std::size_t>(tierGrade - 1)]);
}

int FairRuleManager::GetTierGrade(BattleMode battleMode) const {
    const Tier* tier = nullptr;
    if (battleMode == BattleMode::AnnihilationWar)
        tier = Mine().pvpStats->GetTier();
    else if (battleMode == BattleMode::Competition_Annihilation ||
             battleMode == BattleMode::Competition_Brawl)
        tier = Mine().competitionStats->GetTier();
    // Modes that have no branch above, and players without a tier, count as tier 1.
    return tier ? tier->tier : 1;
}

bool FairRuleManager::WillApplyFairRule() const { return m_appliesTo.contains(TheBattle().battleMode()); }
void FairRuleManager::SetApplyFairRule(BattleMode battleMode, bool applies) {
    if (applies)
        m_appliesTo.insert(battleMode);
    else
        m_appliesTo.erase(battleMode);
}
void FairRuleManager::OverrideFairRule(BattleMode battleMode, FairRule rule) {
    m_overrides[battleMode] = std::move(rule);
}

void FairRuleManager::SetFairRulesByTier(BattleMode battleMode, const JsonObject& reply) {
    ClearOverriden(battleMode);  // the rule of a match that is over
    if (!reply.Find("gameModeRule")) {
        m_toldRules.erase(battleMode);
        return;
    }
    engine::Guard("fair rules", [&] {  // the earlier rules stay when the reply can't be read
        const JsonObject json = reply.Object("gameModeRule");
        // A reply for another mode leaves the earlier rules as they are, whereas a missing
        // gameModeRule drops them.
        if (json.Get("id", -1) != ToInt(battleMode)) return;
        const auto list = [&](const char* name) { return json.Get(name, std::vector<int>()); };
        // The order must be that of RuleOf's limits, which are told apart by position alone.
        const std::array lists = {list("fairTreasureEnhance"), list("fairTreasureEnhancePassive"),
                                  list("fairRune"), list("fairRuneSet"), list("fairRuneEnhance")};
        const auto texts = json.Get("fairDesc", std::vector<std::string>());
        std::vector<FairRule> rules;
        // The first list sets the number of tiers. With five values there and four in fairRune,
        // tier 5 gets a rule without limits from RuleOf.
        for (std::size_t i = 0; i < lists[0].size(); ++i)
            rules.push_back(RuleOf(static_cast<int>(i) + 1,
                                   {lists[0], lists[1], lists[2], lists[3], lists[4]},
                                   i < texts.size() ? texts[i] : ""));
        // Moved in only when complete, so a failure midway leaves the map untouched.
        m_toldRules[battleMode] = std::move(rules);
    });
}

// ---- The player's treasures and runes

void FairRuleManager::UpdateFairRule() {
    if (!MyUserData::hasInstance()) return;
    const FairRule rule = GetFairRule();
    const MyUserData& mine = Mine();
    for (const auto& item : *mine.items)
        if (item->isTreasure()) item->UpdateFairRule(item->IsEquipped(), rule);
    for (const auto& page : *mine.userRuneSlots) page->UpdateFairRule(rule);
    // The units come last, so that UpdateRuneStat runs when the rune pages already have the new
    // rule.
    for (const auto& unit : *mine.units) unit->UpdateRuneStat();
}

void FairRuleManager::OnCreated() {
    TheBattle().OnBattleModeChanged.Add({this, &FairRuleManager::OnBattleModeChanged});
    MultiplayManager::OnMultiplayModeChanged.Add({this, &FairRuleManager::UpdateFairRule});
}
void FairRuleManager::OnBattleModeChanged() {
    // The overrides must go before the update, which would otherwise still pick one set for the
    // new mode.
    m_overrides.clear();
    UpdateFairRule();
}
