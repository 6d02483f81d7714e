/*
 * Runs the screen on which heroes are picked for a battle, managed, or chosen for another purpose.
 * Begin swaps the coming battle into the shared TheBattle() and saves the former one; Init then
 * prepares the first picks and places for its mode, and sets title, buttons and cost. The picks
 * live in TheBattle().pickedUnitSrls, not in the deck, so code that changes them must call
 * OnPicksChanged or Regroup for the boxes to follow. ClosePanel winds this back: it reads the
 * state, hides the deck, restores the saved battle, and calls OnPickUpFinished last.
 */
#include "battle/deck/battle_deck.h"

#include "battle/deck/battle_deck_left_box.h"
#include "battle/deck/battle_deck_right_box.h"
#include "battle/deck/deck_formation.h"
#include "battle/deck/deck_rules.h"
#include "battle/deck/ui_brawl_army.h"
#include "core/battle/scene_data_pipe.h"
#include "core/loaded_scene_check_util.h"
#include "core/scene_util.h"
#include "core/tutorial_util.h"
#include "data/tables/battle_maps.h"
#include "data/tables/instances.h"
#include "data/tables/items.h"
#include "data/tables/raids.h"
#include "data/tables/thousand_battles.h"
#include "data/tables/towns.h"
#include "data/tables/world_boss.h"
#include "engine/widgets/anchor.h"
#include "engine/widgets/grid.h"
#include "guild/guild_manager.h"
#include "guild/siege/guild_siege_war.h"
#include "guild/siege/guild_siege_war_flow_controller.h"
#include "guildwar/lobby/ui_guild_war_power_management.h"
#include "modes/hero_recovery.h"
#include "modes/thousand_battle/thousand_battle_manager.h"
#include "net/http_request.h"
#include "player/contests/user_battle_formations.h"
#include "player/contests/user_quick_battle_decks.h"
#include "player/land/user_defense_decks.h"
#include "player/land/user_towns.h"
#include "player/missions/user_instances.h"
#include "player/my_user_data.h"
#include "player/units/fair_rule.h"
#include "player/units/user_units.h"
#include "pvp/annihilation/annihilation_war_manager.h"
#include "pvp/arena/arena_synergy.h"
#include "pvp/arena/popup_arena_stage_info.h"
#include "pvp/competition/competition_rewards.h"
#include "script/event_scenario.h"
#include "script/xml_importer.h"
#include "social/missions/panel_mission_info.h"
#include "ui/popups/panel_popup_2buttons.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/popups/popup_quick_battle_deck.h"
#include "ui/ui_components.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/button_purchase.h"
#include "ui/widgets/goods/top_goods_info.h"
#include "world/map/world_map_control_flow.h"
#include "world/map/world_map_controller.h"
#include "world/menu/panel_user_info.h"
#include "world/menu/panel_world_map_main.h"
#include "world/soldiers/panel_soldier_training.h"
#include "world/town/town_main_controller.h"

COMPONENT(BattleDeck)

using EnumData::BattleMode;

// Operations are registered under these strings, so a string can only change together with
// whatever calls the operation by that name.
void BattleDeck::Describe(engine::ComponentClass& type) {
    type.Operation("Confirm", &BattleDeck::Confirm);
    type.Operation("AutoAssign", &BattleDeck::AutoAssign);
    type.Operation("AssignCancel", &BattleDeck::AssignCancel);
    type.Operation("LoadQuickDeck", &BattleDeck::LoadQuickDeck);
    type.Operation("SaveQuickDeck", &BattleDeck::SaveQuickDeck);
    type.Operation("GetBack", &BattleDeck::GetBack);
    type.Operation("GoReconMap", &BattleDeck::GoReconMap);
    type.Operation("ShowMissionInfo", &BattleDeck::ShowMissionInfo);
    type.Operation("SwitchFormation", &BattleDeck::SwitchFormation);
    type.Operation("ShowSynergies", &BattleDeck::ShowSynergies);
    type.Operation("ShowArenaStage", &BattleDeck::ShowArenaStage);
    type.Operation("ShowFairRule", &BattleDeck::ShowFairRule);
    type.Operation("ShowSoldiers", &BattleDeck::ShowSoldiers);
}

