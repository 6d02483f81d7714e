/*
 * Checks the content checker against the sample content, against tables broken on purpose and
 * against raw files with faults that loading hides. A SampleData loads the tables, optionally with
 * some replaced, and CheckContent returns its problems as lines of text. The last two tests turn
 * to the sample itself: they scan sources, prefabs, scenes and tables for the resources and Korean
 * texts in use, and demand that the sample folder has them and its Localization.csv translates
 * them.
 */
#include "data/content_check.h"

#include <gmock/gmock.h>

#include <regex>

#include "core/texts/csv.h"
#include "data/content_files.h"
#include "data/permanent_data.h"
#include "engine/drawing/text.h"
#include "engine/files/files.h"
#include "sample_data.h"
#include "support/content_folder.h"

using testing::IsEmpty;

// Checks the tables of whichever SampleData the caller holds at the time, so one must be alive.
// The resources are static, as they stay the same over the many calls.
static std::vector<std::string> Check() {
    static const engine::Resources sample({SOURCE_FOLDER "/sample"});
    return CheckContent(sample);
}

TEST(ContentCheck, SampleContentIsSound) {
    const SampleData data;
    EXPECT_THAT(Check(), IsEmpty());
}

TEST(ContentCheck, TellsWhatIsWrong) {
    // Each asset replaces a whole table, so a case can also work by what it leaves out: with a
    // single row in MarketShops, nothing gives item 3010031 any more. Others break a rule between
    // rows: Vips 0 starts at 0 and needs 10, so the next sum must be 10, not 20. In EventRewards,
    // the rewardType of 2 decides that rewardId is looked up in RewardVips.
    const struct {
        const char *table, *asset, *problem;
    } cases[] = {
        {"Mixes", "id:int\tmixId:ints\tcnt:ints\n3010011\t3010012,5\t1,1",
         "Mixes 3010011: mixId names 5, which is not in Items"},
        {"Mixes", "id:int\tmixId:ints\tcnt:ints\n3010011\t3010012\t1,1",
         "Mixes 3010011: cnt has 2 entries, mixId has 1"},
        {"RaidGuides", "id:int\ticon:ints\tdescription:texts\n1\t2000001,2200044,7\ta|b|c",
         "RaidGuides 1: icon names 7, which is not in Skills Passives"},
        {"VipFeatures", "id:int\tvipLV:ints\tval:ints\n1\t5,5\t1,1", "VipFeatures 1: vipLV doesn't rise"},
        {"SoldierSlots", "id:int\n1\n3", "SoldierSlots 3: id should be 2"},
        {"Vips", "id:int\tneedVipPoint:int\tvipPointSum:int\n0\t10\t0\n1\t-1\t20",
         "Vips 0: vipPointSum and need don't lead to 20, the next one's"},
        {"Vips", "id:int\tneedVipPoint:int\tvipPointSum:int\n0\t10\t0\n1\t5\t10",
         "Vips 1: needVipPoint has no end"},
        {"ArenaLevels",
         "id:int\tshopUnitMin:int\tshopUnitMax:int\tshopCountMin:int\tshopCountMax:int\n1\t1\t3\t2\t5",
         "ArenaLevels 1: shopUnitMax is more than 2, its shopCountMin"},
        {"GuildWarPings", "id:int\n15520001", "GuildWarPings 15520002: is missing"},
        {"Clouds",
         "id:int\tposX:int\tposY:int\n1\t5000\t4000\n2\t900\t4000\n3\t5000\t4000\n"
         "4\t5000\t4000\n5\t5000\t4000\n6\t5000\t4000",
         "Clouds 2: can't be reached at 900, 4000 of the world map"},
        {"Storybooks", "id:int\timage:text\tcountry:int\n6100002\tCover_Dawn\t0",
         "Storybooks 6100002: country opens it nowhere"},
        {"Weathers", "id:int\ticon:text\n1\tweather_frogs",
         "Weathers 1: icon names TextureAtlas/UI/Weather:weather_frogs, which is missing"},
        {"Scenarios", "id:int\tatlas:text\tchartImage:text\n4110001\tChart\tChart_99",
         "Scenarios 4110001: chartImage names TextureAtlas/UI/Chronicles/Chart/Chart_99, which is missing"},
        {"MapObjects", "id:int\n4300165",
         "Events/Battle_Siege.xml: ObjectID names 4300001, which is not in MapObjects"},
        {"EventRewards", "id:int\trewardType:int\trewardId:int\n4\t2\t9",
         "EventRewards 4: rewardId names 9, which is not in RewardVips"},
        {"MarketShops", "id:int\n1", "Mixes 3010032: mixId names 3010031, which nothing gives"},
        {"MarketShops", "id:int\n1", "Mixes 3010033: mixId names 3010032, which nothing gives"},
        {"UnitTreeNodes", "id:int\tgetId:int\thonor:int\n1\t1100003\t5",
         "Units 1100003: can be recruited in no lineage"},
        {"TradeShops", "id:int\n1", "Items 3050003: is needed, and nothing gives it"},
        {"SetGoods", "id:int\tgood:ints\n6700001\t14", "Exploit is needed, and no reward gives it"},
        {"Storybooks", "id:int\tgoodsType:int\tcountry:int\n6100002\t13\t11111",
         "Storybooks 6100002: goodsType names ChargedSilver, which nothing gives"},
        {"WorldBossShops",
         "id:int\tseasonId:int\tgrade:int\n1\t1\t2\n2\t1\t2\n3\t1\t2\n4\t1\t2\n5\t1\t2\n6\t1\t2",
         "WorldBossShops 6: is never shown, since its grade has five offers"},
    };
    for (const auto& [table, asset, problem] : cases) {
        // Lives for one round, so the faults of one case don't reach the next.
        const SampleData data = {{table, asset}};
        // Looks for the one line among others, because a replaced table can upset further tables
        // that refer to it.
        EXPECT_THAT(Check(), testing::Contains(problem));
    }
}

