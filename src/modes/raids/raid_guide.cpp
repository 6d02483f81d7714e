/*
 * Shows what a raid's boss and its helpers can do, from the data tables outside a battle and from
 * the live boss within one. Show opens the popup and selects a tab; OnTabClicked turns the tab
 * into m_raidType, from which the list is rebuilt and which the buttons for skills and passives
 * use later. In a battle, a separate button follows the control status and the selected unit, and
 * opens the skills of the boss that RaidBattleController holds.
 */
#include "modes/raids/raid_guide.h"

#include "battle/flow/control_flow.h"
#include "battle/hud/popup_skill_list.h"
#include "battle/units/unit_data.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sprites_lib.h"
#include "core/scene_util.h"
#include "data/level_util.h"
#include "data/passive_util.h"
#include "data/tables/battle_maps.h"
#include "data/tables/passives.h"
#include "data/tables/raids.h"
#include "data/tables/skills.h"
#include "data/tables/units.h"
#include "engine/widgets/grid.h"
#include "engine/widgets/scroll_view.h"
#include "modes/enemy_passives.h"
#include "modes/raids/raid_battle.h"
#include "modes/raids/raid_bosses.h"
#include "player/units/user_unit.h"
#include "script/commands/placements.h"
#include "script/event_scenario.h"
#include "script/xml_importer.h"
#include "ui/construction.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/zorvik_tab_buttons.h"
#include "ui/widgets/heroes/skill_ui.h"
#include "ui/widgets/heroes/special_state_ui.h"
#include "ui/widgets/heroes/unit_grade_frame_controller.h"

COMPONENT(RaidBossInfoPopup)
COMPONENT(RaidArtificeInfoButton)

// The popup tells of the boss in its hardest battle.
static const Raid* HardestRaid(int raidType) {
    // The callers check the result for null and then open nothing.
    return PermanentDataUtil::GetRaidData(raidType, ToInt(EnumData::RaidUseType::PERSONAL),
                                          ToInt(EnumData::RaidDifficulty::VERYHARD));
}

void RaidBossInfoPopup::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("OnArtificeInfoClicked", &RaidBossInfoPopup::OnArtificeInfoClicked);
    type.Operation("OnPassiveInfoClicked", &RaidBossInfoPopup::OnPassiveInfoClicked);
}

void RaidBossInfoPopup::Show(int raidType) {
    auto* const popup = Util::InstantiateOnUIRoot<RaidBossInfoPopup>(PrefabsLib::RaidBossInfoPopup());
    if (!popup) return;
    popup->ShowPanel();
    for (const RaidBoss& boss : RaidBoss::all)
        Util::SetButtonEnable(popup->object().Find(std::string("Tabs/") + boss.button), boss.IsOffered());
    auto* const tabs = Util::GetSpecificComponent<ZorvikTabButtons>(&popup->object(), "Tabs");
    if (!tabs) return;
    // The handler is added before a tab is selected, so that the first selection can already set
    // m_raidType and fill the list.
    tabs->OnTabChanged.Add({popup, &RaidBossInfoPopup::OnTabClicked});
    tabs->SelectTab(RaidBoss::Of(raidType).button);
}

void RaidBossInfoPopup::OnTabClicked(ZorvikButton& tab) {
    const RaidBoss* const boss = RaidBoss::OfTab(tab.object().name());
    // An unknown tab leaves both the boss and the list as they were.
    if (!boss) return;
    m_raidType = ToInt(boss->type);
    UpdateTableUI();
}

static void ShowHelper(const engine::Object& head, const Unit& unit) {
    Util::SetUITexture(head.Find("Face"), SpritesLib::GetFaceTextureByUnitId(unit.id));
    if (auto* const frame = head.GetInChildren<UnitGradeFrameController>(true))
        frame->UpdateProfileFrame(unit.id);
    Util::SetUILabel(head.Find("Name"), unit.name);
    // The description belongs to the hero, not to the unit; a unit without a hero row gets an
    // empty text.
    const Hero* const hero = Rows<Hero>()[unit.heroId];
    Util::SetUILabel(head.Find("Description"), hero ? hero->desc : Text());
}
static void ShowAbility(const engine::Object& row, int id, const Text& description) {
    // The guide doesn't say whether an id is a skill or a passive. It is looked up among the
    // skills first, and whatever isn't found there is shown as a passive; an id present in both
    // tables would count as a skill.
    const Skill* const skill = Rows<Skill>()[id];
    Util::SetObjectVisible(row.Find("Skill"), skill != nullptr);
    Util::SetObjectVisible(row.Find("Passive"), skill == nullptr);
    if (auto* const icon = Util::GetSpecificComponent<SkillUI>(&row, "Skill"); icon && skill)
        icon->SetSkillId(id);
    if (auto* const icon = Util::GetSpecificComponent<PassiveUI>(&row, "Passive"); icon && !skill)
        icon->SetPassive(Rows<Passive>()[id], 0);
    Util::SetUILabel(row.Find("Name"), skill ? skill->name : Util::GetPassiveName(id, 0));
    Util::SetUILabel(row.Find("Description"), description);
}

