/*
 * Draws a gauge of two bars with a coloured effect, and moves it from one value of ambition to
 * another. On the chart both bars glide together to the value of the tile in focus. When a story
 * has asked, the gauge first shows the value before the decision, then spreads the two bars by the
 * change, lets one catch up with the other and removes itself. m_currentAmbition is the starting
 * point that the second animation compares with, so it has to be set before that animation begins.
 */
#include "social/stages/panel_ambition.h"

#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "core/looks/prefabs_lib.h"
#include "engine/device/collider.h"
#include "engine/objects/tween.h"
#include "engine/widgets/sprite.h"
#include "player/missions/user_save_flags.h"
#include "player/missions/user_scenarios.h"
#include "player/my_user_data.h"
#include "ui/construction.h"
#include "ui/widget_util.h"
#include "ui/widgets/scenario_ui.h"

COMPONENT(PanelAmbition)

void PanelAmbition::Describe(engine::ComponentClass&) {}

void PanelAmbition::OnStarted() {
    const SceneDataPipe& scene = TheBattle();
    // The gauge belongs to one storybook and switches itself off in others.
    object().SetActive(scene.storybookId == ClientConst::STORYBOOK_ZORVIK);
    // 0 stands for a value not set yet. One that UpdateGuage has set before the start is kept.
    if (m_currentAmbition == 0)
        m_currentAmbition = Mine().saveflags->GetAmbition(scene.scenarioId, true, scene.storybookId);
    for (const char* const effect : {"Effect_01", "Effect_02"})
        Util::SetObjectVisible(object().Find(effect), false);
    SetValues(static_cast<float>(m_currentAmbition), 0);
    ShowEffects();
}

void PanelAmbition::SetValues(float red, float yellow) const {
    // The bars take a share of the whole: with a maximum of 100, an ambition of 50 fills half.
    Util::SetUIGauge(object().Find("RedGauge"), red / ClientConst::MAX_AMBITION);
    Util::SetUIGauge(object().Find("YellowGauge"), yellow / ClientConst::MAX_AMBITION);
}

void PanelAmbition::HideEffects() const {
    for (const char* const effect : {"Red", "Blue", "Yellow"})
        Util::SetObjectVisible(object().Find(effect), false);
}
void PanelAmbition::UpdateEffect(int ambition) const {
    constexpr int neutral = ClientConst::AMBITION_DEFAULT;
    // All three are hidden first, so that just one colour is left after a change of side.
    HideEffects();
    Util::SetObjectVisible(object().Find(ambition == neutral  ? "Yellow"
                                         : ambition > neutral ? "Red"
                                                              : "Blue"),
                           true);
}

void PanelAmbition::UpdateGuageWithScenarioID(const ScenarioUI& tile) {
    m_currentAmbition = tile.currentAmbition();
    const auto* const red =
        object().Find("RedGauge") ? object().Find("RedGauge")->Get<engine::Sprite>() : nullptr;
    if (!red) return;
    constexpr const char* name = "PanelAmbitionByScenario";
    // A player can tap the next tile while the bars still move; without the stop two animations
    // would pull at them.
    engine::Tween::StopByName(object(), name);
    // It starts from what the bar shows and not from the last target, so an animation stopped
    // halfway goes on without a jump.
    engine::Tween::ValueTo(object(), red->fillAmount * ClientConst::MAX_AMBITION,
                           static_cast<float>(m_currentAmbition),
                           {.name = name,
                            .time = 0.5f,
                            .easeType = engine::EaseType::easeInOutQuad,
                            .onUpdate = {this, &PanelAmbition::OnGuageChangeUpdatedSimple}});
}

// ---- While a story asks

PanelAmbition* PanelAmbition::CreateInstance() {
    return Util::InstantiateOnUIRoot<PanelAmbition>(PrefabsLib::ambitionGauge(),
                                                    {.preserveLocalPosition = true});
}

void PanelAmbition::UpdateGuage(int saveFlagId) {
    m_currentAmbition = Mine().saveflags->GetAmbientBySaveFlag(saveFlagId, false);
    SetValues(static_cast<float>(m_currentAmbition), 0);
}

engine::Routine PanelAmbition::UpdateGuage(int change, int saveFlagId) {
    // Sets m_currentAmbition to the value before the decision, on which the rest is built.
    UpdateGuage(saveFlagId);
    if (change == 0) {
        object().Destroy();
        co_return;
    }
    constexpr engine::Vec2 everywhere{128000, 72000};  // the player can't go on before the change is seen
    object().GetOrAdd<engine::BoxCollider>()->SetSize(everywhere);
    m_value = m_currentAmbition + change;
    // Handed on before the animation, so others needn't wait for the gauge to finish.
    Mine().scenarios->ambition = m_value;
    const bool isRise = change > 0;
    // The red bar gets the smaller value and the yellow one the larger. A rise from 50 to 60
    // starts with red at 50 and yellow at 60, a fall from 50 to 40 with red at 40 and yellow at
    // 50.
    SetValues(static_cast<float>(std::min(m_currentAmbition, m_value)),
              static_cast<float>(std::max(m_currentAmbition, m_value)));
    UpdateEffect(m_value);
    Util::SetObjectVisible(object().Find(isRise ? "Effect_01" : "Effect_02"), true);
    engine::Tween::ValueTo(object(), static_cast<float>(m_currentAmbition), static_cast<float>(m_value),
                           {.name = "PanelAmbition",
                            .time = 1.2f,
                            .delay = 0.5f,
                            .easeType = engine::EaseType::easeInOutQuad,
                            .onUpdate = {this, &PanelAmbition::OnGuageChangeUpdated}});
    // The delay, the movement and a short rest, 2.2 seconds together. It has to follow the times
    // of the animation above, or the gauge would vanish in mid-movement.
    co_await engine::Seconds(0.5f + 1.2f + 0.5f);
    object().Destroy();
}

// The red bar shows a gain that grows into the yellow bar, or a loss that the yellow bar shrinks by.
void PanelAmbition::OnGuageChangeUpdated(float ambition) const {
    // Only one bar moves. In a rise from 50 to 60 a value of 55 fills red up to 55 while yellow
    // stays at 60; in a fall from 50 to 40 a value of 45 draws yellow back to 45 while red stays
    // at 40.
    if (ambition > static_cast<float>(m_currentAmbition))
        Util::SetUIGauge(object().Find("RedGauge"), ambition / ClientConst::MAX_AMBITION);
    else if (ambition < static_cast<float>(m_currentAmbition))
        Util::SetUIGauge(object().Find("YellowGauge"), ambition / ClientConst::MAX_AMBITION);
}
