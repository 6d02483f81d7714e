/*
 * Shows a battle map before the fight, seen by the attacker or by the player arranging a defence.
 * Load chooses the map, reads its event script into m_scenes and settles state and tactic type;
 * units, panels and countdown are drawn after that because they read those choices.
 * UpdateAndDrawUnitSlots takes back what it placed before and applies the script anew, so it can
 * be repeated after a change of heroes or route. Changing the route, the opponent or the field's
 * deck goes through m_request, which keeps those routines from overlapping.
 */
#include "world/recon/recon_controller.h"

#include "battle/deck/battle_deck.h"
#include "battle/field/map_loader.h"
#include "battle/flow/control_flow.h"
#include "battle/rules/units_on_grid.h"
#include "battle/show/battle_camera_controller.h"
#include "battle/show/battle_input.h"
#include "battle/show/battle_map_controller.h"
#include "battle/units/troop_man.h"
#include "core/back_button.h"
#include "core/battle/coordinate_system.h"
#include "core/battle/scene_data_pipe.h"
#include "core/central_timer.h"
#include "core/guarded.h"
#include "core/looks/sounds_lib.h"
#include "core/scene_util.h"
#include "core/texts/format.h"
#include "core/texts/number_util.h"
#include "core/tutorial_util.h"
#include "core/zorvik_load_indicator.h"
#include "data/tables/battle_fields.h"
#include "data/tables/battle_maps.h"
#include "data/tables/items.h"
#include "data/tables/towns.h"
#include "engine/device/sound.h"
#include "net/http_request.h"
#include "net/plugin_manager.h"
#include "player/contests/opponent_user_data.h"
#include "player/land/user_defense_decks.h"
#include "player/land/user_towns.h"
#include "player/my_user_data.h"
#include "player/units/user_soldiers.h"
#include "player/units/user_units.h"
#include "pvp/battlefield/battle_field_controller.h"
#include "pvp/battlefield/defence_markers.h"
#include "script/commands/placements.h"
#include "script/commands/play_music.h"
#include "script/event_scenario.h"
#include "script/xml_importer.h"
#include "ui/application_popups.h"
#include "ui/popups/consuming_popups.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/popups/stock_messages.h"
#include "ui/price.h"
#include "ui/ui_components.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/zorvik_button.h"
#include "ui/widgets/goods/top_goods_info.h"
#include "ui/widgets/remain_timer_effect.h"
#include "ui/zorvik_ui_panel.h"
#include "world/map/map_widgets.h"
#include "world/map/world_map_control_flow.h"
#include "world/menu/panel_user_info.h"
#include "world/recon/recon_slot.h"
#include "world/soldiers/panel_soldier_training.h"

COMPONENT(ReconController)
COMPONENT(ReconTime)

using EnumData::BattleMode;
using EnumData::GoodsType;
using EnumData::TacticsType;
using Zorvik::TroopsGrade;
using Zorvik::UnitSide;

// The battle field that the player is about to attack; null when the scene is about a town.
static const BattleField* ActingField() {
    // The id counts only in battle field mode; in other modes the result is null whatever the id
    // is.
    const int id = ActingFieldId();
    return TheBattle().isBattleFieldMode() ? Rows<BattleField>()[id] : nullptr;
}
// Town id 0 stands for a scene about a battle field, attacked or defended. Code that looks up the
// town tests the result for null.
static int ShownTownId() { return ActingField() || FieldDefence() ? 0 : ActingTownId(); }
static std::shared_ptr<UserTown> ShownTown() { return (*Mine().towns)[ShownTownId()]; }

// Ids of commands in event scripts.
static constexpr int ourDeck = 602, ally = 608, enemy = 609, enemyItem = 610, defenceDeck = 620, tower = 623,
                     fieldDefence = 631, objectCreate = 505, levelObject = 520, unitPassive = 526,
                     rootCondition = 213;

void ReconController::Describe(engine::ComponentClass& type) {
    type.Field("attack", &ReconController::m_attack);
    type.Field("defence", &ReconController::m_defence);
    type.Field("slots", &ReconController::m_slots);
    type.Field("unitInfo", &ReconController::m_unitInfo);
    type.Operation("OpenBattleDeck", &ReconController::OpenBattleDeck);
    type.Operation("ShowSoldierDeck", &ReconController::ShowSoldierDeck);
    type.Operation("RematchingEnemy", &ReconController::RematchingEnemy);
    type.Operation("OnClickTypeA", &ReconController::OnClickTypeA);
    type.Operation("OnClickTypeB", &ReconController::OnClickTypeB);
    type.Operation("GoWorldmap", &ReconController::GoWorldmap);
    type.Operation("GoTown", &ReconController::GoTown);
}

