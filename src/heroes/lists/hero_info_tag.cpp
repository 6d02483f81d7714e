/*
 * Turns a unit id into its hero row and switches the tag's child objects on or off by comparing
 * columns of that row. A call that finds a hero sets all eight marks, so nothing stays from the
 * hero shown before.
 */
#include "heroes/lists/hero_info_tag.h"

#include "data/tables/relations.h"
#include "data/tables/units.h"
#include "engine/widgets/grid.h"
#include "ui/widget_util.h"

COMPONENT(HeroInfoTag)

void HeroInfoTag::SetUnitId(int unitId) const {
    const Unit* const unit = Rows<Unit>()[unitId];
    // Either lookup can fail: a missing unit row and a missing hero row both end with the whole
    // object switched off.
    const Hero* const hero = unit ? Rows<Hero>()[unit->heroId] : nullptr;
    object().SetActive(hero);
    if (!hero) return;
    const std::pair<const char*, bool> tags[] = {{"Voice", hero->voice == 1},
                                                 {"Special1", hero->prefab == 1},
                                                 {"Special2", hero->prefab == 2},
                                                 {"Special3", hero->prefab == 3},
                                                 {"MOD1", hero->modmain == 0 && hero->modsub == 1},
                                                 {"MOD2", hero->modmain == 1},
                                                 {"Passive", hero->passive == 1},
                                                 {"Relation", PermanentDataUtil::IsRelationUnit(unitId)}};
    for (const auto& [name, applies] : tags) Util::SetObjectVisible(object().Find(name), applies);
    // Comes after the visibility changes, so that the grid arranges the final set of marks.
    if (auto* const row = object().Get<engine::Grid>()) row->Reposition();
}
