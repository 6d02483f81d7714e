#include "pvp/arena/arena_battle_controller.h"

#include "battle/effects/effect_sp_action.h"
#include "battle/effects/effect_turn.h"
#include "battle/field/geo_man.h"
#include "battle/field/map_loader.h"
#include "battle/flow/control_flow.h"
#include "battle/hud/bottom_unit_info.h"
#include "battle/show/battle_camera_controller.h"
#include "battle/show/battle_input.h"
#include "battle/show/battle_map_controller.h"
#include "battle/show/selection_display.h"
#include "battle/units/troop_man.h"
#include "core/battle/coordinate_system.h"
#include "core/looks/color_util.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sprites_lib.h"
#include "core/zorvik_load_indicator.h"
#include "data/passive_util.h"
#include "data/tables/arena.h"
#include "data/tables/jobs.h"
#include "data/tables/tiles.h"
#include "data/tables/units.h"
#include "heroes/details/panel_unit_tree_info.h"
#include "player/contests/arena_own_data.h"
#include "player/contests/user_arena_units.h"
#include "player/contests/user_arenas.h"
#include "player/my_user_data.h"
#include "player/user_data_set.h"
#include "pvp/arena/arena_util.h"
#include "script/event_scenario.h"
#include "script/xml_importer.h"
#include "ui/construction.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/popups/popup_question.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/zorvik_tab_buttons.h"
#include "ui/widgets/goods/item_ui.h"
#include "ui/widgets/heroes/special_state_ui.h"
#include "world/recon/recon_slot.h"

COMPONENT(ArenaBattleController)

using Zorvik::UnitSide;
using Origin = SpActionBase::Origin;

static const ArenaStage* StageNow() {
    const auto level = Mine().userArenas->GetCurrentArenaLevel();
    return level ? level->GetStagePd() : nullptr;
}
template <class List>
static auto* At(List& list, int index) {
    return index >= 0 && index < static_cast<int>(list.size()) ? &list[static_cast<std::size_t>(index)]
                                                               : nullptr;
}

void ArenaBattleController::Describe(engine::ComponentClass& type) {
    type.Operation("OnRefreshButton", &ArenaBattleController::OnRefreshButton);
    type.Operation("OnAutoArrangeButton", &ArenaBattleController::OnAutoArrangeButton);
    type.Operation("OnGoBattleButton", &ArenaBattleController::OnGoBattleButton);
    type.Operation("OnUnitInfoButton", &ArenaBattleController::OnUnitInfoButton);
}

void ArenaBattleController::OnStarted() {
    if (runningBattle.controlStatus == ControlStatus::ARENA_SETTING) StartRoutine(Begin());
}
void ArenaBattleController::OnDestroyed() {
    if (BattleInput::hasInstance()) BattleInput::instance().onArranging = nullptr;
    TakeBackPreview();
}

// Opens the panel once the map and the enemies on it can be seen.
engine::Routine ArenaBattleController::Begin() {
    engine::Object* const panel =
        Util::InstantiateOn(PrefabsLib::GetPrefab("Prefabs/Battle/ArenaArrangement"), &object());
    const ArenaStage* const stage = StageNow();
    if (!panel || !stage) co_return;
    panel->SetName("Panel");
    panel->SetActive(false);
    co_await engine::Until(
        [] { return GeoMan::instance().dimension().x > 0 && !ZorvikLoadIndicator::instance().isLoading(); });
    panel->SetActive(true);
    ShowTurnInfo(false);  // this panel takes the place of the turn's display
    InitParties();
    InitSlots(*stage);
    Util::SetUILabel(panel->Find("Turn/Label"),
                     {"{0}/{1} {2}", 0, runningBattle.turnLimitation(), LocalizedText("턴").Build()});
    if (auto* const tabs = object().GetInChildren<ZorvikTabButtons>(true)) {
        tabs->SelectTab(ToInt(m_arrangeMode));
        tabs->OnTabChanged.Add({this, [this](ZorvikButton&) { OnTabChanged(); }});
    }
    const engine::Object* const faces = object().Find("Panel/Faces");
    for (int i = 0; faces && i < faces->childCount(); ++i)
        Util::ReplaceButtonClick(faces->Child(i), {this, [this, i] { OnFaceButton(i); }});
    BattleInput::instance().onArranging = {this, &ArenaBattleController::OnTap};
    UpdateUI();
}

