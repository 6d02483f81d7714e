// A mode of battles, played by taps from its lobby to its end.
#pragma once

#include "heroes/lists/hero_list_item.h"
#include "support/battle_player.h"
#include "world/entered_world_map.h"

struct PlayedMode : EnteredWorldMap {
    // Taps the button when no request is running, because a request swallows taps and can be followed by
    // another. False when the button never comes.
    bool Tap(const std::string& path) {
        int calmFrames = 0;
        const bool isCalm = app.WaitUntil([&] {
            calmFrames = Util::GetInputState() && app.stage().Find(path) ? calmFrames + 1 : 0;
            return calmFrames > 20;
        });
        if (isCalm) app.Tap(path), app.Step(30);
        return isCalm;
    }
    bool TapUntilIn(const std::string& scene, const std::string& path) {
        return app.WaitUntil([&] {
            if (Util::GetInputState() && app.stage().Find(path)) app.Tap(path);
            return app.activeScene() == scene && !ZorvikLoadIndicator::instance().isLoading();
        });
    }
    // Sends the first four heroes of the deck's list into the battle, whatever it costs.
    bool March() {
        const bool isThere = app.WaitUntil([&] {
            const engine::Object* const deck = app.stage().Find("Battle_Deck");
            return deck && deck->IsActive() && Util::GetInputState() &&  // requests swallow taps
                   deck->GetAllInChildren<HeroListItem>().size() >= 4;
        });
        if (!isThere) return false;
        const auto cards = app.Get("Battle_Deck").GetAllInChildren<HeroListItem>();
        for (std::size_t i = 0; i < 4; ++i) app.Tap(cards.at(i)->object());
        app.Step(10);
        return Tap("Battle_Deck/BtnGoBattle") && TapUntilIn("BattleMap", "2btn/btn_yes");
    }
};
