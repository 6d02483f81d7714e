/*
 * Keeps icons with a countdown up to date. While an icon is awake, CountdownIcon has the central
 * timer call ShowIcon, which reads the current state afresh, sets what is visible and writes the
 * remaining time through SetLabel. The icons store no countdown of their own, so a changed end
 * time shows at the next call.
 */
#include "ui/widgets/buttons/countdown_icons.h"

#include "commerce/store/panel_store.h"
#include "commerce/store/store_lists.h"
#include "core/build.h"
#include "core/central_timer.h"
#include "modes/instances/panel_instance_lobby.h"
#include "modes/pedlar_state_manager.h"
#include "net/server_time.h"
#include "player/goods/user_boxes.h"
#include "player/missions/user_instance.h"
#include "player/my_user_data.h"
#include "ui/widget_util.h"
#include "world/map/world_map_control_flow.h"

COMPONENT(TreasureBoxIconUI)
COMPONENT(PackManIconUI)
COMPONENT(PackManHelpIconUI)

void CountdownIcon::OnAwake(bool awake) {
    // Adding and removing must name the same object and method, as the callback is what identifies
    // the timer.
    const engine::Callback<void()> show{this, &CountdownIcon::ShowIcon};
    if (awake) {
        CentralTimer::instance().AddTimer(1, show);
        ShowIcon();  // ShowIcon may hide the object, which removes the timer
    } else if (CentralTimer::HasInstance()) {
        CentralTimer::instance().RemoveTimer(show);
    }
}
void CountdownIcon::SetLabel(const char* format, TimeSpan time) const {
    const int seconds = static_cast<int>(time.totalSeconds());
    // 3725 seconds give 1, 2 and 5 for hours, minutes and seconds, and 62 as the fourth value, the
    // minutes in all, for formats without hours.
    Util::SetUILabel(object().Find("Label"),
                     {format, seconds / 3600, seconds / 60 % 60, seconds % 60, seconds / 60});
}

void TreasureBoxIconUI::ShowIcon() {
    // MinValue stands for a box that can be opened now; any other value is the time at which one
    // opens.
    const DateTime opens = Util::GetTreasureBoxRemainTime();
    const bool isAvailable = opens == DateTime::MinValue;
    Util::SetObjectVisible(object().Find("newtag"), isAvailable);
    // With this country code the label has a fixed text and no countdown, so "newtag" alone tells
    // that a box is ready.
    if (Util::IsValidCountryCode(EnumData::CountryCode::JPN))
        Util::SetUILabel(object().Find("Label"), "왕의 보물 상자");
    else if (isAvailable)
        Util::SetUILabel(object().Find("Label"), "수령가능");
    else
        SetLabel("{0:00}:{1:00}:{2:00}", opens - ServerTime::Now());
    // Calls OnAvailable once per change and not at each tick. The exchange has to stand first:
    // behind isAvailable it would be skipped while no box is ready, and the next change would go
    // unnoticed.
    if (!std::exchange(m_wasAvailable, isAvailable) && isAvailable) OnAvailable();
}
int TreasureBoxIconUI::isAvailableTreasureBox() {
    const auto& boxes = *Mine().treasureBoxes;
    return static_cast<int>(std::ranges::count_if(Util::GetTreasureBoxesAsCoolTime(), [&](int boxId) {
        return boxes[boxId] && boxes[boxId]->IsAvailable();
    }));
}

void PackManIconUI::Describe(engine::ComponentClass& type) {
    type.Operation("OnClick", &PackManIconUI::OnClick);
}
void PackManIconUI::OnClick() { PanelStore::Show(EnumData::ShopMode::PACKMAN); }
bool PackManIconUI::isAvailablePackManShop() {
    if (!PedlarStateManager::IsShopOpen()) return false;
    const StoreLists::List* const goods = StoreLists::Find(EnumData::ShopMode::PACKMAN);
    // A list that isn't found counts as available; otherwise one item with an amount other than 0
    // is enough.
    return !goods ||
           std::ranges::any_of(goods->items, [](const StoreItem& each) { return each.amount != 0; });
}
void PackManIconUI::ShowIcon() {
    // Hiding the object also ends its timer, so it takes a call or activation from elsewhere to
    // bring the icon back.
    object().SetActive(PedlarStateManager::IsShopOpen());
    if (PedlarStateManager::IsShopOpen())
        SetLabel("{0:00}:{1:00}:{2:00}", PedlarStateManager::packManShopLimit - ServerTime::Now());
}

void PackManHelpIconUI::Describe(engine::ComponentClass& type) {
    type.Operation("OnClick", &PackManHelpIconUI::OnClick);
}
void PackManHelpIconUI::ShowIcon() {
    const auto instance = PedlarStateManager::GetActivePackManUserInstance();
    object().SetActive(instance != nullptr);
    if (instance) SetLabel("{0:00}:{1:00}:{2:00}", instance->remainedTime());
}
void PackManHelpIconUI::OnClick() {
    // Asked again at the tap, since the instance may have ended after the last tick.
    const auto instance = PedlarStateManager::GetActivePackManUserInstance();
    if (!instance) return;
    // An open lobby is led to the instance directly; otherwise the way goes over the world map.
    if (PanelInstanceLobby* const lobby = PanelInstanceLobby::instance())
        lobby->Go({.Mode = EnumData::EventType::Limited, .InstanceId = instance->instId});
    else
        WorldMapControlFlow::GoToInstance(instance->instId);
}
