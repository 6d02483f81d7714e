/*
 * Asks the parts of the player's data in turn whether something waits behind the management
 * button, and stops at the first that says yes.
 */
#include "player/land/management_alarm.h"

#include "player/goods/user_items.h"
#include "player/goods/user_season_passes.h"
#include "player/land/user_techs.h"
#include "player/missions/user_achievements.h"
#include "player/missions/user_common_missions.h"
#include "player/my_user_data.h"
#include "player/units/user_unit_relations.h"
#include "player/units/user_unit_trees.h"
#include "player/user_options.h"

using EnumData::CommonMissionType;

// Relation and season pass missions are left out along with the daily ones.
int Util::CountStoryMissions() {
    return Mine().commonMissions->GetCompleteMissionsCountExceptCategory(
        {CommonMissionType::DAILY, CommonMissionType::SEASONPASS, CommonMissionType::RELATION});
}

bool Util::CheckManagementBtnAlarm() {
    const MyUserData& mine = Mine();
    const auto isRewardWaiting = [&](CommonMissionType type) {
        return mine.commonMissions->GetCompleteCategoryMissionsCount(type) > 0;
    };
    // Season pass rewards count only while the option is on and the pass is bought. Relations
    // count through NewCount alone, since no check here asks for finished RELATION missions.
    return isRewardWaiting(CommonMissionType::DAILY) || CountStoryMissions() > 0 ||
           (UserOptions::instance().seasonpassEnabled && mine.userSeasonPasses->cashshopItemPurchased() &&
            isRewardWaiting(CommonMissionType::SEASONPASS)) ||
           mine.achievements->GetFinishedAchievementsCount() > 0 || GetFreeUnlockUnitTreeCount() > 0 ||
           GetNeedNewTagTechCount() > 0 || !mine.items->GetAddedItemsOnInventory().empty() ||
           (UserOptions::instance().relationEnabled && mine.unitRelations->NewCount() > 0);
}
