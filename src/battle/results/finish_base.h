// The base of the result screens of all modes. The popup at the end of a battle creates the screen of the
// battle's mode and drives it: UpdatePanelUI, then ShowFinish. From there on the screen reports the battle to
// the server, shows what it has brought, and leads on.
#pragma once

#include "net/http_request.h"
#include "player/goods/reward_info.h"

class FinishBase : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    engine::Ref<engine::Object> m_trParent;  // the popup that has created the screen; hiding it hides all
    virtual void UpdatePanelUI();
    virtual void ShowFinish();

    // The hero to propose as mayor of a town that was just taken: a Units id, or 0 when nobody is free.
    static int GetTemporaryMayorUnitID(int townId);

protected:
    static bool isWin();
    // The buttons that lead on wait until the server has taken the report.
    virtual void SetButtonsEnable(bool isEnable) const;

    // ---- Rewards

    // The bottom menu comes in, and the player's experience with it.
    void OnAppearBottomMenu(int addUserExp);
    // gainedItems: what the battle's script has given
    void SetRewardsGainedInThisBattle(const json::array& gainedItems);
    void UpdateRewardUI(int stampCnt, std::vector<RewardInfo> items, engine::Object* grid, bool onlyItems);
    // Tells of the pedlar whom the player has rescued. One who has appeared meanwhile is told of on the way
    // out.
    engine::Routine ShowPedlarInstanceEffect();
    // shows the player's experience, and waits for what it has led to
    engine::Routine ShowCelebrations(int addUserExp);
    static engine::Routine WaitForCelebrations();  // waits for what the experience has led to
    // waits until the player has chosen the town's mayor and has closed a provocation by its lord
    static engine::Routine WaitForConquest();
    bool pedlarStoreOpened = false;

    // ---- The report to the server

    static std::string PrepareBattleResult(bool win, bool setInjury, bool cancelProtect);
    // The server hasn't taken the report: the player hears why, and goes on from the map or from the login.
    engine::Routine ShowResultFail(Reply reply);
    // What the player reads when the season was over before the battle, and when the report has failed.
    virtual const char* seasonOverText() const {
        return "시즌이 종료되어 전투 결과가 반영되지 않았습니다.\n월드맵으로 이동합니다.";
    }
    virtual const char* failureText() const {
        return "결과처리에 문제가 발생했습니다.\n월드맵으로 이동합니다.";
    }
    static void CloseBattle();  // the server has taken the report: nothing is left to go on with
    // Closes the battle and answers the player's experience. `show` takes over what the reply tells; when
    // that can't be read to its end, the player goes on all the same.
    static int TakeResult(
        const Reply& reply, const std::function<void()>& show = [] {});

    // ---- Leaving the screen. While a script still runs, its end changes the scene.

    engine::Routine ProcessReplay();  // begins the same battle with the same heroes
    static int GetReplayFood();
    virtual void OnFailedProcessReplay() {}
    virtual void RestartBattle();
    virtual void GoToWorldMap();
    // frees the heroes who fought, and changes the scene
    void LeaveBattle(std::string_view sceneName, bool autoDestroy);
    void ChangeScene(std::string_view sceneName, bool autoDestroy);

private:
    void UpdateUserProfile(int addUserExp) const;
    engine::Routine CheckReplay();  // heroes may need rest before the replay
    void Replay() { StartRoutine(CheckReplay()); }
    engine::Routine TellOfPedlarAndLeave(std::string sceneName, bool autoDestroy);

    std::vector<RewardInfo> m_rewardsGainedInThisBattle;
};
