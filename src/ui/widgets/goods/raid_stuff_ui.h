// Shows how much the player has of a raid's material. A tap tells where it comes from.
#pragma once

#include "core/enums/items.h"
#include "engine/objects/object.h"

class RaidStuffUI : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    void SetStuffType(EnumData::RaidStuffType type);

    void OnEnabled() override;
    void OnDisabled() override;

private:
    void UpdateUI();
    void OnClickStuff();

    EnumData::RaidStuffType m_stuffType = {};
};
