// What a week of the competition has brought the player, and what the next one is about.
#pragma once

#include "engine/drawing/texture.h"
#include "ui/zorvik_ui_modal_popup.h"

struct Tier;
class ZorvikButton;

namespace CompetitionPictures {

std::shared_ptr<engine::Texture> TierIcon(const Tier* tier);  // none for no tier

}

// The reward of last week, which stays until the player has taken it; or that there is none.
class PopupCompetitionReward : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    // Calls back when the player is done with it.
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

// The player's first look at a week's competition.
class PopupCompetitionStart : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type) { ZorvikUIModalPopup::Describe(type); }
    static void Show();
    static bool isAlive() { return s_open; }

private:
    void ShowPanelImpl() override;

    static inline engine::Ref<PopupCompetitionStart> s_open;
};

// The player has risen or fallen. Without one of the two tiers there is nothing to tell.
class PopupCompetitionTierChange : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type) { ZorvikUIModalPopup::Describe(type); }
    static void Show(const Tier* previous, const Tier* current);
};

// What places and tiers will bring this week, and how far each tier limits what its players have built up.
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
