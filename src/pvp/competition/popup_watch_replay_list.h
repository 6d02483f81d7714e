// Matches that were fought lately, to be seen again: of everybody, of the guild, of followed nations, or one's
// own.
#pragma once

#include "pvp/multiplay/replay.h"
#include "ui/ui_reuse_grid.h"
#include "ui/zorvik_ui_modal_popup.h"

class ZorvikButton;

class PopupWatchReplayList : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type) { ZorvikUIModalPopup::Describe(type); }
    static void Show();

private:
    void ShowPanelImpl() override;
    void OnTabClicked(ZorvikButton& tab);
    engine::Routine RequestReplays(int tab);

    engine::RoutineHandle m_request;
};

struct ReplayCellData {
    struct Player {
        std::string nationName;
        int faceUnitId = 0, skinItemId = 0;
        void Read(const JsonObject& json);
    };
    Multiplay::Replay replay;
    Player host, opponent;
};
class ReplayListItem : public UIReuseScrollViewCell<ReplayCellData> {
public:
    static void Describe(engine::ComponentClass& type);
    void UpdateData(const ReplayCellData& data) override;

private:
    void OnBtnReplay();
    void OnBtnShare();

    ReplayCellData m_data;
};
