// Heroes grow on the local game server, as the player sees it.
#include <gmock/gmock.h>

#include "core/client_const.h"
#include "core/looks/prefabs_lib.h"
#include "data/level_util.h"
#include "data/tables/items.h"
#include "engine/widgets/label.h"
#include "heroes/details/panel_unit_tree_info.h"
#include "heroes/growth/growth_plan.h"
#include "heroes/growth/level_plus_popups.h"
#include "heroes/growth/level_ticket.h"
#include "heroes/growth/panel_popup_grow_up.h"
#include "heroes/growth/practice_popups.h"
#include "heroes/growth/training_plan.h"
#include "heroes/lists/hero_list_item.h"
#include "net/http_request.h"
#include "player/goods/goods.h"
#include "player/goods/user_items.h"
#include "player/my_user_data.h"
#include "player/units/user_units.h"
#include "server/game_server.h"
#include "support/lord_at_home.h"
#include "ui/construction.h"
#include "ui/navigation/common_mission_short_cut.h"
#include "ui/popups/panel_popup_2buttons.h"
#include "ui/ui_components.h"

using EnumData::GoodsType;
using Stat = TrainingPlan::Stat;

namespace {

constexpr int sword = 3010011, armour = 3010091, kit = 3010121;  // the next tier of each has the next id

// A hero at the beginning of its second class, who wears simple things at their highest level if asked to,
// and three manuals of strength.
void Begin(Call& call) {
    // The tests work with the hero of srl 1, which the fixture fetches as well.
    json::object& hero = call.player["units"].Change(1);
    // Clears what an earlier test or call has left, so that a test may begin again with other
    // arguments. The experience asked for is set afterwards.
    for (const char* const member : {"exp", "weapon_exp", "armor_exp", "reinforce_lev", "passive1"})
        hero[member] = 0;
    hero["job_level"] = call.arguments.Get("jobLevel", 1);
    hero["exp"] = call.arguments.Get("exp", 0);
    if (call.arguments.Get("isReady", false)) {
        hero["weapon"] = sword;
        hero["armor"] = armour;
        hero["kit"] = kit;
        // Level 5 is the highest for these simple pieces, and reinforcement asks for pieces that
        // have grown that far. The kit has no experience of its own here.
        hero["weapon_exp"] = LevelUtil::GetWeaponExpSum(5);
        hero["armor_exp"] = LevelUtil::GetArmorExpSum(5);
    }
    // Takes away all the manuals owned before giving three, so the count is exact whatever the
    // lord had.
    PayItems(call.player, ClientConst::ITEM_STR_UP, CountItems(call.player, ClientConst::ITEM_STR_UP));
    GiveItems(call.player, ClientConst::ITEM_STR_UP, 3);
}
// Makes the local server answer this path for the tests. It stands at namespace scope, so it is
// there before the first fixture asks.
const Serves test({{"/test/beginGrowth", Begin}});

// Each test starts with hero 1 in its second class with 30000 experience. Tests that need another
// beginning ask again; replies change the same UserUnit, so the pointer in hero stays good.
struct Growth : LordAtHome {
    Growth() {
        Ask("/test/beginGrowth", {{"exp", 30000}});
        // Fetched after the request, so that it already shows the new beginning.
        hero = (*mine.units)[1];
    }
    void Open(PanelUnitTreeInfo::UnitInfo page) {
        PanelUnitTreeInfo::ShowPopup(hero, {}, page);
        app.Step(30);
    }
    // Only for the training page, which Open has to show first.
    engine::Object& Page() { return *PanelUnitTreeInfo::instance()->object().Find("Page/Training"); }
    UserUnits::Pointer hero;
};

}  // namespace