// Null while nothing is registered as Battle_Deck, or if that object lacks the component, so
// callers must check.
BattleDeck* BattleDeck::instance() {
    engine::Object* const found = UIComponents::instance().Item("Battle_Deck");
    return found ? found->Get<BattleDeck>() : nullptr;
}
// Saves at most two battles. The first call stores the battle from before the deck in m_former. A
// later call on an open deck stores what the deck showed until then, with its type, in m_first.
// Further ones are dropped: if A was set and the open deck then shows B, C and D in turn, m_former
// holds A and m_first holds B. Without a deck the result is null, and TheBattle() stays untouched.
BattleDeck* BattleDeck::Begin(ComingBattle next) {
    BattleDeck* const deck = instance();
    if (!deck) return nullptr;
    ComingBattle former = TheBattle().Prepare(std::move(next));
    if (!deck->m_former)
        deck->m_former = std::move(former);
    else if (!deck->m_first && deck->object().IsActive())
        deck->m_first = {deck->m_type, std::move(former)};
    return deck;
}
// If Begin finds no deck, the screen simply stays visible. Otherwise it is hidden, and comes back
// through OnPickUpFinished, which ClosePanel calls at its end.
void BattleDeck::ShowInPlaceOf(PanelSelfRegister2UIComponentsBehaviour& screen, ComingBattle next) {
    BattleDeck* const deck = Begin(std::move(next));
    if (!deck) return;
    screen.setVisible(false);
    deck->OnPickUpFinished = {&screen, [&screen] { screen.ShowPanel(); }};
    deck->ShowPanel();
}
BattleDeckLeftBox* BattleDeck::battleDeckLeftBox() const {
    return object().GetInChildren<BattleDeckLeftBox>(true);
}
BattleDeckRightBox* BattleDeck::battleDeckRightBox() const {
    return object().GetInChildren<BattleDeckRightBox>(true);
}
DeckFormation* BattleDeck::deckFormation() const { return object().GetInChildren<DeckFormation>(true); }

// ---- Opening

void BattleDeck::ShowPanel() {
    PanelSelfRegister2UIComponentsBehaviour::ShowPanel();
    if (BattleDeckLeftBox* const list = battleDeckLeftBox()) list->SetSelectedUserUnit(nullptr);
    // A deck that is open already is set up anew for its new battle or type; a hidden one is only
    // made visible here.
    if (object().IsActive())
        Init();
    else
        setVisible(true);
}
void BattleDeck::Show(Type type) {
    // Set before ShowPanel, since Init reads the type for the title, the mode and the buttons.
    m_type = type;
    ShowPanel();
}
// The deck is shown even if the player has no hero with this id; only the selection is left out
// then.
void BattleDeck::SelectMyUnit(int unitId) {
    ShowUnitManage();
    const auto& unit = Mine().units->GetUserUnitFromID(unitId);
    if (BattleDeckLeftBox* const list = battleDeckLeftBox(); list && unit) list->SelectUnit(*unit, true);
}
int BattleDeck::growUpLevel() const { return m_growUpItem ? m_growUpItem->effectValue : 0; }
// Keeps the item by its address, so the item must outlive the deck's use of it. If the deck is
// disabled while onSelect is still waiting, OnDisabled calls it with nullptr.
void BattleDeck::ShowUnitSelect(const Item& growUpItem, engine::Callback<void(UserUnit*)> onSelect) {
    m_growUpItem = &growUpItem;
    OnSelectUnitCallback = std::move(onSelect);
    Show(Type::UnitSelect);
}

// Init keeps one such set, and IsChangeDefenseDeck compares it with the present one; the places
// aren't part of it.
static std::set<std::uint64_t> PickedSerials() {
    std::set<std::uint64_t> picked;
    for (const auto& [place, pick] : TheBattle().pickedUnitSrls) picked.insert(pick.srl);
    return picked;
}

// The story's buttons would show through the deck, and take its taps.
static void ShowStoryBar(bool isShown) {
    if (!LoadedSceneCheckUtil::isScenarioMap()) return;
    for (const char* const part : {"ScenarioTitle", "ScenarioButtons"})
        UIComponents::instance().SetVisible(part, isShown);
}

// The map's menus come back when the deck closes.
static void HideMapMenus() {
    if (!LoadedSceneCheckUtil::isWorldMap()) return;
    PanelWorldMapMain::SetActive(false);
    PanelUserInfo::Toggle(false);
}

