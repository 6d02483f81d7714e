// Lists of matches to watch or to replay: of a tier, the guild, followed nations, a nation that the player
// names, or the player's own.
#pragma once

#include "heroes/lists/list_sort_popups.h"
#include "pvp/multiplay/match_records.h"
#include "ui/ui_reuse_grid.h"
#include "ui/zorvik_ui_modal_popup.h"

class ZorvikButton;

// The data of a row: either watch or replay is set. Rows are reused for other matches, so the records are
// shared.
struct MatchCellData {
    std::shared_ptr<Multiplay::Watch> watch = {};
    std::shared_ptr<Multiplay::Replay> replay = {};
    std::shared_ptr<Multiplay::MultiplayUserData> userData, opponentData;  // none for unknown players
    engine::Callback<void()> onReplay = {};                                // called when the replay begins
};

class MatchListItem : public UIReuseScrollViewCell<MatchCellData> {
public:
    static void Describe(engine::ComponentClass& type);
    void UpdateData(const MatchCellData& data) override;
    void UpdateTimeLabel() const;  // updates the time of a running battle

private:
    void ShowWatchData() const;
    void ShowReplayData() const;
    void Look();
    void OnShare();
    void SelectOpenRange();
    engine::Routine SetOpenRange(std::shared_ptr<Multiplay::Replay> replay);
    void OnBtnHostFace();
    void OnBtnOpponentFace();

    MatchCellData m_data;
    engine::RoutineHandle m_request;
};

// The menu that chooses whose matches are listed.
class MatchListFilter : public ListSortPopup {
public:
    CLASS_ENUM(Filter, Recommended, Normal, Guild, Follower, ByName, Mine)
    static const char* NameOf(Filter filter, bool isReplay);
    void Show(Filter current, bool isReplay, engine::Callback<void(Filter)> choose);
};

class PopupWatchReplayList : public ZorvikUIModalPopup {
public:
    using Filter = MatchListFilter::Filter;

    static void Describe(engine::ComponentClass& type);
    static void Show();
    static Filter GetFilter();  // the open list's filter

    void OnDestroyed() override;

private:
    void ShowPanelImpl() override;
    void OnTabClicked(ZorvikButton& tab);
    void ShowFilter();
    void Choose(Filter filter);
    void OnPrevTier() { ChangeTier(-1); }
    void OnNextTier() { ChangeTier(1); }
    void ChangeTier(int step);
    void OnRefreshClicked();
    void OnTimer();

    engine::Routine AskForName();
    void Request();
    void Request(Filter filter, std::string nationName);
    engine::Routine Load(Filter filter, std::string nationName, std::uint64_t firstSrl);
    void LoadNext();
    void Take(const JsonObject& reply);
    void UpdateUI();
    void UpdateHeadDesc() const;

    bool m_isReplay = false;
    bool m_mayAskAgain = false;  // if the first tier's list is empty, another tier is asked for
    Filter m_filter = Filter::Recommended;
    int m_tier = 0;  // 0: the server chooses the tier
    std::string m_nationName;
    std::vector<std::shared_ptr<Multiplay::Watch>> m_watches;
    std::vector<std::shared_ptr<Multiplay::Replay>> m_replays;
    Multiplay::Users m_users;
    engine::RoutineHandle m_loading, m_asking;
};
