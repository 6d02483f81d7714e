// The server's events: on the left which there are, on the right what there is to do and to win in one of
// them. A common goal is counted while the player looks; bingo has a board of its own.
#pragma once

#include "commerce/events/custom_events.h"
#include "ui/ui_reuse_grid.h"
#include "ui/zorvik_ui_modal_popup.h"

class PanelCustomEvents : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    // Open asks the server for the events. If there are none, the player is told, and `onNone` is called.
    static engine::RoutineOf<bool> HasReward();  // asks the server whether a reward can be taken
    static engine::Routine Open(engine::Callback<void()> onNone = {});

    // A row of the list: something to do or to win.
    struct Entry {
        std::string description, progress;
        std::vector<RewardInfo> rewards;
        bool isClear = false, canGetReward = false;
        // the request that takes the reward, and its argument; none if the reward can't be taken by hand
        const char *request = nullptr, *argument = nullptr;
        std::uint64_t id = 0;
    };
    void Take(const Entry& entry) { StartRoutine(Request(entry)); }

    void OnDestroyed() override;
    void OnUpdate() override;

private:
    const CustomEventIngame* selected() const { return m_data.ingames[m_selected].get(); }
    void Select(std::uint64_t eventId);
    void UpdateUI() { m_isOld = true; }
    void ShowEvents();
    void ShowPicture(const CustomEventIngame& event);
    std::vector<Entry> EntriesOf(const CustomEventIngame& event) const;
    engine::Routine Request(Entry entry);

    void ShowWorld(const CustomEventIngame& event) const;
    void AskForWorldRecords();
    engine::Routine ReadWorldRecord(std::uint64_t unitId);
    void ShowRanking();

    void ShowBingo(const CustomEventIngame& event) const;
    void ShowBingoControls(const CustomEventIngame& event) const;
    void OpenRandomly() { StartRoutine(OpenBingo(0)); }
    void OpenSurely() { StartRoutine(OpenBingo(1)); }
    void OpenAll() { StartRoutine(OpenAllBingo()); }
    engine::Routine OpenBingo(int openType);
    engine::Routine OpenAllBingo();  // as many signs as the player can pay for
    // Returns the opened cell, or none when the server refuses. The rewards wait until they are shown.
    engine::RoutineOf<std::optional<int>> RequestOpening(std::uint64_t unitId, int openType);
    engine::Routine ShowOpened(int cell, int boardBefore);
    engine::Routine ShowSpecialRewards();
    bool EndIfLeft(std::uint64_t eventId);
    void EndOpening();
    void ShowRewardsLeft();
    void ClosePanelImpl() override;

    CustomEvents m_data;
    std::uint64_t m_selected = 0;
    bool m_isOld = true;
    bool m_isOpening = false;  // a bingo cell is being opened, until the player has seen its last reward
    std::vector<RewardInfo> m_rewards, m_specialRewards;  // those of cells that weren't shown yet
};

class CustomEventEntryItem : public UIReuseScrollViewCell<PanelCustomEvents::Entry> {
public:
    static void Describe(engine::ComponentClass& type);
    void UpdateData(const PanelCustomEvents::Entry& entry) override;

private:
    void OnClickRequestReward();
    PanelCustomEvents::Entry m_entry;
};

// The icon is only shown on the map while there are events.
class CustomEventIcon : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    void OnCreated() override { ToggleIconActive(false); }
    void ToggleIconActive(bool isActive);

private:
    void OnClickEvent();
};

// The players who have done most for an event.
class WorldEventRankingDetail : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type) { ZorvikUIModalPopup::Describe(type); }
    static engine::Routine RequestRankData(std::uint64_t rankUnitId);
};
