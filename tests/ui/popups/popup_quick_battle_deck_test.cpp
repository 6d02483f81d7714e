/*
 * Checks the popup that keeps decks for quick battles: what its slots show, how a deck is renamed,
 * and how the picked heroes are stored. The fixture gives the player gold and one deck for the
 * mode in use, and the tests compare the requests sent and the messages shown.
 */
#include "ui/popups/popup_quick_battle_deck.h"

#include <gmock/gmock.h>

#include "core/battle/scene_data_pipe.h"
#include "engine/widgets/label.h"
#include "engine/widgets/text_input.h"
#include "support/logged_in_player.h"

using EnumData::BattleMode;
using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

struct QuickBattleDecks : testing::Test {
    QuickBattleDecks() {
        player.app.MakeUIRoot();
        SceneDataPipe::instance().SetBattleMode(BattleMode::WorldBoss);
        player.Take(R"({"user":{"gold":5000},
            "unitGroups":{"upserted":[{"srl":70,"unit_list":[{"u":1100001,"idx":0},{"u":1100002,"idx":2}]}]},
            "quickBattleDecks":{"upserted":[{"srl":7,"battle_type":16,"battlemap_id":1,"slot_num":1,"unit_group_srl":70}]}})");
    }
    engine::Object& Part(const std::string& path) {
        return *player.app.stage().FindComponents<PopupQuickBattleDeck>().at(0)->object().Find(path);
    }
    std::string Text(const std::string& path) { return Part(path).Get<engine::Label>()->text(); }
    // Looks for a label with exactly this text anywhere on the stage, and gives up with false if
    // none appears in time.
    bool IsTold(std::string_view text) {
        return player.app.WaitUntil([&] {
            return std::ranges::any_of(player.app.stage().FindComponents<engine::Label>(),
                                       [&](const auto* label) { return label->text() == text; });
        });
    }
    LoggedInPlayer player;
};

}  // namespace

TEST_F(QuickBattleDecks, AreNamedFilledAndBought) {
    PopupQuickBattleDeck::Show(BattleMode::WorldBoss, EnumData::QuickBattleDeckAction::save);
    player.app.Step(20);
    EXPECT_EQ(Text("Title/Label"), "Pelbow의 시련");
    EXPECT_EQ(Text("1/Name/Label"), "빠른 편성1");
    EXPECT_EQ(Text("1/Assign/Label"), "저장");
    // The deck has heroes at idx 0 and 2, so the third face is marked and the second isn't.
    EXPECT_TRUE(Part("1/Faces").Child(2)->Find("SelectedMember")->IsActive());
    EXPECT_FALSE(Part("1/Faces").Child(1)->Find("SelectedMember")->IsActive());
    // The second slot isn't bought yet: it shows its price where the first offers to save.
    EXPECT_FALSE(Part("2/Assign").IsActive());
    EXPECT_EQ(Text("2/Purchase/Icon/Label"), "1,000");

    auto& name = *Part("1/Name").Get<engine::TextInput>();
    // Eleven Latin letters are one more than the limit of ten, so the message comes.
    name.SetValue("abcdefghijk");
    name.Submit();
    EXPECT_TRUE(IsTold("한글 5자 / 영어 10자 이내로 입력해 주세요."));
    name.SetValue("first");
    // Earlier requests are dropped here, so the one compared below is the renaming.
    player.heard.clear();
    name.Submit();
    player.app.WaitUntil([&] { return !player.heard.empty(); });
    EXPECT_THAT(player.heard, ElementsAre(HasSubstr("first")));
}

TEST_F(QuickBattleDecks, StoreThePickedHeroes) {
    player.Take(R"({"units":{"upserted":[{"srl":5,"unit_id":1100003}]}})");
    // The index in this array becomes "idx" in the request, and unitID becomes "u".
    SceneDataPipe::instance().pickedUnitSrls[4] = {.srl = 5, .unitID = 1100003};
    PopupQuickBattleDeck::Show(BattleMode::WorldBoss, EnumData::QuickBattleDeckAction::save);
    player.app.Step(20);
    player.heard.clear();
    player.replies["/quickBattleDeck/update"] = R"({"success":false})";
    player.app.Tap(Part("1/Assign"));
    EXPECT_TRUE(IsTold("저장에 실패했습니다"));
    EXPECT_THAT(player.heard, ElementsAre(AllOf(HasSubstr(R"("u":1100003)"), HasSubstr(R"("idx":4)"))));

    // A refusal leaves the popup open, so the same button can be tapped again; without the
    // prepared reply the request succeeds and the popup closes.
    player.replies.clear();
    player.app.Tap(Part("1/Assign"));
    EXPECT_TRUE(IsTold("성공적으로 저장하였습니다."));
    player.app.Step();
    EXPECT_TRUE(player.app.stage().FindComponents<PopupQuickBattleDeck>().empty());
}
