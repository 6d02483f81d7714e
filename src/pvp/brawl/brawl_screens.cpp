/*
 * Shows the units that wait to replace one another in a brawl, and announces their changes.
 * Waiting() is the common source: the buttons ask it whether there is anyone to show, the popup
 * makes a detailed row for each unit, and the strip makes a small slot. In the popup, the button
 * of a row hands the unit's id to BrawlTags, which performs the change; the strip rebuilds itself
 * on the battle's events. The banner is separate and works through its own queue of news, one
 * after another.
 */
#include "pvp/brawl/brawl_screens.h"

#include "battle/flow/control_flow.h"
#include "battle/flow/unit_turn_order.h"
#include "battle/hud/bottom_unit_info.h"
#include "battle/hud/unit_slot.h"
#include "battle/units/troop_man.h"
#include "core/looks/prefabs_lib.h"
#include "core/scene_util.h"
#include "data/tables/conditions.h"
#include "data/tables/jobs.h"
#include "data/tables/units.h"
#include "engine/application.h"
#include "engine/widgets/grid.h"
#include "engine/widgets/progress_bar.h"
#include "pvp/brawl/brawl_tags.h"
#include "pvp/competition/competition_manager.h"
#include "pvp/multiplay/battle_user.h"
#include "ui/construction.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/ui_components.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/zorvik_ui_button.h"
#include "ui/widgets/heroes/special_state_ui.h"
#include "ui/widgets/heroes/unit_ui.h"

COMPONENT(PopupBrawlChangeUnitList)
COMPONENT(PopupBrawlSimpleChangeUnitList)
COMPONENT(PopupBrawlTagDirection)

using EnumData::Brawl_Unit_State;
using EnumData::UnitResType;
using Zorvik::UnitSide;

// An unknown id gives an empty text instead of an error.
static LocalizedText NameOf(int unitId) {
    const Unit* const row = Rows<Unit>()[unitId];
    return row ? LocalizedText(row->name) : LocalizedText();
}
// The player's waiting units that live, the next one first.
static std::vector<UnitData*> Waiting() {
    // Keeps the order of the host's queue. The result is empty without a host, and ids with no
    // unit on the player's own side, or with a dead one, are passed over.
    std::vector<UnitData*> units;
    const BattlePlay::BattleUser* const host = BrawlTags::host();
    for (const int unitId : host ? host->queueUnits : std::vector<int>()) {
        UnitData* const unit = TroopMan::instance().GetUnitID2Unit(unitId, "", UnitSide::OWN);
        if (unit && unit->isAlive()) units.push_back(unit);
    }
    return units;
}
static bool IsResting(const UnitData& unit) {
    // Uses the host without a check. The callers pass units that came from Waiting(), which has
    // none when there is no host.
    return BrawlTags::host()->GetBrawlUnitState(unit.unitId()) == Brawl_Unit_State::Queue_Rest;
}

// ---- The buttons

namespace {

// The function that opens the screen is a template argument, so the buttons below share the check
// for an empty queue and differ only in what they open.
template <void (*show)()>
class ClickWaiting : public ZorvikUIButton {
    // Does nothing, so the queue does not affect the look of the button; an empty queue is
    // answered with a message on the tap.
    void UpdateButtonState() override {}
    void OnClickImpl() override {
        if (Waiting().empty())
            PanelPopupCenterText::Show("대기열에 남아 있는 장수가 없습니다.", 2);
        else
            show();
    }
};
class ClickChangeUnitList : public ClickWaiting<&PopupBrawlChangeUnitList::ShowOnlyInfo> {};
class ClickUnitChange : public ClickWaiting<&PopupBrawlChangeUnitList::ShowActiveTag> {};
COMPONENT(ClickChangeUnitList)
COMPONENT(ClickUnitChange)

// Shows which classes can support this week.
class UIBrawlRotationLabel : public engine::Component {
public:
    static void Describe(engine::ComponentClass&) {}
    void OnStarted() override {
        const BrawlRotation* const rotation = Competition().brawlRotation();
        // Having no rotation counts the same as one that is open to all classes.
        const bool isForAll = !rotation || rotation->isAllWhite == 1;
        // Two allowed classes named Archer and Lancer give "Archer, Lancer". Ids without a job row
        // are skipped and leave no stray comma.
        std::string names;
        if (!isForAll)
            for (const int id : rotation->whiteList)
                if (const JobType* const type = Rows<JobType>()[id])
                    names += (names.empty() ? "" : ", ") + LocalizedText(type->name).Build();
        Util::SetUILabel(&object(), isForAll ? LocalizedText("모든 병종") : LocalizedText("{0}", names));
    }
};
COMPONENT(UIBrawlRotationLabel)

}  // namespace

