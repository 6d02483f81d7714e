// What the arena's shop will have is drawn here, by the weights of the game data; the server names prices.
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
    std::vector<PickedPresetData> heroes;  // nobody whom the run has already, and nobody twice
    std::vector<PickedBonusData> bonuses;

    using Draw = std::function<int(int least, int limit)>;  // the limit is left out
    // None when the level's numbers don't allow it. What runs out is offered as far as it goes.
    static std::optional<ArenaShopPicks> Make(const ArenaLevel& level, const std::vector<int>& knownUnits,
                                              const Draw& draw);
};
