// Rules of guilds that several screens share.
#pragma once

#include <string>

#include "core/client_const.h"
#include "core/date_time.h"
#include "core/enums/guild.h"

struct GuildPresentHistory;

namespace GuildManager {

// Whether a text is valid; if not, the player is told what is wrong.
bool ValidateGuildName(const std::string& guildName);
bool ValidateRecruitMsg(const std::string& recruitMsg, int limitLength);

// How an entry of the present log came about: a key of the texts.
std::string_view GetPresentTypeText(const GuildPresentHistory& history);
std::string GetDonationExpireDate();

// ---- The castle in a siege

using EnumData::GuildSiegeFacilitySlot;
enum class FacilityColor { Red, Blue, Purple, Black };

GuildSiegeFacilitySlot GetFacilitySlot(int facilitySlot);
constexpr bool IsFortressSlot(GuildSiegeFacilitySlot slot) {
    return slot == GuildSiegeFacilitySlot::LeftFortress || slot == GuildSiegeFacilitySlot::RightFortress;
}
constexpr bool IsFacilitySlot(GuildSiegeFacilitySlot slot) {
    return !IsFortressSlot(slot) && slot != GuildSiegeFacilitySlot::Invalid;
}
constexpr int GetMaxFacilityMemberNum(GuildSiegeFacilitySlot slot) {
    return IsFortressSlot(slot) ? ClientConst::GuildSiegeWarFortressMemberNum
                                : ClientConst::GuildSiegeWarFacilityMemberNum;
}
constexpr int GetMaxFacilityDefUnitNum(GuildSiegeFacilitySlot slot) {
    return IsFortressSlot(slot) ? ClientConst::GuildSiegeWarFortressDefDeckNum
                                : ClientConst::GuildSiegeWarFacilityDefDeckNum;
}
constexpr int GetMaxFacilityAtkUnitNum(GuildSiegeFacilitySlot slot) {
    return IsFortressSlot(slot) ? ClientConst::GuildSiegeWarFortressAtkDeckNum
                                : ClientConst::GuildSiegeWarFacilityAtkDeckNum;
}
constexpr int GetMaxAttackUnitNum(GuildSiegeFacilitySlot) { return 6; }
FacilityColor GetFacilityColor(GuildSiegeFacilitySlot slot);

}  // namespace GuildManager
