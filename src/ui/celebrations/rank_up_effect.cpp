/*
 * Builds the level celebration from a prefab and fills in the face, level and texts from the
 * player's data at that moment. Requests go through PendingEffectManager, and the object is
 * created only when its queue reaches them. Closing the panel calls CallNext, which keeps that
 * queue moving.
 */
#include "ui/celebrations/rank_up_effect.h"

#include "core/looks/prefabs_lib.h"
#include "core/looks/sprites_lib.h"
#include "data/tables/seasons.h"
#include "player/goods/user_season_passes.h"
#include "player/my_user_data.h"
#include "ui/celebrations/pending_effect_manager.h"
#include "ui/construction.h"
#include "ui/widget_util.h"

COMPONENT(RankUpEffect)

template <RankUpEffect::RankUpType type>
engine::Object* RankUpEffect::RankUpEffectCall() {
    // Each value of type gives a separate function, so the queue can tell the two kinds apart and
    // drops a repeat of either while it waits.
    auto* const effect = Util::InstantiateOnUIRoot<RankUpEffect>(PrefabsLib::m_UserLevUpEffect());
    if (!effect) return nullptr;
    ms_shown = effect;
    effect->ShowPanel();
    effect->ShowEffect(type);
    return &effect->object();
}

void RankUpEffect::ShowRankUpEffect() {
    RegistRankUpEffect();
    PendingEffectManager::instance().CallEffect();
}
void RankUpEffect::RegistRankUpEffect() {
    PendingEffectManager::instance().RegisterEffectCall(RankUpEffectCall<RankUpType::LordRankUp>, true);
}
void RankUpEffect::ShowSeasonPassLevelUpEffect(int levelUpCount) {
    // The queued call takes no arguments, so the count is kept in this static until
    // ShowSeasonPassLevel reads it.
    ms_levelUpCount = levelUpCount;
    PendingEffectManager::instance().RegisterEffectCall(RankUpEffectCall<RankUpType::SeasonPassLevelUp>);
    PendingEffectManager::instance().CallEffect();
}

void RankUpEffect::ShowEffect(RankUpType type) {
    const MyUserData& mine = Mine();
    Util::SetUITexture(object().Find("Ready/Face_BG/Face"),
                       SpritesLib::GetFaceTexture(mine.kingUnit().get()));
    if (type == RankUpType::SeasonPassLevelUp) return ShowSeasonPassLevel();
    Util::SetUILabel(object().Find("Ready/Face_BG/Level_Board/Level"), std::to_string(mine.info->level()));
}
void RankUpEffect::ShowSeasonPassLevel() {
    const UserSeasonPasses& passes = *Mine().userSeasonPasses;
    const auto& pass = passes.GetCurrentSeasonPass();
    const SeasonPass* const row = pass ? UserSeasonPasses::GetSeasonPassPd(pass->yyyymm) : nullptr;
    // Without a current pass, its table row or a positive maxExp, the prefab's own texts stay.
    if (!row || row->maxExp < 1) return;
    Util::SetUILabel(object().Find("Ready/Title"), "군사Rank 상승");
    // Both amounts are per level: 3 levels at a getTrainPoint of 100 show 300.
    Util::SetUILabel(object().Find("Ready/Popup_bg/Label"),
                     {"훈련병 {0}, 정예병 {1}을 획득하였습니다.", ms_levelUpCount * row->getTrainPoint,
                      ms_levelUpCount * row->getPaidPoint});
    Util::SetUILabel(object().Find("Ready/Face_BG/Level_Board/Level"),
                     std::to_string(passes.GetCurrentLevel()));
}

// The next effect begins, also when a shortcut or a match has closed this one.
void RankUpEffect::ClosePanelImpl() { PendingEffectManager::instance().CallNext(); }
