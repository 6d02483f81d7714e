/*
 * Replaces fighting units of a brawl with waiting ones, on a player's choice or after a death, and
 * ends the protection of the supporting unit when its turns are over. The match record keeps a
 * state for each picked unit, and a replacement changes these states together with the units'
 * tiles and visibility. A chosen one is sent as a control by the first UnitTagAction and carried
 * out by the second; UnitAutoTagAction acts directly on a fallen unit. Both leave the replaced
 * unit in Queue_Rest until FinishQueueRest turns it back to Queue.
 */
#include "pvp/brawl/brawl_tags.h"

#include "battle/battle_timer.h"
#include "battle/field/map_common_func.h"
#include "battle/flow/control_flow.h"
#include "battle/flow/unit_turn_order.h"
#include "battle/rules/range_shape.h"
#include "battle/rules/units_on_grid.h"
#include "battle/show/unit_view.h"
#include "battle/units/troop_man.h"
#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "core/looks/prefabs_lib.h"
#include "pvp/brawl/brawl_screens.h"
#include "pvp/competition/competition_manager.h"
#include "pvp/multiplay/battle_play_data.h"
#include "pvp/multiplay/battle_play_manager.h"
#include "pvp/multiplay/multiplay_manager.h"
#include "ui/construction.h"
#include "ui/effects.h"
#include "ui/popups/panel_popup_center_text.h"

using BattlePlay::BattleUnit;
using BattlePlay::BattleUser;
using EnumData::Brawl_Unit_State;
using Banner = PopupBrawlTagDirection;

static BattleUser* UserOf(const UnitData& unit) {
    return MatchRecord() ? (*MatchRecord())[unit.uid()] : nullptr;
}
// Queue_Rest is left out: a unit that was just replaced can't be chosen again before
// FinishQueueRest. IsInQueue does count it.
static bool IsWaiting(const BattleUnit& unit) {
    return unit.brawlUnitState == Brawl_Unit_State::Queue_Hide ||
           unit.brawlUnitState == Brawl_Unit_State::Queue;
}

BattleUser* BrawlTags::host() { return MatchRecord() ? MatchRecord()->host() : nullptr; }

bool BrawlTags::IsLeader(const UnitData& unit) {
    const BattleUser* const user = UserOf(unit);
    return user && user->supportUnitId == unit.unitId();
}
bool BrawlTags::CanBeChanged(const UnitData& unit) {
    return TheBattle().isCompetitionBrawlMode() && UserOf(unit) &&
           !(IsLeader(unit) && unit.userUnit().isNonAggressionUnit());
}
// m_tagging stays set until FinishQueueRest, so a newcomer that owns the turn can't be replaced at
// once by yet another unit.
bool BrawlTags::IsTagActive() {
    return taggingUnitData() == nullptr || taggingUnitData() != UnitTurns().unitTurnOwner();
}

// ---- Replacements that players choose

void BrawlTags::UnitTagAction(int waitingUnitId) {
    UnitData* const fighting = UnitTurns().unitTurnOwner();
    UnitData* const waiting = TroopMan::instance().GetUnitID2Unit(waitingUnitId, "", Zorvik::UnitSide::OWN);
    if (!fighting || !waiting || fighting->isDead()) return;
    // While an enemy unit has the turn the sides differ, so no control is sent and the player gets
    // a message instead.
    if (fighting->unitSide() == waiting->unitSide() &&
        BattlePlayManager::instance().EmitControl(BattlePlay::ControlType::UnitTag,
                                                  {.unit = *fighting, .target = waiting}))
        return;
    const BattleTimer* const clock = BattleTimer::Shown();
    const bool isEarly = clock && clock->competitionOpponentWait();
    PanelPopupCenterText::Show(isEarly ? "상대방을 기다리고 있습니다." : "대상이 잘못 지정되었습니다.", 1.6f);
}

