// The popups about a week of the competition: rewards, tiers, and the next week's map.
#pragma once

#include "engine/drawing/texture.h"
#include "ui/zorvik_ui_modal_popup.h"

struct Tier;
class ZorvikButton;

namespace CompetitionPictures {

std::shared_ptr<engine::Texture> TierIcon(const Tier* tier);  // none without a tier

}

// The reward of last week, which stays until the player has taken it; or the notice that there is none.
class PopupCompetitionReward : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    // onFinish is called when the player closes the popup.
    static void Show(bool noReward, engine::Callback<void()> onFinish);
    static bool isAlive() { return s_open; }

private:
    void ShowPanelImpl() override;
    void OnClose();
    engine::Routine ProvideReward();

    static inline engine::Ref<PopupCompetitionReward> s_open;
    bool m_noReward = false;
    engine::Callback<void()> m_onFinish;
    engine::RoutineHandle m_request;
};

// Introduces a week's competition when the player sees it for the first time.
class PopupCompetitionStart : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type) { ZorvikUIModalPopup::Describe(type); }
    static void Show();
    static bool isAlive() { return s_open; }

private:
    void ShowPanelImpl() override;

    static inline engine::Ref<PopupCompetitionStart> s_open;
};

// Tells that the player has risen or fallen to another tier. Nothing is shown if one of the tiers is missing.
class PopupCompetitionTierChange : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type) { ZorvikUIModalPopup::Describe(type); }
    static void Show(const Tier* previous, const Tier* current);
};

// The rewards of places and tiers this week, and the limits that each tier sets to its players' equipment.
class PopupCompetitionRewardInfo : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type) { ZorvikUIModalPopup::Describe(type); }
    static void Show();

private:
    void ShowPanelImpl() override;
    void OnTabChanged(ZorvikButton& tab);
    void ListRewards(engine::Object& list) const;
    void ListRules(engine::Object& list) const;
};
