/*
 * Explains to the player why taxes can't come in now: a popup for full stores, and a countdown for
 * a town that was taxed a moment ago. The popup takes its text from the stores that are full at
 * that moment, and its button leads towards the building to enlarge. The countdown is a tween over
 * the remaining seconds that writes the label and finally destroys the component.
 */
#include "world/map/harvest_widgets.h"

#include "engine/objects/tween.h"
#include "net/server_time.h"
#include "player/land/user_towns.h"
#include "player/my_user_data.h"
#include "player/user_info.h"
#include "ui/widget_util.h"
#include "world/map/world_map_control_flow.h"
#include "world/town/panel_popup_upgrade_building.h"
#include "world/town/town_buttons.h"

COMPONENT(PanelPopupStorageFull)
COMPONENT(HarvestRemainTimeEffect)

static const char* MessageAboutFullStores() {
    const MyUserData& player = Mine();
    const bool isFoodFull = player.info->food() >= player.GetUserMaxFood();
    const bool isSilverFull = player.info->silver() >= player.GetUserMaxSilver();
    // The case of both stores must come first, since either test below would also hold then and
    // name just one of the two buildings.
    if (isFoodFull && isSilverFull)
        return "자원 보관 한도를 초과했습니다.\n수도에서 국가은전고와 국가군량고를 개발해 최대 보관 한도를 "
               "확장하세요";
    if (isFoodFull)
        return "자원 보관 한도를 초과했습니다.\n수도에서 국가군량고를 개발해 최대 보관 한도를 확장하세요";
    if (isSilverFull)
        return "자원 보관 한도를 초과했습니다.\n수도에서 국가은전고를 개발해 최대 보관 한도를 확장하세요";
    // With room in both stores there is no message, and Show leaves the label as the popup has it.
    return nullptr;
}

void PanelPopupStorageFull::Show() {
    auto* const popup = CreateInstance<PanelPopupStorageFull>();
    if (!popup) return;
    popup->SetTitle("자원 한도 초과");
    if (const char* const message = MessageAboutFullStores()) popup->SetLabel1(message);
    popup->SetYes("이동");
    popup->SetCancel("닫기");
    popup->OnYes.Add([] {
        const int capital = Mine().towns->GetCapitalTownId();
        // The upgrade window opens directly just when the town's buttons are there and the acting
        // town is the capital. Otherwise the player is taken to the capital first.
        if (!TownButtons::instance() || ActingTownId() != capital)
            return WorldMapControlFlow::instance().ManageTown(capital);
        using enum EnumData::TownBuildingType;
        // A tie goes to food: levels 3 and 3 open the food building, levels 4 and 3 the one for
        // silver.
        const bool isFoodLower = Mine().info->maxFoodLev <= Mine().info->maxSilverLev;
        PanelPopupUpgradeBuilding::Show(isFoodLower ? USER_TOTAL_FOOD : USER_TOTAL_SILVER);
    });
    popup->ShowPanel();
}

void HarvestRemainTimeEffect::OnStarted() {
    constexpr int rest = 60;  // seconds between two harvests of a town
    const auto& town = ActingTown();
    if (!town) return Destroy();
    // The older of the two harvests counts. With food taken 50 seconds ago and silver 20 seconds
    // ago, 60 - 50 leaves 10 seconds.
    const DateTime earlier = std::min(town->foodHarvestDateTime, town->silverHarvestDateTime);
    const int remaining = rest - static_cast<int>((ServerTime::Now() - earlier).totalSeconds());
    if (remaining < 1) return Destroy();
    // The value runs from the remaining seconds down to 1, not to 0, so the label doesn't reach 0
    // before the component goes.
    engine::Tween::ValueTo(object(), static_cast<float>(remaining), 1.0f,
                           {.name = "HarvestRemainTimeAnim",
                            .time = static_cast<float>(remaining),
                            .onUpdate = {this, &HarvestRemainTimeEffect::ShowSeconds},
                            .onComplete = {this, &HarvestRemainTimeEffect::Destroy}});
}
void HarvestRemainTimeEffect::ShowSeconds(float seconds) {
    // The cast drops the fraction, so 9.9 is shown as 9.
    Util::SetUILabel(&object(), {"{0}초", static_cast<int>(seconds)});
}
