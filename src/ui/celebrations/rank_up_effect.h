// Celebrates a new level of the player, or of the season's pass.
#pragma once

#include "ui/zorvik_ui_modal_popup.h"

class RankUpEffect : public ZorvikUIModalPopup {
public:
    static void ShowRankUpEffect();
    static void RegistRankUpEffect();  // waits for the next CallEffect
    static void ShowSeasonPassLevelUpEffect(int levelUpCount);
    // Whether no effect of this kind is on show.
    static bool isCompleted() { return !ms_shown; }

    static void Dismiss() {  // does the same as a tap
        if (ms_shown) ms_shown->OnTappingOutSide();
    }

private:
    void ClosePanelImpl() override;
    enum class RankUpType { LordRankUp, SeasonPassLevelUp };

    template <RankUpType type>
    static engine::Object* RankUpEffectCall();
    void ShowEffect(RankUpType type);
    void ShowSeasonPassLevel();

    static inline engine::Ref<RankUpEffect> ms_shown;
    static inline int ms_levelUpCount = 0;
};
