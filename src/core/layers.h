// The layers of whole trees: which cameras show them, and what covers what.
#pragma once

#include "engine/object.h"

namespace LayerUtil {

inline void ChangeLayersRecursively(engine::Object& object, engine::Name layer) {
    object.SetLayerInTree(layer);
}

}  // namespace LayerUtil

// Puts what a map object shows into a sorting layer. The map's file names the layer before the object starts.
class SortingLayerExposed : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    void OnStarted() override;

    bool m_applyToChild = false;
    engine::Name m_sortingLayer = "default";
    int m_sortingOrder = 0;
};
