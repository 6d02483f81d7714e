// Notices that the law of some countries demands of shops. Templates of shops contain this component.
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
