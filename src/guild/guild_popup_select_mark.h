// Lets the player choose a guild's emblem.
#pragma once

#include "ui/ui_reuse_grid.h"
#include "ui/zorvik_ui_modal_popup.h"

class GuildPopupSelectMark : public ZorvikUIModalPopup {
public:
    struct Choice {
        int current = 1;
        // A guild pays for another emblem, but not while it is being founded.
        bool needCost = false;
        int guildWarRank = 0;
        int freeMark = 0;  // the emblem that a guild with a rank in the guild war can take back for free
        engine::Callback<void(int)> onClose = {};  // runs only after a confirmed choice
    };
    static void Describe(engine::ComponentClass& type);
    static void Show(Choice choice);

    void OnUpdate() override;

private:
    friend class GuildUIMarkListItem;
    void ShowPanelImpl() override;
    void ClosePanelImpl() override;
    void Select(int mark);
    void OnChangeClicked();
    engine::Routine Change();

    Choice m_choice;
    int m_mark = 1;
    bool m_isConfirmed = false;
    // Rows that wait for their pictures.
    std::vector<std::pair<engine::Ref<class GuildUIMarkListItem>, int>> m_waiting;
};

struct GuildMarkCellData {
    int mark;
    engine::Ref<GuildPopupSelectMark> popup;
};

class GuildUIMarkListItem : public UIReuseScrollViewCell<GuildMarkCellData> {
public:
    static void Describe(engine::ComponentClass& type);  // templates bind Choose
    void UpdateData(const GuildMarkCellData& data) override;

private:
    friend GuildPopupSelectMark;
    void Choose();
    GuildMarkCellData m_data;
};
