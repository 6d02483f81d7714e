/*
 * Checks which item the automatic choice takes for a hero's slot. Chosen builds a whole player
 * from tables made up for the case: one hero, the candidates as owned items, and a piece already
 * worn in each of three slots. The result is the serial of the best candidate, or 0 when none
 * beats what is worn. The table of cases then varies job style, slot and candidates around the
 * point where the choice tips.
 */
#include "player/units/auto_equip_best_item.h"

#include <gtest/gtest.h>

#include "player/goods/user_items.h"
#include "player/units/user_units.h"
#include "support/known_player.h"

using EnumData::ItemSlotType;

namespace {

struct Candidate {
    // The order matters: cases fill these by position, and they are written to the item table
    // under the columns atk, def, inte, agi.
    int atk, def, inte, agi;
};

// The serial, from 1, of the candidate that a hero with 10 of each stat takes; 0 for none.
int Chosen(int jobStyle, ItemSlotType slot, const std::vector<Candidate>& candidates) {
    const std::string slotId = std::to_string(ToInt(slot));
    std::string rows =
        "id:int\tslot:int\titemType:int\tatk:int\tdef:int\tinte:int\tagi:int\n"
        "900\t1\t1\t10\t10\t10\t10\n901\t2\t1\t10\t10\t10\t10\n902\t3\t1\t10\t10\t10\t10\n";
    std::string items;
    for (std::size_t i = 1; i <= candidates.size(); ++i) {
        const Candidate& each = candidates[i - 1];
        rows += std::to_string(i) + '\t' + slotId + "\t1";
        for (const int stat : {each.atk, each.def, each.inte, each.agi}) rows += '\t' + std::to_string(stat);
        rows += '\n';
        // Serial and item id are both i, so the serial that comes back points straight at the
        // candidate's place in the case.
        items += (i > 1 ? "," : "") + std::string(R"({"srl":)") + std::to_string(i) + R"(,"item_id":)" +
                 std::to_string(i) + R"(,"amount":1})";
    }
    // The hero's jobType leads to job 1, which allows itemType 1. All items have that type, so
    // none is ruled out for it and only the stats decide.
    KnownPlayer player{
        {"Items", rows},
        {"Units", "id:int\tjobType:int\n1001\t1\n"},
        {"JobTypes", "id:int\tjob:ints\tlv:ints\n1\t1\t99\n"},
        {"Jobs", "id:int\tstyle:int\titemType:ints\n1\t" + std::to_string(jobStyle) + "\t1\n"}};
    player.Take(R"({"units":{"upserted":[{"srl":1,"unit_id":1001}]},"items":{"upserted":[)" + items + "]}}");
    UserUnit& unit = *(*player.mine.units)[1];
    // The worn pieces give 10 in each stat, so a candidate has to improve on 10 to be taken.
    unit.SetPiece(UserUnit::EquipSlot::Weapon, 900);
    unit.SetPiece(UserUnit::EquipSlot::Armor, 901);
    unit.SetPiece(UserUnit::EquipSlot::Kit, 902);
    return static_cast<int>(AutoEquipBestItem::GetItem(unit, slot));
}

}  // namespace

TEST(AutoEquipBestItem, PrefersTheStatThatAHeroFightsWith) {
    constexpr int almighty = 0, military = 1, civil = 2;
    using enum EnumData::ItemSlotType;
    const struct {
        const char* what;
        int jobStyle;
        ItemSlotType slot;
        std::vector<Candidate> candidates;
        int chosen;
    } cases[] = {
        {"better on the whole", military, WEAPON, {{20, 10, 10, 12}, {15, 10, 10, 25}}, 2},
        {"much better at attacking", military, WEAPON, {{20, 3, 10, 10}, {12, 10, 10, 13}}, 1},
        {"by 4", military, WEAPON, {{19, 0, 10, 10}, {10, 10, 10, 15}}, 1},
        {"by 3", military, WEAPON, {{18, 0, 10, 10}, {10, 10, 10, 15}}, 2},
        {"its art is nothing to a soldier", military, WEAPON, {{10, 11, 10, 10}, {10, 10, 30, 10}}, 1},
        {"but to a scholar", civil, WEAPON, {{10, 11, 10, 10}, {10, 10, 30, 10}}, 2},
        {"either", almighty, WEAPON, {{10, 11, 10, 10}, {10, 10, 30, 10}}, 2},
        {"no better weapon", military, WEAPON, {{8, 10, 10, 10}, {10, 10, 10, 9}}, 0},
        {"no better kit", military, KIT, {{8, 10, 10, 10}}, 0},
        {"a better kit", military, KIT, {{8, 10, 10, 10}, {12, 10, 10, 10}}, 2},
        {"no better defence", military, ARMOR, {{30, 10, 10, 10}}, 0},
        {"better defence", military, ARMOR, {{10, 12, 10, 10}}, 1},
        {"nothing to choose", military, CONSUMABLE, {{10, 12, 10, 10}}, 0},
        {"no items", military, WEAPON, {}, 0},
    };
    for (const auto& each : cases)
        EXPECT_EQ(Chosen(each.jobStyle, each.slot, each.candidates), each.chosen) << each.what;
}
