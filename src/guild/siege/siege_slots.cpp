/*
 * Turns plain slot numbers into siege slots and gives each slot the colour of its side.
 */
#include "guild/siege/siege_slots.h"

namespace GuildManager {

GuildSiegeFacilitySlot GetFacilitySlot(int facilitySlot) {
    // Numbers below 0 or above Common become Invalid, so no number outside the range is cast to
    // the enum.
    return facilitySlot < 0 || facilitySlot > ToInt(GuildSiegeFacilitySlot::Common)
               ? GuildSiegeFacilitySlot::Invalid
               : GuildSiegeFacilitySlot{facilitySlot};
}

FacilityColor GetFacilityColor(GuildSiegeFacilitySlot slot) {
    using enum GuildSiegeFacilitySlot;
    switch (slot) {
        case LeftFortress:
        case LeftDependency:
        case LeftFree1:
        case LeftFree2:
            return FacilityColor::Red;
        case RightFortress:
        case RightDependency:
        case RightFree1:
        case RightFree2:
            return FacilityColor::Blue;
        case Common:
            return FacilityColor::Purple;
        // Invalid ends up here.
        default:
            return FacilityColor::Black;
    }
}

}  // namespace GuildManager