// Repeated rows and unknown columns don't survive loading, so these files are put into the
// resources, where the checker can read them as written.
TEST(ContentCheck, FindsWhatLoadingDrops) {
    const SampleData data;
    // Beside each fault stands something similar that is right. The costs for 1 2 and 2 1 are
    // different pairs, and only the second 1 2 is a repeat. The comma in "Yes, my lord" isn't
    // quoted and makes a fourth cell, while the quoted one does no harm. {0:N} and {0} name the
    // same value, but {0}과 {1} loses its {1} in English.
    const ContentFolder folder{
        {"PermanentData/Weathers.asset", "id:int\ticno:text\n1\ta\n2\tb\n1\tc"},
        {"PermanentData/TileJobCosts.asset", "left:int\tright:int\tvalue:int\n1\t2\t5\n2\t1\t5\n1\t2\t6"},
        {"Events/Localization/Duel.xml.csv",
         "KEY,Korean,English\n예,,Yes, my lord\n{0}개,{0:N}개,\"{0}, at last\"\n{0}과 {1},,{0} alone"},
        {"Events/Scenario_0301.xml",
         R"(<Event><Cmd ID="1"><Cmd ID="804"><RewardId>5</RewardId></Cmd></Cmd></Event>)"}};
    // Demands exactly these lines in this order, so a false alarm about the sound rows would fail
    // as well.
    EXPECT_THAT(
        CheckContent(engine::Resources({SOURCE_FOLDER "/sample", folder.path()})),
        testing::ElementsAre("TileJobCosts 1 2: stands there twice", "Weathers: has no column icno",
                             "Weathers 1: stands there twice",
                             "Events/Localization/Duel.xml.csv: 예 has 4 cells, the heading has 3",
                             "Events/Localization/Duel.xml.csv: {0}과 {1} has other values in English",
                             "Events/Scenario_0301.xml: ItemGet gives 5 without a SaveFlagID"));
}

TEST(ContentCheck, WantsARowForEachPair) {
    const SampleData data = {{"GuildWarTileCorpsCosts", "left:int\tright:int\tvalue:int\n15200001\t1\t5"}};
    auto problems = Check();
    // Keeps the lines about this table alone, so that the count below doesn't depend on other
    // findings.
    std::erase_if(problems,
                  [](const std::string& each) { return !each.starts_with("GuildWarTileCorpsCosts"); });
    ASSERT_EQ(problems.size(), 29u);  // 6 corps on 5 kinds of terrain, less the one row that is there
    // The row for 15200001 and 1 exists, so the first gap is the same corps on the next terrain.
    EXPECT_EQ(problems.front(), "GuildWarTileCorpsCosts 15200001: has nothing for 2");
}