const char* BrawlTags::UnitTagAction(UnitData& fighting, UnitData* waiting) {
    BattleUser* const user = UserOf(fighting);
    BattleUnit* const leaving = user ? user->GetBattleUnit(fighting.unitId()) : nullptr;
    BattleUnit* const coming = user && waiting ? user->GetBattleUnit(waiting->unitId()) : nullptr;
    // The lookup in user goes by unitId alone, so an opponent's unit with the same id would be
    // found too; comparing the uids rules it out.
    if (!leaving || !coming || waiting->uid() != fighting.uid() || waiting->isDead() || !IsWaiting(*coming))
        return "nobody like that waits";
    if (!CanBeChanged(fighting) || fighting.isCompleteMove() || !IsTagActive())
        return "the unit can't be changed now";
    // The checks come before the first change, so a refused replacement leaves states and places
    // as they were.
    SwapPlaces(fighting, *waiting);
    leaving->brawlUnitState = Brawl_Unit_State::Queue_Rest;
    coming->brawlUnitState = Brawl_Unit_State::Fight;
    m_tagging = waiting;
    Banner::Show(fighting, Banner::Type::Out);
    Banner::Show(*waiting, Banner::Type::In);
    if (fighting.unitSide() == Zorvik::UnitSide::OWN)
        ++Competition().achievementValues[EnumData::AchievementCheckType::COMPETITION_TAG_COUNT_VICTORY];
    Turns().UnitActionCompleted(fighting);
    return nullptr;
}

// The leaving unit is hidden on the tile where the other one has waited.
void BrawlTags::SwapPlaces(UnitData& leaving, UnitData& coming) {
    // Places and death are read before anything moves, since the calls below overwrite the places.
    // With a living fighter on (3, 4) and the waiting unit on (0, 0), the fighter ends hidden on
    // (0, 0) and the newcomer on (3, 4).
    const IntVector2 place = leaving.gridPos(), hidden = coming.gridPos();
    const bool isDead = leaving.isDead();
    leaving.SetHiddenByEvent(true);
    leaving.SetGridPos(hidden);
    // A living unit hands over its exact tile. For a fallen one the tile is looked up from its
    // place and the newcomer's job type, so the newcomer may stand elsewhere. The leaving unit has
    // already been moved off by then.
    coming.SetGridPos(isDead ? MapCommonFunc::GetSettableGridPosAsJobType(place, coming.userUnit().jobType())
                             : place);
    coming.spawnGridPos = leaving.spawnGridPos;
    coming.SetHiddenByEvent(false);
    if (coming.figure)
        Util::ShowEffect("FX_BrawlUnitChange", "FX_BrawlUnitChange", nullptr,
                         coming.figure->object().position().xy());
}

// ---- Automatic replacements

static bool WillAutoTag(const BattleUser& user) {
    // While the supporter is protected, a fallen unit is replaced whenever the queue isn't empty.
    // Later the supporter counts as a fighter: with a limit of three, the first of four to fall
    // isn't replaced, as three still live, but the second is, as only two do.
    const auto support = user.GetUserUnit(user.supportUnitId);
    if (user.queueUnits.empty()) return false;
    if (support && support->isNonAggressionUnit()) return true;
    constexpr int fighters = ClientConst::competitionBrawlGoingToWarCnt;
    return std::ranges::count_if(user.pickedUnits, [](const BattleUnit& unit) {
               const bool fights = unit.brawlUnitState == Brawl_Unit_State::Fight ||
                                   unit.brawlUnitState == Brawl_Unit_State::Support;
               return fights && unit.hero->isAlive();
           }) < fighters;
}

UnitData* BrawlTags::UnitAutoTagAction(UnitData& dead) {
    BattleUser* const user = UserOf(dead);
    BattleUnit* const leaving = user ? user->GetBattleUnit(dead.unitId()) : nullptr;
    if (!dead.isDead() || !leaving || !WillAutoTag(*user)) return nullptr;
    // The first living unit in the queue's order comes, without a random choice, so clients with
    // the same queue agree. m_tagging isn't set, so this doesn't use up the replacement that a
    // player can choose.
    for (const int unitId : user->queueUnits) {
        UnitData* const waiting = TroopMan::instance().GetUnitID2Unit(unitId, "", dead.unitSide());
        if (!waiting || waiting->isDead()) continue;
        SwapPlaces(dead, *waiting);
        // The fallen unit rests like a replaced one and later turns to Queue, so it is the isDead
        // tests here and in UnitTagAction that keep it from coming back.
        leaving->brawlUnitState = Brawl_Unit_State::Queue_Rest;
        user->GetBattleUnit(unitId)->brawlUnitState = Brawl_Unit_State::Fight;
        Banner::Show(dead, Banner::Type::Retreat);
        Banner::Show(*waiting, Banner::Type::In);
        return waiting;
    }
    return nullptr;
}

