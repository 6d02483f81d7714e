/*
 * Draws the units of a battle and keeps each figure in step with its unit's data. BattleUnits
 * creates a UnitView per unit; Show binds it and builds its markers, and from then on the On...
 * methods react to changes of place, state, side or activity. Colour has one path: conditions,
 * state and m_shaderAlpha are mixed in GetUnitColor, and RefreshColor hands the result to the
 * sprite. Draw order and ground effects follow the place where the figure is seen, which can lag
 * behind the unit's own. Changes of conditions are only noted and wait for OnLateUpdate.
 */
#include "battle/show/unit_view.h"

#include <numeric>

#include "battle/field/battle_map_object.h"
#include "battle/field/geo_man.h"
#include "battle/rules/units_on_grid.h"
#include "battle/show/battle_camera_controller.h"
#include "battle/show/condition_marker_controller.h"
#include "battle/show/held_changes.h"
#include "battle/show/ship_direction_updater.h"
#include "battle/show/unit_animation_event_handler.h"
#include "battle/show/unit_lines.h"
#include "battle/units/troop_man.h"
#include "core/battle/coordinate_system.h"
#include "core/battle/running_battle.h"
#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "core/features.h"
#include "core/looks/common_sounds.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sounds_lib.h"
#include "core/looks/sprites_lib.h"
#include "core/looks/vibrations_lib.h"
#include "core/resource_manager.h"
#include "data/job_util.h"
#include "data/kinds.h"
#include "data/tables/jobs.h"
#include "data/tables/tiles.h"
#include "engine/application.h"
#include "engine/device/sound.h"
#include "engine/objects/tween.h"
#include "player/user_options.h"
#include "ui/construction.h"

COMPONENT(UnitView)
COMPONENT(BattleUnits)

using EnumData::MaskType;
using Zorvik::UnitDirection;
using Zorvik::UnitSide;

void BattleUnits::OnCreated() {
    TroopMan& troops = TroopMan::instance();
    for (UnitData* const unit : troops.allUnitData()) Show(*unit);
    // Units that join later take the same way as those that are there at the start.
    troops.onJoined.Add({this, &BattleUnits::Show});
}

void BattleUnits::Show(UnitData& unit) {
    if (&unit.baseUnit() != &unit) return;  // a further tile of a large unit
    auto* const view = Util::InstantiateOn<UnitView>(PrefabsLib::m_kit2dUnit(), &object());
    if (view) view->Show(unit);
}

void UnitView::Show(UnitData& unit) {
    // Comes first, since the steps below read unit().
    Bind(unit);
    m_sprite = object().Get<engine::SpriteRenderer>();
    // of the two tiles in the middle the unit's own is the right one
    if (m_sprite && unit.unitSize().x % 2 == 0) {
        // A unit two tiles wide is drawn half a tile to the left, so that its picture is centred
        // on both tiles while the object stays on the right one.
        m_sprite->offset.x = -ClientConst::UNIT_SIZE / 2;
        if (engine::Object* const shadow = object().Find("Shadow"))
            shadow->SetLocalPosition({m_sprite->offset.x, shadow->localPosition().y});
    }
    // Taken after the shift above, because Sway brings the picture back to this offset.
    if (m_sprite) m_footing = m_sprite->offset;
    if (auto* const animator = object().Get<kit2dSpriteAnimator>())
        animator->AnimationEventTriggered.Add({this, &UnitView::OnClipTriggered});
    // Set before OnUnitChanged, whose colour refresh then includes it.
    if (unit.userUnit().isClone) m_conditions[ToInt(Zorvik::UnitCondition::cloned)] = true;
    OnUnitChanged();
    OnMoved();
    Enqueue("FsmStart");
    ShowRole();
    m_conditionMarker = Util::InstantiateOn<ConditionMarkerController>(
        PrefabsLib::m_unitConditionMarker(), &object(),
        {.preserveLocalPosition = true, .targetName = "ConditionMarker"});
    if (m_conditionMarker) Raise(m_conditionMarker->object().Find("Center"));
    // Comes last because it switches the children made above on or off. It also clears the
    // departure that OnMoved has just noted.
    OnActiveChanged();
}

// ---- States

