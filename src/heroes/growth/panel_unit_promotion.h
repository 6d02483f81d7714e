// What a hero gains by its next class, and what it still lacks for that: a page of the hero popup.
#pragma once

#include "core/texts/localized_text.h"
#include "heroes/details/hero_view.h"

class PanelUnitPromotion : public HeroView {
public:
    static void Describe(engine::ComponentClass& type);
    bool isProcessing() const override { return m_work.IsRunning(); }

private:
    // The hero's level comes first, then what the game data asks for.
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
