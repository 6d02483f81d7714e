// The promotion page of the hero popup: the benefits of the next class, and the conditions for it.
#pragma once

#include "core/texts/localized_text.h"
#include "heroes/details/hero_view.h"

class PanelUnitPromotion : public HeroView {
public:
    static void Describe(engine::ComponentClass& type);
    bool isProcessing() const override { return m_work.IsRunning(); }

private:
    // The first condition is the hero's level, the others come from the game data.
    struct Condition {
        std::string_view icon;
        LocalizedText text;
        float progress;
        bool isMet() const { return progress >= 1; }
    };
    std::vector<Condition> GetConditions() const;

    void UpdateUI() override;
    void ShowClass(engine::Object* part, int jobLevel, const std::vector<LocalizedText>& benefits) const;
    void ShowConditions() const;
    void AutoPromotionUnit();
    engine::Routine Promote();

    engine::RoutineHandle m_work;
};
