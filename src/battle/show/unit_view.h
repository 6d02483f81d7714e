// A unit as it is seen on the battle map: which way it faces, how it fares, what it does just now.
#pragma once

#include "battle/show/posing_figure.h"
#include "core/client_const.h"
#include "core/enums/battle.h"

class ConditionMarkerController;
struct Tile;

class UnitView : public PosingFigure {
public:
    static void Describe(engine::ComponentClass&) {}
    void Show(UnitData& unit);

    void OnActiveChanged() override;
    void OnMoved() override;
    void OnActionChanged() override;
    void OnUnitChanged() override;
    void ShowConditions(bool shown) override;
    void OnLateUpdate() override;
    engine::Routine Strike(std::string_view state) override;
    void SetDimmed(bool dimmed) override;
    void SetFlickering(bool flickers, int legs = ClientConst::MAX_UNIT_NOTIFICATION_FLICKER_COUNT) override;
    void ShowRoleMarker(bool shown) override;
    engine::Routine Walk(std::vector<IntVector2> path) override;
    engine::Routine ShowDefeatMessage() override;
    engine::Routine ShowDeath() override;

    static constexpr float footOffset = -0.3f;  // feet stand in the lower part of the tile

    void FaceTo(engine::Vec2 place);
    // With its next blow the unit leaps a little towards the unit beside it.
    void LeanTowards(engine::Vec2 place);
    void SetCondition(Zorvik::UnitCondition condition, bool holds);
    engine::Color GetUnitColor() const;  // the colour that lies over the unit, and how strongly
    // Rules put units that a blow drives away at their new place at once. StayBehind puts back a unit that
    // has left in this very frame, and CatchUp lets it follow once the blow has landed.
    void StayBehind();
    engine::Routine CatchUp();
    engine::Event<> onHit;           // raised when the blow of the clip lands
    engine::Event<> onFurtherHit;    // raised when the same clip strikes once more
    engine::Event<> onDirectionHit;  // raised by a swing to one side, to which the target reacts at once

private:
    void OnState() override;
    void OnClipOver() override;
    void Play(std::string_view action) override;
    std::string_view walking() const override;
    void OnStep(std::size_t step, engine::Vec2 from) override;
    void OnStepped() override;
    void OnClipTriggered(kit2dSpriteAnimator& animator, const kit2dSpriteAnimator::ClipPtr& clip, int frame);
    void Sway(engine::Vec2 way, float seconds);
    void RefreshColor();
    void RefreshOrder();
    void ShowRole();
    void UpdateColorBox();  // the unit's mark on the small map
    void Raise(engine::Object* mark) const;
    void RefreshConditions();
    void ShowPoison();
    void UpdateMasking();
    void Reflect();
    void ShowMasking(EnumData::MaskType mask, int tileId);

    engine::Ref<engine::SpriteRenderer> m_sprite;
    engine::Ref<ConditionMarkerController> m_conditionMarker;
    engine::Ref<engine::SpriteRenderer> m_reflection;      // seen on wet ground
    EnumData::MaskType m_mask = EnumData::MaskType::None;  // of the ground under the unit
    std::array<bool, 4> m_conditions{};
    std::optional<float> m_shaderAlpha;  // in place of the alpha of its conditions' colour
    int m_flickers = 0;
    engine::Vec2 m_footing;  // where the unit's picture stands when it keeps still
    engine::Vec2 m_lean;
    bool m_hasHit = false;  // the present clip has struck
    engine::Vec2 m_leftFrom;
    std::int64_t m_leftAt = -1;  // the frame in which it left that place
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
