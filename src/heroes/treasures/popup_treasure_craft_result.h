// The results of the workshop. With some recipes the player can draw treasures again, once and for gold.
#pragma once

#include "heroes/treasures/panel_treasure_craft.h"

class PopupTreasureCraftResult : public ZorvikUIModalPopup {
public:
    using Type = PanelTreasureCraft::TreasureCraftType;

    static void Describe(engine::ComponentClass& type);
    static void Show(Type type, const TreasureMix& recipe, const std::vector<std::uint64_t>& srls,
                     const std::vector<EnumData::ItemSlotType>& exclude);
    // These results allow no second attempt.
    struct Result {
        std::uint64_t srl;
        int amount = 1;
    };
    static void Show(LocalizedText title, std::vector<Result> results, LocalizedText desc = {});
    // Counts new treasures for the guild's missions and for statistics.
    static void CountMade(Type type, const std::vector<std::uint64_t>& srls);

private:
    void ShowPanelImpl() override { UpdateUI(); }
    void UpdateUI();
    void OnClickRetryCheck(std::uint64_t srl);
    void UpdateRetryUI() const;
    int GetTotalCostGold() const;
    void OnClickRetryBtn();
    engine::Routine Retry();

    Type m_type = Type::Craft;
    const TreasureMix* m_recipe = nullptr;  // the recipe that allows a second attempt; null: none is left
    std::vector<EnumData::ItemSlotType> m_exclude;
    std::vector<Result> m_results;
    std::vector<std::uint64_t> m_retried;  // the treasures chosen for the second attempt
    engine::RoutineHandle m_request;
};