TEST_F(Growth, ManualsTrainAndGoldReplacesThem) {
    Open(PanelUnitTreeInfo::UnitInfo::Training);
    app.SavePicture("training");
    engine::Object& plus = *Page().Find("Sliders/Str/Plus");
    const auto value = [&] { return Page().Find("Sliders/Str/Value")->Get<engine::Label>()->text(); };
    // The three manuals cover three presses, and the fourth stops at 3/40. Only the next press
    // goes on to 4, with gold in place of the missing manual.
    for (int i = 0; i < 4; ++i) Press(plus);
    EXPECT_EQ(value(), "3/40") << "the manuals have run out";
    Press(plus);
    EXPECT_EQ(value(), "4/40");
    app.SavePicture("training_chosen");

    // Both are read before the request, as the reply changes them. Each point adds one strength,
    // and the one missing manual costs 200 gold.
    const int gold = Util::GetOwnedGoods(GoodsType::Gold), strength = hero->str();
    Press(*Page().Find("BtnPractice"));
    Answer("2btn/btn_yes");
    ASSERT_TRUE(app.WaitUntil([&] { return hero->trainStat().str == 4; }));
    app.Step(60);
    EXPECT_EQ(hero->str(), strength + 4);
    EXPECT_EQ(Util::GetOwnedGoods(GoodsType::Gold), gold - 200);
    EXPECT_EQ(Util::GetItemCount(ClientConst::ITEM_STR_UP), 0);

    // Reset frees the four trained points, which are then laid on luck. No new manuals are needed
    // for this.
    Press(*Page().Find("BtnReset"));
    for (int i = 0; i < 4; ++i) Press(*Page().Find("Sliders/Luck/Plus"));
    app.SavePicture("training_redistribution");
    Press(*Page().Find("BtnPractice"));
    Answer("2btn/btn_yes");
    EXPECT_TRUE(app.WaitUntil([&] { return hero->trainStat().luck == 4; }));
    app.Step(60);
    EXPECT_EQ(hero->trainStat().str, 0);

    Press(*Page().Find("BtnWithdraw"));
    app.SavePicture("training_withdrawal");
    // Two popups of the same kind lie over each other: the first offers the ways to withdraw, the
    // second asks again. Its buttons stand in reverse order, hence the other path.
    Press(*app.stage().FindComponents<PanelPopup2Buttons>().front()->Part("2btn/btn_purchase"));
    Press(*app.stage().FindComponents<PanelPopup2Buttons>().back()->Part("2btn_Reverse/btn_yes"));
    EXPECT_TRUE(app.WaitUntil([&] { return hero->trainStat().sum() == 0; }));
    // The points come back as manuals of luck, not of strength, because they lay on luck when they
    // were withdrawn.
    EXPECT_EQ(Util::GetItemCount(ClientConst::ITEM_LUCK_UP), 504);
    app.Step(60);
    app.SavePicture("training_withdrawn");
}

TEST_F(Growth, HeroesRiseByLevels) {
    auto* const popup = PopupUnitLevelPlus::Show(hero);
    app.Step(30);
    app.SavePicture("level_up");
    // Level and stamps are kept as they were, since the reply changes the hero in place.
    const int level = hero->level(), stamps = Util::GetOwnedGoods(GoodsType::Stamp);
    Press(*popup->object().Find("Slider/BtnControl/Btn_plus"));
    Press(*popup->object().Find("Buttons/Pay"));
    app.SavePicture("level_up_question");
    Answer("2btn/btn_yes");
    // The slider begins at one level, so one press on plus makes it two.
    ASSERT_TRUE(app.WaitUntil([&] { return hero->level() == level + 2; }));
    EXPECT_LT(Util::GetOwnedGoods(GoodsType::Stamp), stamps);
    app.Step(60);
    Press(*popup->object().Find("Buttons/Change"));
    app.SavePicture("level_up_means");
}

TEST_F(Growth, EquipmentRisesByLevels) {
    const auto& weapon = hero->weaponItem();
    ASSERT_TRUE(weapon);
    EXPECT_EQ(weapon->level(), 1);
    // Takes the hero's srl along with the weapon, as the piece is raised where it is worn.
    auto* const popup = PopupItemLevelPlus::Show(hero->srl, weapon);
    app.Step(30);
    app.SavePicture("reinforcement");
    const int attack = hero->atk();
    // The slider is left alone: the popup offers the highest level from the start, and one payment
    // leads there.
    Press(*popup->object().Find("Buttons/Pay"));
    Answer("2btn/btn_yes");
    // Asks the hero for the weapon again, so that the check sees the state after the reply.
    ASSERT_TRUE(app.WaitUntil([&] { return hero->weaponItem()->isMaxLevel(); }));
    app.Step(60);
    app.SavePicture("reinforcement_done");
    EXPECT_GT(hero->atk(), attack);
    EXPECT_TRUE(popup->object().Find("Done")->IsActive());
}

