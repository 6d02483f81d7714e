// The towns on the world map, and the clouds over those that the player doesn't know yet.
#include "core/battle/coordinate_system.h"
#include "core/build.h"
#include "core/looks/sounds_lib.h"
#include "core/looks/sprites_lib.h"
#include "core/resource_manager.h"
#include "core/scene_util.h"
#include "core/texts/number_util.h"
#include "data/kinds.h"
#include "data/tables/towns.h"
#include "engine/device/collider.h"
#include "engine/device/sound.h"
#include "engine/drawing/sprite_renderer.h"
#include "engine/objects/tween.h"
#include "net/http_request.h"
#include "net/plugin_manager.h"
#include "player/land/user_towns.h"
#include "player/missions/common_missions_distribution.h"
#include "player/missions/user_common_missions.h"
#include "player/missions/user_save_flags.h"
#include "player/my_user_data.h"
#include "player/user_info.h"
#include "ui/click_handler.h"
#include "ui/construction.h"
#include "ui/navigation/tutorial_ui_controller.h"
#include "ui/popups/consuming_popups.h"
#include "ui/widget_util.h"
#include "world/map/town_widgets.h"
#include "world/map/world_map_control_flow.h"
#include "world/map/world_map_controller.h"
#include "world/map/world_map_instance.h"

using engine::Color;
using engine::Object;
using EnumData::GoodsType;

// ---- Markers

Object* WorldMapController::GetTownObj(int id) const {
    // Serves towns and battle fields alike. The result is null for an id without a marker, so
    // callers must test it.
    const auto found = m_id2TownObj.find(id);
    return found == m_id2TownObj.end() ? nullptr : found->second.get();
}

// Makes a town's marker anew: the old one goes first, then the new one is filled in, made
// clickable and entered under the town's id. RefreshTown and OpenRegion both rely on this to
// replace a marker without leaving two on the map.
void WorldMapController::AllocateTown(int townId) {
    if (Object* const old = GetTownObj(townId)) old->DestroyNow();
    Object* const marker = Util::InstantiateOn(PrefabsLib::m_worldMap_town(), m_Towns);
    if (!marker) return;
    UpdateTownObj(marker, townId);
    // The handler keeps the town's id by value and the marker by a Ref, which it tests before use.
    marker->GetOrAdd<ClickHandler>()->OnClickEvent.Add({this, [this, marker = engine::Ref(marker), townId] {
                                                            if (marker) ClickTown(*marker, townId, 1);
                                                        }});
    m_id2TownObj[townId] = marker;
}

void WorldMapController::RefreshTown() { AllocateTown(ActingTownId()); }

// Own territory is decided first. A town without a record, and a foreign town that is no castle,
// get the same colour as an NPC town.
static Color OwnerColor(const UserTown* town) {
    if (town && town->IsOwnTerritory()) return WorldMapController::ownTownColor;
    const bool isEnemys = town && !town->IsNPCTown() && town->isCastle();
    return isEnemys ? WorldMapController::enemyTownColor : WorldMapController::npcTownColor;
}

