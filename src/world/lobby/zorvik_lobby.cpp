/*
 * Runs the hall over the world map: it chooses the heroes to show, draws them, and hands control
 * to the map when the hall closes. The heroes come from the player's representative group or,
 * without one, from a default choice. Controller gives each hero to a Unit, which redraws itself
 * through the hero's callback. UpdateLobby opens the hall; CloseLobby fades it out and then lets
 * the map take its step. Input is blocked during the fade, so each way of ending it has to release
 * the input, guarded by m_isTransiting.
 */
#include "world/lobby/zorvik_lobby.h"

#include "battle/deck/battle_deck.h"
#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "data/tables/units.h"
#include "engine/application.h"
#include "engine/widgets/panel.h"
#include "net/http_request.h"
#include "player/my_user_data.h"
#include "player/units/user_unit.h"
#include "player/units/user_unit_groups.h"
#include "player/units/user_units.h"
#include "ui/input_state.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/profile/popup_user_info.h"
#include "ui/profile/popup_visit.h"
#include "ui/widgets/heroes/hero_figure.h"
#include "world/map/world_map_controller.h"
#include "world/menu/panel_town_list.h"
#include "world/menu/panel_world_map_main.h"

namespace ZorvikLobby {

// Both classes are registered under unique names, since their own are too general for templates.
[[maybe_unused]] static const bool registered =
    engine::RegisterComponent<Controller>("ZorvikLobbyController") &&
    engine::RegisterComponent<Unit>("ZorvikLobbyUnit");

constexpr int places = ClientConst::RepresentUnitCount;

using Heroes = std::vector<std::shared_ptr<UserUnit>>;

// Null means that no group is set, which a RepresentGroup of 0 stands for; the callers check for
// it.
static std::shared_ptr<UserUnitGroup> Representatives() {
    const MyUserData& player = Mine();
    return player.info->RepresentGroup == 0 ? nullptr : (*player.unitGroups)[player.info->RepresentGroup];
}

// The lord comes first, then the strongest heroes.
static Heroes DefaultHeroes() {
    const MyUserData& player = Mine();
    const std::shared_ptr<UserUnit> king = player.kingUnit();
    // The lord is taken out before sorting, or he would appear twice after being put in front.
    // Without a lord the comparison with null removes nobody.
    Heroes heroes = player.units->Where([&](const UserUnit& unit) { return &unit != king.get(); });
    // Level decides first and grade breaks ties, both descending: (30, 4), (28, 6), (30, 5) become
    // (30, 5), (30, 4), (28, 6). Heroes equal in both keep their order.
    std::ranges::stable_sort(heroes, std::greater(), [](const auto& hero) {
        return std::pair(hero->level(), hero->unitInfo()->grade);
    });
    if (king) heroes.insert(heroes.begin(), king);
    // The cut comes after the lord's insertion, so he takes one of the places.
    if (heroes.size() > places) heroes.resize(places);
    return heroes;
}

static Heroes ShownHeroes() {
    const auto group = Representatives();
    if (!group) return DefaultHeroes();
    Heroes heroes;
    // A member whom the player no longer has is skipped and the later ones move up, so an index
    // here can differ from the place in the group.
    for (const auto& entry : group->unitList)
        if (const auto& hero = Mine().units->GetUserUnitFromID(entry->unitId)) heroes.push_back(hero);
    return heroes;
}

// ---- The hall

void Controller::Describe(engine::ComponentClass& type) {
    type.Field("unit7", &Controller::m_unit7);
    type.Field("hero", &Controller::m_hero);
    type.Operation("OnBtnEditUnitList", &Controller::OnBtnEditUnitList);
    type.Operation("OnBtnMyInfo", &Controller::OnBtnMyInfo);
    type.Operation("OnBtnVisit", &Controller::OnBtnVisit);
    type.Operation("OnBtnMap", &Controller::OnBtnMap);
}

void Controller::Await() {
    m_isAwaited = true;
    m_unit7->SetActive(true);
    UpdateLobbyUnits();
}

void Controller::UpdateLobby() {
    m_isAwaited = false;
    bool& isOpenTownList = WorldMapControlFlow::instance().isOpenTownList;
    const bool comesBack = isOpenTownList;
    PanelTownList::Close();
    isOpenTownList = comesBack;  // the list opens again with the map
    PanelWorldMapMain::ToggleAllButton(false);
    // This can cut off a fade before its last lines, so the next steps do their work: input is
    // released if a fade was running, and the alpha, perhaps left at 0.4, returns to 1.
    StopAllRoutines();
    if (std::exchange(m_isTransiting, false)) Util::UseInputOnNotTutorial(true);
    m_unit7->SetActive(true);
    if (auto* const panel = m_unit7->Get<engine::Panel>()) panel->alpha = 1;
    UpdateLobbyUnits();
    forcedLobby = false;
    PanelWorldMapMain::UpdateTitleLabel(true);
    if (WorldMapController* const map = WorldMapController::instance()) map->ToggleAllUI(false);
    // The exchange lets this start once for each Controller. It has to come after StopAllRoutines,
    // which would end it.
    if (!std::exchange(m_hasDefaults, true)) StartRoutine(ChooseDefaults());
    PopupUserInfo::CheckReopen();
}

void Controller::UpdateLobbyUnits() {
    const Heroes heroes = ShownHeroes();
    const auto figures = m_hero->GetAllInChildren<Unit>(true);
    // Heroes fill the figures in child order. With 3 heroes and 5 figures the last two are hidden;
    // heroes beyond the number of figures are not shown.
    for (std::size_t i = 0; i < figures.size(); ++i) {
        figures[i]->object().SetActive(i < heroes.size());
        if (i < heroes.size()) figures[i]->UpdateUI(heroes[i]);
    }
}

// The server needs representatives to show to other players, so the free places are filled with the default
// heroes.
engine::Routine Controller::ChooseDefaults() {
    const auto group = Representatives();
    // This is a copy of the list, so the added entries do not appear in the player's own group.
    // With 7 places and 5 members, the first two default heroes who are not yet members are added.
    UserUnitGroup::UnitList units = group ? group->unitList : UserUnitGroup::UnitList();
    const std::size_t before = units.size();
    for (const auto& hero : DefaultHeroes()) {
        const auto isHero = [&](const auto& entry) { return entry->unitId == hero->id; };
        if (units.size() >= places || std::ranges::any_of(units, isHero)) continue;
        units.push_back(std::make_shared<UserUnitGroup::UnitInfo>());
        units.back()->unitId = hero->id;
    }
    // Nothing was added, because the places are full or no other hero is left, so the server need
    // not be told.
    if (units.size() == before) co_return;
    const Reply reply = co_await HttpRequest::SendAndWait("/user/setRepresentDeck",
                                                          {{"units", Util::SerializeUnitInfos(units)}});
    if (reply.failed()) PanelPopupCenterText::Show("기본 대표 장수 설정이 실패하였습니다.", 2);
}

// ---- Leaving the hall

void Controller::CloseLobby() {
    PanelWorldMapMain::ToggleAllButton(true);
    // A second call during the fade must not start another one, since both would change the alpha
    // and step the map.
    if (!m_isTransiting) StartRoutine(CloseLobbyImpl());
}

engine::Routine Controller::CloseLobbyImpl() {
    constexpr float duration = 0.35f;
    m_isTransiting = true;
    Util::UseInputOnNotTutorial(false);
    auto* const panel = m_unit7->Get<engine::Panel>();
    // The alpha falls in proportion to the frame's time: a frame of 0.035 s takes away 0.1, so the
    // fade lasts about ten such frames. Without a panel the loop is skipped and the hall closes at
    // once.
    for (float shown = 1; panel && shown > 0;
         shown -= engine::Application::instance().time().delta / duration) {
        panel->alpha = shown;
        co_await engine::NextFrame();
    }
    // The hall is hidden and input is free before the map takes its step.
    m_unit7->SetActive(false);
    m_isTransiting = false;
    Util::UseInputOnNotTutorial(true);
    if (WorldMapController* const map = WorldMapController::instance())
        map->SetWorldMapStep(WorldMapController::WorldMapStep::GetWorldMapInfo);
    PanelWorldMapMain::RestoreTownList();
}
// The fading ends with the object's routines, so taps are allowed again here.
void Controller::OnDisabled() {
    // Input is released only if this object's fade had blocked it, so a block set elsewhere stays.
    if (std::exchange(m_isTransiting, false)) Util::UseInputOnNotTutorial(true);
}
// A hero's details can lead from the deck to another scene.
void Controller::OnDestroyed() {
    // forcedLobby is static and outlives this object; left set, it would open the next world map
    // with the hall. It is cleared only if this object set it for the deck.
    if (m_isChoosing) forcedLobby = false;
}

// ---- Buttons

void Controller::OnBtnMyInfo() { PopupUserInfo::Show(Mine().info->uid); }
void Controller::OnBtnVisit() { PopupVisit::Show(); }
void Controller::OnBtnMap() {
    if (WorldMapController* const map = WorldMapController::instance()) map->SwitchMode();
}

void Controller::OnBtnEditUnitList() {
    ComingBattle none{.mode = EnumData::BattleMode::Siege};  // the world map's
    for (int place = 0; place < places; ++place) none.spawnInfos[place].formationIndex = place;
    BattleDeck* const deck = BattleDeck::Begin(std::move(none));
    if (!deck) return;
    SceneDataPipe& picks = TheBattle();
    if (const auto group = Representatives())
        for (int place = 0; place < std::ssize(group->unitList); ++place) {
            const int unitId = group->unitList[static_cast<std::size_t>(place)]->unitId;
            if (const auto& hero = Mine().units->GetUserUnitFromID(unitId))
                picks.PickUnit(hero->srl, hero->id, false, place);
        }
    // Both flags are set before the deck is shown and cleared together when the choice is
    // finished, which also redraws the hall.
    forcedLobby = m_isChoosing = true;
    deck->OnPickUpFinished = {this, [this] {
                                  forcedLobby = m_isChoosing = false;
                                  UpdateLobbyUnits();
                              }};
    deck->ShowRepresentSelect();
}

// ---- A hero in the hall

void Unit::Describe(engine::ComponentClass& type) {
    type.Field("unitName", &Unit::m_unitName);
    type.Field("unitLevel", &Unit::m_unitLevel);
    type.Operation("PlayAnimation", &Unit::PlayAnimation);
}

void Unit::UpdateUI(std::shared_ptr<UserUnit> hero) {
    // The old hero's callback goes first, or his news would still redraw this figure. Showing the
    // same hero again therefore leaves one registration. The new hero must not be null.
    UnregistUnitDeserializeCallback();
    m_userUnit = std::move(hero);
    m_userUnit->deserializeCallback.Add({this, &Unit::Refresh});
    Refresh();
}
void Unit::UnregistUnitDeserializeCallback() {
    if (m_userUnit) m_userUnit->deserializeCallback.Remove({this, &Unit::Refresh});
}

void Unit::Refresh() {
    m_unitName->SetKey(m_userUnit->unitInfo()->name);
    m_unitLevel->SetContext({"LV {0}", m_userUnit->level()});
    // The first call creates the figure and later ones only change its look. If creation gave
    // null, the next refresh tries again.
    if (m_figure)
        m_figure->Show(LookOf(*m_userUnit));
    else
        m_figure = HeroFigure::Create(LookOf(*m_userUnit), object().Find("Figure"), 200);
    if (m_figure) m_figure->SetDepth(4);
}

void Unit::PlayAnimation() {
    if (m_figure) m_figure->Play(m_figure->action() == "Attack" ? "Ready" : "Attack");
}

}  // namespace ZorvikLobby
