/*
 * Draws the land in two ways. TacticMapTowns keeps a TacticMapTown for the towns that the player
 * knows, and each spot places and colours itself from the tables and the player's data.
 * WorldTacticMap instead colours the ready-made children of a template and switches between state
 * names and popularity. In both, an object's name is the id that links it to the data, so renaming
 * objects breaks the link. PopupWorldTacticMap puts the second kind into a window that is reused
 * once it exists.
 */
#include "world/map/tactic_map.h"

#include "core/battle/coordinate_system.h"
#include "core/client_const.h"
#include "core/looks/color_util.h"
#include "core/looks/prefabs_lib.h"
#include "core/scene_util.h"
#include "data/tables/towns.h"
#include "data/town_util.h"
#include "engine/drawing/sprite_renderer.h"
#include "engine/drawing/tint.h"
#include "player/land/user_states.h"
#include "player/land/user_towns.h"
#include "player/missions/user_instances.h"
#include "player/my_user_data.h"
#include "ui/construction.h"
#include "ui/ui_components.h"
#include "ui/widget_util.h"
#include "world/map/world_map_controller.h"

// ---- Spots

void TacticMapTown::Describe(engine::ComponentClass& type) {
    type.Operation("OnPointerClick", &TacticMapTown::OnPointerClick);
}
COMPONENT(TacticMapTown)
COMPONENT(TacticMapTowns)

void TacticMapTown::SetTownID(int townID) {
    // The id must be set before the update, which looks up everything by it.
    m_townID = townID;
    UpdateUI();
}

void TacticMapTown::UpdateUI() {
    const Town* const row = Rows<Town>()[m_townID];
    const State* const state = row ? Rows<State>()[row->state] : nullptr;
    // OnEnabled can come here before SetTownID, while the id is still 0. An id without rows for
    // both the town and its state changes nothing.
    if (!state) return;
    // TacticMapTowns::OnEnabled searches for this name to reuse the spot instead of making
    // another.
    object().SetName(std::to_string(m_townID));
    object().SetLayerInTree("WorldMapObject");
    const engine::Vec2 pixel{static_cast<float>(row->position_X), static_cast<float>(row->position_Y)};
    // The table gives just x and y; the spot keeps its own z.
    object().SetPosition(Util::GetScreenPosByPixelPos(pixel, object().position().z));

    const UserTowns& known = *Mine().towns;
    const auto& town = known[m_townID];
    // Name and position need the tables alone. The look below needs the player's view of the town,
    // so it is left as it is for an unknown town.
    if (!town) return;
    Util::SetObjectVisible(object().Find("Capital"), town->isCapital);
    if (auto* const picture = Util::GetSpecificComponent<engine::SpriteRenderer>(&object(), "Img")) {
        picture->SetSprite(
            engine::Textures::Current().LoadFrame("TextureAtlas/WorldMap/Force", row->forcePrefab));
        picture->color = town->IsOwnTerritory() ? ClientConst::OCCUPIED_COLOR_ONTACTICMAP
                                                : ParseUtil::ParseRGBColor(state->forceColor);
    }
    // A mark belongs to a town that isn't the player's own and lies on the border.
    const bool isAttackable = !town->IsOwnTerritory() && known.IsBorder(m_townID);
    engine::Object* const mark = object().Find("FX_PowerTownAttackAvailable");
    // Mark and state are brought into line: a mark that no longer applies goes, a lacking one is
    // made, and one that still applies is left alone, so its effect isn't started anew.
    if (mark && !isAttackable) mark->Destroy();
    if (!mark && isAttackable)
        Util::InstantiateOn(PrefabsLib::tacticTownAttackableEffect(), &object(),
                            {.preserveLocalPosition = true});
}

void TacticMapTown::OnPointerClick(int) {
    if (WorldMapController* const map = WorldMapController::instance()) map->ClickTown(object(), m_townID, 1);
}

void TacticMapTowns::OnEnabled() {
    const MyUserData& player = Mine();
    for (const auto& town : *player.towns) {
        // A town that an instance overrides gets no spot here, and a spot that it already has
        // isn't updated.
        if (player.instances->GetInstanceOverriding(town->id)) continue;
        engine::Object* spot = object().Find(std::to_string(town->id));
        if (!spot) spot = Util::InstantiateOn(PrefabsLib::tacticMapTown(), &object());
        // Reused spots are set again too, so that a change of owner since the last opening shows
        // up.
        if (auto* const shown = spot ? spot->Get<TacticMapTown>() : nullptr) shown->SetTownID(town->id);
    }
}

// ---- The overview of states

bool ReadField(engine::Object& owner, std::string_view text, WorldTacticMap::StateColorInfo& info) {
    // An entry is split at its first equals sign: in "12=..." the 12 is read as the state's id and
    // the rest as its colour. Without the sign, or if either part can't be read, the result is
    // false; the id may have been written by then.
    const std::size_t end = text.find('=');
    return end != text.npos && ReadField(owner, text.substr(0, end), info.stateId) &&
           ReadField(owner, text.substr(end + 1), info.stateColor);
}

