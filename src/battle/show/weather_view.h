// What is seen and heard of the weather over the battle map. The battle's scene has it on the object
// "WeatherEffectsOnWorld"; what goes with the camera hangs on that.
#pragma once

#include "core/enums/sides.h"
#include "engine/objects/object.h"
#include "engine/objects/routine.h"

class WeatherView : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    void ShowWeatherInfo();  // what the weather does, for some seconds: the weather's button asks for it

    void OnCreated() override;
    void OnLateUpdate() override;

private:
    void ShowEffects();
    engine::Routine ShowToolTip();

    std::optional<Zorvik::Weather> m_shown;
    engine::Ref<engine::Object> m_onCamera, m_toolTip;
};
