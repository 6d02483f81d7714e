// Sorting, filtering and the looks of lists, decks and popups.
#pragma once

#include "core/enum.h"

namespace EnumData {

// Gives numbers to the choices behind lists, decks and popups: what to sort and filter by, which
// colours to show and how an entered text was judged. SortType runs from START up to but not
// including END; START and LEV are both 0, so a new key needs its own number and END, now 30, must
// stay one past the last. TotalCount in DeckFilterType follows from its place at the end, ten
// kinds giving 10. Each losing colour in FinishPopupColorType is its winning one plus 10, as 3 and
// 13. In StringValidation zero means Empty and Valid is 4, so a nonzero result is not yet a pass.
ENUM(SortType, START = 0, LEV = 0, NAME = 1, BAT = 2, ENG = 3, COST = 4, ATK = 5, INT = 6, DEF = 7, AGI = 8,
     MOR = 9, MOVE = 10, STR = 11, WIS = 12, CHA = 13, DEX = 14, LUCK = 15, JOB = 16, CHARTYPE = 17,
     JOBTYPE = 18, TOWN = 19, WEAPON = 20, ARMOR = 21, KIT = 22, WEAPON_T = 23, ARMOR_T = 24, KIT_T = 25,
     ENEMY_LEV = 26, DIFFICULTY = 27, PASSIVE_POINT = 28, TRAINING_POINT = 29, END = 30)
ENUM(SortOrder, Ascending, Descending, Max)
ENUM(ChangeMayorSortFilter, MAYOR_EFFECT, NAME, LV)
ENUM_DESCRIPTIONS(ChangeMayorSortFilter, "태수 효과", "이름", "장수 LV")
ENUM(DeckType, etc, general, soldier)
ENUM(DeckFilterType, Unit, Entry, Gender, Relation, JobType, Tree, Alarm, JobLevel, Reinforce, Grade,
     TotalCount)
ENUM(FilterMode, BattleDeck, UnitList, BattleField)
ENUM(DeckFilterUnit, Favorite, Normal)
ENUM(DeckFilterEntry, ForcePick, Forbidden)
ENUM(QuickBattleDeckAction, assign, save)
ENUM(RewardPopupMode, Normal, Treasure, Rune)
ENUM(PanelPopupCenterTextColor, white, red)
ENUM(FinishPopupColorType, UILabelLocalized_WinGradientTop = 1, UILabelLocalized_WinGradientBottom = 2,
     UILabelLocalized_WinColor = 3, SpriteWin = 4, UILabelLocalized_LoseGradientTop = 11,
     UILabelLocalized_LoseGradientBottom = 12, UILabelLocalized_LoseColor = 13, SpriteLose = 14)
ENUM(StringValidation, Empty, Invalid, NotMarketLanguage, OverRange, Valid)

}  // namespace EnumData
