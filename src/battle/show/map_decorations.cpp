/*
 * Builds the decorations listed in the map's file and shows or hides those that depend on the
 * weather. The map has to be loaded before OnCreated, which applies the present weather once and
 * leaves later changes to the event.
 */
#include "battle/show/map_decorations.h"

#include "battle/field/battle_weather.h"
#include "battle/field/map_loader.h"
#include "core/battle/running_battle.h"
#include "core/looks/prefabs_lib.h"
#include "engine/drawing/renderer.h"
#include "ui/construction.h"

COMPONENT(MapDecorations)

void MapDecorations::OnCreated() {
    for (const BattleMapFile::Decoration& decoration : MapLoader::instance().file().decorations) {
        if (decoration.id == BattleMapFile::Decoration::sea) continue;
        engine::Object* const made =
            Util::InstantiateOn(PrefabsLib::GetPrefab("Prefabs/Map/Env/" + decoration.id), &object());
        if (!made) continue;
        if (decoration.position) made->SetPosition(*decoration.position);
        made->SetLocalScale({decoration.scale.x, decoration.scale.y});
        if (!decoration.sortingLayer.empty())
            for (engine::Drawable* const part : made->GetAllInChildren<engine::Drawable>(true))
                part->SetSortingLayer(decoration.sortingLayer);
        // Decorations without weathers stay out of the list, so changes of weather leave them as
        // they are.
        if (decoration.weathers) m_byWeather.emplace_back(made, *decoration.weathers);
    }
    BattleWeather::instance().OnWeatherChanged.Add({this, &MapDecorations::FollowWeather});
    FollowWeather();
}

void MapDecorations::FollowWeather() {
    // The weathers are bits: with flags 5, a decoration shows in weathers 1 and 4 and is hidden in
    // 2.
    for (const auto& [decoration, weathers] : m_byWeather)
        if (decoration) decoration->SetActive((weathers & ToInt(runningBattle.weather)) != 0);
}
