// Contents of time boxes: those of the arena, and those of the competition, tier by tier.
#pragma once

#include "ui/ui_reuse_grid.h"
#include "ui/zorvik_ui_modal_popup.h"

struct Tier;
struct TimeBox;
class ZorvikButton;

class PanelTimeBoxInfo : public ZorvikUIModalPopup {
public:
    CLASS_ENUM(Tab, Arena, Competition)  // as the tabs stand there

    static void Describe(engine::ComponentClass& type);
    static void ShowUI(Tab tab);

private:
    void ShowPanelImpl() override;
    void OnTabChanged(ZorvikButton& button);
    void Step(int tiers);
    void NextTier() { Step(1); }
    void PrevTier() { Step(-1); }
    void UpdateUI() const;

    Tab m_tab = Tab::Competition;
    const Tier* m_tier = nullptr;
};

// A box of the list, with what players of a tier find in it.
struct TimeBoxDescription {
    const TimeBox* box;
    int line;  // the index of the description for the tier
};
class TimeBoxInfoListItem : public UIReuseScrollViewCell<TimeBoxDescription> {
public:
    void UpdateData(const TimeBoxDescription& entry) override;
};
