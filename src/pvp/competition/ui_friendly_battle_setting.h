// The settings of a friendly match: the map, the player's own deck, and the fair rule.
#pragma once

#include "engine/objects/callback.h"
#include "engine/objects/object.h"

class JsonObject;

class UIFriendlyBattleSetting : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    void OnStarted() override;

    void UpdateUI() const;
    void ApplyFairRule() const;  // applies the room's fair rule to the player's heroes
    void ShowRandomMap(int mapId, engine::Callback<void()> onEnd) const;
    void OnBtnEditUnits();

private:
    void OnBtnChangeMap();
    void OnBtnSetFairRule();
    void OnMessage(const JsonObject& message);
    void UpdateButtons() const;
};