void ArenaBattleController::InitParties() {
    const auto level = Mine().userArenas->GetCurrentArenaLevel();
    const auto group = Mine().userArenas->GetCurrentUnitGroup();
    if (!level || !group) return;
    const engine::Object* const faces = object().Find("Panel/Faces");
    for (const std::uint64_t srl : group->unitList) {
        const auto& record = (*Mine().userArenaUnits)[srl];
        const auto& hero = (*ArenaOwnData::instance().units)[Mine().userArenaUnits->Srl2UnitSrl(srl)];
        if (!record || !hero || !faces || static_cast<int>(m_ownArrangeInfo.size()) >= faces->childCount())
            continue;
        m_ownArrangeInfo.push_back({.userUnit = hero, .userArenaUnit = record});
    }
    const std::vector<int> order = ArenaUtil::GetEnemyNpcUnitIdOrder();
    for (UnitData* const unit : TroopMan::instance().GetUnitsBySide(UnitSide::ENEMY)) {
        const auto place = std::ranges::find(order, unit->unitId());
        m_enemyArrangeInfo.push_back(
            {.userUnit = unit->sharedUserUnit(),
             .userArenaUnit = {},
             .order = place == order.end() ? -1 : static_cast<int>(place - order.begin()),
             .gridPos = unit->gridPos(),
             .unit = unit});
    }
    GivePreview();
}

void ArenaBattleController::InitSlots(const ArenaStage& stage) {
    EventScenes scenes;
    if (XmlImporter::Import(stage.eventScript, scenes)) EventScenario::ExtractSpawInfo(scenes, 0);
}

// ---- Arranging

ArenaBattleController::ArrangeUnitInfo* ArenaBattleController::selected() {
    return At(arrangeInfo(), m_selectedIdx);
}
const SlotInfo* ArenaBattleController::SlotAt(IntVector2 gridPos) const {
    for (const auto& [place, slot] : TheBattle().spawnInfos)
        if (slot.spawnPos == gridPos) return &slot;
    return nullptr;
}

void ArenaBattleController::SetEnemyMode(bool isEnemyMode) {
    if (m_isEnemyMode == isEnemyMode) return;
    SelectUnit(-1, true);
    m_isEnemyMode = isEnemyMode;
    UpdateUI();
}

void ArenaBattleController::SelectUnit(int index, bool toggle) {
    m_selectedIdx = index < 0 || (toggle && index == m_selectedIdx) ? -1 : index;
    SelectionDisplay::instance().HideAllSelection();
    const ArrangeUnitInfo* const hero = selected();
    if (hero && hero->gridPos && hero->unit) {
        SelectionDisplay::instance().ShowMoveSelection(*hero->unit);
        if (auto* const camera = BattleCameraController::Main(); camera && m_isEnemyMode)
            camera->FollowMove(CoordinateSystem::convertGridPosToWorldPos(*hero->gridPos), 0.3f);
    }
    UpdateUI();
}

void ArenaBattleController::TakeOff(ArrangeUnitInfo& hero) {
    hero.gridPos.reset();
    if (hero.unit) hero.unit->SetActive(false);
}

void ArenaBattleController::DeployUnit(int index, const SlotInfo& slot) {
    ArrangeUnitInfo* const hero = At(m_ownArrangeInfo, index);
    if (!hero) return;
    hero->gridPos = slot.spawnPos;
    if (!hero->unit) {
        const UserUnit& row = *hero->userUnit;
        const bool isLeader = row.id == EventScenario::instance().mapVariable.nOwnLeaderID;
        hero->unit = &MapLoader::instance().InstantiateNewUnit(
            {.unitId = row.id,
             .nick = row.nickName,
             .unitSide = UnitSide::OWN,
             .deployPos = slot.spawnPos,
             .direction = slot.spawnDirection,
             .troopsGrade = isLeader ? Zorvik::TroopsGrade::Leader : Zorvik::TroopsGrade::Common,
             .bfIndex = slot.bfIndex,
             .aiType = row.aiType,
             .unitSrl = row.srl,
             .exp = row.exp(),
             .jobLevel = row.jobLevel(),
             .levelCorrect = row.levelCorrect,
             .aiPriorityCorrect = row.aiPriorityCorrect});
        GivePreview();  // creating the unit has removed the hero's synergies
    }
    hero->unit->SetGridPos(slot.spawnPos);
    hero->unit->SetActive(true);
    hero->unit->Turn(slot.spawnDirection);
}

