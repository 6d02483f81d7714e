/*
 * Draws a town from within and plays the change when one of its buildings is raised. InitTownMap
 * stores the town's row and dresses the land, the ground, the gates and then the buildings; it has
 * to come first, since the size and the climate are read from that row. UpdateBuildingLook turns a
 * level into a look step and that into a clip. UpgradeBuilding starts a timed effect that ends in
 * the same method, and meanwhile tells in a toast what the level brings. The building labels are a
 * separate component that needs only a town id.
 */
#include "world/town/town_map.h"

#include "core/looks/kit2d_sprite_animator.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sprites_lib.h"
#include "core/texts/number_util.h"
#include "data/tables/map_objects.h"
#include "data/tables/towns.h"
#include "data/town_util.h"
#include "engine/objects/tween.h"
#include "player/land/user_towns.h"
#include "player/my_user_data.h"
#include "ui/construction.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/widget_util.h"

using EnumData::TownBuildingType;
using EnumData::TownClimete;
using EnumData::TownGrade;

COMPONENT(TownMap)
COMPONENT(TownBuildings)

void TownMap::Describe(engine::ComponentClass& type) {
    type.Field("castle", &TownMap::m_castle);
    type.Field("foodStorage", &TownMap::m_foodStorage);
    type.Field("safe", &TownMap::m_safe);
    type.Field("silverStorage", &TownMap::m_silverStorage);
    type.Field("foodPlant", &TownMap::m_foodPlant);
    type.Field("silverPlant", &TownMap::m_silverPlant);
    type.Field("gateN", &TownMap::m_gateN);
    type.Field("gateS", &TownMap::m_gateS);
    type.Field("gateE", &TownMap::m_gateE);
    type.Field("gateW", &TownMap::m_gateW);
}

// Requires m_town to be set. Grades beyond 3 share the smallest size, because the names of the
// clips are built from this number.
int TownMap::size() const { return std::clamp(m_town->grade, 1, 3); }

void TownMap::InitTownMap(int townId) {
    m_townId = townId;
    m_town = Rows<Town>()[townId];
    // The row stays null for an unknown id, and UpgradeBuilding then does nothing.
    if (!m_town) return;
    ShowSurroundings();
    ShowInterior();
    ShowGates();
    // Goes through the enum's values up to SAFE; those for which Building() has no object are
    // skipped.
    for (int building = 0; building <= ToInt(TownBuildingType::SAFE); ++building)
        UpdateBuildingLook(TownBuildingType{building});
}

void TownMap::ShowSurroundings() const {
    engine::Object* const land = object().Find("TownBG");
    auto* const picture = land ? land->GetInChildren<engine::SpriteRenderer>(true) : nullptr;
    if (!picture) return;
    picture->SetSprite(SpritesLib::GetSprite(SpritesLib::GetTownBGImagePath(m_townId)));
    // Mirrors the land by turning the sign of its present x scale. A second call on the same
    // object would turn it back, so a map is set up once and replaced for another town, as
    // ShowTown does.
    if (m_town->bgFlip == 1) land->SetLocalScale(land->localScale() * engine::Vec2{-1, 1});
}

void TownMap::ShowInterior() const {
    constexpr struct {
        TownClimete climate;
        const char *child, *picture;
    } interiors[] = {{TownClimete::BASIC, "Basic", "Interior{0:00}"},
                     {TownClimete::SNOW, "Snow", "Interior_B_{0:00}_01"},
                     {TownClimete::DESERT, "Desert", "Interior_C_{0:00}_01"},
                     {TownClimete::SEA, "Sea", "Interior_Sea_{0:00}_01"}};
    // The grounds of the other climates are hidden in the same pass, so one at most remains
    // visible. The number is padded to two digits: size 2 in the snow asks for "Interior_B_02_01".
    for (const auto& [climate, child, picture] : interiors) {
        engine::Object* const ground = object().Find(std::string("Interior/") + child);
        const bool isShown = m_town->envType == ToInt(climate);
        Util::SetObjectVisible(ground, isShown);
        if (!ground || !isShown) continue;
        const engine::Object* const library = SpritesLib::GetTownInterior(Format(picture, size()));
        const auto* const clips = library ? library->Get<kit2dSpriteAnimation>() : nullptr;
        // The ground is a still picture: only the first frame of the first valid clip is used. If
        // the library or the clip is missing, the template's own picture stays.
        const auto clip = clips ? clips->FirstValidClip() : nullptr;
        if (auto* const renderer = ground->Get<engine::SpriteRenderer>(); renderer && clip)
            renderer->SetSprite(clip->GetFrame(0).sprite());
    }
}