// ---- The list of waiting units

void PopupBrawlChangeUnitList::Show(bool canTag) {
    auto* const popup =
        Util::InstantiateOnUIRoot<PopupBrawlChangeUnitList>(PrefabsLib::brawlChangeUnitListPopup());
    if (!popup) return;
    // Has to be set before ShowPanel(), because the rows read it to decide between showing
    // information and offering the change.
    popup->m_canTag = canTag;
    popup->ShowPanel();
}

void PopupBrawlChangeUnitList::ShowPanelImpl() {
    engine::Object* const grid = object().Find("Grid");
    if (!grid) return;
    // Each row is named after its unit's id, in the order of the queue.
    for (UnitData* const unit : Waiting())
        if (engine::Object* const row = Util::InstantiateOn(
                PrefabsLib::GetPrefab("Prefabs/GUIPrefabs/Multiplay/Brawl/BrawlChangeUnitListItem"), grid,
                {.targetName = std::to_string(unit->unitId())}))
            ShowRow(*row, *unit);
    if (auto* const layout = grid->Get<engine::Grid>()) layout->Reposition();
}

// The player can change the unit in turn before it has done anything, and once in a turn.
static bool CanTagNow(const UnitData& waiting) {
    const UnitData* const inTurn = UnitTurns().unitTurnOwner();
    const auto status = runningBattle.controlStatus;
    // All conditions must hold together. The check that a unit is in turn has to stand before
    // CanBeChanged(), which gets that unit by reference.
    return !IsResting(waiting) && BrawlTags::IsTagActive() &&
           runningBattle.currentTurnOwner == UnitSide::OWN &&
           (status == ControlStatus::IDLE || status == ControlStatus::SELECT_UNIT) && inTurn &&
           BrawlTags::CanBeChanged(*inTurn);
}

void PopupBrawlChangeUnitList::ShowRow(engine::Object& row, UnitData& unit) {
    const UserUnit& hero = unit.userUnit();
    if (auto* const face = row.GetInChildren<UnitUI>(true)) {
        face->SetUnit(unit.unitId(), hero.skinItemId);
        // The handler keeps a reference to the unit, not a copy, so the unit has to live as long
        // as the row can be tapped. The same goes for the condition icons below.
        face->OnClickHandler = {this, [&unit](UnitUI&) { UnitAbilityPopup::Show(unit); }};
    }
    Util::SetUILabel(row.Find("Name"), NameOf(unit.unitId()));
    constexpr std::pair<const char*, UnitResType> gauges[] = {
        {"Hp", UnitResType::HP}, {"Mp", UnitResType::MP}, {"Ep", UnitResType::EP}};
    for (const auto& [name, type] : gauges) {
        engine::Object* const gauge = row.Find(name);
        // HP is shown for every hero, but of MP and EP only the one that is the hero's own
        // resource.
        const bool has = type == UnitResType::HP || hero.resourceType() == ToInt(type);
        Util::SetObjectVisible(gauge, has);
        // A maximum of 0 has no share to show, so the gauge stays visible with the contents of its
        // prefab. Otherwise 300 of 1200 is written as "300/1200".
        if (!gauge || !has || hero.maxRes()[type] == 0) continue;
        if (auto* const bar = gauge->Get<engine::ProgressBar>()) bar->SetValue(hero.GetResPercentage(type));
        Util::SetUILabel(gauge->Find("Value"), {"{0}/{1}", hero.res()[type], hero.maxRes()[type]});
    }
    engine::Object* const conditions = row.Find("Conditions");
    for (const auto& condition : hero.conditions()) {
        engine::Object* const icon =
            conditions ? Util::InstantiateOn(PrefabsLib::m_bottomUnitInfoConditionIconSmall(), conditions)
                       : nullptr;
        auto* const shown = icon ? icon->GetInChildren<ConditionUI>(true) : nullptr;
        const Condition* const data = Rows<Condition>()[condition->conditionId];
        if (!shown || !data) continue;
        shown->SetCondition(data);
        shown->OnClickCallback = {this, [&unit](SpecialStateUI&) { UnitAbilityPopup::Show(unit); }};
    }
    if (auto* const layout = conditions ? conditions->Get<engine::Grid>() : nullptr) layout->Reposition();

    Util::SetObjectVisible(row.Find("Change"), m_canTag);
    // The id is copied into the handler, so the handler does not depend on the unit itself. The
    // panel closes after the change has been requested.
    Util::SetButtonClick(row.Find("Change"), {this, [this, id = unit.unitId()] {
                                                  BrawlTags::instance().UnitTagAction(id);
                                                  ClosePanel();
                                              }});
    Util::SetButtonEnable(row.Find("Change"), CanTagNow(unit));
    // When only information is shown, the state is visible for each unit. When the change is
    // offered, it appears just for resting units, where it explains why the button is off.
    Util::SetObjectVisible(row.Find("State"), !m_canTag || IsResting(unit));
    Util::SetUILabel(row.Find("State"), IsResting(unit) ? "다음 턴 교체 가능" : "교체 가능");
}