static engine::Vec2 AheadOf(UnitDirection direction) {
    // World y grows upwards, so a unit seen from the back looks towards +y; the default serves the
    // one that looks down.
    switch (direction) {
        case UnitDirection::left:
            return {-1, 0};
        case UnitDirection::right:
            return {1, 0};
        case UnitDirection::back:
            return {0, 1};
        default:
            return {0, -1};
    }
}

void UnitView::OnState() {
    // Each state starts afresh: its first hit raises onHit and later ones raise onFurtherHit.
    m_hasHit = false;
    // The colour depends on the state, as a unit that has finished its action is not grey while it
    // fights.
    RefreshColor();
    if (auto* const handler = object().Get<UnitAnimationEventHandler>()) handler->state = state();
    // The picture is knocked backwards: a unit that faces right starts at -0.16 in x and is back
    // after 0.3 seconds.
    if (state() == "Damage") Sway(AheadOf(direction()) * -0.16f, 0.3f);
}

void UnitView::Play(std::string_view action) {
    PosingFigure::Play(action);
    // The boat under the unit is a separate picture and has to be turned along with it.
    if (engine::Object* const mask = object().Find("Mask"))
        if (auto* const ship = mask->Get<ShipDirectionUpdater>()) ship->Turn(direction());
}

// A unit whose clip doesn't tell when it strikes has done so once that is over.
engine::Routine UnitView::Strike(std::string_view state) {
    // Shared, because the callback and the wait below each hold a copy of the pointer.
    const auto hasStruck = std::make_shared<bool>(false);
    const engine::Callback<void()> strikes{this, [hasStruck] { *hasStruck = true; }};
    // The figure can be destroyed while this routine waits, so what follows the wait goes through
    // this reference and not through this.
    const engine::Ref<UnitView> shown = this;
    // Registered before the state is queued, so that no hit is missed.
    onHit.Add(strikes);
    Enqueue(state);
    // Besides the hit itself, a figure that is gone, hidden or no longer busy ends the wait;
    // otherwise the caller could hang on a blow that never comes.
    co_await engine::Until(
        [=] { return *hasStruck || !shown || !shown->object().IsActive() || !shown->isBusy(); });
    if (shown) shown->onHit.Remove(strikes);
}

void UnitView::OnClipOver() { onHit.Raise(); }  // for clips that don't tell when they strike

void UnitView::OnClipTriggered(kit2dSpriteAnimator&, const kit2dSpriteAnimator::ClipPtr& clip, int frame) {
    const auto* const handler = object().Get<UnitAnimationEventHandler>();
    // The handler's answer, which can depend on the state it got in OnState, goes before the
    // trigger stored in the clip's frame.
    const kit2dCustomTrigger trigger =
        handler ? handler->TriggerAt(*clip, frame) : clip->GetFrame(frame).customTrigger;
    if (trigger.DirectionHit) onDirectionHit.Raise();
    if (trigger.Hit) {
        // The lean is used up by the first hit after LeanTowards; further hits pass a zero vector,
        // which Sway ignores.
        Sway(std::exchange(m_lean, {}), 0.35f);
        (std::exchange(m_hasHit, true) ? onFurtherHit : onHit).Raise();
    }
}

// ---- Looks

void UnitView::FaceTo(engine::Vec2 place) {
    Face(UnitCommonFunc::getUnitDirection(object().position().xy(), place));
}

void UnitView::LeanTowards(engine::Vec2 place) {
    const engine::Vec2 way = place - object().position().xy();
    const float far = way.Length();
    // Reaches the eight tiles around: a diagonal neighbour is about 1.41 tiles away, the next tile
    // in a row 2. The lean is 0.26 long whatever the distance, and the test for 0 avoids a
    // division by zero.
    m_lean = far > 0 && far < 1.5f * ClientConst::UNIT_SIZE ? way * (0.26f / far) : engine::Vec2();
}

// The unit's picture jumps aside and comes back by and by; the unit's place stays the same.
void UnitView::Sway(engine::Vec2 way, float seconds) {
    if (!m_sprite || way == engine::Vec2()) return;
    const auto move = [this](engine::Vec2 offset) { m_sprite->offset = offset; };
    // Starts at the full displacement and only eases the way back. Since the sprite's offset is
    // moved and not the object, grid lookups by position are not disturbed.
    engine::Tween::ValueTo(object(), m_footing + way, m_footing,
                           {.name = "sway",
                            .time = seconds,
                            .easeType = engine::EaseType::easeInOutQuad,
                            .onUpdate = {this, move}});
}

