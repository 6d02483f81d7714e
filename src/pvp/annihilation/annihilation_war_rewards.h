// The popups about results and rewards of the annihilation war.
#pragma once

#include "core/texts/localized_text.h"
#include "player/goods/reward_info.h"
#include "ui/zorvik_ui_modal_popup.h"

struct RankingReward;

// Battles won and lost, in this season and altogether, and for each map.
class PopupAnnihilationWarScoreDetail : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type) { ZorvikUIModalPopup::Describe(type); }
    static void Show();

private:
    void ShowPanelImpl() override;
};

// The reward of the last season. The popup stays until the player has taken it.
class PopupAnnihilationWarSeasonReward : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    static void Show();

private:
    void ShowPanelImpl() override;
    void OnClickProvideReward();
    engine::Routine ProvideReward();

    engine::RoutineHandle m_request;
};

// The rewards of all places in the player's league.
class PopupAnnihilationWarRewardList : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type) { ZorvikUIModalPopup::Describe(type); }
    static void Show();

private:
    void ShowPanelImpl() override;
};

LocalizedText PlacesOf(const RankingReward& reward);  // the places that get the reward
int LastRankedPlace(int leagueId);                    // places after this one are rewarded by percentage

// The rewards for tier and place of a season, from the server's reply. Equal goods are added up; the tier's
// come first.
std::vector<RewardInfo> ReadSeasonRewards(const JsonObject& packet);
