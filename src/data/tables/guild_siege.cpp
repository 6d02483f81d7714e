#include "data/tables/guild_siege.h"

#include "data/permanent_data.h"

const GuildSiegeSlot* PermanentDataUtil::GetGuildSiegeSlotBySlotNo(EnumData::GuildSiegeFacilitySlot slot) {
    return Tables().guildSiegeSlots.First(&GuildSiegeSlot::slotNo, ToInt(slot));
}
