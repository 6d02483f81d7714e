/*
 * Adds up the HP that the boss loses in this battle, shows the sum on a gauge with the next
 * reward, and reports it to the server. Effects change m_delta at once through OnPointsChanged;
 * OnLateUpdate compares it with what was last shown and brings the display up to date when no
 * changes are held back. Initialize must come first, since without a boss nothing is counted,
 * shown or sent.
 */
#include "modes/world_boss/world_boss_battle.h"

#include "battle/show/held_changes.h"
#include "battle/units/unit_data.h"
#include "core/battle/running_script.h"
#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "core/looks/prefabs_lib.h"
#include "core/scene_util.h"
#include "core/texts/number_util.h"
#include "data/tables/world_boss.h"
#include "engine/objects/template_machine.h"
#include "net/http_request.h"
#include "script/event_scenario.h"
#include "ui/construction.h"
#include "ui/widget_util.h"
#include "ui/widgets/goods/reward_item_ui.h"
#include "ui/widgets/heroes/special_state_ui.h"

COMPONENT(WorldBossBattleController)
COMPONENT(WorldBossState)

void WorldBossBattleController::Initialize(UnitData& boss, const WorldBoss& row, std::uint64_t bestDamage) {
    // A second call is ignored, which keeps the handlers below from being added twice and the
    // damage from counting double.
    if (m_boss) return;
    m_boss = &boss;
    m_bestDamage = bestDamage;
    m_rewards = PermanentDataUtil::GetWorldbossDmgRewardList(row.id);
    // Added before the HUD is made: if that fails, the damage is still counted and sent, just not
    // shown.
    EffectPointsBase::onPointsChanged.Add({this, &WorldBossBattleController::OnPointsChanged});
    m_hud = Util::InstantiateOnUIRoot(PrefabsLib::worldBossState());
    if (!m_hud) return;
    Util::SetUILabel(m_hud->Find("Name"), boss.nickName);
    if (auto* const gauge = m_hud->Get<WorldBossState>()) gauge->InitRes(GetMaxRes(), 0);
    ShowNextReward();
    EventScenario& script = EventScenario::instance();
    for (engine::Event<>* const change : {&script.OnEventLoopStarted, &script.OnEventLoopEnded})
        change->Add({this, &WorldBossBattleController::ShowNextReward});
}
int WorldBossBattleController::GetMaxRes() const {
    return m_boss ? m_boss->userUnit().maxRes()[EnumData::UnitResType::HP] : 0;
}

// Healing the boss leaves the damage as it is; undoing a blow takes the damage back. A boss that leaves by
// itself wasn't hurt by anybody.
void WorldBossBattleController::OnPointsChanged(const EffectPointsBase& effect, bool isReverted) {
    const auto* const blow = dynamic_cast<const EffectHP*>(&effect);
    if (!blow || blow->kind().isRetreat || !m_boss || effect.targetUnitData() != m_boss.get()) return;
    // A blow from 1000 to 700 is a loss of 300. When it is undone the same effect arrives with
    // isReverted, and the 300 are taken off again, down to 0 at the lowest.
    const int loss = effect.fromValue() - effect.toValue();
    if (loss != 0) m_wasHit = true;
    if (loss <= 0) return;
    m_delta = std::max(0, m_delta + (isReverted ? -loss : loss));
}

// The damage is shown when the blow lands.
void WorldBossBattleController::OnLateUpdate() {
    if (HeldChanges::areThere() || !m_hud || !m_boss) return;
    UpdateDamage();
    UpdateGuard();
}

void WorldBossBattleController::UpdateDamage() {
    // Blows that came while changes were held are shown in one go: two of 100 run the gauge from 0
    // to 200.
    const int before = std::exchange(m_shownDelta, m_delta);
    if (before == m_delta) return;
    if (auto* const gauge = m_hud->Get<WorldBossState>()) gauge->Animate(before, m_delta, 1);
    // The best stays when a blow is undone: after 500 was shown, falling back to 300 leaves it at
    // 500. m_delta is never below 0, so the cast to unsigned keeps its value.
    m_bestDamage = std::max(m_bestDamage, static_cast<std::uint64_t>(m_delta));
    ShowNextReward();
}

