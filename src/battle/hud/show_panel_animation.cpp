/*
 * Runs the status panels of two fighting units in two stages, first the state before a blow and
 * then the change. EffectsOf flattens a blow's results into one list, from which InitPanel picks
 * those that concern its unit; ShowGauge sets each bar to its starting value and queues its moves
 * in m_gauges. StartAnimation plays that queue and empties it, so it shows nothing unless
 * InitPanel came before. ShowAlone runs both stages by itself for a single unit, with waits
 * between them.
 */
#include "battle/hud/show_panel_animation.h"

#include "battle/effects/effect_exp.h"
#include "battle/effects/effect_integer.h"
#include "battle/hud/unit_slot.h"
#include "battle/units/unit_data.h"
#include "core/battle/running_match.h"
#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "core/scene_util.h"
#include "data/permanent_data.h"
#include "data/tables/jobs.h"
#include "data/tables/units.h"
#include "engine/objects/tween.h"
#include "engine/widgets/anchor.h"
#include "engine/widgets/grid.h"
#include "engine/widgets/sprite.h"
#include "player/user_options.h"
#include "ui/ui_components.h"
#include "ui/widget_util.h"

COMPONENT(ShowPanelAnimation)

using EnumData::BattleMode;
using EnumData::UnitResType;
using Zorvik::UnitSide;

static const char* ClipOf(ShowPanelAnimation::Target side) {
    return side == ShowPanelAnimation::Target::left ? "AttackStatusLeft" : "AttackStatusRight";
}

// In the arena and for viewers, other panels have this place.
static bool HavePlace() {
    const SceneDataPipe& battle = TheBattle();
    return !battle.isArenaMode() &&
           !(battle.isMultiplayMode() && (runningMatch.isWatchingBattle || runningMatch.isReplayBattle));
}
// The result is null both where the panels have no place and where the object or its component
// isn't found, so callers test it, as ShowAlone does.
ShowPanelAnimation* ShowPanelAnimation::Get(Target side) {
    if (!HavePlace()) return nullptr;
    engine::Object* const panel = UIComponents::instance().Item(ClipOf(side));
    return panel ? panel->Get<ShowPanelAnimation>() : nullptr;
}

void ShowPanelAnimation::HideAll() {
    for (const Target side : {Target::left, Target::right})
        UIComponents::instance().SetVisible(ClipOf(side), false);
}

// ---- The effects to show

ShowPanelAnimation::Effects ShowPanelAnimation::EffectsOf(const AttackBase::TargetResult& reached) {
    Effects effects;
    // The order matters: ShowPoints takes the starting value from the first matching effect and
    // the final value from the last. Target effects of a result therefore stay ahead of its
    // trigger effects.
    for (const ResultPerUnit& result : reached.listResultPerUnit) {
        effects.insert(effects.end(), result.targetEffects.begin(), result.targetEffects.end());
        effects.insert(effects.end(), result.triggerEffects.begin(), result.triggerEffects.end());
    }
    return effects;
}
ShowPanelAnimation::Effects ShowPanelAnimation::EffectsOf(const AttackBase& blow) {
    Effects effects;
    // The list may mix units, as ShowPoints and ShowExperience compare targetUnitData themselves;
    // both panels can be given the same one.
    for (const auto& [unit, reached] : blow.resultPerUnit)
        std::ranges::move(EffectsOf(reached), std::back_inserter(effects));
    return effects;
}

// Each move is relative to its own level, since a bar shows one level at a time. If level 1 begins
// at 0 and takes 100, and level 2 begins at 100 and takes 120, a gain from 50 to 130 becomes {50,
// 100, 100} and {0, 30, 120}.
std::vector<GaugeAnimation::AnimValues> GaugeMoves::ThroughLevels(int from, int to, int firstLevel,
                                                                  int lastLevel, Levels levels) {
    std::vector<GaugeAnimation::AnimValues> moves;
    for (int level = firstLevel; level <= lastLevel; ++level) {
        const LevelExp* const row = Rows<LevelExp>()[level];
        if (!row || row->*levels.need <= 0) break;  // the last level
        const int sum = row->*levels.sum, need = row->*levels.need;
        moves.push_back({from - sum, std::min(to - sum, need), need});
        from = sum + need;
    }
    return moves;
}

// ---- The panel

engine::Object* ShowPanelAnimation::Find(const char* gauge) const {
    return object().Find(std::string("Gauges/") + gauge);
}

