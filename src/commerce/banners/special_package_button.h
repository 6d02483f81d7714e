// Opens the publisher's packages, where the server lets them be sold.
#pragma once

#include "engine/objects/object.h"
#include "engine/objects/routine.h"

class SpecialPackageButton : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    void OnEnabled() override;

private:
    void OnSpecialPackageClick();
    static engine::Routine WaitWithIndicator();
};
