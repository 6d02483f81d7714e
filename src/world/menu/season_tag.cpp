#include "world/menu/season_tag.h"

#include "data/tables/seasons.h"
#include "engine/application.h"
#include "engine/device/preferences.h"
#include "pvp/competition/competition_manager.h"

COMPONENT(SeasonTag)

// The season's name is kept on the device, to be shown until the server has answered.
static constexpr const char* lastSeasonKey = "LAST_COMPETITION_SEASON_NAME";

void SeasonTag::OnEnabled() {
    if (!m_label) return;
    m_label->SetKey(engine::Stored().GetText(lastSeasonKey));
    StartRoutine(UpdateMatchInfo());
}

engine::Routine SeasonTag::UpdateMatchInfo() {
    co_await Competition().GetMatchInfo(false, false);
    const Season* const season = Competition().currentSeason;
    if (!season || !m_label) co_return;
    m_label->SetKey(season->name);
    engine::Stored().SetText(lastSeasonKey, season->name);
}
