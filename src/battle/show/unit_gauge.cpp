/*
 * Draws up to two bars for a unit, from three sources: stored forecasts, a running change, and the
 * unit's present points. ShowChange drops the forecasts and starts a bar's clock, OnUpdate
 * advances it and at last sets it back to -1, and from then on the bar follows the unit's points
 * again. Draw looks at all three sources and draws nothing if none has anything to show. UpdateAll
 * decides from the control status whose present points are seen.
 */
#include "battle/show/unit_gauge.h"

#include "battle/effects/effect_integer.h"
#include "battle/flow/control_flow.h"
#include "battle/show/unit_view.h"
#include "battle/units/troop_man.h"
#include "engine/application.h"
#include "engine/drawing/text_mesh.h"
#include "player/user_options.h"

COMPONENT(UnitGauge)

using Zorvik::UnitSide;

// seconds for which a change runs, and for which it is seen
static constexpr float runsFor = 0.5f, staysFor = 1.2f;

void UnitGauge::Describe(engine::ComponentClass& type) { Drawable::Describe(type); }

void UnitGauge::OnCreated() { HideExpectDamage(); }

UnitData* UnitGauge::unit() const {
    const auto* const view = object().GetInParents<UnitView>();
    return view ? view->unit() : nullptr;
}

// ---- The forecast of an attack

void UnitGauge::ShowExpectDamage(const ExpectDmg& expected, bool isBest) {
    using enum ExpectDmg::ExpectRelation;
    // Forecasts add up until HideExpectDamage, which must come before those of another attack; the
    // label and the signs show the latest one.
    m_expected.push_back(expected);
    if (auto* const label = object().GetInChildren<engine::TextMesh>(true)) {
        // A negative percentage hides the label.
        label->object().SetActive(expected.atkPct >= 0);
        label->SetText(std::to_string(expected.atkPct) + "%");
        label->style.color = isBest ? engine::Color{1, 0.9f, 0.25f} : engine::Color{};
    }
    const std::pair<const char*, ExpectDmg::ExpectRelation> signs[] = {{"Strong", Strong}, {"Weak", Weak}};
    for (const auto& [name, relation] : signs)
        if (engine::Object* const sign = object().Find(name)) sign->SetActive(expected.relation == relation);
}

void UnitGauge::HideExpectDamage() {
    m_expected.clear();
    // Hides the label and both signs whatever they showed; OnCreated relies on this to start with
    // a bare gauge.
    for (int i = 0; i < object().childCount(); ++i) object().Child(i)->SetActive(false);
}

// ---- The unit's points

float UnitGauge::Share(ResType type) const {
    const UnitData* const unit = this->unit();
    return unit ? unit->userUnit().GetResPercentage(type) : 0;
}
float UnitGauge::Shown(ResType type) const {
    const Bar& bar = BarOf(type);
    // From 0.8 to 0.4, the bar stands at 0.6 after 0.25 seconds, reaches 0.4 at 0.5 seconds and
    // holds it until OnUpdate ends the change.
    return bar.since < 0 ? Share(type) : engine::Lerp(bar.from, bar.to, std::min(bar.since / runsFor, 1.0f));
}

void UnitGauge::ShowCurrent(bool shown) { m_isCurrentShown = shown && UserOptions::instance().showTargetHP; }

void UnitGauge::ShowChange(const EffectPointsBase& effect) {
    HideExpectDamage();
    Bar& bar = m_bars[effect.resType() != ResType::HP];
    const UnitData* const unit = this->unit();
    // Without a unit the most is 0, and share then gives 0 instead of dividing by it.
    const int most = unit ? unit->userUnit().maxRes()[effect.resType()] : 0;
    const auto share = [most](int points) {
        return most > 0 ? std::clamp(static_cast<float>(points) / static_cast<float>(most), 0.0f, 1.0f) : 0;
    };
    // The clock is 0 just until the next update. Two hits in one frame, from 100 to 80 and from 80
    // to 50 of 100 points, therefore run as one change from 1 to 0.5.
    const bool isOneOfMany = bar.since == 0;  // several changes at once are fed in together, and run as one
    bar = {.from = isOneOfMany ? bar.from : share(effect.fromValue()),
           .to = share(effect.toValue()),
           .since = 0};
}

