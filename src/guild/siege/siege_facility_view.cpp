/*
 * Fills one facility marker on a castle's land from the guild's siege data, and gives other
 * screens two helpers, for a facility's picture and for the colour of its side. Initiate finds the
 * place by the marker's slot and the table row by the place's facility id, then either hides the
 * marker or fills its parts. Choose passes the marker itself to the callback that Initiate
 * received.
 */
#include "guild/siege/siege_facility_view.h"

#include "core/enum_field.h"
#include "core/looks/sprites_lib.h"
#include "data/tables/guild_siege.h"
#include "guild/guild_data.h"
#include "guild/siege/guild_siege_war.h"
#include "guild/siege/guild_siege_war_flow_controller.h"
#include "guild/siege/siege_slots.h"
#include "ui/widget_util.h"

COMPONENT(GuildSiegeUIFacility)

void Util::ShowSiegeFacility(engine::Object* picture, int facilityId) {
    // The row may be null; the picture is then given a null texture.
    const GuildSiegeTownFacility* const row = Rows<GuildSiegeTownFacility>()[facilityId];
    SetUITexture(
        picture,
        row ? SpritesLib::GetTexture("TextureAtlas/UI/Guild/Siege/" + std::string(row->thumbnail)) : nullptr);
}

engine::Color Util::GetSiegeSideColor(EnumData::GuildSiegeFacilitySlot slot) {
    switch (GuildManager::GetFacilityColor(slot)) {
        using enum GuildManager::FacilityColor;
        case Red:
            return {0.86f, 0.28f, 0.22f};
        case Blue:
            return {0.36f, 0.58f, 0.88f};
        case Purple:
            return {0.68f, 0.46f, 0.86f};
        default:
            return {0, 0, 0, 0};
    }
}

void GuildSiegeUIFacility::Describe(engine::ComponentClass& type) {
    type.Field("facilitySlot", &GuildSiegeUIFacility::facilitySlot);
    type.Operation("Choose", &GuildSiegeUIFacility::Choose);
}

void GuildSiegeUIFacility::Initiate(GuildData& guild, PanelType panelType, OnClick onClick) {
    const GuildSiegeWarFacilityWar* const place = guild.siegeWar().facilityWars[facilitySlot];
    const GuildSiegeTownFacility* const row =
        place ? Rows<GuildSiegeTownFacility>()[place->facilityId] : nullptr;
    object().SetActive(row != nullptr);  // an empty place shows nothing
    if (!row) return;
    m_onClick = std::move(onClick);
    facilityId = row->id;
    Util::ShowSiegeFacility(object().Find("Picture"), facilityId);
    Util::SetUILabel(object().Find("Name"), row->name);
    const bool hasFallen = SiegeFlow().HasFallen(*place);
    Util::SetObjectVisible(object().Find("Clear"), hasFallen);
    // Each refill clears the highlight, so a caller that keeps a choice has to call Select again
    // afterwards.
    Select(false);

    // With 5 defenders of whom 3 are alive, DefenceSetting shows "5", and the other panel types
    // show "3/5", or the word for fallen once the place has fallen.
    const int defenders = place->loadedMemberNum();
    LocalizedText state{"{0}", defenders};
    if (panelType != PanelType::DefenceSetting)
        state = hasFallen ? LocalizedText("함락") : LocalizedText("{0}/{1}", place->aliveCount(), defenders);
    // Green marks a place without defenders, and only for those who scout or attack.
    const bool isOpen = defenders == 0 && (panelType == PanelType::Recon || panelType == PanelType::Attack);
    Util::SetUILabel(object().Find("State"), isOpen ? engine::Color{0, 1, 0.215f} : engine::Color(), state);
}

void GuildSiegeUIFacility::Select(bool isSelected) const {
    Util::SetObjectVisible(object().Find("Select"), isSelected);
}