// Large and medium towns at the sea have no gates towards it.
void TownMap::ShowGates() const {
    const bool isLargeAtSea =
        m_town->envType == ToInt(TownClimete::SEA) && m_town->grade <= ToInt(TownGrade::MEDIUM);
    // The north gate depends on the medium grade alone, whatever the climate. At the sea a medium
    // town therefore shows its north and west gates, and a large one only the west gate.
    Util::SetObjectVisible(m_gateN, m_town->grade == ToInt(TownGrade::MEDIUM));
    Util::SetObjectVisible(m_gateW, true);
    Util::SetObjectVisible(m_gateS, !isLargeAtSea);
    Util::SetObjectVisible(m_gateE, !isLargeAtSea);
}

void TownMap::ShowClip(engine::Object* building, std::string_view library, std::string_view clip) const {
    auto* const animator = building ? building->Get<kit2dSpriteAnimator>() : nullptr;
    const engine::Object* const clips = SpritesLib::GetTownBuilding(library, size());
    // Without an animator or a library the building keeps its current look.
    if (!animator || !clips) return;
    // The library has to be set before Play, which looks for the clip by name.
    animator->SetLibrary(clips->Get<kit2dSpriteAnimation>());
    animator->Play(clip);
}

// Gates grow with the castle. Those in the north and south have another picture than those in the east and
// west.
void TownMap::ShowGateLooks(int step) const {
    const auto show = [&](engine::Object* gate, int direction) {
        // A north gate of size 2 at step 3 plays "Gate01_A_02_03"; the east gate of the same town
        // plays "Gate02_A_02_03".
        ShowClip(gate, "Gate", Format("Gate0{0}_A_0{1}_0{2}", direction, size(), step));
    };
    show(m_gateN, 1);
    show(m_gateS, 1);
    show(m_gateE, 2);
    show(m_gateW, 2);
}

// A plant has an object for each of its kinds; the town uses only one of them.
engine::Object* TownMap::Building(TownBuildingType buildingType) const {
    switch (buildingType) {
        using enum TownBuildingType;
        case CASTLE:
            return m_castle;
        case SILVER_STORAGE:
            return m_silverStorage;
        case FOOD_STORAGE:
            return m_foodStorage;
        case SAFE:
            return m_safe;
        case SILVER_PLANT:
        case FOOD_PLANT: {
            const engine::Object* const plant = buildingType == FOOD_PLANT ? m_foodPlant : m_silverPlant;
            // The kind's name depends on the town, so the child is searched for at each call
            // instead of being held in a field.
            return plant ? plant->Find(TownUtil::GetBuildingName(m_townId, buildingType)) : nullptr;
        }
        default:
            return nullptr;
    }
}

void TownMap::UpdateBuildingLook(TownBuildingType buildingType) {
    using enum TownBuildingType;
    engine::Object* const building = Building(buildingType);
    if (!building) return;
    // The kinds are siblings under one parent. Only the one this town uses stays active, or
    // several plants would stand in the same place.
    if (buildingType == FOOD_PLANT || buildingType == SILVER_PLANT)
        for (int i = 0; i < building->parent()->childCount(); ++i) {
            engine::Object* const kind = building->parent()->Child(i);
            kind->SetActive(kind == building);
        }
    // The level comes from the player's data, not from the caller, so the data must be up to date
    // before the look is renewed.
    const int level = Mine().towns->GetTownBuildingLevel(m_townId, buildingType);
    // Several levels can share a step, and the picture changes only when the step does.
    const int step = TownUtil::GetBuildingLookStepLevel(level);
    const std::string name = TownUtil::GetClipName(m_townId, buildingType);
    ShowClip(building, name, Format("{0}_A_0{1}_0{2}", name, size(), step));
    // Gates have no building type of their own, so their looks are renewed here and nowhere else.
    if (buildingType == CASTLE) ShowGateLooks(step);
}

