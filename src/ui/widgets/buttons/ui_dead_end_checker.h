// Dims the button beside it, so that a tap only tells why the button can't be used.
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
    engine::Color m_colors[3];  // the button's own colours: normal, hovered, pressed
};