engine::Routine ArenaBattleController::AskAndDeploy(int index, SlotInfo slot) {
    const auto other = std::ranges::find_if(m_ownArrangeInfo, [&](const ArrangeUnitInfo& hero) {
        return hero.gridPos && hero.gridPos->y == slot.spawnPos.y;
    });
    const bool isFree = other == m_ownArrangeInfo.end() || other - m_ownArrangeInfo.begin() == index;
    if (!isFree) {
        if (!co_await PopupQuestion::Ask(
                {.title = "장수 교체",
                 .text = "해당 위치에 이미 배치된 장수가 있습니다.\n장수를 교체하시겠습니까?",
                 .yes = "교체"}))
            co_return;
        TakeOff(*other);
    }
    DeployUnit(index, slot);
    SelectUnit(index, false);
}

// Gives the hero the lowest free number; a hero who has a number loses it.
void ArenaBattleController::SetOrder(int index) {
    ArrangeUnitInfo* const hero = At(m_ownArrangeInfo, index);
    if (!hero) return;
    if (std::exchange(hero->order, -1) >= 0) return;
    int order = 0;
    while (std::ranges::count(m_ownArrangeInfo, order, &ArrangeUnitInfo::order) > 0) ++order;
    hero->order = order;
}

// ---- Taps

void ArenaBattleController::OnTap(IntVector2 gridPos) {
    if (m_question.IsRunning()) return;
    const auto standsThere = [gridPos](const ArrangeUnitInfo& hero) { return hero.gridPos == gridPos; };
    const auto enemy = std::ranges::find_if(m_enemyArrangeInfo, standsThere);
    if (enemy != m_enemyArrangeInfo.end()) {
        SetEnemyMode(true);
        return SelectUnit(static_cast<int>(enemy - m_enemyArrangeInfo.begin()), true);
    }
    const auto own = std::ranges::find_if(m_ownArrangeInfo, standsThere);
    const int ownIdx = own == m_ownArrangeInfo.end() ? -1 : static_cast<int>(own - m_ownArrangeInfo.begin());
    if (m_isEnemyMode) {
        SetEnemyMode(false);
        return SelectUnit(ownIdx, true);
    }
    if (m_arrangeMode == ArrangeMode::Order) {
        SetOrder(ownIdx);
        return SelectUnit(ownIdx, false);
    }
    const SlotInfo* const slot = SlotAt(gridPos);
    if (!selected() || (ownIdx >= 0 && ownIdx == m_selectedIdx)) return SelectUnit(ownIdx, true);
    if (!slot) return SelectUnit(-1, true);
    m_question = StartRoutine(AskAndDeploy(m_selectedIdx, *slot));
}

void ArenaBattleController::OnFaceButton(int index) {
    const bool isOrdering = m_arrangeMode == ArrangeMode::Order && !m_isEnemyMode;
    if (isOrdering) SetOrder(index);
    SelectUnit(index, !isOrdering);
}

void ArenaBattleController::OnTabChanged() {
    auto* const tabs = object().GetInChildren<ZorvikTabButtons>(true);
    if (!tabs) return;
    const auto& buttons = tabs->buttons();
    const auto chosen = std::ranges::find_if(
        buttons, [tabs](const engine::Ref<ZorvikButton>& each) { return each == tabs->selected(); });
    m_arrangeMode = ArrangeMode{static_cast<int>(chosen - buttons.begin())};
    UpdateUI();
}