// ---- Loading the scene

void ReconController::OnStarted() {
    ms_instance = this;
    TopGoodsInfo::Hide();
    StartRoutine(PrepareScene(Load()));
}

// The order of steps matters. The state and the tactic type come first, since the spawn extraction
// takes the route from them, and the units are drawn before FocusLeaderUnit searches for a leader
// and for slots.
engine::Routine ReconController::Load() {
    co_await engine::EndOfFrame();
    SceneDataPipe& battle = TheBattle();
    const Town* const place = Rows<Town>()[ShownTownId()];
    const BattleField* const ground = ActingField();
    // A defended battle field takes precedence over an attacked one, and that over a town. With
    // none of them the lookup uses id 0.
    const BattleMap* const map = Rows<BattleMap>()[FieldDefence() ? FieldDefence()->battleMap()
                                                   : ground       ? ground->battleMap
                                                   : place        ? place->battleMap
                                                                  : 0];
    BattleMapController* const field = BattleMapController::instance();
    // The exception is raised both for a map that isn't found and for a scene without a map
    // controller.
    if (!map || !field) throw std::invalid_argument("Does not set current battlemapID.");
    battle.battlemapID = map->id;
    m_script = map->eventScript;
    XmlImporter::Import(m_script, m_scenes);

    const auto town = ShownTown();
    // A battle field defence counts as own at once. A town does so only in the player's territory
    // and outside sham mode, so a sham battle on one's own town is seen from the attacker's side.
    const bool isOwn = FieldDefence() || (!battle.isShamMode() && town && town->IsOwnTerritory());
    m_curReconState = isOwn ? ReconState::Def : ReconState::Atk;
    // In defence the tactic type comes from the player's town, otherwise from the opponent's;
    // without a town, or when a field is attacked, it is A. The call has to follow the assignment
    // of m_curReconState, because it finds the route tabs through Part, which picks the panel by
    // that state.
    const auto& defended = isOwn ? town : battle.opponentTown;
    SetCurDefenceTacticsType(defended && !ground ? defended->tacticType : TacticsType::A);

    EventScenario::ExtractForcedAndBannedUnit(m_scenes);
    const int route = ToInt(m_curDefenceTacticsType);
    if (battle.isDefenseDeckMode())
        EventScenario::ExtractDefenceSpawInfo(m_scenes, route);
    else
        EventScenario::ExtractSpawInfo(m_scenes, route);
    battle.PickInitialUnits(true, false);
    field->ShowMap(map->id);
    UpdateAndDrawUnitSlots();
    UpdateUI();
    // Only a real attack has a time limit: neither a defence nor a sham battle starts the
    // countdown.
    if (!isOwn && !battle.isShamMode()) SetTimer();
    PlayBGM(true);

    co_await engine::NextFrame();
    // The camera is placed before the loading cover is removed, and the tutorial script starts
    // from the callback of that removal.
    FocusLeaderUnit();
    ZorvikLoadIndicator::instance().DestroyLoadingUI(
        [] { TutorialUtil::RunTutorialCheckingScript(TutorialUtil::TutorialType::Recon); });
}

// The place nearest to `center` from which the camera sees all places of the player's heroes between the
// buttons.
engine::Vec2 ReconController::KeepPlacesInView(engine::Vec2 center) const {
    // The rim is taken off half the view's height and width, so that the slots stay at least 1.9
    // world units inside the edge of the screen whenever they fit.
    constexpr float rim = 1.9f;
    const engine::Camera* const camera = engine::Camera::Main();
    std::optional<engine::Vec2> low, high;
    for (int i = 0; m_slots && i < m_slots->childCount(); ++i) {
        const engine::Object& slot = *m_slots->Child(i);
        // CreateSlots gives this prefix to the player's places in an attack only. In defence they
        // are called "DefenderOwnSlot_", so the box stays empty and the centre is returned
        // unchanged.
        if (!slot.name().starts_with("OwnSlot_")) continue;
        const engine::Vec2 place = slot.position().xy();
        low = low ? engine::Vec2{std::min(low->x, place.x), std::min(low->y, place.y)} : place;
        high = high ? engine::Vec2{std::max(high->x, place.x), std::max(high->y, place.y)} : place;
    }
    if (!camera || !low) return center;
    // With first = 0, last = 6 and half = 5 the centre may lie from 1 to 5: 3 stays and 8 becomes
    // 5. With last = 12 the places can't all fit, and the middle, 6, is taken. This test also
    // keeps the lower bound given to std::clamp from exceeding the upper one, which the function
    // requires.
    const auto keep = [](float at, float first, float last, float half) {
        return last - first > 2 * half ? (first + last) / 2 : std::clamp(at, last - half, first + half);
    };
    // The camera's size is half the visible height, and the aspect turns it into half the width. A
    // size of 5 and an aspect of 1.5 leave 3.1 and 5.6 after the rim.
    const float height = camera->size() - rim, width = camera->size() * camera->aspect() - rim;
    return {keep(center.x, low->x, high->x, width), keep(center.y, low->y, high->y, height)};
}

