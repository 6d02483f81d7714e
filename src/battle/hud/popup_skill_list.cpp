/*
 * Lists a hero's skills, either for the unit under control, to use one, or for a hero outside a
 * battle's turn, only to read about them. Whether m_unitData is set decides between the two: it
 * changes the second group of skills, the costs, the checks and what the button does. UpdateUI
 * builds the icons and clicks the first, which fills in the cost and the description. A second
 * click or the button hands the skill to BattleChoice.
 */
#include "battle/hud/popup_skill_list.h"

#include "battle/flow/control_flow.h"
#include "battle/hud/battle_choice.h"
#include "battle/rules/skill_util.h"
#include "battle/units/unit_data.h"
#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "core/loaded_scene_check_util.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sprites_lib.h"
#include "core/scene_util.h"
#include "data/tables/jobs.h"
#include "data/tables/skills.h"
#include "data/tables/texts.h"
#include "engine/widgets/button.h"
#include "engine/widgets/grid.h"
#include "engine/widgets/scroll_view.h"
#include "engine/widgets/sprite.h"
#include "ui/construction.h"
#include "ui/ui_components.h"
#include "ui/value_tweens.h"
#include "ui/widget_util.h"

COMPONENT(PopupSkillList)

using EnumData::UnitResType;

void PopupSkillList::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("Leave", &PopupSkillList::OnTappingOutSide);
    type.Operation("ClickUseSkill", &PopupSkillList::ClickUseSkill);
}

void PopupSkillList::Show() {
    UnitData* const unit = Turns().controllingUnit();
    if (unit && !UIComponents::instance().IsExist("SkillList")) Show(unit->sharedUserUnit(), unit);
}

// A null unitData opens the list for reading only. The user unit is needed in both cases, as the
// list reads skills, level and points from it without a check.
void PopupSkillList::Show(std::shared_ptr<UserUnit> userUnit, UnitData* unitData) {
    auto* const popup =
        Util::InstantiateOnUIRoot<PopupSkillList>(PrefabsLib::skillListPopup(), {.targetName = "SkillList"});
    if (!popup) return;
    // Both fields are set before the panel is shown, because ShowPanelImpl builds the list from
    // them.
    popup->m_userUnit = std::move(userUnit);
    popup->m_unitData = unitData;
    popup->ShowPanel();
}

void PopupSkillList::Close() {
    if (!UIComponents::instance().IsExist("SkillList")) return;
    if (auto* const popup = UIComponents::instance().Item("SkillList")->Get<PopupSkillList>())
        popup->ClosePanel();
}

// A tap outside leads back to what the unit could do before.
void PopupSkillList::OnTappingOutSide() {
    ClosePanel();
    // A list for reading has no action to cancel, and with a unit it cancels only while the battle
    // still waits for a skill.
    if (m_unitData && runningBattle.controlStatus == ControlStatus::ARTIFICE) Turns().OnCancelAction();
}

// ---- The list

void PopupSkillList::ShowPanelImpl() {
    UpdateUI();
    Util::SetUILabel(object().Find("DescArea/BtnUseSkill/Label"), m_unitData ? "책략 사용" : "닫기");
    auto* const button = Util::GetSpecificComponent<engine::Button>(&object(), "DescArea/BtnUseSkill");
    using enum engine::Button::State;
    if (button && !m_unitData)  // a button that only closes the list looks plain
        for (const auto& [state, look] :
             {std::pair(normal, "button_n"), {hover, "button_o"}, {pressed, "button_p"}})
            button->SetSprite(state, look);
}

// Gives the job's skills that the hero doesn't own yet, by rising level. Skills 7, 8, 7 at levels
// 20, 10, 5 leave (10, 8) and (5, 7), because the later entry for 7 replaces the earlier, and the
// result is 7, 8. A job without a row gives an empty list.
std::vector<int> PopupSkillList::GetSkillsToLearn() const {
    const GetSkill* const row = Rows<GetSkill>()[m_userUnit->jobType()];
    if (!row) return {};
    const std::vector<int>& own = m_userUnit->skillArr();
    std::vector<std::pair<int, int>> learned;  // levels with the skills that they bring
    // The two columns run in parallel; stopping at the shorter one keeps a row of uneven length
    // from being read past its end.
    for (int i = 0; i < std::min(row->skillId.size(), row->lv.size()); ++i) {
        const int skillId = row->skillId[i];
        if (std::ranges::count(own, skillId)) continue;
        std::erase_if(learned, [=](const auto& entry) { return entry.second == skillId; });
        learned.emplace_back(row->lv[i], skillId);
    }
    // Stable, so skills of the same level keep the order of the table.
    std::ranges::stable_sort(learned, {}, [](const auto& entry) { return entry.first; });
    std::vector<int> skillIds;
    for (const auto& [level, skillId] : learned) skillIds.push_back(skillId);
    return skillIds;
}