void UnitView::OnUnitChanged() {
    PosingFigure::OnUnitChanged();
    // Side and grade decide the look of the box, so it is set anew with each change of the unit.
    UpdateColorBox();
    RefreshColor();
}

// A leader who can act again raises the flag, also when an action was taken back.
void UnitView::OnActionChanged() {
    RefreshColor();
    // With ordered turns the marker doesn't depend on whether the unit has acted, so it is left
    // alone here.
    if (!runningBattle.isOrderedUnitTurn) ShowRoleMarker(!unit()->isCompleteAction());
}

// Names of the children that ShowDeath hides and OnActiveChanged brings back, so a unit that
// returns gets them again.
static constexpr std::string_view partsOfTheLiving[] = {"Shadow", "Gauge", "RoleMarker", "Mask"};

void UnitView::OnActiveChanged() {
    object().SetActive(unit()->isActive());
    if (!object().IsActive()) return;
    for (const std::string_view part : partsOfTheLiving)
        if (engine::Object* const child = object().Find(part))
            child->SetActive(part != "RoleMarker" || !runningBattle.isOrderedUnitTurn);
    // Only notes the wish; the marker and the poison colour are brought up to date in
    // OnLateUpdate.
    ShowConditions(true);
    ShowPoison();  // blinking ends when the figure is hidden
    OnMoved();
    // Has to follow OnMoved, which has just stamped the present frame; otherwise StayBehind could
    // put the unit back to where the figure stood before it came.
    m_leftAt = -1;  // whoever has just come has left no place
    if (!isBusy()) Play("Ready");
}

void UnitView::OnMoved() {
    const engine::Vec2 place =
        CoordinateSystem::convertGridPosToWorldPos(unit()->gridPos()) + engine::Vec2{0, unit()->drawOffset};
    const std::int64_t now = engine::Application::instance().time().frame;
    // Keeps the place held before the first move of a frame: a unit set from A to B and on to C in
    // one frame has left A. It must run before the position changes.
    if (std::exchange(m_leftAt, now) != now) m_leftFrom = object().position().xy();
    object().SetPosition(place);
    // This and the masking read the object's position, so both come after it is set.
    RefreshOrder();
    UpdateMasking();
}

// Has an effect only in the frame in which OnMoved ran, and only if the place really changed. The
// unit's data keep the new place; just the figure goes back, until CatchUp.
void UnitView::StayBehind() {
    const bool hasLeft = m_leftAt == engine::Application::instance().time().frame;
    if (!hasLeft || m_leftFrom == object().position().xy()) return;
    m_isBehind = true;
    object().SetPosition(m_leftFrom);
}

engine::Routine UnitView::CatchUp() {
    // Without a StayBehind before it there is nothing to do. Clearing the mark at once keeps a
    // second call from moving the figure again.
    if (!std::exchange(m_isBehind, false)) co_return;
    constexpr float timeOfATile = 0.2f;
    const engine::Vec2 from = object().position().xy();
    const engine::Vec2 to = CoordinateSystem::convertGridPosToWorldPos(unit()->gridPos());
    // Time grows with the straight distance: two tiles in a row take 0.4 seconds.
    const float time = (to - from).Length() / ClientConst::UNIT_SIZE * timeOfATile;
    const IntVector2 start = CoordinateSystem::convertWorldPosToGridPos(from), end = unit()->gridPos();
    if (start.ManhattanDistance(end) > 2) {  // a unit that is driven that far runs
        const IntVector2 way = end - start;
        // The greatest common divisor cuts the way into equal whole-tile steps: from (0,0) to
        // (4,2) it is 2, which gives (2,1) and (4,2); three tiles in a row give three steps. It
        // can't be 0, as the distance is above 2.
        const int steps = std::gcd(way.x, way.y);
        std::vector<IntVector2> path;
        for (int step = 1; step <= steps; ++step)
            path.emplace_back(start.x + way.x / steps * step, start.y + way.y / steps * step);
        co_await WalkAlong(path, time / static_cast<float>(steps));
        // After the run the figure takes the direction that the unit itself holds.
        Face(unit()->faceDirection);
        co_return;
    }
    // Shorter ways are a plain slide without a walking clip, one position per frame.
    for (float passed = 0; passed < time; passed += engine::Application::instance().time().delta) {
        object().SetPosition(engine::Lerp(from, to, passed / time));
        co_await engine::NextFrame();
    }
    // The loop ends before the fraction reaches 1, so this sets the exact place, with the draw
    // offset, and renews draw order and masking.
    OnMoved();
}