void ReconController::FocusLeaderUnit() const {
    auto* const camera = BattleCameraController::Main();
    if (!camera) return;
    camera->SetZoomStep(BattleCameraController::ZOOM_MAX_STEP);
    // A battle field defence is viewed from halfway between its first and last place, without
    // regard to a leader. The test for an empty list has to come before front() and back().
    if (const auto* const defence = FieldDefence(); defence && !defence->places().empty()) {
        const IntVector2 first = defence->places().front().gridPos, last = defence->places().back().gridPos;
        return camera->MoveCamera((CoordinateSystem::convertGridPosToWorldPos(first) +
                                   CoordinateSystem::convertGridPosToWorldPos(last)) *
                                  0.5f);
    }
    // An attacker looks at the enemy's leader, a defender at their own. Without a leader the
    // camera's present position is the starting point, and KeepPlacesInView then shifts either one
    // just enough to show the player's slots.
    const UnitData* const leader = TroopMan::instance().GetLeaderUnit(
        m_curReconState == ReconState::Def ? UnitSide::OWN : UnitSide::ENEMY);
    camera->MoveCamera(KeepPlacesInView(leader ? CoordinateSystem::convertGridPosToWorldPos(leader->gridPos())
                                               : camera->object().localPosition().xy()));
}

// Turning the music off applies the script's music command without a file, which brings silence.
void ReconController::PlayBGM(bool isOn) {
    // For true the comparison selects commands with a file name, for false those without one. If
    // the script has no command of the wanted kind, the call changes nothing.
    for (MusicCmd* const music : EventScenario::Find<MusicCmd>(m_scenes))
        if (music->musicFileName.empty() != isOn) music->_Apply();
}

// ---- Units on the map

// Scripts without separate routes have all commands on the first.
static int RouteIn(const EventScenes& scenes, TacticsType type) {
    // A root condition among the commands found for this type is the sign of separate routes.
    // Without one the result is 0 for B as well as for A, so both types read the same commands.
    const auto commands = EventScenario::Find<EventCmdBase>(scenes, ToInt(type));
    return std::ranges::any_of(commands, [](const auto* each) { return each->id() == rootCondition; })
               ? ToInt(type)
               : 0;
}

// Takes down everything from the previous drawing before placing anything new; the two lists
// m_applied and m_defenders are the record of what has to go. The selection is cleared first,
// since the selected unit may be among those removed.
void ReconController::UpdateAndDrawUnitSlots() {
    Look(nullptr);
    // Commands are undone in the opposite order of their application, so that a later one is gone
    // before an earlier one it may build on. This has to happen before the import below, while the
    // pointers still belong to the commands that were applied.
    for (EventCmdBase* const command : m_applied | std::views::reverse) command->_Revert();
    m_applied.clear();
    // These units came from no command in m_applied, so no _Revert removes them and they have to
    // be unregistered one by one.
    for (UnitData* const unit : m_defenders) TroopMan::instance().UnregisterUnit(*unit);
    m_defenders.clear();
    // Without this, every redraw would lay a second set of slots with the same names over the
    // first, and KeepPlacesInView would count the old ones too.
    if (m_slots) Extensions::DeleteChild(*m_slots);

    XmlImporter::Import(m_script,
                        // the script is read anew, as reverted commands would bring the same units again
                        m_scenes);
    EventScenario::instance().ExtractBattleInfo(m_scenes);
    const bool isDefence = m_curReconState == ReconState::Def;
    // The script is written from the attacker's point of view. In an attack its deck places are
    // the player's and the defence places the opponent's; in defence the two change sides.
    CreateSlots(ourDeck, !isDefence);
    CreateSlots(defenceDeck, isDefence);
    // A defender's heroes come from the saved defence decks, and CreateDefenderAllyUnits puts the
    // units of the enemy commands on the player's side. The enemy commands themselves are
    // therefore not run here, or the garrison would stand on the map twice.
    if (isDefence) {
        CreateDefenderOwnUnits();
        CreateDefenderAllyUnits();
        if (FieldDefence()) ArrangeDefence(*FieldDefence());
        Run({enemyItem});
    } else {
        Run({ourDeck, ally, defenceDeck, enemy, enemyItem, fieldDefence});
    }
    Run({tower});
    Run({objectCreate, levelObject}, true);  // later scenes aren't part of the first view
    Run({unitPassive});
}

