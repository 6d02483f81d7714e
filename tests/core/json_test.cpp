/*
 * Checks JSON in both directions: ParseJson makes values, JsonObject reads them into typed
 * variables, and JsonWriter turns variables into compact text. Coin shows what a type needs to
 * take part, a Read and a Serialize, after which vectors of it work too. Reading is lenient about
 * absent keys and numbers sent as text, but throws JsonError where a value can't be converted.
 */
#include "core/json.h"

#include <gtest/gtest.h>

namespace {

ENUM(Goods, none, gold, silver = 14)

struct Coin {
    int id = 0;
    std::uint64_t count = 0;
    // A field whose key is absent keeps its value: the second coin in the test has no count and
    // stays at 0.
    void Read(const JsonObject& json) {
        json.Read("id", id);
        json.Read("count", count);
    }
    void Serialize(JsonWriter& writer) const {
        writer.BeginObject();
        writer.Write("id", id);
        writer.Write("count", count);
        writer.EndObject();
    }
};

}  // namespace

TEST(JsonObject, KeepsValuesOfAbsentKeysAndReadsDecimalText) {
    const json::value reply = ParseJson(
        R"({"none":null,"int":12,"text":"12","big":9000000000,"minus":-1,"half":0.5,"goods":"gold","code":"14","yes":true,
            "date":"2020-03-09 01:02:03","never":"0000-00-00 00:00:00","coins":[{"id":1,"count":"5"},{"id":"2"}]})");
    const JsonObject json(reply);
    EXPECT_EQ(json.Get("absent", 7), 7);
    // A null counts as an absent key, so the fallback is returned.
    EXPECT_EQ(json.Get("none", 7), 7);
    EXPECT_EQ(json.Get("int", 7), 12);
    EXPECT_EQ(json.Get("text", 7), 12);
    EXPECT_EQ(json.Get("text", ""), "12");
    EXPECT_EQ(json.Get("big", std::int64_t{0}), 9000000000);
    // A negative number wraps around in an unsigned type and doesn't throw: -1 becomes the largest
    // value.
    EXPECT_EQ(json.Get("minus", std::uint64_t{0}), UINT64_MAX);
    EXPECT_EQ(json.Get("half", 0.0), 0.5);
    EXPECT_EQ(json.Get("int", 0.0), 12.0);
    EXPECT_EQ(json.Get("int", ""), "12");
    EXPECT_TRUE(json.Get("yes", false) && json.Get("int", false));
    EXPECT_EQ(json.Get("date", DateTime()), DateTime::Make(2020, 3, 9, 1, 2, 3));
    // The date of zeros is a value in its own right, so it gives MinValue and not the fallback.
    EXPECT_EQ(json.Get("never", DateTime::MaxValue), DateTime::MinValue);

    EXPECT_EQ(json.Get("goods", Goods::none), Goods::gold);
    // An enum can be read by name or by its number; 12 below belongs to no member and throws.
    EXPECT_EQ(json.Get("code", Goods::none), Goods::silver);
    EXPECT_THROW(json.Get("int", Goods::none), JsonError);

    std::vector<Coin> coins;
    json.Read("coins", coins);
    ASSERT_EQ(coins.size(), 2u);
    EXPECT_EQ(coins[0].count, 5u);
    EXPECT_EQ(coins[1].id, 2);

    // A value that is there but doesn't fit is an error, and the fallback doesn't hide it.
    // 9000000000 is too large for an int, and 0.5 isn't whole.
    EXPECT_THROW(json.Get("big", 0), JsonError);
    EXPECT_THROW(json.Get("half", 0), JsonError);
    EXPECT_THROW(json.Get("date", 0), JsonError);
    EXPECT_THROW(json.Get("yes", ""), JsonError);
    EXPECT_THROW(json.Get("yes", 0), JsonError);
    EXPECT_THROW(json.Get("text", false), JsonError);
    EXPECT_THROW(json.Get("text", coins), JsonError);
    EXPECT_THROW(json.Get("int", DateTime()), JsonError);
    EXPECT_THROW(json.Object("coins"), JsonError);
    // An absent object reads as an empty one, so lookups can be chained without a check.
    EXPECT_TRUE(json.Object("absent").Array("any").empty());
    // An empty array, object or string can each stand for an empty object or list. The fallback
    // coins still holds two elements, so the empty result shows that it was replaced, whereas a
    // Coin keeps the fields of its fallback.
    for (const char* const nothing : {"[]", "{}", R"("")"}) {
        const json::value empty = ParseJson(std::string(R"({"a":)") + nothing + "}");
        const JsonObject written(empty);
        EXPECT_TRUE(written.Object("a").members().empty() && written.Array("a").empty()) << nothing;
        EXPECT_TRUE(written.Get("a", coins).empty()) << nothing;
        EXPECT_EQ(written.Get("a", Coin{.id = 3}).id, 3) << nothing;
    }
}

TEST(Json, KeepsNamesThatWereCutInsideACharacter) {
    // These bytes are U+D83D, the first half of a surrogate pair, put into three bytes as if it
    // were a character. Strict UTF-8 forbids that, yet such names must survive being read and
    // written again.
    const std::string half = "\xED\xA0\xBD";
    for (const char* text : {R"(["a\ud83d"])", R"(["a\uD83D","\ud83d\ude00"])", "[\"a\xED\xA0\xBD\"]"}) {
        const json::value list = ParseJson(text);
        EXPECT_EQ(list.at(0).as_string(), "a" + half) << text;
        EXPECT_EQ(ParseJson(ToJson(list)), list) << text;
    }
    // The first backslash escapes the second, so the first ud83d is plain text and just the other
    // one is an escape.
    EXPECT_EQ(ParseJson(R"(["\\ud83d\ud83d"])").at(0).as_string(), "\\ud83d" + half);
    for (const char* text : {"", "{", "[1] 2", R"(["\u12"])", R"(["\ud83d)"})
        EXPECT_THROW(ParseJson(text), JsonError);
}

TEST(JsonWriter, WritesCompactlyInOrder) {
    JsonWriter writer;
    writer.BeginObject();
    writer.Write("b", std::vector{3, 1});
    writer.Write("a", "\"한\"\n\x01");
    writer.Write("coins", std::vector<Coin>{{1, UINT64_MAX}, {}});
    writer.Write("flag", false);
    // The whole number keeps its ".0", and the float below is written as 0.1, without the digits
    // it would gain as a double.
    writer.Write("rate", 5.0);
    writer.Write("share", 0.1f);
    writer.Write("date", *DateTime::Make(2020, 3, 9));
    writer.Write("more", ParseJson(R"({"z":[],"y":{},"x":null,"w":-9000000000})"));
    writer.EndObject();
    const std::string expected =
        R"({"b":[3,1],"a":"\"한\"\n\u0001","coins":[{"id":1,"count":18446744073709551615},{"id":0,"count":0}],)"
        R"("flag":false,"rate":5.0,"share":0.1,"date":"03/09/2020 00:00:00",)"
        R"("more":{"z":[],"y":{},"x":null,"w":-9000000000}})";
    EXPECT_EQ(writer.text(), expected);
    // Reading and writing again gives the same text, so the order of keys and the kinds of numbers
    // are kept.
    EXPECT_EQ(ToJson(ParseJson(expected)), expected);
}
