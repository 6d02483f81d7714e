// The weather over the battle map: it changes from turn to turn, as likely as the map's climate has it, or as
// scripts and skills want it. runningBattle holds the present weather; fire depends on it.
#pragma once

#include "core/enums/sides.h"
#include "core/singleton.h"
#include "engine/objects/callback.h"

class BattleWeather : public SceneSingleton<BattleWeather> {
public:
    using Weather = Zorvik::Weather;

    // Called once the map is there. climateID is a Weathers id, and 0 before.
    void InitWeather();
    int climateID() const { return m_climateID; }
    Weather GetNewWeather() const;  // drawn from the climate

    // `random` draws a weather. A change that isn't announced isn't recorded either: it is being undone or
    // done again.
    void SetWeather(Weather weather, bool isAnnounced = true);
    void BeginTurn();  // sets the weather that a script has chosen for the turn, or else a drawn one
    engine::Event<> OnWeatherChanged;    // raised whenever the weather was set
    engine::Event<> OnWeatherAnnounced;  // raised when the player should know of another weather

    // How well fire catches, spreads and dies, from 0 to 1.
    struct FireRates {
        float ignition = 0, spread = 0, extinguish = 0;
    };
    static FireRates GetFireRates(Weather weather);
    static FireRates GetFireRates();  // the rates of the present weather

    static std::string_view GetWeatherName(Weather weather);
    // The effects of a weather: StringDefines ids, line by line, and one text for the player.
    static std::vector<int> GetWeatherGuideTexts(Weather weather);
    static std::string GetWeatherGuide(Weather weather);

private:
    int m_climateID = 0;
};
