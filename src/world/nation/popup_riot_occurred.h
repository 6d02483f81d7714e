// Names the towns whose people have revolted. The history of attacks opens only after this popup.
#pragma once

#include "ui/zorvik_ui_modal_popup.h"

class PopupRiotOccurred : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type) { ZorvikUIModalPopup::Describe(type); }
    // Does nothing without towns. Without a callback the map's next news follow.
    static void Show(const std::vector<int>& townsList, engine::Callback<void()> callback = {});

private:
    void ClosePanelImpl() override;

    engine::Callback<void()> m_callback;
};