// Fills in a marker, new or old, from the table row and the player's record of the town. Without a
// row nothing is done. Without a record the marker still gets its name, place and picture, but the
// capital, level and attack marks are left as they are.
void WorldMapController::UpdateTownObj(Object* townObj, int townId) {
    const Town* const row = Rows<Town>()[townId];
    if (!townObj || !row) return;
    const UserTowns& known = *Mine().towns;
    const auto& town = known[townId];

    // UpdateTaxIcons reads the town's id back from this name, so the name has to be set before the
    // call below and must stay a plain number.
    townObj->SetName(std::to_string(townId));
    townObj->SetLayerInTree("WorldMapObject");
    const engine::Vec2 pixel{static_cast<float>(row->position_X), static_cast<float>(row->position_Y)};
    // Only x and y come from the table; the marker keeps its own depth.
    townObj->SetPosition(Util::GetScreenPosByPixelPos(pixel, townObj->position().z));

    if (town) {
        // An expired match gives the town back to nobody in the local record. This must come
        // before isEnemys is worked out: with the owner at 0 the town no longer counts as an
        // enemy's, so it gets no level.
        if (!town->IsOwnTerritory() && town->owner() != 0 && town->IsMatchingExpired()) {
            town->SetOwner(0);
            RemoveMatchUp(townId);
        }
        const bool isEnemys = !town->IsOwnTerritory() && town->owner() != 0 && town->isCastle();
        Util::SetObjectVisible(townObj->Find("Capital"), town->isCapital);
        Util::SetObjectVisible(townObj->Find("Level"),
                               isEnemys && Util::IsValidCountryCode(EnumData::CountryCode::KOR));
        if (isEnemys) townObj->GetOrAdd<TownData>()->SetTown(*town);
        // Called for own towns too, with false, so that a mark left from the time before the town
        // was won disappears.
        ShowAttackMark(*townObj, !town->IsOwnTerritory() && known.IsBorder(townId));
    }
    MapLabel::Show(townObj->Find("Name"), row->name);

    if (auto* const picture = Util::GetSpecificComponent<engine::SpriteRenderer>(townObj, "Img")) {
        picture->SetSprite(SpritesLib::GetTownImage(townId));
        // The mask that belongs to the town's picture is loaded by the row's prefab name.
        // DyeTownColor then sets the owner's colour on the same renderer.
        picture->overrides.Set("_DyeTex", ResourceManager::instance().LoadResource<engine::Texture>(
                                              Format("TextureAtlas/WorldMap/Town/{0}_mask", row->prefab)));
        picture->flipX = row->isFlip == 1;
        picture->SetOrder(row->position_Y);  // towns further down cover those behind them
        DyeTownColor(*picture, OwnerColor(town.get()));
    }
    UpdateTaxIcons(townObj);
    // the tutorial finds the town by its name, which is set only now
    TutorialUIController::CheckUITutorial(*townObj);
}

// Brings the mark to the wanted state whatever it was before: an existing one isn't doubled, and a
// missing one isn't removed. It can therefore be called at each update.
void WorldMapController::ShowAttackMark(Object& townObj, bool isShown) {
    const Object* const effect = isShown ? PrefabsLib::townAttackableEffect() : nullptr;
    Object* const mark = townObj.Find("Fx_TownAttackAvailable");
    if (mark && !isShown) mark->Destroy();
    if (effect && !mark) Util::InstantiateOn(effect, &townObj, {.preserveLocalPosition = true});
}

void WorldMapController::DyeTownColor(engine::Renderer& renderer, Color color) {
    // The three channels get the same colour, so the dye doesn't differ between them.
    for (const char* const channel : {"_RedColor", "_GreenColor", "_BlueColor"})
        renderer.overrides.Set(channel, color);
}

// Moves the capital's sign without redrawing the towns. From 12 to 30, the sign of 12 is hidden
// and that of 30 is shown. If both ids are equal the sign stays on, and a town without a marker is
// passed over.
void WorldMapController::SetCapitalMarker(int befTownId, int aftTownId) {
    for (const int id : {befTownId, aftTownId})
        if (const Object* const marker = GetTownObj(id))
            Util::SetObjectVisible(marker->Find("Capital"), id == aftTownId);
}

// ---- Taxes that wait

void WorldMapController::UpdateTaxIcons(Object* townObj) {
    Object* const icons = townObj ? townObj->Find("TaxIcons") : nullptr;
    if (!icons) return;
    // The id comes from the marker's name, so that UpdateAllTownTaxIcons can work from the child
    // objects alone. A name that isn't a number gives 0.
    const int townId = text::Parse<int>(townObj->name()).value_or(0);
    const MyUserData& player = Mine();
    const auto& town = (*player.towns)[townId];
    // All stores show until the player has learnt to tax.
    const bool isLearning = player.saveflags->GetSaveFlagValue(Ids::taxTutorial) == 0;
    // Being an own castle isn't enough: the town's uid must also be the player's. After the
    // tutorial more than half of the store must be full, so with room for 1000 a harvest of 501 is
    // due and one of 500 isn't.
    const auto isDue = [&](GoodsType type) {
        return town && town->IsOwnCastle() && town->uid == player.info->uid &&
               (isLearning || town->GetHarvestAmount(type) > town->GetTownStorageMax(type) / 2);
    };
    const bool showFood = isDue(GoodsType::Food), showSilver = isDue(GoodsType::Silver);
    if (!showFood && !showSilver) return icons->SetActive(false);

    // This method runs again at each update of the marker, so the handler is added only once. A
    // second one would harvest twice at a single tap.
    if (!icons->Get<ClickHandler>())
        icons->Add<ClickHandler>()->OnClickEvent.Add({this, [this, townId] { HarvestTownGoods(townId); }});
    const bool areBoth = showFood && showSilver;
    // Two icons stand side by side, at -0.3 and 0.3. A single one moves to the middle at 0, and
    // the plate and the tapping area below shrink to half their width, from 1 to 0.5 and from 1.2
    // to 0.6.
    const auto place = [&](const char* name, bool isShown, float side) {
        Object* const icon = icons->Find(name);
        if (!icon) return;
        icon->SetActive(isShown);
        icon->SetLocalPosition({areBoth ? side : 0, icon->localPosition().y, 0});
    };
    place("Food", showFood, -0.3f);
    place("Silver", showSilver, 0.3f);
    if (Object* const plate = icons->Find("BG"))
        plate->SetLocalScale({areBoth ? 1 : 0.5f, plate->localScale().y});
    if (auto* const box = icons->Get<engine::BoxCollider>())
        box->SetSize({areBoth ? 1.2f : 0.6f, box->size().y});
}

