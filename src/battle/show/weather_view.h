// Pictures and sounds of the weather over the battle map. The component is on the object
// "WeatherEffectsOnWorld" of the battle's scene; effects that follow the camera are attached to the camera.
#pragma once

#include "core/enums/sides.h"
#include "engine/objects/object.h"
#include "engine/objects/routine.h"

class WeatherView : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    void ShowWeatherInfo();  // shows the weather's effects for some seconds: the weather's button calls it

    void OnCreated() override;
    void OnLateUpdate() override;

private:
    void ShowEffects();
    engine::Routine ShowToolTip();

    std::optional<Zorvik::Weather> m_shown;
    engine::Ref<engine::Object> m_onCamera, m_toolTip;
};
