// Notices of what a unit has gained with a level: the hero's level, the skills that came with it, and what a
// weapon or an armour is worth now. Each is shown for some seconds, or until it is tapped.
#pragma once

#include <span>

#include "core/battle/troop_stat.h"
#include "player/goods/user_item.h"
#include "ui/self_registering.h"

class UnitData;

// The object "UnitLevelup".
class UnitLevelup : public SelfRegister2UIComponentsBehaviour {
public:
    static void Describe(engine::ComponentClass& type);
    void ShowPanel(const UnitData& unit);
    void HidePanel() { setVisible(false); }
};

// The object "GetSkill".
class UnitGetSkill : public SelfRegister2UIComponentsBehaviour {
public:
    static void Describe(engine::ComponentClass& type);
    void ShowPanel(const UnitData& unit, std::span<const int> skillIds);
    void ClosePanel() { setVisible(false); }
};

// The object "ItemLevelup_1".
class ItemLevelup : public SelfRegister2UIComponentsBehaviour {
public:
    static void Describe(engine::ComponentClass& type);
    void ShowPanel(const std::shared_ptr<UserItem>& item, const TroopStat& before);
    void HidePanel() { setVisible(false); }
};
