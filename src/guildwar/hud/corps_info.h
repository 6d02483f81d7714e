// Kinds of corps with their values, for the player who raises a new one.
#pragma once

#include "ui/zorvik_ui_modal_popup.h"

struct GuildWarCorpsJob;

class UIGuildWarCorpsInfo : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    // After the free ones, corps cost war funds.
    static void ShowNewCreate(bool isFree);

private:
    void ShowPanelImpl() override;
    void RefreshCorpsData(const GuildWarCorpsJob& job);
    void OnBtnCreate();

    const GuildWarCorpsJob* m_job = nullptr;
    int m_createCost = 0;
    bool m_isFree = true;
};
