// The passives page of the hero popup: all effects on the hero, in groups that can be folded.
#pragma once

#include "heroes/details/hero_view.h"

struct PassiveRow;

class PanelUnitPassive : public HeroView {
public:
    static void Describe(engine::ComponentClass& type);

    void OnEnabled() override;
    void OnDisabled() override;

private:
    void OnShow() override;
    void UpdateUI() override;
    void ShowGroup(engine::Object& line, std::size_t group);
    void ShowRow(engine::Object& line, const PassiveRow& row);
    void ToggleShowActivated();

    void ChangePassive(const PassiveRow& row);
    engine::Routine ChangeGeneralEffect(int place);

    bool m_showActivatedOnly = false;
    std::array<bool, 5> m_isFolded{};
    engine::RoutineHandle m_request;
};