// Units further down stand in front.
void UnitView::RefreshOrder() {
    // Goes by the place where the figure is seen, which differs from the unit's own while it walks
    // or stays behind.
    const IntVector2 at = CoordinateSystem::convertWorldPosToGridPos(object().position().xy());
    // The picture under the unit gets the same order as the unit. Row counts before column: on a
    // map 20 tiles wide, (3,5) gets 103 and so lies over (19,4) with 99.
    for (const engine::Object* const each : {&object(), object().Find("Mask")})
        if (auto* const sprite = each ? each->Get<engine::SpriteRenderer>() : nullptr)
            sprite->SetOrder(at.x + at.y * GeoMan::instance().dimension().x);
}

// Alpha tells how strongly the colour covers the unit. The base without conditions is white with
// alpha 0, so it is unseen until m_shaderAlpha gives it strength, which is how flickering shines
// white.
engine::Color UnitView::GetUnitColor() const {
    constexpr engine::Color none{1, 1, 1, 0}, grey{0.299f, 0.587f, 0.114f, 1};
    // Indexed by UnitCondition, so the order must match that enum, and the length that of
    // m_conditions.
    constexpr std::array<engine::Color, 4> colors{
        {{0, 1, 0, 0.51f}, {1, 0, 1, 0.51f}, {1, 1, 1, 0}, {1, 0, 0, 0.51f}}};
    const bool fights = isBusy() && state() != "Stop" && state() != "FsmStart";
    // Returns before m_shaderAlpha is looked at, so neither flickering nor the blink of poison
    // shows on a unit that is grey.
    if (unit() && unit()->isCompleteAction() && !fights) return grey;
    engine::Color sum{0, 0, 0, 0};
    float count = 0;
    // Conditions that hold together are averaged, alpha included: the first and the third give
    // (0.5, 1, 0.5) with alpha 0.255, half as strong as the first alone.
    for (std::size_t i = 0; i < colors.size(); ++i) {
        if (!m_conditions[i]) continue;
        const engine::Color& color = colors[i];
        sum = {sum.r + color.r, sum.g + color.g, sum.b + color.b, sum.a + color.a};
        ++count;
    }
    const engine::Color color =
        count == 0 ? none : engine::Color{sum.r / count, sum.g / count, sum.b / count, sum.a / count};
    // The replacement covers the alpha of the whole mix, not that of a single condition.
    return color.WithAlpha(m_shaderAlpha.value_or(color.a));
}
void UnitView::RefreshColor() {
    if (m_sprite) m_sprite->overrides.Set("_StatusColor", GetUnitColor());
}
void UnitView::SetCondition(Zorvik::UnitCondition condition, bool holds) {
    // A condition outside the array throws here instead of writing past its end.
    const bool held = std::exchange(m_conditions.at(static_cast<std::size_t>(condition)), holds);
    // Only a real change restarts the blink; calls that repeat the same value would otherwise set
    // it back to its beginning each time.
    if (condition == Zorvik::UnitCondition::poisoned && held != holds) ShowPoison();
    RefreshColor();
}

// The colour of poison comes up once a second, for a moment.
void UnitView::ShowPoison() {
    // Clears the old state first, so that the same method both starts and ends the blink. It
    // doesn't refresh the colour when poison ends; SetCondition does that right after.
    m_shaderAlpha.reset();
    engine::Tween::StopByName(object(), "poisoned");
    if (!m_conditions[ToInt(Zorvik::UnitCondition::poisoned)]) return;
    const auto blink = [this](float passed) {
        // Lit for the first tenth of each round and clear for the rest. Colours of other
        // conditions blink along, since their common alpha is replaced.
        m_shaderAlpha = passed <= 0.1f ? 0.51f : 0;
        RefreshColor();
    };
    engine::Tween::ValueTo(
        object(), 0.0f, 1.0f,
        {.name = "poisoned", .loopType = engine::LoopType::loop, .onUpdate = {this, blink}});
}

