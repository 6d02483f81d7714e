// The catalogue of sounds: fixed ones, by name, and by the rows of the game's tables. What is not there is
// none.
#pragma once

#include "core/enums/sides.h"
#include "core/enums/world.h"
#include "core/looks/catalogue.h"
#include "engine/device/sound.h"

class UserUnit;

namespace SoundsLib {

using Clip = CatalogueEntry<engine::AudioClip>;
using engine::AudioClipPtr;

constexpr Clip GetAudioClip{"Sound/{0}"};
constexpr Clip BuildMagicSE{"Sound/SE/{0}"};

AudioClipPtr GetTownBGM(int townId);
AudioClipPtr GetEndPopupSoundEffect(bool isWin);
// A step: the ground's own sound, or else that of the job.
AudioClipPtr GetMoveSoundEffect(int jobId, int tileId);
AudioClipPtr GetConditionSoundEffect(int conditionId, bool isCast, bool isSpeedyAnimation);
// The sound of a single weather; throws for anything else.
AudioClipPtr GetWeatherSoundEffect(Zorvik::Weather weatherId);
AudioClipPtr GetBuildingUpgradeSE(int townID, EnumData::TownBuildingType buildingType);

// The voice of a selected unit: a sound of its own group, or else of its job's.
AudioClipPtr GetUnitVoice(const UserUnit* unitUnit);
AudioClipPtr GetUnitVoice(int unitId, int jobID);

// A sound of a group, in the player's voice language: any one, telling whether it is a voice, or the one at
// an index.
AudioClipPtr GetResource(int soundAliasID, bool& isVoice);
AudioClipPtr GetResource(int soundAliasID, int soundIndex);

constexpr Clip m_audioclip_confirm{"Sound/SE/SE_Select"};
constexpr Clip m_audioclip_art_name{"Sound/SE/SE_B_SpellUse"};
constexpr Clip m_audioclip_close{"Sound/SE/SE_Close"};
constexpr Clip m_audioclip_use_item{"Sound/SE/SE41"};
constexpr Clip m_audioclip_cancel{"Sound/SE/SE_Close"};
constexpr Clip m_audioclip_art_miss{"Sound/SE/SE_M_31"};
constexpr Clip m_audioclip_fail{"Sound/SE/SE02"};
constexpr Clip m_audioclip_cash_buy14{"Sound/SE/SE14"};
constexpr Clip m_audioclip_gamestart{"Sound/SE/SE04"};
constexpr Clip m_audioclip_clear_cloud{"Sound/SE/SE_Cloud"};
constexpr Clip m_audioclip_atk{"Sound/SE/SE07"};
constexpr Clip m_audioclip_notice_m34{"Sound/SE/SE_M_34"};
constexpr Clip m_audioclip_art{"Sound/SE/SE08"};
constexpr Clip m_audioclip_tooltip{"Sound/SE/SE_ToolTip"};
constexpr Clip m_audioclip_unit_levup{"Sound/SE/SE_B_Unit_Up"};
constexpr Clip m_audioclip_popupOn{"Sound/SE/SE_PopupOn"};
constexpr Clip m_audioclip_unit_classup{"Sound/SE/SE_ClassUp"};
constexpr Clip m_audioclip_popupOff{"Sound/SE/SE_PopupOff"};
constexpr Clip m_audioclip_unit_statup{"Sound/SE/SE_StatUp"};
constexpr Clip m_audioclip_getItem{"Sound/SE/SE_B_GetItem"};
constexpr Clip m_audioclip_item_levup{"Sound/SE/SE12"};
constexpr Clip m_audioclip_unitLvGet{"Sound/SE/SE_UnitLvGet"};
constexpr Clip m_audioclip_dead{"Sound/SE/SE22"};
constexpr Clip m_audioclip_tempation1{"Sound/SE/SE_M_temptation1"};
constexpr Clip m_audioclip_normal_atk_miss{"Sound/SE/SE_B_Defense"};
constexpr Clip m_audioclip_stampOn{"Sound/SE/SE_StampOn"};
constexpr Clip m_audioclip_critical_atk_miss{"Sound/SE/SE31"};
constexpr Clip m_audioclip_enter{"Sound/SE/SE_Enter"};
constexpr Clip m_audioclip_critical_atk{"Sound/SE/SE33"};
constexpr Clip m_audioclip_m_clear{"Sound/SE/SE_M_Clear"};
constexpr Clip m_audioclip_normal_atk_success{"Sound/SE/SE35"};
constexpr Clip m_audioclip_btnClick{"Sound/SE/SE_Button1"};
constexpr Clip m_audioclip_critical_atk_success{"Sound/SE/SE36"};
constexpr Clip audioclip_find{"Sound/SE/SE_Find"};
constexpr Clip audioclip_equip{"Sound/SE/SE_Equip"};

}  // namespace SoundsLib
