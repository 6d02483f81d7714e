/*
 * Keeps the alarms of a menu up to date. Events of the player's data and a timer tell it that
 * something may have changed, and OnUpdate shows the alarms again when the shared s_changes has
 * moved on. Listening lasts from OnStarted to OnDestroyed.
 */
#include "world/menu/marked_menu.h"

#include "commerce/store/panel_exchange_store.h"
#include "core/central_timer.h"
#include "player/goods/user_boxes.h"
#include "player/goods/user_items.h"
#include "player/goods/user_season_passes.h"
#include "player/land/user_towns.h"
#include "player/missions/user_achievements.h"
#include "player/missions/user_common_missions.h"
#include "player/missions/user_storybooks.h"
#include "player/my_user_data.h"
#include "ui/widgets/buttons/countdown_icons.h"

void MarkedMenu::OnStarted() {
    Listen(true);
    CentralTimer::instance().AddTimer(CentralTimer::MIN, {this, &MarkedMenu::LookAgain});
}
void MarkedMenu::OnDestroyed() {
    Listen(false);
    CentralTimer::instance().RemoveTimer({this, &MarkedMenu::LookAgain});
}

// Signing up and signing off go through one list, so a new source of alarms needs to be added only
// here.
void MarkedMenu::Listen(bool isOn) {
    const MyUserData& player = Mine();
    const engine::Callback<void()> onChange{this, &MarkedMenu::OnChange};
    for (engine::Event<>* const event :
         {&player.commonMissions->updateCallback, &player.achievements->updateAchieveFinishCallback,
          &player.items->deserializeCallback, &player.userSeasonPasses->deserializeCashShopInfoCallback,
          &player.treasureBoxes->deserializeCallback, &player.storybooks->deserializeCallback,
          &player.towns->deserializeCallback})
        if (isOn)
            event->Add(onChange);
        else
            event->Remove(onChange);
}

// Time alone opens boxes and shops, and begins the daily missions anew.
void MarkedMenu::LookAgain() {
    // The daily missions are renewed first, so that the alarms are judged by the new ones.
    Mine().commonMissions->RefreshDailyMissions();
    UpdateAlarms();
}

void MarkedMenu::OnUpdate() {
    // Several changes between two frames cost one redraw: with 4 shown and 6 reached, 6 is stored
    // and the alarms are shown once.
    if (std::exchange(m_shown, s_changes) != s_changes) ShowAlarms();
}

// One reason is enough for the mark, and the later ones aren't looked at once an earlier one
// holds.
bool MarkedMenu::IsMarkedShop() {
    return PackManIconUI::isAvailablePackManShop() || TreasureBoxIconUI::isAvailableTreasureBox() > 0 ||
           Mine().achievements->GetFinishedVipAchievementCount() > 0 ||
           PanelExchangeStore::CountNewShops() > 0;
}