void ArenaBattleController::OnRefreshButton() {
    for (ArrangeUnitInfo& hero : m_ownArrangeInfo) {
        hero.order = -1;
        TakeOff(hero);
    }
    if (auto* const tabs = object().GetInChildren<ZorvikTabButtons>(true))
        tabs->SelectTab(ToInt(ArrangeMode::Arrange));
    SelectUnit(-1, true);
}

// Places the remaining heroes from the top row down, each in the column that suits his preset.
void ArenaBattleController::OnAutoArrangeButton() {
    std::set<int> freeRows;
    int leftmost = std::numeric_limits<int>::max();
    // The first place of each row is in its first column.
    for (const auto& [place, slot] : TheBattle().spawnInfos)
        if (freeRows.insert(slot.spawnPos.y).second) leftmost = std::min(leftmost, slot.spawnPos.x);
    for (const ArrangeUnitInfo& hero : m_ownArrangeInfo)
        if (hero.gridPos) freeRows.erase(hero.gridPos->y);
    for (int i = 0; i < static_cast<int>(m_ownArrangeInfo.size()); ++i) {
        const ArrangeUnitInfo& hero = m_ownArrangeInfo[static_cast<std::size_t>(i)];
        const ArenaPreset* const preset = Rows<ArenaPreset>()[hero.userArenaUnit->presetId];
        const auto slotIn = [&](int row) {
            return preset ? SlotAt({leftmost + preset->autoPosition, row}) : nullptr;
        };
        const auto row = hero.gridPos ? freeRows.end() : std::ranges::find_if(freeRows, slotIn);
        if (row != freeRows.end()) {
            DeployUnit(i, *slotIn(*row));
            freeRows.erase(row);
        }
        if (hero.order < 0) SetOrder(i);
    }
    UpdateUI();
}

// ---- The panel

void ArenaBattleController::UpdateUI() {
    const engine::Object* const panel = object().Find("Panel");
    if (!panel) return;
    const engine::Object* const faces = panel->Find("Faces");
    const Party& party = arrangeInfo();
    for (int i = 0; faces && i < faces->childCount(); ++i) {
        engine::Object& face = *faces->Child(i);
        const auto* const hero = At(party, i);
        face.SetActive(hero != nullptr);
        if (!hero) continue;
        Util::SetUITexture(face.Find("Face"), SpritesLib::GetFaceTextureByUnitIdAndSkinItemId(
                                                  hero->userUnit->id, hero->userUnit->skinItemId));
        Util::SetObjectVisible(face.Find("Deployed"), hero->gridPos.has_value());
        Util::SetObjectVisible(face.Find("Number"), hero->order >= 0);
        Util::SetUILabel(face.Find("Number"), {"{0}", hero->order + 1});
        Util::SetObjectVisible(face.Find("Select"), i == m_selectedIdx);
    }
    for (const char* const name : {"BtnRefresh", "BtnAutoArrange", "Tabs/Arrange", "Tabs/Order"})
        Util::SetButtonEnable(panel->Find(name), !m_isEnemyMode);
    const ArrangeUnitInfo* const hero = selected();
    const bool isPlacing = hero && !m_isEnemyMode && m_arrangeMode == ArrangeMode::Arrange;
    const Unit* const row = hero ? Rows<Unit>()[hero->userUnit->id] : nullptr;
    Util::SetObjectVisible(panel->Find("Desc"), isPlacing && row);
    if (row) Util::SetUILabel(panel->Find("Desc/Label"), {"{0}을(를) 배치합니다.", row->name});
    UpdateDetail();
    UpdateSlots();
}