const char* BattleDeck::GetTitle() const {
    // The type is the index, so the order must follow the values of Type, and a new type needs its
    // own title here.
    constexpr const char* titles[] = {"전투편성", "장수 관리", "비법서", "대표 장수"};
    if (m_type != Type::BattleDeck || !IsForGuild()) return titles[ToInt(m_type)];
    return TheBattle().deckIsFor == ComingBattle::For::lend ? "지원군 등록" : "출정 편성";
}

// Sets up the deck from m_type and TheBattle(). InitMode goes before the boxes and the cost, as it
// sets the picks and places that they show.
void BattleDeck::Init() {
    Util::SetUILabel(object().Find("Title/Label"), GetTitle());
    TopGoodsInfo::Show();
    ShowStoryBar(false);
    HideMapMenus();
    doNotShowAreaInfo = false;
    if (m_type == Type::BattleDeck) InitMode();
    // Taken after InitMode, so that heroes whom the mode puts in by itself don't count as a change
    // by the player in IsChangeDefenseDeck.
    m_pickedAtOpening = PickedSerials();
    ShowButtons();
    if (auto* const recovery = object().GetInChildren<UIThousandBattleRecoveryButton>(true))
        recovery->SetRecoverHandler({this, &BattleDeck::Regroup});
    if (BattleDeckRightBox* const details = battleDeckRightBox())
        details->ShowFormation((m_type == Type::BattleDeck && TheBattle().isAnnihilationWarMode()) ||
                               IsMatchFormation());
    if (DeckFormation* const formation = deckFormation()) formation->UpdateUnits();
    if (BattleDeckLeftBox* const list = battleDeckLeftBox()) list->UpdateUI();
    UpdateAttackCostUI();
}

// Sets the picks with which the player begins, and the places for others.
void BattleDeck::InitMode() {
    SceneDataPipe& battle = TheBattle();
    switch (battle.battleMode()) {
        using enum BattleMode;
        case Scenario:
        case Tutorial:
        case Relation:
            // Emptied first, so that nobody from an earlier battle stays among the initial heroes.
            battle.pickedUnitSrls.Clear();
            battle.PickInitialUnits(false, false);
            break;
        case Siege:
            InitSiege();
            break;
        case Instance:
            InitOnInstance((*Mine().instances)[WorldMapControlFlow::instance().controlInstanceId].get());
            break;
        case Sham:  // who has looked at the map finds the heroes still picked, as in a siege
            if (std::exchange(m_siegeMap, battle.battlemapID) != battle.battlemapID)
                battle.pickedUnitSrls.Clear();
            break;
        case DefenseDeck:
            InitDefence();
            break;
        case ThousandBattle: {
            battle.pickedUnitSrls.Clear();
            const auto* const stage = RideOfThousand().currentStage();
            // Without a stage the picks are cleared, but places and stars stay as they were.
            if (!stage) break;
            LoadSlots(stage->battleMap);
            const engine::Object* const stars = object().Find("Grades/Stars");
            // The comparison includes needUpgrade itself: a value of 2 lights the children 0, 1
            // and 2, which makes three stars.
            for (int i = 0; stars && i < stars->childCount(); ++i)
                stars->Child(i)->SetActive(i <= stage->needUpgrade);
            break;
        }
        case AnnihilationWar:
            if (const auto formation = Mine().currentUserBattleFormation())
                if (DeckFormation* const shown = deckFormation()) shown->Begin(*formation);
            WarOfAnnihilation().ApplyUnitsToPickedUnit();
            break;
        case Competition_Annihilation:
        case Competition_Brawl:
            InitMatch();
            break;
        case GuildSiegeWar:
        case GuildSiegeWarSham:
            InitGuildSiege();
            break;
        default:  // the caller sets up the other modes
            break;
    }
}

// Imports the event script of a map once and keeps it in m_scripts, so that opening the deck again
// doesn't parse it again. For an id without a map row nothing is imported, and the scenes stay
// empty.
const EventScenes& BattleDeck::ScriptOf(int battleMapId) {
    const auto [script, isNew] = m_scripts.try_emplace(battleMapId);
    const BattleMap* const map = Rows<BattleMap>()[battleMapId];
    if (isNew && map) XmlImporter::Import(map->eventScript, script->second);
    return script->second;
}
void BattleDeck::LoadSlots(int battleMapId) { EventScenario::ExtractSpawInfo(ScriptOf(battleMapId), 0); }

