/*
 * Keeps the picked defenders of a field in m_picked, and their figures on the map in step with
 * them. PickInitialUnits copies the stored groups, Prepare makes the controller the current one,
 * and Arrange reads the places from the map's script and puts the defenders there. A single hero
 * goes through a small cycle: ReadyArrangeUnit or MoveUnitArrange takes him in hand, TryPlace
 * moves his figure, and CompleteArrangeUnit or CancelMoveUnitArrange ends it; trying a place
 * leaves m_picked as it is. The last part compares the picks with what the server holds, to find
 * out what to ask the player.
 */
#include "pvp/battlefield/battle_field_defence_controller.h"

#include "battle/field/map_loader.h"
#include "battle/rules/units_on_grid.h"
#include "battle/units/troop_man.h"
#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "core/texts/number_util.h"
#include "data/tables/battle_fields.h"
#include "data/tables/battle_maps.h"
#include "data/tables/jobs.h"
#include "player/my_user_data.h"
#include "player/units/user_units.h"
#include "pvp/battlefield/battle_field_controller.h"
#include "script/commands/placements.h"
#include "script/event_scenario.h"
#include "ui/popups/panel_popup_center_text.h"
#include "world/map/world_map_control_flow.h"

static const BattleField* Field() { return Rows<BattleField>()[ActingFieldId()]; }

// ---- The current controller

BattleFieldDefenceController::~BattleFieldDefenceController() {
    if (ms_current == this) ms_current = nullptr;
}
BattleFieldDefenceController* BattleFieldDefenceController::currentController() {
    using enum EnumData::BattleMode;
    const auto mode = TheBattle().battleMode();
    // A controller can stay registered after the battle has changed to another mode; then there is
    // none for the callers.
    return mode == BattleFieldDefenseDeck || mode == GuildSiegeWarDefenceDeck ? ms_current : nullptr;
}
void BattleFieldDefenceController::Prepare() {
    // An old registration ends first: a repeated Prepare does not add the callback twice, and
    // another controller stops listening. Release keeps m_picked, so heroes can be picked before
    // this call.
    Release();
    if (ms_current) ms_current->Release();
    ms_current = this;
    Mine().units->deserializeCallback.Add({this, &BattleFieldDefenceController::OnUnitsChanged});
}
void BattleFieldDefenceController::Release() {
    if (ms_current != this) return;
    ms_current = nullptr;
    Mine().units->deserializeCallback.Remove({this, &BattleFieldDefenceController::OnUnitsChanged});
    m_controlMode = DefenseMode::None;
    m_arrangedUnitId = 0;
    m_moveUnitData = nullptr;
    m_triedPlace = m_liftedFrom = {};
}

// Defenders always wear what their heroes wear, so they follow every change of the heroes.
void BattleFieldDefenceController::OnUnitsChanged() {
    for (auto& [group, defenders] : m_picked)
        for (const Defender& defender : defenders) defender->UpdateTreasures();
    onUpdatePickedUnitIdsCallback.Raise();
}

int BattleFieldDefenceController::battleMap() const { return Field() ? Field()->battleMap : 0; }
LocalizedText BattleFieldDefenceController::title() const {
    const BattleMap* const ground = Rows<BattleMap>()[battleMap()];
    return ground ? ground->name : Text();
}