void ArenaBattleController::UpdateSlots() {
    for (const engine::Ref<ReconSlot>& mark : std::exchange(m_marks, {}))
        if (mark) mark->object().Destroy();
    engine::Object& ground = BattleMapController::instance()->object();
    const ArrangeUnitInfo* const chosen = m_isEnemyMode ? nullptr : selected();
    const bool canPlace = !m_isEnemyMode && m_arrangeMode == ArrangeMode::Arrange;
    for (const auto& [place, slot] : TheBattle().spawnInfos) {
        const auto inRow = std::ranges::find_if(m_ownArrangeInfo, [&slot = slot](const auto& each) {
            return each.gridPos && each.gridPos->y == slot.spawnPos.y;
        });
        const auto* const hero = inRow == m_ownArrangeInfo.end() ? nullptr : &*inRow;
        const bool standsHere = hero && hero->gridPos == slot.spawnPos;
        const bool isFree = !hero || (hero == chosen && !standsHere);
        ReconSlot* const mark = ReconSlot::Create(
            ground, standsHere && hero == chosen ? UnitSide::ALLY : UnitSide::ENEMY, 0, slot.spawnPos);
        if (!mark) return;
        m_marks.emplace_back(mark);
        if (isFree ? !canPlace : hero != chosen) mark->SetDim();
        if (isFree && canPlace && chosen && !chosen->gridPos) mark->Twinkle();
        if (standsHere) mark->ShowNumber(hero->order + 1);
    }
    for (const ArrangeUnitInfo& enemy : m_enemyArrangeInfo)
        if (ReconSlot* const mark = ReconSlot::Create(ground, UnitSide::ENEMY, 0, *enemy.gridPos)) {
            m_marks.emplace_back(mark);
            mark->ShowNumber(enemy.order + 1, Util::ToColor(engine::Rgba(0, 157, 255)));
            mark->HideTile();
        }
}

// The order in which passives are shown: treasures first, then the run's passives, then those of synergy,
// class and bonds.
static int WeightOf(const std::shared_ptr<SpActionBase>& passive) {
    static constexpr Origin rising[] = {Origin::Relation,      Origin::Job,         Origin::Synergy,
                                        Origin::Arena,         Origin::KitTreasure, Origin::ArmorTreasure,
                                        Origin::WeaponTreasure};
    const auto found = std::ranges::find(rising, passive->origin());
    return found == std::end(rising) ? 0 : static_cast<int>(found - rising) + 1;
}
static void ShowPassives(const engine::Object* icons, const UserUnit& hero) {
    auto passives = hero.spActions();
    std::ranges::stable_sort(passives, std::greater(), WeightOf);
    std::set<Text> shown;
    int count = 0;
    for (const auto& passive : passives) {
        const int id = passive->overridedId();
        if (!icons || count >= icons->childCount()) break;
        if (!shown.insert(Util::GetPassiveIcon(id, passive->spActionValue())).second) continue;
        if (auto* const icon = icons->Child(count)->GetInChildren<PassiveUI>(true)) {
            icons->Child(count++)->SetActive(true);
            ArenaUtil::ShowPassive(*icon, id, passive->spActionValue());
        }
    }
    for (; icons && count < icons->childCount(); ++count) icons->Child(count)->SetActive(false);
}

void ArenaBattleController::UpdateDetail() {
    engine::Object* const detail = object().Find("Panel/Detail");
    const ArrangeUnitInfo* const chosen = selected();
    Util::SetObjectVisible(detail, chosen != nullptr);
    const Unit* const row = chosen ? Rows<Unit>()[chosen->userUnit->id] : nullptr;
    if (!detail || !row) return;
    const UserUnit& hero = *chosen->userUnit;
    const JobType* const job = Rows<JobType>()[row->jobType];
    using enum EnumData::UnitResType;
    Util::SetUILabel(detail->Find("Name"), row->name);
    Util::SetUILabel(detail->Find("Job"), job ? job->name : Text());
    Util::SetUILabel(detail->Find("Hp"), {"{0}/{1}", hero.res()[HP], hero.maxRes()[HP]});
    const EnumData::UnitResType own{hero.resourceType()};
    Util::SetUILabel(detail->Find("Mp"), {"{0}/{1}", hero.res()[own], hero.maxRes()[own]});
    Util::SetUISpriteColor(detail->Find("MpBar"),
                           Util::ToColor(own == EP ? engine::Rgba(240, 204, 0) : engine::Rgba(0, 106, 194)));
    using enum UserUnit::EquipSlot;
    for (const auto& [name, slot] :
         {std::pair("Weapon", WeaponTreasure), {"Armor", ArmorTreasure}, {"Kit", KitTreasure}}) {
        const engine::Object* const place = detail->Find(name);
        auto* const icon = place ? place->GetInChildren<ItemUI>(true) : nullptr;
        if (!icon) continue;
        icon->SetUserItem(hero.GetEquippedEquipment(slot));
        icon->OnClickNoCheckValidHandler = {this, [this](ItemUI&) { OnUnitInfoButton(); }};
    }
    ShowPassives(detail->Find("Passives"), hero);
    const Tile* const tile =
        chosen->gridPos && chosen->unit ? Rows<Tile>()[chosen->unit->GetTileId()] : nullptr;
    Util::SetObjectVisible(detail->Find("Tile"), tile != nullptr);
    if (!tile) return;
    const int defence = chosen->unit->GetTileJobDefenese();
    Util::SetUILabel(detail->Find("Tile/Name"), Util::GetTileAttrColor(defence), tile->name);
    Util::SetUILabel(detail->Find("Tile/Value"), Util::GetTileAttrColor(defence), {"{0}%", defence});
}

