// What a friendly match is about, beside its players: the map, the player's own deck, and how even it is.
#pragma once

#include "engine/objects/callback.h"
#include "engine/objects/object.h"

class JsonObject;

class UIFriendlyBattleSetting : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    void OnStarted() override;

    void UpdateUI() const;
    void ApplyFairRule() const;  // the room's, to what the player has
    void ShowRandomMap(int mapId, engine::Callback<void()> onEnd) const;
    void OnBtnEditUnits();

private:
    void OnBtnChangeMap();
    void OnBtnSetFairRule();
    void OnMessage(const JsonObject& message);
    void UpdateButtons() const;
};