void WorldTacticMap::Describe(engine::ComponentClass& type) {
    type.Field("mapParent", &WorldTacticMap::m_mapParent);
    type.Field("stateName", &WorldTacticMap::m_stateName);
    type.Field("checkStateName", &WorldTacticMap::m_checkStateName);
    type.Field("popularity", &WorldTacticMap::m_popularity);
    type.Field("checkPopularity", &WorldTacticMap::m_checkPopularity);
    type.Field("popularityState", &WorldTacticMap::m_popularityState);
    type.Field("occupationRate", &WorldTacticMap::m_occupationRate);
    type.Field("occupationCountLabel", &WorldTacticMap::m_occupationCountLabel);
    type.Field("occupiedStateColorMark", &WorldTacticMap::m_occupiedStateColorMark);
    type.Field("stateColorInfos", &WorldTacticMap::m_stateColorInfos);
    type.Operation("ToggleStateName", &WorldTacticMap::ToggleStateName);
}
COMPONENT(WorldTacticMap)

void WorldTacticMap::ToggleStateName() {
    m_showStateName = !m_showStateName;
    // The parts form two pairs, each a display and its check mark. The two loops get opposite
    // values, so one pair is visible after any toggle.
    for (engine::Object* const part : {m_checkStateName.get(), m_stateName.get()})
        Util::SetObjectVisible(part, m_showStateName);
    for (engine::Object* const part : {m_checkPopularity.get(), m_popularity.get()})
        Util::SetObjectVisible(part, !m_showStateName);
}

void WorldTacticMap::Reset() {
    // The flag starts as false, so the first Reset toggles and thereby sets the visibility of both
    // pairs. If the names are already shown, there is nothing to switch.
    if (!m_showStateName) ToggleStateName();
    const UserTowns& known = *Mine().towns;
    const int mine = known.myTownCount(), all = Rows<Town>().size();
    // Multiplying before dividing keeps the percentage in whole numbers: 7 of 30 towns give 700 /
    // 30 = 23, while 7 / 30 alone would be 0.
    Util::SetUILabel(m_occupationRate, Format("{0}%", all > 0 ? mine * 100 / all : 0));
    Util::SetUILabel(m_occupationCountLabel, {"{0}/{1} 거점", mine, all});
    Util::SetUISpriteColor(m_occupiedStateColorMark, m_occupiedStateColor);
    UpdateStateInfo();
    Util::SetUILabel(m_popularityState, Util::GetPopularityGradeString(known.GetNationPopularityGrade()));
    UpdatePopularity();
}

void WorldTacticMap::UpdateStateInfo() {
    for (int i = 0; m_mapParent && i < m_mapParent->childCount(); ++i) {
        engine::Object* const area = m_mapParent->Child(i);
        const auto townId = text::Parse<int>(area->name());
        // Children without a number as their name stand for no town and keep their colour.
        if (!townId) continue;
        const auto& town = (*Mine().towns)[*townId];
        // The order matters: a town that the player's data lacks has no owner to ask about, so the
        // clouded colour is chosen first. A known town gets the player's colour or that of its
        // state.
        engine::SetColor(*area,
                         !town                    ? m_cloudedStateColor
                         : town->IsOwnTerritory() ? m_occupiedStateColor
                                                  : FindStateColor(town->townInfo->state),
                         false);
    }
}
engine::Color WorldTacticMap::FindStateColor(int stateId) const {
    const auto found = std::ranges::find(m_stateColorInfos, stateId, &StateColorInfo::stateId);
    // A state without an entry in the template is drawn in black.
    return found == m_stateColorInfos.end() ? engine::Color{0, 0, 0} : found->stateColor;
}

void WorldTacticMap::UpdatePopularity() {
    for (int i = 0; m_popularity && i < m_popularity->childCount(); ++i) {
        engine::Object* const label = m_popularity->Child(i);
        // The label's name is read as the state's id, with 0 for a name that isn't a number. A
        // state that the player's data lacks gets the fixed text instead of a popularity.
        const auto& state = (*Mine().states)[text::Parse<int>(label->name()).value_or(0)];
        Util::SetUILabel(label, state ? state->popularityState() : "미점령");
    }
}

COMPONENT(PopupWorldTacticMap)

void PopupWorldTacticMap::Show() {
    UIComponents& screens = UIComponents::instance();
    constexpr const char* name = "WorldTacticMap";
    // A new window is given the same name that is looked up here, so that the next call can find
    // and reuse it.
    engine::Object* const screen =
        screens.IsExist(name)
            ? screens.Item(name)
            : Util::InstantiateOnUIRoot(PrefabsLib::panelWorldTacticMap(), {.targetName = name});
    if (auto* const popup = screen ? screen->Get<PopupWorldTacticMap>() : nullptr) popup->ShowPanel();
}

void PopupWorldTacticMap::Reset() {
    // The map also resets itself in OnStarted, which serves templates outside a window. A reused
    // window needs this call to bring its map up to date.
    if (auto* const map = object().GetInChildren<WorldTacticMap>(true)) map->Reset();
}