void UnitGauge::UpdateAll(ControlStatus status) {
    const UnitData* const chosen = Turns().controllingUnit();
    const bool isUserMode = runningBattle.isUserMode();
    const bool showsOwn = isUserMode && status == ControlStatus::IDLE;
    // Enemy bars are left out when the chosen unit isn't the player's own.
    const bool showsEnemies = isUserMode && status == ControlStatus::SELECT_UNIT &&
                              (!chosen || chosen->unitSide() == UnitSide::OWN);
    for (const UnitData* const each : TroopMan::instance().allUnitData()) {
        if (!each->figure || each->unitSide() == UnitSide::ALLY) continue;
        auto* const gauge = each->figure->object().GetInChildren<UnitGauge>(true);
        if (gauge) gauge->ShowCurrent(each->unitSide() == UnitSide::OWN ? showsOwn : showsEnemies);
    }
}

void UnitGauge::OnUpdate() {
    const float delta = engine::Application::instance().time().delta;
    // Runs on without a reset, as it drives the blinking of forecasts.
    m_time += delta;
    for (Bar& bar : m_bars)
        if (bar.since >= 0 && (bar.since += delta) > staysFor) bar.since = -1;
}

// ---- Drawing

void UnitGauge::DrawBar(engine::Canvas& canvas, float y, float height, ResType type,
                        const engine::Color& color) const {
    constexpr float left = -0.4f, width = 0.8f, rim = 0.02f;
    const auto part = [&](float from, float to) {
        return engine::Rect{left + width * from, y, width * (to - from), height};
    };
    canvas.Fill({left - rim, y - rim, width + 2 * rim, height + 2 * rim}, {0.06f, 0.05f, 0.04f, 0.85f});
    // The solid part ends at the smaller of the two values, and a pale strip fills the gap.
    // Halfway through a loss from 0.8 to 0.4 the strip reaches from 0.4 to 0.6; halfway through a
    // gain from 0.4 to 0.8, from 0.6 to 0.8.
    const float now = Shown(type), to = BarOf(type).since < 0 ? now : BarOf(type).to;
    canvas.Fill(part(0, std::min(now, to)), color);
    if (now != to) canvas.Fill(part(std::min(now, to), std::max(now, to)), {1, 0.95f, 0.75f});
}

float UnitGauge::ExpectedLoss(ResType type) const {
    // The first forecast for this kind of points decides; 0 means that no change is expected.
    const auto expected = std::ranges::find(m_expected, type, &ExpectDmg::dmgType);
    return expected == m_expected.end() ? 0 : expected->dmgPct;
}

// Points that would be lost blink; points that would be gained are added.
void UnitGauge::DrawExpected(engine::Canvas& canvas, float y, float height, float share, float lost) const {
    // A share of 0.7 with 0.3 lost blinks from 0.4 to 0.7; a loss of -0.2 is a gain and blinks
    // from 0.7 to 0.9. The -0.4 and 0.8 below must match left and width in DrawBar.
    const float to = std::clamp(share - lost, 0.0f, 1.0f), blink = 0.55f + 0.45f * std::sin(m_time * 7);
    canvas.Fill({-0.4f + 0.8f * std::min(share, to), y, 0.8f * std::abs(share - to), height},
                {1, 0.95f, 0.6f, blink});
}

void UnitGauge::Draw(engine::Canvas& canvas) {
    // With their rims the bars lie between -0.14 and 0.07, within the -0.2 to 0.1 of Bounds;
    // larger ones need larger Bounds.
    constexpr float y = -0.02f, height = 0.07f, below = y - 0.1f, lowHeight = 0.05f;
    const UnitData* const unit = this->unit();
    if (!unit) return;
    const auto resource = static_cast<ResType>(unit->userUnit().resourceType());
    const float lost = ExpectedLoss(ResType::HP), lostResource = ExpectedLoss(resource);
    const bool isExpected = lost != 0 || lostResource != 0;
    if (!isExpected && !m_isCurrentShown && BarOf(ResType::HP).since < 0 && BarOf(resource).since < 0) return;
    const bool isOurs = unit->unitSide() == UnitSide::OWN || unit->unitSide() == UnitSide::ALLY;
    DrawBar(canvas, y, height, ResType::HP,
            isOurs ? engine::Color{0.45f, 0.85f, 0.3f} : engine::Color{0.9f, 0.35f, 0.25f});
    if (lost != 0) DrawExpected(canvas, y, height, Share(ResType::HP), lost);
    // Magic or energy points of the player's own heroes are seen, too, when they are struck.
    const bool isOwnChange = BarOf(ResType::HP).since >= 0 && unit->unitSide() == UnitSide::OWN;
    // Showing the present points alone doesn't bring up the second bar: it needs a change or a
    // forecast of its own, or a hit point change of the player's own unit.
    if (BarOf(resource).since < 0 && lostResource == 0 && !isOwnChange) return;
    DrawBar(canvas, below, lowHeight, resource, {0.3f, 0.6f, 1});
    if (lostResource != 0) DrawExpected(canvas, below, lowHeight, Share(resource), lostResource);
}
