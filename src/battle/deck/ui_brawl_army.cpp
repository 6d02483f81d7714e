/*
 * Fills two views of the same picks: a window of the map with the starting cells of both sides,
 * and a plain row of tiles. ShowPicked serves both and turns a place number into the hero picked
 * for it. Nothing is kept between calls: the picks, the competition and the map's script are read
 * anew whenever a view is updated.
 */
#include "battle/deck/ui_brawl_army.h"

#include "battle/deck/battle_deck.h"
#include "battle/deck/ui_battle_formation.h"
#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "core/looks/prefabs_lib.h"
#include "data/tables/competitions.h"
#include "engine/widgets/grid.h"
#include "player/my_user_data.h"
#include "player/units/user_units.h"
#include "pvp/competition/competition_manager.h"
#include "script/commands/placements.h"
#include "script/event_scenario.h"
#include "ui/construction.h"

COMPONENT(UIBrawlArmyPlace)
COMPONENT(UIBrawlArmyPosition)

using Zorvik::UnitSide;

// Places of the deck: the first ones fight, the last one stands by.
constexpr int fighting = ClientConst::competitionBrawlGoingToWarCnt,
              standingBy = ClientConst::competitionBrawlSupportBFIndex;

static void ShowPicked(const UIBattleFormationTile& tile, int place) {
    tile.SetIndex(place, true);
    const auto srl = TheBattle().GetPickedUnitSrl(place);
    // A place without a pick still shows its number, but with face 0.
    const auto hero = srl ? (*Mine().units)[*srl] : nullptr;
    tile.SetFace(hero ? hero->id : 0, hero ? hero->skinItemId : 0);
}

// The tiles where the map's script places the units that are there from the first.
template <class Command>
static std::vector<IntVector2> PlacesOf(const EventScenes& scenes) {
    // The order of the script is kept, because UIBrawlArmyPlace counts places by their position in
    // this list and not by bfIndex.
    std::vector<IntVector2> places;
    for (const Command* const slot : EventScenario::Find<Command>(scenes))
        if (slot->bfIndex < fighting || slot->bfIndex == standingBy) places.push_back(slot->position);
    return places;
}

void UIBrawlArmyPlace::UpdateUI() const {
    constexpr int width = 8, height = 5;
    const CompetitionMap* const competition = Rows<CompetitionMap>()[Competition().competitionId()];
    auto* const deck = object().GetInParents<BattleDeck>();
    if (!competition || !deck) return;
    // Tiles of an earlier call are used again. A failed copy has to end the update, or the loop
    // would go on without reaching 40.
    while (object().childCount() < width * height)
        if (!Util::InstantiateOn(PrefabsLib::GetPrefab("Prefabs/Battle/BrawlTile"), &object())) return;
    if (auto* const cells = object().Get<engine::Grid>()) cells->Reposition();

    const EventScenes& scenes = deck->ScriptOf(competition->battleMapId);
    const std::vector<IntVector2> own = PlacesOf<OurDeckCmd>(scenes),
                                  opposed = PlacesOf<DefenceDeckCmd>(scenes);
    for (int i = 0; i < width * height; ++i) {
        const auto* const tile = object().Child(i)->Get<UIBattleFormationTile>();
        // Cells run row by row: with axisX 3 and axisY 2, i = 10 is column 2 of row 1, so the map
        // cell (5, 3).
        const IntVector2 at(competition->axisX + i % width, competition->axisY + i / width);
        const auto found = std::ranges::find(own, at);
        const bool isOpposed = std::ranges::count(opposed, at) > 0;
        tile->SetBrawlFight(found != own.end() ? UnitSide::OWN : isOpposed ? UnitSide::ENEMY : UnitSide::NUM);
        // The last own cell of the script stands by. Of six cells, the first five show places 0 to
        // 4 and the sixth shows standingBy, so the script has to name that cell last.
        if (found == own.end())
            tile->SetIndex(-1, true);
        else
            ShowPicked(*tile, found + 1 == own.end() ? standingBy : static_cast<int>(found - own.begin()));
    }
}

void UIBrawlArmyPosition::UpdateUI() const {
    int place = 0;
    for (const UIBattleFormationTile* const tile : object().GetAllInChildren<UIBattleFormationTile>(true))
        ShowPicked(*tile, place++);
}
