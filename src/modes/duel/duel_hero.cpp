/*
 * Moves and animates one duelist on the stage's grid. The object's local position is the sole
 * record of where the hero stands: cell() is worked out from it, and walks and slides change it by
 * tweens. A move should therefore have ended before the next one is reckoned from cell(). Act
 * turns an action into a pose, a blow or a move, and a clip that completes leads back to "Ready".
 * The figure can be missing, so the methods test it before they use it.
 */
#include "modes/duel/duel_hero.h"

#include "battle/show/unit_animation_event_handler.h"
#include "core/looks/kit2d_sprite_animator.h"
#include "core/looks/prefabs_lib.h"
#include "engine/objects/tween.h"

COMPONENT(DuelHero)

using engine::Vec2;
using EnumData::DuelAction;

// ---- The hero's place

static constexpr Vec2 stageSize{12.8f, 7.2f},
    cellSize{12.8f / DuelHero::cellsOfStage, 7.2f / DuelHero::cellsOfStage};

// The half cell leads to the middle, and y is turned over because rows count downwards while
// places count upwards. Cell 9,9 gives 9.5 / 19 of each side, which is the stage's middle 0,0;
// cell 13,12 gives about 2.69,-1.14.
Vec2 DuelHero::PlaceOf(Vec2 cell) {
    return {(cell.x + 0.5f) * cellSize.x - stageSize.x / 2, stageSize.y / 2 - (cell.y + 0.5f) * cellSize.y};
}
// The inverse of PlaceOf. The cast cuts off the fraction, which is about 0.5 for a hero at rest,
// so small float errors can't change the cell. During a tween it yields the cell being crossed.
IntVector2 DuelHero::CellAt(Vec2 place) {
    return {static_cast<int>((place.x + stageSize.x / 2) / cellSize.x),
            static_cast<int>((stageSize.y / 2 - place.y) / cellSize.y)};
}

void DuelHero::Enter(const UnitLook& look, const UnitLook& opponent, IntVector2 cell) {
    const Vec2 place = PlaceOf(cell.ToVector());
    object().SetLocalPosition({place.x, place.y, 0});
    constexpr float sizeOfATile = 1.6f;
    m_figure = HeroFigure::Create(look, &object(), sizeOfATile);
    if (!m_figure) return;
    for (auto* const sprite : object().GetAllInChildren<engine::SpriteRenderer>(true)) {
        sprite->SetSortingLayer("Duel");
        // Fade later raises this alpha.
        sprite->color.a = 0;
    }
    m_figure->SetDepth(10);
    if (auto* const clips = m_figure->object().Get<UnitAnimationEventHandler>())
        clips->show.blow.attacker = opponent;
    m_figure->Play("Ready");
    // A finished clip returns to "Ready". Strike relies on this change to notice that the blow is
    // over.
    if (auto* const animator = m_figure->object().Get<kit2dSpriteAnimator>())
        animator->AnimationCompleted.Add(
            {this, [this](kit2dSpriteAnimator&, const kit2dSpriteAnimator::ClipPtr&) { StandReady(); }});
}

void DuelHero::Dress(int lookUnitId) {
    if (!m_figure) return;
    UnitLook look = m_figure->look();
    look.lookUnitId = lookUnitId;
    m_figure->Show(look);
}

// The table is indexed by the direction's number, as the one in Turn is, so both must follow the
// enum's order. Rows grow downwards: {0, -1} is a step up.
IntVector2 DuelHero::ahead() const {
    constexpr IntVector2 ways[] = {{0, -1}, {1, 0}, {-1, 0}, {0, 1}};
    return ways[ToInt(facing()) % 4];
}
void DuelHero::Turn() {
    using enum Zorvik::UnitDirection;
    constexpr Direction opposites[] = {front, left, right, back};
    if (m_figure) m_figure->Face(opposites[ToInt(facing()) % 4]);
}

// Shortens a way so that it ends on the stage. From column 16 a way of 3 would lead to 19; it is
// clamped to 18, and 2 is returned.
IntVector2 DuelHero::WithinStage(IntVector2 way) const {
    const IntVector2 from = cell(), to = from + way;
    return IntVector2{std::clamp(to.x, 0, cellsOfStage - 1), std::clamp(to.y, 0, cellsOfStage - 1)} - from;
}

// ---- The hero's actions

void DuelHero::StandReady() {
    if (m_figure) m_figure->Play("Ready");
}
// The clip is stopped right after its start, so it doesn't run to its end and the pose stays until
// another clip is played.
void DuelHero::Hold(std::string_view clip) {
    if (!m_figure) return;
    m_figure->Play(clip);
    if (auto* const animator = m_figure->object().Get<kit2dSpriteAnimator>()) animator->Stop();
}

// Plays the clip from its beginning, even while it is running: each of two blows in a row is seen.
void DuelHero::Begin(std::string_view clip) {
    if (!m_figure) return;
    if (auto* const animator = m_figure->object().Get<kit2dSpriteAnimator>()) animator->Stop();
    m_figure->Play(clip);
}

engine::Routine DuelHero::Strike() {
    Begin("Attack");
    while (m_figure && m_figure->action() == "Attack") co_await engine::NextFrame();
}

