// The icon of a skill, and one with its name beside it.
#pragma once

#include "ui/widgets/goods/icon.h"

struct Skill;

class SkillUI : public Icon<SkillUI> {
public:
    static void Describe(engine::ComponentClass& type) { Icon::Describe(type); }

    const Skill* skillData() const { return m_skill; }
    int skillId() const;
    void SetSkillId(int id);  // an unknown skill changes nothing

    bool isSelected() const { return m_isSelected; }
    void SetIsSelected(bool isSelected);
    bool isAvailable() const { return m_isAvailable; }
    void SetIsAvailable(bool isAvailable);     // an unavailable skill is dark
    void UpdateSkillUsableState(bool usable);  // shows in the frame whether the skill can be used

    bool IsValid() const override { return m_skill != nullptr; }
    void OnPress(bool pressed) override;

private:
    const Skill* m_skill = nullptr;
    bool m_isSelected = false, m_isAvailable = true;
};

class SkillWithNameUI : public Icon<SkillWithNameUI> {
public:
    static void Describe(engine::ComponentClass& type) { Icon::Describe(type); }

    const Skill* skillData() const { return m_skill; }
    int skillId() const;
    void SetSkillId(int id);

    bool IsValid() const override { return m_skill != nullptr; }

private:
    const Skill* m_skill = nullptr;
};
