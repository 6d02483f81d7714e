// Rankings of players and guilds, of this period and the last one. Rankings that each league has for itself
// share one entry of the menu.
#pragma once

#include "core/enums/modes.h"
#include "social/ranking/rank_row.h"
#include "ui/zorvik_ui_modal_popup.h"

class ZorvikButton;

// The object "Ranking".
class PanelRanking : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    // rankId: Rankings id; 0 opens the first of the menu. Where each league has a ranking of its own, the
    // player's is shown.
    static void Show(int rankId = 0);

    void OnCreated() override;

    // An entry of the menu: one ranking, or one for each league.
    struct Entry {
        std::vector<const Ranking*> rankings;
        std::size_t chosen = 0;
        engine::Ref<engine::Object> object = {};
    };

private:
    using RankRows = std::vector<RankRow::Pointer>;
    struct Period {
        RankRow::Pointer mine;
        RankRows rows;
    };

    void ShowPanelImpl() override;
    void ClosePanelImpl() override;
    void MakeMenu();
    void SelectRankId(int rankId);
    void Choose(Entry& entry, std::size_t place);
    void OnPrev() { Step(-1); }
    void OnNext() { Step(1); }
    void Step(int places);
    engine::Routine RequestRankData(const Ranking& ranking);
    Period ReadPeriod(const Ranking& ranking, const JsonObject& body, bool isCurrent);
    void OnTabChanged(ZorvikButton& button);
    void UpdateRankDetail();
    void OnClickListItem(const RankRow::Pointer& tapped);
    engine::Routine ShowRankers(RankRow::Pointer row);

    std::vector<Entry> m_entries;
    std::size_t m_entry = 0;
    int m_selectedRankID = 0;
    bool m_isCurrent = true;
    bool m_hidesMap = false;  // the buttons of the world map return when the panel closes
    Period m_current, m_previous;
};

// The best members of a guild.
class PopupGuildRankerList : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type) { ZorvikUIModalPopup::Describe(type); }
    static void Show(const std::vector<RankRow::TopRanker>& rankers);
};
class UIGuildRankerListItem : public UIReuseScrollViewCell<RankRow::TopRanker> {
public:
    static void Describe(engine::ComponentClass&) {}
    void UpdateData(const RankRow::TopRanker& ranker) override;
};
