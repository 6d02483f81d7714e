// What units learn from attacks and skills, and what items give back to them.
#pragma once

class ResultPerUnit;
class SkillProcess;
class UnitData;

namespace UnitCommonFunc {

// Experience of whoever dealt the blow or cast the skill, and of its weapon. Only the player's units learn.
int CaculateUnitExp(const ResultPerUnit& result);
int CaculateUnitExpBySkill(const SkillProcess& skillProcess);
int CaculateWeaponExp(const ResultPerUnit& result);
// … of the armour of whoever was struck.
int CaculateArmorExp(const ResultPerUnit& result);
int CaculateArmorExpBySkill(const ResultPerUnit& result);

// Whether a skill is somebody else's that is copied, and doesn't come from an item.
bool CheckImitationSkill(int skillId);

// No more than the unit lacks.
int GetHealHpValueByItem(const UnitData& target, int itemId);
int GetHealMpValueByItem(const UnitData& target, int itemId);
int GetHealMPValueBySkill(const UnitData& target, int skillId);

}  // namespace UnitCommonFunc
