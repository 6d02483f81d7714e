// Beside a button: can dim it, so that a tap tells why it leads nowhere and does nothing else.
#pragma once

#include "core/localized_text.h"
#include "engine/widgets/button.h"

class UIDeadEndChecker : public engine::Component {
public:
    void SetDimmed(bool dimmed, LocalizedText notice = {});

    void OnEnabled() override;

private:
    void OnButtonClick();

    bool m_dimmed = false;
    LocalizedText m_notice;
    std::optional<engine::ActionList> m_storedActions;  // what the button does otherwise
    engine::Color m_colors[3];                          // … and how it looks: normal, hovered, pressed
};