// The texts in a source: what stands in quotes, with the parts that follow each other joined.
// Errors are for developers.
static std::vector<std::string> QuotedTexts(std::string_view source) {
    std::vector<std::string> texts;
    // True after a closing quote for as long as only blanks, newlines or skipped parts follow.
    // Thus "a" "b" gives the one text ab, while the comma in "a", "b" ends the first and gives
    // two.
    bool goesOn = false;
    for (std::size_t i = 0; i < source.size(); ++i) {
        if (source.substr(i).starts_with("//")) {
            // Stops on the newline, or at the end if there is none. goesOn is left alone, so a
            // comment between two literals doesn't part them.
            i = std::min(source.find('\n', i), source.size());
        } else if (source.substr(i).starts_with("throw ")) {
            i = std::min(source.find(';', i), source.size());
        } else if (source.substr(i).starts_with("'\"'")) {
            // A quote as a character literal opens no text. This moves to its last mark, and the
            // loop steps past it.
            i += 2;
        } else if (source[i] == '"') {
            // Starts a new entry only when the literal doesn't continue the one before.
            if (!std::exchange(goesOn, true)) texts.emplace_back();
            // Ends on the closing quote, which the outer loop then passes, so it isn't taken for
            // an opening one.
            while (++i < source.size() && source[i] != '"') {
                const bool isEscaped = source[i] == '\\';
                if (isEscaped) ++i;
                // An escaped n becomes a real newline, so that the text equals its key; for other
                // escapes the backslash is dropped and the character kept.
                texts.back() += isEscaped && source[i] == 'n' ? '\n' : source[i];
            }
        } else if (source[i] != ' ' && source[i] != '\n') {
            goesOn = false;
        }
    }
    return texts;
}