std::vector<UnitData*> BattleFieldDefenceController::Arrange(const EventScenes& script) {
    std::vector<UnitData*> soldiers;
    m_places.clear();
    m_areaLabels.clear();
    defenseGroupUnitMax.Clear();
    std::vector<IntVector2> guarded;
    // Tiles on which the script puts a guard are no places for heroes, so they are collected
    // before the areas are read.
    for (const EnemyCmd* const guard : EventScenario::Find<EnemyCmd>(script, 0))
        guarded.push_back(guard->position);
    for (const DefenceAreaCmd* const area : EventScenario::Find<DefenceAreaCmd>(script, 0)) {
        if (area->bfGroup == ToInt(EnumData::BattleFieldAreaType::SoldierArea)) {
            // The soldiers' area gets its troops from a deck; it adds no places and no limit for
            // heroes.
            soldiers = area->PlaceSoldiers(
                Mine(), Mine().battleFieldDefenseGroups->GetDefenseSoldierDeckId(ActingFieldId()),
                Zorvik::UnitSide::OWN);
            continue;
        }
        defenseGroupUnitMax[area->bfGroup] = area->bfMaxCount;
        AddPlaces(area->rect, {.gridPos = {}, .group = area->bfGroup, .direction = area->direction}, guarded);
        // The label belongs to the tile one row before the area's first: an area at (4, 7) gets it
        // at (4, 6).
        m_areaLabels.push_back({area->bfGroup, {area->rect.x, area->rect.y - 1}});
    }
    // Has to follow the loop above, since PlaceOf needs the full list of places. The condition for
    // erase_if also does the work of putting the defenders who stay on the map.
    for (auto& [group, defenders] : m_picked)
        std::erase_if(defenders, [&, group = group](const Defender& defender) {
            const auto hero = GetUserUnitFromID(defender->unitId);
            const Place place = PlaceOf(group, defender->pos);
            if (hero && place) PutOnMap(*hero, *place);
            // The map's places or the player's heroes have changed, so this defender is dropped.
            return !hero || !place;
        });
    onUpdatePickedUnitIdsCallback.Raise();
    return soldiers;
}

engine::RoutineOf<bool> BattleFieldDefenceController::Save() {
    return BattleFieldController::instance().SetBattleFieldDefenseUnits();
}

std::string BattleFieldDefenceController::SerializeGroup(int group) const {
    JsonWriter writer;
    writer.BeginArray();
    // Positions count within an area and are not tiles, so stored defenders move along when the
    // script moves their area.
    for (const Defender& defender : m_picked.Get(group)) {
        writer.BeginObject();
        writer.Write("p", defender->pos);
        writer.Write("u", defender->unitId);
        writer.Write("w", defender->weaponTreasure);
        writer.Write("a", defender->armorTreasure);
        writer.Write("k", defender->kitTreasure);
        writer.EndObject();
    }
    writer.EndArray();
    return writer.text();
}

// ---- Places

void BattleFieldDefenceController::AddPlaces(const IntRect& area, DefencePlace first,
                                             std::span<const IntVector2> taken) {
    const auto canStandOn = [](IntVector2 gridPos) {
        return std::ranges::any_of(Rows<JobType>(), [&](const JobType& job) {
            return job.npcCheck != 0 && UnitCommonFunc::IsUnitMoveableGrid(gridPos, job.id);
        });
    };
    for (int position = 0; position < area.width * area.height; ++position) {
        DefencePlace place = first;
        place.position = position;
        // Counts row by row: in an area at (10, 5) that is 4 wide, position 6 is x = 10 + 6 % 4 =
        // 12 and y = 5 + 6 / 4 = 6.
        place.gridPos = {area.x + position % area.width, area.y + position / area.width};
        // A tile that is left out still uses up its number. Positions can therefore have gaps, and
        // a place keeps its number when a neighbour becomes blocked.
        if (std::ranges::count(taken, place.gridPos) == 0 && canStandOn(place.gridPos))
            m_places.push_back(place);
    }
}

BattleFieldDefenceController::Place BattleFieldDefenceController::PlaceAt(IntVector2 gridPos) const {
    const auto place = std::ranges::find(m_places, gridPos, &DefencePlace::gridPos);
    return place == m_places.end() ? Place() : *place;
}
BattleFieldDefenceController::Place BattleFieldDefenceController::PlaceOf(int group, int position) const {
    // Positions start at 0 in each area, so the group is needed to tell them apart.
    const auto place = std::ranges::find_if(
        m_places, [=](const DefencePlace& each) { return each.group == group && each.position == position; });
    return place == m_places.end() ? Place() : *place;
}
bool BattleFieldDefenceController::IsFree(const DefencePlace& place) const {
    return std::ranges::none_of(TroopMan::instance().allUnitData(), [&](const UnitData* unit) {
        // Hidden figures do not count. TakeInHand relies on this: it hides the hero, which frees
        // his own tile until TryPlace shows him again.
        return unit->isActive() && unit->gridPos() == place.gridPos;
    });
}
bool BattleFieldDefenceController::IsDefenseUnitMax(int group) const {
    // A hero in hand is still listed in the group he comes from, so he is taken off there: with a
    // limit of 3 and 3 defenders, 3 - 1 = 2 lets him go back to his group, while without a lifted
    // hero the group is full.
    const int lifted = m_liftedFrom && m_liftedFrom->group == group ? 1 : 0;
    return GetPickedDefenseUnitNum(group) - lifted >= GetDefenceGroupUnitMax(group);
}

