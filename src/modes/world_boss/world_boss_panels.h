// The altar and the boss: what the world boss's screen shows of the running phase, and of those that are
// over.
#pragma once

#include "heroes/growth/popup_level_plus_method.h"
#include "ui/popups/panel_popup_base.h"
#include "ui/ui_reuse_grid.h"

class PopupWorldboss;

// The altar: before the boss wakes, players offer goods together and get tickets. The seal must be broken
// before the fight.
class UIWorldBossContribution : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    void UpdateUI() const;

    void OnEnabled() override;
    void OnDisabled() override;

private:
    // Goods that can be offered, and how many at once.
    struct Offering {
        PopupLevelPlusMethod::ItemData goods;  // the index is a WorldBossOfferings id
        int cost;
        std::string name;  // a key
    };
    static std::vector<Offering> GetItemDatas();

    void UpdateTimer() const;
    void OnClickGive();
    void OnClickRelease();
    engine::Routine Give();
    // Keeps the amount for the next question.
    static engine::RoutineOf<PopupAnswer> AskForAmount(Offering chosen, int most,
                                                       std::shared_ptr<int> amount);
    engine::Routine Release();

    int m_chosen = 0;  // WorldBossOfferings id
    engine::RoutineHandle m_request;
};

// The running boss, and the players who have hurt it most.
class UIWorldBossState : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    void UpdateUI();

    void OnEnabled() override;
    void OnDisabled() override;

private:
    void UpdateTimer();
    engine::Routine UpdateRankInfo();
    void OnClickBossInfo();
    void OnClickDamageReward();
    void OnClickGoBattle();
    engine::Routine GoBattle();
    engine::Routine BuyWorldBossTicket();

    engine::RoutineHandle m_request;
    float m_bossPoints = 0;  // the shown points, or the value to which they run
};

struct WorldBossPastPhase {
    int phase;
};
class WorldBossHistoryListItem : public UIReuseScrollViewCell<WorldBossPastPhase> {
public:
    static void Describe(engine::ComponentClass& type);
    void UpdateData(const WorldBossPastPhase& past) override;

private:
    void OnClickRewardReceive();
    engine::Routine Receive();

    int m_phase = 0;
    engine::RoutineHandle m_request;
};

// The boss's face and description; its traits open from here.
class PopupBossInfo : public ZorvikReusableUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    void Reset() override;

private:
    void OnClickPassiveInfo();
};

// The steps of damage to a boss, with those that the player has reached.
class PopupWorldbossDamageReward : public ZorvikReusableUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type) { ZorvikUIModalPopup::Describe(type); }
    void Reset() override;
};
