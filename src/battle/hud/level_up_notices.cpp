/*
 * Plays out, on the screen, what a unit or its equipment has gained from experience. The two
 * Animate routines at the end lead: each lets the unit celebrate, fills in a notice, and waits in
 * StaySeen until it is gone before going on. Notices are looked up by name among the registered UI
 * components, and a missing one is skipped without stopping the routine. A tap hides a notice
 * through the operation that it registers, and StaySeen takes the hidden object as its signal to
 * end.
 */
#include "battle/hud/level_up_notices.h"

#include "battle/effects/effect_exp.h"
#include "battle/flow/control_flow.h"
#include "battle/hud/show_panel_animation.h"
#include "battle/units/unit_data.h"
#include "battle/units/unit_figure.h"
#include "core/looks/prefabs_lib.h"
#include "core/scene_util.h"
#include "core/texts/number_util.h"
#include "data/tables/items.h"
#include "data/tables/units.h"
#include "engine/application.h"
#include "engine/widgets/grid.h"
#include "ui/construction.h"
#include "ui/ui_components.h"
#include "ui/widget_util.h"
#include "ui/widgets/goods/item_ui.h"
#include "ui/widgets/heroes/skill_ui.h"

COMPONENT(UnitLevelup)
COMPONENT(UnitGetSkill)
COMPONENT(ItemLevelup)

static std::string NameOf(const UnitData& unit) {
    // The nickname goes before the table's name. If the nickname is empty and the table has no
    // such row, the empty nickname is used, so a missing row does no harm.
    const Unit* const row = Rows<Unit>()[unit.unitId()];
    const std::string& nick = unit.userUnit().nickName;
    return LocalizedText(nick.empty() && row ? row->name : nick).Build();
}

void UnitLevelup::Describe(engine::ComponentClass& type) {
    type.Operation("HidePanel", &UnitLevelup::HidePanel);
}
void UnitLevelup::ShowPanel(const UnitData& unit) {
    Util::SetUILabel(object().Find("Lev"), {"LV.{0}", unit.userUnit().level()});
    Util::SetUILabel(object().Find("Who"), {"{0} 레벨 상승!", NameOf(unit)});
    setVisible(true);
}

void UnitGetSkill::Describe(engine::ComponentClass& type) {
    type.Operation("ClosePanel", &UnitGetSkill::ClosePanel);
}
void UnitGetSkill::ShowPanel(const UnitData& unit, std::span<const int> skillIds) {
    if (skillIds.empty()) return;
    Util::SetUILabel(object().Find("Title/Label"), {"{0} 책략 습득", NameOf(unit)});
    setVisible(true);
    engine::Object* const grid = object().Find("Scroll View/Grid");
    if (!grid) return;
    // The entries of the unit shown before would otherwise stay in the list.
    Extensions::DeleteChild(*grid);
    for (const int skillId : skillIds)
        if (auto* const skill = Util::InstantiateOn<SkillWithNameUI>(PrefabsLib::m_skillWithNameUI(), grid))
            skill->SetSkillId(skillId);
    // Comes after the loop, so that the cells are laid out with all new entries in place.
    if (auto* const cells = grid->Get<engine::Grid>()) cells->Reposition();
}

void ItemLevelup::Describe(engine::ComponentClass& type) {
    type.Operation("HidePanel", &ItemLevelup::HidePanel);
}

// Stats that the level leaves as they are stay hidden, so that the notice covers little of the battle.
static void ShowStat(engine::Object* stat, int before, int now) {
    Util::SetObjectVisible(stat, before != now);
    engine::Object* const label = stat ? stat->Find("Value") : nullptr;
    // A rise from 120 to 135 reads "120 > 135" with the new value in green. Otherwise the new
    // value stands alone, and a stat that has fallen to 0 reads "-".
    if (before < now)
        Util::SetUILabel(label, {"{0} > [12ff00]{1}[ffffff]", Util::Commify(before), Util::Commify(now)});
    else
        Util::SetUILabel(label, now == 0 ? "-" : Util::Commify(now));
}

