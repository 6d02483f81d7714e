// Beside a button: can dim it, so that a tap tells why it leads nowhere and does nothing else.
#pragma once

#include "core/texts/localized_text.h"
#include "engine/widgets/button.h"

class UIDeadEndChecker : public engine::Component {
public:
    void SetDimmed(bool dimmed, LocalizedText notice = {});

private:
    void TellWhy();

    bool m_dimmed = false;
    LocalizedText m_notice;
    engine::Color m_colors[3];  // how the button looks otherwise: normal, hovered, pressed
};
