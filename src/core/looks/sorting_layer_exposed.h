// Puts what a map object shows into a sorting layer. The map's file names the layer before the object starts.
#pragma once

#include "engine/objects/object.h"

class SortingLayerExposed : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    void OnStarted() override;

    bool m_applyToChild = false;
    engine::Name m_sortingLayer = "default";
    int m_sortingOrder = 0;
};
