// Experience that units gain from attacks and skills, and points that items give back to them.
#pragma once

class ResultPerUnit;
class SkillProcess;
class UnitData;

namespace UnitCommonFunc {

// Experience of the unit that dealt the blow or cast the skill, and of its weapon. Only the player's units
// gain any.
int CaculateUnitExp(const ResultPerUnit& result);
int CaculateUnitExpBySkill(const SkillProcess& skillProcess);
int CaculateWeaponExp(const ResultPerUnit& result);
// Experience for the armour of the unit that was struck.
int CaculateArmorExp(const ResultPerUnit& result);
int CaculateArmorExpBySkill(const ResultPerUnit& result);

// Whether the skill doesn't come from the item in use, which tells imitated skills from those of items.
bool CheckImitationSkill(int skillId);

// Heal values are never more than the unit lacks.
int GetHealHpValueByItem(const UnitData& target, int itemId);
int GetHealMpValueByItem(const UnitData& target, int itemId);
int GetHealMPValueBySkill(const UnitData& target, int skillId);

}  // namespace UnitCommonFunc
