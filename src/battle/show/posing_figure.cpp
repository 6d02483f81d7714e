/*
 * Plays a unit's states one after the other and walks its figure along paths. The state in front
 * of the queue is the one being shown; it ends through its clip, a timer, a fade or the check in
 * OnUpdate, and FinishState then moves on to the next. A walk clears the queue, and states that
 * arrive during it wait until it has ended. Bind has to come first, since it connects the unit,
 * the figure and the animator.
 */
#include "battle/show/posing_figure.h"

#include "battle/rules/units_on_grid.h"
#include "battle/units/unit_data.h"
#include "core/battle/coordinate_system.h"
#include "engine/application.h"
#include "engine/drawing/tint.h"
#include "engine/objects/tween.h"

using Zorvik::UnitDirection;

// The clips that come next to states which have none of their own name: those of battles, and the poses of
// stories.
static constexpr std::pair<std::string_view, std::string_view> clipsOfStates[] = {
    {"FsmStart", "Ready"},
    {"Stop", "Ready"},
    {"MoveStep", "Move"},
    {"MoveCompleted", "Ready"},
    {"Resurrection", "HandsUp"},
    {"UnitLevelup", "HandsUp"},
    {"WeaponLevelup", "HandsUp"},
    {"ArmorLevelup", "HandsUp"},
    {"GetItem", "HandsUp"},
    {"UseItem", "Use"},
    {"Buff", "HandsUp"},
    {"Dodge", "Block"},
    {"DoubleAttack", "Attack"},
    {"CastFail", "Groggy"},
    {"Tired", "Groggy"},
    {"CriticalCondition", "Cast"},
    {"Frustrate", "Groggy"},
    {"Frighten", "Damage"},
    {"DDamage", "Damage"},
    {"DBlock", "Block"},
    {"Prepare", "Idle"},
    {"Rotate", "Move"},
    {"Withdraw", "Retreat"},
    {"WarpMove", "Move"},
    {"Metamorphosis", "Cast"},
    {"Sit", "Groggy"},
    {"Angry", "HandsUp"},
    {"Shout", "HandsUp"},
    {"Cry", "Groggy"},
    {"Give", "Use"},
    {"Hello", "HandsUp"},
    {"AngrySit", "Groggy"},
    {"ShoutSit", "Groggy"},
    {"CrySit", "Groggy"},
    {"Dead", "Retreat"},
    {"HelloSit", "Groggy"},
    {"Bind", "Groggy"},
    {"SwordReady", "Idle"},
    {"Sword", "Attack"},
    {"Fall", "Retreat"},
    {"Flag", "HandsUp"},
    {"Yell", "HandsUp"},
    {"Suicide", "Retreat"},
    {"Music", "Cast"},
    {"SwordAttack", "Attack"},
    {"Bed", "Retreat"},
    {"SwordGive", "Use"},
    {"DevilIn", "Damage"},
    {"DevilOut", "Cast"},
    {"Pain", "Damage"},
    {"Dance", "Victory"}};

void PosingFigure::Bind(UnitData& unit) {
    m_unit = &unit;
    unit.figure = this;
    object().SetName(unit.nickName.empty() ? unit.userUnit().nickName : unit.nickName);
    // The figure keeps a direction of its own, as the unit may turn before the show has come that
    // far; OnUnitChanged therefore puts it into the look.
    m_direction = unit.faceDirection;
    m_figure = object().Get<HeroFigure>();
    m_animator = object().Get<kit2dSpriteAnimator>();
    if (m_animator) m_animator->AnimationCompleted.Add({this, &PosingFigure::OnClipCompleted});
}

void PosingFigure::OnUnitChanged() {
    if (!m_figure) return;
    UnitLook look = m_unit->look();
    look.faceDirection = m_direction;
    m_figure->Show(look);
}

// ---- States, one after the other

void PosingFigure::Enqueue(std::string_view state) {
    // a hidden figure shows nothing, and nobody should wait for it
    if (!object().IsActive() || !m_animator) return;
    m_states.emplace_back(state);
    // Only the first state starts here. Otherwise the end of the state before it, or of the walk,
    // starts it.
    if (m_states.size() == 1 && m_walk.expired()) Next();
}

engine::Routine PosingFigure::AwaitStates() {
    while (!m_states.empty()) co_await engine::NextFrame();
}

// States shown for a fixed time when their clip doesn't end by itself.
static constexpr std::string_view passingStates[] = {"CastFail", "Tired", "Frustrate", "Rotate", "WarpMove"};

void PosingFigure::Next() {
    // Returning leaves the state in front until something finishes it. A state with a looping clip
    // that isn't among the passing ones is over at once, so one call can run through several.
    for (; !m_states.empty(); m_states.pop_front()) {
        const std::string_view state = m_states.front();
        const auto found =
            std::ranges::find(clipsOfStates, state, &std::pair<std::string_view, std::string_view>::first);
        OnState();
        if (IsFading()) return Fade(state == "WarpEnd" ? 1 : 0);
        // States missing from the table play the clip of their own name: "Tired" plays "Groggy",
        // but "Attack" plays "Attack".
        Play(found == std::end(clipsOfStates) ? state : found->second);
        if (IsClipRunning()) return;
        if (std::ranges::find(passingStates, state) != std::end(passingStates)) return ShowForAWhile();
    }
}

bool PosingFigure::IsClipRunning() const {
    const auto& clip = m_animator->CurrentClip();
    return m_animator->Playing() && clip && clip->wrapMode == kit2dSpriteAnimationClip::WrapMode::Once;
}