// Does nothing without an acting town or a row for the map. m_siegeMap, shared with the Sham mode,
// holds the map that was shown last: the same map again skips ClearInfo, another one calls it
// before its places are loaded.
void BattleDeck::InitSiege() {
    SceneDataPipe& battle = TheBattle();
    const bool isTown = ActingTown() != nullptr;
    if (!isTown || !Rows<BattleMap>()[battle.battlemapID]) return;
    if (std::exchange(m_siegeMap, battle.battlemapID) != battle.battlemapID) battle.ClearInfo(false);
    LoadSlots(battle.battlemapID);
    battle.PickInitialUnits(true, true);
}

// Reads the unit ids from the member's own stored deck: the support deck when lending, else the
// attack deck. The result is empty outside of the guild's siege modes, without a member, or while
// that deck isn't there.
std::vector<int> BattleDeck::GuildDeckUnits() {
    const GuildMember* const member = GuildManager::myInfo();
    std::vector<int> chosen;
    if (!member || !TheBattle().isGuildSiegeWarMode()) return chosen;
    if (TheBattle().deckIsFor != ComingBattle::For::lend) {
        if (member->siegeWarAttackDeck)
            for (const auto& unit : member->siegeWarAttackDeck->unitInfos) chosen.push_back(unit.unitId);
    } else if (member->supportDeck) {
        for (const auto& unit : member->supportDeck->unitList) chosen.push_back(unit->unitId);
    }
    return chosen;
}

// The heroes who were chosen before stand in the deck again.
void BattleDeck::InitGuildSiege() {
    SiegeFlow().SetSpawnInfoSlots();
    TheBattle().pickedUnitSrls.Clear();
    if (!IsForGuild() || !GuildManager::myInfo()) return;
    // The support deck may not have been fetched yet. The loop below then finds nobody, and the
    // routine runs this method again once the deck has arrived.
    if (TheBattle().deckIsFor == ComingBattle::For::lend && !GuildManager::myInfo()->supportDeck)
        StartRoutine(AskForSupportDeck());
    // An id for which the player has no serial is passed over.
    for (const int unitId : GuildDeckUnits())
        if (const std::uint64_t srl = Mine().units->GetSrlFromID(unitId))
            TheBattle().PickUnit(srl, unitId, false);
}
engine::Routine BattleDeck::AskForSupportDeck() {
    // Goes on only if the request succeeded and a support deck is there now. Without the second
    // check InitGuildSiege would start this routine again, and the two could ask the server
    // without end.
    if (!co_await GuildSiegeWar::GetMySupportDeck() || !GuildManager::myInfo()->supportDeck) co_return;
    InitGuildSiege();
    OnPicksChanged();
}

// Builds the defence anew: the old info is cleared, then the places come from the script of the
// town's map, according to the town's tactic, and then the initial heroes are put in. Without an
// acting town the tactic is 0; without a town row no places are read.
void BattleDeck::InitDefence() {
    SceneDataPipe& battle = TheBattle();
    const MyUserData& mine = Mine();
    mine.units->UpdateDefenseInfo(*mine.defenseDecks);
    battle.ClearInfo(false);
    const auto town = ActingTown();
    if (const Town* const row = Rows<Town>()[ActingTownId()])
        EventScenario::ExtractDefenceSpawInfo(ScriptOf(row->battleMap), town ? ToInt(town->tacticType) : 0);
    battle.PickInitialUnits(true, false);
}

void BattleDeck::InitOnInstance(const UserInstance* instance) {
    TheBattle().ClearInfo(false);  // the deck may show another instance already
    // A null instance only skips the loading of places; the initial picks and the refresh of the
    // boxes still follow.
    if (instance) LoadSlots(instance->instData->battlemap);
    TheBattle().PickInitialUnits(true, true);
    OnPicksChanged();
}
// Takes the same steps as for other maps: load the places, put in the initial heroes, then let the
// boxes and the price follow.
void BattleDeck::InitOnRaid(const Raid& raid) {
    LoadSlots(raid.battleMap);
    TheBattle().PickInitialUnits(true, true);
    OnPicksChanged();
}
void BattleDeck::InitOnWorldBoss(const WorldBoss& boss) {
    LoadSlots(boss.battleMapID);
    // The script is also read for heroes who are forced or banned, before PickInitialUnits puts
    // the first ones in.
    EventScenario::ExtractForcedAndBannedUnit(ScriptOf(boss.battleMapID));
    TheBattle().PickInitialUnits(true, true);
    OnPicksChanged();
}
void BattleDeck::InitOnInstanceExpedition() {
    // No map script is read for this mode here, so its four places are made directly, with 0 to 3
    // as both key and bfIndex.
    for (int place = 0; place < 4; ++place) TheBattle().spawnInfos[place] = {.bfIndex = place};
    OnPicksChanged();
}

