/*
 * Draws the order in which units act as cards in pairs, kept in step with the battle's events.
 * UpdateUI is the full redraw: it removes cards that are no longer in the order, makes or reuses
 * the others, and marks the acting and the fallen units. m_order holds the order on show, which
 * may lag behind the real one until MoveCards slides the cards to their new places. Meanwhile
 * m_isMoving keeps redraws from shifting known cards and puts off a change of view.
 */
#include "battle/hud/panel_unit_turn_order.h"

#include "battle/flow/control_flow.h"
#include "battle/flow/unit_turn_order.h"
#include "battle/hud/watched_unit.h"
#include "battle/units/unit_data.h"
#include "core/battle/running_match.h"
#include "core/battle/scene_data_pipe.h"
#include "core/looks/prefabs_lib.h"
#include "core/scene_util.h"
#include "data/tables/units.h"
#include "engine/objects/tween.h"
#include "pvp/brawl/brawl_tags.h"
#include "pvp/user_spells/user_spell_action.h"
#include "ui/construction.h"
#include "ui/widget_util.h"
#include "ui/widgets/heroes/unit_ui.h"

COMPONENT(PanelUnitTurnOrder)

using EnumData::StatType;
using Zorvik::UnitSide;

void PanelUnitTurnOrder::Describe(engine::ComponentClass& type) {
    type.Operation("ShowNextStat", &PanelUnitTurnOrder::ShowNextStat);
    type.Operation("Toggle", &PanelUnitTurnOrder::Toggle);
}

void PanelUnitTurnOrder::OnCreated() {
    ControlFlow& turns = Turns();
    UnitTurnOrder& order = UnitTurns();
    // These events lead straight to a redraw, while a new order goes through OnOrderChanged, which
    // lets the cards slide to their places.
    for (engine::Event<>* const event :
         {&turns.OnTurnCycleCompleted, &turns.OnTurnOwnerChanged, &order.OnUnitTurnCompleted,
          &order.OnUnitTagCompleted, &turns.OnUnitActionCompleted})
        event->Add({this, &PanelUnitTurnOrder::UpdateUI});
    order.OnUpdatedUnitTurnOrder.Add({this, &PanelUnitTurnOrder::OnOrderChanged});
}

// Viewers read about the battle's units here, and get no buttons for the order.
void PanelUnitTurnOrder::OnStarted() {
    const bool isViewed = runningMatch.isReplayBattle || runningMatch.isWatchingBattle;
    Util::SetObjectVisible(object().Find("Watch"), isViewed);
    for (const char* const button : {"Title", "ToggleButton"})
        Util::SetObjectVisible(object().Find(button), !isViewed);
    if (isViewed && !m_isCompact) Toggle();
}

// A tap while the cards move is only noted, since SwitchView deletes the cards that are being
// moved. A second tap takes the wish back; OnEnabled carries out what is left of it.
void PanelUnitTurnOrder::Toggle() {
    if (m_isMoving)
        m_willToggle = !m_willToggle;
    else
        SwitchView();
}
void PanelUnitTurnOrder::SwitchView() {
    m_isCompact = !m_isCompact;
    if (!m_isCompact) m_descType = StatType::NONE;
    // The two views use different prefabs, so no card can be reused. m_cards is emptied along with
    // the objects, or Find would hand out cards of the old view.
    m_cards.clear();
    Extensions::DeleteChild(*object().Find("Order"));
    UpdateUI();
}

void PanelUnitTurnOrder::ShowNextStat() {
    if (m_isCompact || runningBattle.controlStatus == ControlStatus::USER_SPELL) return;
    // Steps through the values up to NONE and then starts again at 0; at NONE the cards show
    // names.
    m_descType = static_cast<StatType>((ToInt(m_descType) + 1) % (ToInt(StatType::NONE) + 1));
    UpdateUI();
}

static LocalizedText Describe(const UnitData& unit, StatType what) {
    const UserUnit& hero = unit.userUnit();
    switch (what) {
        case StatType::ATK:
            return std::to_string(hero.atk());
        case StatType::DEF:
            return std::to_string(hero.def());
        case StatType::INT:
            return std::to_string(hero.inte());
        case StatType::AGI:
            return std::to_string(hero.agi());
        case StatType::MOR:
            return std::to_string(hero.mor());
        case StatType::MOVE:
            return std::to_string(hero.move());
        default:
            const Unit* const row = Rows<Unit>()[unit.unitId()];
            return row ? LocalizedText(row->name) : LocalizedText();
    }
}

// ---- Places

constexpr float cardWidth = 80, pairWidth = 2 * cardWidth + 8, moving = 0.3f;

