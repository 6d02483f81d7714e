#include "world/menu/menu_buttons.h"

#include "commerce/events/shop_events.h"
#include "player/goods/user_boxes.h"
#include "player/goods/user_items.h"
#include "player/goods/user_season_passes.h"
#include "player/land/management_alarm.h"
#include "player/missions/user_achievements.h"
#include "player/missions/user_common_missions.h"
#include "player/my_user_data.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/countdown_icons.h"
#include "world/menu/navigator.h"

COMPONENT(MenuButtons)

void MenuButtons::Describe(engine::ComponentClass& type) {
    type.Operation("ShowStore", &MenuButtons::ShowStore);
    type.Operation("ShowManagement", &MenuButtons::ShowManagement);
}

void MenuButtons::Listen(bool isOn) {
    const MyUserData& player = Mine();
    const engine::Callback<void()> update{this, &MenuButtons::UpdateAlarms};
    for (engine::Event<>* const event :
         {&player.commonMissions->updateCallback, &player.achievements->updateAchieveFinishCallback,
          &player.items->deserializeCallback, &player.userSeasonPasses->deserializeCashShopInfoCallback,
          &player.treasureBoxes->deserializeCallback})
        if (isOn)
            event->Add(update);
        else
            event->Remove(update);
}

void MenuButtons::OnUpdate() {
    if (!std::exchange(m_areAlarmsStale, false)) return;
    Util::SetObjectVisible(object().Find("BtnManagement/newtag"), Util::CheckManagementBtnAlarm());
    Util::SetObjectVisible(object().Find("BtnStore/Limit"), ShopEvents::InProgress());
    Util::SetObjectVisible(object().Find("BtnStore/newtag"),
                           TreasureBoxIconUI::isAvailableTreasureBox() > 0 ||
                               Mine().achievements->GetFinishedVipAchievementCount() > 0);
}

// Battles are left out of the menu, since the player is preparing one already.
void MenuButtons::ShowStore() { WorldMapMenu::Navigator::Show("상점", {"전투"}); }
void MenuButtons::ShowManagement() { WorldMapMenu::Navigator::Show("관리", {"전투"}); }