// Applies the commands of the given kinds and notes them in m_applied for the next revert. Kinds
// are handled in the order of the list, not of the script: with {ourDeck, ally} all deck commands
// are applied before the first ally, even if the script names the ally earlier.
void ReconController::Run(std::initializer_list<int> commandIds, bool isOnlyFirstScene) {
    // The scenes are cut down in a copy, so m_scenes keeps them all for later calls.
    EventScenes scenes = m_scenes;
    if (isOnlyFirstScene && scenes.size() > 1) scenes.resize(1);
    // The route is determined from all scenes even when only the first is run, so a root condition
    // in a later scene still counts.
    const auto commands =
        EventScenario::Find<EventCmdBase>(scenes, RouteIn(m_scenes, m_curDefenceTacticsType));
    for (const int id : commandIds)
        for (EventCmdBase* const command : commands) {
            if (command->id() != id) continue;
            command->_Apply();
            m_applied.push_back(command);
        }
}

// Lays out one side's tiles for the current route. The command id decides where the places come
// from, and isOwn decides the look and the name.
void ReconController::CreateSlots(int commandId, bool isOwn) {
    if (!m_slots) return;
    const int route = RouteIn(m_scenes, m_curDefenceTacticsType);
    const bool isDefence = m_curReconState == ReconState::Def;
    // Names use numbers from 1, so the player's place with bfIndex 0 becomes "OwnSlot_1" in an
    // attack. KeepPlacesInView depends on that prefix.
    const char* const format = isDefence ? isOwn ? "DefenderOwnSlot_{0}" : "DefenderEnemySlot_{0}"
                               : isOwn   ? "OwnSlot_{0}"
                                         : "EnemySlot_{0}";
    const auto create = [&](const auto& slots) {
        // Several commands may share a bfIndex, and the first enabled one gets the tile. A
        // disabled command is passed over before its index is noted, so it doesn't block an
        // enabled one that follows.
        std::set<int> known;
        for (const auto* const slot : slots)
            if (slot->enable && known.insert(slot->bfIndex).second)
                if (ReconSlot* const made = ReconSlot::Create(
                        *m_slots, isOwn ? UnitSide::OWN : UnitSide::ENEMY, slot->bfIndex + 1, slot->position))
                    made->object().SetName(Format(format, slot->bfIndex + 1));
    };
    // The two commands are different types, so the generic lambda is compiled once for each; both
    // need enable, bfIndex and position.
    if (commandId == ourDeck)
        create(EventScenario::Find<OurDeckCmd>(m_scenes, route));
    else
        create(EventScenario::Find<DefenceDeckCmd>(m_scenes, route));
}

static TroopsGrade GradeOf(int unitId, int leaderId) {
    return unitId == leaderId ? TroopsGrade::Leader : TroopsGrade::Common;
}

void ReconController::CreateDefenderOwnUnits() {
    const MyUserData& mine = Mine();
    const auto slots =
        EventScenario::Find<DefenceDeckCmd>(m_scenes, RouteIn(m_scenes, m_curDefenceTacticsType));
    for (const auto& defender : mine.defenseDecks->GetUnitsIn(ShownTownId())) {
        // A saved defender stands where the script has a place with the same index on this route.
        // If there is no such place, or the hero isn't among the player's units, the defender is
        // left out.
        const auto slot = std::ranges::find(slots, defender->BFIndex, &DefenceDeckCmd::bfIndex);
        const auto& hero = (*mine.units)[defender->unitSrl()];
        if (slot == slots.end() || !hero) continue;
        // The hero supplies the unit's own data, and the script's place adds position, direction,
        // visibility and group. The leader's grade goes to the hero whose id equals the map's own
        // leader id.
        NewUnit unit = NewUnit::Of(*hero);
        unit.unitSide = UnitSide::OWN;
        unit.deployPos = (*slot)->position;
        unit.direction = (*slot)->direction;
        unit.hiddenByEvent = (*slot)->hide;
        unit.troopsGrade = GradeOf(hero->id, EventScenario::instance().mapVariable.nOwnLeaderID);
        unit.bfIndex = (*slot)->bfIndex;
        unit.group = (*slot)->groupNo;
        m_defenders.push_back(&MapLoader::instance().InstantiateNewUnit(unit));
    }
}

