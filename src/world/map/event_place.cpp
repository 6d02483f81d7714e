/*
 * Dresses a marker with its label and picture and connects its tap to the caller's callback.
 */
#include "world/map/event_place.h"

#include "core/scene_util.h"
#include "core/texts/format.h"
#include "engine/drawing/sprite_renderer.h"
#include "ui/click_handler.h"
#include "world/map/town_widgets.h"

void EventPlace::Show(engine::Object& marker, std::string_view name, std::string_view picture,
                      engine::Callback<void()> onClick) {
    marker.SetLayerInTree("WorldMapObject");
    MapLabel::Show(marker.Find("Name"), name, {1, 0.83f, 0.45f});
    if (auto* const shown = Util::GetSpecificComponent<engine::SpriteRenderer>(&marker, "Img"))
        shown->SetSprite(
            engine::Textures::Current().LoadFrame("", Format("TextureAtlas/WorldMap/Place/{0}", picture)));
    // A ClickHandler that is already there is kept, and the callback joins those it has; nothing
    // here removes earlier ones.
    marker.GetOrAdd<ClickHandler>()->OnClickEvent.Add(std::move(onClick));
}