// ---- The strip of waiting units

void PopupBrawlSimpleChangeUnitList::OnCreated() {
    // Outside a brawl the strip switches itself off and subscribes to nothing.
    if (!TheBattle().isCompetitionBrawlMode()) return object().SetActive(false);
    // The battle's start fills the strip for the first time; later a completed change alters who
    // waits, and the end of a rest alters how a slot is marked.
    for (engine::Event<>* const event :
         {&Turns().OnBattleStart, &UnitTurns().OnUnitTagCompleted, &BrawlTags::instance().OnFinishQueueRest})
        event->Add({this, &PopupBrawlSimpleChangeUnitList::UpdateUI});
}

void PopupBrawlSimpleChangeUnitList::UpdateUI() {
    engine::Object* const grid = object().Find("Grid");
    const std::vector<UnitData*> units = Waiting();
    if (!grid) return;
    // The slots are built anew on each call, so the old ones must go first or the units would
    // appear twice.
    Extensions::DeleteChild(*grid);
    // A resting unit keeps its place in the strip and is merely marked as done.
    for (const UnitData* const unit : units)
        UnitSlot::SetDone(UnitSlot::Create(*grid, *unit, &PopupBrawlChangeUnitList::ShowOnlyInfo),
                          IsResting(*unit));
    if (auto* const layout = grid->Get<engine::Grid>()) layout->Reposition();
}

// ---- The banner

void PopupBrawlTagDirection::Show(const UnitData& unit, Type type) {
    engine::Object* const found = UIComponents::instance().Item("Battle_TagDirection");
    auto* const banner = found ? found->Get<PopupBrawlTagDirection>() : nullptr;
    if (!banner) return;
    // Queued before the banner is switched on, since ShowNext() hides the banner again when it
    // finds no news.
    banner->m_news.push_back({unit.unitId(), unit.userUnit().skinItemId, type});
    // A banner that is already visible is left alone: the new entry waits until those before it
    // have had their time.
    if (!found->IsActiveSelf()) {
        found->SetActive(true);
        banner->ShowNext();
    }
}

void PopupBrawlTagDirection::OnUpdate() {
    // Uses unscaled time, so the speed of the game does not change how long a message stays. Three
    // messages queued together take about 3.6 seconds.
    m_seenUntil -= engine::Application::instance().time().unscaledDelta;
    if (m_seenUntil <= 0) ShowNext();
}

void PopupBrawlTagDirection::ShowNext() {
    // Hiding the object ends the sequence; the next call of Show() finds it inactive and starts
    // again.
    if (m_news.empty()) return object().SetActive(false);
    // Copied, because pop_front() destroys the entry.
    const News news = m_news.front();
    m_news.pop_front();
    m_seenUntil = 1.2f;
    // The order must follow the values of Type, which serve as the index. A value with no text
    // here makes at() throw.
    constexpr std::array texts{"{0} 부대 [0054FF]출진[-]", "{0} 부대 [BDBDBD]후퇴[-]",
                               "{0} 부대 [FF0000]퇴각[-]"};
    if (auto* const face = object().GetInChildren<UnitUI>(true)) face->SetUnit(news.unitId, news.skinItemId);
    Util::SetUILabel(object().Find("Desc"),
                     {texts.at(static_cast<std::size_t>(news.type)), NameOf(news.unitId).Build()});
}