// The soldiers join m_defenders, so the next redraw unregisters them like a town's defenders. The
// markers are a single component on m_slots that is reused when the defence is arranged again.
void ReconController::ArrangeDefence(BattleFieldDefenceController& defence) {
    const auto& soldiers = defence.Arrange(m_scenes);
    m_defenders.insert(m_defenders.end(), soldiers.begin(), soldiers.end());
    if (m_slots) m_slots->GetOrAdd<DefenceMarkers>()->Show();
}

// The town's garrison stands on the player's side here; attackers meet it as enemies.
void ReconController::CreateDefenderAllyUnits() {
    for (const EnemyCmd* const guard :
         EventScenario::Find<EnemyCmd>(m_scenes, RouteIn(m_scenes, m_curDefenceTacticsType))) {
        UnitInfo info = guard->unitInfo;
        // An id of -1 means that the command names no unit, so it is skipped before the soldier
        // lookup.
        if (info.unitID == -1) continue;
        const auto soldier = Util::GetSoldierInfo(info.unitID, info.nickName, guard->deckID);
        // A soldier found for this unit, nickname and deck determines the level; otherwise the
        // script's levelPlus is used. The leader is recognised by the script's enemy leader id,
        // although the unit is placed as an ally.
        UnitData& unit = MapLoader::instance().UnitSpawn(
            {.unitId = info.unitID,
             .nick = info.nickName,
             .unitSide = UnitSide::ALLY,
             .deployPos = guard->position,
             .direction = guard->direction,
             .hiddenByEvent = guard->hide,
             .troopsGrade = GradeOf(info.unitID, EventScenario::instance().mapVariable.nEnemyLeaderID),
             .aiType = guard->aiType},
            {.level = soldier ? soldier->soldierLevel : guard->levelPlus, .isSoldier = soldier != nullptr});
        m_defenders.push_back(&unit);
    }
}

// Null clears the selection: the unit info is hidden, and neither the sound nor the camera
// movement follows. UpdateAndDrawUnitSlots and ShowBattleDeck use it that way.
void ReconController::Look(UnitData* unit) {
    Turns().SetControllingUnit(unit);
    Util::SetObjectVisible(m_unitInfo, unit);
    if (!unit) return;
    engine::SoundManager::PlaySE(SoundsLib::m_audioclip_confirm());
    if (auto* const camera = BattleCameraController::Main())
        camera->FollowMove(CoordinateSystem::convertGridPosToWorldPos(unit->gridPos()), 0.2f);
}

// ---- Panels beside the map

engine::Object* ReconController::Part(std::string_view path) const {
    // A path is resolved in the panel of the current state, so the same path means different
    // objects in attack and defence. The result can be null, and m_curReconState has to be settled
    // before the call.
    const auto& panel = m_curReconState == ReconState::Def ? m_defence : m_attack;
    return panel ? panel->Find(path) : nullptr;
}

// A battle field defence is in state Def, which hides the attack panel; the extra conditions hide
// the defence panel and the user info too, leaving room for the settings panel opened by UpdateUI.
void ReconController::ShowPanels(bool isShown) {
    const bool isDefence = m_curReconState == ReconState::Def;
    Util::SetObjectVisible(m_attack, isShown && !isDefence);
    Util::SetObjectVisible(m_defence, isShown && isDefence && !FieldDefence());
    PanelUserInfo::Toggle(isShown && !FieldDefence());
}

void ReconController::UpdateUI() {
    ShowPanels(true);
    // A battle field defence has its own settings panel. The return also means that no handler for
    // taps on units is installed here.
    if (FieldDefence()) {
        engine::Object* const setting = UIComponents::instance().Item("Battlefield_DefenseSetting");
        if (auto* const panel = setting ? setting->Get<ZorvikUIPanel>() : nullptr) panel->ShowPanel();
        return;
    }
    BattleInput::instance().onArranging = {
        this, [this](IntVector2 gridPos) { Look(UnitCommonFunc::GetUnitDataByGridPos(gridPos, true)); }};
    if (const Town* const place = Rows<Town>()[ShownTownId()])
        Util::SetUILabel(Part("TownName/Label"), place->name);
    // Town and field share one label. They don't compete for it, because ShownTownId gives 0 as
    // soon as a field is being attacked, and the field's name is that of its battle map.
    const BattleField* const field = ActingField();
    if (const BattleMap* const ground = field ? Rows<BattleMap>()[field->battleMap] : nullptr)
        Util::SetUILabel(Part("TownName/Label"), ground->name);
    Util::SetObjectVisible(Part("Routes"), GetTacticCounts() > 1);
    // What follows belongs to the attack panel: time left, price of another opponent and loot.
    if (m_curReconState == ReconState::Def) return;
    Util::SetObjectVisible(Part("RemainTime"), ActingField() || TheBattle().isSiegeMode());
    UpdateMatchingMoneyUI();
    UpdateLootUI();
}