// Each unit's row is followed by those of its skills.
void RaidBossInfoPopup::UpdateTableUI() const {
    engine::Object* const list = object().Find("List/Scroll View/Grid");
    if (!list) return;
    // The old rows go first, or the list would grow with each change of tab.
    Extensions::DeleteChild(*list);
    for (const RaidGuide& guide : Rows<RaidGuide>()) {
        const Unit* const unit = Rows<Unit>()[guide.unitId];
        // An entry whose unit is missing is left out together with its skills.
        if (guide.raidType != m_raidType || !unit) continue;
        if (const auto* const head = Util::InstantiateOn(PrefabsLib::RaidBossInfoListItemHead(), list))
            ShowHelper(*head, *unit);
        // The icons decide the number of rows. With three icons and two descriptions, the third
        // row has an empty text.
        for (int i = 0; i < std::ssize(guide.icon); ++i)
            if (const auto* const row = Util::InstantiateOn(PrefabsLib::RaidBossInfoListItemBody(), list))
                ShowAbility(*row, guide.icon[i],
                            i < std::ssize(guide.description) ? guide.description[i] : Text());
    }
    // The rows are laid out before the view is reset, so that it starts from the new arrangement.
    list->GetOrAdd<engine::Grid>()->Reposition();
    if (auto* const view = list->GetInParents<engine::ScrollView>()) view->ResetPosition();
}

void RaidBossInfoPopup::ShowSkills(int raidType) {
    const Raid* const raid = HardestRaid(raidType);
    const Unit* const unit = raid ? Rows<Unit>()[raid->unitId] : nullptr;
    if (!unit) return;
    // Outside a battle there is no live boss, so a unit is put together from the raid's row. The
    // raid gives a single level, unitLv, from which both the job level and the sum of experience
    // are derived.
    const auto boss = std::make_shared<UserUnit>(
        UserUnit::Description{.id = unit->id,
                              .nickName = std::string(raid->name),
                              .jobLevel = LevelUtil::GetJobLevelFromUnitLevel(unit->jobType, raid->unitLv),
                              .exp = LevelUtil::GetUnitExpSum(raid->unitLv)});
    boss->SetStat(true);
    PopupSkillList::Show(boss, nullptr);
}

// The boss's passives include those that the battle's script gives it.
void RaidBossInfoPopup::OnPassiveInfoClicked() {
    const Raid* const raid = HardestRaid(m_raidType);
    const Unit* const unit = raid ? Rows<Unit>()[raid->unitId] : nullptr;
    if (!unit) return;
    // Stays empty if the raid has no map row; the commands below then add nothing.
    EventScenes script;
    if (const BattleMap* const map = Rows<BattleMap>()[raid->battleMap])
        XmlImporter::Import(map->eventScript, script);
    EnemyPassives passives;
    passives.AddOfBoss(*unit, raid->unitLv, script);
    constexpr int route = 0;
    for (const UnitPassiveCmd* const given : EventScenario::Find<UnitPassiveCmd>(script, route)) {
        // Commands that switch a passive off or that are meant for another unit don't count.
        if (!given->enable || given->targetUnitInfo.unitID != unit->id) continue;
        // One command can give two passives: one named directly with its value, and one through a
        // row of the passive list.
        if (given->spActionID != 0) passives.Add(given->spActionID, given->spActionValue);
        if (const PassiveList* const row = Rows<PassiveList>()[given->passiveListID])
            passives.Add(row->passive, row->val);
    }
    // Comes after both sources have been added, since they can name the same passive.
    passives.KeepShownOnce();
    PopupThousandPassiveInfo::Show({unit->id, raid->unitLv}, passives.all);
}

// ---- In battle

void RaidArtificeInfoButton::Describe(engine::ComponentClass& type) {
    type.Operation("OnButtonClicked", &RaidArtificeInfoButton::OnButtonClicked);
}
void RaidArtificeInfoButton::OnStarted() {
    Turns().OnStatusChanged.Add({this, [this](ControlStatus) { CheckButtonState(); }});
    // The handler hears of later changes alone, so the present state has to be checked once here.
    CheckButtonState();
}

static UnitData* Boss() {
    // Asks whether the controller exists before using it; without one there is no boss.
    return RaidBattleController::hasInstance() ? RaidBattleController::instance().TargetUnitData() : nullptr;
}
void RaidArtificeInfoButton::CheckButtonState() {
    const UnitData* const selected = Turns().controllingUnit();
    // The test of selected itself is needed: with nothing selected and no boss, both pointers are
    // null and would compare as equal. The other conditions leave the button out while the player
    // isn't choosing a unit, before turn 0, during fast-forward and while a script runs.
    object().SetActive(selected && selected == Boss() && runningBattle.isUserMode() &&
                       runningBattle.controlStatus == ControlStatus::SELECT_UNIT &&
                       runningBattle.currentTurn >= 0 && !runningBattle.fastforward() &&
                       !runningScript.isRunning);
}
void RaidArtificeInfoButton::OnButtonClicked() {
    // The boss is looked up again at the tap. The popup gets the unit that the battle uses, not
    // one built from the tables as in ShowSkills.
    if (UnitData* const boss = Boss()) PopupSkillList::Show(boss->sharedUserUnit(), nullptr);
}
