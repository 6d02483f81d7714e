// Opens the publisher's packages, where the server lets them be sold.
#pragma once

#include "engine/object.h"
#include "engine/routine.h"

class SpecialPackageButton : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    void OnEnabled() override;

private:
    void OnSpecialPackageClick();
    engine::Routine WaitWithIndicator();
};