// At the highest level of its class a hero needs a ticket, which also brings the next class.
TEST_F(Growth, TicketsLeadBeyondTheClass) {
    Ask("/test/beginGrowth", {{"exp", 0}, {"jobLevel", 0}});
    // Sets the level on the client's hero only and sends nothing to the server. Level 20 is the
    // highest of the first class, which makes the popup offer a ticket.
    hero->SetLevel(20);
    ASSERT_TRUE(hero->isMaxLevel());
    auto* const popup = PopupUnitLevelPlus::Show(hero);
    app.Step(30);
    app.SavePicture("level_up_ticket");
    Press(*popup->object().Find("Buttons/Pay"));
    Answer("2btn/btn_yes");
    // The ticket leads from level 20 to 30 and from class 0 to 1 in one step. The popup then
    // closes by itself.
    ASSERT_TRUE(app.WaitUntil([&] { return hero->level() == 30; }));
    EXPECT_EQ(hero->jobLevel(), 1);
    app.Step(20);
    app.SavePicture("level_up_ticket_used");
    EXPECT_FALSE(app.stage().Find("UI Root/PopupUnitLevelPlus"));
}

// Returns the row of the item with the greatest effect value, the first one if several are equal.
// The list must not be empty, since the result of max_element is read at once.
static const Item* Strongest(const UserItems::List& books) {
    return (*std::ranges::max_element(books, {},
                                      [](const auto& book) { return book->itemInfo->effectValue; }))
        ->itemInfo;
}
// Practice raises the hero one level at a time, while the gauge runs.
TEST_F(Growth, PracticeRunsThroughTheGauge) {
    // The highest level of the simple pieces is needed here for the last part, where the weapon
    // has no room left to grow.
    Ask("/test/beginGrowth", {{"exp", 30000}, {"isReady", true}});
    const int level = hero->level();
    auto* const popup = PopupUnitLevPractice::Apply(hero);
    app.Step(20);
    app.SavePicture("practice");
    app.Tap("Common_popup_btn2/Bg/2btn/btn_purchase");
    ASSERT_TRUE(app.WaitUntil([&] { return hero->level() == level + 1; }));
    // A single frame starts the gauge but doesn't finish it, so the tap outside has to be ignored.
    app.Step();
    popup->OnTappingOutSide();
    EXPECT_TRUE(popup->object().IsActive()) << "the gauge is still running";
    // 150 frames let the gauge run out. Only then can the next practice begin or the popup close.
    app.Step(150);
    Press("Common_popup_btn2/Bg/2btn/btn_purchase");
    EXPECT_TRUE(app.WaitUntil([&] { return hero->level() == level + 2; }));
    app.Step(150);
    popup->ClosePanel();
    app.Step(2);

    // The weapon is already at its highest level, so instead of the practice there comes a notice
    // with one button.
    PopupItemReinforce::Apply(hero->weaponItem(), hero->srl);
    app.Step(20);
    EXPECT_TRUE(app.Get("UI Root/Common_popup_btn2/Bg/1btn/btn").IsActive())
        << "a notice tells that the weapon can't grow any more";
}

TEST_F(Growth, BooksTellWhatTheyMakeOfAHero) {
    Ask("/test/beginGrowth", {{"exp", 0}, {"jobLevel", 0}});
    bool isUsed = false;
    PanelPopupGrowUp::Show(
        *hero, *Strongest(mine.items->GetItemWithType(EnumData::ItemType::UNIT_LV_JUMPING_TICKET)),
        [&] { isUsed = true; });
    app.Step(20);
    app.SavePicture("grow_up");
    // The label names the class that follows the hero's present one, class 0.
    EXPECT_EQ(app.Get("UI Root/Popup_Growup/Grade/Next").Get<engine::Label>()->text(), "대군주");
    Press(app.Get("UI Root/Popup_Growup/BtnUse"));
    // The callback runs within the press itself, so there is no waiting for the server.
    EXPECT_TRUE(isUsed);
}

