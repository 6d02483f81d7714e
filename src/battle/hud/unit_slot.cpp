/*
 * Builds the entries of a strip of units from a prefab, and fills two larger views of a single
 * unit. Nothing is remembered between calls: each function finds the parts it needs again, by
 * child name or component type, under the object it is handed. Create assembles a slot and ends by
 * calling SetDone, while SetFocus and SetDone can restyle the same slot at any later time. Missing
 * widgets are mostly skipped, so a layout may leave some out.
 */
#include "battle/hud/unit_slot.h"

#include "battle/units/unit_data.h"
#include "core/battle/scene_data_pipe.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sprites_lib.h"
#include "core/scene_util.h"
#include "data/tables/jobs.h"
#include "data/tables/units.h"
#include "engine/drawing/sprite_renderer.h"
#include "engine/widgets/progress_bar.h"
#include "ui/construction.h"
#include "ui/widget_util.h"
#include "ui/widgets/heroes/hero_figure.h"
#include "ui/widgets/heroes/stat_meters.h"
#include "ui/widgets/heroes/unit_ui.h"

using EnumData::UnitResType;

static LocalizedText ShownNameOf(const UnitData& unit) {
    // The lookup gives null for an id without a row; the label then gets an empty text.
    const Unit* const row = Rows<Unit>()[unit.unitId()];
    return row ? LocalizedText(row->name) : LocalizedText();
}

engine::Object* UnitSlot::Create(engine::Object& grid, const UnitData& unit,
                                 engine::Callback<void()> onClick) {
    engine::Object* const slot = Util::InstantiateOn(PrefabsLib::GetPrefab("Prefabs/Battle/UnitSlot"), &grid);
    if (!slot) return nullptr;
    Util::SetUILabel(slot->Find("Name"), ShownNameOf(unit));
    // A unit that has fallen turns its back.
    UnitLook look = unit.look();
    look.faceDirection = unit.isDead() ? Zorvik::UnitDirection::back : Zorvik::UnitDirection::front;
    constexpr float sizeOfATile = 74;
    if (HeroFigure* const figure = HeroFigure::Create(look, slot->Find("Figure"), sizeOfATile))
        figure->SetDepth(3);
    Util::SetButtonClick(slot, std::move(onClick));
    constexpr std::pair<const char*, UnitResType> bars[] = {
        {"Hp", UnitResType::HP}, {"MP", UnitResType::MP}, {"EP", UnitResType::EP}};
    for (const auto& [name, type] : bars) {
        auto* const bar = Util::GetSpecificComponent<engine::ProgressBar>(slot, name);
        // A bar is switched on only for a resource the unit can have. With a maximum of 0 the bar
        // keeps the state the prefab gave it.
        if (!bar || unit.userUnit().maxRes()[type] <= 0) continue;
        bar->object().SetActive(true);
        bar->SetValue(unit.userUnit().GetResPercentage(type));
    }
    Util::SetObjectVisible(slot->Find("Dead"), unit.isDead());
    // This has to follow the creation of the figure, because SetDone looks for it among the slot's
    // children. The fallen are dimmed like those that have acted.
    SetDone(slot, unit.isDead() || unit.isCompleteAction());
    return slot;
}

void UnitSlot::SetFocus(const engine::Object* slot, bool isFocused) {
    if (!slot) return;
    constexpr engine::Color yellow{1, 0.831f, 0}, white;
    Util::SetObjectVisible(slot->Find("Focus"), isFocused);
    Util::SetLabelColor(slot->Find("Name"), isFocused ? yellow : white);
    if (auto* const figure = slot->GetInChildren<HeroFigure>(true))
        figure->Play(isFocused ? "Move" : "Ready");
}

void UnitSlot::SetDone(const engine::Object* slot, bool isDone) {
    constexpr engine::Color dim{0.35f, 0.35f, 0.35f}, white;
    const auto* const figure = slot ? slot->GetInChildren<HeroFigure>(true) : nullptr;
    // A null slot, a slot without a figure and a figure without a sprite all end here with no
    // effect. Passing false later restores the colour.
    if (auto* const sprite = figure ? figure->object().Get<engine::SpriteRenderer>() : nullptr)
        sprite->color = isDone ? dim : white;
}

void UnitSlot::ShowDetails(const engine::Object& area, const UnitData& unit) {
    const UserUnit& hero = unit.userUnit();
    Util::SetUILabel(area.Find("Name"), ShownNameOf(unit));
    Util::SetUILabel(area.Find("Job"), hero.job() ? LocalizedText(hero.job()->name) : LocalizedText());
    Util::SetUILabel(area.Find("Level"), {"LV.{0}", hero.level()});
    if (auto* const meter = area.GetInChildren<UnitStatMeter>(true)) meter->SetUserUnit(&hero);
    if (auto* const meter = area.GetInChildren<ItemExpMeter>(true)) meter->SetUserUnit(hero);
}

void UnitSlot::ShowFace(const engine::Object& panel, const UnitData& unit) {
    auto* const face = panel.GetInChildren<UnitUI>(true);
    if (!face) return;
    const UserUnit& hero = unit.userUnit();
    // The story look replaces the unit's own id and skin only in these two modes, and only when it
    // is set: with lookUnitID 0 the second branch is taken even in scenario mode.
    if (hero.lookUnitID >= 1 && (TheBattle().isScenarioMode() || TheBattle().isRelationMode()))
        face->SetUnit(hero.lookUnitID, 0);
    else
        face->SetUnit(unit.unitId(), hero.skinItemId);
    auto* figure = face->object().GetInChildren<HeroFigure>(true);
    // The ids are read back from the face, so the check covers whichever branch set them.
    const bool hasFace =
        SpritesLib::GetFaceTextureByUnitIdAndSkinItemId(face->UnitId(), face->SkinItemId()) != nullptr;
    // The panel may have shown another unit before, so an existing figure is switched on or off
    // each time.
    if (figure) figure->object().SetActive(!hasFace);
    if (hasFace) return;
    if (figure) return figure->Show(unit.look());
    // Reached only while the face has no figure yet. It becomes a child of the face, where later
    // calls look for one to reuse.
    figure = HeroFigure::Create(unit.look(), &face->object(), 60);
    if (figure) figure->SetDepth(4);
}