// A battle field reckons its loot in its own way. For a town the block appears only if it is a
// castle in siege mode; otherwise it is hidden and the rows are left as they are.
void ReconController::UpdateLootUI() {
    if (const BattleField* const field = ActingField()) return UpdateBattleFieldLootUI(*field);
    const auto town = ShownTown();
    const bool isShown = town && town->isCastle() && TheBattle().isSiegeMode();
    Util::SetObjectVisible(Part("Loot"), isShown);
    if (!isShown) return;
    const MyUserData& mine = Mine();
    for (const auto& [path, type, bonus] :
         {std::tuple("Loot/Food", GoodsType::Food, mine.GetFoodPlunderBonus(town->id)),
          {"Loot/Silver", GoodsType::Silver, mine.GetSilverPlunderBonus(town->id)}})
        if (engine::Object* const row = Part(path))
            if (auto* const loot = row->Get<ReconLootInfoUI>())
                loot->Init(true, ToInt(type), town->GetPlunderableAmount(type), bonus);
}

// The loot is a part of what the field has yielded to its holder.
void ReconController::UpdateBattleFieldLootUI(const BattleField& field) {
    const OpponentUserData& defender = OpponentUserData::instance();
    Util::SetObjectVisible(Part("FieldDefence"), true);
    Util::SetUILabel(
        Part("FieldDefence/Power"),
        Util::Commify(defender.battleFieldDefenseGroups->GetDefenseGroupPower(defender, field.id)));
    const UserBattleField& held = BattleFieldController::instance().attackFieldData;
    Util::SetUILabel(Part("FieldDefence/Score"), {"{0}회 방어", held.BattleCount});
    // An owner id of 0 means that nobody holds the field, so no loot is offered.
    Util::SetObjectVisible(Part("Loot"), held.OwnerId != 0);
    Util::SetUILabel(Part("Loot/Title"), "예상 약탈 가능 자원");
    for (const auto& [path, kind, perHour] :
         {std::tuple("Loot/Food", field.productionType0, field.productionValue0),
          {"Loot/Silver", field.productionType1, field.productionValue1}}) {
        const EnumData::BattleFieldRewardType type{kind};
        // A reward is either a kind of goods or an item. Init is told which by its first argument,
        // and its second is the item's type if an item was found and the goods number otherwise.
        const GoodsType goods = Util::GetBattleFieldRewardGoodsType(type);
        const Item* const item = Rows<Item>()[Util::GetBattleFieldRewardItemId(type)];
        engine::Object* const row = Part(path);
        Util::SetObjectVisible(row, kind != 0);
        if (auto* const loot = row ? row->Get<ReconLootInfoUI>() : nullptr)
            loot->Init(goods != GoodsType::None, item ? item->itemType : ToInt(goods),
                       held.GetRewardValue(perHour, true).nowValue, UserBattleField::GetLootBonusValue(type));
    }
}

// ---- Two ways to defend a town

void ReconController::SetCurDefenceTacticsType(TacticsType type) {
    // Only the stored type and the look of the tabs change here. The units of the old route stay
    // until UpdateAndDrawUnitSlots is called.
    m_curDefenceTacticsType = type;
    for (const auto& [path, route] : {std::pair("Routes/A", TacticsType::A), {"Routes/B", TacticsType::B}})
        if (engine::Object* const tab = Part(path)) tab->Get<ZorvikButton>()->UpdateButtonUI(route == type);
}

// Counts different routes, not conditions: root conditions on routes 0, 0 and 1 give 2. A script
// without any gives 0, and UpdateUI shows the tabs only from 2 upwards.
int ReconController::GetTacticCounts() const {
    std::set<int> routes;
    for (const EventCmdBase* const command : EventScenario::Find<EventCmdBase>(m_scenes))
        if (command->id() == rootCondition) routes.insert(command->GetRouteIndex());
    return static_cast<int>(routes.size());
}

// Tapping the current type does nothing, and neither does a tap while another request is running.
void ReconController::OnTypeButtonClicked(TacticsType type) {
    if (type != m_curDefenceTacticsType && !m_request.IsRunning())
        m_request = StartRoutine(UpdateTacticType(type));
}

engine::Routine ReconController::UpdateTacticType(TacticsType type) {
    const int townId = ShownTownId();
    const Reply reply = co_await HttpRequest::SendAndWait("/town/updateTacticType",
                                                          {{"townID", townId}, {"tacticType", ToInt(type)}});
    // After a failed reply, or when the player is told of an invasion below, the routine ends with
    // the old tab and units still shown.
    if (!reply.success()) co_return;
    UserTowns& towns = *Mine().towns;
    if (Util::TellTownInvaded(reply)) co_return;
    towns.RemoveMatchUp(townId);
    // The tab follows the type stored for the town, not the one that was tapped. It is set before
    // the redraw, which takes its route from it.
    if (const auto& town = towns[townId]) SetCurDefenceTacticsType(town->tacticType);
    UpdateAndDrawUnitSlots();
}