// index ^ 1 is the other place of the pair: 2 and 3 point to each other. Place 2 lies at 168 + 40
// = 208 and place 3 at 168 + 120 = 288; a unit whose partner is missing stands midway, at 248.
static engine::Vec2 PlaceOf(const UnitTurnOrder::Units& order, std::size_t index) {
    const std::size_t partner = index ^ 1;
    const bool isAlone = partner >= order.size() || !order[partner];
    const float inPair = isAlone ? 0.5f : static_cast<float>(index % 2);
    return {static_cast<float>(index / 2) * pairWidth + (inPair + 0.5f) * cardWidth, 0};
}

// How many turns the unit at this place has before it: the smaller party's units act several times.
static int TurnsBefore(const UnitTurnOrder::Units& order, std::size_t index) {
    // In the order A, B, A, C the A at place 2 has 1 turn before it. Unit and count together
    // identify a card, as the unit alone could fit several.
    const auto begin = order.begin();
    return static_cast<int>(std::count(begin, begin + static_cast<std::ptrdiff_t>(index), order[index]));
}
// Whether the turn at this place of the shown order is the one that is going on.
static bool IsActing(const UnitTurnOrder::Units& shown, std::size_t index) {
    // Compares turns, not places, because the shown order can lag behind the real one. If A is on
    // its second turn, only A's second card is marked, wherever it stands.
    const UnitTurnOrder& turns = UnitTurns();
    return shown[index] && shown[index] == turns.unitTurnOwner() &&
           TurnsBefore(shown, index) ==
               TurnsBefore(turns.unitTurnOrder, static_cast<std::size_t>(runningBattle.currentUnitIdx));
}
engine::Object* PanelUnitTurnOrder::Find(const UnitData* unit, int turn) const {
    const auto card = std::ranges::find_if(
        m_cards, [&](const Card& each) { return each.unit == unit && each.turn == turn; });
    return card == m_cards.end() ? nullptr : card->object.get();
}

engine::Object* PanelUnitTurnOrder::CardOf(const UnitData& unit, int turn, engine::Vec2 place) {
    if (engine::Object* const known = Find(&unit, turn)) {
        // While MoveCards runs, a known card keeps its position; setting it here would jump ahead
        // of the tween.
        if (!m_isMoving) known->SetLocalPosition(place);
        return known;
    }
    engine::Object* const card =
        Util::InstantiateOn(PrefabsLib::GetPrefab(m_isCompact ? "Prefabs/Battle/UnitTurnOrderSmall"
                                                              : "Prefabs/Battle/UnitTurnOrder"),
                            object().Find("Order"), {.targetName = std::to_string(unit.unitIndex)});
    if (!card) return nullptr;
    card->SetLocalPosition(place);
    if (auto* const face = card->GetInChildren<UnitUI>(true))
        face->SetUnit(unit.unitId(), unit.userUnit().skinItemId);
    Util::SetButtonClick(card->Find("Touch"),
                         {this, [this, unit = engine::Ref(const_cast<UnitData*>(&unit))] {
                              // The unit may be gone by the time its card is tapped.
                              if (!unit) return;
                              if (auto* const watched = object().GetInChildren<WatchedUnit>()) {
                                  watched->Select(*unit);
                                  ShowWatched(*watched);
                              }
                              UserSpellAction::instance().SelectUnit(*unit);
                          }});
    m_cards.push_back({&unit, turn, card});
    return card;
}

void PanelUnitTurnOrder::OnOrderChanged() {
    if (object().IsActive() && !m_isMoving) StartRoutine(MoveCards());
}
engine::Routine PanelUnitTurnOrder::MoveCards() {
    // Set before the first wait, so that further changes of the order start no second routine. The
    // order is read after that wait and so includes them.
    m_isMoving = true;
    co_await engine::Until([] {
        return runningBattle.controlStatus == ControlStatus::IDLE ||
               runningBattle.controlStatus == ControlStatus::TURN_START;
    });
    const UnitTurnOrder::Units& order = UnitTurns().unitTurnOrder;
    // Sliding needs the same number of places. With another size, or with nothing to change, the
    // routine goes on to the redraw without delay.
    if (order.size() == m_order.size() && order != ShownOrder()) {
        m_order.assign(order.begin(), order.end());
        for (std::size_t i = 0; i < order.size(); ++i)
            if (engine::Object* const card = order[i] ? Find(order[i], TurnsBefore(order, i)) : nullptr)
                engine::Tween::MoveTo(*card, PlaceOf(order, i), {.time = moving, .isLocal = true});
        co_await engine::Seconds(moving);
    }
    FinishOrderAnimation();
}
void PanelUnitTurnOrder::FinishOrderAnimation() {
    // m_isMoving has to be false before OnEnabled, as the redraw puts known cards in their places
    // only then.
    if (std::exchange(m_isMoving, false)) OnEnabled();
}
void PanelUnitTurnOrder::OnEnabled() {
    if (std::exchange(m_willToggle, false))
        SwitchView();
    else
        UpdateUI();
}

