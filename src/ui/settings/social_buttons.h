// The buttons that lead to the games of the device's maker and to the players' forum.
#pragma once

#include "engine/objects/object.h"

class SocialButtons : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    void OnStarted() override;

    static bool HasForum();
    // Shows the player's achievements there, or the login when the player isn't signed in.
    static void OpenGames();

private:
    void OnGPGS() { OpenGames(); }
    void OnCommunity();
    void UpdateGPGSBtn(bool isLogin);
};