// ---- Another opponent

int ReconController::GetChangeMatchingCost() {
    // The base price depends on how many towns the player has, and the bonus lowers it: a bonus of
    // 10 leaves 90 percent. If the table has no row for that number of towns, the price is 0.
    const MyUserData& mine = Mine();
    const DigitValue* const prices = Rows<DigitValue>()[mine.towns->myTownCount()];
    constexpr std::array ranges{ToInt(EnumData::LeaderEffectRange::ChangeOpponent)};
    return prices ? Util::Percent(prices->userChangeSilver, 100 - mine.GetSilverCostBonus(ranges)) : 0;
}

// Another battle field costs no silver, so its button shows a plain label in place of icon and
// price.
void ReconController::UpdateMatchingMoneyUI() {
    const bool isFree = ActingField() != nullptr;
    for (const auto& [part, isShown] :
         {std::pair("Icon", !isFree), {"Label", !isFree}, {"LabelOnly", isFree}})
        Util::SetObjectVisible(Part(std::string("BtnChangeMatching/") + part), isShown);
    if (isFree) return;
    Price(GoodsType::Silver, GetChangeMatchingCost()).Show(Part("BtnChangeMatching/Icon"));
}

// The price is worked out again on each tap, because the town count and the bonus behind it can
// change while the scene is open.
void ReconController::RematchingEnemy() {
    UpdateMatchingMoneyUI();
    if (!m_request.IsRunning()) m_request = StartRoutine(ActingField() ? ChangeBattleField() : RematchTown());
}

// A waiting time limits the change of field instead of a price. With 12 seconds left the player is
// told so, and the routine ends before the question is asked.
engine::Routine ReconController::ChangeBattleField() {
    if (const int wait = BattleFieldController::instance().GetRematchingWait(); wait > 0) {
        PanelPopupCenterText::Show({"{0}초 후에 대상을 변경할 수 있습니다.", wait}, 1.5f);
        co_return;
    }
    const engine::Ref popup = PanelPopup2Buttons::CreateInstance();
    if (!popup) co_return;
    popup->SetTitle("대상 변경");
    popup->SetLabel1("정찰 대상을 변경합니다.");
    popup->SetYes("변경");
    popup->SetCancel("취소");
    popup->ShowPanel();
    if (co_await WaitForYes(popup)) BattleFieldController::instance().RequestSearchBattleField();
}

// Gives true only after the player has agreed to pay and the server has accepted the change;
// refusal, a failed reply or a used-up day in siege mode gives false. It is static and uses no
// state of this scene, so it needs no controller.
engine::RoutineOf<bool> ReconController::PayForRematch() {
    const bool isForTown = TheBattle().isSiegeMode();
    if (isForTown && !WorldMapControlFlow::CanStillFightToday())
        co_return false;  // the server wouldn't look for an opponent
    const bool isPaid = co_await ConsumingGoodsPopupController::WaitForPayment(
        {.title = "매칭변경", .text = "매칭 상대를 변경합니다.", .button = "변경"},
        {{GoodsType::Silver, GetChangeMatchingCost()}});
    if (!isPaid) co_return false;
    const Reply reply = co_await HttpRequest::SendAndWait("/goods/ChangeMatchingUser", {});
    if (!reply.success()) co_return false;
    // The amount reported is the one in the server's reply, or 0 if it has none, not the price
    // computed here.
    PluginManager::TrackCommodity(GoodsType::Silver, "리매칭(정찰)", reply.body().Get("cost", 0), true);
    co_return true;
}
engine::Routine ReconController::RematchTown() {
    if (co_await PayForRematch()) RenewRecon();
}

void ReconController::RenewRecon() {
    PlayBGM(false);
    WorldMapControlFlow::instance().RenewOppenentUserReconTown();
}

// ---- The time to decide

void ReconController::SetTimer() {
    engine::Object* const label = Part("RemainTime/Value");
    auto* const countdown = label ? label->Get<RemainTimerEffect>() : nullptr;
    // Without a countdown on the panel, or without a place to attack, no timer is registered.
    if (!countdown || !(ShownTown() || ActingField())) return;
    countdown->OnTimeUp = {this, &ReconController::ShowTimeUpPopup};
    CentralTimer::instance().AddTimer(1, {this, &ReconController::UpdateRemainTimer});
    // Shows the time at once instead of leaving the label as it was until the first tick.
    UpdateRemainTimer();
}

