// A unit as it is seen on the battle map: which way it faces, how it fares, what it does just now.
//
// What it is asked to show it shows one after the other, so that a hit, a level gained and a retreat of one
// moment can all be seen.
#pragma once

#include <deque>

#include "battle/units/unit_figure.h"
#include "core/enums/battle.h"
#include "core/enums/sides.h"
#include "core/kit2d_sprite_animator.h"
#include "ui/widgets/hero_figure.h"

class ConditionMarkerController;
class UnitData;
struct Tile;

class UnitView : public UnitFigure {
public:
    static void Describe(engine::ComponentClass&) {}
    void Show(UnitData& unit);
    UnitData* unit() const { return m_unit; }

    void OnActiveChanged() override;
    void OnMoved() override;
    void OnTurned() override;
    void OnActionChanged() override;
    void OnUnitChanged() override;
    void ShowConditions(bool shown) override;
    void OnLateUpdate() override;
    void Enqueue(std::string_view state) override;
    engine::Routine AwaitStates() override;
    engine::Routine Strike(std::string_view state) override;
    bool isBusy() const { return !m_states.empty(); }
    void SetDimmed(bool dimmed) override;
    void SetFlickering(bool flickers, int legs = 50) override;
    void ShowRoleMarker(bool shown) override;
    engine::Routine Walk(std::vector<IntVector2> path) override;
    engine::Routine ShowDefeatMessage() override;
    engine::Routine ShowDeath() override;

    static constexpr float footOffset = -0.3f;  // feet stand in the lower part of the tile

    Zorvik::UnitDirection direction() const { return m_direction; }
    // Until it is turned again. Rules turn the unit itself.
    void Face(Zorvik::UnitDirection direction);
    void FaceTo(engine::Vec2 place);
    void SetCondition(Zorvik::UnitCondition condition, bool holds);
    engine::Color GetUnitColor() const;  // what lies over it, and how strongly
    // Blows can drive units away, which are there at once as far as the rules are concerned. One that is
    // shown later puts back who has gone in this very frame, and lets them slide once it has landed.
    void StayBehind();
    engine::Routine CatchUp();
    // Tells when a blow of the clip lands.
    engine::Event<> onHit;
    engine::Event<> onDirectionHit;  // a swing to one side, to which its target reacts at once

    void OnDisabled() override;

private:
    void Next();
    void Play(std::string_view action);
    void OnClipCompleted(kit2dSpriteAnimator& animator, const kit2dSpriteAnimator::ClipPtr& clip);
    void OnClipTriggered(kit2dSpriteAnimator& animator, const kit2dSpriteAnimator::ClipPtr& clip, int frame);
    void RefreshColor();
    void RefreshOrder();
    void ShowRole();
    void UpdateColorBox();  // on the small map
    void Raise(engine::Object* mark) const;
    void RefreshConditions();
    void ShowPoison();
    void Fade(float alpha);  // as a state of its own
    void FinishState();
    void UpdateMasking();
    void Reflect();
    void ShowMasking(EnumData::MaskType mask);

    engine::Ref<UnitData> m_unit;
    engine::Ref<engine::SpriteRenderer> m_sprite;
    engine::Ref<kit2dSpriteAnimator> m_animator;
    engine::Ref<HeroFigure> m_figure;
    engine::Ref<ConditionMarkerController> m_conditionMarker;
    std::deque<std::string> m_states;  // the first one is being shown
    Zorvik::UnitDirection m_direction = Zorvik::UnitDirection::front;
    engine::Ref<engine::SpriteRenderer> m_reflection;      // on wet ground
    EnumData::MaskType m_mask = EnumData::MaskType::None;  // of the ground under it
    std::array<bool, 4> m_conditions{};
    std::optional<float> m_shaderAlpha;  // in place of that of its conditions' colour
    int m_flickers = 0;
    engine::Vec2 m_leftFrom;
    std::int64_t m_leftAt = -1;  // in that frame
    bool m_isBehind = false;
    bool m_areConditionsShown = true, m_haveConditionsChanged = false;
};

// Gives every unit of the battle its figure, below the object that this hangs on.
class BattleUnits : public engine::Component {
public:
    static void Describe(engine::ComponentClass&) {}
    void OnCreated() override;

private:
    void Show(UnitData& unit);
};