void PanelUnitTurnOrder::ShowWatched(const WatchedUnit& watched) {
    for (const Card& card : m_cards)
        if (card.object) Util::SetObjectVisible(card.object->Find("Select"), card.unit == watched.unit());
}

void PanelUnitTurnOrder::ShowPairs() {
    engine::Object* const list = object().Find("List");
    const UnitTurnOrder::Units order = ShownOrder();
    const int pairs = static_cast<int>(order.size() + 1) / 2;
    if (!list) return;
    // The current index is the fallback; the acting unit's place in the shown order wins if there
    // is one. Place 5 belongs to slot 5 / 2 = 2, which is labelled 3.
    int shown = runningBattle.currentUnitIdx;
    for (std::size_t i = 0; i < order.size(); ++i)
        if (IsActing(order, i)) shown = static_cast<int>(i);
    // Slots are added here but not removed; spare ones are hidden below. A failed creation
    // returns, since the count would not grow and the loop would not end.
    while (list->childCount() < pairs)
        if (!Util::InstantiateOn(PrefabsLib::GetPrefab("Prefabs/Battle/UnitTurnSlot"), list)) return;
    for (int i = 0; i < list->childCount(); ++i) {
        engine::Object& slot = *list->Child(i);
        const std::size_t first = static_cast<std::size_t>(i) * 2;
        slot.SetActive(i < pairs && (order[first] || (first + 1 < order.size() && order[first + 1])));
        slot.SetLocalPosition(engine::Vec2{static_cast<float>(i) * pairWidth + cardWidth, 0});
        Util::SetUILabel(slot.Find("Number"), std::to_string(i + 1));
        Util::SetObjectVisible(slot.Find("Select"), i == shown / 2);
    }
}

void PanelUnitTurnOrder::UpdateUI() {
    const UnitTurnOrder& turns = UnitTurns();
    if (!object().IsActive() || !object().Find("Order") || runningBattle.isEndBattle) return;
    Util::SetUILabel(object().Find("Title/Label"),
                     m_descType == StatType::NONE ? LocalizedText("이름")
                                                  : LocalizedText(EnumData::GetEnumDescription(m_descType)));
    // During a slide the order on show stays as it is until MoveCards takes the new one. A changed
    // number of places can't slide, so it is taken at once.
    if (!m_isMoving || m_order.size() != turns.unitTurnOrder.size())
        m_order.assign(turns.unitTurnOrder.begin(), turns.unitTurnOrder.end());
    const UnitTurnOrder::Units order = ShownOrder();
    ShowPairs();
    const bool isBrawl = TheBattle().isCompetitionBrawlMode();
    std::erase_if(m_cards, [&](const Card& card) {
        // Card turns count from 0: a unit with 2 turns has cards 0 and 1. If one turn remains, 1
        // <= 1 removes card 1, while card 0 stays.
        const bool isGone = std::ranges::count(order, card.unit) <= card.turn;
        if (isGone && card.object) card.object->Destroy();
        return isGone;
    });
    for (std::size_t i = 0; i < order.size(); ++i) {
        const UnitData* const unit = order[i];
        const engine::Object* const card =
            unit ? CardOf(*unit, TurnsBefore(order, i), PlaceOf(order, i)) : nullptr;
        if (!card) continue;
        const bool isOwnGroup = unit->unitSide() == UnitSide::OWN || unit->unitSide() == UnitSide::ALLY;
        const bool isActing = IsActing(order, i), isAlive = unit->isAlive();
        constexpr engine::Color own{0.643f, 0.024f, 0.024f, 0.588f}, enemy{0, 0.22f, 0.596f, 0.588f},
            fallen{0.5f, 0.5f, 0.5f}, acting{1, 0.894f, 0}, white;
        Util::SetUISpriteColor(card->Find("Color"), isOwnGroup ? own : enemy);
        Util::SetObjectVisible(card->Find("Color"), isAlive);
        Util::SetObjectVisible(card->Find("Focus"), isActing);
        Util::SetObjectVisible(card->Find("RetreateIcon"), !isAlive);
        Util::SetObjectVisible(card->Find("LeaderIcon"), isBrawl && BrawlTags::IsLeader(*unit));
        // The leading :: is needed because the member Describe hides the free function of that
        // name.
        Util::SetUILabel(card->Find("Desc"),
                         !isAlive   ? fallen
                         : isActing ? acting
                                    : white,
                         ::Describe(*unit, m_descType));
    }
    if (auto* const watched = object().GetInChildren<WatchedUnit>()) {
        watched->OnTurn(turns.unitTurnOwner());
        // Comes after OnTurn, so that the selection mark fits the unit that is watched from now
        // on.
        ShowWatched(*watched);
    }
}
