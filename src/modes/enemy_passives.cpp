/*
 * Gathers the passives of one enemy into a list and shows them in a modal popup. The AddOf methods
 * append in the order they are called, and repeats stay in the list until KeepShownOnce() drops
 * them, so it belongs after the last of them. Ids are checked late: entries without a table row
 * are dropped by KeepShownOnce() and passed over by Show(), which leaves the list itself
 * unchanged.
 */
#include "modes/enemy_passives.h"

#include "core/looks/prefabs_lib.h"
#include "core/looks/sprites_lib.h"
#include "core/scene_util.h"
#include "data/job_util.h"
#include "data/level_util.h"
#include "data/tables/items.h"
#include "data/tables/jobs.h"
#include "data/tables/passives.h"
#include "data/tables/units.h"
#include "script/commands/battle_settings.h"
#include "script/event_scenario.h"
#include "ui/construction.h"
#include "ui/tooltips/tooltip.h"
#include "ui/widget_util.h"
#include "ui/widgets/goods/item_ui.h"
#include "ui/widgets/heroes/special_state_ui.h"
#include "ui/widgets/heroes/unit_grade_frame_controller.h"

COMPONENT(PopupThousandPassiveInfo)

void EnemyPassives::AddOfItem(int itemId) {
    const Item* const item = Rows<Item>()[itemId];
    if (!item) return;
    // The two arrays are read in pairs, so the shorter one sets the end: three passives with two
    // values give two entries at most. Ids of 0 or less are skipped.
    for (int i = 0; i < std::min(std::ssize(item->passive), std::ssize(item->passiveVal)); ++i)
        if (item->passive[i] > 0)
            all.push_back({.passiveId = item->passive[i], .val = item->passiveVal[i], .isOfTreasure = true});
}
void EnemyPassives::AddOfClass(const Unit& unit, int level) {
    const int jobLevel = LevelUtil::GetJobLevelFromUnitLevel(unit.jobType, level);
    const Job* const job = Rows<Job>()[Util::GetJobId(unit.jobType, jobLevel)];
    if (!job) return;
    for (int i = 0; i < std::min(std::ssize(job->passive), std::ssize(job->passiveVal)); ++i)
        Add(job->passive[i], job->passiveVal[i]);
}
void EnemyPassives::AddOfBoss(const Unit& boss, int level, const EventScenes& script) {
    for (int i = 0; i < std::min(std::ssize(boss.passive), std::ssize(boss.passiveVal)); ++i)
        Add(boss.passive[i], boss.passiveVal[i]);
    // A command counts if either of its two unit fields names the boss. Several matching commands
    // all add their items, and AddOfItem() passes over ids without a row.
    for (const EquipmentCmd* const worn : EventScenario::Find<EquipmentCmd>(script))
        if (worn->enable && (worn->unitID == boss.id || worn->targetUnitInfo.unitID == boss.id))
            for (const int item : {worn->weaponItem, worn->instrumentItem, worn->extraItem}) AddOfItem(item);
    AddOfClass(boss, level);
}
void EnemyPassives::KeepShownOnce() {
    std::vector<int> known;
    // The first entry for an id wins: 5 with value 10, 7, then 5 with value 20 become 5 with value
    // 10 and 7. Hidden passives are noted in known too, which changes nothing, as their repeats
    // would be dropped anyway.
    std::erase_if(all, [&](const Util::PassiveInUse& each) {
        const Passive* const row = Rows<Passive>()[each.passiveId];
        const bool isKnown = std::ranges::find(known, each.passiveId) != known.end();
        known.push_back(each.passiveId);
        return isKnown || !row || !row->showIconInGame;
    });
}

void PopupThousandPassiveInfo::Show(Enemy enemy, const std::vector<Util::PassiveInUse>& passives) {
    auto* const popup =
        Util::InstantiateOnUIRoot<PopupThousandPassiveInfo>(PrefabsLib::thousandBattlePopupPassiveInfo());
    const Unit* const unit = Rows<Unit>()[enemy.unitId];
    if (!popup) return;
    popup->ShowPanel();
    const engine::Object& window = popup->object();
    Util::SetUITexture(window.Find("Unit/Face"), SpritesLib::GetFaceTextureByUnitId(enemy.unitId));
    if (auto* const frame = window.GetInChildren<UnitGradeFrameController>(true))
        frame->UpdateProfileFrame(enemy.unitId);
    Util::SetUILabel(window.Find("Unit/Name"), unit ? unit->name : Text());
    Util::SetUILabel(window.Find("Title/Label"), enemy.title);
    Util::SetUILabel(window.Find("Unit/Level"), enemy.job.empty()
                                                    ? LocalizedText("LV {0}", enemy.level)
                                                    : LocalizedText("LV {0} {1}", enemy.level, enemy.job));
    Util::SetUILabel(window.Find("Unit/Desc"), enemy.desc);
    const engine::Object* const treasures = window.Find("Treasures");
    for (int i = 0; treasures && i < treasures->childCount(); ++i) {
        engine::Object& place = *treasures->Child(i);
        place.SetActive(i < std::ssize(enemy.treasures));
        // A place is active only while i is below the number of treasures, so this also guards the
        // index below. With two treasures in four places, the last two are switched off.
        auto* const icon = place.IsActiveSelf() ? place.GetInChildren<ItemUI>(true) : nullptr;
        if (!icon) continue;
        icon->SetItem(enemy.treasures[static_cast<std::size_t>(i)]);
        // The handler captures nothing and asks the tapped icon for its item, since enemy is gone
        // by the time of a tap.
        icon->OnClickHandler = [](ItemUI& item) {
            Util::ShowTooltip(PrefabsLib::itemTooltip2Reward(), {.id = item.itemData()->id});
        };
    }
    engine::Object* const list = window.Find("List/Scroll View/Grid");
    bool isEmpty = true;
    for (const Util::PassiveInUse& each : passives) {
        const Passive* const row = Rows<Passive>()[each.passiveId];
        const engine::Object* const line =
            row ? Util::InstantiateOn(PrefabsLib::thousandBattlePassiveGridItem(), list) : nullptr;
        if (!line) continue;
        isEmpty = false;
        if (auto* const icon = Util::GetSpecificComponent<PassiveUI>(line, "Icon")) {
            icon->SetPassive(row, each.val);
            icon->SetIsTreasurePassive(each.isOfTreasure);
        }
        Util::SetUILabel(line->Find("Name"), Util::GetPassiveName(row, each.val));
        Util::SetUILabel(line->Find("Details"), Util::GetPassiveDesc(each));
    }
    // Only a row that was really made clears isEmpty, so a list of unknown ids looks the same as
    // an empty one.
    Util::SetObjectVisible(window.Find("Dim"), isEmpty);
}
