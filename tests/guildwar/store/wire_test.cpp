/*
 * Checks that ReadBuffer takes what BufferWriter has written and refuses a damaged buffer as a
 * whole, and that GetStringKey and GetKeyWithStringKey turn keys into text and text into keys.
 */
#include "guildwar/store/buffer_writer.h"
#include "guildwar/store/key.h"

using namespace GuildWar;

TEST(GuildWarWire, ReadsOnlyWholeBuffers) {
    const auto write = [](int map) {
        const Corps corps(7, 300, 15, 1, 2, 3, 4, 5, -1, 9, 0, 5, 1000, 0, 0, 0, 0, 3, 10, 20, 30);
        GuildWar::World world;
        world.mutate_map(map);
        return BufferWriter()
            .Add(&dataBuilder::add_corps, {corps})
            .Add(&dataBuilder::add_world, world)
            .Finish({"GuildWar_1"});
    };
    const std::string whole = write(0);
    // FlatBuffers are read in place: root and corps point into whole, which has to outlive them.
    const data* root = ReadBuffer(whole);
    ASSERT_TRUE(root);
    EXPECT_EQ(root->strings()->Get(static_cast<unsigned>(root->world()->map()))->str(), "GuildWar_1");
    const Corps& corps = *root->corps()->Get(0);
    EXPECT_EQ(corps.guild_id(), 15u);
    EXPECT_EQ(corps.pos_x(), -1);
    EXPECT_EQ(corps.create_date(), 30);
    EXPECT_FALSE(root->vision());

    EXPECT_FALSE(ReadBuffer(""));
    EXPECT_FALSE(ReadBuffer(whole.substr(0, whole.size() / 2)));
    // The world refers to text 1, but the list holds only text 0, so the reader refuses the buffer
    // instead of leaving the bad index to its callers.
    EXPECT_FALSE(ReadBuffer(write(1))) << "a text is missing";
    const std::string wordless =
        BufferWriter()
            .Add(&dataBuilder::add_direction_combat_message, {DirectionCombatMessage(15, 2, 3, 4, 5)})
            .Finish();
    root = ReadBuffer(wordless);
    ASSERT_TRUE(root) << "a buffer may lack texts";
    EXPECT_EQ(TextOf(*root, 4), "");
}

TEST(GuildWarKeys, AreWrittenAndRead) {
    EXPECT_EQ(GetStringKey(UserKey(15, 300)), "15::300");
    EXPECT_EQ(GetStringKey(TileEffectKey(-1, 2, 3)), "-1::2::3");
    EXPECT_EQ(GetStringKey(GuildKey(UINT64_MAX)), "18446744073709551615");
    const auto read = [](std::string_view written) {
        return GetStringKey(GetKeyWithStringKey<UserKey>(written));
    };
    // Empty parts don't count, so a single colon or stray ones at the ends change nothing.
    for (const char* const written : {"15::300", "15:300", "::15::300::"})
        EXPECT_EQ(read(written), "15::300");
    // A wrong number of parts gives the zero key, whereas a part that is no fitting number throws.
    for (const char* const written : {"", "15", "1::2::3"}) EXPECT_EQ(read(written), "0::0");
    for (const char* const written : {"1::x", "-1::5"}) EXPECT_THROW(read(written), std::invalid_argument);
    EXPECT_THROW(GetKeyWithStringKey<BuildingCustomFunctionKey>("1::40000"), std::invalid_argument);
}