void PopupSkillList::UpdateUI() {
    engine::Object* const grid = object().Find("List/Scroll View/Grid");
    if (!grid) return;
    Extensions::DeleteChild(*grid);
    SkillUI* first = nullptr;
    const auto add = [&](int skillId) {
        SkillUI* const icon = CreateGridItem(*grid, skillId);
        // An icon that couldn't be created leaves this null, so the next one that exists becomes
        // the first.
        if (!first) first = icon;
    };
    // Only the hero's own skills are filtered by showIconInGame; the second group is added as it
    // comes.
    for (const int skillId : m_userUnit->skillArr()) {
        const Skill* const skill = Rows<Skill>()[skillId];
        if (skill && skill->showIconInGame) add(skillId);
    }
    for (const int skillId : m_unitData ? m_unitData->GetImitatedSkills() : GetSkillsToLearn()) add(skillId);
    if (auto* const cells = grid->Get<engine::Grid>()) cells->Reposition();
    for (const char* const part : {"InsideBg", "DescArea/HitRangeTitle"})
        Util::SetObjectVisible(object().Find(part), first != nullptr);
    // Selects the first skill as a click would. The list opens without a selection, so this
    // doesn't count as the second click that uses a skill.
    if (first) OnSkillItemClicked(*first);
}

static bool IsSealed(const UnitData& unit, int skillId) {
    // The action's value is the id of the one skill that it forbids; other skills stay usable.
    const SpActionBase* const seal = unit.Get(EnumData::spAction::NOT_USE_ART);
    return seal && seal->rawSpActionValue() == skillId;
}

// Decides only how the icon looks. The scenario counts everywhere, the mode only on a battle map,
// weather and seals only for a unit. Points aren't looked at here but at the button.
bool PopupSkillList::IsAvailable(int skillId) const {
    return SkillUtil::CanUseSkillOnScenario(skillId, TheBattle().scenarioId) &&
           (!LoadedSceneCheckUtil::isBattleMap() || SkillUtil::CanUseSkillMode(skillId)) &&
           (!m_unitData || (m_unitData->CanUseSkillOnWeather(skillId, runningBattle.weather) &&
                            !IsSealed(*m_unitData, skillId)));
}

SkillUI* PopupSkillList::CreateGridItem(engine::Object& grid, int skillId) {
    auto* const icon = Util::InstantiateOn<SkillUI>(PrefabsLib::m_skillUI(), &grid);
    if (!icon) return nullptr;
    icon->SetSkillId(skillId);
    icon->SetIsAvailable(IsAvailable(skillId));
    icon->OnClickHandler = {this, &PopupSkillList::OnSkillItemClicked};
    return icon;
}

// ---- The chosen skill

void PopupSkillList::OnSkillItemClicked(SkillUI& icon) {
    // Without a unit a second click does nothing, so reading on doesn't close the list by
    // accident.
    if (m_selectedSkill == &icon) return m_unitData ? ClickUseSkill() : void();
    if (m_selectedSkill) m_selectedSkill->SetIsSelected(false);
    m_selectedSkill = &icon;
    icon.SetIsSelected(true);
    // An icon without skill data is still marked, but cost and description keep what they showed.
    if (!icon.skillData()) return;
    ShowCost(icon);
    ShowDescription(*icon.skillData());
}

void PopupSkillList::ClickUseSkill() {
    if (!m_unitData) return ClosePanel();
    // If the choice is refused, the list stays open for another skill.
    if (m_selectedSkill && BattleChoice::TakeSkill(m_selectedSkill->skillId())) ClosePanel();
}

// A unit is asked for its own cost; without one the static cost has to do, which depends on the
// skill alone.
static UserUnit::SkillCost CostOf(const UnitData* unit, int skillId) {
    return unit ? unit->GetSkillCost(skillId) : UserUnit::GetSkillCost(skillId);
}

