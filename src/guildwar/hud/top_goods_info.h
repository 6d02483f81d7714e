// Along the top of a guild war's field: how long it lasts, what the player has for it, and how many have
// joined.
#pragma once

#include "engine/object.h"

class UIGuildWarTopGoodsInfo : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    void OnUpdate() override;

private:
    void OnClickBattleHistory();

    int m_shownSecond = -1;
};
