// The way to a battle field that the player wants to take: the queue, the search for a ground that can be
// attacked, and the data of its owner. Also opens the defence of a field that the player holds.
// WorldMapControlFlow knows which field it is.
#pragma once

#include "core/enums/modes.h"
#include "core/singleton.h"
#include "player/land/user_battle_fields.h"
#include "pvp/battlefield/battle_field_defence_controller.h"
#include "ui/popups/panel_popup_2buttons.h"

class BattleFieldController : public Singleton<BattleFieldController> {
public:
    using SearchType = EnumData::BattleFieldSearchType;

    // Joins the queue. Once a ground is found, the scene "Recon" opens with it.
    void RequestAddWaitUser(SearchType type);
    void RequestSearchBattleField();  // looks for another ground while the player is in "Recon"

    // Tells the player why the server has refused a request. False when the packet contains no error.
    static bool ShowResponseError(const JsonObject& packet, engine::Callback<void()> onConfirm = {});

    UserBattleField attackFieldData;  // the ground that was found
    // Loads which of the player's heroes defend which field. Tells the player when the server refuses.
    static engine::RoutineOf<bool> GetBattleFieldUnits();
    int opponentBFIndex() const { return m_opponentBFIndex; }
    int GetReconRemainTime() const;  // seconds that the player can still look around
    int GetRematchingWait() const;   // seconds until the player can look for another ground

    // Opens the defence of a field that the player holds, also in "Recon".
    void ArrangeDefence();
    // Stores the defence; tells the player when the server refuses.
    engine::RoutineOf<bool> SetBattleFieldDefenseUnits();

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
    bool m_isWaiting = false;  // the player is in the queue
    int m_waitIndex = 0;       // the player's place in the queue
    int m_shownSeconds = 0;
    engine::Ref<PanelPopup2Buttons> m_popupWaitUser;
    int m_opponentBFIndex = 0;
    double m_askedTime = 0;                       // when the place in the queue was last asked for
    double m_foundTime = 0, m_rematchedTime = 0;  // when the first and the latest ground were found
};
