// The selected corps or building of another player: its owner, its strength, and its ground. The player's own
// corps is shown on another panel.
#pragma once

#include "guildwar/entities/data_tables.h"

class UIGuildWarBottomDetailInfo : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    void OnUpdate() override;

private:
    void Show(const GuildWar::CorpsData& corps);
    void Show(const GuildWar::BuildingData& building);
    void ShowCommon(const GuildWar::GuildData* guild, const GuildWar::GuildWarGuildColors::TeamColors& colors,
                    const GuildWar::TileData* tile, bool isThing, int power, int most);
    void OnClickProfile();
    void OnClickConditionGrid();
    void OnClickUnitFace();  // moves the camera to the selected corps or building

    float m_untilUpdate = 0;
};
