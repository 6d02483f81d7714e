// Draws the offers of the arena's shop by the weights of the game data. The server sets the prices.
#pragma once

#include <functional>
#include <optional>
#include <vector>

class JsonWriter;
struct ArenaLevel;

struct ArenaShopPicks {
    struct PickedPresetData {
        int presetId, unitId;
        void Serialize(JsonWriter& writer) const;
    };
    struct PickedBonusData {
        int id;
        void Serialize(JsonWriter& writer) const;
    };
    std::vector<PickedPresetData> heroes;  // no hero who is in the run already, and none twice
    std::vector<PickedBonusData> bonuses;

    using Draw = std::function<int(int least, int limit)>;  // a random number from least to limit - 1
    // Draws the offers. None if the level's numbers are invalid. If there are too few heroes or bonuses, all
    // of them are offered.
    static std::optional<ArenaShopPicks> Make(const ArenaLevel& level, const std::vector<int>& knownUnits,
                                              const Draw& draw);
};
