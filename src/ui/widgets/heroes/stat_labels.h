// A hero's stats as lines of text.
#pragma once

#include "core/enums/units.h"
#include "engine/objects/callback.h"
#include "engine/objects/object.h"

class UserUnit;

// One line: its title, its value, and a stripe behind every other one.
class GeneralStatLabelUI : public engine::Component {
public:
    void SetStat(EnumData::GeneralStatType type, int value, bool withBg);  // of the character: a CharTypes id
    static std::string_view GetStatString(EnumData::GeneralStatType type);
};

// Fills all lines below it, each by the name of what it stands in: "Str", "Wis", "Cha", "Dex", "Luck",
// "CharType".
class GeneralStatsUI : public engine::Component {
public:
    void SetUserUnit(const UserUnit& hero) const;
};

// The picture of a troop stat with how much is added to it.
class BaseStatUI : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    void SetStat(EnumData::StatType type, int value) const;  // 0 shows the picture only
    engine::Callback<void()> OnClickCallback;

private:
    void OnClick() { OnClickCallback(); }
};
