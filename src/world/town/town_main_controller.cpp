/*
 * Builds the view of the acting town and swaps its panels with the battle deck. On start, Init has
 * ShowTown create the map and the building labels, write the title and set the defence button;
 * music and the tutorial check follow. The methods ask for ActingTownId() anew instead of storing
 * it, so after a change of the acting town ShowTown must run before the others match what is on
 * screen.
 */
#include "world/town/town_main_controller.h"

#include "core/client_const.h"
#include "core/looks/bgm_player.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sounds_lib.h"
#include "core/scene_util.h"
#include "core/tutorial_util.h"
#include "data/tables/towns.h"
#include "engine/drawing/camera.h"
#include "player/land/user_defense_decks.h"
#include "player/land/user_towns.h"
#include "player/my_user_data.h"
#include "ui/construction.h"
#include "ui/self_registering.h"
#include "ui/ui_components.h"
#include "ui/widget_util.h"
#include "ui/widgets/goods/top_goods_info.h"
#include "world/map/world_map_control_flow.h"
#include "world/town/popup_town_info_list.h"
#include "world/town/town_display.h"
#include "world/town/town_map.h"

COMPONENT(TownMainController)
COMPONENT(TownCameraController)

void TownMainController::Describe(engine::ComponentClass& type) {
    type.Field("buttons", &TownMainController::m_townButtons);
    type.Field("profile", &TownMainController::m_profile);
    type.Field("townName", &TownMainController::m_townName);
    type.Field("info", &TownMainController::m_info);
}

void TownMainController::Init() {
    ShowTown();
    BGMPlayer::instance().Play(SoundsLib::GetTownBGM(ActingTownId()), true);
    TutorialUtil::RunTutorialCheckingScript(TutorialUtil::TutorialType::Town);
}

void TownMainController::ShowTown() {
    const Town* const town = Rows<Town>()[ActingTownId()];
    // An unknown town leaves the former view in place.
    if (!town) return;
    // The templates exist in sizes 1 to 3, so grade 5 takes "TownSample_03". TownMap::size()
    // clamps in the same way, which keeps the template and the clips in it at one size.
    const std::string size = std::to_string(std::clamp(town->grade, 1, 3));
    // The old map goes at once, so that it doesn't overlap the new one.
    if (m_townMap) m_townMap->object().DestroyNow();
    m_townMap = Util::InstantiateOn<TownMap>(PrefabsLib::GetPrefab("Prefabs/Town/TownSample_0" + size),
                                             nullptr, {.targetName = "TownMap"});
    // The new map has no town until this call, and its other methods depend on it.
    if (m_townMap) m_townMap->InitTownMap(town->id);
    if (m_buildingLabels) m_buildingLabels->DestroyNow();
    m_buildingLabels = Util::InstantiateOnUIRoot(
        PrefabsLib::GetPrefab("Prefabs/Town/BuildingLabels_0" + size), {.targetName = "BuildingLabels"});
    UpdateBuildingLabels();

    const State* const state = Rows<State>()[town->state];
    Util::SetUILabel(
        m_townName ? m_townName->Find("Label") : nullptr,
        {"나라 {0}의 {1}", state ? std::string_view(state->name) : std::string_view(), town->name});
    SetDefenseBtn();
}

void TownMainController::UpdateBuildingLabels() const {
    if (const auto* const labels = m_buildingLabels ? m_buildingLabels->Get<TownBuildings>() : nullptr)
        labels->UpdateBuildingLabels(ActingTownId());
}

void TownMainController::UpgradeBuilding(EnumData::TownBuildingType buildingType) {
    // The level is read from the player's data, which must already hold the raised value: TownMap
    // compares it with the level below.
    const int level = Mine().towns->GetTownBuildingLevel(ActingTownId(), buildingType);
    if (m_townMap) m_townMap->UpgradeBuilding(buildingType, level);
}

void TownMainController::SetDefenseBtn() const {
    const MyUserData& player = Mine();
    const auto& town = (*player.towns)[ActingTownId()];
    const engine::Object* const button = m_townButtons ? m_townButtons->Find("BtnDefense") : nullptr;
    if (!town || !button) return;
    const int free = TownDisplay::FreeDefenceSlots(*town);
    // FreeDefenceSlots gives 0 for a full town and for one without defenders, so the number is
    // hidden in both cases.
    Util::SetObjectVisible(button->Find("NumBg"), free > 0);
    Util::SetUILabel(button->Find("NumBg/Num"), std::to_string(free));
    Util::SetObjectVisible(button->Find("RedEffect"),
                           player.defenseDecks->HasInjuredUnits(*player.units, town->id));
}

void TownMainController::ShowBattleDeckUI(bool turnOn, bool forcing) {
    TopGoodsInfo::Show();
    for (engine::Object* const part :
         {m_townButtons.get(), m_profile.get(), m_townName.get(), m_info.get(), m_buildingLabels.get()})
        Util::SetObjectVisible(part, !turnOn);
    // The defenders may have changed in the deck, so the button is set again once the panels are
    // back.
    if (!turnOn) SetDefenseBtn();
    // A forced switch leaves the depth of the town list as it is.
    if (!forcing) PopupTownInfoList::AdjustPanelDepth(turnOn);
    if (!turnOn) return;
    engine::Object* const deck = UIComponents::instance().Item("Battle_Deck");
    if (auto* const panel = deck ? deck->Get<PanelSelfRegister2UIComponentsBehaviour>() : nullptr)
        panel->ShowPanel();
}

void TownCameraController::OnStarted() {
    constexpr float size = ClientConst::ORTHOGRAPHICSIZE_DEFAULT;
    // A factor above 1 makes the visible area smaller, one below 1 makes it larger.
    if (auto* const camera = object().Get<engine::Camera>()) camera->SetSize(size / Util::GetAspectMagic());
}
