// A hero's stats as lines of text.
#pragma once

#include "core/enums/units.h"
#include "engine/objects/callback.h"
#include "engine/objects/object.h"

class UserUnit;

// A line with a stat's title and value. Every other line has a stripe behind it.
class GeneralStatLabelUI : public engine::Component {
public:
    // the value of the character type is a CharTypes id
    void SetStat(EnumData::GeneralStatType type, int value, bool withBg);
    static std::string_view GetStatString(EnumData::GeneralStatType type);
};

// Fills all stat lines below it. The name of a line's parent tells its stat: "Str", "Wis", "Cha", "Dex",
// "Luck" or "CharType".
class GeneralStatsUI : public engine::Component {
public:
    void SetUserUnit(const UserUnit& hero) const;
};

// The picture of a troop stat, with the amount that is added to it.
class BaseStatUI : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    void SetStat(EnumData::StatType type, int value) const;  // 0 shows only the picture
    engine::Callback<void()> OnClickCallback;

private:
    void OnClick() { OnClickCallback(); }
};