// ---- The effect of a raised building

namespace {

// Lays white over the picture and lets its alpha sink from 0.5 to 0 within 2.5 seconds. Inactive
// objects are skipped, such as the gates that ShowGates has hidden.
void Lighten(engine::Object* building) {
    auto* const picture =
        building && building->IsActive() ? building->Get<engine::SpriteRenderer>() : nullptr;
    if (!picture) return;
    engine::Tween::ValueTo(
        *building, 0.5f, 0.0f,
        {.name = building->name(),
         .time = 2.5f,
         .onUpdate = {picture, [picture](float light) {
                          picture->overrides.Set("_StatusColor", engine::Color{1, 1, 1, light});
                      }}});
}

// The figure of a building at a level, found through its function group. A level without a row
// counts as 0, which lets the text for a first level start from 0.
int ValueAt(int townId, TownBuildingType building, int level) {
    const int group = TownUtil::GetFunctionGroupId(townId, building);
    const TownFunction* const function = Rows<TownFunction>()[TownUtil::GetFunctionIdByLevel(group, level)];
    return function ? function->resultValue : 0;
}

// Towers that stand beside the defenders.
std::size_t CountTowers(int townId, int castleLevel) {
    const Town* const town = Rows<Town>()[townId];
    // Rows are matched by castle level and by the town's exact grade, not by the clamped size. An
    // unknown town matches no row and so has 0 towers.
    const Tower* const towers = Rows<Tower>().First([&](const Tower& row) {
        return town && row.castleLv == castleLevel && row.castleGrade == town->grade;
    });
    return towers ? towers->tower.size() : 0;
}

// Builds the two lines of the toast: what has improved, then the figure before and after. The
// level is the one just reached, so the former figure is that of level - 1. A castle going from 12
// to 15 ends in "12% -> 15%".
LocalizedText WhatItBrings(int townId, TownBuildingType building, int level) {
    const int before = ValueAt(townId, building, level - 1), after = ValueAt(townId, building, level);
    const auto twoLines = [&](const LocalizedText& change, std::string_view figure, const std::string& from,
                              const std::string& to) {
        return LocalizedText("{0}\n{1}", change.Build(),
                             LocalizedText("{0}: {1} -> {2}", figure, from, to).Build());
    };
    // The sentence has a gap for the goods, so that silver and food can share it.
    const auto inGoods = [&](std::string_view change, std::string_view goods, std::string_view figure) {
        return twoLines({change, goods}, figure, Util::Commify(before), Util::Commify(after));
    };
    constexpr std::string_view stores = "거점에 저장할 수 있는 {0}의 양이 증가했습니다.",
                               yields = "거점이 생산하는 {0}의 양이 증가했습니다.";
    switch (building) {
        using enum TownBuildingType;
        case CASTLE:
            // Towers are mentioned only when their number grows: from 2 to 3 they are, from 2 to 2
            // they aren't.
            return twoLines(CountTowers(townId, level) > CountTowers(townId, level - 1)
                                ? "방위 시설이 강화되고 망루가 늘었습니다."
                                : "방위 시설이 강화되었습니다.",
                            "성벽 내구", Format("{0}%", before), Format("{0}%", after));
        case SILVER_STORAGE:
            return inGoods(stores, "은전", "보관율");
        case FOOD_STORAGE:
            return inGoods(stores, "군량", "보관율");
        case SILVER_PLANT:
            return inGoods(yields, "은전", "생산량");
        case FOOD_PLANT:
            return inGoods(yields, "군량", "생산량");
        case SAFE:
            return twoLines("적의 침공으로부터 보호되는 자원의 비율이 증가했습니다.", "안전 보관율",
                            std::to_string(before), std::to_string(after));
        default:
            return {};
    }
}

}  // namespace

