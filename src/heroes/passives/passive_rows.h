// All passives of a hero as rows of a list: the hero's own, those of treasures and of the class, and the
// effects as mayor or lord.
#pragma once

#include <vector>

#include "core/enums/items.h"
#include "core/texts/localized_text.h"
#include "data/passive_util.h"

class UserItem;
class UserUnit;

struct PassiveRow {
    enum class Icon { passive, mayorEffect, lordEffect } icon = Icon::passive;
    Util::PassiveInUse passive = {};  // id 0 for an empty place
    LocalizedText name = {}, level = {}, desc = {};
    bool isAcquired = true;
    int neededJobLevel = 0;  // the job level that opens the row; 0: it is open already
    bool isSpecial = false;  // the passive belongs to a treasure, or only to this hero
    // the kind of treasure that would fill the empty row
    EnumData::ItemType emptyIcon = EnumData::ItemType::NONE;

    LocalizedText button = {};  // the text of the button that changes the passive; empty: no button
    int place = 0;              // the number of the hero's own place, from 0
    bool isOfArena = false;

    bool IsActive() const { return isAcquired && (passive.passiveId != 0 || icon != Icon::passive); }
};

namespace PassiveRows {

std::vector<PassiveRow> OfHero(const UserUnit& hero);
std::vector<PassiveRow> OfHeroInArena(const UserUnit& hero);
std::vector<PassiveRow> OfTreasures(const UserUnit& hero);
std::vector<PassiveRow> OfClass(const UserUnit& hero);
std::vector<PassiveRow> AsMayor(const UserUnit& hero);
std::vector<PassiveRow> AsLord(const UserUnit& hero);

}  // namespace PassiveRows
