/*
 * Works out the paths of templates that depend on a table row, an enum value, a tier or a player
 * option, and passes the whole path to GetPrefab. A missing skill or an empty effect name gives
 * none, so callers can ask without checking first; a missing condition or map object throws.
 */
#include "core/looks/prefabs_lib.h"

#include "data/tables/conditions.h"
#include "data/tables/map_objects.h"
#include "data/tables/skills.h"
#include "player/user_options.h"

namespace PrefabsLib {

namespace {

// Ids of 0 and below mean no skill and aren't looked up in the table.
const Skill* FindSkill(int id) { return id > 0 ? Rows<Skill>()[id] : nullptr; }

Template GetGiftPrefab(std::string_view name) {
    // Read at each call, so a changed option counts from the next call on: DailyGift then becomes
    // DailyGiftWithContinuous.
    const bool isContinuous = UserOptions::instance().continuousDailyGiftEnabled();
    return GetPrefab(Format("Prefabs/GUIPrefabs/{0}{1}", name, isContinuous ? "WithContinuous" : ""));
}

}  // namespace

Template GetSkillPrefab(int skillId) {
    const Skill* skill = FindSkill(skillId);
    return skill ? GetSkillPrefab(skill->fxPrefab) : nullptr;
}

Template GetSkillPrefab(std::string_view prefabName) {
    // An empty name would otherwise ask for the path of the folder itself.
    return prefabName.empty() ? nullptr : GetPrefab(Format("Prefabs/EffectPrefabs/{0}", prefabName));
}

Template GetSkillSpcPrefab(int skillId) {
    const Skill* skill = FindSkill(skillId);
    return skill ? GetSkillPrefab(skill->sfxPrefab) : nullptr;
}

Template GetSkillChainPrefab(int skillId) {
    const Skill* skill = FindSkill(skillId);
    // A row with "Fire_hit" leads to "Fire". A name without "_hit" gives the same template as
    // GetSkillPrefab.
    return skill ? GetSkillPrefab(text::Replace(skill->fxPrefab, "_hit", "")) : nullptr;
}

Template GetConditionInvokePrefab(int conditionID) {
    const Condition* condition = Rows<Condition>()[conditionID];
    if (!condition) throw std::runtime_error("GetConditionPrefab - 컨디션 정보를 찾을 수 없습니다.");
    return GetPrefab(Format("Prefabs/ConditionPrefabs/{0}", condition->prefab));
}

Template GetMapObjectPrefab(int mapObjectId) {
    const MapObject* mapObject = Rows<MapObject>()[mapObjectId];
    if (!mapObject) throw std::runtime_error("GetMapObjectPrefab - MapObject 정보를 찾을 수 없습니다.");
    return GetPrefab(Format("Prefabs/MapObjects/{0}", mapObject->prefab));
}

Template GetHealingTileEffectPrefab(EnumData::ConditionAniType type) {
    if (type == EnumData::ConditionAniType::BONUS_MP) return GetPrefab("Prefabs/EffectPrefabs/MpTile");
    if (type == EnumData::ConditionAniType::BONUS_HP) return GetPrefab("Prefabs/EffectPrefabs/HpTile");
    throw std::runtime_error("type error - input param is not HP or MP. current: " + EnumName(type));
}

Template GetTreasureCreCompChangeTier(int tier) {
    // The path counts one higher than the argument: tier 1 gives Change_2Tier.
    return GetPrefab(Format("Prefabs/GUIPrefabs/TreasureCreComp/Change_{0}Tier", tier + 1));
}

Template attendPanel() { return GetGiftPrefab("DailyGift"); }
Template attendListItem() { return GetGiftPrefab("DailyGiftListItem"); }
Template attendPopup() { return GetGiftPrefab("PopupDailyGift"); }

Template m_common_goods_popupBtn2() {
    return ResourceManager::HasInstance() ? GetPrefab("Prefabs/PopUp/Common_popup_btn2") : nullptr;
}

}  // namespace PrefabsLib
