/*
 * Keeps the weather's pictures in line with the weather of the running battle, and shows a tooltip
 * that explains it. The pictures are polled: a late update compares the battle's weather with the
 * last one shown and swaps the effects when they differ. The tooltip is a routine instead, started
 * by the announcement of a weather or by the ShowWeatherInfo operation, and it waits for the
 * screen to be free before it reads the weather.
 */
#include "battle/show/weather_view.h"

#include "battle/field/battle_weather.h"
#include "battle/show/held_changes.h"
#include "core/battle/running_battle.h"
#include "core/battle/running_script.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sounds_lib.h"
#include "core/scene_util.h"
#include "data/tables/texts.h"
#include "engine/device/sound.h"
#include "engine/drawing/camera.h"
#include "ui/construction.h"
#include "ui/ui_label_localized.h"

COMPONENT(WeatherView)

void WeatherView::Describe(engine::ComponentClass& type) {
    type.Operation("ShowWeatherInfo", &WeatherView::ShowWeatherInfo);
}

void WeatherView::OnCreated() {
    BattleWeather& weather = BattleWeather::instance();
    weather.OnWeatherAnnounced.Add({this, &WeatherView::ShowWeatherInfo});
    ShowEffects();
}

void WeatherView::OnLateUpdate() {
    // While changes are held, the old picture stays. Skipping loses nothing, as the comparison in
    // ShowEffects finds the new weather in a later update.
    if (!HeldChanges::areThere()) ShowEffects();
}

static PrefabsLib::Template EffectOf(Zorvik::Weather weather) {
    using enum Zorvik::Weather;
    switch (weather) {
        case serenity:
            return PrefabsLib::m_weather_serenity();
        case cloud:
            return PrefabsLib::m_weather_cloud();
        case rain:
            return PrefabsLib::m_weather_rain();
        case snow:
            return PrefabsLib::m_weather_snow();
        case storm:
            return PrefabsLib::m_weather_storm();
        case fog:
            return PrefabsLib::m_weather_fog();
        default:
            return nullptr;
    }
}

void WeatherView::ShowEffects() {
    const Zorvik::Weather weather = runningBattle.weather;
    // Stores the new weather and compares the old one in one step. m_shown starts empty and so
    // equals no weather, which lets the first call through.
    if (std::exchange(m_shown, weather) == weather) return;
    const auto replace = [](engine::Object& parent, PrefabsLib::Template effect) {
        Extensions::DeleteChild(parent);
        if (effect) Util::InitLocalTransform(Util::InstantiateOn(effect, &parent));
    };
    if (engine::Camera* const camera = engine::Camera::Main(); camera && !m_onCamera) {
        constexpr std::string_view name = "WeatherEffectsOnCamera";
        // An object of this name that is already on the camera is used again, so the effects don't
        // get a second parent.
        m_onCamera = camera->object().Find(name);
        if (!m_onCamera) m_onCamera = camera->object().CreateChild(name);
    }
    if (m_onCamera) replace(*m_onCamera, EffectOf(weather));
    replace(object(), weather == Zorvik::Weather::cloud ? PrefabsLib::m_weather_cloud_world() : nullptr);
    if (runningBattle.isBattleStart) engine::SoundManager::PlaySE(SoundsLib::GetWeatherSoundEffect(weather));
}

void WeatherView::ShowWeatherInfo() { StartRoutine(ShowToolTip()); }

engine::Routine WeatherView::ShowToolTip() {
    // Before the battle starts, its opening has the screen, and then the banner of the first turn.
    if (!runningBattle.isBattleStart) {
        co_await engine::Seconds(8);
        co_await engine::Until([] { return runningBattle.isBattleStart && !runningScript.isRunning; });
        co_await engine::Seconds(2.5f);
    }
    // The weather changes between two turns, and the next one's banner stands where the tooltip will.
    co_await engine::While([] {
        const auto status = runningBattle.controlStatus;
        return status == ControlStatus::END_OWN_TURN || status == ControlStatus::TURN_TRANSITION ||
               status == ControlStatus::TURN_START;
    });
    if (m_toolTip) m_toolTip->DestroyNow();
    m_toolTip = Util::InstantiateOnUIRoot(PrefabsLib::m_turnToolTip());
    if (!m_toolTip) co_return;
    // Another call may replace m_toolTip during the wait below, so the routine keeps its own
    // reference. If a second tooltip comes 3 seconds later, it destroys this one, and this routine
    // then finds its reference empty and leaves the new one alone.
    const engine::Ref<engine::Object> shown = m_toolTip;
    if (engine::Object* const part = shown->Find("ToolTip_" + EnumName(runningBattle.weather))) {
        part->SetActive(true);
        int line = 0;
        // The number goes up even if a label or text is missing, so the second text belongs to
        // Label02 in any case.
        for (const int id : BattleWeather::GetWeatherGuideTexts(runningBattle.weather)) {
            auto* const label =
                Util::GetSpecificComponent<UILabelLocalized>(part, Format("Label{0:00}", ++line));
            const StringDefine* const row = Rows<StringDefine>()[id];
            if (label && row) label->SetKey(row->txt);
        }
    }
    co_await engine::Seconds(6.5f);
    if (shown) shown->Destroy();
}
