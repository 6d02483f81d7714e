// The two-button popups in which an item is reinforced or a hero practises, a level at a time, for merit.
#pragma once

#include "ui/popups/panel_popup_2buttons.h"

class UserItem;
class UserUnit;

namespace GrowthPopup {

// SetItemReinforce and SetUnitLevPractice show the hero or item, its progress, and the price of the next
// level; at the highest level just that it is reached.
void SetItemReinforce(PanelPopup2Buttons& popup, std::shared_ptr<UserItem> userItem);
void SetUnitLevPractice(PanelPopup2Buttons& popup, const UserUnit& userUnit);
int GetPracticeUnitLevNeedCost(const UserUnit& userUnit);

// Runs the gauge to the new experience, then calls back.
void ReinforceGaugeEffect(const PanelPopup2Buttons& popup, int to, engine::Callback<void()> callback);
void SetReinforceGauge(const PanelPopup2Buttons& popup, int value);  // without an effect

}  // namespace GrowthPopup
