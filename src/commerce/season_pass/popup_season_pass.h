// The levels of the month's pass, with what each brings to everybody and to those who have bought it; and the
// button on the map that leads there.
#pragma once

#include "commerce/season_pass/season_pass.h"
#include "ui/ui_reuse_grid.h"
#include "ui/zorvik_ui_modal_popup.h"

class PopupSeasonPass : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    static engine::Routine Open();

    struct Level {
        int level = 0;
        const SeasonPassReward *normal = nullptr, *elite = nullptr;
    };
    // Takes the reward, or without one all that wait.
    void Take(const SeasonPassReward* reward) { StartRoutine(Request(reward)); }

    void OnCreated() override;
    void OnDestroyed() override;
    void OnUpdate() override;

private:
    void UpdateUI() { m_isOld = true; }
    void ShowLevels();
    void OnPassButton() { Take(nullptr); }
    void OnMissionButton();
    void OnPurchaseButton();
    engine::Routine Request(const SeasonPassReward* reward);

    const SeasonPass* m_pass = nullptr;
    bool m_isOld = true;
};

class SeasonPassListItem : public UIReuseScrollViewCell<PopupSeasonPass::Level> {
public:
    static void Describe(engine::ComponentClass& type);
    void UpdateData(const PopupSeasonPass::Level& level) override;

private:
    void ShowHalf(const char* path, const SeasonPassReward* reward, SeasonPassUIUtil::Track track) const;
    void OnCompleteNormalButton() { Take(m_level.normal); }
    void OnCompleteEliteButton() { Take(m_level.elite); }
    void Take(const SeasonPassReward* reward) const;

    PopupSeasonPass::Level m_level;
};

class SeasonPassButton : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    void OnCreated() override;
    void OnDestroyed() override;
    void OnStarted() override;

private:
    // Goes on when a list hides the button.
    static engine::Routine AskForTicket(engine::Ref<SeasonPassButton> button);
    void UpdateNewTag();
    void Open();

    int m_seenLevel = 0;  // the pass's level when the player last looked at it
};
