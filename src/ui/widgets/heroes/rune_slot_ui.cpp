/*
 * Shows a rune as an icon together with its passive. RuneSlotUI passes a rune from a page, or a
 * loose item, to both widgets; RunePassiveUI works out level and progress and draws them in Show.
 * Either widget may be absent, and an empty slot goes the same way with a null passive, which
 * hides the level and the bar.
 */
#include "ui/widgets/heroes/rune_slot_ui.h"

#include "core/looks/color_util.h"
#include "core/scene_util.h"
#include "data/level_util.h"
#include "data/tables/passives.h"
#include "data/tables/runes.h"
#include "engine/widgets/progress_bar.h"
#include "ui/widget_util.h"

COMPONENT(RunePassiveUI)
COMPONENT(RuneSlotUI)

void RunePassiveUI::SetRunePassive(const RunePassive* passive, int tier, int exp) {
    const int level = LevelUtil::GetRunePassiveLevel(exp, tier);
    const RunePassiveExp* const levels = LevelUtil::GetCurrentRuneExpPd(exp, tier);
    const auto at = static_cast<std::size_t>(std::max(level, 1) - 1);
    // Without a row or an entry for this level, need is -1 and the bar is full. Else, with exp 120
    // at level 3, expSum[2] = 100 and needEXP 50, progress is 20 / 50 = 0.4.
    const int need = levels ? levels->needEXP.Get(at, -1) : -1;
    const float progress =
        need > 0 ? static_cast<float>(exp - levels->expSum[at]) / static_cast<float>(need) : 1;
    Show(passive, level, progress, false);
}
void RunePassiveUI::SetRune(const RuneItemSlot& rune) {
    if (rune.level == rune.dbLevel) return SetRunePassive(rune.runePassiveInfo, rune.runePd->tier, rune.exp);
    // When level and dbLevel differ, no progress is worked out: the bar stays empty and the level
    // gets fairRuledColor.
    Show(rune.runePassiveInfo, rune.level, 0, true);
}

void RunePassiveUI::Show(const RunePassive* passive, int level, float progress, bool isLimited) {
    const Passive* const row = passive ? Rows<Passive>()[passive->passive] : nullptr;
    // Levels past the table use its last value: with 5 values, level 7 reads index 4. An empty
    // table gives last = -1 and the value 0.
    const int last = passive ? passive->val.size() - 1 : 0;
    const int value =
        row && last >= 0 ? passive->val[static_cast<std::size_t>(std::clamp(level - 1, 0, last))] : 0;
    SetPassive(row, value);
    SetIsNone(!row);
    Util::SetObjectVisible(object().Find("Level"), row);
    Util::SetUILabel(object().Find("Level"), Util::ToColor(isLimited ? Util::fairRuledColor : Util::white),
                     {"LV.{0}", level});
    Util::SetObjectVisible(object().Find("Exp"), row);
    if (auto* const bar = Util::GetSpecificComponent<engine::ProgressBar>(&object(), "Exp"))
        bar->SetValue(progress);
}

void RuneSlotUI::SetUserRune(RuneUI::SlotPointer page, int idxBaseOne) const {
    const RuneItemSlot* const rune = page ? page->GetEquippedRune(idxBaseOne) : nullptr;
    if (RunePassiveUI* const passive = runePassiveUI())
        rune ? passive->SetRune(*rune) : passive->SetRunePassive(nullptr, 1, 0);
    if (RuneUI* const icon = runeUI()) {
        icon->isNone = !rune;
        // The rune comes from the page, so page is moved only after the last use of rune.
        icon->SetUserRune(std::move(page), idxBaseOne);
    }
}
void RuneSlotUI::SetUserRuneItem(RuneUI::ItemPointer item) const {
    if (RunePassiveUI* const passive = runePassiveUI())
        passive->SetRunePassive(item ? item->runePassiveInfo() : nullptr, 1, 0);
    if (RuneUI* const icon = runeUI()) {
        icon->isNone = !item;
        icon->SetUserRune(std::move(item));
    }
}

void RuneSlotUI::SetOnClick(engine::Callback<void()> onClick) const {
    if (RuneUI* const icon = runeUI()) icon->OnClickHandler = [onClick](RuneUI&) { onClick(); };
    SetOnPassiveClick(onClick);
    // Moves onClick, so it comes after the two uses that copy it.
    Util::ReplaceButtonClick(&object(), std::move(onClick));
}
void RuneSlotUI::SetOnPassiveClick(engine::Callback<void()> onClick) const {
    if (RunePassiveUI* const passive = runePassiveUI())
        passive->OnClickCallback = [onClick = std::move(onClick)](SpecialStateUI&) { onClick(); };
}
