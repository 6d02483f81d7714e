// The public part of a player's profile: progress in the story, results against other players, and the heroes
// who stand for the nation.
#pragma once

#include "ui/profile/profile_tab.h"

class UserData;
class UserUnit;
class ZorvikButton;

class UserDefaultInfoUI : public ProfileTab {
public:
    static void Describe(engine::ComponentClass&) {}
    void Init(std::uint64_t uid, const Reply& profile) override;

    void OnStarted() override;
    void OnUpdate() override;

private:
    CLASS_ENUM(PvpRecordTab, Current, Best)

    void ShowProgress(const JsonObject& info) const;
    void ShowRaids(const JsonObject& info) const;
    void ShowRecords() const;
    void OnRecordTabChanged(ZorvikButton& button);
    void ShowHeroes(const JsonObject& info, bool canBeOpened);

    std::shared_ptr<const UserData> m_player;  // holds the heroes of another player
    json::value m_info;
    PvpRecordTab m_pvpTab = PvpRecordTab::Current;
    float m_idleFor = 0;
};