void UnitView::ShowConditions(bool shown) {
    // Several calls within a frame cost a single refresh, and the last one decides.
    m_areConditionsShown = shown;
    m_haveConditionsChanged = true;
}
// A gate is seen as the map object that it belongs to, which tells how much is left of it.
static bool IsSeenAsMapObject(const UnitData& unit) {
    // The cheap test comes first and spares other units the search of the map. The object must
    // belong to this very unit and have a figure, or the unit would be hidden with nothing in its
    // place.
    return unit.isMapObjectUnit &&
           std::ranges::any_of(
               GeoMan::instance().GetMapObjectsByGridPos(unit.gridPos()),
               [&](const BattleMapObject* object) { return object->unitData == &unit && object->figure; });
}

void UnitView::OnLateUpdate() {
    if (m_sprite && IsSeenAsMapObject(*unit())) m_sprite->SetEnabled(false);
    // While changes are held back the flag stays set, so the refresh is put off and not lost.
    if (m_haveConditionsChanged && !HeldChanges::areThere()) RefreshConditions();
    // Done in each late update, because the reflection copies the sprite's present picture.
    if (m_sprite) Reflect();
}
void UnitView::RefreshConditions() {
    m_haveConditionsChanged = false;
    const bool shown = m_areConditionsShown;
    if (m_conditionMarker) {
        // The player's option hides only the icons; the colour of poison below appears regardless
        // of it.
        m_conditionMarker->object().SetActive(shown && UserOptions::instance().showBuffIcon);
        m_conditionMarker->Show(*unit());
    }
    using enum EnumData::Conditions;
    SetCondition(Zorvik::UnitCondition::poisoned,
                 shown && unit()->HasAnyConditions({POISON_ID, DEADLY_POISON_ID}));
}

// Legs vanish in high grass and shallow water, and with them the shadow.
void UnitView::UpdateMasking() {
    // Forest kinds share one texture. Masks that are not listed, such as Water, clear the texture
    // but can still get a picture from ShowMasking.
    static constexpr std::pair<MaskType, const char*> pictures[] = {{MaskType::PoisonWater, "PoisonWater"},
                                                                    {MaskType::Forest, "Forest"},
                                                                    {MaskType::WetLand, "Wetland"},
                                                                    {MaskType::ShallowWater, "ShallowWater"},
                                                                    {MaskType::Marsh, "Marsh"},
                                                                    {MaskType::SnowyForest, "Forest"},
                                                                    {MaskType::PeachForest, "Forest"},
                                                                    {MaskType::NightForest, "Forest"}};
    // Units with this ability skip the whole method, so m_mask keeps the value it had.
    if (!m_sprite || unit()->Has(EnumData::spAction::DODGE_MOVE)) return;
    const IntVector2 at = CoordinateSystem::convertWorldPosToGridPos(object().position().xy());
    const int tileId = GeoMan::instance().GetTileByGridPos(at);
    const Tile* const tile = Rows<Tile>()[tileId];
    // A missing tile counts as None, and the shadow test below relies on that: it reads the tile
    // only when the mask is something else.
    const MaskType mask = tile ? MaskType{tile->mask} : MaskType::None;
    const auto found = std::ranges::find(pictures, mask, &std::pair<MaskType, const char*>::first);
    m_sprite->overrides.Set("_RippleTex", found == std::end(pictures)
                                              ? nullptr
                                              : ResourceManager::instance().LoadResource<engine::Texture>(
                                                    std::string("TextureAtlas/Mask/Mask_") + found->second));
    if (engine::Object* const shadow = object().Find("Shadow"))
        shadow->SetActive(mask == MaskType::None || tile->alwaysShadowEnabled == 1);
    // The picture is rebuilt only when the kind of ground changes, not for each tile of the same
    // kind.
    if (std::exchange(m_mask, mask) != mask) ShowMasking(mask, tileId);
}

