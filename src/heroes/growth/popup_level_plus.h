// The base class of popups that raise something by several levels: heroes, weapons and armour here,
// facilities elsewhere. The player pays with goods, or with items that give experience.
#pragma once

#include "heroes/growth/popup_level_plus_method.h"

class PopupLevelPlus : public ZorvikUIModalPopup {
public:
    using Means = PopupLevelPlusMethod::ItemData;
    using IdType = PopupLevelPlusMethod::IdType;

    static void Describe(engine::ComponentClass& type);

    engine::Callback<void()> OnUpdatedLev;  // called after each rise

protected:
    // The state of what is to be raised.
    struct Target {
        LocalizedText name;
        int level = 1;
        int exp = 0, needExp = 1;        // experience within the current level
        int scaleMin = 1, maxLevel = 1;  // the slider's lowest value, and the highest level
    };
    virtual Target GetTarget() const = 0;
    // the experience at which the level begins, and the experience that it takes
    virtual std::pair<int, int> GetExpOfLevel(int level) const = 0;
    // The first means is selected until the player chooses another.
    virtual std::vector<Means> GetMeans() const = 0;
    virtual int GetLevelUpCost(int toLevel, const Means& means) const = 0;
    virtual int GetFirstChoice(const Target& target) const { return target.level + 1; }
    // the highest level that the player can pay for, which the slider marks
    virtual int GetPayableLevel(const Target& target) const { return target.maxLevel; }
    // The button's text, the question, and the message afterwards, such as "훈련" or "강화".
    struct Words {
        LocalizedText action, question, done;
    };
    virtual Words GetWords() const = 0;
    virtual const engine::Object* GetEffect() const;  // the effect that is played after a rise
    // asks whether to pay; true when the player agrees
    virtual engine::RoutineOf<bool> Confirm(Means means, int cost);
    virtual engine::RoutineOf<bool> Request(int toLevel, Means means, int cost) = 0;
    virtual void UpdateUI();
    virtual void OnTarget(int /*toLevel*/) const {}  // called when the player chooses another level

    void ShowPanelImpl() override;
    const Means& means() const { return m_means; }
    void SetMeans(const Means& means);

private:
    void OnPopupLevelPlusMethod();
    void PlusUnitLevel();
    engine::Routine Grow();
    void ShowCost();
    void AnimateGauge(const Target& before) const;

    Means m_means;
    int m_currTargetLevel = 0;
    engine::RoutineHandle m_request;
};
