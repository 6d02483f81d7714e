// Leads from the world map to the instances, and marks that some are open for a limited time.
#pragma once

#include "engine/objects/object.h"

class InstanceButton : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    void CheckLimitTag();
    void OnCreated() override { CheckLimitTag(); }

private:
    void ShowInstancePanel();
};
