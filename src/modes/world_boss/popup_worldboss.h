// The screen of the world boss: the trial as it stands, what has fallen before, what the season's tokens buy,
// and the rules. While it is open, the server tells every ten seconds what others have done.
#pragma once

#include "ui/zorvik_ui_modal_popup.h"

class ZorvikButton;
struct WorldBossInstance;

class PopupWorldboss : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    static void Show();

    void UpdateTabBtn() const;  // marks tabs with something new
    void UpdateStatus() const;  // shows the boss once the player has broken its seal, else the altar

    void OnEnabled() override;
    void OnDisabled() override;

private:
    engine::Routine Open();
    engine::Routine SyncToServer();
    void StartSync() { StartRoutine(SyncToServer()); }
    void UpdateTitle() const;
    bool OnCheckTabChange(ZorvikButton& tab);
    void OnTabChanged(ZorvikButton& tab);
    engine::Routine ShowReward();
    void ShowPage(std::string_view name) const;
    void ShowHistory() const;
    void ShowHelp() const;
    void ShowBattleInfo();
};

namespace Worldboss {

// A boss as a card: its face and words, what is left to do, what bringing it down yields, and the player's
// best.
void ShowBossCard(const engine::Object& card, const WorldBossInstance& instance, bool isClearedEarly);
float GetBossPoints(const WorldBossInstance& instance);  // the boss's remaining points, 0 to 1
void ShowBossPoints(const engine::Object& card, float share);

}  // namespace Worldboss