// ---- Picked heroes

std::vector<int> BattleFieldDefenceController::pickedUnitIds() const {
    std::vector<int> unitIds;
    for (const auto& [group, defenders] : m_picked)
        for (const Defender& defender : defenders) unitIds.push_back(defender->unitId);
    return unitIds;
}
BattleFieldDefenceController::Defender BattleFieldDefenceController::GetPickedDefenseUnit(int unitId) const {
    for (const auto& [group, defenders] : m_picked)
        for (const Defender& defender : defenders)
            if (defender->unitId == unitId) return defender;
    return nullptr;
}
int BattleFieldDefenceController::GetPickedDefenseUnitNum(int group) const {
    const auto* const defenders = m_picked.Find(group);
    return defenders ? static_cast<int>(defenders->size()) : 0;
}
std::optional<int> BattleFieldDefenceController::GetBFIndex(int unitId) const {
    const std::vector<int> unitIds = pickedUnitIds();
    const auto place = std::ranges::find(unitIds, unitId);
    if (place == unitIds.end()) return {};
    // Counts through all groups: after a first group with 2 defenders the next group starts at 2.
    // Removing a hero moves up those behind him, so the index is not a lasting key.
    return static_cast<int>(place - unitIds.begin());
}
int BattleFieldDefenceController::GetDefUnitMinNum() const {
    return ClientConst::BattleFieldDefenseDeckMinCount;
}
int BattleFieldDefenceController::GetDefUnitMaxNum() const { return Field() ? Field()->defUni : 0; }

int BattleFieldDefenceController::GetPickedUnitTotalCombatPower() const {
    int power = 0;
    for (const int unitId : pickedUnitIds())
        if (const auto hero = GetUserUnitFromID(unitId)) power += hero->nonCombatPower();
    return power;
}
// The defenders on the server keep the treasures that were stored with them, even if their heroes wear others
// by now.
int BattleFieldDefenceController::CalcServerStoredDepenseGroupPower() const {
    int power = 0;
    for (const auto& group : Mine().battleFieldDefenseGroups->GetDefenseGroupsForField(ActingFieldId())) {
        if (group->isSoldierArea()) continue;
        for (const BattleFieldDefenseUnit& defender : group->ServerUnits) {
            const auto hero = GetUserUnitFromID(defender.unitId);
            if (!hero) continue;
            BattleFieldDefenseUnit now = defender;
            now.UpdateTreasures();
            if (now.HasSameItems(defender)) {
                power += hero->nonCombatPower();
                continue;
            }
            UserUnit copy;
            // Works on a copy, so the hero keeps what he wears. The stored treasures go on before
            // BelongTo, and the power is read last.
            hero->DeepCopy(copy, true);
            defender.EquipOn(copy);
            copy.BelongTo(Mine().weak_from_this());  // takes the treasures as they are now
            power += copy.nonCombatPower();
        }
    }
    return power;
}

std::vector<std::shared_ptr<UserUnit>> BattleFieldDefenceController::GetUserUnits() const {
    return {Mine().units->begin(), Mine().units->end()};
}
std::shared_ptr<UserUnit> BattleFieldDefenceController::GetUserUnitFromID(int unitId) const {
    return Mine().units->GetUserUnitFromID(unitId);
}
bool BattleFieldDefenceController::IsOtherDefenceGroupUnit(int unitId) const {
    return Mine().battleFieldDefenseGroups->IsDefenseGroup(unitId, ActingFieldId());
}
LocalizedText BattleFieldDefenceController::WhyNotPick(int unitId) const {
    // An empty text means that he can be picked. Those who are picked already pass before the
    // count of slots, as they take up no further one.
    if (IsPicked(unitId)) return {};
    if (IsOtherDefenceGroupUnit(unitId)) return "격전지 방어 부대에 사용된 장수는 선택할 수 없습니다.";
    if (GetRemainedSlotCount() <= 0)
        return "더는 배치할 수 없습니다. 다른 장수를 배치 취소시킨 뒤 부대를 선택하세요.";
    return {};
}
static bool IsAllowed(const LocalizedText& refusal, float seconds = 1) {
    if (!refusal.IsEmpty()) PanelPopupCenterText::Show(refusal, seconds);
    return refusal.IsEmpty();
}
bool BattleFieldDefenceController::TryPick(int unitId) const {
    return GetUserUnitFromID(unitId) && IsAllowed(WhyNotPick(unitId));
}

