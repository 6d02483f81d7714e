/*
 * Answers questions about arena synergies, passives and dialogue from the tables. Synergy rows are
 * first linked into chains, from the first level to the last, and both synergy queries walk these
 * chains. The synergy and dialogue results point at table rows and own nothing.
 */
#include "data/tables/arena.h"

#include "data/derived.h"

namespace {

using SynergyChain = std::vector<const ArenaSynergyList*>;

// The levels of each synergy from its first one on. One that leads back into itself is left out.
const std::vector<SynergyChain>& SynergyChains() {
    static Derived chains([] {
        const auto& levels = Rows<ArenaSynergyList>();
        std::vector<SynergyChain> result;
        for (const ArenaSynergyList& first : levels) {
            if (first.prevSynergy > 0) continue;
            SynergyChain chain;
            const ArenaSynergyList* level = &first;
            // Ends with level null after the last level, or with level set when the chain comes
            // back to a level it already holds; the test below tells the two apart.
            for (; level && std::ranges::count(chain, level) == 0; level = levels[level->nextSynergy])
                chain.push_back(level);
            if (!level) result.push_back(std::move(chain));
        }
        return result;
    });
    return *chains;
}

// Takes one unit for each type that a level needs.
bool TakeSynergyUnits(std::vector<int>& unitSynergyTypes, const ArenaSynergyList& level) {
    int taken = 0;
    for (const int needed : level.synergy) {
        const auto unit = std::ranges::find(unitSynergyTypes, needed);
        if (unit == unitSynergyTypes.end()) continue;
        // Erasing makes duplicates count: a level that needs {3, 3} takes two units of type 3.
        unitSynergyTypes.erase(unit);
        ++taken;
    }
    return taken == level.synergy.size();
}

}  // namespace

std::vector<const ArenaSynergyList*> PermanentDataUtil::GetUnitSynergy(std::span<const int> unitSynergyTypes,
                                                                       bool getAll) {
    std::vector<const ArenaSynergyList*> reached;
    for (const SynergyChain& chain : SynergyChains()) {
        std::vector<int> remaining(unitSynergyTypes.begin(), unitSynergyTypes.end());
        const auto end = std::ranges::find_if_not(
            chain, [&](const ArenaSynergyList* level) { return TakeSynergyUnits(remaining, *level); });
        // With units 3, 3, 3 and levels that need {3, 3} and then {3}, end lies past the second
        // level and end - 1 picks it. When no level is reached, end - 1 would lie before the
        // chain, so the range is left empty.
        const auto first = getAll || end == chain.begin() ? chain.begin() : end - 1;
        reached.insert(reached.end(), first, end);
    }
    return reached;
}

std::vector<int> PermanentDataUtil::GetPresetPassives(const ArenaPreset& preset, std::span<const int> drawn) {
    std::vector<int> passives(preset.defaultPassive.begin(), preset.defaultPassive.end());
    // Drawn ids without a row, or whose row has no passives, add nothing.
    for (const int id : drawn)
        if (const ArenaGetPassive* const row = Rows<ArenaGetPassive>()[id]; row && !row->passive.empty())
            passives.push_back(row->passive.Nearest(preset.group - 1));
    return passives;
}

std::vector<const ArenaSynergyList*> PermanentDataUtil::GetSynergyLists(int arenaSynergyId) {
    std::vector<const ArenaSynergyList*> levels;
    for (const SynergyChain& chain : SynergyChains()) {
        const auto first = std::ranges::find_if(
            chain, [&](const ArenaSynergyList* level) { return level->synergy.Contains(arenaSynergyId); });
        // Later levels are included even if they don't name the type, because they build on the
        // one that does.
        levels.insert(levels.end(), first, chain.end());
    }
    return levels;
}

const ArenaDialog* PermanentDataUtil::GetArenaDialog(int scenarioId, EnumData::ArenaSpeechType speechType,
                                                     int themeValue, int level) {
    const auto find = [&](int theme, int dialogLevel) {
        return Rows<ArenaDialog>().First([&](const ArenaDialog& dialog) {
            return dialog.scenario == scenarioId && dialog.speechType == ToInt(speechType) &&
                   dialog.theme == theme && dialog.level == dialogLevel;
        });
    };
    // A line for any theme at this exact level wins over the theme's own; the theme's line for any
    // level comes last.
    if (const ArenaDialog* dialog = find(0, level)) return dialog;
    if (const ArenaDialog* dialog = find(themeValue, level)) return dialog;
    return find(themeValue, 0);
}
