// What the law has shops show beside what they sell: in some countries only. Part of the templates that sell.
#pragma once

#include "core/outside_pages.h"
#include "engine/objects/object.h"

class ShopNotices : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    void OnCreated() override;

private:
    void ShowTerms() { Util::ShowTerms(); }
    void ShowSpcCommTransAct() { Util::ShowSpcCommTransAct(); }
    void ShowSettlementAct() { Util::ShowSettlementAct(); }
    void ShowTreasureProbability() { Util::ShowTreasureProbability(); }
};