void ItemLevelup::ShowPanel(const std::shared_ptr<UserItem>& item, const TroopStat& before) {
    // Without an item the notice closes, so that it can't go on showing the item before.
    if (!item) return HidePanel();
    setVisible(true);
    Util::SetUILabel(object().Find("Title"), {item->isArmorItem() ? "방어구 [ffcc00]LV.{0}[ffffff] 달성! "
                                                                  : "무기 [ffcc00]LV.{0}[ffffff] 달성! ",
                                              item->level()});
    Util::SetUILabel(object().Find("Name"), item->itemInfo->name);
    if (auto* const icon = object().GetInChildren<ItemUI>(true)) icon->SetUserItem(item);
    const TroopStat now = item->stat();
    ShowStat(object().Find("Stats/Atk"), before.atk, now.atk);
    ShowStat(object().Find("Stats/Def"), before.def, now.def);
    ShowStat(object().Find("Stats/Int"), before.inte, now.inte);
    ShowStat(object().Find("Stats/Agi"), before.agi, now.agi);
    ShowStat(object().Find("Stats/Mor"), before.mor, now.mor);
    // ShowStat has decided by now which stats are visible, so the layout has to come after it.
    if (auto* const stats = Util::GetSpecificComponent<engine::Grid>(&object(), "Stats")) stats->Reposition();
}

// ---- Effects of experience

template <class Notice>
static Notice* Find(const char* name) {
    // Null both when nothing is registered under the name and when the object lacks the component;
    // callers skip the notice in either case.
    engine::Object* const found = UIComponents::instance().Item(name);
    return found ? found->Get<Notice>() : nullptr;
}

static engine::Routine StaySeen(engine::Ref<engine::Object> notice) {
    constexpr float most = 3;
    // The end is fixed once, on the clock: a notice shown at second 10 goes at second 13 at the
    // latest.
    const double end = engine::Application::instance().time().sinceStart + most;
    co_await engine::Until([=] {
        // Three things end the wait: the object is gone, a tap has hidden it, or the time is up.
        // The object is tested first because the scene may end during the wait.
        return !notice || !notice->IsActive() || engine::Application::instance().time().sinceStart >= end;
    });
    if (notice) notice->SetActive(false);
}

// The unit celebrates before its notice is shown.
static engine::Routine Celebrate(UnitData* unit, std::string state) {
    ShowPanelAnimation::HideAll();
    if (BattleView* const view = Turns().view) view->MoveCamera(*unit);
    // There is nothing to play without a figure, so the notice follows at once.
    if (!unit->figure) co_return;
    unit->figure->Enqueue(state);
    co_await unit->figure->AwaitStates();
}

engine::Routine EffectUnitExpBase::Animate() {
    UnitData* const unit = targetUnitData();
    // The exchange stands last on purpose: the flag is raised after the other tests have passed,
    // so a call before the effect is applied doesn't use up the one showing.
    if (!unit || !isApplied() || !isLevelUp() || std::exchange(m_hasBeenShown, true)) co_return;
    co_await Celebrate(unit, "UnitLevelup");
    if (auto* const notice = Find<UnitLevelup>("UnitLevelup")) {
        notice->ShowPanel(*unit);
        co_await StaySeen(&notice->object());
    }
    // Reached after the level's notice has gone, so the two don't overlap. Without new skills the
    // notice isn't even looked up.
    if (auto* const notice = m_earnedSkills.empty() ? nullptr : Find<UnitGetSkill>("GetSkill")) {
        notice->ShowPanel(*unit, m_earnedSkills);
        co_await StaySeen(&notice->object());
    }
    co_await engine::Seconds(0.2f);
}

engine::Routine EffectEquipmentExp::Animate() {
    UnitData* const unit = targetUnitData();
    if (!unit || !isApplied() || !isLevelUp()) co_return;
    // Any slot other than Armor celebrates as a weapon.
    co_await Celebrate(unit, slot() == UserUnit::EquipSlot::Armor ? "ArmorLevelup" : "WeaponLevelup");
    if (auto* const notice = Find<ItemLevelup>("ItemLevelup_1")) {
        notice->ShowPanel(unit->userUnit().GetEquipment(slot()), m_beforeStats);
        co_await StaySeen(&notice->object());
    }
    co_await engine::Seconds(0.2f);
}