TEST_F(Growth, TheServerKeepsToTheRules) {
    // Asks the server directly, past the checks that the popups make before they send anything.
    const auto refuses = [&](const char* path, RequestArguments arguments) {
        return !Ask(path, std::move(arguments)).success();
    };
    EXPECT_TRUE(refuses("/unit/unitLevPlus", {{"unitID", hero->id}, {"targetLevel", 99}, {"itemID", 0}}));
    // One level more would be allowed, but a manual of strength is no means to raise a level.
    EXPECT_TRUE(refuses(
        "/unit/unitLevPlus",
        {{"unitID", hero->id}, {"targetLevel", hero->level() + 1}, {"itemID", ClientConst::ITEM_STR_UP}}));
    EXPECT_TRUE(refuses("/unit/trainingUnit", {{"unitId", hero->id}, {"deltaStr", 4}}))
        << "the hero has only three points";
    // 41 is one more than the 40 points that a slider allows.
    EXPECT_TRUE(refuses("/unit/trainingUnit", {{"unitId", hero->id}, {"deltaWis", 41}}));
    EXPECT_TRUE(refuses("/unit/trainingUnit", {{"unitId", hero->id}, {"deltaWis", -1}}));
    // Nothing has been trained, so there are no points to lay elsewhere, nor any to reset.
    EXPECT_TRUE(refuses("/unit/redistributionTrainedUnit", {{"unit_id", hero->id}, {"str", 5}}));
    EXPECT_TRUE(refuses("/unit/resetTrainedUnit", {{"unitId", hero->id}}));
    // None of the refused requests may have left a trace, not even a part of one.
    EXPECT_EQ(hero->trainStat().sum(), 0);
}

// Reinforcement crafts the missing equipment of the next tier and puts it on.
TEST_F(Growth, ReinforcementTakesBetterEquipment) {
    Ask("/test/beginGrowth", {{"exp", 30000}, {"isReady", true}});
    // The lord owns the next armour but neither the next sword nor the next kit, so two pieces
    // have to be crafted.
    SetItems({{sword + 1, 0}, {armour + 1, 1}, {kit + 1, 0}});
    Open(PanelUnitTreeInfo::UnitInfo::Reinforce);
    app.SavePicture("reinforce_page");
    engine::Object& page = *PanelUnitTreeInfo::instance()->object().Find("Page/Reinforce");
    Press(*page.Find("ARMOR/BtnChange"));
    ASSERT_TRUE(app.WaitUntil([&] { return hero->armor() == armour + 1; }));
    app.Step(40);
    // Read after the armour has been changed, so that only the reinforcement counts.
    const int silver = Util::GetOwnedGoods(GoodsType::Silver);
    Press(*page.Find("BtnReinforce"));
    app.SavePicture("reinforce_question");
    Answer("2btn/btn_yes");
    ASSERT_TRUE(app.WaitUntil([&] { return hero->reinforceLevel() == 1; }));
    EXPECT_EQ(hero->weapon(), sword + 1);
    EXPECT_EQ(hero->kit(), kit + 1);
    // 1000 silver for the reinforcement and 4000 for each of the two crafted pieces, 9000 in all.
    // The armour was put on before and costs nothing here.
    EXPECT_EQ(Util::GetOwnedGoods(GoodsType::Silver), silver - 1000 - 2 * 4000);
    app.Step(60);
    app.SavePicture("reinforce_done");

    // The new equipment has to grow before the next reinforcement.
    Press(*page.Find("BtnReinforce"));
    EXPECT_EQ(hero->reinforceLevel(), 1);
}

TEST_F(Growth, APlanLooksAheadToThePieceThatMustGrow) {
    Ask("/test/beginGrowth", {{"exp", 30000}, {"isReady", true}});
    const auto refusal = [&](int toLevel) {
        // Only works out the plan and leaves the hero as it is, so both levels can be tried from
        // the same beginning.
        return GrowthPlan(*hero, toLevel, 99, "재료").refusal.Build(false);
    };
    EXPECT_EQ(refusal(1), "");
    // The first step is free, as the worn pieces are fully grown. The second would start from the
    // next sword, which is new by then, so the refusal names that sword and asks for its highest
    // level.
    EXPECT_EQ(refusal(2), std::string(Rows<Item>()[sword + 1]->name) + ": 최대 레벨로 강화 필요");
}

