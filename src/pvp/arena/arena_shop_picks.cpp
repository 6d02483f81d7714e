/*
 * Draws what the shop offers at a level: first heroes, each with a preset, then bonuses. OffersFor
 * pairs the presets with units outside knownUnits, and Make picks from them by weight, taking each
 * unit and bonus at most once. All chance comes from the caller's draw function, so the order of
 * its calls is part of the result.
 */
#include "pvp/arena/arena_shop_picks.h"

#include "core/json.h"
#include "data/tables/arena.h"

void ArenaShopPicks::PickedPresetData::Serialize(JsonWriter& writer) const {
    writer.BeginObject();
    writer.Write("p", presetId);
    writer.Write("u", unitId);
    writer.EndObject();
}
void ArenaShopPicks::PickedBonusData::Serialize(JsonWriter& writer) const {
    writer.BeginObject();
    writer.Write("id", id);
    writer.EndObject();
}

namespace {

struct Offer {
    const ArenaPreset* preset;
    std::vector<int> units;  // units that can be offered with this preset
};

// Picks the entry that a drawn number falls on. Weights aren't reduced when an entry has been taken, so the
// number can lie beyond all remaining ones: then the first entry is picked.
template <class Pool>
std::size_t Fall(const Pool& pool, int draw, bool fromEnd, const std::function<int(std::size_t)>& rate) {
    // With weights 5, 3 and 2, a draw of 6 gives index 1 from the start (6 - 5 = 1, below 3), but
    // index 0 from the end (6 - 2 - 3 = 1, below 5).
    for (std::size_t step = 0; step < pool.size(); ++step) {
        const std::size_t i = fromEnd ? pool.size() - 1 - step : step;
        if (draw < rate(i)) return i;
        draw -= rate(i);
    }
    return 0;
}

std::vector<Offer> OffersFor(const std::vector<int>& knownUnits) {
    std::vector<Offer> offers;
    for (const ArenaPreset& preset : Rows<ArenaPreset>()) {
        const ArenaGetUnit* const row = preset.shopRate > 0 ? Rows<ArenaGetUnit>()[preset.getUnit] : nullptr;
        if (!row) continue;
        Offer offer{&preset, {row->unit.begin(), row->unit.end()}};
        std::erase_if(offer.units, [&](int id) { return std::ranges::count(knownUnits, id) > 0; });
        if (!offer.units.empty()) offers.push_back(std::move(offer));
    }
    return offers;
}

}  // namespace

std::optional<ArenaShopPicks> ArenaShopPicks::Make(const ArenaLevel& level,
                                                   const std::vector<int>& knownUnits, const Draw& draw) {
    // The upper bound of a draw is exclusive, hence the + 1.
    const int heroCount = draw(level.shopUnitMin, level.shopUnitMax + 1);
    const int count = draw(level.shopCountMin, level.shopCountMax + 1);
    // The count includes the heroes: 5 with 2 heroes leaves 3 bonuses.
    if (heroCount < 0 || count < heroCount) return std::nullopt;

    ArenaShopPicks picks;
    std::vector<Offer> offers = OffersFor(knownUnits);
    int weight = 0;
    for (const Offer& offer : offers) weight += offer.preset->shopRate;
    for (int i = 0; i < heroCount && !offers.empty(); ++i) {
        const int fallen = draw(0, weight);
        const Offer& offer =
            offers[Fall(offers, fallen, true, [&](std::size_t at) { return offers[at].preset->shopRate; })];
        const int place = draw(0, static_cast<int>(offer.units.size()));
        const int unitId = offer.units[static_cast<std::size_t>(place)];
        picks.heroes.push_back({offer.preset->id, unitId});
        // Several presets can offer the same unit, so it is removed from all of them. Presets left
        // without units must go too, since the next draw needs a unit to choose.
        for (Offer& each : offers) std::erase(each.units, unitId);
        std::erase_if(offers, [](const Offer& each) { return each.units.empty(); });
    }

    std::vector<const ArenaGetBonus*> bonuses =
        Rows<ArenaGetBonus>().Where([](const ArenaGetBonus& bonus) { return bonus.shopRate > 0; });
    weight = 0;
    for (const ArenaGetBonus* const bonus : bonuses) weight += bonus->shopRate;
    // Starting at heroCount means that heroes who couldn't be offered aren't replaced by more
    // bonuses.
    for (int i = heroCount; i < count && !bonuses.empty(); ++i) {
        const int fallen = draw(0, weight);
        const auto at =
            bonuses.begin() + static_cast<std::ptrdiff_t>(Fall(bonuses, fallen, false, [&](std::size_t each) {
                return bonuses[each]->shopRate;
            }));
        picks.bonuses.push_back({(*at)->id});
        bonuses.erase(at);
    }
    return picks;
}
