/*
 * Checks the conversion of enums to text and back, on two levels. EnumName and ParseEnum are
 * lenient: an unknown value is written as its number, a number is read even if no member has it,
 * and failure is an empty optional. The functions of EnumPool throw for what they don't know. Both
 * are tried on plain enums, on flags and on members that share a value.
 */
#include "core/enum.h"

#include <gtest/gtest.h>

#include "core/enum_pool.h"
#include "core/enums/battle.h"
#include "core/enums/guild.h"
#include "core/enums/items.h"
#include "core/enums/missions.h"
#include "core/enums/modes.h"
#include "core/enums/platform.h"
#include "core/enums/screens.h"
#include "core/enums/scripts.h"
#include "core/enums/shops.h"
#include "core/enums/sides.h"
#include "core/enums/signs.h"
#include "core/enums/skills.h"
#include "core/enums/units.h"
#include "core/enums/world.h"
#include "core/looks/ease_type.h"

using namespace EnumData;
using Wendrake::EnumPool::GetEmum;
using Wendrake::EnumPool::GetName;
using Zorvik::ForceFlag;
using Zorvik::Weather;

namespace {

// NorthEast covers two other members, which lets the tests see how overlapping flags are split.
FLAGS_ENUM(Wind, North = 1, East = 2, NorthEast = 3, South = 4)

class Origin {
public:
    CLASS_ENUM(Kind, None = -1, Unit, Item)
};

}  // namespace

TEST(Enum, TextAndBack) {
    // The underscore is there because auto is a keyword, and it is left out of the text; the next
    // name but one keeps its own.
    EXPECT_EQ(EnumName(GuildAcceptType::auto_), "auto");
    EXPECT_EQ(ParseEnum<GuildAcceptType>("auto"), GuildAcceptType::auto_);
    EXPECT_EQ(EnumName(EventCellTypes::_334_TOWN_ICON_FADE_), "_334_TOWN_ICON_FADE_");
    EXPECT_EQ(EnumName(Origin::Kind::None), "None");
    EXPECT_EQ(EnumName(static_cast<Skills>(2000106)), "2000106");
    EXPECT_EQ(ToInt(spAction::undefine), 2200714);

    EXPECT_EQ(ParseEnum<GoodsType>(" Gold "), GoodsType::Gold);
    EXPECT_EQ(ParseEnum<GoodsType>("+5"), GoodsType::Gold);
    EXPECT_EQ(ToInt(*ParseEnum<GoodsType>("-77")), -77);
    // Names are matched by case, and a number must be complete, have one sign at most and fit the
    // type.
    for (const char* wrong : {"", " ", "gold", "Gold,", "+-5", "5x", "99999999999"}) {
        EXPECT_EQ(ParseEnum<GoodsType>(wrong), std::nullopt) << wrong;
    }
}

TEST(Enum, ListsByUnsignedValueWithEveryName) {
    const auto& kinds = TableOf<Origin::Kind>().members();
    // As an unsigned number -1 is the greatest, so None comes last although it is declared first.
    EXPECT_EQ(kinds.back().name, "None");
    const auto& stats = TableOf<StatType>().members();
    ASSERT_EQ(stats.size(), 8u);
    // Two names for one value both stay in the list, so either can be read.
    EXPECT_EQ(stats[6].value, stats[7].value);
    EXPECT_EQ(GetEmum<QBErrorCode>("CODE_TWITTER_AUTH_FAIL"), QBErrorCode::CODE_GGAME_LOAD_ACHEIVE_FAIL);
}

TEST(Enum, Flags) {
    // The names follow the values, not the order in which the flags were joined.
    EXPECT_EQ(EnumName(Weather::rain | Weather::serenity), "serenity, rain");
    EXPECT_EQ(EnumName(Weather{}), "0");
    // Not every bit of 129 has a member, so the whole value is written as a number.
    EXPECT_EQ(EnumName(static_cast<Weather>(129)), "129");
    // The greatest members are taken first: 7 less South leaves 3, which is NorthEast and not
    // North with East.
    EXPECT_EQ(EnumName(static_cast<Wind>(7)), "NorthEast, South");
    EXPECT_EQ(ParseEnum<ForceFlag>("ALLY,OWN"), ForceFlag::OWN | ForceFlag::ALLY);
}

TEST(EnumPool, ConvertsOnlyKnownValues) {
    EXPECT_EQ(GetEmum<LeaderEffectRange>("Silk"), LeaderEffectRange::Silk);
    // Spaces are allowed around a number but not around a name, unlike in ParseEnum.
    EXPECT_EQ(GetEmum<GoodsType>(" +5 "), GoodsType::Gold);
    EXPECT_THROW(GetEmum<GoodsType>(" Gold"), std::runtime_error);
    EXPECT_THROW(GetEmum<LeaderEffectRange>("8"), std::runtime_error);
    EXPECT_THROW(GetName(static_cast<MaskType>(13)), std::runtime_error);
    try {
        GetEmum<RaidType>(7);
        // Reached only if nothing was thrown; without it the test would pass in silence.
        ADD_FAILURE();
    } catch (const std::runtime_error& error) {
        EXPECT_STREQ(error.what(), "Could not parse Enum from int");
    }

    // Every combination of flags, any number of times; bits of no member are dropped.
    for (int value = 0; value < 64; ++value) EXPECT_EQ(ToInt(GetEmum<ForceFlag>(value)), value & 15);
    EXPECT_EQ(GetEmum<ForceFlag>("ALLY, OWN"), ForceFlag::OWN | ForceFlag::ALLY);
    EXPECT_THROW(GetEmum<ForceFlag>("OWN ALLY"), std::runtime_error);
    EXPECT_THROW(GetEmum<Wind>(5), std::runtime_error);  // 5 shares a bit with NorthEast without holding it
    EXPECT_EQ(GetName(Weather::fog), "fog");
    EXPECT_EQ(GetEmum<engine::EaseType>(32), engine::EaseType::punch) << "as event scripts store it";
}

TEST(EnumData, Descriptions) {
    EXPECT_EQ(GetEnumDescription(Attribution::HP_CUR), "현재 HP");
    EXPECT_EQ(GetEnumDescription(CompareSign::NOT_EQUAL), "!=");
    // A member without a description gives its name, and a value without a member its number.
    EXPECT_EQ(GetEnumDescription(Zorvik::UnitGroup::ALL), "ALL");
    EXPECT_EQ(GetEnumDescription(static_cast<CompareSign>(99)), "99");
}

TEST(EnumData, SignsFromScripts) {
    EXPECT_EQ(GetAttributionFromScript(18), Attribution::ATT);
    EXPECT_EQ(GetAttributionFromScript(17), Attribution::EP_CUR);
    // A code that isn't known is passed on as it is and doesn't throw.
    EXPECT_EQ(ToInt(GetAttributionFromScript(-1)), -1);
    EXPECT_EQ(GetCompareSignFromScript(4), CompareSign::GREATER_THAN_OR_EQUAL_TO);
    EXPECT_TRUE(CheckCompare(3, 3, CompareSign::LESS_THAN_OR_EQUAL_TO));
    EXPECT_FALSE(CheckCompare(3, 3, CompareSign::NOT_EQUAL));
    EXPECT_FALSE(CheckCompare(3, 3, static_cast<CompareSign>(6)));
}