TEST_F(Growth, PromotionRaisesTheHeroOnTheWay) {
    Ask("/test/beginGrowth", {{"exp", 0}, {"jobLevel", 0}});
    Open(PanelUnitTreeInfo::UnitInfo::Promition);
    app.SavePicture("promotion_page");
    const int stamps = Util::GetOwnedGoods(GoodsType::Stamp);
    Press(*PanelUnitTreeInfo::instance()->object().Find("Page/Promition/BtnExcute"));
    Answer("2btn/btn_yes");
    ASSERT_TRUE(app.WaitUntil([&] { return hero->jobLevel() == 1; }));
    // The hero began without experience. The promotion also pays, in stamps, for the levels up to
    // 20, the highest of the first class.
    EXPECT_EQ(hero->level(), 20);
    EXPECT_LT(Util::GetOwnedGoods(GoodsType::Stamp), stamps);
    app.Step(30);
    app.SavePicture("promotion_effect");
    app.Step(200);
    app.SavePicture("promotion_next");
}

// A routine of its own rather than a lambda with captures: the parameters are copied into the
// coroutine's frame and live on while it waits for the server.
static engine::Routine UseLetter(std::shared_ptr<UserUnit> hero, int ticket, int mailSrl) {
    co_await LevelTicket::Use(std::move(hero), ticket, mailSrl);
}
TEST_F(Growth, ATicketInALetterIsUsedWithoutTakingItOut) {
    Ask("/test/beginGrowth", {{"exp", 0}, {"jobLevel", 0}});
    const Item* const ticket =
        Rows<Item>().First(&Item::itemType, ToInt(EnumData::ItemType::UNIT_LV_JUMPING_TICKET));
    // Counts only the tickets in the lord's possession, not the one in the letter, so this number
    // must stay the same.
    const int owned = Util::GetItemCount(ticket->id);
    int letter = 0;
    app.server().Visit([&](World& world) {
        ServerRecords& mails = world.Of(mine.info->uid)["_mails"];
        mails.Add({{"rewards", {{"items", json::array{{{"itemID", ticket->id}}}}}}});
        // The records are ordered by key, so the last one is the letter just added. Its key is
        // what the client sends as the srl of the mail.
        letter = static_cast<int>(std::prev(mails.end())->first);
    });
    HttpRequest::instance().StartRoutine(UseLetter(hero, ticket->id, letter));
    EXPECT_TRUE(app.WaitUntil([&] { return hero->level() == ticket->effectValue; }));
    EXPECT_EQ(Util::GetItemCount(ticket->id), owned);
}

// A shortcut to a ticket's use calls back when a hero has been raised, not when the heroes are shown.
TEST_F(Growth, AShortcutToATicketEndsWithTheRaisedHero) {
    Ask("/test/beginGrowth", {{"exp", 0}, {"jobLevel", 0}});
    // The shortcut lets the player choose a hero on the battle deck, which isn't there at home. So
    // the test makes one and registers it.
    UIComponents::instance().Register(
        *Util::InstantiateOnUIRoot(PrefabsLib::GetPrefab("Prefabs/Battle/BattleDeck")));
    const Item* const ticket =
        Rows<Item>().First(&Item::itemType, ToInt(EnumData::ItemType::UNIT_LV_JUMPING_TICKET));
    bool isRaised = false;
    CommonMissionShortCut::ShortCut(EnumData::ShortCutType::UNIT_SELECT, ticket->id,
                                    {.onSuccess = [&] { isRaised = true; }});
    app.Step(60);
    const auto cards = app.Get("Battle_Deck").GetAllInChildren<HeroListItem>();
    // Compares the address of the unit, which works because the cards show the same UserUnit that
    // the fixture holds.
    const auto card = std::ranges::find(cards, hero.get(), &HeroListItem::userUnit);
    ASSERT_NE(card, cards.end());
    Press((*card)->object());
    Press("Battle_Deck/BtnConfirm");
    app.SavePicture("ticket_shortcut");
    // Confirming the choice only opens the popup of the ticket. A callback here would end the
    // mission before the ticket was used.
    EXPECT_FALSE(isRaised);
    Press("Popup_Growup/BtnUse");
    EXPECT_TRUE(app.WaitUntil([&] { return isRaised; }));
    EXPECT_EQ(hero->level(), ticket->effectValue);
}
