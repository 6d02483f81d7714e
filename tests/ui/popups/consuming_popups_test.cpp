/*
 * Checks the popups that ask a player to pay with goods, items or passive points, and what follows
 * when something is lacking. A buyer component awaits each payment in a routine and notes "yes" or
 * "no" when it ends. The fixture sets the balance through data as the server sends it, reads the
 * newest popup as one line of text and taps its buttons, so a test walks from the question over
 * the shortage to the answer.
 */
#include "ui/popups/consuming_popups.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/device/preferences.h"
#include "net/server_time.h"
#include "player/user_options.h"
#include "support/logged_in_player.h"

using EnumData::GoodsType;

namespace {

// Asks for payments, and tells how they ended.
struct Buyer : engine::Component {
    std::string answers;
    // The costs are taken by value, so the routine's frame owns them while it is suspended. The
    // answer is appended once the payment has ended; until then the string is unchanged.
    engine::Routine Ask(std::vector<ConsumingGoodsPopupController::Cost> costs) {
        answers += co_await ConsumingGoodsPopupController::WaitForPayment(question, costs) ? "yes " : "no ";
    }
    engine::Routine AskForPoints(int points) {
        answers +=
            co_await ConsumingPassivePointPopupController::WaitForPayment(question, points) ? "yes " : "no ";
    }
    engine::Routine AskForItems(std::vector<ConsumingItemsPopupController::Cost> costs) {
        answers += co_await ConsumingItemsPopupController::WaitForPayment(question, costs) ? "yes " : "no ";
    }
    PaymentQuestion question{.title = "구매", .text = "확인", .button = "구매"};
};

struct ConsumingPopups : testing::Test {
    ConsumingPopups() {
        player.app.MakeUIRoot();
        player.app.Step();
    }
    // Sets all three amounts at once, so a later call must repeat the ones that should stay.
    void Has(int gold, int silver, int food) {
        player.Take(R"({"user":{"gold":)" + std::to_string(gold) + R"(,"silver":)" + std::to_string(silver) +
                    R"(,"food":)" + std::to_string(food) + "}}");
    }
    // The text and the lacking amounts of the popup that is open.
    std::string Shown() {
        player.app.Step(12);
        const auto popups = player.app.stage().FindComponents<PanelPopup2Buttons>();
        if (popups.empty()) return "";
        std::string shown = popups.back()->Part("Center text_1line")->Get<engine::Label>()->text();
        // The labels are read in this fixed order and inactive ones are left out, so a missing
        // price simply shortens the text. The last is the gold price on the purchase button.
        for (const char* const part : {"Center_1/Gold/Sprite/Label", "Center_2/Food/Sprite/Label",
                                       "Center_2/Silver/Sprite/Label", "2btn/btn_purchase/Icon_gold/Label"}) {
            const engine::Object* const label = popups.back()->Part(part);
            if (label->IsActive()) shown += ' ' + label->Get<engine::Label>()->text();
        }
        return shown;
    }
    void Tap(std::string_view button) {
        // Takes the newest popup, so one must be open. The steps afterwards let the waiting
        // routine go on to its answer or to the next popup.
        player.app.Tap(*player.app.stage().FindComponents<PanelPopup2Buttons>().back()->Part(button));
        player.app.Step(3);
    }

    LoggedInPlayer player;
    // Must stay below player, on whose stage it is created.
    Buyer& buyer = *player.app.stage().Create("buyer")->Add<Buyer>();
};

}  // namespace

TEST_F(ConsumingPopups, PlayersWithEnoughGoodsAreAskedOnce) {
    Has(0, 500, 500);
    buyer.StartRoutine(buyer.Ask({{GoodsType::Silver, 500}}));
    // The second question is refused at once, without a step, while the first stays open.
    // std::exchange empties the answers after each check, so the next one sees new answers alone.
    buyer.StartRoutine(buyer.Ask({{GoodsType::Silver, 1}}));
    EXPECT_EQ(std::exchange(buyer.answers, ""), "no ") << "only one question is open at a time";
    EXPECT_EQ(Shown(), "확인 500");
    Tap("2btn/btn_yes");
    EXPECT_EQ(std::exchange(buyer.answers, ""), "yes ");
    buyer.StartRoutine(buyer.Ask({{GoodsType::Silver, 500}, {GoodsType::Food, 100}}));
    EXPECT_EQ(Shown(), "확인 500 100");
    Tap("2btn/btn_cancel");
    EXPECT_EQ(std::exchange(buyer.answers, ""), "no ");
    buyer.StartRoutine(buyer.Ask({{GoodsType::Silver, 0}}));
    EXPECT_EQ(Shown(), "확인") << "what is free has no price";
    Tap("2btn/btn_yes");
    EXPECT_EQ(buyer.answers, "yes ");
}

