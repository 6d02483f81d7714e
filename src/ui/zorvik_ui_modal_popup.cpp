/*
 * Opens and closes a popup and tells DepthManager about it. ShowPanel pushes the popup and then
 * embeds it; Embed alone skips the push. The variants for the background set their flag first and
 * call the virtual ShowPanel, so a reusable popup is still reset.
 */
#include "ui/zorvik_ui_modal_popup.h"

#include "core/back_button.h"
#include "core/enum_field.h"
#include "ui/ui_components.h"

void ZorvikUIModalPopup::Describe(engine::ComponentClass& type) {
    type.Field("HasBg", &ZorvikUIModalPopup::HasBg);
    type.Field("HasVisibleBg", &ZorvikUIModalPopup::HasVisibleBg);
    type.Field("IgnoreTappingOutSide", &ZorvikUIModalPopup::IgnoreTappingOutSide);
    type.Field("DepthGrade", &ZorvikUIModalPopup::DepthGrade);
    type.Operation("ClosePanel", &ZorvikUIModalPopup::ClosePanel);
}

void ZorvikUIModalPopup::ShowPanel() {
    DepthManager::instance().PushPopup(*this);
    Embed();
}

void ZorvikUIModalPopup::ShowNoBgPanel() {
    HasBg = false;
    ShowPanel();
}

void ZorvikUIModalPopup::ShowInvisibleBgPanel() {
    HasVisibleBg = false;
    ShowPanel();
}

void ZorvikUIModalPopup::Embed() {
    object().SetActive(true);
    UIComponents::instance().UpdateButtonStatesForClosePanel();
    ShowPanelImpl();
}

void ZorvikUIModalPopup::ClosePanel() {
    ClosePanelImpl();
    if (UIComponents::hasInstance()) UIComponents::instance().UpdateButtonStatesForClosePanel();
    object().SetActive(false);
    // A popup shown by Embed alone was never pushed, so PopPopup must accept one that it doesn't
    // hold.
    if (DepthManager::hasInstance()) DepthManager::instance().PopPopup(*this);
    // Comes last, as the steps above still use the object.
    if (m_destoryWhenClose) object().Destroy();
}

void ZorvikUIModalPopup::OnBackKey() {
    if (BackButton* const button = object().GetInChildren<BackButton>())
        button->Execute();
    else
        OnTappingOutSide();
}

void ZorvikUIModalPopup::OnAlive(bool alive) {
    // Covers a popup that goes without ClosePanel, and would otherwise stay pushed.
    if (!alive && DepthManager::hasInstance()) DepthManager::instance().PopPopup(*this);
}

void ZorvikReusableUIModalPopup::ShowPanel() {
    // Must be set before the popup can close; one opened by Embed alone keeps the default and is
    // destroyed.
    m_destoryWhenClose = false;
    Reset();
    ZorvikUIModalPopup::ShowPanel();
}