// The catalogues also name resources that only other content has: of those, only the names that code uses
// count.
TEST(SampleContent, HasWhatTheCodeAsksFor) {
    const engine::Resources sample({SOURCE_FOLDER "/sample"});
    ContentFiles content(sample);
    std::map<std::string, std::string, std::less<>> missing;  // paths of resources by their names
    for (const char* const catalogue : {"prefabs", "sounds", "sprites"}) {
        const std::string entries =
            engine::ReadFile(SOURCE_FOLDER "/src/core/looks/" + std::string(catalogue) + "_lib.h").value();
        // Matches a name with a quoted path in braces: from Foo{"a/b"} it takes Foo and a/b. A
        // path with a brace in it is a pattern to be filled in and doesn't match.
        const std::regex entry(R"re((\w+)\{\s*"([^"{]+)"\})re");
        for (std::sregex_iterator it(entries.begin(), entries.end(), entry); it != std::sregex_iterator();
             ++it)
            if (!content.Has((*it)[2].str())) missing[(*it)[1]] = (*it)[2];
    }
    // The cast is needed because isalnum is undefined for negative values, which the bytes of
    // Korean text can be.
    const auto isLetter = [](char c) { return std::isalnum(static_cast<unsigned char>(c)) || c == '_'; };
    for (const auto& file : std::filesystem::recursive_directory_iterator(SOURCE_FOLDER "/src")) {
        if (file.path().extension() != ".cpp") continue;
        const std::string source = engine::ReadFile(file.path()).value();
        // Paths written directly in code must exist at once. One with a brace, or with an end such
        // as a slash or an underscore, is passed over, as it is no complete name.
        for (const std::string_view path : QuotedTexts(source))
            for (const char* const root : {"Prefabs/", "Sound/", "TextureAtlas/"})
                if (path.starts_with(root) && path.find('{') == std::string_view::npos &&
                    std::isalpha(path.back()))
                    EXPECT_TRUE(content.Has(path)) << path << " is missing, for " << file.path();
        // With the namespace opened, constants appear without a prefix, so each word of such a
        // source is looked up; elsewhere a word counts only right after "Lib::".
        const bool isShort = source.find("using namespace PrefabsLib") != std::string::npos;
        // Cuts the source into words. Two separators in a row give an empty word, which is
        // harmless, since no entry in missing has an empty name.
        for (std::size_t begin = 0, end; begin < source.size(); begin = end + 1) {
            for (end = begin; end < source.size() && isLetter(source[end]);) ++end;
            const std::string_view name = std::string_view(source).substr(begin, end - begin);
            if (isShort || std::string_view(source).substr(0, begin).ends_with("Lib::"))
                if (const auto found = missing.find(name); found != missing.end())
                    ADD_FAILURE() << found->second << " is missing, for " << file.path();
        }
    }
}

TEST(SampleContent, ShownTextsAreTranslated) {
    const engine::Resources sample({SOURCE_FOLDER "/sample"});
    const std::string translations = sample.Read("Localization.csv").value();
    CsvReader reader(translations);
    std::set<std::string, std::less<>> translated;
    // A key counts as translated only if its third and fourth cells are both filled; a row with
    // fewer cells doesn't count.
    for (std::vector<std::string> cells; reader.Read(cells);)
        if (cells.size() >= 4 && !cells[2].empty() && !cells[3].empty()) translated.insert(cells[0]);

    // In UTF-8, Hangul syllables start with the bytes EA to ED, while common Chinese characters
    // start with E4 to E9. Later bytes of a character lie between 80 and BF, so looking at each
    // byte finds no false starts. Both sides are char, so the comparison holds whether char is
    // signed or not.
    const auto isHangul = [](char lead) { return lead >= '\xEA' && lead <= '\xED'; };
    // The names in these tables are for designers only.
    const std::set<std::string_view> unnamed = {
        "AIs",       "AISkills",   "AITendencies",     "AutoEquips",  "Faces",
        "EventMaps", "MapObjects", "CompetitionModes", "SoundGroups", "GuildWarSiegeWeapons"};
    for (const TableBase* table : PermanentData::instance().tables()) {
        const std::string asset = sample.Read("PermanentData/" + table->name() + ".asset").value();
        // The name can be cut off only where it is the first column, since the loop below removes
        // the first cell of a line.
        const bool skipsName = unnamed.contains(table->name()) && asset.starts_with("name:");
        for (std::string_view line : text::Split(asset, '\n')) {
            // Without a tab, find gives npos, and the minimum then removes the whole line instead
            // of reaching past its end.
            if (skipsName) line.remove_prefix(std::min(line.find('\t'), line.size()));
            // A cell can hold several texts parted by '|', and each of them is a key of its own.
            for (const std::string_view cell : text::Split(line, '\t'))
                for (const std::string_view part : text::Split(cell, '|'))
                    if (std::ranges::any_of(part, isHangul))
                        EXPECT_TRUE(translated.contains(part)) << table->name() << ": " << part;
        }
    }
    const auto check = [&](std::string_view folder, auto textsOf) {
        for (const auto& file :
             std::filesystem::recursive_directory_iterator(SOURCE_FOLDER + std::string(folder))) {
            // The Korean texts of these sources are particles, names of languages, hints for those who make
            // the game, words of the statistics, and what the local server's people call themselves and
            // write.
            const std::set<std::string_view> unseen = {
                "enums",      "josa",       "languages",         "editor_lists",
                "level_util", "statistics", "battle_statistics", "server"};
            const std::filesystem::path& path = file.path();
            // A name in the set leaves out a source by its stem, or everything below a folder of
            // that name.
            if (!file.is_regular_file() || unseen.contains(path.stem().string()) ||
                std::ranges::any_of(path.parent_path(), [&](const std::filesystem::path& folder) {
                    return unseen.contains(folder.string());
                }))
                continue;
            for (const std::string& shown : textsOf(engine::ReadFile(path).value()))
                if (std::ranges::any_of(shown, isHangul))
                    EXPECT_TRUE(translated.contains(shown))
                        << path << " shows a text that sample/Localization.csv lacks: " << shown;
        }
    };
    // Takes what stands between the end of a tag and the start of the next: <t>예</t> gives 예 and
    // then an empty text after the last tag, which has no Hangul and is ignored. Attributes aren't
    // looked at. "&gt;" is turned back so that the text equals its key.
    const auto textsOfTemplate = [](const std::string& xml) {
        std::vector<std::string> texts;
        for (std::size_t end = xml.find('>'); end != std::string::npos; end = xml.find('>', end + 1))
            texts.push_back(text::Replace(xml.substr(end + 1, xml.find('<', end) - end - 1), "&gt;", ">"));
        return texts;
    };
    check("/sample/Prefabs", textsOfTemplate);
    check("/sample/Scenes", textsOfTemplate);
    check("/src", QuotedTexts);
}