// ---- The buttons

// Whether the heroes are picked for a later battle of the guild's siege.
bool BattleDeck::IsForGuild() {
    return TheBattle().isGuildSiegeWarMode() && TheBattle().deckIsFor != ComingBattle::For::march;
}
// Works out which buttons fit the type and the mode, and sets each object in the table to shown or
// hidden. Both states are written each time, since an open deck can change its type or battle.
// isDefence and isStored put the confirm button in place of the go button; in unit management
// neither of the two appears.
void BattleDeck::ShowButtons() const {
    using enum BattleMode;
    const bool isForBattle = m_type == Type::BattleDeck;
    const auto& town = ActingTown();
    const bool isCastle = town && town->isCastle();
    const bool isDefence =
        isForBattle && TheBattle().IsInMode({DefenseDeck, BattleFieldDefenseDeck, GuildSiegeWarDefenceDeck});
    const bool isStored =
        isForBattle && (TheBattle().IsInMode({AnnihilationWar, Arena, Competition_Annihilation,
                                              Competition_Brawl, GuildWar}) ||
                        IsForGuild());
    const bool isPlacing = IsMatchFormation();
    const bool hasQuickDecks =
        isForBattle && !isPlacing &&
        (TheBattle().IsInMode({AnnihilationWar, BattleField, Raid, ThousandBattle, Competition_Annihilation,
                               Competition_Brawl, WorldBoss, InstanceExpeditionDeck}) ||
         TheBattle().isSequentialInstanceMode());
    // Automatic filling gives way to the quick deck buttons, while cancelling stays in both cases:
    // a raid offers cancelling, saving and setting, a siege offers cancelling and automatic
    // filling.
    const bool canFill = isForBattle || m_type == Type::RepresentDeck;
    const std::pair<const char*, bool> buttons[] = {
        {"BottomButtons/BtnAutoAssignCancel", canFill},
        {"BottomButtons/BtnAutoAssign", canFill && !hasQuickDecks},
        {"BottomButtons/BtnSaveQuickDeck", hasQuickDecks},
        {"BottomButtons/BtnSettingQuickDeck", hasQuickDecks},
        {"BottomButtons/BtnRecover", isForBattle && TheBattle().IsInMode({Raid, ThousandBattle})},
        {"BottomButtons/BtnRecon", isForBattle && (TheBattle().IsInMode({Sham, BattleField, DefenseDeck}) ||
                                                   (isCastle && TheBattle().isSiegeMode()))},
        {"BottomButtons/BtnUnitForm", isForBattle && isCastle && TheBattle().isDefenseDeckMode()},
        {"BottomButtons/BtnArenaStage",
         TheBattle().isArenaMode() && (isForBattle || m_type == Type::UnitManage)},
        {"BottomButtons/BtnMissionInfo", isForBattle && TheBattle().IsInMode({Scenario, Instance})},
        {"BottomButtons/BtnFormation",
         isPlacing || (isForBattle && TheBattle().IsInMode({AnnihilationWar, Competition_Brawl}))},
        {"BottomButtons/BtnSynergy", isForBattle && TheBattle().isArenaMode()},
        {"Time",
         isForBattle && LoadedSceneCheckUtil::isRecon() && TheBattle().IsInMode({Siege, BattleField})},
        {"Grades", isForBattle && TheBattle().isThousandBattleMode()},
        {"LeftBox/HealTheTiger", isForBattle && TheBattle().IsInMode({Raid}) &&
                                     Util::IsRaidGoalReversed(TheBattle().raidSelectInfo.RaidType)},
        {"BtnFairRule", isForBattle && !isPlacing &&
                            TheBattle().IsInMode({Competition_Annihilation, Competition_Brawl}) &&
                            FairRuleManager::instance().WillApplyFairRule()},
        {"BtnGoBattle", isForBattle && !isDefence && !isStored},
        {"BtnConfirm", isDefence || isStored || m_type == Type::RepresentDeck || m_type == Type::UnitSelect},
    };
    for (const auto& [path, isShown] : buttons) Util::SetObjectVisible(object().Find(path), isShown);
    // The first match wins, so the order counts: placing a formation in Competition_Brawl also
    // counts as stored, but gets the label for placing.
    Util::SetUILabel(object().Find("BtnConfirm/Label"), isDefence                    ? "방어배치 완료"
                                                        : isPlacing                  ? "진형배치 완료"
                                                        : isStored                   ? "부대선택 완료"
                                                        : m_type == Type::UnitSelect ? "선택"
                                                                                     : "확인");
    // Has to come after the loop above, because the row is laid out for the buttons that are
    // visible now.
    if (auto* const row =
            object().Find("BottomButtons") ? object().Find("BottomButtons")->Get<engine::Grid>() : nullptr)
        row->Reposition();
    // Without buttons, the list and the hero take their place.
    const bool hasButtons = m_type != Type::UnitManage || TheBattle().isArenaMode();
    for (const char* const box : {"LeftBox", "BattleDeck_RightBox"})
        if (auto* const place = Util::GetSpecificComponent<engine::Anchor>(&object(), box)) {
            place->margin.bottom = hasButtons ? 88 : 8;
            place->Apply();
        }
}

