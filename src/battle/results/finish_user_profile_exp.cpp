/*
 * Shows the player's level and experience after a battle and lets the gain run in. Apply sets the
 * bar to the state before the battle, and Animate then drives it through tween callbacks up to the
 * present state, so Apply has to come first. The static flags tell other screens whether the run
 * is over and whether a level was gained.
 */
#include "battle/results/finish_user_profile_exp.h"

#include "core/rounding.h"
#include "data/level_util.h"
#include "data/tables/jobs.h"
#include "engine/objects/tween.h"
#include "player/my_user_data.h"
#include "ui/celebrations/rank_up_effect.h"
#include "ui/widget_util.h"

COMPONENT(FinishUserProfileExp)

static constexpr const char* run = "showExpEffect";

void FinishUserProfileExp::Apply(int addUserExp) {
    const UserInfo& player = *Mine().info;
    // An old run is stopped before the fields change, or its callbacks would go on drawing with
    // the new numbers.
    engine::Tween::StopByName(object(), run);
    m_addUserExp = addUserExp;
    // The player's data must already hold the gain: with 1200 now and 150 won, the bar starts at
    // 1050.
    m_expBeforeBattle = player.exp() - addUserExp;
    m_hasShownLevelUp = false;
    Util::SetObjectVisible(object().Find("LevelUpEffect"), false);
    Show(m_expBeforeBattle, "Max");
    // Without a gain there is nothing to wait for, even if Animate is never called.
    isComplete = addUserExp < 1;
    willLevelUp = LevelUtil::GetUserLevel(m_expBeforeBattle) != player.level();
}

void FinishUserProfileExp::Show(int exp, const char* maxText) const {
    const int level = LevelUtil::GetUserLevel(exp);
    const LevelExp* const row = Rows<LevelExp>()[level];
    // With a userExpSum of 1000 and a need of 300, 1150 shows 150/300 and half a bar. A missing
    // row gives -1, which counts as the highest level.
    const int need = row ? row->userNeedEXP : -1, gained = row ? exp - row->userExpSum : 0;
    const bool isMax = need <= 0;
    Util::SetUILabel(object().Find("Ep_bar_bg/ExpValue"),
                     isMax ? LocalizedText(maxText) : LocalizedText("{0}/{1}", gained, need));
    Util::SetUIGauge(object().Find("Ep_bar_bg/Ep_bar"),
                     isMax ? 1 : static_cast<float>(gained) / static_cast<float>(need));
    Util::SetUILabel(object().Find("Lv/Value"), std::to_string(level));
}

void FinishUserProfileExp::Animate() {
    engine::Tween::ValueTo(object(), 0.0f, static_cast<float>(m_addUserExp),
                           {.name = run,
                            .time = 1.5f,
                            .delay = 0.5f,
                            .onUpdate = {this, &FinishUserProfileExp::OnUserExpEffectUpdate},
                            .onComplete = {this, &FinishUserProfileExp::OnUserExpEffectCompleted}});
}

void FinishUserProfileExp::OnUserExpEffectUpdate(float gained) {
    // Cutting off the fraction keeps the run from showing a point before it is reached.
    const int exp = m_expBeforeBattle + TruncToInt(gained);
    Show(exp, "MAX");
    const LevelExp* const next = Rows<LevelExp>()[LevelUtil::GetUserLevel(exp) + 1];
    // The final experience is compared, not the running one, and the flag lets the mark appear
    // once in a run.
    if (m_hasShownLevelUp || !next || Mine().info->exp() < next->userExpSum) return;
    m_hasShownLevelUp = true;
    Util::SetObjectVisible(object().Find("LevelUpEffect"), true);
}

void FinishUserProfileExp::OnUserExpEffectCompleted() {
    // The flag is set after the rank-up effect has been started, so whoever waits for isComplete
    // finds it already begun.
    if (m_hasShownLevelUp) RankUpEffect::ShowRankUpEffect();
    isComplete = true;
}
