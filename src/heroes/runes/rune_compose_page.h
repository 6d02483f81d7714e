// The page where three equal runes become one of the same beast with another main stat.
#pragma once

#include "core/enums/items.h"
#include "engine/objects/routine.h"
#include "heroes/runes/rune_list_item.h"
#include "player/goods/rune_util.h"

struct Rune;

class RuneComposePage : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    void OnCreated() override;
    void OnEnabled() override;

private:
    void LoadCategory(EnumData::RuneType type);
    void UpdateUI();
    void OnClickCell(const RuneCell::Pointer& cell);
    void AddMaterial(const RuneCell::Pointer& cell);
    void RemoveMaterial(const RuneCell::Pointer& cell);
    void ToggleTarget(const Rune& rune);
    void OnClickCompose() { StartRoutine(Compose()); }
    engine::Routine Compose();

    static constexpr std::size_t MaxSlotCount = RuneUtil::composeCount;

    EnumData::RuneType m_type = EnumData::RuneType::BLUE;
    std::vector<RuneCell::Pointer> m_cells, m_materials;
    int m_target = 0;  // the Runes id of the chosen result; 0: none
};
