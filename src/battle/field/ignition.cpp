/*
 * Lights, spreads and puts out fires, which are map objects switched between active and inactive.
 * After Watch has been called, each completed turn cycle lets the spreading fires try to go out
 * and to catch on the tiles around them, at rates made from the weather and the tile's type.
 * Ignite and Extinguish change the map and record it, while ApplyIgnite and ApplyExtinguish only
 * change the map, which is what undoing and redoing need. Burn deals the damage to a unit that
 * stands in a fire.
 */
#include "battle/field/ignition.h"

#include "battle/effects/effect_integer.h"
#include "battle/field/battle_map_object.h"
#include "battle/field/battle_weather.h"
#include "battle/flow/control_flow.h"
#include "battle/record/battle_recorder.h"
#include "battle/units/troop_man.h"
#include "core/battle/random_generater.h"
#include "data/tables/jobs.h"
#include "data/tables/tiles.h"

using EnumData::UnitResType;

namespace Battle {
namespace {

class FireChange final : public BattleRecorder::Action {
public:
    FireChange(int mapObjectId, IntVector2 gridPos, bool isLit)
        : m_id(mapObjectId), m_pos(gridPos), m_ignited(isLit) {}
    RECORD(FireChange, 45, m_id, m_pos, m_ignited)

    bool NeedToRecord() const override { return true; }
    void _Apply() override { Burn(m_ignited); }
    void _Revert() override { Burn(!m_ignited); }

private:
    // Goes through the Apply functions, as Ignite and Extinguish would record the change once
    // more.
    void Burn(bool isLit) const { (isLit ? Ignition::ApplyIgnite : Ignition::ApplyExtinguish)(m_id, m_pos); }

