// Names the heroes who are recommended.
#pragma once

#include "ui/popups/panel_popup_base.h"

class UserUnit;

class PanelPopupRecommendedUnits : public PanelPopupBase {
public:
    static void Show(std::vector<std::shared_ptr<UserUnit>> userUnits);

    void SetUnits(std::vector<std::shared_ptr<UserUnit>> userUnits);
    void UpdateUI();
    void Close() { ClosePanel(); }

private:
    void OnSetContext() override { UpdateUI(); }

    // Shared ownership keeps the heroes alive while the popup lists them. No entry may be null,
    // since UpdateUI reads the name of each.
    std::vector<std::shared_ptr<UserUnit>> m_userUnits;
};