// A story that is told has its switches in the same place.
void WorldBossBattleController::ShowNextReward() const {
    engine::Object* const next = m_hud ? m_hud->Find("Reward") : nullptr;
    Util::SetObjectVisible(next, !m_rewards.empty() && !runningScript.isRunningMain);
    if (!next || m_rewards.empty()) return;
    // Needs the rewards in rising order of damage. With steps at 100, 200 and 300 and a best of
    // 200, the third is next, as a step reached exactly counts as done.
    auto step = std::ranges::find_if(m_rewards, [this](const WorldBossDmgReward* reward) {
        return static_cast<std::uint64_t>(reward->needDamage) > m_bestDamage;
    });
    const bool hasAll = step == m_rewards.end();
    // With every step reached, the last one stays on show, dimmed. The list isn't empty here, so
    // there is one to step back to.
    if (hasAll) --step;
    Util::ShowDamageReward(*next, static_cast<int>(step - m_rewards.begin()) + 1, **step, hasAll);
}

// The guard changes by several effects at once, and when they are undone: its present state is compared with
// the shown one.
void WorldBossBattleController::UpdateGuard() {
    const UnitWeaknessInfo& info = m_boss->userUnit().WeaknessInfo;
    // Slot 0 is 0 without an active guard, else the armour plus 1, so that armour 0 differs from
    // no guard. Each place then takes two slots: place 0 has 1 and 2, place 1 has 3 and 4.
    // m_shownGuard starts with -1, which neither case can equal, so the first call always draws.
    auto guard = decltype(m_shownGuard){};
    if (info.Active()) {
        guard[0] =
            m_boss->userUnit().GetConditionStack(ToInt(EnumData::Conditions::GUARD_WEAKNESS_ACTIVE)) + 1;
        for (int place = 0; place < UnitWeaknessInfo::WeaknessCount; ++place) {
            guard[static_cast<std::size_t>(2 * place + 1)] = ToInt(info.GetWeakness(place));
            guard[static_cast<std::size_t>(2 * place + 2)] = info.GetRevealedState(place);
        }
    }
    const auto before = std::exchange(m_shownGuard, guard);
    if (before == guard) return;
    engine::Object* const shown = m_hud->Find("Guard");
    Util::SetObjectVisible(shown, info.Active());
    if (!shown || !info.Active()) return;
    engine::Object* const armor = shown->Find("Armor");
    Util::SetUILabel(armor, {"{0}", guard[0] - 1});
    // An animation needs a guard that was already shown, hence before[0] >= 1. Armour from 1 to 0
    // enters Crash, from 0 to 2 Recover, and other changes Damage.
    if (auto* const machine = armor ? armor->Get<engine::TemplateMachine>() : nullptr;
        machine && before[0] >= 1 && before[0] != guard[0])
        machine->Enter(guard[0] == 1 ? "Crash" : before[0] == 1 ? "Recover" : "Damage");
    for (int place = 0; place < UnitWeaknessInfo::WeaknessCount; ++place)
        if (auto* const icon = Util::GetSpecificComponent<SpecialStateUI>(shown, std::to_string(place)))
            icon->SetWeaknessIcon(info.GetWeakness(place), info.GetRevealedState(place));
}

void WorldBossBattleController::SendDamageToServer() const {
    const WorldBossInfo& battle = TheBattle().worldBossInfo;
    if (!m_boss) return;
    // Sends the total of the battle and not the last blow, so a later report also covers one that
    // was lost. The phase is the battle's own, even if another has begun since.
    HttpRequest::Send("/worldboss/saveDamage",
                      {{"yyyymmdd", battle.yyyymmdd}, {"phase", battle.phase}, {"damage", m_delta}}, {},
                      {.showNetworkIndicator = false});
}

// ---- Display

void WorldBossState::Show(float value) {
    // With a divider of 1000, 2500 points are two full layers and a third that is half full: the
    // gauge stands at 0.5 beside "x2".
    const int points = static_cast<int>(value), layer = points / divider();
    ShowLayer(layer, static_cast<float>(points % divider()) / static_cast<float>(divider()));
    Util::SetUILabel(object().Find("Gauge/Value"), Util::Commify(points));
    Util::SetUILabel(object().Find("Gauge/Line"), {"x{0}", layer});
}

void Util::ShowDamageReward(const engine::Object& row, int step, const WorldBossDmgReward& reward,
                            bool isReached) {
    SetUILabel(row.Find("Tier"), {"{0}단계", step});
    SetUILabel(row.Find("Damage"), Commify(reward.needDamage));
    if (auto* const icon = GetSpecificComponent<RewardItemUI>(&row, "Reward")) {
        icon->SetRewardInfo(
            RewardInfo::CreateItemInfo(ClientConst::WorldBossTokenItemId, reward.rewardGoods));
        icon->SetIsDim(isReached);
    }
}
