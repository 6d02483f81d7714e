// What a raid's boss and its helpers can do, explained.
#pragma once

#include "ui/zorvik_ui_modal_popup.h"

class ZorvikButton;

class RaidBossInfoPopup : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type) { ZorvikUIModalPopup::Describe(type); }
    static void Show(int raidType);

private:
    void Fill(int raidType) const;
};
