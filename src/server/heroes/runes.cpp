// Runes on the local game server: boxes bring them, heroes wear them, and souls make them stronger.
#include "data/tables/runes.h"
#include "core/build.h"
#include "core/client_const.h"
#include "data/kinds.h"
#include "data/level_util.h"
#include "data/tables/items.h"
#include "player/goods/rune_util.h"
#include "server/goods.h"

using EnumData::GoodsType;
using EnumData::RuneEquipType;
using Key = ServerRecords::Key;

// Each passive that is open in this country and allowed for the tier has the same chance. It
// stands outside the unnamed namespace, so other sources can link to it.
int DrawRunePassive(World& world, int tier) {
    std::vector<int> passives;
    for (const RunePassive& passive : Rows<RunePassive>())
        if (passive.minTier <= tier && Util::OpenedContentByCountryCode(passive.country))
            passives.push_back(passive.id);
    // An empty list would make the range below 0 to -1.
    Require(!passives.empty(), "notFoundPDData");
    return passives[static_cast<std::size_t>(world.Draw(0, static_cast<int>(passives.size()) - 1))];
}

namespace {

const Rune& RowOf(int runeId) {
    const Rune* const rune = Rows<Rune>()[runeId];
    Require(rune, "notFoundPDData");
    return *rune;
}

// ---- The inventory

void CheckRoom(Call& call, int more) {
    constexpr int most = 1000;  // the limit of config.json
    // The sum starts with the runes to come, so it is the total after they arrive. With 995 in the
    // piles, 5 more fit and 6 don't. Runes are counted, not piles.
    int total = more;
    for (const auto& [srl, pile] : call.player["runeItems"]) total += Number(pile, "amount");
    Require(total <= most, "invenCount");
}

// What is left to know of a rune once it has been taken from its pile.
struct Piece {
    int rune, passive;
};
Piece Take(Call& call, Key srl, int amount) {
    ServerRecords& piles = call.player["runeItems"];
    const json::object* const pile = piles.Find(srl);
    // An amount below 1 must be refused here: taking -5 from a pile of 3 would leave 8.
    Require(pile && amount > 0 && Number(*pile, "amount") >= amount, "notItem");
    // Copied first, because the pile may be removed a few lines below.
    const Piece piece{Number(*pile, "item_id"), Number(*pile, "passive")};
    // A pile that runs out is removed, so no pile with an amount of 0 remains.
    const int rest = Number(*pile, "amount") - amount;
    if (rest > 0)
        piles.Change(srl)["amount"] = rest;
    else
        piles.Remove(srl);
    return piece;
}

// ---- Runes on heroes

json::object& PageOf(Call& call) {
    constexpr int pages = ClientConst::maxRuneSlotCount;
    const int unitId = call.arguments.Get("unitId", 0), index = call.arguments.Get("runeSlotIndex", 0);
    ServerRecords& all = call.player["runeSlots"];
    // A page is named either by its key or by hero and index. A key other than 0 wins, and then
    // the page must belong to the hero of the request.
    if (const Key srl = call.arguments.Get("runeSlotSrl", Key{0}); srl != 0) {
        json::object& page = all.Change(srl);
        Require(Number(page, "unit_id") == unitId, "notFoundSlot");
        return page;
    }
    Require(call.player["units"].First("unit_id", unitId), "notFoundUnit");
    Require(index >= 0 && index < pages, "notFoundSlot");
    // An existing page is looked for before one is added, so a hero doesn't get two pages with the
    // same index.
    for (const auto& [srl, page] : all)
        if (Number(page, "unit_id") == unitId && Number(page, "slot_index") == index) return all.Change(srl);
    return all.Add({{"unit_id", unitId}, {"slot_index", index}});
}
// Places count from 1 to 4 and name the members "slot_1" to "slot_4". The passive and the
// experience of the rune lie beside them, under the same name with "_passive" and "_exp" added.
std::string PlaceOf(Call& call) {
    const int place = call.arguments.Get("runeSlotId", 0);
    Require(place >= 1 && place <= 4, "slotIdisZero");
    return "slot_" + std::to_string(place);
}

// Returns the worn rune to the inventory for steles, of whichever of the four kinds the player
// names. It reads the rune from the page, so it must run before the page is overwritten. A rune
// whose reproduction amount is 0 can't be returned.
void GiveBack(Call& call, const json::object& page, const std::string& place) {
    const Rune& worn = RowOf(Number(page, place));
    const Item* const stele = Rows<Item>()[call.arguments.Get("needItemId", 0)];
    constexpr int steles[] = {ClientConst::RaidStuffSteleBD, ClientConst::RaidStuffSteleVB,
                              ClientConst::RaidStuffSteleWT, ClientConst::RaidStuffSteleBT};
    Require(stele && std::ranges::count(steles, stele->id) > 0 && worn.reproductionAmount > 0, "notGoods");
    PayItems(call.player, stele->id, worn.reproductionAmount);
    CheckRoom(call, 1);
    // Only the rune and its passive go back. Its experience isn't passed on.
    GiveRune(call.player, worn.id, Number(page, place + "_passive"));
}
// Must run after the page is written, as it reads all four places. A set is noted the first time
// it is complete and not again.
void NoteSet(Call& call, const json::object& page) {
    int runes[4];
    for (int i = 0; i < 4; ++i) runes[i] = Number(page, "slot_" + std::to_string(i + 1));
    const RuneSet* const set = PermanentDataUtil::GetCompleteRuneSet(runes);
    if (set && !call.player["runeSetHistory"].First("rune_set_id", set->id))
        call.player["runeSetHistory"].Add({{"rune_set_id", set->id}});
}

void EquipRune(Call& call) {
    json::object& page = PageOf(call);
    const std::string place = PlaceOf(call);
    const RuneEquipType type{call.arguments.Get("runeEquipType", 0)};
    const int worn = Number(page, place);
    // Base is for an empty place, and the other types need a worn rune. Base on a place that holds
    // rune 12 gives true == false and is refused.
    Require((type == RuneEquipType::Base) == (worn == 0), "alreadyRune");
    Piece piece{};
    int exp = 0;
    // Restore takes nothing from the inventory. The piece stays {0, 0} and the experience 0, so
    // the writes below empty the place.
    if (type != RuneEquipType::Restore) {
        piece = Take(call, call.arguments.Get("runeItemSrl", Key{0}), 1);
        if (worn != 0)
            exp = PermanentDataUtil::GetRuneRestoreExp(worn, piece.rune, Number(page, place + "_exp"));
    }
    // The new rune has made room for the old one.
    if (type == RuneEquipType::UseItemChange || type == RuneEquipType::Restore) GiveBack(call, page, place);
    // The old rune is overwritten here. Unless GiveBack has returned it above, it is gone.
    page[place] = piece.rune;
    page[place + "_passive"] = piece.passive;
    page[place + "_exp"] = exp;
    NoteSet(call, page);
}

void ReinforceRune(Call& call) {
    json::object& page = PageOf(call);
    const std::string place = PlaceOf(call);
    const Rune& rune = RowOf(Number(page, place));
    const int exp = Number(page, place + "_exp"), level = call.arguments.Get("targetLevel", 0);
    // The target must lie above the present level, which also keeps the price below from being
    // negative.
    Require(level > LevelUtil::GetRunePassiveLevel(exp, rune.tier), "targetLevelError");
    Require(level <= LevelUtil::GetRuneMaxLevel(rune.tier), "maxLevel");
    // One item is paid for each point of experience that is missing. If the target needs 300 and
    // the rune has 120, the price is 180. Points gained beyond the present level thus count.
    const int reached = LevelUtil::GetRunePassiveExp(level, rune.tier);
    PayItems(call.player, rune.reinforceType, reached - exp);
    page[place + "_exp"] = reached;
}

// ---- Composing and decomposing

void ComposeRunes(Call& call) {
    constexpr int tier = RuneUtil::bestTier;
    const auto srls = call.arguments.Get("runeSrls", std::vector<Key>());
    const Rune& wanted = RowOf(call.arguments.Get("itemId", 0));
    Require(srls.size() == RuneUtil::composeCount && wanted.tier == tier, "notItem");
    for (const Key srl : srls) {
        // Each key gives one rune. A key that is listed twice takes two from the same pile, and is
        // refused if the pile holds only one.
        const Rune& used = RowOf(Take(call, srl, 1).rune);
        // The materials must be of the wanted rune's type and at least its tier, but not the
        // wanted rune itself.
        Require(used.tier >= tier && used.type == wanted.type && used.id != wanted.id, "notItem");
    }
    Pay(call.player, GoodsType::Silver, RuneUtil::ComposePrice);
    // The passives of the materials are lost; the new rune draws its own.
    call.reply["newItemSrl"] = GiveRune(call.player, wanted.id, DrawRunePassive(call.world, tier));
}

void Decompose(Call& call, Key srl, int amount) {
    // Take also checks the amount, so the souls below are never reckoned from zero or fewer runes.
    const Rune& rune = RowOf(Take(call, srl, amount).rune);
    const int souls = rune.decomposeAmount * amount;
    // Reaching the limit exactly is allowed. With 20 souls for a rune, 3 runes need room for 60.
    Require(CountItems(call.player, rune.decomposeType) + souls <= ClientConst::MaxSoulAmount, "itemCount");
    GiveItems(call.player, rune.decomposeType, souls);
}
void DecomposeRune(Call& call) {
    Decompose(call, call.arguments.Get("runeSrl", Key{0}), call.arguments.Get("amount", 0));
}
void DecomposeRunes(Call& call) {
    // Whole piles go, one after the other, so the limit on souls is tested for each pile with the
    // souls of the earlier ones already counted.
    for (const Key srl : call.arguments.Get("runeSrls", std::vector<Key>()))
        Decompose(call, srl, Number(call.player["runeItems"][srl], "amount"));
}

// ---- Boxes

void OpenRuneBox(Call& call) {
    const int boxId = call.arguments.Get("boxId", 0), count = call.arguments.Get("openCount", 0);
    const RuneBoxShop* const box = Rows<RuneBoxShop>()[boxId];
    Require(box && PermanentDataUtil::isRuneShopValid(boxId), "undefinedBoxId");
    Require(count == 1 || count == 11, "notGoods");
    PayItems(call.player, box->needItemId, PermanentDataUtil::GetRuneBoxPrice(*box, count));
    // Room for all the runes is checked before the first is drawn.
    CheckRoom(call, count);

    // One of `boxType` runes from a box is a better one for sure, and one in ten of these is of the top tier,
    // which can't be composed.
    constexpr int often = 3, top = RuneUtil::bestTier + 1;
    // The mileage is kept for each box and lasts between requests, so single openings add up to a
    // sure rune as well.
    json::object& opened = call.player["treasureBoxes"].ChangeOrAdd(static_cast<Key>(boxId));
    if (!opened.contains("unlock_date")) opened["unlock_date"] = "2020-01-01 00:00:00";
    json::array srls;
    for (int i = 0; i < count; ++i) {
        const int number = Number(opened, "mileage") + 1;
        // With a box type of 10 and a mileage of 8, the first rune is number 9 and the second is
        // number 10: that one is sure, and the count starts again from 0. A box type of 0 has no
        // sure runes.
        const bool isSure = box->boxType > 0 && number >= box->boxType;
        opened["mileage"] = isSure ? 0 : number;
        // The index counts from 0 within this opening. If two runes are sure, the later one is
        // reported.
        if (isSure) call.reply["fixedTierIndex"] = i;
        const bool isBetter = isSure || call.world.Draw(1, 10) == 1;
        // Luck alone brings at most the best tier that can be composed; the tier above it needs a
        // sure rune. Both conditions stop early, so the number of draws made differs from rune to
        // rune.
        const int tier = !isBetter ? often : isSure && call.world.Draw(1, 10) == 1 ? top : RuneUtil::bestTier;
        // The type follows from the box's id: the first box gives type 0, the next one type 1.
        const auto choices = Rows<Rune>().Where(
            [&](const Rune& rune) { return rune.type == boxId - Ids::firstRuneBox && rune.tier == tier; });
        Require(!choices.empty(), "notFoundPDData");
        const int choice = call.world.Draw(0, static_cast<int>(choices.size()) - 1);
        srls.push_back(GiveRune(call.player, choices[static_cast<std::size_t>(choice)]->id,
                                DrawRunePassive(call.world, tier)));
    }
    call.reply["gainedItems"] = {{"runeSrls", std::move(srls)}};
}

const Serves runes({{"/rune/equipRune", EquipRune},
                    {"/rune/reinforceRune", ReinforceRune},
                    {"/rune/composeRunes", ComposeRunes},
                    {"/rune/decomposeRune", DecomposeRune},
                    {"/rune/decomposeRunes", DecomposeRunes},
                    {"/rune/openRuneBox", OpenRuneBox}});

}  // namespace
