/*
 * Shows units in a grid with a confirm button that is locked while they are being fetched. Reset
 * empties the grid and locks the button, the Add methods put in one profile each, and Show makes
 * the popup visible and unlocks the button.
 */
#include "ui/popups/get_unit_popup.h"

#include "core/looks/prefabs_lib.h"
#include "core/scene_util.h"
#include "data/tables/jobs.h"
#include "engine/objects/routine.h"
#include "engine/widgets/grid.h"
#include "player/units/user_unit.h"
#include "ui/construction.h"
#include "ui/widget_util.h"
#include "ui/widgets/heroes/unit_common_profile.h"

COMPONENT(GetUnitPopup)

void GetUnitPopup::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("HidePanel", &GetUnitPopup::HidePanel);
}

void GetUnitPopup::Reset() const {
    if (engine::Object* const grid = object().Find("GridUnits")) Extensions::DeleteChild(*grid);
    Util::SetButtonEnable(object().Find("BtmConfirm"), false);
    Util::SetUILabel(object().Find("BtmConfirm/Label"), "처리중");
}

// Gives null when the grid, the cell or its profile is missing, and the Add methods then skip the
// unit. The grid is laid out again after each new cell.
UnitCommonProfile* GetUnitPopup::AddProfile() const {
    engine::Object* const grid = object().Find("GridUnits");
    engine::Object* const cell =
        grid ? Util::InstantiateOn(PrefabsLib::GetPrefab("Prefabs/instance/inst_profile"), grid) : nullptr;
    if (auto* const layout = cell ? grid->Get<engine::Grid>() : nullptr) layout->Reposition();
    return cell ? cell->GetInChildren<UnitCommonProfile>(true) : nullptr;
}
void GetUnitPopup::AddUnit(int unitID) {
    if (UnitCommonProfile* const profile = AddProfile()) profile->UpdateUIByUnitID(unitID);
}
void GetUnitPopup::AddUnitFromMine(int unitID) {
    if (UnitCommonProfile* const profile = AddProfile()) profile->UpdateUIByUnitIDFromMine(unitID);
}
void GetUnitPopup::AddSoldier(int unitID, int level) {
    const LevelExp* const row = Rows<LevelExp>()[level];
    // The soldier exists only for this display. Its level is given as the experience summed up to
    // that level, or 0 if the level has no row.
    const UserUnit soldier({.id = unitID, .exp = row ? row->unitExpSum : 0});
    if (UnitCommonProfile* const profile = AddProfile()) profile->UpdateUIBySoldier(soldier);
}
int GetUnitPopup::GetGridCount() const {
    const engine::Object* const grid = object().Find("GridUnits");
    return grid ? grid->childCount() : 0;
}

void GetUnitPopup::Show() {
    object().SetActive(true);
    OnAddNewUnit();
}
// Undoes the lock set by Reset. It is apart from Show so that it can also serve a popup that is
// already open.
void GetUnitPopup::OnAddNewUnit() const {
    Util::SetButtonEnable(object().Find("BtmConfirm"), true);
    Util::SetUILabel(object().Find("BtmConfirm/Label"), "확인");
}
// Closes the popup without a click once the time is over.
engine::Routine GetUnitPopup::WaitAndClose(float seconds) {
    co_await engine::Seconds(seconds);
    ClosePanel();
}