// Wet ground shows the unit upside down.
void UnitView::Reflect() {
    const bool isWet =
        m_mask == MaskType::WetLand || m_mask == MaskType::ShallowWater || m_mask == MaskType::Marsh;
    // Created on the first wet tile and afterwards only hidden and shown again, so units that stay
    // dry never get one.
    if (isWet && !m_reflection)
        m_reflection = Util::InstantiateOn<engine::SpriteRenderer>(
            PrefabsLib::m_kit2dUnitReflected(), &object(), {.preserveLocalPosition = true});
    if (!m_reflection) return;
    m_reflection->object().SetActive(isWet);
    if (!isWet) return;
    constexpr float strength = 0.28f;
    // Sprite, flip, material and colours are copied anew each time, so the reflection follows the
    // running clip. Its alpha is 0.28 of the unit's and thus fades along with it.
    m_reflection->SetSprite(m_sprite->sprite());
    m_reflection->flipX = m_sprite->flipX;
    m_reflection->material = m_sprite->material;
    m_reflection->color = m_sprite->color.WithAlpha(m_sprite->color.a * strength);
    m_reflection->overrides.Set("_StatusColor", GetUnitColor());
}

// Shows what lies under the unit on that ground, such as a boat.
void UnitView::ShowMasking(MaskType mask, int tileId) {
    // Removed at once, because the new picture takes the same name and RefreshOrder looks it up by
    // that name.
    if (engine::Object* const old = object().Find("Mask")) old->DestroyNow();
    if (mask == MaskType::None) return;
    // A special ship needs three things together: a gentle river, the marine job and the feature
    // enabled for this unit.
    const bool isAssaultShip = Util::IsGentleRiver(tileId) && unit()->userUnit().jobType() == Ids::marine &&
                               Features::Manager::IsEnabled(2500027, unit()->uid());
    const std::string name = "UnitMasking_" + (isAssaultShip ? "Water_AssaultShip" : EnumName(mask));
    const engine::Object* const shown = Util::InstantiateOn(
        PrefabsLib::GetBuffDebuff(name), &object(), {.preserveLocalPosition = true, .targetName = "Mask"});
    auto* const ship = shown ? shown->Get<ShipDirectionUpdater>() : nullptr;
    if (ship && isAssaultShip) ship->spritePrefixFormat = ClientConst::assaultShipPrefixFormat;
    // The callers' own RefreshOrder ran before this picture existed, so it has to be repeated for
    // it.
    RefreshOrder();
}

// Dimming leaves units invisible that have vanished.
void UnitView::SetDimmed(bool dimmed) {
    const float light = dimmed ? ClientConst::DIMMING_FACTOR_DARK : 1;
    engine::Tween::StopByName(object(), "dimming");
    // Red stands for all three channels, as shade sets them to the same value. If the light is
    // already right, no tween is started.
    if (!m_sprite || m_sprite->color.r == light) return;
    const auto shade = [this](float now) { m_sprite->color = {now, now, now, m_sprite->color.a}; };
    // Starts from the present value, so reversing a half-finished dimming doesn't jump.
    engine::Tween::ValueTo(
        object(), m_sprite->color.r, light,
        {.name = "dimming", .time = ClientConst::DIMMING_DIRECTION_TIME, .onUpdate = {this, shade}});
}

void UnitView::SetFlickering(bool flickers, int legs) {
    engine::Tween::StopByName(object(), "flicker");
    // Poison uses the same alpha; if its blink is running, it sets the value again with its next
    // update.
    m_shaderAlpha.reset();
    RefreshColor();
    // Clearing comes before this test, so hidden or dead units are still freed from an earlier
    // flicker.
    if (!flickers || !object().IsActive() || unit()->isDead()) return;
    m_flickers = 0;
    const auto count = [this, legs] {
        // Counts the starts of legs: with 4 legs the fifth start ends the flicker. A count of 0 or
        // less lets it go on until it is switched off.
        if (legs > 0 && ++m_flickers > legs) SetFlickering(false);
    };
    const auto shine = [this](float alpha) {
        m_shaderAlpha = alpha;
        RefreshColor();
    };
    // One leg brightens and the next darkens, each taking half the flickering time, so a full
    // pulse is two legs. The peak is 127/255, about half strength.
    engine::Tween::ValueTo(object(), 0.0f, 127 / 255.0f,
                           {.name = "flicker",
                            .time = ClientConst::UNIT_FLICKERING_TIME / 2,
                            .easeType = engine::EaseType::easeInOutCirc,
                            .loopType = engine::LoopType::pingPong,
                            .onStart = {this, count},
                            .onUpdate = {this, shine}});
}