void BrawlTags::SetAutoTagUnitDatas(const std::vector<UnitData*>& units) {
    for (const UnitData* const unit : units)
        for (UnitData* const enemy : UnitCommonFunc::EnemiesAround(*unit)) {
            if (enemy->IsDead() || enemy->userUnit().isNonAggressionUnit()) continue;
            const IntVector2 to = UnitMetaData::GetPushAndPullDestGridPos(*unit, *enemy, false);
            if (to == enemy->gridPos()) continue;
            enemy->SetGridPos(to);
            // The tile is already final here; only the figure stays behind and then catches up. An
            // enemy without a figure gives a null cast and is just moved.
            if (auto* const view = dynamic_cast<UnitView*>(enemy->figure.get())) {
                view->StayBehind();
                view->StartRoutine(view->CatchUp());
            }
        }
}

bool BrawlTags::IsInQueue(const UnitData& unit) {
    using enum Brawl_Unit_State;
    const BattleUser* const user = UserOf(unit);
    const auto state = user ? user->GetBrawlUnitState(unit.unitId()) : Fight;
    return state != Fight && state != Support;
}
bool BrawlTags::IsResting(const UnitData& unit) {
    const BattleUser* const user = UserOf(unit);
    return user && user->GetBrawlUnitState(unit.unitId()) == Brawl_Unit_State::Queue_Rest;
}
void BrawlTags::NoteReplacement(const UnitData& unit, const UnitData& replacement) {
    if (BattleUser* const user = UserOf(unit)) user->UnitTag(unit.unitId(), replacement.unitId());
}

void BrawlTags::FinishQueueRest() {
    // Cleared before the return, so it is reset even without a match. The event comes after the
    // loop, when no unit of the record rests any more.
    m_tagging = nullptr;
    if (!MatchRecord()) return;
    for (BattleUser& user : MatchRecord()->users())
        for (BattleUnit& unit : user.pickedUnits)
            if (unit.brawlUnitState == Brawl_Unit_State::Queue_Rest)
                unit.brawlUnitState = Brawl_Unit_State::Queue;
    OnFinishQueueRest.Raise();
}

// ---- The supporting unit

static UnitData* SupportOf(const BattleUser& user) {
    for (UnitData* const unit : TroopMan::instance().allUnitData())
        if (unit->uid() == user.uid && unit->unitId() == user.supportUnitId) return unit;
    return nullptr;
}
// Shows a mark on the supporting unit as long as nobody can attack it.
static void Mark(const UnitData& unit, bool isMarked) {
    constexpr std::string_view name = ClientConst::competitionBrawlSupportUnitEffectName;
    if (!unit.figure) return;
    engine::Object* const mark = unit.figure->object().Find(name);
    if (mark && !isMarked) mark->Destroy();
    if (!mark && isMarked)
        Util::InstantiateOn(PrefabsLib::brawlSupportUnitEffect(), &unit.figure->object(),
                            {.preserveLocalPosition = true, .targetName = name});
}

void BrawlTags::Prepare(UnitData& unit) {
    BattleUser* const user = UserOf(unit);
    const BattleUnit* const picked = user ? user->GetBattleUnit(unit.unitId()) : nullptr;
    if (!picked) return;
    if (IsWaiting(*picked)) unit.SetHiddenByEvent(true);
    if (picked->brawlUnitState == Brawl_Unit_State::Support)
        unit.userUnit().AddSpAction(ToInt(EnumData::spAction::NONAGGRESSION), 0, SpActionBase::Origin::Event);
}

void BrawlTags::CheckReleaseNonAggression() {
    // With a release constant of 4 this is 2: the peace holds while currentTurn is 2 or less and
    // ends at 3, which is the fourth turn if turns count from 0.
    constexpr int lastTurnOfPeace = ClientConst::competitionBrawlSupportNonAggressionRelease - 2;
    if (!MatchRecord()) return;
    runningBattle.hasQueuedUnits = host() && host()->GetQueueUnitCount() > 0;
    for (BattleUser& user : MatchRecord()->users()) {
        BattleUnit* const support = user.GetBattleUnit(user.supportUnitId);
        const UnitData* const unit = SupportOf(user);
        // The release below sets the state to Fight, so a supporter is released once and skipped
        // from then on. Mark runs before the test of isPeace so that the releasing pass also
        // removes the mark.
        if (!support || !unit || support->brawlUnitState != Brawl_Unit_State::Support) continue;
        const bool isPeace = runningBattle.currentTurn <= lastTurnOfPeace;
        Mark(*unit, isPeace);
        if (isPeace) continue;
        support->brawlUnitState = Brawl_Unit_State::Fight;
        unit->userUnit().RemoveSpAction(unit->Get(EnumData::spAction::NONAGGRESSION));
    }
}
