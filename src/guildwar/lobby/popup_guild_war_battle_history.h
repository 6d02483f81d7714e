// The contributions of all who fought in a guild war: one that goes on, or one that is over.
#pragma once

#include "core/json.h"
#include "ui/ui_reuse_grid.h"
#include "ui/zorvik_ui_modal_popup.h"

namespace GuildWar {
class DataTables;
}

struct GuildWarDeeds {
    void Read(const JsonObject& json);

    int emblem = 0, guildWarRank = 0;
    std::string guildName, nationName;
    int kills = 0, deaths = 0, occupations = 0, destructions = 0, contribution = 0, usedGold = 0;
};

class GuildWarBattleHistoryListItem : public UIReuseScrollViewCell<GuildWarDeeds> {
public:
    void UpdateData(const GuildWarDeeds& deeds) override;
};

class PopupGuildWarBattleHistory : public ZorvikUIModalPopup {
public:
    static void Show(const GuildWar::DataTables& war);
    static void OutGameShow(int worldId, int battleWorldId, int townId, std::uint64_t guildId);

private:
    static PopupGuildWarBattleHistory* Open();
    engine::Routine Load(int worldId, int battleWorldId, int townId, std::uint64_t guildId);
    void SetData(std::vector<GuildWarDeeds> deeds);
    void SortBy(std::size_t column);  // the same column again turns the order round
    void UpdateUI();

    std::vector<GuildWarDeeds> m_deeds;
    std::size_t m_column = 6;  // the contribution
    std::array<bool, 8> m_isAscending{};
};
