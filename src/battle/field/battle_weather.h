// The weather over the battle map: it changes from turn to turn, as likely as the map's climate has it, or as
// scripts and skills want it. It stands in runningBattle; fire goes by it.
#pragma once

#include "core/enums/sides.h"
#include "core/singleton.h"
#include "engine/objects/callback.h"

class BattleWeather : public SceneSingleton<BattleWeather> {
public:
    using Weather = Zorvik::Weather;

    // Once the map is there. Weathers id, 0 before.
    void InitWeather();
    int climateID() const { return m_climateID; }
    Weather GetNewWeather() const;  // drawn from the climate

    // `random` draws one. What isn't announced isn't recorded either: it is undone or done again.
    void SetWeather(Weather weather, bool isAnnounced = true);
    void BeginTurn();                    // that which a script has chosen for it, or else a drawn one
    engine::Event<> OnWeatherChanged;    // whenever it was set
    engine::Event<> OnWeatherAnnounced;  // it is another one, which the player should know

    // How well fire catches, spreads and dies, from 0 to 1.
    struct FireRates {
        float ignition = 0, spread = 0, extinguish = 0;
    };
    static FireRates GetFireRates(Weather weather);
    static FireRates GetFireRates();  // now

    static std::string_view GetWeatherName(Weather weather);
    // What a weather does, line by line: StringDefines ids, and as one text for the player.
    static std::vector<int> GetWeatherGuideTexts(Weather weather);
    static std::string GetWeatherGuide(Weather weather);

private:
    int m_climateID = 0;
};
