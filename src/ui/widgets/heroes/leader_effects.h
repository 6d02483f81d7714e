// The icon and the level of what a hero brings as the lord, or as the mayor of a town. A tap explains it.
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
    engine::Callback<void(LordEffectUI&)> OnClickHandler;  // in place of the tooltip

private:
    void Explain();

    std::shared_ptr<UserUnit> m_lord;
    bool m_autoTooltip = true;
};

// Grey where the town has nothing of it.
class MayorEffectUI : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type) { type.Operation("Explain", &MayorEffectUI::Explain); }
    void SetMayorEffect(std::shared_ptr<UserUnit> mayor, std::shared_ptr<UserTown> town,
                        bool autoPopup = true);
    void SetUnknown() { SetMayorEffect(nullptr, nullptr); }
    const std::shared_ptr<UserUnit>& userUnit() const { return m_mayor; }
    engine::Callback<void(MayorEffectUI&)> OnClickHandler;  // in place of the tooltip

private:
    void Explain();

    std::shared_ptr<UserUnit> m_mayor;
    std::shared_ptr<UserTown> m_town;
    bool m_autoPopup = true;
};
