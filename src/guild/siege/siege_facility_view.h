// A facility on the land of a guild: its picture, who holds it, and whether it has fallen.
#pragma once

#include "core/enums/guild.h"
#include "engine/objects/callback.h"
#include "engine/objects/object.h"

class GuildData;

class GuildSiegeUIFacility : public engine::Component {
public:
    using Slot = EnumData::GuildSiegeFacilitySlot;
    using PanelType = EnumData::GuildSiegeWarOrderType;
    using OnClick = engine::Callback<void(GuildSiegeUIFacility&)>;

    static void Describe(engine::ComponentClass& type);
    Slot facilitySlot = Slot::Invalid;  // the facility's place, set by the template
    int facilityId = 0;                 // GuildSiegeTownFacilities id; 0 while the facility isn't known

    void Initiate(GuildData& guild, PanelType panelType, OnClick onClick = {});
    void Select(bool isSelected) const;

private:
    void Choose() { m_onClick(*this); }
    OnClick m_onClick;
};

namespace Util {

void ShowSiegeFacility(engine::Object* picture, int facilityId);
// The colour of the left, the right or the common side.
engine::Color GetSiegeSideColor(EnumData::GuildSiegeFacilitySlot slot);

}  // namespace Util
