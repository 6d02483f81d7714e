// The skills of a hero, with what they cost and do. In a battle one of them is chosen here; elsewhere those
// that the hero's class will learn are listed too.
#pragma once

#include "ui/widgets/heroes/skill_ui.h"
#include "ui/zorvik_ui_modal_popup.h"

class UnitData;
class UserUnit;

class PopupSkillList : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    static void Show();  // lists the selected unit's skills, unless the list is open
    // unitData: none outside of battles
    static void Show(std::shared_ptr<UserUnit> userUnit, UnitData* unitData);
    static void Close();

    void OnTappingOutSide() override;

private:
    void ShowPanelImpl() override;
    void UpdateUI();
    SkillUI* CreateGridItem(engine::Object& grid, int skillId);
    bool IsAvailable(int skillId) const;
    std::vector<int> GetSkillsToLearn() const;

    void OnSkillItemClicked(SkillUI& icon);
    void ClickUseSkill();
    void ShowCost(const SkillUI& icon) const;
    void ShowDescription(const Skill& skill) const;

    std::shared_ptr<UserUnit> m_userUnit;
    UnitData* m_unitData = nullptr;
    engine::Ref<SkillUI> m_selectedSkill;
};
