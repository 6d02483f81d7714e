// Whoever is watched has no battle yet: what that player does, and the way out.
#pragma once

#include "core/enums/modes.h"
#include "ui/zorvik_ui_modal_popup.h"

class PopupWatchWaiting : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    static void Show(const std::string& nationName, EnumData::MultiplayUserState state);
    void OnTappingOutSide() override {}

private:
    void ShowPanelImpl() override;
    void ShowState(EnumData::MultiplayUserState state) const;
    void LeaveWatch();
    void OnStateChanged(std::uint64_t uid, EnumData::MultiplayUserState state);
};
