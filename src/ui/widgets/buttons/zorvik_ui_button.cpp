/*
 * Drops a tap during loading; otherwise updates the button's state before its action.
 */
#include "ui/widgets/buttons/zorvik_ui_button.h"

#include "core/zorvik_load_indicator.h"

void ZorvikUIButton::OnClick() {
    if (ZorvikLoadIndicator::HasInstance() && ZorvikLoadIndicator::instance().isLoading()) return;
    UpdateButtonState();
    OnClickImpl();
}