// A state whose clip or fading was replaced by something else would never end, and the battle waits for it.
void PosingFigure::OnUpdate() {
    if (m_states.empty() || !m_walk.expired()) return;
    // A fade lives as long as its colour tween, any other state as long as a clip that plays once
    // or the timer of ShowForAWhile.
    const bool isShown = IsFading() ? engine::Tween::Count({object(), "color"}) > 0
                                    : IsClipRunning() || engine::Tween::CountByName(object(), "state") > 0;
    if (!isShown) FinishState();
}

void PosingFigure::ShowForAWhile() {
    // The value runs from 0 to 4 in 0.6 seconds and is cut to an index: 2.5 gives 2, which is
    // back. The fifth entry is needed for the final 4. m_direction stays unchanged, so later clips
    // face the old way.
    const auto turn = [this](float quarters) {
        constexpr UnitDirection around[] = {UnitDirection::front, UnitDirection::left, UnitDirection::back,
                                            UnitDirection::right, UnitDirection::front};
        if (state() == "Rotate" && m_figure)
            m_figure->Play(m_figure->action(), around[static_cast<std::size_t>(quarters)]);
    };
    // The name is copied, since the state in front may be gone when the timer ends.
    const auto finish = [this, shown = std::string(state())] {  // unless a walk has cut it short
        if (state() == shown) FinishState();
    };
    // An older timer could otherwise finish a new state of the same name too early.
    engine::Tween::StopByName(object(), "state");
    engine::Tween::ValueTo(
        object(), 0.0f, 4.0f,
        {.name = "state", .time = 0.6f, .onUpdate = {this, turn}, .onComplete = {this, finish}});
}

void PosingFigure::Play(std::string_view action) {
    if (m_figure) m_figure->Play(action, m_direction);
}

void PosingFigure::OnClipCompleted(kit2dSpriteAnimator& animator, const kit2dSpriteAnimator::ClipPtr& clip) {
    // The end of a clip that has already been replaced must not finish the state that is now in
    // front.
    if (m_states.empty() || clip != animator.CurrentClip()) return;
    OnClipOver();
    FinishState();
}

// A fallen figure stays down.
void PosingFigure::FinishState() {
    // The queue must not be empty here, so callers make sure that a state is still being shown.
    m_states.pop_front();
    if (!m_states.empty())
        Next();
    else if (!m_figure || m_figure->action() != "Retreat")
        Play("Ready");
}

// The figure vanishes, or appears again.
void PosingFigure::Fade(float alpha) {
    const auto finish = [this] {  // unless a walk has cut it short
        if (IsFading()) FinishState();
    };
    engine::Object* const shadow = object().Find("Shadow");
    // The shadow fades by its own tween, because the figure's leaves out its children. A hidden
    // one takes the final colour at once, so it fits when it appears again.
    if (shadow && shadow->IsActive())
        engine::Tween::ColorTo(*shadow, {1, 1, 1, alpha},
                               {.time = 0.3f, .easeType = engine::EaseType::linear});
    else if (shadow)  // the ground hides it for now
        engine::SetColor(*shadow, {1, 1, 1, alpha}, false);
    engine::Tween::ColorTo(object(), {1, 1, 1, alpha},
                           {.time = 0.3f,
                            .easeType = engine::EaseType::linear,
                            .includeChildren = false,
                            .onComplete = {this, finish}});
}

void PosingFigure::Face(UnitDirection direction) {
    // The exchange stores the new direction and compares the old one with it, so turning to the
    // same side does nothing.
    if (direction == UnitDirection::num || std::exchange(m_direction, direction) == direction) return;
    // With more states waiting, the clip isn't replayed; the next one takes up the new direction
    // in Play.
    if (m_states.size() <= 1 && m_figure) Play(m_figure->action());
}
void PosingFigure::OnTurned() {
    if (m_unit) Face(m_unit->faceDirection);
}

// ---- Moves

engine::Routine PosingFigure::WalkAlong(Path path, float secondsOfATile) {
    // The walk counts as running as long as this pointer lives. It belongs to the routine, so a
    // walk that is broken off frees the queue as well.
    auto walk = std::make_shared<bool>();
    m_walk = walk;
    m_states.clear();
    engine::Vec2 from = object().position().xy();
    float passed = 0;
    std::optional<UnitDirection> faced;  // the direction of the straight stretch on which the figure walks
    for (std::size_t step = 0; step < path.size(); ++step) {
        const engine::Vec2 to = CoordinateSystem::convertGridPosToWorldPos(path[step]);
        const UnitDirection direction = UnitCommonFunc::getUnitDirection(from, to);
        // The walking clip starts again only at a bend. At the first step faced is empty and
        // differs from every direction.
        if (std::exchange(faced, direction) != direction) {
            Face(direction);
            Play(walking());
        }
        OnStep(step, from);
        // Time left over goes to the next tile: with 0.2 seconds a tile and frames of 0.15, the
        // loop ends at 0.3, and the next tile begins with 0.1, halfway along. With 0 seconds the
        // loop is skipped, and nothing is divided by zero.
        for (; passed < secondsOfATile; passed += engine::Application::instance().time().delta) {
            object().SetPosition(engine::Lerp(from, to, passed / secondsOfATile));
            co_await engine::NextFrame();
        }
        passed -= secondsOfATile;
        from = to;
        object().SetPosition(from);
        OnStepped();
    }
    // The walk has to be over before Next, so that Enqueue and OnUpdate treat the states that
    // start now as running. If none has come in, the figure stays in "Ready".
    walk.reset();
    Play("Ready");
    Next();
}