void ShowPanelAnimation::InitPanel(const UnitData& unit, const UnitData& other, const Effects& effects) {
    object().SetActive(true);
    // Moves that were queued but never started would otherwise play along with the new ones, as
    // ShowGauge only appends.
    m_gauges.clear();
    ShowUnit(unit, other);
    ShowPoints(unit, effects);
    ShowExperience(unit, effects);
    Fit(UserOptions::instance().panelSimple ? 190 : 232);
    // Comes after ShowPoints, which decides whether the point gauges are visible; the grid can be
    // arranged only once that is settled.
    if (auto* const gauges = Util::GetSpecificComponent<engine::Grid>(&object(), "Gauges"))
        gauges->Reposition();
}

// The panel hangs from its upper edge, and stays at the lower edge of the screen.
void ShowPanelAnimation::Fit(float height) const {
    constexpr float rim = 12;
    auto* const back = object().Get<engine::Sprite>();
    auto* const place = object().Get<engine::Anchor>();
    if (!back || !place) return;
    back->SetHeight(height);
    place->offset.y = height + rim;
    place->Apply();
}

// Heroes who live by energy show it in place of magic.
void ShowPanelAnimation::ShowPoints(const UnitData& unit, const Effects& effects) {
    const UserUnit& hero = unit.userUnit();
    const bool hasEnergy = hero.resourceType() == ToInt(UnitResType::EP);
    // Num marks a gauge the hero doesn't have: its maximum becomes 0, which hides the gauge and
    // skips the rest.
    const std::pair<const char*, UnitResType> points[] = {
        {"HP", UnitResType::HP},
        {"MP", hasEnergy ? UnitResType::Num : UnitResType::MP},
        {"EP", hasEnergy ? UnitResType::EP : UnitResType::Num}};
    for (const auto& [name, type] : points) {
        const int max = type == UnitResType::Num ? 0 : hero.maxRes()[type];
        // The simple look leaves the points to the bars over the units.
        Util::SetObjectVisible(Find(name), max > 0 && !UserOptions::instance().panelSimple);
        // This tests only the maximum, not the simple look. Hidden HP still reach ShowGauge, so
        // StartAnimation gets the move and shakes the face.
        if (max <= 0) continue;
        std::optional<int> before, after;
        // Several effects on the same points become a single move from the first start to the last
        // end: 80 to 50 and then 50 to 65 is shown as 80 to 65.
        for (const EffectPointsBase* const effect : EffectBase::GetEffectOf<EffectPointsBase>(effects)) {
            if (effect->targetUnitData() != &unit || effect->resType() != type) continue;
            if (!before) before = effect->fromValue();
            after = effect->toValue();
        }
        // Without effects the hero's current points are shown. Both optionals are then empty and
        // compare equal, so no move is made; the same goes for effects that cancel out.
        ShowGauge(name, before.value_or(hero.res()[type]), max,
                  before != after ? Moves{{*before, *after, max}} : Moves{});
    }
}

void ShowPanelAnimation::ShowExperience(const UnitData& unit, const Effects& effects) {
    using Slot = UserUnit::EquipSlot;
    const UserUnit& hero = unit.userUnit();
    const BattleMode mode = TheBattle().battleMode();
    const bool isAgainstBoss = mode == BattleMode::Raid || mode == BattleMode::WorldBoss;
    // The bar must start where its first move does, so that move's numbers win over the hero's
    // own. Against bosses a maximum of -1 makes ShowGauge write MAX on a full bar, and gains are
    // dropped.
    const auto show = [&](const char* name, int value, int max, Moves gained) {
        if (isAgainstBoss)
            ShowGauge(name, 1, -1, {});
        else
            ShowGauge(name, gained.empty() ? value : gained.front().from,
                      gained.empty() ? max : gained.front().max, gained);
    };
    const auto add = [&](Moves& moves, const EffectExp& effect, GaugeMoves::Levels levels) {
        if (effect.targetUnitData() == &unit && effect.fromValue() != effect.toValue())
            std::ranges::copy(GaugeMoves::ThroughLevels(effect.fromValue(), effect.toValue(),
                                                        effect.prevLev(), effect.lev(), levels),
                              std::back_inserter(moves));
    };
    Moves ofUnit, ofWeapon, ofArmor;
    for (const EffectUnitExpBase* const effect : EffectBase::GetEffectOf<EffectUnitExpBase>(effects))
        add(ofUnit, *effect, GaugeMoves::ofUnits);
    // Slots other than Weapon all count as armor here.
    for (const EffectEquipmentExp* const effect : EffectBase::GetEffectOf<EffectEquipmentExp>(effects))
        if (effect->slot() == Slot::Weapon)
            add(ofWeapon, *effect, {&LevelExp::weaponExpSum, &LevelExp::weaponNeedEXP});
        else
            add(ofArmor, *effect, {&LevelExp::armorExpSum, &LevelExp::armorNeedEXP});
    show("Exp", hero.expOnCurrentLevToShow(), hero.needExp(), std::move(ofUnit));
    const auto showPiece = [&](const char* name, Slot slot, Moves gained) {
        // An empty slot is shown as 0/100; the 100 keeps ShowGauge from taking it for a full bar
        // with MAX.
        const UserUnit::ItemPointer piece = hero.GetEquipment(slot);
        show(name, piece ? piece->expOnCurrentLevToShow() : 0, piece ? piece->needExp() : 100,
             std::move(gained));
    };
    showPiece("Weapon", Slot::Weapon, std::move(ofWeapon));
    showPiece("Armor", Slot::Armor, std::move(ofArmor));
}