// ---- Picking all heroes at once

void BattleFieldDefenceController::PickInitialUnits() {
    m_picked.Clear();
    for (const auto& group : Mine().battleFieldDefenseGroups->GetDefenseGroupsForField(ActingFieldId())) {
        if (group->isSoldierArea()) continue;
        for (const BattleFieldDefenseUnit& stored : group->Units) {
            // A copy, so that new treasures do not change the stored group. Whether the place
            // still exists is left to Arrange.
            const auto defender = std::make_shared<BattleFieldDefenseUnit>(stored);
            defender->UpdateTreasures();
            AddDefender(group->AreaID, defender);
        }
    }
    onUpdatePickedUnitIdsCallback.Raise();
}

void BattleFieldDefenceController::UnPickAll() {
    // The figures are hidden first, because the list that leads to them is cleared afterwards.
    for (const auto& [group, defenders] : m_picked)
        for (const Defender& defender : defenders)
            if (const auto hero = GetUserUnitFromID(defender->unitId))
                if (UnitData* const unit = FindOnMap(*hero)) unit->SetActive(false);
    m_picked.Clear();
    onUpdatePickedUnitIdsCallback.Raise();
}

void BattleFieldDefenceController::SetAutoDefenceDeck() {
    std::vector<std::shared_ptr<UserUnit>> available = GetUserUnits();
    std::erase_if(available, [this](const auto& hero) {
        return !hero->persist || IsPicked(hero->id) || IsOtherDefenceGroupUnit(hero->id);
    });
    UserBattleFields::PlanDefence(ActingFieldId(), [&](const UserBattleFields::PlannedPlace& planned) {
        const Place place = PlaceOf(planned.group, planned.position);
        // Skips this place alone; the plan goes on, as another group can still have room. Asked
        // before the choice of a hero, so that a useless place takes nobody away from a later one.
        if (!place || !IsFree(*place) || IsDefenseUnitMax(planned.group) || GetRemainedSlotCount() <= 0)
            return;
        const auto hero = UserBattleFields::GetBattleFieltUnitType(available, planned.task, planned.tileId);
        if (!hero) return;
        // Taken out at once, or the next place could get the same hero.
        std::erase(available, hero);
        Picked(PutOnMap(*hero, *place), *place);
    });
}

std::vector<UserQuickBattleDeckUnit> BattleFieldDefenceController::GetPickedUnits() const {
    std::vector<UserQuickBattleDeckUnit> units;
    for (const auto& [group, defenders] : m_picked)
        for (const Defender& defender : defenders) {
            units.emplace_back(group, defender->pos, *defender);
            units.back().idx = static_cast<int>(units.size()) - 1;
        }
    return units;
}

bool BattleFieldDefenceController::PickQuickBattleDeck(const std::vector<UserQuickBattleDeckUnit>& units) {
    // An empty deck leaves the present defence alone; after this line it is given up, even if not
    // all of the deck can be placed.
    if (units.empty()) return false;
    UnPickAll();
    for (const UserQuickBattleDeckUnit& unit : units) {
        const Place place = PlaceOf(unit.areaId, unit.p);
        // TryPick stands last because it shows its refusal: heroes without a usable place are
        // skipped silently. The rest of the deck still goes on.
        if (!place || !IsFree(*place) || IsDefenseUnitMax(unit.areaId) || !TryPick(unit.unitId)) continue;
        Picked(PutOnMap(*GetUserUnitFromID(unit.unitId), *place), *place);
    }
    return true;
}

// ---- Placing a single hero

void BattleFieldDefenceController::SetArrangedUnitId(int unitId) {
    if (std::exchange(m_arrangedUnitId, unitId) != unitId) onControlModeChanged.Raise();
}

