// Badges for what a hero brings as lord or as mayor. Tapping a badge opens its tooltip.
#pragma once

#include <memory>

#include "engine/objects/callback.h"
#include "engine/objects/object.h"

class UserTown;
class UserUnit;

class LordEffectUI : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type) { type.Operation("Explain", &LordEffectUI::Explain); }
    void SetLordEffect(std::shared_ptr<UserUnit> lord, bool autoTooltip = true);
    const std::shared_ptr<UserUnit>& userUnit() const { return m_lord; }
    engine::Callback<void(LordEffectUI&)> OnClickHandler;  // called for a tap if autoTooltip is false

private:
    void Explain();

    std::shared_ptr<UserUnit> m_lord;
    bool m_autoTooltip = true;
};

// The effect of a mayor; grey when it doesn't help the town.
class MayorEffectUI : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type) { type.Operation("Explain", &MayorEffectUI::Explain); }
    void SetMayorEffect(std::shared_ptr<UserUnit> mayor, std::shared_ptr<UserTown> town,
                        bool autoPopup = true);
    void SetUnknown() { SetMayorEffect(nullptr, nullptr); }
    const std::shared_ptr<UserUnit>& userUnit() const { return m_mayor; }
    engine::Callback<void(MayorEffectUI&)> OnClickHandler;  // called for a tap if autoPopup is false

private:
    void Explain();

    std::shared_ptr<UserUnit> m_mayor;
    std::shared_ptr<UserTown> m_town;
    bool m_autoPopup = true;
};