// ---- Signs over the unit's head

// Signs over a rider stand higher.
void UnitView::Raise(engine::Object* mark) const {
    if (!mark) return;
    const float offset = Util::GetJobTypeFxOffset(unit()->unitId());
    // Adds to the present position, so it may be called only once for each mark.
    mark->SetLocalPosition(mark->localPosition().xy() + engine::Vec2{0, offset});
}

void UnitView::ShowRole() {
    using enum Zorvik::TroopsGrade;
    const auto template_ = [this]() -> PrefabsLib::Template {
        // With ordered turns only the player's units get a marker. It is created hidden, and
        // ShowRoleMarker brings it up.
        if (runningBattle.isOrderedUnitTurn)
            return unit()->unitSide() == UnitSide::OWN ? PrefabsLib::m_CharacterRoleFocus() : nullptr;
        // Boss and elite look the same on each side; a leader leaves this switch and is told apart
        // by side below.
        switch (Zorvik::TroopsGrade{unit()->userUnit().troopsGrade}) {
            case ThousandBattle_Boss:
                return PrefabsLib::m_CharacterRoleBoss();
            case ThousandBattle_Elite:
                return PrefabsLib::m_CharacterRoleElite();
            case Leader:
                break;
            default:
                return nullptr;
        }
        switch (unit()->unitSide()) {
            case UnitSide::OWN:
                return PrefabsLib::m_CharacterRolePlayerLeader();
            case UnitSide::ENEMY:
                return PrefabsLib::m_CharacterRoleEnemy();
            case UnitSide::ALLY:
                return PrefabsLib::m_CharacterRoleNPC();
            default:
                return nullptr;
        }
    };
    if (unit()->userUnit().isClone) return;
    engine::Object* const marker = Util::InstantiateOn(
        template_(), &object(), {.preserveLocalPosition = true, .targetName = "RoleMarker"});
    if (!marker) return;
    Raise(marker);
    marker->SetActive(!runningBattle.isOrderedUnitTurn);
}
void UnitView::UpdateColorBox() {
    // Looked up by name and created only once, since this method runs again with each change of
    // the unit.
    engine::Object* box = object().Find("UnitColorBox");
    if (!box) {
        box = object().CreateChild("UnitColorBox");
        box->SetLayer("UnitColorBox");
        box->Add<engine::SpriteRenderer>()->SetSortingLayer("Cloud");
    }
    auto& sprite = *box->Get<engine::SpriteRenderer>();
    const UnitSide side = unit()->unitSide();
    const engine::Vec2 size = unit()->unitSize().ToVector();
    const auto grade = Zorvik::TroopsGrade{unit()->userUnit().troopsGrade};
    // In that mode leaders are drawn as ordinary units of their side.
    const bool isLeader = grade == Zorvik::TroopsGrade::Leader && !TheBattle().isAnnihilationWarMode();
    constexpr engine::Color ofSides[] = {
        {0.71f, 0.29f, 0.23f}, {1, 0.85f, 0.2f}, {0.36f, 0.56f, 0.84f}, {0.3f, 0.7f, 0.4f}};
    // The order decides: grade goes before side, and only an ally's box depends on the player's
    // choice of unit material.
    sprite.SetSprite(isLeader                                             ? SpritesLib::m_sprite_cbox_leader()
                     : grade == Zorvik::TroopsGrade::ThousandBattle_Boss  ? SpritesLib::m_sprite_cbox_boss()
                     : grade == Zorvik::TroopsGrade::ThousandBattle_Elite ? SpritesLib::m_sprite_cbox_elite()
                     : side == UnitSide::OWN                              ? SpritesLib::m_sprite_cbox_own()
                     : side != UnitSide::ALLY                             ? SpritesLib::m_sprite_cbox_enemy()
                     : UserOptions::instance().unitMtrlType == EnumData::UnitMaterialType::Default
                         ? SpritesLib::m_sprite_cbox_ally1()
                         : SpritesLib::m_sprite_cbox_ally2());
    // Only the leader's sprite is tinted by side. NUM is excluded because it has no entry in
    // ofSides.
    sprite.color = isLeader && side != UnitSide::NUM ? ofSides[ToInt(side)] : engine::Color();
    // The box grows with the unit: a leader two tiles wide gets 2.6 in width, another unit of that
    // size 6.
    box->SetLocalScale(size * (isLeader ? 1.3f : 3.0f));
}

