// The way to a battle field that the player wants to take: the queue before it, the search for a ground that
// can be attacked, and the data of whoever holds that. The player's own he can have defended.
// WorldMapControlFlow knows the field.
#pragma once

#include "core/enums/modes.h"
#include "core/singleton.h"
#include "player/land/user_battle_fields.h"
#include "pvp/battlefield/battle_field_defence_controller.h"
#include "ui/popups/panel_popup_2buttons.h"

class BattleFieldController : public Singleton<BattleFieldController> {
public:
    using SearchType = EnumData::BattleFieldSearchType;

    // Ends in the scene "Recon", on the ground that was found.
    void RequestAddWaitUser(SearchType type);
    void RequestSearchBattleField();  // another ground, while the player looks over one

    // Tells the player what the server has refused, if it has.
    static bool ShowResponseError(const JsonObject& packet, engine::Callback<void()> onConfirm = {});

    UserBattleField attackFieldData;  // the ground that was found
    // Who of the player's heroes is busy on which field. Tells the player when the server refuses.
    static engine::RoutineOf<bool> GetBattleFieldUnits();
    int opponentBFIndex() const { return m_opponentBFIndex; }
    int GetReconRemainTime() const;  // seconds for which the player can look around
    int GetRematchingWait() const;   // … until he can have another ground

    // The defence of a field that the player holds, in the same scene.
    void ArrangeDefence() { StartRoutine(LoadDefence()); }
    engine::RoutineOf<bool> SetBattleFieldDefenseUnits();  // tells the player when it is refused

    void OnUpdate() override;

private:
    engine::Routine TakePlace(const char* path);
    engine::Routine CancelWaitUser();
    engine::Routine SearchBattleField();
    engine::RoutineOf<bool> GetOpponentData();
    engine::Routine OfferWorldMap();
    engine::Routine LoadDefence();

    LocalizedText WaitText() const;
    void ShowPopupWaitIndex();
    void ClosePopupWaitIndex();
    void EndWithoutPopup() const;

    BattleFieldDefenceController m_defence;
    SearchType m_searchType = SearchType::Neutral;
    bool m_isWaiting = false;  // until the player gives up, or a ground is found
    int m_waitIndex = 0;       // the place in the queue
    int m_shownSeconds = 0;
    engine::Ref<PanelPopup2Buttons> m_popupWaitUser;
    int m_opponentBFIndex = 0;
    double m_askedTime = 0;                       // when the server has last told the place
    double m_foundTime = 0, m_rematchedTime = 0;  // the first ground, and the last
};
