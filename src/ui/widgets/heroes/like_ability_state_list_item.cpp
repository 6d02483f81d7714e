/*
 * Fills a list entry from the row of a ScenarioFlag: face, name, bar colour, and the liking as a
 * share of the maximum. An unknown id leaves the entry as it is.
 */
#include "ui/widgets/heroes/like_ability_state_list_item.h"

#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "core/looks/sprites_lib.h"
#include "data/tables/story.h"
#include "engine/widgets/progress_bar.h"
#include "player/missions/user_interactives.h"
#include "player/my_user_data.h"
#include "ui/widget_util.h"

COMPONENT(LikeAbilityStateListItem)

void LikeAbilityStateListItem::ShowColor(engine::Object& bar, const ScenarioFlag& gauge) {
    // The check for '#' also keeps substr(1) from throwing on an empty code. A code that can't be
    // read leaves the bar's colour alone.
    if (engine::Color color;
        gauge.colorCode.starts_with('#') && engine::ReadField(bar, gauge.colorCode.substr(1), color))
        Util::SetUISpriteColor(bar.Find("Fill"), color);
}

void LikeAbilityStateListItem::SetLikeAbilityState(int scenarioFlagId, int scenarioId) const {
    const ScenarioFlag* const gauge = Rows<ScenarioFlag>()[scenarioFlagId];
    if (!gauge) return;
    Util::SetUITexture(object().Find("face"), SpritesLib::GetFaceTextureByUnitId(gauge->unitId));
    Util::SetUILabel(object().Find("stateText"), gauge->flagName);
    if (engine::Object* const bar = object().Find("stateBar")) ShowColor(*bar, *gauge);
    const int liking = Mine().interactives->GetAmbition(scenarioId, false, gauge->storyBookId, gauge->id,
                                                        TheBattle().scenarioModeLevel);
    // Half of MAX_LIKEABILITY gives 0.5. Values below 0 or above the maximum stay at the ends of
    // the bar.
    if (auto* const bar = object().GetInChildren<engine::ProgressBar>(true))
        bar->SetValue(std::clamp(static_cast<float>(liking) / ClientConst::MAX_LIKEABILITY, 0.0f, 1.0f));
}
