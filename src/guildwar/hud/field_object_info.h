// All about a corps or a building on the field: how it looks, its stats, and what helps or hinders it now.
#pragma once

#include "guildwar/entities/data_tables.h"
#include "ui/zorvik_ui_modal_popup.h"

class UIGuildWarFieldObjectInfo : public ZorvikUIModalPopup {
public:
    static void Show(const GuildWar::CorpsData& corps);
    static void Show(const GuildWar::BuildingData& building);

private:
    struct Stats {
        int atk, def, inte, agi, mor;
    };
    void ShowCommon(const GuildWar::GuildData* guild, const Stats& stats, int power, int most);
    void ShowPassives(const auto& passives, int now);
};