void UnitView::ShowRoleMarker(bool shown) {
    const bool isLeader = Zorvik::TroopsGrade{unit()->userUnit().troopsGrade} == Zorvik::TroopsGrade::Leader;
    // Without ordered turns only the marker of the player's leader comes and goes; calls for other
    // units change nothing, so their markers stay as they are.
    if (!runningBattle.isOrderedUnitTurn && !(isLeader && unit()->unitSide() == UnitSide::OWN)) return;
    if (engine::Object* const marker = object().Find("RoleMarker")) marker->SetActive(shown);
}

// ---- Moves

engine::Routine UnitView::Walk(std::vector<IntVector2> path) {
    if (path.empty() || !object().IsActive()) co_return;
    // Lets the states already queued end first, so that the walk doesn't cut into them.
    co_await AwaitStates();
    // A speed factor of 2 would give 0.05 seconds per step.
    const float stepTime =
        0.1f / (unit()->unitSide() == UnitSide::OWN ? ClientConst::BATTLE_OWN_UNIT_MOVE_SPEED_FACTOR
                                                    : ClientConst::BATTLE_OTHER_UNIT_MOVE_SPEED_FACTOR);
    // The camera gets the end of the path and the time of the whole walk, so that both arrive
    // together.
    if (auto* const camera = BattleCameraController::Main())
        camera->FollowMove(CoordinateSystem::convertGridPosToWorldPos(path.back()),
                           stepTime * static_cast<float>(path.size()));
    co_await WalkAlong(path, stepTime);
}

// On water the figure keeps its resting pose while it is moved.
std::string_view UnitView::walking() const { return m_mask == MaskType::Water ? "Ready" : "Move"; }

void UnitView::OnStep(std::size_t step, engine::Vec2 from) {
    const int ground = GeoMan::instance().GetTileByGridPos(CoordinateSystem::convertWorldPosToGridPos(from));
    // Sounds on steps 0, 2, 4 and so on, chosen by the ground that the unit is leaving.
    if (step % 2 == 0)
        CommonSounds::PlayVaried(SoundsLib::GetMoveSoundEffect(unit()->userUnit().jobID(), ground));
}
void UnitView::OnStepped() {
    // OnMoved isn't called for single steps of a walk, so draw order and masking are renewed here.
    RefreshOrder();
    UpdateMasking();
}

// ---- Death

engine::Routine UnitView::ShowDefeatMessage() { co_await UnitLines::ShowDefeatMsg(unit()); }

engine::Routine UnitView::ShowDeath() {
    if (unit()->unitSide() == UnitSide::OWN) VibrationsLib::Vibrate();
    // Hidden before the last clip, so that no gauge, shadow or boat remains around a falling unit.
    for (const std::string_view part : partsOfTheLiving)
        if (engine::Object* const child = object().Find(part)) child->SetActive(false);
    if (m_conditionMarker) m_conditionMarker->object().SetActive(false);
    Enqueue("Retreat");
    co_await AwaitStates();
    // Children are left out of the fade. The wait below has the same length, so the figure is
    // hidden only once it is fully clear.
    engine::Tween::ColorTo(object(), {1, 1, 1, 0},
                           {.time = 0.3f, .easeType = engine::EaseType::linear, .includeChildren = false});
    co_await engine::Seconds(0.3f);
    object().SetActive(false);
    // The fade has left the sprite transparent, and a unit that returns would stay unseen.
    // Resetting it after hiding avoids a flash.
    if (m_sprite) m_sprite->color = {};
}
