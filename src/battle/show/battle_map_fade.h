// A colour comes over the battle map, or goes, while a template that has this is shown.
//
//     <BattleMapFade from="00000000" to="000000A0" duration="0.4" targetType="ExceptUnits"/>
#pragma once

#include "core/enum.h"
#include "core/singleton.h"

class BattleMapFade : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    CLASS_ENUM(applyTarget, All, ExceptUnits)

    engine::Color from, to;
    float duration = 0, delay = 0;
    bool ignoreTimescale = false;
    applyTarget targetType = applyTarget::All;

    void OnEnabled() override;
};

// The cover that fades the map. It follows the object that asked last.
class BattleMapFadeManager : public SceneSingleton<BattleMapFadeManager> {
public:
    void Request(const BattleMapFade& fade);

private:
    engine::Ref<engine::Object> m_cover;
    engine::Ref<const engine::Object> m_last;
};