int ReconController::GetRemainTime() const {
    if (ActingField()) return BattleFieldController::instance().GetReconRemainTime();
    const auto town = ShownTown();
    return town ? town->remainSec() : 0;
}
// Runs on timer ticks and after a pause, so it looks up the label and checks state and place
// afresh each time instead of relying on what SetTimer found.
void ReconController::UpdateRemainTimer() {
    engine::Object* const label = Part("RemainTime/Value");
    auto* const countdown = label ? label->Get<RemainTimerEffect>() : nullptr;
    if (countdown && m_curReconState == ReconState::Atk && (ShownTown() || ActingField()))
        countdown->UpdateTime(GetRemainTime());
}
// Takes the time from the controller, so this countdown agrees with the one on the attack panel.
// Without a controller nothing is updated.
void ReconTime::ShowIcon() {
    const ReconController* const recon = ReconController::instance();
    if (auto* const countdown = recon ? object().GetInChildren<RemainTimerEffect>(true) : nullptr)
        countdown->UpdateTime(recon->GetRemainTime());
}

// On return to the application the label is corrected immediately rather than at the next tick.
void ReconController::OnApplicationPause(bool paused) {
    if (!paused) UpdateRemainTimer();
}

void ReconController::ShowTimeUpPopup() {
    // The timer is identified by object and method, so this pair has to match the one given to
    // AddTimer in SetTimer.
    CentralTimer::instance().RemoveTimer({this, &ReconController::UpdateRemainTimer});
    if (ActingField()) {
        PanelPopup1BtnConfirm::ShowPopup("정찰 시간 만료",
                                         "정찰시간이 만료되었습니다.\n전략지도로 이동합니다.",
                                         {.onConfirm = {this, &ReconController::GoWorldmap}});
        return;
    }
    // For a town the player has a choice: yes leads to the world map, cancel to a new opponent. A
    // battle field, handled above, offers only the way to the map.
    PanelPopup2Buttons* const popup = PanelPopupReconTimeUp::Show();
    if (!popup) return;
    popup->OnYes.Add({this, &ReconController::GoWorldmap});
    popup->OnCancel.Add({this, &ReconController::RenewRecon});
}

// ---- Ways to other screens

void ReconController::OpenBattleDeck() {
    // A town's deck opens at once. For a battle field the units are requested first, and the deck
    // stays closed if that fails.
    if (!ActingField()) return ShowBattleDeck();
    if (!m_request.IsRunning()) m_request = StartRoutine(OpenBattleFieldDeck());
}
// The units are asked for again, since heroes may have been sent to another field meanwhile.
engine::Routine ReconController::OpenBattleFieldDeck() {
    if (co_await BattleFieldController::GetBattleFieldUnits()) ShowBattleDeck();
}
// The back key leads to the deck again when the player has come from there to look at the map.
void ReconController::LeadBackToDeck(bool isLeading) {
    BackButtonManager* const keys = BackButtonManager::instance();
    // Adding and removing use the same pair of object and method, so that the removal finds what
    // was added. OnDestroyed also comes through here, so a missing manager has to be tolerated.
    const BackButtonManager::Listener open{this, &ReconController::OpenBattleDeck};
    if (keys) isLeading ? keys->AddBackButtonListener(open) : keys->RemoveBackButtonListener(open);
}
void ReconController::ShowBattleDeck() {
    BattleDeck* const deck = BattleDeck::instance();
    if (!deck) return;
    // While the deck is open the back key must not open it again, so the listener is taken off
    // first.
    LeadBackToDeck(false);
    ShowPanels(false);
    Look(nullptr);
    // When picking ends, the panels return and the units are redrawn with the new choice. The back
    // key leads to the deck again only if at least one hero was picked.
    deck->OnPickUpFinished = {this, [this] {
                                  TopGoodsInfo::Hide();
                                  ShowPanels(true);
                                  LeadBackToDeck(!TheBattle().pickedUnitSrls.empty());
                                  UpdateAndDrawUnitSlots();
                              }};
    deck->ShowPanel();
}

void ReconController::ShowSoldierDeck() { PanelSoldierTraining::Show(); }

void ReconController::GoWorldmap() {
    // The defence is released before the scene changes, as leaving for the world map ends its
    // arrangement.
    if (FieldDefence()) FieldDefence()->Release();
    PlayBGM(false);
    ZorvikLoadIndicator::instance().LoadScene("WorldMap");
}
void ReconController::GoTown() {
    PlayBGM(false);
    WorldMapControlFlow::instance().ManageTown();
}
