/*
 * Follows a raid boss's HP and MP through a battle, shows them as gauges and reports the damage of
 * guild raids. Initialize ties the controller to the boss; from then on each effect on it passes
 * through OnPointsChanged to SetRes, which updates the current points and the player's share at
 * once. The gauges follow in OnLateUpdate, when no changes are held back.
 */
#include "modes/raids/raid_battle.h"

#include "battle/show/held_changes.h"
#include "battle/units/unit_data.h"
#include "core/battle/scene_data_pipe.h"
#include "core/texts/number_util.h"
#include "data/tables/raids.h"
#include "engine/objects/tween.h"
#include "modes/raids/raid_manager.h"
#include "player/missions/user_raids.h"
#include "ui/construction.h"
#include "ui/widget_util.h"

COMPONENT(RaidBattleController)
COMPONENT(RaidBossState)

using EnumData::UnitResType;

static RaidBossState* Gauge(UnitResType type) {
    engine::Object* const gauge = Util::GetUIObjectOnRoot(
        type == UnitResType::HP ? "BattleHud/Battle_RaidBossState" : "BattleHud/Battle_RaidBossState/Mp");
    return gauge ? gauge->Get<RaidBossState>() : nullptr;
}

bool RaidBattleController::IsReversed(UnitResType type) const {
    return type == UnitResType::HP && Util::IsRaidGoalReversed(m_raidType);
}

void RaidBattleController::Initialize(UnitData& boss, const IRaidInfo& raid) {
    // Only the first call counts, so the start values and the subscription are set up once.
    if (m_boss) return;
    m_boss = &boss;
    m_raidType = raid.RaidType;
    for (const UnitResType type : {UnitResType::HP, UnitResType::MP})
        m_points[ToInt(type)] = {.max = raid.GetMaxRes(type),
                                 .current = raid.GetBattleStartRes(type),
                                 .shown = raid.GetBattleStartRes(type)};
    // A boss that is to be healed needs one point to stand there: that point counts as given by the player.
    if (IsReversed(UnitResType::HP) && raid.GetRes(UnitResType::HP) == 0) m_points[0].delta = 1;
    EffectPointsBase::onPointsChanged.Add({this, &RaidBattleController::OnPointsChanged});
    // A boss without points of a kind, such as one with no MP, gets no gauge for it.
    for (const UnitResType type : {UnitResType::HP, UnitResType::MP})
        if (RaidBossState* const gauge = Gauge(type); gauge && GetMaxRes(type) > 0) {
            gauge->object().SetActive(true);
            Util::SetUILabel(gauge->object().Find("Name"), boss.nickName);
            gauge->InitRes(GetMaxRes(type), GetCurRes(type));
            // In a loaded battle the gauge stands at its value at once instead of filling up from
            // 0.
            if (!TheBattle().isLoadedBattle) gauge->Animate(0, GetCurRes(type), 1);
        }
}

void RaidBattleController::OnPointsChanged(const EffectPointsBase& effect, bool /*isReverted*/) {
    const UnitData* const target = effect.targetUnitData();
    if (!m_boss || target != m_boss.get()) return;
    // Takes the points the unit has now and not the size of the effect, so an effect that is
    // reverted needs no case of its own.
    SetRes(effect.resType(), target->userUnit().res()[effect.resType()]);
}

// The delta grows in the direction the player works for: 1000 to 700 adds 300, and for a boss to
// be healed 200 to 350 adds 150. A change the other way is taken off again. Because of the clamp,
// a blow of 900 against 700 points adds only 700.
void RaidBattleController::SetRes(UnitResType type, int value) {
    Points& points = m_points[ToInt(type)];
    const int before = std::exchange(points.current, std::clamp(value, 0, points.max));
    if (before == points.current) return;
    points.delta += IsReversed(type) ? points.current - before : before - points.current;
    m_wasHit |= type == UnitResType::HP;
}

