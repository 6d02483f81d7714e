// The passives and items with which a boss or an elite fights, for a popup before the battle. The popup has a
// row for each passive.
//
//     EnemyPassives passives;
//     passives.AddOfItem(enemy.weaponTreasureId);
//     PopupThousandPassiveInfo::Show({unitId, level}, passives.all);
#pragma once

#include "data/passive_util.h"
#include "script/event_cmd_base.h"
#include "ui/zorvik_ui_modal_popup.h"

struct Unit;

struct EnemyPassives {
    std::vector<Util::PassiveInUse> all;

    void Add(int passiveId, int value) { all.push_back({.passiveId = passiveId, .val = value}); }
    void AddOfItem(int itemId);
    void AddOfClass(const Unit& unit, int level);
    // The boss's own passives, those of its class, and those of the items that its map's script gives it.
    void AddOfBoss(const Unit& boss, int level, const EventScenes& script);
    void KeepShownOnce();  // of passives with an icon in battles, only the first entry stays
};

class PopupThousandPassiveInfo : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type) { ZorvikUIModalPopup::Describe(type); }
    struct Enemy {
        int unitId, level;
        LocalizedText desc = {};          // how the enemy fights
        Text job = {};                    // the class, told beside the level
        std::vector<int> treasures = {};  // Items ids, 0 for an empty place
        LocalizedText title = "특성";
    };
    static void Show(Enemy enemy, const std::vector<Util::PassiveInUse>& passives);
};
