/*
 * Shows how far the occupation has come, as a bar and a percentage. CheckFlag() compares the save
 * flag with m_toValue and starts an animation when it differs; OnEnabled() jumps straight to the
 * share of m_toValue. Both end in Show().
 */
#include "pvp/battlefield/popup_battle_occupied.h"

#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "core/rounding.h"
#include "data/tables/battle_fields.h"
#include "engine/objects/tween.h"
#include "engine/widgets/progress_bar.h"
#include "player/missions/user_save_flags.h"
#include "player/my_user_data.h"
#include "ui/widget_util.h"
#include "world/map/world_map_control_flow.h"

COMPONENT(PopupBattleOccupied)

static constexpr const char* animation = "occupation";

void PopupBattleOccupied::OnStarted() {
    // Otherwise the battle's buttons would show the gauge.
    if (!TheBattle().isBattleFieldMode()) return object().Destroy();
    Mine().saveflags->registerCallback.Add({this, &PopupBattleOccupied::CheckFlag});
    // Called once directly, so that a value set before the subscription is shown too.
    CheckFlag();
}

// The share of the field's seizeTurn that has passed.
static float ShareOf(int turns) {
    // 3 turns of a seizeTurn of 10 give 0.3. A missing field or a seizeTurn of 0 gives 0, which
    // avoids a division by zero.
    const BattleField* const field = Rows<BattleField>()[ActingFieldId()];
    return field && field->seizeTurn > 0 ? static_cast<float>(turns) / static_cast<float>(field->seizeTurn)
                                         : 0;
}
void PopupBattleOccupied::OnEnabled() {
    // A running animation would overwrite the value shown in the next line.
    engine::Tween::StopByName(object(), animation);
    Show(ShareOf(m_toValue));
}

void PopupBattleOccupied::CheckFlag() {
    const int value = Mine().saveflags->GetSaveFlagValue(ClientConst::BattleFieldOccupiedSaveflagId);
    // Stores the new value and compares the old one, so an unrelated flag change does not restart
    // the animation.
    if (std::exchange(m_toValue, value) == value) return;
    const auto* const bar = object().GetInChildren<engine::ProgressBar>(true);
    engine::Tween::StopByName(object(), animation);
    // Starts from what the bar shows now. If it has reached 0.25 on its way to 0.3 and the new
    // share is 0.4, it goes on from 0.25 without a jump.
    engine::Tween::ValueTo(
        object(), bar ? bar->value() : 0, ShareOf(value),
        {.name = animation, .time = 1.5f, .onUpdate = {this, [this](float share) { Show(share); }}});
}

void PopupBattleOccupied::Show(float share) const {
    if (auto* const bar = object().GetInChildren<engine::ProgressBar>(true)) bar->SetValue(share);
    // The small addition makes up for float error before the cut: 28.99999 would become 28, but
    // 29.00999 gives 29. A third still shows as 33%.
    Util::SetUILabel(object().Find("Value"), {"{0}%", TruncToInt(share * 100 + 0.01f)});
}
