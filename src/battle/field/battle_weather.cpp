/*
 * Decides what weather a battle has and what it means for fire and for the player's texts. Each
 * turn takes the weather that a script has asked for, or else draws one by the chances of the
 * climate, and keeps it in runningBattle.weather. Announced changes go to the BattleRecorder as
 * actions, and undoing or redoing those comes back through SetWeather unannounced. InitWeather has
 * to find the climate first, since a draw without a climate row leaves the weather as it is.
 */
#include "battle/field/battle_weather.h"

#include "battle/field/geo_man.h"
#include "battle/record/battle_recorder.h"
#include "core/battle/random_generater.h"
#include "core/battle/running_battle.h"
#include "core/battle/running_script.h"
#include "core/battle/scene_data_pipe.h"
#include "core/texts/localization.h"
#include "data/tables/arena.h"
#include "data/tables/battle_maps.h"
#include "data/tables/texts.h"
#include "data/tables/tiles.h"

using Climate = Weather;  // a row of the game data

namespace {

struct WeatherEffects {
    Zorvik::Weather weather;
    int Climate::*chance;  // the weather's chance in a climate, in percent
    BattleWeather::FireRates fire;
    int firstGuideText, guideTexts;  // the first StringDefines id, and how many texts there are
    const char* name;
};
// The order counts: GetNewWeather walks the rows from the top, so moving one changes which weather
// a given random number yields.
const WeatherEffects weathers[] = {
    {Zorvik::Weather::serenity, &Climate::serenity, {1.0f, 0.8f, 0.3f}, 9010121, 1, "맑음"},
    {Zorvik::Weather::cloud, &Climate::cloud, {0.7f, 0.6f, 0.4f}, 9010122, 1, "흐림"},
    {Zorvik::Weather::rain, &Climate::rain, {0.0f, 0.2f, 0.9f}, 9010123, 3, "비"},
    {Zorvik::Weather::snow, &Climate::snow, {0.3f, 0.0f, 0.8f}, 9010126, 3, "눈"},
    {Zorvik::Weather::storm, &Climate::storm, {0.0f, 0.1f, 1.0f}, 9010129, 4, "폭풍"},
    {Zorvik::Weather::fog, &Climate::fog, {0.2f, 0.3f, 0.5f}, 9010133, 1, "안개"},
};
// Null for a weather without a row, such as random, so callers need a fallback.
const WeatherEffects* EffectsOf(Zorvik::Weather weather) {
    const auto found = std::ranges::find(weathers, weather, &WeatherEffects::weather);
    return found == std::end(weathers) ? nullptr : found;
}

class WeatherChange final : public BattleRecorder::Action {
public:
    WeatherChange(Zorvik::Weather from, Zorvik::Weather to) : m_prevWeather(from), m_newWeather(to) {}
    RECORD(WeatherChange, 31, m_prevWeather, m_newWeather)

    bool NeedToRecord() const override { return true; }
    void _Apply() override { BattleWeather::instance().SetWeather(m_newWeather, false); }
    void _Revert() override { BattleWeather::instance().SetWeather(m_prevWeather, false); }

private:
    Zorvik::Weather m_prevWeather{}, m_newWeather{};
};

// A script's choice of the weather counts for one turn.
class ChosenWeatherUsed final : public BattleRecorder::Action {
public:
    explicit ChosenWeatherUsed(Zorvik::Weather weather) : m_weather(weather) {}
    RECORD(ChosenWeatherUsed, 69, m_weather)

    bool NeedToRecord() const override { return true; }
    // random stands for no wish, so the turn after this one draws its weather again unless a
    // script chooses anew.
    void _Apply() override { runningScript.nextWeather = Zorvik::Weather::random; }
    void _Revert() override { runningScript.nextWeather = m_weather; }

private:
    Zorvik::Weather m_weather{};
};

}  // namespace

// Outside the arena GeoMan's mapID has to be set before. A climate once found is kept; while no
// row is found the id stays 0 and a later call tries again.
void BattleWeather::InitWeather() {
    if (m_climateID != 0) return;
    const SceneDataPipe& battle = TheBattle();
    if (battle.isArenaMode()) {
        if (const ArenaStage* const stage = Rows<ArenaStage>()[battle.arenaStageId])
            m_climateID = stage->weather;
    } else if (const BattleMap* const map = Rows<BattleMap>()[GeoMan::instance().mapID]) {
        m_climateID = map->weather;
    }
}

Zorvik::Weather BattleWeather::GetNewWeather() const {
    // Each chance is taken off the number until it drops below 0. With chances of 50, 30 and 20, a
    // draw of 60 leaves 10 and then -20, which picks the second row.
    int rest = RandomGenerater::Next(100, false);
    if (const Climate* const climate = Rows<Climate>()[m_climateID])
        for (const WeatherEffects& each : weathers)
            if ((rest -= climate->*each.chance) < 0) return each.weather;
    // Reached without a climate row, or when the chances add up to no more than the number drawn.
    return runningBattle.weather;
}

void BattleWeather::SetWeather(Zorvik::Weather weather, bool isAnnounced) {
    // The draw comes before the comparison and the record, so that the action holds the weather
    // drawn and redoing it needs no new draw.
    if (weather == Zorvik::Weather::random) weather = GetNewWeather();
    const Zorvik::Weather before = std::exchange(runningBattle.weather, weather);
    const bool isOther = weather != before;
    if (isOther && isAnnounced)
        BattleRecorder::Manager::Record(std::make_shared<WeatherChange>(before, weather));
    OnWeatherChanged.Raise();
    if (isOther && isAnnounced) OnWeatherAnnounced.Raise();
}

void BattleWeather::BeginTurn() {
    // Copied before _Apply resets it; random, when no script has asked, makes SetWeather draw.
    const Zorvik::Weather chosen = runningScript.nextWeather;
    if (chosen != Zorvik::Weather::random) {
        const auto used = std::make_shared<ChosenWeatherUsed>(chosen);
        used->_Apply();
        BattleRecorder::Manager::Record(used);
    }
    SetWeather(chosen);
}

BattleWeather::FireRates BattleWeather::GetFireRates(Zorvik::Weather weather) {
    const WeatherEffects* const effects = EffectsOf(weather);
    return effects ? effects->fire : FireRates();
}
BattleWeather::FireRates BattleWeather::GetFireRates() { return GetFireRates(runningBattle.weather); }

std::string_view BattleWeather::GetWeatherName(Zorvik::Weather weather) {
    const WeatherEffects* const effects = EffectsOf(weather);
    return effects ? effects->name : "";
}
std::vector<int> BattleWeather::GetWeatherGuideTexts(Zorvik::Weather weather) {
    std::vector<int> ids;
    // Storm, with 4 texts from 9010129 on, gives 9010129 to 9010132; an unknown weather gives an
    // empty list.
    if (const WeatherEffects* const effects = EffectsOf(weather))
        for (int i = 0; i < effects->guideTexts; ++i) ids.push_back(effects->firstGuideText + i);
    return ids;
}
std::string BattleWeather::GetWeatherGuide(Zorvik::Weather weather) {
    std::string guide;
    for (const int id : GetWeatherGuideTexts(weather)) {
        const StringDefine* const row = Rows<StringDefine>()[id];
        if (!row) continue;
        // The break goes before each text but the first, so a missing row leaves no blank line.
        if (!guide.empty()) guide += '\n';
        guide += Localization::Get(row->txt);
    }
    return guide;
}
