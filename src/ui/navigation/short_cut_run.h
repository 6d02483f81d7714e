// Takes the moves of shortcuts one after the other, when the screen is ready for each.
#pragma once

#include <deque>

#include "core/enums/missions.h"
#include "core/singleton.h"

class ShortCutRun : public Singleton<ShortCutRun> {
public:
    enum class Move {
        loadScene,
        showPanel,
        focus,  // on an object of a screen or of the map
        market,
        chooseHero  // the heroes who can take a ticket that raises the level
    };
    // Adds a move. The detail of Move::market is the market's tab, an EnumData::ShopMode. A chosen hero whose
    // level has been raised calls onRaised.
    void ShortCut(Move move, EnumData::ShortCutType type, int detail,
                  engine::Callback<void()> onRaised = {}) {
        m_shortCuts.push_back({move, type, detail, std::move(onRaised)});
    }

    void OnUpdate() override;

private:
    struct Step {
        Move move;
        EnumData::ShortCutType type;
        int detail;
        engine::Callback<void()> onRaised;
    };
    static bool IsReadyFor(Move move);
    static void Take(const Step& step);

    std::deque<Step> m_shortCuts;
};
