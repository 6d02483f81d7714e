/*
 * Marks the tiles that arrows threaten and plays the show of an arrow rain. ArrowRain holds the
 * areas and works out the hits; this component keeps a growing list of marks and draws them with
 * an alpha that depends on the current look and the player's stored choice. DoArrowRain leads
 * through a turn: it strikes both sides, advances to the next areas, marks them and lets them
 * blink. Its waits run in real time, as the ages of the marks do, so both keep pace whatever the
 * game's speed.
 */
#include "battle/show/danger_areas.h"

#include "battle/field/geo_man.h"
#include "battle/show/battle_camera_controller.h"
#include "battle/units/unit_data.h"
#include "battle/units/unit_figure.h"
#include "core/battle/coordinate_system.h"
#include "core/battle/running_battle.h"
#include "core/battle/running_match.h"
#include "core/client_const.h"
#include "core/looks/sprites_lib.h"
#include "core/scene_util.h"
#include "engine/application.h"
#include "engine/device/preferences.h"
#include "pvp/user_spells/user_spell_rule.h"
#include "ui/effects.h"
#include "ui/widget_util.h"

COMPONENT(DangerAreas)

using Battle::ArrowRain;

static constexpr float timeOfARow = 0.08f, timeOfABlink = 0.6f;
static constexpr const char* shownKey = "btn_show_damage_area";

static ArrowRain& Rain() { return ArrowRain::instance(); }

bool DangerAreas::ToggleShowAlertArea() {
    // A device without a stored value counts as not shown, so the first call turns the marks on.
    const bool isShown = engine::Stored().GetInt(shownKey, 0) != 1;
    engine::Stored().SetInt(shownKey, isShown);
    if (isShown && !Rain().finished()) MarkNewTiles();
    return isShown;
}

// ---- The marks

bool DangerAreas::MarkNewTiles() {
    const std::size_t before = m_marks.size();
    // Tiles that already have a mark are passed over, so overlapping areas and repeated calls add
    // no second one. Later rows start with a negative age: the third row gets -0.16 and thus
    // appears 0.16 seconds after the first.
    for (const IntRect& area : Rain().stage().areas)
        for (int y = area.y; y < area.y + area.height; ++y)
            for (int x = area.x; x < area.x + area.width; ++x)
                if (std::ranges::count(m_marks, IntVector2(x, y), &Mark::gridPos) == 0)
                    m_marks.push_back({{x, y}, static_cast<float>(area.y - y) * timeOfARow});
    return m_marks.size() > before;
}

// Players who come back into a match have missed the show that marks the areas.
void DangerAreas::MarkWhenMissed() {
    const bool isCatchingUp = runningMatch.isContinuedBattle || runningMatch.isLoadingBattleForWatching;
    // While an arrow rain is on, DoArrowRain marks the tiles itself, at its own moment. This runs
    // on each update, but the check for an empty list ends it once there are marks.
    if (m_marks.empty() && runningBattle.isBattleStart && !isCatchingUp && !Rain().doingArrowRain &&
        engine::Stored().GetInt(shownKey, 0) == 1)
        MarkNewTiles();
}

void DangerAreas::OnUpdate() {
    MarkWhenMissed();
    const float passed = engine::Application::instance().time().unscaledDelta;
    for (Mark& mark : m_marks) mark.age += passed;
    m_lookTime += passed;
}

float DangerAreas::Alpha() const {
    if (m_look == Look::Steady) return 1;
    // Swings between 1 and 0.3 once per blink: full at 0 seconds, dimmest at 0.3 and full again at
    // 0.6.
    if (m_look == Look::Blinking)
        return 0.3f + 0.7f * std::abs(std::cos(m_lookTime / timeOfABlink * 3.14159f));
    // The quiet look follows the player's choice: half visible, or not drawn at all.
    return engine::Stored().GetInt(shownKey, 0) == 1 ? 0.5f : 0;
}

void DangerAreas::Draw(engine::Canvas& canvas) {
    const float alpha = Rain().finished() ? 0 : Alpha();
    if (alpha <= 0) return;
    const engine::SpriteFrame sprite = SpritesLib::m_sprite_selection_r();
    // Quads are placed relative to this object, so its own position is taken off.
    const engine::Vec2 here = object().position().xy();
    for (const Mark& mark : m_marks) {
        const engine::Vec2 center = CoordinateSystem::convertGridPosToWorldPos(mark.gridPos) - here;
        // Each mark fades in over 0.2 seconds. A negative age is clamped to 0 and keeps a row
        // invisible until its turn.
        canvas.Quad(sprite, {center.x - tileSize / 2, center.y - tileSize / 2, tileSize, tileSize},
                    engine::Color{}.WithAlpha(alpha * std::clamp(mark.age / 0.2f, 0.0f, 1.0f)));
    }
}

// ---- The arrows of a turn

static constexpr float cameraTime = 0.2f;

static engine::Vec2 MiddleOf(const IntRect& area) {
    // The last tile belongs to the area, hence the - 1. For x = 2 and a width of 3 it is 4, and
    // the middle lies at 3.
    const IntVector2 last(area.x + area.width - 1, area.y + area.height - 1);
    return (CoordinateSystem::convertGridPosToWorldPos(area.position()) +
            CoordinateSystem::convertGridPosToWorldPos(last)) *
           0.5f;
}

