// Raises something by as many levels as the player likes: heroes, weapons and armour here, facilities
// elsewhere. It is paid with goods or with items that bring experience.
#pragma once

#include "heroes/growth/popup_level_plus_method.h"

class PopupLevelPlus : public ZorvikUIModalPopup {
public:
    using Means = PopupLevelPlusMethod::ItemData;
    using IdType = PopupLevelPlusMethod::IdType;

    static void Describe(engine::ComponentClass& type);

    engine::Callback<void()> OnUpdatedLev;  // whenever it has grown

protected:
    // What grows, as it is now.
    struct Target {
        LocalizedText name;
        int level = 1;
        int exp = 0, needExp = 1;        // within the level
        int scaleMin = 1, maxLevel = 1;  // what the slider shows; how far it can go
    };
    virtual Target GetTarget() const = 0;
    virtual std::pair<int, int> GetExpOfLevel(int level) const = 0;  // its begin and its length
    // The first is offered before the player has chosen.
    virtual std::vector<Means> GetMeans() const = 0;
    virtual int GetLevelUpCost(int toLevel, const Means& means) const = 0;
    virtual int GetFirstChoice(const Target& target) const { return target.level + 1; }
    virtual int GetLimitLevel(const Target& target) const { return target.maxLevel; }  // of the choice
    // "훈련", "강화": what the button says, and what it is called when it is done.
    struct Words {
        LocalizedText action, question, done;
    };
    virtual Words GetWords() const = 0;
    virtual const engine::Object* GetEffect() const;                 // played when it has grown
    virtual engine::RoutineOf<bool> Confirm(Means means, int cost);  // whether the player pays that
    virtual engine::RoutineOf<bool> Request(int toLevel, Means means, int cost) = 0;
    virtual void UpdateUI();
    virtual void OnTarget(int /*toLevel*/) const {}  // the player thinks of that level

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
