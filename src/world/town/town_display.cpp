/*
 * Turns the data of one town into widgets and texts: its map picture, castle size, the effect of a
 * building and the free places in its defence. The functions keep no state of their own and share
 * only the town passed in. They read it at the moment of the call, so a screen has to call again
 * after the town changes.
 */
#include "world/town/town_display.h"

#include "core/looks/sprites_lib.h"
#include "core/scene_util.h"
#include "data/tables/towns.h"
#include "data/town_util.h"
#include "engine/drawing/recolor.h"
#include "engine/widgets/sprite.h"
#include "player/land/user_defense_decks.h"
#include "player/land/user_town.h"
#include "player/my_user_data.h"
#include "script/castle_size.h"
#include "ui/widget_util.h"
#include "world/map/world_map_controller.h"

void TownDisplay::ShowPicture(engine::Object* object, const UserTown& town) {
    auto* const view = Util::GetSpecificComponent<engine::TextureView>(object);
    if (!view) return;
    const auto load = [&](const char* kind) {
        return SpritesLib::GetTexture(
            Format("TextureAtlas/WorldMap/Town/{0}{1}", town.townInfo->prefab, kind));
    };
    auto picture = load("");
    const engine::Rgba color =
        town.IsOwnTerritory() ? WorldMapController::ownTownColor : WorldMapController::npcTownColor;
    // Dyeing needs both textures; without a mask the picture is shown in its own colours.
    if (const auto mask = load("_mask"); picture && mask)
        picture = engine::Textures::Current().recolored().Dyed(picture, mask, color, color, color);
    // The width follows the picture's proportions: a view 90 high with a 200 x 100 picture becomes
    // 180 wide.
    if (picture)
        view->SetWidth(view->size().y * static_cast<float>(picture->width()) /
                       static_cast<float>(picture->height()));
    view->SetTexture(picture);
}

LocalizedText TownDisplay::CastleSize(const UserTown& town) {
    const IntVector2 size = Util::GetCastleSize(town);
    // A size of 0 x 0 means that none is known.
    return size == IntVector2() ? LocalizedText("?") : LocalizedText("{0}x{1}", size.x, size.y);
}

void TownDisplay::ShowBuilding(const UserTown& town, EnumData::TownBuildingType building,
                               engine::Object* caption, engine::Object* value) {
    constexpr engine::Color white, orange{1, 121 / 255.f, 0}, green{25 / 255.f, 1, 24 / 255.f};
    const int bonus = town.GetLeaderEffectBonus(building);
    Util::SetLabelColor(caption, bonus >= 1 ? green : white);
    Util::SetUILabel(value, bonus >= 1 ? green : orange,
                     TownUtil::GetUpgradeEffectString(town.GetFunctionId(building), bonus));
}

int TownDisplay::FreeDefenceSlots(const UserTown& town) {
    const int defenders = Mine().defenseDecks->GetNumUnitsIn(town.id);
    // With 5 places, 2 defenders leave 3, and 6 defenders leave 0 rather than -1.
    return defenders > 0 ? std::max(town.GetDefenceSlotCount() - defenders, 0) : 0;
}