UnitData* BattleFieldDefenceController::FindOnMap(const UserUnit& hero) {
    return TroopMan::instance().GetUnitBySrl(hero.srl);
}
UnitData& BattleFieldDefenceController::PutOnMap(UserUnit& hero, const DefencePlace& place) const {
    UnitData* const known = FindOnMap(hero);
    UnitData& unit = known ? *known : BringOnMap(hero, place);
    PutOn(unit, place);
    return unit;
}
UnitData& BattleFieldDefenceController::BringOnMap(UserUnit& hero, const DefencePlace& place) const {
    return MapLoader::instance().InstantiateArrangedUnit({.unitId = hero.id,
                                                          .nick = hero.nickName,
                                                          .deployPos = place.gridPos,
                                                          .direction = place.direction,
                                                          .unitSrl = hero.srl});
}
void BattleFieldDefenceController::PutOn(UnitData& unit, const DefencePlace& place) const {
    unit.SetGridPos(place.gridPos);
    // The position within the area, unlike GetBFIndex, which counts through the picked heroes.
    unit.bfIndex = place.position;
    unit.userUnit().group = place.group;
    unit.Turn(place.direction);
    unit.SetActive(true);
}

void BattleFieldDefenceController::Picked(UnitData& unit, const DefencePlace& place) {
    BattleFieldDefenseUnit defender;
    defender.unitId = unit.unitId();
    defender.pos = place.position;
    // Reads what the hero wears, so unitId has to be set by now.
    defender.UpdateEquipment();
    AddDefender(place.group, std::make_shared<BattleFieldDefenseUnit>(defender));
    onUpdatePickedUnitIdsCallback.Raise();
}
void BattleFieldDefenceController::RemovePicked(const UnitData& unit) {
    // Searches all groups: after TryPlace the figure already carries the new group, so it cannot
    // tell where the hero is listed.
    for (auto& [group, defenders] : m_picked)
        std::erase_if(defenders, [&](const Defender& defender) { return defender->unitId == unit.unitId(); });
    onUpdatePickedUnitIdsCallback.Raise();
}

void BattleFieldDefenceController::TakeInHand(UnitData& unit, DefenseMode mode) {
    unit.SetActive(false);
    m_moveUnitData = &unit;
    // Without a tried place CompleteArrangeUnit does nothing, so a hero who is taken in hand has
    // to pass TryPlace anew.
    m_triedPlace = {};
    m_controlMode = mode;
    onControlModeChanged.Raise();
}
void BattleFieldDefenceController::PutDown() {
    m_moveUnitData = nullptr;
    m_triedPlace = m_liftedFrom = {};
    m_controlMode = DefenseMode::None;
    onControlModeChanged.Raise();
}

bool BattleFieldDefenceController::ClickArrangedUnit(const UnitData& unit) {
    if (m_controlMode != DefenseMode::None || !IsPicked(unit.unitId())) return false;
    SetArrangedUnitId(unit.unitId());
    return true;
}
void BattleFieldDefenceController::ReadyArrangeUnit() {
    const auto hero = GetUserUnitFromID(m_arrangedUnitId);
    if (!hero || !TryPick(hero->id)) return;
    // The empty place only serves to get a figure; TakeInHand hides it before a real place is
    // tried.
    TakeInHand(PutOnMap(*hero, {}), DefenseMode::ReadyArrange);
}
void BattleFieldDefenceController::MoveUnitArrange(UnitData& unit) {
    // The place he came from is noted at the first lift only. Lifted at A and tried at B, a second
    // call still keeps A, to which a cancel takes him back.
    if (m_controlMode == DefenseMode::None) m_liftedFrom = PlaceAt(unit.gridPos());
    TakeInHand(unit, m_liftedFrom ? DefenseMode::Move : DefenseMode::ReadyMove);
}
bool BattleFieldDefenceController::TryPlace(const DefencePlace& place) {
    // A taken or unfitting tile is refused without a message here; a full group is explained to
    // the player.
    if (!m_moveUnitData || !IsFree(place) || !IsFitting(place)) return false;
    if (IsDefenseUnitMax(place.group))
        return IsAllowed(
            "해당 영역에 더 배치할 수 없습니다. 다른 장수를 배치 취소시킨 뒤 진행하거나 다른 영역에 장수를 "
            "배치하세요.",
            3);
    PutOn(*m_moveUnitData, place);
    m_triedPlace = place;
    onControlModeChanged.Raise();
    return true;
}
void BattleFieldDefenceController::CompleteArrangeUnit() {
    if (!m_moveUnitData || !m_triedPlace) return;
    // A hero who was moved is still listed at his old place and would otherwise be there twice.
    if (m_liftedFrom) RemovePicked(*m_moveUnitData);
    Picked(*m_moveUnitData, *m_triedPlace);
    PutDown();
}
void BattleFieldDefenceController::CancelMoveUnitArrange() {
    if (!m_moveUnitData) return;
    // Trying places has not changed m_picked, so moving the figure back is enough. A hero who was
    // not lifted from a place is just hidden.
    if (m_liftedFrom)
        PutOn(*m_moveUnitData, *m_liftedFrom);
    else
        m_moveUnitData->SetActive(false);
    PutDown();
}
void BattleFieldDefenceController::PullOutUniArrange(UnitData& unit) {
    unit.SetActive(false);
    RemovePicked(unit);
    // Set without SetArrangedUnitId, because PutDown raises onControlModeChanged anyway.
    m_arrangedUnitId = 0;
    PutDown();
}

