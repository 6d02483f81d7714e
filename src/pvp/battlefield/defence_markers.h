// The places of a defence on its map: the free ones, and above each area how full it is.
#pragma once

#include "engine/drawing/text_mesh.h"
#include "engine/objects/object.h"
#include "pvp/battlefield/battle_field_defence_controller.h"

class ReconSlot;

class DefenceMarkers : public engine::Component {
public:
    static void Describe(engine::ComponentClass&) {}
    void Show();  // those of the current controller, after the former ones were destroyed

    void OnLateUpdate() override;

private:
    void OnChanged() { m_isOld = true; }
    void Update();

    bool m_isOld = false;
    std::vector<std::pair<DefencePlace, engine::Ref<ReconSlot>>> m_slots;
    std::vector<std::pair<int, engine::Ref<engine::TextMesh>>> m_counts;  // by group
};