TEST_F(ConsumingPopups, GoldPaysForMissingGoods) {
    Has(3, 500, 0);
    buyer.StartRoutine(buyer.Ask({{GoodsType::Silver, 1001}, {GoodsType::Food, 10}}));
    // The question lists the costs in the order given, silver before food; the shortage popup
    // below shows food first.
    EXPECT_EQ(Shown(), "확인 1,001 10");
    Tap("2btn/btn_yes");
    // The player has 500 of 1,001 silver and none of 10 food, so 501 and 10 are missing. Gold
    // would cover them for 4, but there are 3, so the next popup reports 1 gold lacking.
    EXPECT_EQ(Shown(), "군량과 은전이 부족합니다. 10 501 4");
    Tap("2btn/btn_purchase");
    EXPECT_EQ(Shown(), "금전이 부족합니다. 1");
    Has(4, 500, 0);  // the player has bought gold meanwhile
    // Cancelling the gold popup leads back to the shortage instead of ending the payment. With 4
    // gold the same purchase now succeeds.
    Tap("2btn/btn_cancel");
    EXPECT_EQ(Shown(), "군량과 은전이 부족합니다. 10 501 4");
    Tap("2btn/btn_purchase");
    EXPECT_EQ(buyer.answers, "yes ");
}

TEST_F(ConsumingPopups, GoldPaysWhileTaxesHaveToWait) {
    player.Take(R"({"user":{"vip_point":100000}})");  // who has a VIP level can tax all towns at once
    Has(5, 0, 0);
    UserOptions::instance().harvestAllInterval = 600;
    // The last harvest is stored as having happened just now, so the interval set above has hardly
    // begun and taxes can't be raised yet. Tapping yes therefore leads to the offer to pay 4 gold,
    // which the 5 in hand cover.
    engine::Stored().SetText("HarvestTime", std::to_string(ServerTime::Now().ticks()));
    // Without the starting popup the routine goes straight to what is lacking.
    buyer.question.skipStartingPopup = true;
    buyer.StartRoutine(buyer.Ask({{GoodsType::Food, 1000}}));
    EXPECT_EQ(Shown(), "군량이 부족합니다. 1,000");
    Tap("2btn/btn_yes");
    EXPECT_EQ(Shown(), "군량이 부족합니다. 1,000 4");
    Tap("2btn/btn_purchase");
    EXPECT_EQ(buyer.answers, "yes ");
}

TEST_F(ConsumingPopups, MissingGoodsThatCantBeBoughtEndThePayment) {
    Has(0, 0, 0);
    buyer.question.skipStartingPopup = true;
    // Gold itself is missing here, so there is no offer to buy the silver with it: the popup has a
    // single button, and the payment ends with "no".
    buyer.StartRoutine(buyer.Ask({{GoodsType::Gold, 5}, {GoodsType::Silver, 10}}));
    EXPECT_EQ(Shown(), "아래 비용이 부족합니다. 5 10");
    Tap("1btn/btn");
    EXPECT_EQ(std::exchange(buyer.answers, ""), "no ");

    buyer.StartRoutine(buyer.AskForItems({{3000396, 2}}));
    EXPECT_EQ(Shown(), "아래 아이템이 부족합니다.");
    Tap("1btn/btn");
    EXPECT_EQ(std::exchange(buyer.answers, ""), "no ");
    player.Take(R"({"items":{"upserted":[{"srl":1,"item_id":3000396,"amount":2}]}})");
    // skipStartingPopup is still set, yet with enough items in stock the question is asked.
    buyer.StartRoutine(buyer.AskForItems({{3000396, 2}}));
    EXPECT_EQ(Shown(), "확인");
    Tap("2btn/btn_yes");
    EXPECT_EQ(std::exchange(buyer.answers, ""), "yes ");

    // A screen that is destroyed takes its question with it.
    buyer.StartRoutine(buyer.Ask({{GoodsType::Stamp, 5}}));
    // The object is destroyed during the next step, and the reference to the buyer must not be
    // used after it, hence the new one below.
    buyer.object().Destroy();
    player.app.Step();
    EXPECT_FALSE(player.app.stage().FindComponent<PanelPopup2Buttons>());
    Buyer& next = *player.app.stage().Create("next")->Add<Buyer>();
    next.StartRoutine(next.AskForPoints(0));
    // Had the lost question still counted as open, this one would have been refused at once.
    // Unlike free goods, zero points are shown as a price.
    EXPECT_EQ(Shown(), "확인 0");
}

TEST_F(ConsumingPopups, PassivePointsAreBoughtFirst) {
    Has(250, 0, 0);
    buyer.question.skipStartingPopup = true;
    player.replies["/unit/purchasePassivePoint"] = R"({"success":false,"errorType":"x"})";
    buyer.StartRoutine(buyer.AskForPoints(2));
    EXPECT_THAT(Shown(), testing::EndsWith("부족합니다. 2 200"));
    // The popup that follows a refusal is of the same type, so a Ref to the first is needed to
    // tell that it has gone and another has taken its place.
    const engine::Ref<PanelPopup2Buttons> first = player.app.stage().FindComponent<PanelPopup2Buttons>();
    Tap("2btn/btn_purchase");
    ASSERT_TRUE(player.app.WaitUntil([&] {
        return !first && player.app.stage().FindComponent<PanelPopup2Buttons>();
    })) << "the server's refusal has come";
    EXPECT_THAT(Shown(), testing::EndsWith("부족합니다. 2 200")) << "the player can try again";
    player.replies.clear();
    Tap("2btn/btn_purchase");
    ASSERT_TRUE(player.app.WaitUntil([&] { return !buyer.answers.empty(); }));
    EXPECT_EQ(buyer.answers, "yes ");
    // One request was refused and one accepted; nothing was sent twice.
    EXPECT_THAT(player.heard, testing::SizeIs(2));
}