void ArenaBattleController::OnUnitInfoButton() {
    const ArrangeUnitInfo* const hero = selected();
    if (hero && hero->gridPos && hero->unit)
        UnitAbilityPopup::Show(*hero->unit);
    else if (hero)  // heroes without a place have no unit yet
        PanelUnitTreeInfo::ShowPopup(hero->userUnit);
}

// ---- Starting the battle

void ArenaBattleController::Refuse(const char* reason, ArrangeMode tab) {
    PanelPopup1BtnConfirm::ShowPopup("전투 시작 불가", reason);
    SetEnemyMode(false);
    if (auto* const tabs = object().GetInChildren<ZorvikTabButtons>(true)) tabs->SelectTab(ToInt(tab));
}

void ArenaBattleController::OnGoBattleButton() {
    if (!std::ranges::all_of(m_ownArrangeInfo, [](const auto& hero) { return hero.gridPos.has_value(); }))
        return Refuse("모든 장수를 배치해야 합니다.", ArrangeMode::Arrange);
    if (!std::ranges::all_of(m_ownArrangeInfo, [](const auto& hero) { return hero.order >= 0; }))
        return Refuse("모든 장수의 순서를 설정해야 합니다.", ArrangeMode::Order);
    if (!m_question.IsRunning()) m_question = StartRoutine(AskAndStart());
}
engine::Routine ArenaBattleController::AskAndStart() {
    if (co_await PopupQuestion::Ask(
            {.title = "전투 시작", .text = "모든 설정을 마치고 전투를 시작합니다.", .yes = "시작"}))
        StartBattle();
}

// Records where the unit starts, for scripts that send units back there.
static void RecordStart(const UnitData& unit) {
    using enum UnitData::SpecificCount;
    for (const auto& [count, value] : {std::pair(StartPosX, unit.gridPos().x),
                                       {StartPosY, unit.gridPos().y},
                                       {StartDir, static_cast<int>(unit.faceDirection)}})
        std::make_shared<EffectUnitSpecificCount>(
            count, unit, value - unit.specificCounts[static_cast<std::size_t>(count)])
            ->Apply();
}

void ArenaBattleController::StartBattle() {
    SelectUnit(-1, true);
    SceneDataPipe& battle = TheBattle();
    battle.pickedUnitSrls.Clear();
    std::map<int, UnitData*> bySlot;
    for (const ArrangeUnitInfo& hero : m_ownArrangeInfo)
        if (const SlotInfo* const slot = hero.gridPos ? SlotAt(*hero.gridPos) : nullptr) {
            battle.PickUnit(hero.userArenaUnit->srl, hero.userUnit->id, false, slot->bfIndex, hero.order);
            bySlot[slot->bfIndex] = hero.unit;
        }
    // The picked heroes have to come first, as in a continued battle, where the map's script places them
    // first.
    const auto ordered = bySlot | std::views::values;
    TroopMan::instance().JoinAnew({ordered.begin(), ordered.end()});
    MapLoader::instance().RecallDoubles();
    for (const UnitSide side : {UnitSide::OWN, UnitSide::ENEMY})
        for (const UnitData* const unit : TroopMan::instance().GetUnitsBySide(side)) RecordStart(*unit);
    for (const engine::Ref<ReconSlot>& mark : std::exchange(m_marks, {}))
        if (mark) mark->object().Destroy();
    TakeBackPreview();
    BattleInput::instance().onArranging = nullptr;
    Turns().OnBattleStart.Add({this, &ArenaBattleController::ApplyPassiveEffect});
    Turns().SetControlStatus(ControlStatus::IDLE);
    ShowTurnInfo(true);
    setVisible(false);
}
void ArenaBattleController::ShowTurnInfo(bool isShown) const {
    Util::SetObjectVisible(object().parent()->Find("TurnInfo"), isShown);
}