// Shows the whole width of the field.
engine::Routine DangerAreas::Overlook() {
    if (auto* const camera = BattleCameraController::Main()) {
        const auto& areas = Rain().stage().areas;
        camera->ZoomAndMoveCamera((MiddleOf(areas[0]) + MiddleOf(areas[1])) * 0.5f,
                                  static_cast<float>(GeoMan::instance().dimension().x) * tileSize /
                                      ClientConst::BASE_SCREEN_RATIO / 2 / Util::GetAspectMagic(),
                                  cameraTime);
    }
    // Waits even without a camera, so the show keeps its timing.
    co_await engine::RealSeconds(cameraTime);
}

// Moves the camera so near that the rows of an area fill the view.
static void LookAt(const IntRect& area) {
    constexpr float margin = 1.328f;
    if (auto* const camera = BattleCameraController::Main())
        camera->ZoomAndMoveCamera(
            MiddleOf(area), static_cast<float>(area.height) * tileSize / 2 * margin / Util::GetAspectMagic(),
            cameraTime);
}
// The archers stand at the other edge, and shoot across the field.
engine::Routine DangerAreas::Strike(std::size_t side) {
    // A copy, so that the steps after the waits use the same areas as those before.
    const std::array<IntRect, 2> areas = Rain().stage().areas;
    const std::vector<ArrowRain::Hit> hits = Rain().Strike(side);
    // A side where nobody is hit gets no camera move and no volley.
    if (hits.empty()) co_return;
    // 1 - side is the opposite area: the view shows the volley there first, then moves to the side
    // that is struck.
    LookAt(areas.at(1 - side));
    co_await engine::RealSeconds(cameraTime);
    const char* const volley = side == 0 ? "FX_ArrowShower_R" : "FX_ArrowShower_L";
    Util::ShowEffect(volley, volley, nullptr, MiddleOf(areas.at(1 - side)));
    co_await engine::RealSeconds(1);
    LookAt(areas.at(side));
    co_await engine::RealSeconds(cameraTime);
    const char* const arrows = side == 0 ? "FX_ArrowShowerDamaged_R" : "FX_ArrowShowerDamaged_L";
    for (const ArrowRain::Hit& hit : hits)
        if (hit.unit.figure) Util::ShowEffect(arrows, arrows, &hit.unit.figure->object(), {});
    co_await engine::RealSeconds(0.4f);
    // The effects of all hits start together and aren't awaited; the fixed wait below gives them
    // time.
    for (const ArrowRain::Hit& hit : hits)
        for (const EffectBase::Pointer& effect : hit.effects) StartRoutine(effect->Animate());
    co_await engine::RealSeconds(1.2f);
}

engine::Routine DangerAreas::DoArrowRain(engine::Ref<engine::Object> label) {
    // Raises the flag and leaves if it was already up, so two shows can't overlap. Past this line
    // the routine must reach its end, where the flag is lowered; an early return would block later
    // rains.
    if (Rain().finished() || std::exchange(Rain().doingArrowRain, true)) co_return;
    const auto tell = [label](const char* text) { Util::SetUILabel(label.get(), text); };
    const auto look = [this](Look look) {
        m_look = look;
        // Restarted with each look, so that blinking begins at full brightness.
        m_lookTime = 0;
    };
    auto* const camera = BattleCameraController::Main();
    const engine::Ref<engine::Camera> lens = engine::Camera::Main();
    // Kept to restore the zoom after the show.
    const float size = lens ? lens->size() : 0;
    if (camera) camera->ignoreThresholdZoom = true;
    co_await Overlook();
    if (UserSpellRule::IsOn() && runningBattle.currentTurn > 0) {
        tell("전술력을 획득합니다.");
        co_await engine::RealSeconds(0.8f);
    }
    look(Look::Steady);
    if (Rain().IsArrowRainTurn()) {
        // Marks the current areas before the strike, for players who haven't had them marked so
        // far.
        MarkNewTiles();
        tell("궁수들이 위험 지역에 화살 공격을 가합니다.");
        co_await engine::RealSeconds(0.6f);
        for (const std::size_t side : {0, 1}) co_await Strike(side);
        co_await Overlook();
    }
    tell("다음 차례의 위험 지역입니다.");
    // Must come before MarkNewTiles, which reads the areas of the current stage. If these bring no
    // new tiles, the wait for their rows is dropped.
    Rain().Advance();
    if (MarkNewTiles()) co_await engine::RealSeconds(1);
    look(Look::Blinking);
    co_await engine::RealSeconds(2 * timeOfABlink);
    look(Look::Quiet);
    // The camera is fetched again, since it may have changed during the waits. It stays where it
    // is now and gets back its earlier size.
    if (BattleCameraController* const now = BattleCameraController::Main(); now && lens) {
        now->ZoomAndMoveCamera(lens->object().position().xy(), size, cameraTime);
        co_await engine::RealSeconds(cameraTime);
        now->ignoreThresholdZoom = false;
    }
    Rain().SkipTurn(runningBattle.currentTurn);
    Rain().doingArrowRain = false;
}