void ShowPanelAnimation::ShowUnit(const UnitData& unit, const UnitData& other) const {
    const UserUnit& hero = unit.userUnit();
    const BattleMode mode = TheBattle().battleMode();
    const Unit* const row = Rows<Unit>()[unit.unitId()];
    auto* const name = Util::GetSpecificComponent<UILabelLocalized>(&object(), "Name");
    if (name && row) {
        const bool isOwnGroup = unit.unitSide() == UnitSide::OWN || unit.unitSide() == UnitSide::ALLY;
        name->SetContext(row->name);
        name->style.gradientTop =
            isOwnGroup ? engine::Color{1, 0.91f, 0.706f} : engine::Color{0.84f, 0.906f, 1};
        name->style.gradientBottom =
            isOwnGroup ? engine::Color{1, 0.494f, 0} : engine::Color{0, 0.4f, 0.941f};
    }
    Util::SetUILabel(object().Find("Job"), hero.job() ? LocalizedText(hero.job()->name) : LocalizedText());
    const bool isOfMany =
        mode == BattleMode::ThousandBattle || mode == BattleMode::Raid || mode == BattleMode::WorldBoss;
    Util::SetUILabel(
        object().Find("Level"),
        {"LV.{0}", isOfMany && unit.unitSide() == UnitSide::ENEMY ? hero.levelCorrect : hero.level()});
    Util::SetUISpriteColor(object().Find("Side"),
                           unit.unitSide() == UnitSide::OWN    ? engine::Color{0.53f, 0, 0}
                           : unit.unitSide() == UnitSide::ALLY ? engine::Color{0.41f, 0.13f, 0.67f}
                                                               : engine::Color{0, 0.19f, 0.53f});
    Util::SetUILabel(object().Find("Tile"), {"지형정보 {0}%", unit.GetTileJobDefenese()});
    UnitSlot::ShowFace(object(), unit);
    const int own = hero.jobType(), others = other.userUnit().jobType();
    // The color compares both directions and not the number with 100: a strength of 110 against a
    // weakness of 130 is shown in red as 110%.
    const int strength = Tables().jobRelations[own][others], weakness = Tables().jobRelations[others][own];
    constexpr engine::Color green{0.45f, 0.9f, 0.45f}, white, red{1, 0.45f, 0.45f};
    // ShowAlone passes the same unit twice, and then there is no opponent to compare with.
    Util::SetObjectVisible(object().Find("Versus"), &unit != &other);
    Util::SetUILabel(object().Find("Versus/Relation"),
                     strength > weakness   ? green
                     : strength < weakness ? red
                                           : white,
                     {"{0}%", strength});
}