// ---- Passives of the run

void ArenaBattleController::GivePreview() {
    TakeBackPreview();
    const ArenaStage* const stage = StageNow();
    if (!stage) return;
    for (const auto& [party, side] :
         {std::pair(&m_ownArrangeInfo, UnitSide::OWN), {&m_enemyArrangeInfo, UnitSide::ENEMY}})
        for (const ArrangeUnitInfo& hero : *party) ApplyGlobalPassive(*hero.userUnit, side, *stage, nullptr);
    InitSynergy(false);
    for (const Party* const party : {&m_ownArrangeInfo, &m_enemyArrangeInfo})
        for (const ArrangeUnitInfo& hero : *party) hero.userUnit->SetStat(true);
}
void ArenaBattleController::TakeBackPreview() {
    for (const auto& [hero, passive] : std::exchange(m_tempPassives, {})) hero->RemoveSpAction(passive.get());
}

void ArenaBattleController::Give(UserUnit& hero, int passiveListId, Origin origin, UnitData* unit) {
    const ArenaPassiveList* const row = Rows<ArenaPassiveList>()[passiveListId];
    if (!row) return;
    if (unit) {
        std::make_shared<EffectGiveSpActionExp>(
            *unit, *unit,
            EffectGiveSpAction::Gift{
                .id = EnumData::spAction{row->passive}, .value = row->value, .origin = origin},
            EffectGiveSpActionExp::Terms{.triggerRateValue = row->triggerRateValue,
                                         .conditionVal1 = row->conditionVal.Get(0, -1),
                                         .conditionVal2 = row->conditionVal.Get(1, -1),
                                         .setStat = true})
            ->Apply();
    } else if (auto passive = SpActionBase::CreateFromArenaPassiveList(hero, passiveListId, origin)) {
        hero.AddSpAction(passive);
        m_tempPassives.emplace_back(&hero, std::move(passive));
    }
}

void ArenaBattleController::ApplyGlobalPassive(UserUnit& hero, UnitSide side, const ArenaStage& stage,
                                               UnitData* unit) {
    using enum EnumData::ArenaGloalPassiveType;
    for (int i = 0; i < std::min(stage.globalPassive.size(), stage.globalPassiveType.size()); ++i) {
        const EnumData::ArenaGloalPassiveType type{stage.globalPassiveType[i]};
        const bool isForOthers =
            (type == Enemy && side == UnitSide::OWN) || (type == Own && side == UnitSide::ENEMY);
        if (!isForOthers) Give(hero, stage.globalPassive[i], Origin::Arena, unit);
    }
}

void ArenaBattleController::InitSynergy(bool isBattle) {
    const std::vector<UserUnit*> heroes = TheBattle().GetPickedUserUnits();
    for (const ArenaSynergyList* const synergy : ArenaUtil::GetPickedSynergies())
        for (UserUnit* const hero : heroes) {
            if (!ArenaUtil::CheckApplySynergy(*hero, *synergy)) continue;
            UnitData* const unit =
                isBattle ? TroopMan::instance().GetUnitID2Unit(hero->id, "", UnitSide::OWN) : nullptr;
            if (isBattle && !unit) continue;
            for (const int passive : synergy->passive) Give(*hero, passive, Origin::Synergy, unit);
        }
}

void ArenaBattleController::ApplyPassiveEffect() {
    Turns().OnBattleStart.Remove({this, &ArenaBattleController::ApplyPassiveEffect});
    if (const ArenaStage* const stage = StageNow())
        for (UnitData* const unit : TroopMan::instance().allUnitData())
            ApplyGlobalPassive(unit->userUnit(), unit->unitSide(), *stage, unit);
    InitSynergy(true);
}
