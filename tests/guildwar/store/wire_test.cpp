#include "guildwar/store/wire.h"

using namespace GuildWar;

namespace {

std::string Write(int map) {
    flatbuffers::FlatBufferBuilder builder;
    const std::vector<Corps> corps = {
        Corps(7, 300, 15, 1, 2, 3, 4, 5, -1, 9, 0, 5, 1000, 0, 0, 0, 0, 3, 10, 20, 30)};
    const GuildWar::World world(1, 2, 0, 0, 1, 0, 0, 0, 0, 0, 0, 1, 0, map, 1'700'000'000'000,
                                1'700'000'600'000, 0, 0, 0);
    const auto strings = builder.CreateVectorOfStrings({"GuildWar_1"});
    const auto army = builder.CreateVectorOfStructs(corps);
    dataBuilder root(builder);
    root.add_strings(strings);
    root.add_world(&world);
    root.add_corps(army);
    builder.Finish(root.Finish());
    return {reinterpret_cast<const char*>(builder.GetBufferPointer()), builder.GetSize()};
}

}  // namespace

TEST(GuildWarWire, ReadsOnlyWholeBuffers) {
    const std::string whole = Write(0);
    const data* root = ReadBuffer(whole);
    ASSERT_TRUE(root);
    EXPECT_EQ(root->strings()->Get(root->world()->map())->str(), "GuildWar_1");
    const Corps& corps = *root->corps()->Get(0);
    EXPECT_EQ(corps.guild_id(), 15u);
    EXPECT_EQ(corps.pos_x(), -1);
    EXPECT_EQ(corps.create_date(), 30);
    EXPECT_FALSE(root->vision());

    EXPECT_FALSE(ReadBuffer(""));
    EXPECT_FALSE(ReadBuffer(whole.substr(0, whole.size() / 2)));
    EXPECT_FALSE(ReadBuffer(Write(1))) << "a text that isn't there";
}