void RaidBattleController::OnLateUpdate() {
    if (HeldChanges::areThere()) return;
    for (const UnitResType type : {UnitResType::HP, UnitResType::MP}) {
        Points& points = m_points[ToInt(type)];
        // Changes that pile up while they are held become one movement: 1000 to 900 to 750 is
        // shown as 1000 to 750.
        const int before = std::exchange(points.shown, points.current);
        if (before == points.current) continue;
        if (RaidBossState* const gauge = Gauge(type)) gauge->Animate(before, points.current, 1);
    }
}

// Takes the player's share back out: 700 left and a delta of 300 give 1000, while 350 and 150 give
// 200 for a boss to be healed.
int RaidBattleController::GetBattleStartRes(UnitResType type) const {
    const Points& points = m_points[ToInt(type)];
    return IsReversed(type) ? points.current - points.delta : points.current + points.delta;
}

void RaidBattleController::SendDamageToServer() const {
    const RaidSelectInfo& raid = TheBattle().raidSelectInfo;
    if (!m_boss || raid.UseType != ToInt(EnumData::RaidUseType::GUILD)) return;
    HttpRequest::Send("/raid/saveDamage",
                      {{"raidId", raid.RaidId}, {"deltaHp", GetDeltaRes(UnitResType::HP)}}, {},
                      {.showNetworkIndicator = false});
}

// ---- The gauge

void RaidBossState::Describe(engine::ComponentClass& type) {
    type.Field("colors", &RaidBossState::m_colors);
    type.Field("divider", &RaidBossState::m_divider);
}

void RaidBossState::InitRes(int max, int value) {
    m_max = max;
    Show(static_cast<float>(value));
}
void RaidBossState::Animate(int from, int to, float seconds) {
    // An older movement would go on writing its own values to the same gauge, so it is stopped
    // first.
    engine::Tween::StopByName(object(), "points");
    engine::Tween::ValueTo(object(), static_cast<float>(from), static_cast<float>(to),
                           {.name = "points",
                            .time = seconds,
                            .ignoreTimeScale = true,
                            .onUpdate = {this, &RaidBossState::Show}});
}

void RaidBossState::Show(float value) {
    const int points = static_cast<int>(value);
    // The gauge is stacked in layers of m_divider points, which can't be 0. With layers of 1000
    // and a maximum of 2500, the top layer holds 500, so 2250 points fill half of it. Because of
    // the 1 taken off, 2000 points are a full layer 1 and not an empty layer 2.
    const int layer = points > 0 ? (points - 1) / m_divider : 0;
    const int top = m_max > 0 ? (m_max - 1) / m_divider : 0;
    const int size = layer == top ? m_max - top * m_divider : m_divider;
    ShowLayer(layer,
              size > 0 ? static_cast<float>(points - layer * m_divider) / static_cast<float>(size) : 0);
    const double percent = m_max > 0 ? 100.0 * points / m_max : 0;
    Util::SetUILabel(object().Find("Gauge/Value"),
                     {"{0}/{1} ({2:0.00}%)", Util::Commify(points), Util::Commify(m_max), percent});
}

void RaidBossState::ShowLayer(int layer, float share) const {
    Util::SetUIGauge(object().Find("Gauge/Fill"), share);
    if (m_colors.empty()) return;
    // Colours repeat when there are more layers than colours: with 3 colours, layer 4 uses colour
    // 1.
    const auto color = [this](int index) {
        return m_colors[static_cast<std::size_t>(index) % m_colors.size()];
    };
    Util::SetUISpriteColor(object().Find("Gauge/Fill"), color(layer));
    engine::Object* const behind = object().Find("Gauge/Behind");
    // The layer below shows through as the current one shrinks; the lowest has none behind it.
    Util::SetObjectVisible(behind, layer > 0);
    if (layer > 0) Util::SetUISpriteColor(behind, color(layer - 1));
}