void BattleDeck::ShowMissionInfo() { PanelMissionInfo::Show(); }
void BattleDeck::ShowSynergies() { PopupArenaSynergyInfo::Show(); }
void BattleDeck::ShowArenaStage() { PopupArenaStageInfo::Show(PopupArenaStageInfo::TabType::Current); }
void BattleDeck::ShowFairRule() { PopupCompetitionRewardInfo::Show(); }
void BattleDeck::ShowSoldiers() { PanelSoldierTraining::Show(); }
void BattleDeck::SwitchFormation() {
    if (BattleDeckRightBox* const details = battleDeckRightBox())
        details->ShowFormation(!details->showsFormation());
}

// Asks for the price again whenever the picks change, and keeps it in m_needFood. Other types of
// the deck, the tutorial and the listed modes cost 0. In the guild's siege modes a plain label
// takes the place of icon and price.
void BattleDeck::UpdateAttackCostUI() {
    using enum BattleMode;
    const bool isFree =
        m_type != Type::BattleDeck || Util::IsTutorialMode() ||
        TheBattle().IsInMode({Sham, GuildWar, BattleFieldDefenseDeck, GuildSiegeWarDefenceDeck, None});
    m_needFood = isFree ? 0 : TheBattle().GetNeedAttackFood(false);
    const bool hasPrice = !TheBattle().IsInMode({GuildSiegeWar, GuildSiegeWarSham});
    Util::SetObjectVisible(object().Find("BtnGoBattle/Icon"), hasPrice);
    Util::SetObjectVisible(object().Find("BtnGoBattle/Label"), hasPrice);
    Util::SetObjectVisible(object().Find("BtnGoBattle/LabelOnly"), !hasPrice);
    ButtonPurchase::Show(object().Find("BtnGoBattle"), EnumData::GoodsType::Food, m_needFood);
}

// ---- Picking

bool BattleDeck::IsAllowed(const LocalizedText& refusal) {
    // An empty text means yes. Any other text is shown to the player as the reason, and the answer
    // is false.
    if (!refusal.IsEmpty()) PanelPopupCenterText::Show(refusal, 1);
    return refusal.IsEmpty();
}
// Only asks the rules and shows their refusal; the hero still has to be picked by the caller.
bool BattleDeck::TryPick(const UserUnit& hero, bool isQuickBattle) {
    return IsAllowed(DeckRules::WhyNot(hero, isQuickBattle));
}

// To be called after a change of the picks. Each part is looked up anew and passed over if it is
// missing; the formation is updated only while it is active.
void BattleDeck::OnPicksChanged() {
    UpdateAttackCostUI();
    if (BattleDeckLeftBox* const list = battleDeckLeftBox()) list->UpdatePicks();
    if (BattleDeckRightBox* const details = battleDeckRightBox()) details->UpdateUnitRelation();
    if (DeckFormation* const formation = deckFormation(); formation && formation->object().IsActive())
        formation->UpdateUnits();
    if (const auto* const places = object().GetInChildren<UIBrawlArmyPlace>()) places->UpdateUI();
    if (const auto* const row = object().GetInChildren<UIBrawlArmyPosition>()) row->UpdateUI();
}

