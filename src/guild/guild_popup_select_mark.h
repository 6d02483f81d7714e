// Lets the player choose a guild's emblem.
#pragma once

#include "ui/ui_reuse_grid.h"
#include "ui/zorvik_ui_modal_popup.h"

class GuildPopupSelectMark : public ZorvikUIModalPopup {
public:
    struct Choice {
        int current = 1;
        bool needCost = false;  // a guild pays for another emblem; one that is being founded only chooses
        int guildWarRank = 0;
        int freeMark = 0;                          // which a guild of rank in the guild war can take back
        engine::Callback<void(int)> onClose = {};  // only with a choice that holds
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
    std::vector<std::pair<engine::Ref<class GuildUIMarkListItem>, int>> m_waiting;  // for their pictures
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
