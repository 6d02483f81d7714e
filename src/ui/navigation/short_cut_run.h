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
        market
    };
    // Adds a move. The detail of Move::market is the market's tab, an EnumData::ShopMode.
    void ShortCut(Move move, EnumData::ShortCutType type, int detail) {
        m_shortCuts.push_back({move, type, detail});
    }

    void OnUpdate() override;

private:
    struct Step {
        Move move;
        EnumData::ShortCutType type;
        int detail;
    };
    static bool IsReadyFor(Move move);
    static void Take(const Step& step);

    std::deque<Step> m_shortCuts;
};
