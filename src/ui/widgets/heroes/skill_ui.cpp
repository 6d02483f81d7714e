/*
 * Ties a row of the skill table to child widgets: a square with a picture, selection mark and
 * brightness, and a variant that hands the id on to such a square below it and adds the name. The
 * row pointer is the state, and the id is read back through it, so 0 means that no skill has been
 * set.
 */
#include "ui/widgets/heroes/skill_ui.h"

#include "core/looks/sounds_lib.h"
#include "core/looks/sprites_lib.h"
#include "data/tables/skills.h"
#include "ui/widget_util.h"

COMPONENT(SkillUI)
COMPONENT(SkillWithNameUI)

int SkillUI::skillId() const { return m_skill ? m_skill->id : 0; }
void SkillUI::SetSkillId(int id) {
    const Skill* const skill = Rows<Skill>()[id];
    if (!skill) return;
    m_skill = skill;
    Util::SetUISprite(object().Find("Frame/Icon"), SpritesLib::GetSkillIcon(id));
}

void SkillUI::SetIsSelected(bool isSelected) {
    m_isSelected = isSelected;
    Util::SetObjectVisible(object().Find("Frame/selected"), isSelected);
}
void SkillUI::SetIsAvailable(bool isAvailable) {
    m_isAvailable = isAvailable;
    // The three channels share one factor, so the picture gets darker without a tint of its own.
    const float light = isAvailable ? 1 : 0.3f;
    Util::SetUISpriteColor(object().Find("Frame/Icon"), {light, light, light});
}
void SkillUI::UpdateSkillUsableState(bool usable) {
    if (IconFrame* const shown = frame()) shown->SetPicture(usable ? "itembox_n" : "itembox_p");
}

void SkillUI::OnPress(bool pressed) {
    Icon::OnPress(pressed);
    if (pressed) engine::SoundManager::PlaySE(SoundsLib::m_audioclip_btnClick());
}

int SkillWithNameUI::skillId() const { return m_skill ? m_skill->id : 0; }
void SkillWithNameUI::SetSkillId(int id) {
    const Skill* const skill = Rows<Skill>()[id];
    if (!skill) return;
    m_skill = skill;
    if (auto* const icon = object().GetInChildren<SkillUI>(true)) icon->SetSkillId(id);
    Util::SetUILabel(object().Find("SkillName"), skill->name);
}