// Shows the points that the hero has, and what the skill would leave of them.
void PopupSkillList::ShowCost(const SkillUI& icon) const {
    const UserUnit::SkillCost cost = CostOf(m_unitData, icon.skillId());
    const bool isMp = cost.type == UnitResType::MP;
    Util::SetObjectVisible(object().Find("InsideBg/MP"), isMp);
    Util::SetObjectVisible(object().Find("InsideBg/EP"), cost.type == UnitResType::EP);
    // Every cost that isn't in MP uses the EP meter. For a type that is neither, both meters have
    // just been hidden, so the values go to one that isn't seen.
    const engine::Object* const meter = object().Find(isMp ? "InsideBg/MP" : "InsideBg/EP");
    if (!meter) return;
    const int now = m_userUnit->res()[cost.type], most = m_userUnit->maxRes()[cost.type];
    // With 30 points of 50 and a cost of 12 the label reads 18/50; a cost of 40 stops at 0 instead
    // of going below.
    const int left = std::max(now - cost.amount, 0);
    Util::SetUIGauge(meter->Find(isMp ? "bar_r" : "bar_g"), m_userUnit->GetResPercentage(cost.type));
    // This bar keeps the present points, while bar_n goes from them to what would be left, so the
    // gap between the two is the cost.
    GaugeScaleTween::Apply(Util::GetSpecificComponent<engine::Sprite>(meter, "bar_n"), nullptr, now, left,
                           most, 0.5f);
    Util::SetUILabel(meter->Find("Value"), {"{0}/{1}", left, most});
}

void PopupSkillList::ShowDescription(const Skill& skill) const {
    const engine::Object* const area = object().Find("DescArea");
    if (!area) return;
    Util::SetUISprite(area->Find("Icon"), SpritesLib::GetSkillIcon(skill.id));
    Util::SetUILabel(area->Find("SkillNameValue"), skill.name);

    // Stays 0 for a skill that the job's table doesn't name. No level from 0 up is below that, so
    // the label is emptied. If the table names a skill twice, the last entry counts, as in
    // GetSkillsToLearn.
    int learnedAt = 0;
    if (const GetSkill* const row = Rows<GetSkill>()[m_userUnit->jobType()])
        for (int i = 0; i < std::min(row->skillId.size(), row->lv.size()); ++i)
            if (row->skillId[i] == skill.id) learnedAt = row->lv[i];
    // A hero of level 12 sees "입수LV 20" on a skill that comes at level 20, and nothing once that
    // level is reached.
    Util::SetUILabel(area->Find("SkillLVLimit"), m_userUnit->level() < learnedAt
                                                     ? LocalizedText("입수LV {0}", learnedAt)
                                                     : LocalizedText());

    // The names of the kinds lie in one run of the text table, in the order of skillType. A
    // missing row shows its number in the label, so that the gap can be found.
    const StringDefine* const kind = Rows<StringDefine>()[ClientConst::SKILL_TYPE_1ST_NO + skill.skillType];
    Util::SetUILabel(
        area->Find("AttrNameValue"),
        kind ? LocalizedText(kind->txt)
             : LocalizedText{"No stringDefines[{0}]", ClientConst::SKILL_TYPE_1ST_NO + skill.skillType});

    const UserUnit::SkillCost cost = CostOf(m_unitData, skill.id);
    // A cost of 0 together with "HP" in the description marks a skill that is paid in HP, and the
    // amount then comes from skillPower. The wording of a description therefore decides the title
    // and the number shown.
    const bool costsHp = cost.amount == 0 && skill.desc.find("HP") != std::string_view::npos;
    Util::SetUILabel(area->Find("CostMpTitle"), costsHp                        ? "소모 HP :"
                                                : cost.type == UnitResType::MP ? "소모 MP :"
                                                                               : "소모 EP :");
    Util::SetUILabel(area->Find("CostMpValue"), std::to_string(costsHp ? skill.skillPower : cost.amount));

    const auto showRange = [&](const std::string& name, engine::SpriteFrame picture) {
        // The picture is tested before the next line moves it away. Without one the title is
        // hidden too, so no heading stands over an empty place.
        Util::SetObjectVisible(area->Find(name + "Title"), static_cast<bool>(picture));
        Util::SetUISprite(area->Find(name + "Icon"), std::move(picture));
    };
    showRange("HitRange", SpritesLib::GetSkillHitRange(skill.id));
    showRange("EffectRange", SpritesLib::GetSkillEffectRange(skill.id));
    const bool leaps = skill.skillEffect == ToInt(EnumData::SkillEffect::METASTASIS);
    // These skills are known by id and not by effect, so another one that should have this title
    // must be added here.
    const bool burns = skill.id == 2000163 || skill.id == 2000164;
    Util::SetUILabel(area->Find("EffectRangeTitle"), leaps ? "확산 범위" : burns ? "방화 범위" : "효과 범위");
    Util::SetUILabel(area->Find("LongDesc"), skill.desc);
    // Without a unit the button only closes the list and so stays enabled. For a unit both the
    // points and the weather must allow the skill.
    Util::SetButtonEnable(area->Find("BtnUseSkill"),
                          !m_unitData || (m_unitData->HasEnoughRes(skill.id) &&
                                          m_unitData->CanUseSkillOnWeather(skill.id, runningBattle.weather)));
}