void WorldMapController::UpdateAllTownTaxIcons() {
    for (int i = 0; m_Towns && i < m_Towns->childCount(); ++i) UpdateTaxIcons(m_Towns->Child(i));
}

// ---- Clouds. Cloud objects and the buttons on them are named by the cloud's id, with at least two digits.

static std::string FindCloudObjectName(int cloudId) { return Format("{0:00}", cloudId); }
// The way back from a name to its table row: "07" is read as 7. Callers must be ready for null, as
// a child's name may belong to no row.
static const Cloud* CloudOf(const Object& object) {
    return Rows<Cloud>()[text::Parse<int>(object.name()).value_or(0)];
}

static Color PriceColor(const Cloud& cloud) {
    // Silver that exactly equals the price is enough, so it isn't shown in red.
    return Mine().info->silver() < cloud.needSilver ? Color{1, 0.3f, 0.25f} : Color{};
}

// A region far beyond the player's level has no offer.
static void ShowOffer(Object& button, const Cloud& cloud) {
    constexpr int outOfSight = 100;
    const int level = Mine().info->level();
    // At level 20, a region that needs 121 is hidden, one that needs 120 is locked, and one that
    // needs 20 or less shows its price.
    if (level + outOfSight < cloud.needLordLevel) return button.SetActive(false);
    const bool isLocked = level < cloud.needLordLevel;
    Util::SetObjectVisible(button.Find("Silver"), !isLocked);
    Util::SetObjectVisible(button.Find("Lock"), isLocked);
    // Without its collider a locked button can't be tapped, so no search can be started from it.
    if (auto* const box = button.Get<engine::BoxCollider>()) box->SetEnabled(!isLocked);
    if (isLocked)
        MapLabel::Show(button.Find("text"), {"군주랭크 {0}\n이상 필요", cloud.needLordLevel});
    else
        MapLabel::Show(button.Find("text"), Util::Commify(cloud.needSilver), PriceColor(cloud));
}

// Makes a button for each cloud object that has a table row. The button takes the cloud object's
// name, and this is what lets the other methods find a region and its button by one id, and lets
// CloudOf read the row from either.
void WorldMapController::AllocateOpenRegionBtns() {
    for (int i = 0; m_Clouds && i < m_Clouds->childCount(); ++i) {
        const Object& region = *m_Clouds->Child(i);
        const Cloud* const cloud = CloudOf(region);
        Object* const button = cloud ? Util::InstantiateOn(PrefabsLib::m_worldMap_openRegion1(),
                                                           m_OpenRegionBtns, {.targetName = region.name()})
                                     : nullptr;
        if (!button) continue;
        const engine::Vec2 pixel{static_cast<float>(cloud->posX), static_cast<float>(cloud->posY)};
        // The button's place comes from the table, not from where the cloud object stands.
        button->SetPosition(Util::GetScreenPosByPixelPos(pixel));
        ShowOffer(*button, *cloud);
    }
}

// Goes over the existing buttons again, since the lock depends on the player's level and the
// colour of the price on the silver at hand.
void WorldMapController::UpdateOpenRegionBtn() {
    for (int i = 0; m_OpenRegionBtns && i < m_OpenRegionBtns->childCount(); ++i)
        if (const Cloud* const cloud = CloudOf(*m_OpenRegionBtns->Child(i)))
            ShowOffer(*m_OpenRegionBtns->Child(i), *cloud);
}

