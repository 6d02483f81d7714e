// Names the towns whose people have risen against their lord. The history of attacks waits for it.
#pragma once

#include "ui/zorvik_ui_modal_popup.h"

class PopupRiotOccurred : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type) { ZorvikUIModalPopup::Describe(type); }
    // Nothing without towns. Goes on with the map when no callback is given.
    static void Show(const std::vector<int>& townsList, engine::Callback<void()> callback = {});

private:
    void ClosePanelImpl() override;

    engine::Callback<void()> m_callback;
};