    int m_id = 0;
    IntVector2 m_pos;
    bool m_ignited = false;
};

// Fires that are lit meanwhile wait for the next turn.
void SpreadAll() {
    // In a replay the recorded FireChange actions tell what caught and what went out; spreading
    // here would add draws of its own.
    if (BattleRecorder::Manager::Replay::isGoingOn) return;
    // Gathered first because Ignite can add to mapObjects, which would upset a loop still running
    // over it.
    std::vector<const BattleMapObject*> fires;
    for (const auto& object : GeoMan::instance().mapObjects())
        if (object->isActive() && object->property.GetCondition("DiffusingFire"))
            fires.push_back(object.get());
    std::ranges::for_each(fires, [](const BattleMapObject* fire) { Ignition::Spread(*fire); });
}

}  // namespace

int Ignition::GetTileIgnitionRate(IntVector2 gridPos) {
    const Tile* const tile = Rows<Tile>()[GeoMan::instance().GetTileByGridPos(gridPos)];
    return tile ? tile->ignitionRate : 0;
}
float Ignition::GetIgnitionRate(IntVector2 gridPos) {
    if (isTested) return 1;
    // Cloud with 0.7 on a tile of rate 50 gives 0.35.
    return BattleWeather::GetFireRates().ignition * static_cast<float>(GetTileIgnitionRate(gridPos)) * 0.01f;
}
float Ignition::GetSpreadRate(IntVector2 gridPos) {
    if (isTested) return 1;
    return BattleWeather::GetFireRates().spread * static_cast<float>(GetTileIgnitionRate(gridPos)) * 0.01f;
}
float Ignition::GetExtinguishRate(IntVector2 gridPos) {
    if (isTested) return 0.5f;
    float helped = 0;
    if (const UnitData* const unit = TroopMan::instance().FindUnitOnGrid(gridPos)) {
        // A unit on the tile helps by a random share of its job's resistance: for 50 the bounds
        // passed are 10 and 51, so about 0.1 to 0.5.
        const int resistance = unit->userUnit().job()->fireResist;
        helped = static_cast<float>(RandomGenerater::Next(resistance / 5, resistance + 1, false)) * 0.01f;
    }
    // Counting from 110 leaves even a tile of rate 100 some wetness. In fog, with 0.5, a tile of
    // rate 60 gives 0.5 * 50 * 0.01 = 0.25.
    const auto wetness = static_cast<float>(110 - GetTileIgnitionRate(gridPos));
    return std::clamp(BattleWeather::GetFireRates().extinguish * wetness * 0.01f + helped, 0.01f, 1.0f);
}

bool Ignition::Ignite(int mapObjectId, IntVector2 gridPos) {
    const BattleMapObject* const fire = GeoMan::instance().GetMapObjectByGridPos(mapObjectId, gridPos);
    // A fire that burns already is left alone and nothing is recorded, so no undo can put it out
    // by mistake.
    if (fire && fire->isActive()) return false;
    ApplyIgnite(mapObjectId, gridPos);
    BattleRecorder::Manager::Record(std::make_shared<FireChange>(mapObjectId, gridPos, true));
    return true;
}
void Ignition::Extinguish(int mapObjectId, IntVector2 gridPos) {
    if (!GeoMan::instance().GetMapObjectByGridPos(mapObjectId, gridPos)) return;
    ApplyExtinguish(mapObjectId, gridPos);
    BattleRecorder::Manager::Record(std::make_shared<FireChange>(mapObjectId, gridPos, false));
}

// An object left from an earlier fire is switched on again, so redoing or relighting doesn't pile
// up a second one on the tile.
void Ignition::ApplyIgnite(int mapObjectId, IntVector2 gridPos) {
    GeoMan& map = GeoMan::instance();
    if (BattleMapObject* const fire = map.GetMapObjectByGridPos(mapObjectId, gridPos))
        fire->SetActive(true);
    else
        map.CreateNewMapObject(
            {.id = mapObjectId, .pivotPos = gridPos, .appearance = 1, .occuType = EnumData::OccupyType::ALL});
}
void Ignition::ApplyExtinguish(int mapObjectId, IntVector2 gridPos) {
    if (BattleMapObject* const fire = GeoMan::instance().GetMapObjectByGridPos(mapObjectId, gridPos))
        fire->SetActive(false);
}

EffectBase::Pointer Ignition::Burn(UnitData& unit) {
    const BattleMapObject* const fire =
        GeoMan::instance().GetMapObjectByGridPos(spreadingFire, unit.gridPos());
    if (!fire || !fire->isActive()) return nullptr;
    const UserUnit& hero = unit.userUnit();
    // 64 bits keep the multiplication by 25 from overflowing for large HP. With 1000 the damage is
    // drawn between 150 and 250.
    const std::int64_t most = hero.maxRes()[UnitResType::HP];
    const int hp = hero.res()[UnitResType::HP];
    const int damage =
        RandomGenerater::Next(static_cast<int>(most * 15 / 100), static_cast<int>(most * 25 / 100), false);
    // The effect takes a change of HP, cut so that HP stops at 0: with 100 HP and 180 damage it is
    // 0 - 100 = -100.
    auto burnt = std::make_shared<EffectHP>(nullptr, unit, unit, std::max(hp - damage, 0) - hp,
                                            EffectHP::Kind{.isArtificeAttack = true});
    // Already applied when the caller gets it.
    burnt->Apply();
    return burnt;
}

void Ignition::Watch() {
    engine::Event<>& turns = Turns().OnTurnCycleCompleted;
    // Removing it first keeps a single handler however often Watch is called; a second one would
    // spread the fires twice per cycle.
    turns.Remove(&SpreadAll);
    turns.Add(&SpreadAll);
}

void Ignition::TestIgnitionSpread() {
    if (isTested) SpreadAll();
}

void Ignition::Spread(const BattleMapObject& fire) {
    // Asked again because the fire may have gone out since SpreadAll gathered it.
    if (!fire.isActive()) return;
    const IntVector2 at = fire.pivotPos();
    const double luck = RandomGenerater::NextDouble(false);
    // Going out only switches the object off, so the reference stays valid, and the neighbours are
    // still tried this time.
    if (luck < GetExtinguishRate(at)) Extinguish(fire.mapObjectId(), at);
    for (const IntVector2 offset :
         {IntVector2(-1, -1), {0, -1}, {1, -1}, {-1, 0}, {1, 0}, {-1, 1}, {0, 1}, {1, 1}}) {
        if (!GeoMan::instance().IsInside(at + offset)) continue;
        // Each of the eight neighbours gets an eighth of its rate: fog with 0.3 and a tile of rate
        // 80 make 0.24, hence 0.03. A tile beside several fires is tried once for each.
        const float rate = GetSpreadRate(at + offset) * 0.125f;
        if (RandomGenerater::NextDouble(false) <= rate) Ignite(fire.mapObjectId(), at + offset);
    }
}

}  // namespace Battle
