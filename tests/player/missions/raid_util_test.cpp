/*
 * Looks up names and items of raids against two small tables and one server reply. Titles go from
 * the raid type through its Raids row to the unit's name.
 */
#include "player/missions/raid_util.h"

#include "core/texts/localization.h"
#include "support/known_player.h"

TEST(RaidUtil, NamesBeastsAndWhatTheirRaidsTake) {
    using namespace EnumData;
    KnownPlayer player{{"Raids", "id:int\traidType:int\tunitId:int\n1\t2\t9"},
                       {"Units", "id:int\tname:text\n9\tBird"}};
    EXPECT_EQ(Util::GetRaidTitle(RaidType::VERMILION_BIRD, RaidUseType::PERSONAL), "Bird");
    EXPECT_EQ(Util::GetRaidTitle(RaidType::VERMILION_BIRD, RaidUseType::GUILD, "!"),
              Localization::Get("각성") + " Bird !");
    // No Raids row has this type, so the name is empty.
    EXPECT_EQ(Util::GetRaidBossNameByType(RaidType::WHITE_TIGER), "");

    player.Take(R"({"user":{"trace":7},"items":{"upserted":[{"srl":1,"item_id":3100092,"amount":3}]}})");
    const RaidStuffType soul = Util::GetRaidStuffTypeByItemId(3100092);
    EXPECT_EQ(soul, RaidStuffType::BLACKTORTOISE_SOUL);
    EXPECT_EQ(Util::GetRaidStuffAmount(soul), 3);
    // Trace is read from the user record, while the soul above is an amount in the item list.
    EXPECT_EQ(Util::GetRaidStuffAmount(RaidStuffType::TRACE), 7);
    EXPECT_EQ(Util::GetRaidStuffTypeByItemId(0), RaidStuffType::NONE);
    EXPECT_EQ(Util::GetRaidStuffSpriteName(soul), "icon_soul4");
}
