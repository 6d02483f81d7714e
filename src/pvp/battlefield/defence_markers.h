// Marks the free places of a defence on its map, and shows above each area how many heroes it has.
#pragma once

#include "engine/drawing/text_mesh.h"
#include "engine/objects/object.h"
#include "pvp/battlefield/battle_field_defence_controller.h"

class ReconSlot;

class DefenceMarkers : public engine::Component {
public:
    static void Describe(engine::ComponentClass&) {}
    void Show();  // replaces all markers by those of the current controller

    void OnLateUpdate() override;

private:
    void OnChanged() { m_isOld = true; }
    void Update();

    bool m_isOld = false;
    std::vector<std::pair<DefencePlace, engine::Ref<ReconSlot>>> m_slots;
    std::vector<std::pair<int, engine::Ref<engine::TextMesh>>> m_counts;  // labels by area
};
