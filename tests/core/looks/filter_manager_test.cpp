/*
 * Checks how forbidden words are found in a text and why a player's input is refused. WordFilter
 * gets its word list directly, while Util::CheckString relies on the lists that
 * FilterManager::LoadFilters has read from the test's content folder. The target market is global
 * state: it decides which letters are allowed and how wide they count.
 */
#include "core/looks/filter_manager.h"

#include <gtest/gtest.h>

#include "core/build.h"
#include "core/texts/text_util.h"
#include "support/content_folder.h"
#include "support/test_application.h"

using EnumData::CountryCode;
using enum EnumData::StringValidation;

TEST(WordFilter, FindsWordsWhereTheyCount) {
    // With true, a # at the end of a word lets it match inside longer Latin words: Fool# is found
    // in tomfoolery, but ass is not found in class or ass1.
    const WordFilter names("ass\r\n\r\nFool#\r\n바보\r\nfoolish\r\n", true);
    const std::pair<std::string_view, bool> cases[] = {
        {"ass", true},      {"Ass!", true},       {"an ass.", true}, {"class", false},
        {"ass1", false},    {"tomfoolery", true}, {"fool", true},    {"foo", false},
        {"왕바보들", true}, {"바 보", false},     {"", false},
    };
    for (const auto& [text, isIn] : cases) EXPECT_EQ(names.IsIn(text), isIn) << text;
    EXPECT_TRUE(WordFilter("c#", false).IsIn("in c# we trust")) << "without marks it is an ordinary letter";
    EXPECT_FALSE(WordFilter().IsIn("ass"));
}

TEST(CheckString, NamesTheFirstThingThatIsWrong) {
    ContentFolder content{{"Filters/NameFilters.txt", "욕설\r\n"}, {"Filters/ChatFilters.txt", "바보"}};
    TestApplication app{content};
    FilterManager::LoadFilters();
    const CountryCode market = CurrentBundleVersion::targetMarket;
    CurrentBundleVersion::targetMarket = CountryCode::KOR;
    EXPECT_EQ(Util::CheckString("", 0, false), Empty);
    // The length is checked before the words: 욕설 counts as four narrow letters, so a limit of 3
    // gives OverRange although the word is forbidden too.
    EXPECT_EQ(Util::CheckString("욕설", 3, false), OverRange);
    EXPECT_EQ(Util::CheckString("욕설", 4, false), Invalid);
    // True asks the chat list, which doesn't hold 욕설.
    EXPECT_EQ(Util::CheckString("욕설", 4, true), Valid);
    EXPECT_EQ(Util::CheckString("우리 나라", 16, false), NotMarketLanguage) << "the text has a space";
    EXPECT_EQ(Util::CheckString("Zorvik나라1", 16, false), Valid);
    EXPECT_EQ(Util::CountAsNarrow("다섯글자요"), 10);

    struct Case {
        CountryCode market;
        std::string_view valid, foreign;
    };
    const Case cases[] = {{CountryCode::JPN, "龍ノひめー々Ａ", "나라"},
                          {CountryCode::TWN, "三國Abc9", "ひめ"},
                          {CountryCode::GLB, "나라漢ひめノーЁжéไทย", "Αθήνα"}};
    for (const auto& [code, valid, foreign] : cases) {
        CurrentBundleVersion::targetMarket = code;
        EXPECT_TRUE(Util::IsVaildMarketLanguage(valid)) << valid;
        EXPECT_FALSE(Util::IsVaildMarketLanguage(foreign)) << foreign;
    }
    EXPECT_EQ(Util::CountAsNarrow("다섯글자요"), 5) << "a global build counts each letter once";
    // The market is static and would otherwise stay GLB for the tests that follow.
    CurrentBundleVersion::targetMarket = market;
}