void BattleDeck::AutoAssign() {
    const BattleDeckLeftBox* const list = battleDeckLeftBox();
    // For representative heroes the cost check is off. The list's sort order reaches only the
    // guild war branch of AutoAssignDeck; the other branches go by combat power.
    TheBattle().AutoAssignDeck(m_type != Type::RepresentDeck,
                               list ? list->curSortType() : EnumData::SortType::BAT);
    Regroup();
}
void BattleDeck::AssignCancel() {
    TheBattle().pickedUnitSrls.Clear();
    // Puts the initial heroes back after the clearing, so the deck needn't be empty afterwards.
    TheBattle().PickInitialUnits(false, true);
    Regroup();
}
// Does what OnPicksChanged does and also runs the list's UpdateUI. Filling, cancelling and the
// recovery button all end here.
void BattleDeck::Regroup() {
    OnPicksChanged();
    if (BattleDeckLeftBox* const list = battleDeckLeftBox()) list->UpdateUI();
}

// Replaces the present picks by a given line-up. AssignCancel first brings the deck back to its
// initial heroes; then the given ones are put in one by one, and a serial for which there is no
// hero is passed over.
void BattleDeck::SetPicks(const std::vector<Pick>& picks) {
    BattleDeck* const deck = instance();
    if (!deck) return;
    deck->AssignCancel();
    SceneDataPipe& battle = TheBattle();
    for (const auto& [srl, place] : picks) {
        const UserUnit* const unit = battle.GetUserUnit(srl);
        if (!unit) continue;
        battle.UnpickUnit(srl);  // a script can have put the hero elsewhere
        // Checked after UnpickUnit, or the hero's own place would count as taken. A place that the
        // battle lacks, or that another hero holds, is replaced by -1: if a script's hero stands
        // on place 3, a hero stored for 3 is picked with -1 and pushes nobody out.
        const bool isFree = battle.spawnInfos.contains(place) && !battle.GetPickedUnitSrl(place);
        battle.PickUnit(srl, unit->id, true, isFree ? place : -1);
    }
    deck->OnPicksChanged();
}

void BattleDeck::SaveQuickDeck() {
    // The text is empty as soon as anyone is picked, and IsAllowed takes an empty text for a yes.
    if (IsAllowed(TheBattle().pickedUnitSrls.empty() ? "편성할 장수를 선택해주세요." : ""))
        StartRoutine(OpenQuickDecks(EnumData::QuickBattleDeckAction::save));
}
engine::Routine BattleDeck::OpenQuickDecks(EnumData::QuickBattleDeckAction action) {
    const BattleMode mode = TheBattle().battleMode();
    const int fieldId = Util::GetQuickBattleModeIdByBattleMode(mode);
    // Decks that are known for this mode and field are shown without a request; the server is
    // asked only while there are none.
    if (Mine().userQuickBattleDecks->GetQuickBattleDeck(mode, fieldId).empty()) {
        const Reply reply = co_await HttpRequest::SendAndWait(
            "/quickBattleDeck/get", {{"battleType", ToInt(mode)}, {"fieldId", fieldId}});
        // without the reply, places that the player has would be offered for sale
        if (!reply.success()) co_return;
    }
    PopupQuickBattleDeck::Show(mode, action);
}

// ---- Closing

