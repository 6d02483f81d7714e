// The end of a match between two players: its points, places and rewards. A friendly match has none, and
// leads back to the lobby by itself.
#pragma once

#include "battle/results/finish_base.h"

struct Tier;

class FinishCompetition : public FinishBase {
public:
    static void Describe(engine::ComponentClass& type);
    void ShowFinish() override;

private:
    void GoToWorldMap() override { GoToCompetitionWar(); }
    const char* seasonOverText() const override {
        return "경쟁전이 종료되어 전투 결과가 반영되지 않았습니다.\n경쟁전 로비로 이동합니다.";
    }
    const char* failureText() const override {
        return "결과처리에 문제가 발생했습니다.\n경쟁전 로비로 이동합니다.";
    }
    void GoToCompetitionWar();
    void OnBtnUserInfo();
    engine::Routine SendCompetitionEnd();
    void TakeVerdict(bool hasWon, bool isNoGame);
    engine::Routine ReturnToRoom();
    void ShowOpponent() const;
    void ShowTier(const Tier* tier) const;
    void UpdateCompetitionInfo(const JsonObject& packet);
    void UpdateFriendlyCompetitionInfo() const;
    void ShowHotTime(const JsonObject& packet) const;
};
