// The two-button popups in which an item is reinforced or a hero practises, a level at a time, for merit.
#pragma once

#include "ui/popups/panel_popup_2buttons.h"

class UserItem;
class UserUnit;

namespace GrowthPopup {

// What grows, how far it has come, and the price of the next level; at the last one just that.
void SetItemReinforce(PanelPopup2Buttons& popup, std::shared_ptr<UserItem> userItem);
void SetUnitLevPractice(PanelPopup2Buttons& popup, const UserUnit& userUnit);
int GetPracticeUnitLevNeedCost(const UserUnit& userUnit);

// After a step: runs the gauge to that experience, then calls back.
void ReinforceGaugeEffect(const PanelPopup2Buttons& popup, int to, engine::Callback<void()> callback);
void SetReinforceGauge(const PanelPopup2Buttons& popup, int value);  // at once

}  // namespace GrowthPopup
