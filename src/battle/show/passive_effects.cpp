/*
 * Shows signs over units for their passives, from pools kept by name and layer. ShowApplied goes
 * through the passives that a blow has left on a unit, shows and removes those with a fitting
 * trigger, and adds up the time to dwell on them. ShowOnTile shows those that suit the unit's
 * tile. Both go through Show, which also notes the signs that have to end before AreOver answers
 * true.
 */
#include "battle/show/passive_effects.h"

#include "battle/show/leaping_effect.h"
#include "battle/units/unit_data.h"
#include "battle/units/unit_figure.h"
#include "core/looks/game_object_pool.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sounds_lib.h"
#include "ui/effects.h"

using EnumData::PassiveTriggerType;
using enum EnumData::spAction;

// Shared by Show, which adds signs, and AreOver, which drops those that have ended.
static std::vector<engine::Ref<engine::Object>> awaited;

void PassiveEffects::Show(const SpActionBase& passive, const UnitData* over, std::string_view postfix) {
    const Passive& row = passive.spActionData();
    if (!over) over = static_cast<const UnitData*>(passive.userUnit().unitData.get());
    const UnitFigure* const figure = UnitFigure::Of(over);
    if (!figure || row.applyEffect.empty()) return;
    const std::string name = std::string(row.applyEffect) + std::string(postfix);
    engine::Object& parent = figure->object();
    GameObjectPool& pools = GameObjectPool::instance();
    // The template is looked up only when this layer has no pool of that name yet.
    if (!pools.IsExist(name, parent.layer())) {
        const engine::Object* const prefab = PrefabsLib::GetSkillPrefab(name);
        if (!prefab) return;
        pools.MakePool(name, prefab, true, 1, parent.layer());
    }
    engine::Object* const sign = pools.GetObject(name, parent.layer());
    if (!sign) return;
    sign->SetParent(&parent, false);
    pools.StartRoutine(Util::AwaitEffect(sign));  // also when the unit vanishes meanwhile
    if (row.waitApplyEffect == 1) awaited.emplace_back(sign);
}

static void ShowBolt(const UnitData& from, const UnitData& to) {
    const engine::Object* const prefab =
        PrefabsLib::GetSkillChainPrefab(ToInt(EnumData::Skills::THUNDER_LIGHTNING));
    // The sound belongs to the bolt and stays out when none could be shown.
    if (LeapingEffect::Show("ChainSkillTHUNDER_LIGHTNING", prefab, from, to))
        engine::SoundManager::PlaySE(SoundsLib::BuildMagicSE("SE_M_Thunder"));
}

// The passive is held by shared_ptr because ShowApplied removes it from the unit's list before the
// wait is over. The unit may vanish in the meantime, so it is checked again afterwards.
static engine::Routine ShowStrike(std::shared_ptr<SpActionBase> passive, engine::Ref<const UnitData> unit,
                                  float after) {
    if (after > 0) co_await engine::Seconds(after);
    if (unit) PassiveEffects::Show(*passive, unit, "_hit");
}

float PassiveEffects::ShowApplied(UnitData& unit, int blow, std::span<const PassiveTriggerType> triggers,
                                  float strikesAfter) {
    float seconds = 0;
    // The test shows a passive and at the same time decides on its removal, so a second call for
    // the same blow doesn't show it again.
    std::erase_if(unit.appliedPassives[blow], [&](const std::shared_ptr<SpActionBase>& passive) {
        const auto trigger = static_cast<PassiveTriggerType>(passive->spActionData().triggerType);
        if (std::ranges::find(triggers, trigger) == triggers.end()) return false;
        const bool isChain = passive->id() == ToInt(METASTASIS_ATK);
        // A passive that hasn't leapt shows its plain sign. A chain adds a bolt from its origin.
        // Others that leapt from another unit show just the later "_hit" sign, while those that
        // started on this very unit show both.
        const UnitData* const from = passive->LeaptFrom(unit, blow);
        if (from && isChain) ShowBolt(*from, unit);
        if (!from || isChain || from == &unit) Show(*passive, &unit);
        if (UnitFigure* const figure = UnitFigure::Of(&unit); figure && from && !isChain)
            figure->StartRoutine(ShowStrike(passive, &unit, strikesAfter));
        // The time is only added up for the caller, not waited for here: two such passives give
        // 0.6 seconds.
        if (isChain || passive->id() == ToInt(MESOCYCLONE_DMG_ON_ATK)) seconds += 0.3f;
        return true;
    });
    return seconds;
}

void PassiveEffects::ShowOnTile(const UnitData& unit) {
    const int tileId = unit.GetTileId();
    // The comparison takes in everything from ASS_ATK_STAT to ASS_MP_PCT, so it depends on the
    // order of the enum's values.
    for (const auto& passive : unit.userUnit().spActions())
        if (passive->id() >= ToInt(ASS_ATK_STAT) && passive->id() <= ToInt(ASS_MP_PCT) && passive->active() &&
            !passive->IsBlockSpActionFromTreasure() && passive->spActionData().triggerTileValue == tileId)
            Show(*passive);
}

bool PassiveEffects::AreOver() {
    // A sign is over when it no longer exists or has been switched off.
    std::erase_if(awaited, [](const auto& sign) { return !sign || !sign->IsActive(); });
    return awaited.empty();
}
