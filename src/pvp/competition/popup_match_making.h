// The search for an opponent: how long it has taken, and a button to cancel it.
#pragma once

#include "ui/zorvik_ui_modal_popup.h"

class PopupMatchMaking : public ZorvikUIModalPopup {
public:
    static void Describe(engine::ComponentClass& type);
    static void Show();
    static void ShowMatched();  // for an opponent who is already known, as in a friendly match
    static void Close();
    static bool isAlive() { return s_open; }

    void OnTappingOutSide() override {}
    void OnApplicationPause(bool paused) override;
    void OnDestroyed() override;

private:
    static PopupMatchMaking* Create();
    void StartMatchmaking();
    void SearchAgain();
    void UpdateTime();
    void CancelMatchmaking();
    void OnCanceled();
    void OnDisconnected();
    void TellLostConnection();
    void OnMatchedCallback();
    void UpdateOpponentInfo();
    void OnCheckMatchmakingCallback(bool isRunning);
    engine::Routine GoOn();

    static inline engine::Ref<PopupMatchMaking> s_open;
    int m_seconds = 0;
    bool m_isFound = false, m_isCanceling = false;
};
