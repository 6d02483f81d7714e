/*
 * Shows in two popups how a story's persons feel about the player. The first replays the latest
 * change: it takes the present value, subtracts what the saved answer added, and a routine moves
 * the bar from that earlier value to the present one. The second lists the gauges that belong to
 * one storybook and runs the caller's callback when it closes.
 */
#include "heroes/relations/like_ability_popups.h"

#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sprites_lib.h"
#include "data/tables/story.h"
#include "engine/application.h"
#include "engine/widgets/grid.h"
#include "player/missions/user_interactives.h"
#include "player/my_user_data.h"
#include "ui/construction.h"
#include "ui/widget_util.h"
#include "ui/widgets/heroes/like_ability_state_list_item.h"

COMPONENT(PopupLikeAbility)
COMPONENT(PanelPopupLikeAbilityState)

static int DeltaOf(const SaveFlag& flag, int answer) {
    // The place in the array is the number of the answer, so answers 0 to 3 pick the four columns
    // of the row.
    const int deltas[] = {flag.value0_Ambition, flag.value1_Ambition, flag.value2_Ambition,
                          flag.value3_Ambition};
    // An answer outside 0 to 3 counts as no change; the gauge then starts and ends at the same
    // value.
    return answer >= 0 && answer < static_cast<int>(std::size(deltas)) ? deltas[answer] : 0;
}

PopupLikeAbility* PopupLikeAbility::Show(int saveFlagId, std::string_view dialog, std::string_view title) {
    const SaveFlag* const flag = Rows<SaveFlag>()[saveFlagId];
    // A missing flag row also leaves the popup null, so one check below covers both failures.
    auto* const popup =
        flag ? Util::InstantiateOnUIRoot<PopupLikeAbility>(PrefabsLib::likeAbilityPopup()) : nullptr;
    if (!popup) return nullptr;
    const engine::Object& object = popup->object();
    if (const ScenarioFlag* const gauge = Rows<ScenarioFlag>()[flag->scenarioFlag]) {
        Util::SetUITexture(object.Find("Face"), SpritesLib::GetFaceTextureByUnitId(gauge->unitId));
        Util::SetUILabel(object.Find("Relation"), title.empty() ? std::string_view(gauge->flagName) : title);
        if (engine::Object* const bar = object.Find("Gauge"))
            LikeAbilityStateListItem::ShowColor(*bar, *gauge);
    }
    Util::SetUILabel(object.Find("Dialog"), dialog);
    const SceneDataPipe& story = TheBattle();
    const UserInteractives& decisions = *Mine().interactives;
    // This value is taken to include the answer already, which is why the start is found by
    // subtraction: with 30 now and a delta of 5, the bar runs from 25 to 30.
    const int after =
        decisions.GetCurrentAmbition(story.storybookId, flag->scenarioFlag, story.scenarioModeLevel);
    const int answer =
        decisions.GetInteractiveSaveflagValue(story.storybookId, story.scenarioModeLevel, saveFlagId);
    popup->ShowPanel();
    popup->StartRoutine(popup->MoveGauge(after - DeltaOf(*flag, answer), after));
    return popup;
}

void PopupLikeAbility::ShowValue(int value) const {
    constexpr int most = ClientConst::MAX_LIKEABILITY;
    // The ratio is taken in float, since a division of whole numbers would give 0 for every value
    // below the maximum. The clamp keeps the bar between empty and full.
    Util::SetUIGauge(object().Find("Gauge/Fill"), static_cast<float>(std::clamp(value, 0, most)) / most);
}
engine::Routine PopupLikeAbility::MoveGauge(int before, int after) {
    constexpr float pause = 0.4f, duration = 1;
    ShowValue(before);
    co_await engine::Seconds(pause);
    for (float time = 0; time < duration; time += engine::Application::instance().time().delta) {
        // From 20 to 30, half of the duration gives 20 + 10 * 0.5 = 25. The cast cuts towards
        // zero, so a falling gauge works in the same way.
        ShowValue(before + static_cast<int>(static_cast<float>(after - before) * time / duration));
        co_await engine::NextFrame();
    }
    // The loop stops as soon as the time is up, mostly between two frames, so the exact end value
    // has to be set here. Only then does HasMoved turn true.
    ShowValue(after);
    m_hasMoved = true;
}

void PanelPopupLikeAbilityState::Show(int scenarioId, engine::Callback<void()> onClosed) {
    const Scenario* const scenario = Rows<Scenario>()[scenarioId];
    auto* const popup =
        scenario ? Util::InstantiateOnUIRoot<PanelPopupLikeAbilityState>(PrefabsLib::likeAbilityStatePopup())
                 : nullptr;
    if (!popup) return;
    popup->m_onClosed = std::move(onClosed);
    engine::Object* const rows = popup->object().Find("Grid");
    for (const ScenarioFlag& gauge : Rows<ScenarioFlag>())
        if (gauge.storyBookId == scenario->StorybookId)
            if (auto* const row = Util::InstantiateOn<LikeAbilityStateListItem>(
                    PrefabsLib::likeAbilityStateListItem(), rows))
                row->SetLikeAbilityState(gauge.id, scenarioId);
    // The grid is laid out once, after all rows are in it.
    if (auto* const grid = rows ? rows->Get<engine::Grid>() : nullptr) grid->Reposition();
    popup->ShowPanel();
}
