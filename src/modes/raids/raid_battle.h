// The boss of a raid in battle. Its points go on from battle to battle, and the server hears of each change.
#pragma once

#include "battle/effects/effect_integer.h"
#include "core/singleton.h"

struct IRaidInfo;

class RaidBattleController : public SceneSingleton<RaidBattleController> {
public:
    using UnitResType = EnumData::UnitResType;

    static void Describe(engine::ComponentClass&) {}
    void Initialize(UnitData& boss, const IRaidInfo& raid);
    UnitData* TargetUnitData() const { return m_boss; }
    bool Hitted() const { return m_wasHit; }
    void OnLateUpdate() override;

    int GetMaxRes(UnitResType type) const { return m_points[ToInt(type)].max; }
    int GetCurRes(UnitResType type) const { return m_points[ToInt(type)].current; }
    // The points that the boss has lost in this battle; gained, for a boss that is to be healed. Nothing is
    // gained as long as nobody has touched it.
    int GetDeltaRes(UnitResType type) const {
        return type == UnitResType::HP && !m_wasHit ? 0 : m_points[ToInt(type)].delta;
    }
    int GetBattleStartRes(UnitResType type) const;
    void SendDamageToServer() const;  // only for a guild's boss, which other members fight as well

private:
    struct Points {
        int max = 0, current = 0, delta = 0;
        int shown = 0;  // the gauge's value, which changes once the blow has landed
    };
    void OnPointsChanged(const EffectPointsBase& effect, bool isReverted);
    void SetRes(UnitResType type, int value);
    bool IsReversed(UnitResType type) const;

    engine::Ref<UnitData> m_boss;
    int m_raidType = 0;
    std::array<Points, 4> m_points;  // by UnitResType
    bool m_wasHit = false;
};

// The boss's gauge: in layers, each in a colour of its own.
class RaidBossState : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    void InitRes(int max, int value);
    void Animate(int from, int to, float seconds);

protected:
    virtual void Show(float value);
    void ShowLayer(int layer, float share) const;
    int divider() const { return m_divider; }

private:
    std::vector<engine::Color> m_colors;  // colours of the layers, over and over
    int m_divider = 5000;                 // points of one layer
    int m_max = 0;
};
