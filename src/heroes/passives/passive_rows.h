// All that a hero can do besides fighting: what it has learnt, what its treasures and its class bring, and
// what it is good for as a mayor or as the lord. A row for each, as lists show it.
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
    int neededJobLevel = 0;                                   // until then it is closed
    bool isSpecial = false;                                   // of a treasure, or the hero's own
    EnumData::ItemType emptyIcon = EnumData::ItemType::NONE;  // of the treasure that could bring something

    LocalizedText button = {};  // to change it; none where that can't be
    int place = 0;              // of the hero's own, from 0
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
