/*
 * Opens a popup that shows battle fields and towns twice, as rows in a list and as marks on a
 * small map. ShowArrangeMap picks the ids and hands them to AddRow, which fills a row from the
 * tables and has Mark place the matching pin. Row and pin both carry the id as their object name,
 * and Select relies on that to light them together. GoTo leaves the popup's work to the world
 * map's control flow.
 */
#include "world/soldiers/arrange_soldier_deck_popup.h"

#include "core/looks/prefabs_lib.h"
#include "data/tables/battle_fields.h"
#include "data/tables/towns.h"
#include "data/tables/units.h"
#include "engine/widgets/grid.h"
#include "engine/widgets/widget.h"
#include "player/land/user_battle_fields.h"
#include "player/land/user_towns.h"
#include "player/my_user_data.h"
#include "ui/construction.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/widget_util.h"
#include "world/map/world_map_control_flow.h"
#include "world/town/town_display.h"

COMPONENT(ArrangeSoldierDeckPopup)

void ArrangeSoldierDeckPopup::ShowArrangeMap(int deckId) {
    const MyUserData& player = Mine();
    const std::vector<int> towns = player.towns->GetAssignedSoldierDeckTownList(deckId);
    // The towns are read before the popup is created, so with an empty list nothing is built and a
    // short message appears instead.
    if (towns.empty()) return PanelPopupCenterText::Show("배치된 내용이 없습니다.", 1);
    auto* const popup = Util::InstantiateOnUIRoot<ArrangeSoldierDeckPopup>(PrefabsLib::arrangeDeckSetPopup());
    if (!popup) return;
    for (const auto& field : *player.battleFields)
        if (field->OwnerId == player.info->uid) popup->AddRow(ArrangeType::BattleField, field->FieldId);
    for (const int townId : towns) popup->AddRow(ArrangeType::Town, townId);
    // The grid is laid out once, after the last row is in and before the panel is shown.
    if (auto* const grid = popup->object().Find("List/Scroll View/Grid")->Get<engine::Grid>())
        grid->Reposition();
    popup->ShowPanel();
}

// The map's picture covers as much of the land as the world map's camera can show.
void ArrangeSoldierDeckPopup::Mark(int id, engine::Vec2 pixel) const {
    // A pixel's offset from the middle is scaled by the land's extent to the size of the picture.
    // On a picture 500 wide, x = 6761 is 617 right of 6144, and 617 / 6170 * 500 puts the mark at
    // 50. The y offset is negated, so a pixel y above 4096 gives a negative local y.
    constexpr engine::Vec2 middle{6144, 4096}, land{6170, 4120};
    engine::Object* const map = object().Find("Map/Marks");
    const auto* const picture = map ? map->Get<engine::Widget>() : nullptr;
    engine::Object* const mark = picture
                                     ? Util::InstantiateOn(PrefabsLib::GetPrefab("Prefabs/Soldiers/DeckMark"),
                                                           map, {.targetName = std::to_string(id)})
                                     : nullptr;
    if (!mark) return;
    const engine::Vec2 size = picture->size(), way = pixel - middle;
    mark->SetLocalPosition({way.x / land.x * size.x, -way.y / land.y * size.y});
}

void ArrangeSoldierDeckPopup::AddRow(ArrangeType type, int id) {
    engine::Object* const grid = object().Find("List/Scroll View/Grid");
    engine::Object* const row = grid ? Util::InstantiateOn(PrefabsLib::arrangeDeckSetListItem(), grid,
                                                           {.targetName = std::to_string(id)})
                                     : nullptr;
    if (!row) return;
    const Town* const town = Rows<Town>()[id];
    const BattleField* const field = Rows<BattleField>()[id];
    // A town's state comes before a field's, and id 0 is looked up when there is neither. The
    // label stays empty if no state is found.
    const State* const state = Rows<State>()[town ? town->state : field ? field->state : 0];
    if (town) Mark(id, {static_cast<float>(town->position_X), static_cast<float>(town->position_Y)});
    if (field) Mark(id, {static_cast<float>(field->position_X), static_cast<float>(field->position_Y)});
    const auto& held = (*Mine().towns)[id];
    // The picture needs the player's own record of the town, so it is drawn just when there is
    // one.
    if (held) TownDisplay::ShowPicture(row->Find("Picture"), *held);
    const Unit* const mayor = Rows<Unit>()[held ? held->mayorUnitId : 0];
    Util::SetUILabel(row->Find("TextState"), state ? state->name : "");
    Util::SetUILabel(row->Find("TextTown"), town ? town->name : field ? field->npcName : "");
    Util::SetUILabel(row->Find("TextMayor"), type == ArrangeType::BattleField ? "-"
                                             : mayor                          ? mayor->name
                                                                              : "");
    Util::ReplaceButtonClick(row, {this, [this, id] { Select(id); }});
    Util::ReplaceButtonClick(row->Find("BtnGo"), {this, [this, type, id] { GoTo(type, id); }});
}

// Compares names rather than positions, so the order of rows and marks does not matter. Entries
// with another name are switched off in the same pass, and a list that is not found is skipped.
void ArrangeSoldierDeckPopup::Select(int id) const {
    const std::string name = std::to_string(id);
    for (const char* const list : {"List/Scroll View/Grid", "Map/Marks"}) {
        const engine::Object* const entries = object().Find(list);
        for (int i = 0; entries && i < entries->childCount(); ++i)
            Util::SetObjectVisible(entries->Child(i)->Find("Selected"), entries->Child(i)->name() == name);
    }
}

void ArrangeSoldierDeckPopup::GoTo(ArrangeType type, int id) {
    WorldMapControlFlow& flow = WorldMapControlFlow::instance();
    if (type == ArrangeType::Town) return flow.ManageTown(id);
    // The id must be stored in the flow first, as DefenseDeckBattleField takes no argument that
    // says which field is meant.
    flow.controlBattleFieldId = id;
    flow.DefenseDeckBattleField();
}
