// The server's events: on the left which there are, on the right what there is to do and to win in one of
// them. A common goal is counted while the player looks; bingo has a board of its own.
#pragma once

#include "commerce/events/custom_events.h"
#include "ui/ui_reuse_grid.h"
#include "ui/zorvik_ui_modal_popup.h"

class PanelCustomEvents : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    // Asks the server for them. Tells the player when there are none, and then the caller.
    static engine::Routine Open(engine::Callback<void()> onNone = {});

    // Something to do or to win, as a row tells it.
    struct Entry {
        std::string description, progress;
        std::vector<RewardInfo> rewards;
        bool isClear = false, canGetReward = false;
        const char *request = nullptr, *argument = nullptr;  // which takes the reward; none: nobody does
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
    engine::Routine OpenBingo(int openType);
    engine::Routine ShowOpened(int cell, int boardBefore);
    engine::Routine ShowSpecialRewards(std::vector<RewardInfo> rewards);
    void EndOpening();

    CustomEvents m_data;
    std::uint64_t m_selected = 0;
    bool m_isOld = true;
    bool m_isOpening = false;  // a cell of the board, until its last reward was seen
};

class CustomEventEntryItem : public UIReuseScrollViewCell<PanelCustomEvents::Entry> {
public:
    static void Describe(engine::ComponentClass& type);
    void UpdateData(const PanelCustomEvents::Entry& entry) override;

private:
    void OnClickRequestReward();
    PanelCustomEvents::Entry m_entry;
};

// The button on the map, which is there while there are events.
class CustomEventIcon : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    void OnCreated() override { ToggleIconActive(false); }
    void ToggleIconActive(bool isActive);

private:
    void OnClickEvent();
};

// Who has done most for an event.
class WorldEventRankingDetail : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type) { ZorvikUIModalPopup::Describe(type); }
    static engine::Routine RequestRankData(std::uint64_t rankUnitId);
};