void BattleDeck::ClosePanel() {
    PanelSelfRegister2UIComponentsBehaviour::ClosePanel();
    // Goes back to the type and battle that the open deck showed first, so that the choices below
    // are made for these and not for a battle shown later.
    if (m_former && m_first) {
        m_type = m_first->type;
        TheBattle().Prepare(std::move(m_first->battle));
    }
    if (m_type != Type::BattleDeck) doNotShowAreaInfo = true;
    // Taken before the deck is hidden, since OnDisabled resets m_type to BattleDeck. IsForGuild is
    // asked here as well, because SetBattleMode below changes its answer.
    const Type type = m_type;
    const bool isForGuild = IsForGuild();
    setVisible(false);
    ShowStoryBar(true);
    if (LoadedSceneCheckUtil::isWorldMap()) {
        // A deck of a raid leads back to the hall of raids, unless the player is led elsewhere.
        const bool isFromRaids = type == Type::BattleDeck && TheBattle().isRaidMode() && !doNotShowAreaInfo;
        if (WorldMapController* const map = WorldMapController::instance())
            map->ShowBattleDeckUI(false, doNotShowAreaInfo || TheBattle().isRaidMode());
        if (type == Type::BattleDeck && TheBattle().isGuildWarMode()) UIGuildWarPowerManagement::Show();
        // Comes after the questions about raids and guild wars, which need the old mode. If Begin
        // saved a battle, that one replaces this mode further down.
        TheBattle().SetBattleMode(BattleMode::Siege);
        // On the world map the callback is kept only for representative heroes, guild decks, and
        // raids whose player isn't led elsewhere. For the others it is dropped, and nothing is
        // called at the end.
        if (type != Type::RepresentDeck && !isForGuild && !isFromRaids) OnPickUpFinished = {};
    }
    if (TownMainController* const town = TownMainController::instance()) town->ShowBattleDeckUI(false, false);
    // The exchange empties m_former, so that the next Begin can save a battle again. Restoring
    // comes before the callback, which may show a screen that reads TheBattle() or open the deck
    // once more.
    if (m_former) TheBattle().Prepare(*std::exchange(m_former, {}));
    engine::TakeAndCall(OnPickUpFinished);
}
void BattleDeck::ClosePanelByShortcut() {
    // Set before ClosePanel, which then treats even a raid's deck as left for another place and
    // drops its callback on the world map.
    doNotShowAreaInfo = true;
    ClosePanel();
}
// Brings the deck back to its defaults, so that a plain ShowPanel opens a battle deck next time.
// The selection callback is emptied before it is called, so it may set a new one; nullptr tells
// the caller that no hero was chosen.
void BattleDeck::OnDisabled() {
    EndMatchFormation();
    m_first.reset();
    m_type = Type::BattleDeck;
    if (const auto callback = std::exchange(OnSelectUnitCallback, {})) callback(nullptr);
}

void BattleDeck::GetBack() {
    // Another tap does nothing while a sortie still runs, for instance while the popup waits for
    // an answer.
    if (m_sortie.IsRunning()) return;
    // The order counts: the formation of a match has its own way out, and other types than a
    // battle deck close without a question.
    if (IsMatchFormation())
        LeaveMatch();
    else if (m_type == Type::BattleDeck)
        m_sortie = StartRoutine(LeaveDeck());
    else
        ClosePanel();
}
void BattleDeck::GoReconMap() {
    // Shares m_sortie with GetBack, so that leaving for the map and leaving the deck can't run
    // side by side.
    if (!m_sortie.IsRunning()) m_sortie = StartRoutine(LeaveForMap());
}

// Answers true if the deck may be left: at once outside of the defence mode or with the same
// heroes as at the opening, else by the player's answer to the warning that unconfirmed changes
// are lost.
engine::RoutineOf<bool> BattleDeck::CheckChangeDefenseDeck() const {
    if (!TheBattle().isDefenseDeckMode() || !IsChangeDefenseDeck()) co_return true;
    auto* const popup = PanelPopup2Buttons::CreateInstance();
    if (popup) {
        popup->SetTitle("확인");
        popup->SetLabel2("방어배치 완료 버튼을 누르지 않으면\n변경한 배치 정보가 저장되지 않습니다.");
        popup->SetYes("확인");
        popup->ShowPanel();
    }
    co_return co_await WaitForYes(popup);
}
engine::Routine BattleDeck::LeaveDeck() {
    if (!co_await CheckChangeDefenseDeck()) co_return;
    // Cleared before ClosePanel, while TheBattle() still is the battle on the screen. LeaveForMap
    // doesn't clear the picks, so they can be found again after a look at the map.
    TheBattle().pickedUnitSrls.Clear();
    ClosePanel();
}
engine::Routine BattleDeck::LeaveForMap() {
    if (!co_await CheckChangeDefenseDeck()) co_return;
    // On the map itself it is enough to close the deck; from any other scene, the map has to be
    // loaded.
    if (LoadedSceneCheckUtil::isRecon())
        ClosePanel();
    else
        WorldMapControlFlow::ChangeScene("Recon", false);
}
// A new order of the same heroes is no reason to ask the player.
bool BattleDeck::IsChangeDefenseDeck() const { return PickedSerials() != m_pickedAtOpening; }
