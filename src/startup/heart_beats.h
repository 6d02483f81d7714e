// Tells the game server that the player is there, and hears from it what everybody has to know.
#pragma once

#include "core/singleton.h"
#include "net/http_request.h"

class HeartBeats : public Singleton<HeartBeats> {
public:
    void OnStarted() override;
    void OnApplicationPause(bool isPaused) override;

private:
    void SendHeartBeats();
    void OnHeartBeats(const Reply& reply);
    engine::Routine UseOffer();
    engine::Routine CheckMaintenance();

    std::string m_serverNoticeMsg;  // the last notice that was shown
};
