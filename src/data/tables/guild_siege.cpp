/*
 * Finds a siege slot by its slotNo, not its id.
 */
#include "data/tables/guild_siege.h"

const GuildSiegeSlot* PermanentDataUtil::GetGuildSiegeSlotBySlotNo(EnumData::GuildSiegeFacilitySlot slot) {
    return Rows<GuildSiegeSlot>().First(&GuildSiegeSlot::slotNo, ToInt(slot));
}