// Actions that break out of the switch wait for the seconds at the end; those that return keep
// their own time or none. A blow ignores the seconds.
engine::Routine DuelHero::Act(DuelAction action, float seconds) {
    constexpr int longWay = 3;
    switch (action) {
        case DuelAction::noneD:
            StandReady();
            break;
        case DuelAction::rotateD:
            Turn();
            break;
        case DuelAction::forwardD:
            // The time is for the whole way, so each of the three cells gets a third of it.
            co_return co_await Walk(ahead() * longWay, seconds / longWay);
        case DuelAction::forwardSmallD:
            co_return co_await Walk(ahead(), seconds);
        case DuelAction::backSmallD:
            // At the stage's edge the way becomes 0,0, and Walk ends at once without waiting.
            co_return co_await Walk(WithinStage(-ahead()), seconds);
        case DuelAction::winD:
            Hold("Victory");
            break;
        case DuelAction::defendD:
            Hold("Block");
            break;
        case DuelAction::hurtD:
            Begin("Damage");
            break;
        case DuelAction::castD:
            Hold("Cast");
            break;
        case DuelAction::attackD:
            co_return co_await Strike();
        case DuelAction::doubleAttackD:
            // The second blow starts after half a second, whether or not the first has finished.
            Begin("Attack");
            co_await engine::Seconds(0.5f);
            co_return co_await Strike();
        case DuelAction::frightenD:
            Hold("Groggy");
            break;
        case DuelAction::tiredD:
            // The same clip as for frightenD, but it runs on, and the routine ends at once.
            Begin("Groggy");
            co_return;
        case DuelAction::retreatD:
            // Fade runs on its own and begins with a pause, so Act ends before the hero has faded
            // out.
            StartRoutine(Fade(1, 0, seconds));
            break;
        case DuelAction::translate:  // the hero steps aside
            // Swapping x and y turns the way ahead into a step to the side: facing left, {-1, 0}
            // becomes {0, -1}, one row up.
            co_return co_await Slide({ahead().y, ahead().x}, seconds);
        case DuelAction::flash:
            co_return co_await Flash(seconds, true);
        case DuelAction::vanish:
            co_return co_await Vanish(seconds);
        default:
            co_return;
    }
    co_await engine::Seconds(seconds);
}

// Takes the way as it is; a caller that needs the stage's limits applies WithinStage first.
engine::Routine DuelHero::Walk(IntVector2 way, float secondsForACell) {
    const int steps = std::max(std::abs(way.x), std::abs(way.y));
    // Also keeps the division below from dividing by zero.
    if (steps == 0) co_return;
    const Vec2 from = cell().ToVector(), step = way.ToVector() / static_cast<float>(steps);
    if (m_figure) m_figure->Play("Move");
    for (int i = 1; i <= steps; ++i) {
        // Each goal is counted from the start, not from the present place, so a late tween adds no
        // error to the next cell.
        const Vec2 place = PlaceOf(from + step * static_cast<float>(i));
        engine::Tween::MoveTo(object(), place, {.time = secondsForACell, .isLocal = true});
        co_await engine::Seconds(secondsForACell);
    }
    StandReady();
}

// Plays no clip, so the hero keeps the present pose while moving.
engine::Routine DuelHero::Slide(IntVector2 way, float seconds) {
    const Vec2 place = PlaceOf((cell() + WithinStage(way)).ToVector());
    engine::Tween::MoveTo(object(), place, {.time = seconds, .isLocal = true});
    co_await engine::Seconds(seconds);
}

void DuelHero::Shine(float alpha) {
    if (auto* const sprite = m_figure ? m_figure->object().Get<engine::SpriteRenderer>() : nullptr)
        sprite->overrides.Set("_StatusColor", engine::Color{1, 1, 1, alpha});
}
engine::Routine DuelHero::Flash(float seconds, bool isRising) {
    constexpr float half = 127 / 255.0f;
    engine::Tween::ValueTo(object(), isRising ? 0 : half, isRising ? half : 0,
                           {.name = "flash", .time = seconds, .onUpdate = {this, &DuelHero::Shine}});
    co_await engine::Seconds(seconds);
    // The tween is stopped before the colour is cleared; a late update would otherwise bring the
    // shine back.
    engine::Tween::StopByName(object(), "flash");
    Shine(0);
}

engine::Routine DuelHero::Vanish(float seconds) {
    engine::Tween::ScaleTo(object(), {0, 3}, {.time = seconds});
    co_await engine::Seconds(seconds);
    // A scale tween still running would overwrite the size restored here.
    engine::Tween::Stop({object(), "scale"});
    object().SetLocalScale({1, 1});
    Turn();
}

// Takes half a second longer than the seconds given, because of the pause before the alpha is set.
engine::Routine DuelHero::Fade(float from, float to, float seconds) {
    co_await engine::Seconds(0.5f);
    for (auto* const sprite : object().GetAllInChildren<engine::SpriteRenderer>(true)) {
        sprite->color.a = from;
        engine::Tween::AlphaTo(sprite->object(), to, {.time = seconds});
    }
    co_await engine::Seconds(seconds);
}

void DuelHero::RaiseDust() {
    const engine::Object* const dust = PrefabsLib::GetDuelDustPrefab();
    engine::Object* const shown = Util::InstantiateOn(dust, &object(), {.preserveLocalPosition = true});
    // The dust is a parameter, not a capture: parameters live in the coroutine, while the lambda
    // itself is gone when RaiseDust returns. The Ref is tested because the dust can vanish with
    // its hero within the second.
    const auto end = [](engine::Ref<engine::Object> dust) -> engine::Routine {
        co_await engine::Seconds(1);
        if (dust) dust->Destroy();
    };
    if (shown) StartRoutine(end(shown));
}

void DuelHero::Fall() {
    Hold("Groggy");
    // This is the override that Shine sets too, so a later flash would replace the colour.
    if (auto* const sprite = m_figure ? m_figure->object().Get<engine::SpriteRenderer>() : nullptr)
        sprite->overrides.Set("_StatusColor", engine::Color{0.299f, 0.587f, 0.114f, 1});
}
