/*
 * Turns the keys of a small CSV into shown texts in several languages and checks the results, from
 * plain lookup through inserted values and Korean particles to sort order. Localization keeps its
 * language and texts in static state, so the fixture loads them from its own content folder and
 * each test then picks a language through Restart. A running script lays its own texts over the
 * common ones until they are cleared.
 */
#include "core/texts/localization.h"

#include <gtest/gtest.h>

#include "core/texts/josa.h"
#include "core/texts/localized_text.h"
#include "engine/drawing/text.h"
#include "support/content_folder.h"
#include "support/test_application.h"

using EnumData::Locale;

namespace {

class LocalizationTest : public testing::Test {
protected:
    void SetUp() override {
        Localization::Clear();
        Localization::Load();
    }
    // The language outlives the fixture, so it is put back to Korean here, and the texts read from
    // this test's folder are dropped.
    void TearDown() override {
        Localization::SetLanguage(Locale::KO_KR);
        Localization::Clear();
    }
    // Chooses a language as the settings do: it shows after a restart.
    void Restart(Locale language) {
        Localization::SetLanguage(language);
        Localization::Clear();
        Localization::Load();
    }

    // The gaps matter: 확인 has Chinese only in the last column, 검 only in the one before, and 빈칸
    // has nothing but Korean.
    ContentFolder content{{"Localization.csv",
                           "KEY,Korean,English,Global Simplified Chinese,Simplipied Chinese\n"
                           "확인,확인,OK,,确认\n"
                           "검,검,Sword,剑,\n"
                           "{0}을(를) 얻었습니다.,{0}을(를) 얻었습니다.,You got {0}.,,\n"
                           "빈칸,빈칸,,,\n"},
                          {"Events/Localization/Ev1.xml.csv", "KEY,Korean,English\n확인,알겠소,Aye\n검,,\n"}};
    // Must stay below content: members are built in this order, and app takes that folder.
    TestApplication app{content};
};

}  // namespace

TEST_F(LocalizationTest, LeavesWhatPlayersWrite) {
    Restart(Locale::EN_US);
    EXPECT_EQ(LocalizedText("{0}을(를) 얻었습니다.", "검").Build(), "You got Sword.");
    const std::string told = LocalizedText("{0}을(를) 얻었습니다.", text::AsWritten("검")).Build();
    EXPECT_NE(told.find("검"), told.npos) << "a player's name isn't translated";
}

TEST_F(LocalizationTest, TranslatesKeysIntoTheChosenLanguage) {
    Restart(Locale::EN_US);
    EXPECT_EQ(Localization::Get("확인"), "OK");
    EXPECT_EQ(Localization::Get("빈칸"), "빈칸") << "without a translation, the source text";
    EXPECT_EQ(Localization::Get("새 글"), "새 글");

    Localization::SetEventScriptName("Ev1");
    EXPECT_EQ(Localization::Get("확인"), "Aye") << "the running script's texts come first";
    EXPECT_EQ(Localization::Get("검"), "검") << "the running script's empty texts count, too";
    Localization::ClearEventDictionary();
    EXPECT_EQ(Localization::Get("검"), "Sword");
    // The second round names the same script after a Clear, so its texts must be read anew
    // although the name is unchanged.
    for (int run = 0; run < 2; ++run) {
        Localization::SetTutorialScriptName("Ev1");
        EXPECT_EQ(Localization::Get("확인"), "Aye") << "a restarted script has its texts again";
        Restart(Locale::EN_US);
    }

    Restart(Locale::GL_CN);
    EXPECT_EQ(Localization::Get("확인"), "确认") << "the other Chinese column fills the gaps";
    Restart(Locale::JA_JP);
    EXPECT_EQ(Localization::language(), Locale::GL_CN) << "no such column: the language stays";
}

TEST_F(LocalizationTest, PutsValuesAndParticlesIntoMessages) {
    Restart(Locale::KO_KR);
    const LocalizedText got("{0}을(를) 얻었습니다.", std::string("검"));
    EXPECT_EQ(got.Build(), "검을 얻었습니다.");
    // A placeholder inside a value stays as it is. The value's own particle follows a space and
    // becomes 를; the next one follows that 를, which ends in a consonant, and becomes 을.
    EXPECT_EQ(LocalizedText("{0}을(를) 얻었습니다.", "{1} 을(를)").Build(), "{1} 를을 얻었습니다.");
    Restart(Locale::EN_US);
    EXPECT_EQ(got.Build(), "You got Sword.");
    EXPECT_EQ(Util::ReplaceJosa("검을(를)"), "검을(를)") << "only Korean has particles";
}

TEST_F(LocalizationTest, ChoosesParticlesByTheSyllableBefore) {
    Restart(Locale::KO_KR);
    // A final consonant takes the first form and a vowel the second, but before 로 a final ㄹ counts
    // as a vowel: 물로, yet 손으로. Quotes and brackets are looked through, digits, Latin letters and
    // spaces count as vowels, and with no syllable before it the first form stays.
    const std::pair<std::string_view, std::string_view> cases[] = {
        {"검이(가) 방패와(과) 활을(를)", "검이 방패와 활을"},
        {"물으(로) 불으(로) 손으(로) 배으(로)", "물로 불로 손으로 배로"},
        {"\"검\"은(는) (방패)은(는)", "\"검\"은 (방패)는"},
        {"3은(는) A이(가) 검 이(가)", "3는 A가 검 가"},
        {"을(를)을(를)", "을을"},
        {"(이(가)", "(이"},
        {"벗이(여) 나무이(라) 곰아(야)", "벗이여 나무라 곰아"},
    };
    for (const auto& [text, expected] : cases) EXPECT_EQ(Util::ReplaceJosa(text), expected);
}

TEST_F(LocalizationTest, OrdersTextsAsReadersDo) {
    Restart(Locale::EN_US);
    const std::string_view inOrder[] = {"", "apple", "Banana", "가", "나무", "하늘"};
    // The places in the array give the expected sign, -1, 0 or 1, so each pair is compared both
    // ways and each text with itself.
    for (const auto& x : inOrder)
        for (const auto& y : inOrder)
            EXPECT_EQ(Localization::CompareTexts(x, y), (&x > &y) - (&x < &y)) << x << " and " << y;
    Restart(Locale::KO_KR);
    EXPECT_LT(Localization::CompareTexts("가", "apple"), 0) << "the player's own script comes first";
}
