// A guide to the guild war: its rules, and all kinds of corps.
#pragma once

#include "ui/zorvik_ui_modal_popup.h"

class ZorvikButton;
struct GuildWarCorpsJob;

class PopupGuildWarHelper : public ZorvikUIModalPopup {
public:
    static void Show();

private:
    void ShowPanelImpl() override;
    void OnTabChanged(ZorvikButton& tab);  // shows the page that has the tab's name
    void ShowJob(const GuildWarCorpsJob& job) const;
};
