/*
 * Fills a card with one town's name, ground types, picture and map, starting from the town's row
 * in the data tables. Show does the work in one pass: it looks up the row, creates the card only
 * if the row exists, sets the widgets, and opens the panel last, when everything is in place.
 */
#include "guildwar/lobby/popup_guild_war_map_preview.h"

#include "core/looks/prefabs_lib.h"
#include "core/looks/sprites_lib.h"
#include "core/scene_util.h"
#include "data/tables/guild_war.h"
#include "engine/widgets/sprite.h"
#include "guildwar/entities/names.h"
#include "ui/construction.h"
#include "ui/widget_util.h"

COMPONENT(PopupGuildWarMapPreview)

void PopupGuildWarMapPreview::Show(int townId) {
    const GuildWarTown* const town = Rows<GuildWarTown>()[townId];
    auto* const card =
        town ? Util::InstantiateOnUIRoot<PopupGuildWarMapPreview>(PrefabsLib::GuildWarPopupMapPreview())
             : nullptr;
    if (!card) return;
    std::string ground;
    // Ids of 0 and ids without a row add nothing. Two types named Plain and Forest give "Plain
    // Forest", with no space at either end.
    for (const int id : town->mainTileType)
        if (const GuildWarTileType* const type = id != 0 ? Rows<GuildWarTileType>()[id] : nullptr)
            ground += (ground.empty() ? "" : " ") + LocalizedText(type->name).Build();
    Util::SetUILabel(card->object().Find("Infomation/Name"), town->name);
    Util::SetUILabel(card->object().Find("Infomation/Tile"), {"{0}", ground});
    Util::SetUISprite(card->object().Find("Infomation/TownImage"), GuildWar::GetTownSpriteName(town->grade));
    Util::SetUITexture(card->object().Find("MapImage"),
                       SpritesLib::GetTexture("TextureAtlas/UI/GuildWar/GuildWarMiniMap/" +
                                              std::string(town->mapScript) + "_Preview"));
    // The map is as wide as the card, whatever the land's shape.
    if (auto* const map = Util::GetSpecificComponent<engine::TextureView>(&card->object(), "MapImage"))
        if (const auto& picture = map->texture())
            map->SetSize({map->size().x, map->size().x * picture->size().y / picture->size().x});
    card->ShowPanel();
}
