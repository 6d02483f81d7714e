// The slots of a castle in a guild siege: a fortress and facilities on either side, and one for both sides.
#pragma once

#include "core/client_const.h"
#include "core/enums/guild.h"

namespace GuildManager {

using EnumData::GuildSiegeFacilitySlot;
// Red stands for the left side, Blue for the right, Purple for the shared slot and Black for no
// valid one.
enum class FacilityColor { Red, Blue, Purple, Black };

GuildSiegeFacilitySlot GetFacilitySlot(int facilitySlot);
constexpr bool IsFortressSlot(GuildSiegeFacilitySlot slot) {
    return slot == GuildSiegeFacilitySlot::LeftFortress || slot == GuildSiegeFacilitySlot::RightFortress;
}
// Common counts as a facility, while Invalid is neither a facility nor a fortress.
constexpr bool IsFacilitySlot(GuildSiegeFacilitySlot slot) {
    return !IsFortressSlot(slot) && slot != GuildSiegeFacilitySlot::Invalid;
}
// Invalid isn't a fortress, so it gets the facility's limit here and in the next two functions.
// Test the slot first where that matters.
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
// The slot is ignored: the limit is six for each of them.
constexpr int GetMaxAttackUnitNum(GuildSiegeFacilitySlot) { return 6; }
FacilityColor GetFacilityColor(GuildSiegeFacilitySlot slot);

}  // namespace GuildManager