// Puts a region and its button away at once, where OpenCloudSmooth does it with sound and
// movement. The objects are only hidden, not destroyed.
void WorldMapController::SetOpenRegionBtn(int cloudId) {
    const std::string name = FindCloudObjectName(cloudId);
    Object* const region = m_Clouds ? m_Clouds->Find(name) : nullptr;
    if (!region) return;
    region->SetActive(false);
    Util::SetObjectVisible(m_OpenRegionBtns ? m_OpenRegionBtns->Find(name) : nullptr, false);
}

void WorldMapController::FocusCloud(int cloudId) {
    m_focusedCloudId = cloudId;
    StartRoutine(OpenRegion(cloudId));
}

// Searches a region: the player agrees to the price, the server opens it, and only then do the
// cloud, towns, instances and missions change. A refusal or a failed request ends the routine with
// the map as it was.
engine::Routine WorldMapController::OpenRegion(int cloudId) {
    const Cloud* const cloud = Rows<Cloud>()[cloudId];
    if (!cloud) co_return;
    if (!co_await ConsumingGoodsPopupController::WaitForPayment(
            {.title = "탐색", .text = "아래 비용을 소모하여 탐색합니다.", .button = "탐색"},
            {{GoodsType::Silver, cloud->needSilver}}))
        co_return;
    const Reply reply = co_await HttpRequest::SendAndWait("/town/openTown", {{"cloudid", cloudId}});
    if (!reply.success()) co_return;

    // The tracked price is the one that the server reports, not the one from the table.
    PluginManager::TrackCommodity(GoodsType::Silver, "구름 탐색", reply.body().Get("cost", 0), true);
    // The server's answer decides which cloud opens; the id that was asked for only stands in when
    // the reply has none.
    const int opened = reply.body().Get("cloudid", cloudId);
    OpenCloudSmooth(opened);
    UnfocusCloud();
    // The reply serves only to tell which towns are to be drawn. AllocateTown takes their owners
    // and state from the player's own records.
    for (const json::value& town : reply.packet().Object("myData").Object("towns").Array("upserted")) {
        const int townId = JsonObject(town).Get("town_id", 0);
        AllocateTown(townId);
        // The marker is looked up again because AllocateTown returns nothing and may have failed
        // to make one.
        if (Object* const marker = GetTownObj(townId)) marker->GetOrAdd<TownAppearEffect>();
    }
    // ShowInstance has to ask the server first. Until its answer is in, this call already hides
    // the towns that may get an instance, so they don't appear and then vanish. UpdateInstances
    // calls CoverTowns again with true.
    WorldMapInstance::CoverTowns(false);
    ShowInstance(false);
    // The search is counted before CheckMissions below looks at the missions.
    Mine().commonMissions->OnUpdateCommonMission(EnumData::CommonMissionCheckType::GET_SEARCH_AREA, opened,
                                                 1);
    CommonMissionsDistribution::CheckMissions();
}

// The cloud grows and fades away.
void WorldMapController::OpenCloudSmooth(int cloudId) {
    engine::SoundManager::PlaySE(SoundsLib::m_audioclip_clear_cloud());
    const std::string name = FindCloudObjectName(cloudId);
    Util::SetObjectVisible(m_OpenRegionBtns ? m_OpenRegionBtns->Find(name) : nullptr, false);
    // The region and its picture are held by Refs because the tween runs for a second and they may
    // be destroyed meanwhile.
    const engine::Ref region = m_Clouds ? m_Clouds->Find(name) : nullptr;
    const engine::Ref picture = region ? region->Find("Cloud") : nullptr;
    if (!picture) return;
    // The value runs from 1 to 0 and drives both changes: at 1 the cloud is opaque and of size 1,
    // at 0.5 it is half clear and of size 1.5, at 0 it is gone at size 2.
    const auto fade = [picture](float left) {
        if (!picture) return;
        if (auto* const sprite = picture->Get<engine::SpriteRenderer>()) sprite->color = {1, 1, 1, left};
        picture->SetLocalScale({2 - left, 2 - left});
    };
    // The region is hidden only when the tween is complete, as hiding it earlier would hide the
    // fading picture inside it.
    const auto finish = [region] { Util::SetObjectVisible(region, false); };
    // The cloud's id in the name keeps the tweens of different clouds apart when they run
    // together.
    engine::Tween::ValueTo(object(), 1.0f, 0.0f,
                           {.name = "OpenCloud" + std::to_string(cloudId),
                            .time = 1,
                            .easeType = engine::EaseType::easeOutQuad,
                            .onUpdate = {this, fade},
                            .onComplete = {this, finish}});
}
