// What the annihilation war has brought a player, and will bring.
#pragma once

#include "core/texts/localized_text.h"
#include "player/goods/reward_info.h"
#include "ui/zorvik_ui_modal_popup.h"

struct RankingReward;

// Battles won and lost in this season and before, also on each field.
class PopupAnnihilationWarScoreDetail : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type) { ZorvikUIModalPopup::Describe(type); }
    static void Show();

private:
    void ShowPanelImpl() override;
};

// The reward of the season before. It stays until the player has taken it.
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

// What each place in the player's league brings.
class PopupAnnihilationWarRewardList : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type) { ZorvikUIModalPopup::Describe(type); }
    static void Show();

private:
    void ShowPanelImpl() override;
};

LocalizedText PlacesOf(const RankingReward& reward);  // for which it is
int LastRankedPlace(int leagueId);                    // below it, places are told in percent

// What the tier and the place of a season have brought, as replies tell it: each thing once, the tier's
// first.
std::vector<RewardInfo> ReadSeasonRewards(const JsonObject& packet);
