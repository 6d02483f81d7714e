// What the result screens of all modes have in common. The popup at the end of a battle creates that of the
// battle's mode and drives it: UpdatePanelUI, then ShowFinish. From there on the screen reports the battle
// to the server, shows what it has brought, and leads on.
#pragma once

#include "net/http_request.h"
#include "player/goods/reward_info.h"

class FinishBase : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    engine::Ref<engine::Object> m_trParent;  // that popup: hiding it hides all
    virtual void UpdatePanelUI() {}
    virtual void ShowFinish();

    // Whom to propose as the mayor of a town that was just taken: a Units id, or 0 when nobody is free.
    static int GetTemporaryMayorUnitID(int townId);

protected:
    static bool isWin();

    // ---- What was won

    // The bottom menu comes in, and the player's experience with it.
    void OnAppearBottomMenu(int addUserExp);
    void SetRewardsGainedInThisBattle(const json::array& gainedItems);  // what its script has given
    void UpdateRewardUI(int stampCnt, std::vector<RewardInfo> items, engine::Object* grid, bool onlyItems);
    engine::Routine ShowPedlarInstanceEffect();
    engine::Routine ShowCelebrations(int addUserExp);  // the experience, and what it has led to
    static engine::Routine WaitForCelebrations();      // only the latter
    static engine::Routine WaitForConquest();          // who governs the town, and what its lord hears
    bool pedlarStoreOpened = false;

    // ---- The report to the server

    static std::string PrepareBattleResult(bool win, bool setInjury, bool cancelProtect);
    // It wasn't taken: the player hears why, and goes on from the map or from the login.
    engine::Routine ShowResultFail(Reply reply);
    // … because the season was over before the battle
    virtual const char* seasonOverText() const {
        return "시즌이 종료되어 전투 결과가 반영되지 않았습니다.\n월드맵으로 이동합니다.";
    }
    static void CloseBattle();  // it was taken: there is nothing to go on with

    // ---- The ways on. While a script still runs, its end changes the scene.

    engine::Routine ProcessReplay();  // the same battle with the same heroes
    static int GetReplayFood();
    virtual void OnFailedProcessReplay() {}
    virtual void RestartBattle();
    virtual void GoToWorldMap();
    void LeaveBattle(std::string_view sceneName, bool autoDestroy);  // whoever fought is free again
    void ChangeScene(std::string_view sceneName, bool autoDestroy);

private:
    void UpdateUserProfile(int addUserExp) const;
    engine::Routine CheckReplay();  // … who may need rest before
    void Replay() { StartRoutine(CheckReplay()); }

    std::vector<RewardInfo> m_rewardsGainedInThisBattle;
};
