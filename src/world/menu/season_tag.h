// The name of the current competition season, on the button that leads there.
#pragma once

#include "ui/ui_label_localized.h"

class SeasonTag : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type) { type.Field("label", &SeasonTag::m_label); }
    void OnEnabled() override;

private:
    engine::Routine UpdateMatchInfo();
    engine::Ref<UILabelLocalized> m_label;
};