void ShowPanelAnimation::ShowGauge(const char* name, int value, int max, Moves moves) {
    engine::Object* const gauge = Find(name);
    if (!gauge) return;
    const bool isFull = max <= 0;  // the last level has no maximum
    if (auto* const bar = gauge->GetInChildren<engine::ProgressBar>(true)) {
        // A tween left from an earlier animation would go on moving the bar away from the value
        // set next.
        engine::Tween::Stop(bar->object());
        bar->SetValue(isFull ? 1 : static_cast<float>(value) / static_cast<float>(max));
    }
    Util::SetUILabel(gauge->Find("Value"),
                     isFull ? LocalizedText("MAX") : LocalizedText("{0}/{1}", value, max));
    Util::SetObjectVisible(gauge->Find("Loss"), false);
    // Only gauges that were found and have moves get here, which lets StartAnimation use Find and
    // moves[0] without a test. The name is kept as a bare pointer, so callers must pass string
    // literals or text that lives as long.
    if (!moves.empty()) m_gauges.push_back({name, std::move(moves)});
}

// ---- The animation

void ShowPanelAnimation::StartAnimation() {
    for (Gauge& changed : std::exchange(m_gauges, {})) {
        const engine::Object* const gauge = Find(changed.name);
        // Copied because the list is moved into the animation just below, while the loss still
        // needs its first move.
        const GaugeAnimation::AnimValues first = changed.moves[0];
        GaugeAnimation::StartAnimation(gauge->GetInChildren<engine::ProgressBar>(true),
                                       Util::GetSpecificComponent<UILabelLocalized>(gauge, "Value"),
                                       std::move(changed.moves));
        // The string_view makes this compare the text, not the pointers. Only a loss of HP goes on
        // from here.
        if (changed.name != std::string_view("HP") || first.to >= first.from) continue;
        ShowLoss(first);
        constexpr float strength = ClientConst::PANELFACE_SHAKE_FACTOR;
        if (engine::Object* const face = object().Find("Face"))
            engine::Tween::ShakePosition(*face, {strength, strength, 0},
                                         {.time = ClientConst::PANELFACE_SHAKE_DURATION, .isLocal = true});
    }
}

engine::Routine ShowPanelAnimation::ShowAlone(Target side, const UnitData* unit, Effects effects) {
    constexpr float before = 0.3f, running = 0.6f, after = 0.5f;
    // The Ref is tested again after each wait, since the panel may be gone by then. The unit is a
    // bare pointer and is read only before the first wait.
    const engine::Ref<ShowPanelAnimation> panel = Get(side);
    if (!panel || panel->object().IsActive()) co_return;
    panel->InitPanel(*unit, *unit, effects);
    co_await engine::Seconds(before);
    if (panel) panel->StartAnimation();
    co_await engine::Seconds(running + after);
    if (panel) panel->object().SetActive(false);
}

// Lost points stay pale for a moment, and shrink.
void ShowPanelAnimation::ShowLoss(const GaugeAnimation::AnimValues& move) const {
    constexpr float whole = 196, seconds = 0.6f;
    auto* const loss = Util::GetSpecificComponent<engine::Sprite>(Find("HP"), "Loss");
    if (!loss) return;
    // For a fall from 80 to 50 of 100 a point is 1.96 wide, so the strip gets a width of 58.8 and
    // sits at 1.96 * 50 - 98 = 0. The maximum can't be 0, as ShowPoints queues no HP move without
    // one.
    const float share = whole / static_cast<float>(move.max);
    loss->SetWidth(share * static_cast<float>(move.from - move.to));
    loss->object().SetLocalPosition({share * static_cast<float>(move.to) - whole / 2, 0});
    loss->object().SetActive(true);
    // An earlier loss left the horizontal scale at 0, which would keep the new strip invisible.
    loss->object().SetLocalScale({1, 1});
    // The easing starts slowly: after half the time only a sixteenth has shrunk, so the lost part
    // can be seen first.
    engine::Tween::ScaleTo(loss->object(), {0, 1},
                           {.time = seconds, .easeType = engine::EaseType::easeInQuart});
}

void ShowPanelAnimation::ShowCriticalAttack() {
    engine::Object* const face = object().Find("Face");
    if (!face) return;
    // Runs when the growth has ended and brings the face back to its normal size.
    const auto settle = [face] { engine::Tween::ScaleTo(*face, {1, 1}, {.time = 0.1f}); };
    using namespace ClientConst;
    engine::Tween::ScaleTo(*face, {PANELFACE_SCALE_FACTOR, PANELFACE_SCALE_FACTOR},
                           {.time = PANELFACE_SCALE_DURATION,
                            .delay = PANELFACE_ATTACK_CRIT_DELAY_TIME,
                            .easeType = engine::EaseType::easeOutQuint,
                            .onComplete = {this, settle}});
}