// Expects the level after the raise. The effect and the toast run side by side, so the text can be
// read before the building changes its look.
void TownMap::UpgradeBuilding(TownBuildingType buildingType, int curLev) {
    if (!m_town || !Building(buildingType)) return;
    // If levels 3 and 4 share a look step, reaching 4 plays the short effect; if 4 begins a new
    // step, the long one.
    const bool looksTheSame =
        TownUtil::GetBuildingLookStepLevel(curLev - 1) == TownUtil::GetBuildingLookStepLevel(curLev);
    StartRoutine(looksTheSame ? ShowUpgradeEffectShort(buildingType) : ShowUpgradeEffect(buildingType));

    auto* const toast = Util::InstantiateOnUIRoot<PanelPopupCenterText>(PrefabsLib::bottomCenterPopup());
    // The effect has been started by now and goes on even when there is no toast.
    if (!toast) return;
    toast->DepthGrade = DepthManager::Grade::Urgent5th;
    const TownFunctionGroup* const group =
        Rows<TownFunctionGroup>()[TownUtil::GetFunctionGroupId(m_townId, buildingType)];
    Util::SetUILabel(
        toast->object().Find("BG/Text1"),
        {"{0}이(가) 강화되었습니다.", group ? std::string_view(group->name) : std::string_view()});
    Util::SetUILabel(toast->object().Find("BG/Text2"), WhatItBrings(m_townId, buildingType, curLev));
    toast->UpdateUI({}, 4);
    toast->ShowNoBgPanel();
}

engine::Routine TownMap::ShowUpgradeEffect(TownBuildingType buildingType) {
    const engine::Ref building = Building(buildingType);
    const engine::Ref effect = Util::InstantiateOn(PrefabsLib::m_townUpgradeEffect(), building);
    // The old look stays for the first 1.7 seconds of the effect, although the player's data
    // already hold the new level.
    co_await engine::Seconds(1.7f);
    UpdateBuildingLook(buildingType);
    Lighten(building);
    // A new castle step changes the gates too, so they light up with it.
    if (buildingType == TownBuildingType::CASTLE)
        for (engine::Object* const gate : {m_gateN.get(), m_gateS.get(), m_gateE.get(), m_gateW.get()})
            Lighten(gate);
    // As long as the fading in Lighten; the effect object goes when the light is gone, 4.2 seconds
    // after the start.
    co_await engine::Seconds(2.5f);
    // The object may have gone during the waits, hence the test.
    if (effect) effect->Destroy();
}

// Used when the picture stays the same, so nothing is lightened and one second is enough.
engine::Routine TownMap::ShowUpgradeEffectShort(TownBuildingType buildingType) {
    const engine::Ref effect =
        Util::InstantiateOn(PrefabsLib::m_townUpgradeShortEffect(), Building(buildingType));
    co_await engine::Seconds(1);
    UpdateBuildingLook(buildingType);
    if (effect) effect->Destroy();
}

// ---- Names of buildings

void TownBuildings::Describe(engine::ComponentClass& type) {
    type.Field("foodStorage", &TownBuildings::m_foodStorageUI);
    type.Field("safe", &TownBuildings::m_safeUI);
    type.Field("silverStorage", &TownBuildings::m_silverStorageUI);
    type.Field("silverPlant", &TownBuildings::m_silverPlantUI);
    type.Field("foodPlant", &TownBuildings::m_foodPlantUI);
}

// The names come from the town's function groups, so a plant is called by the kind this town has.
// The castle gets no label here.
void TownBuildings::UpdateBuildingLabels(int townId) const {
    using enum TownBuildingType;
    for (const auto& [holder, building] :
         {std::pair(m_foodStorageUI.get(), FOOD_STORAGE), std::pair(m_safeUI.get(), SAFE),
          std::pair(m_silverStorageUI.get(), SILVER_STORAGE), std::pair(m_silverPlantUI.get(), SILVER_PLANT),
          std::pair(m_foodPlantUI.get(), FOOD_PLANT)}) {
        const TownFunctionGroup* const group =
            Rows<TownFunctionGroup>()[TownUtil::GetFunctionGroupId(townId, building)];
        // A missing holder or group leaves the template's text.
        if (holder && group) Util::SetUILabel(holder->Find("Label"), group->name);
    }
}
