#include "world/menu/season_tag.h"

#include "data/tables/seasons.h"
#include "engine/application.h"
#include "engine/preferences.h"
#include "pvp/competition_manager.h"

COMPONENT(SeasonTag)

// The last one that the device knows, until the server has told.
static constexpr const char* lastSeasonKey = "LAST_COMPETITION_SEASON_NAME";

void SeasonTag::OnEnabled() {
    if (!m_label) return;
    m_label->SetKey(engine::Application::instance().preferences().GetText(lastSeasonKey));
    StartRoutine(UpdateMatchInfo());
}

engine::Routine SeasonTag::UpdateMatchInfo() {
    co_await CompetitionManager::instance().GetMatchInfo(false, false);
    const Season* const season = CompetitionManager::instance().currentSeason;
    if (!season || !m_label) co_return;
    m_label->SetKey(season->name);
    engine::Application::instance().preferences().SetText(lastSeasonKey, season->name);
}
