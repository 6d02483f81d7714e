// The world boss in battle. What counts is the damage that it suffers, not what is left of it: the total
// grows on the screen in layers, and the server hears it after each action.
#pragma once

#include "battle/effects/effect_integer.h"
#include "core/singleton.h"
#include "modes/raids/raid_battle.h"
#include "player/units/unit_weakness_info.h"

class RewardItemUI;
struct WorldBoss;
struct WorldBossDmgReward;

class WorldBossBattleController : public SceneSingleton<WorldBossBattleController> {
public:
    static void Describe(engine::ComponentClass&) {}
    void Initialize(UnitData& boss, const WorldBoss& row, std::uint64_t bestDamage);
    UnitData* TargetUnitData() const { return m_boss; }
    bool Hitted() const { return m_wasHit; }
    int GetDeltaRes() const { return m_delta; }
    int GetMaxRes() const;
    void SendDamageToServer() const;

    void OnLateUpdate() override;

private:
    void OnPointsChanged(const EffectPointsBase& effect, bool isReverted);
    void UpdateDamage();
    void UpdateGuard();
    void ShowNextReward() const;

    engine::Ref<UnitData> m_boss;
    int m_delta = 0, m_shownDelta = 0;
    std::uint64_t m_bestDamage = 0;  // the player's best damage, in earlier battles too
    std::vector<const WorldBossDmgReward*> m_rewards;
    std::array<int, 2 * UnitWeaknessInfo::WeaknessCount + 1> m_shownGuard{-1};  // armour, weaknesses
    bool m_wasHit = false;
    engine::Ref<engine::Object> m_hud;
};

// Damage without an end: each layer that is full begins the next.
class WorldBossState : public RaidBossState {
public:
    static void Describe(engine::ComponentClass& type) { RaidBossState::Describe(type); }

protected:
    void Show(float value) override;
};

namespace Util {

// A step of damage, and what reaching it brings.
void ShowDamageReward(const engine::Object& row, int step, const WorldBossDmgReward& reward, bool isReached);

}  // namespace Util