// ---- Changes since the last save

bool BattleFieldDefenceController::IsChangeDefenseDeck() const {
    // Looks for the stored defenders among the picks, then compares the counts to catch additions:
    // 2 stored and found but 3 picked is a change. The order within a group does not matter.
    std::size_t stored = 0;
    for (const auto& group : Mine().battleFieldDefenseGroups->GetDefenseGroupsForField(ActingFieldId())) {
        if (group->isSoldierArea()) continue;
        for (const BattleFieldDefenseUnit& defender : group->ServerUnits) {
            ++stored;
            const auto* const picked = m_picked.Find(group->AreaID);
            const auto isSame = [&](const Defender& each) {
                return each->unitId == defender.unitId && each->pos == defender.pos &&
                       each->HasSameItems(defender);
            };
            if (!picked || std::ranges::none_of(*picked, isSame)) return true;
        }
    }
    return stored != pickedUnitIds().size();
}

// A treasure can only be worn once. If a defender of another field wears it, he would lose it, and the player
// is asked first.
LocalizedText BattleFieldDefenceController::GetChangeEquippedItemDefenseUnit(bool isExiting) const {
    const UserBattleFieldDefenseGroups& stored = *Mine().battleFieldDefenseGroups;
    bool isChanged = false;
    for (const auto& [group, defenders] : m_picked)
        for (const Defender& defender : defenders) {
            const BattleFieldDefenseUnit* wearer = nullptr;
            // The first of weapon, armor and kit that a stored defender wears decides who the
            // wearer is.
            for (const std::uint64_t srl :
                 {defender->weaponTreasure, defender->armorTreasure, defender->kitTreasure})
                if (!wearer) wearer = stored.GetDefenseUnitEquippedItem(srl);
            if (wearer && wearer->unitId != defender->unitId) {
                const BattleField* const other =
                    Rows<BattleField>()[stored.GetDefenseFieldId(wearer->unitId)];
                if (other && other != Field())
                    return {
                        "{0} 방어 배치 부대가 착용하고 있는 보물을 {1} 방어 배치 부대가 착용하고 "
                        "있습니다.\n보물 착용 상태를 변경하도록 하겠습니까?",
                        other->npcName, Field() ? Field()->npcName : Text()};
                isChanged = true;
            } else if (wearer ? !wearer->HasSameItems(*defender)
                              : defender->weaponTreasure + defender->armorTreasure + defender->kitTreasure) {
                // Reached if his stored treasures differ from these, or if none of these is stored
                // with a defender and he wears at least one.
                isChanged = true;
            }
        }
    // Heroes who were merely moved, added or removed matter on leaving; otherwise the question is
    // about treasures.
    if (!isChanged && !(isExiting && IsChangeDefenseDeck())) return {};
    const int before = CalcServerStoredDepenseGroupPower(), now = GetPickedUnitTotalCombatPower();
    // Equal powers give a single number, different ones both, such as 900 -> 950.
    const std::string power =
        before == now ? Util::Commify(now) : Format("{0} -> {1}", Util::Commify(before), Util::Commify(now));
    return {isExiting ? "전투력이 변경되었습니다.\n바뀐 내용으로 변경하시겠습니까?\n방어 부대 전투력 : {0}"
                      : "보물 착용 상태를 변경하도록 하겠습니까?\n방어 부대 전투력 : {0}",
            power};
}
