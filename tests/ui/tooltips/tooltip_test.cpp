/*
 * Checks the tooltips built by TooltipContentsGenerator: their texts, height and buttons, and what
 * is sent to the server when a button is tapped. Most tests go through Open, which shows a prefab,
 * fills it from a TooltipSubject and steps the application once. The subject decides what is
 * offered: an id alone gives a description, while the player's own hero and item add actions.
 * Requests are read from player.heard and answered from player.replies, so a reply has to be set
 * before the tap that asks for it.
 */
#include "ui/tooltips/tooltip.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "core/looks/prefabs_lib.h"
#include "core/scene_util.h"
#include "data/tables/runes.h"
#include "engine/objects/stage.h"
#include "engine/widgets/button.h"
#include "engine/widgets/sprite.h"
#include "net/server_time.h"
#include "player/contests/user_arena_units.h"
#include "player/goods/user_items.h"
#include "player/units/user_units.h"
#include "support/logged_in_player.h"
#include "ui/construction.h"
#include "ui/popups/consuming_popups.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/tooltips/icon_tooltips.h"
#include "ui/ui_label_localized.h"
#include "ui/widgets/buttons/button_dim.h"
#include "ui/widgets/goods/item_ui.h"

using testing::ElementsAre;
using testing::HasSubstr;
using Type = TooltipSubject::Type;

namespace {

// The item_id of the piece with srl 13, which hero 1 wears.
constexpr int treasure = 3020001;

// Hero 1 wears item 13, as weapon_tr holds the item's srl; hero 2 wears nothing. The tests on
// wearing, changing and taking off rest on this difference.
struct Tooltips : testing::Test {
    Tooltips() {
        player.app.MakeUIRoot();
        player.Take(R"({"user":{"user_id":7},
            "items":{"upserted":[{"srl":13,"item_id":3020001}, {"srl":14,"item_id":3020008}]},
            "units":{"upserted":[{"srl":1,"user_id":7,"unit_id":1100001,"weapon_tr":"13"},
                                 {"srl":2,"user_id":7,"unit_id":1100004}]}})");
    }
    // Shows the tooltip, fills it and then steps once, so that callers see it after a frame has
    // passed. The reference is good until the tooltip closes; tests that wait for the closing hold
    // an engine::Ref instead.
    TooltipContentsGenerator& Open(const engine::Object* prefab, const TooltipSubject& subject) {
        TooltipContentsGenerator& tooltip = *Util::ShowTooltip(prefab);
        tooltip.UpdateTooltip(subject);
        player.app.Step();
        return tooltip;
    }
    // The texts of all visible labels with that name.
    static std::vector<std::string> TextsOf(const engine::Component& tooltip, std::string_view name) {
        std::vector<std::string> texts;
        for (const auto* const label : tooltip.object().GetAllInChildren<UILabelLocalized>())
            if (label->object().name() == name) texts.push_back(label->text());
        return texts;
    }
    // Looks below Contents/Tail alone, so buttons elsewhere in the tooltip, such as the lock of a
    // treasure, are not listed. Each name is followed by a space.
    std::string ButtonsOf(const engine::Component& tooltip) const {
        std::string buttons;
        for (const auto* const button :
             tooltip.object().Find("Contents/Tail")->GetAllInChildren<engine::Button>())
            buttons += button->object().name() + ' ';
        return buttons;
    }
    // Takes the srl of the player's own piece, such as 13, not an item_id such as 3020001. The
    // same goes for Hero.
    auto Item(std::uint64_t srl) { return (*player.mine.items)[srl]; }
    auto Hero(std::uint64_t srl) { return (*player.mine.units)[srl]; }

    LoggedInPlayer player;
};

}  // namespace

TEST_F(Tooltips, ShowEverySpecialActionOfAnItem) {
    // Passives and their values are paired by position: 2200044 goes with 8 and 2200045 with 5.
    // The 0 between them is an empty place that must give no line, yet must not shift the values
    // after it. Each value replaces {0} in the passive's desc, so "+{0}%" becomes "+8%".
    const SampleData data{
        {"Items",
         "id:int\tslot:int\titemType:int\tpassive:ints\tpassiveVal:ints\tunitId:int\tunitLv:int\n"
         "1\t1\t1\t2200044,0,2200045\t8,0,5\t\t\n"
         "2\t1\t1\t2200009\t4\t1100001\t200"},
        {"Passives",
         "name:text\tid:int\ttype:int\tdesc:text\n"
         "A\t2200044\t0\t+{0}%\nB\t2200045\t1\t-{0}%\nC\t2200009\t0\t{0}"}};
    auto& tooltip = Open(PrefabsLib::itemTooltip(), {.type = Type::Item, .id = 1});
    EXPECT_THAT(TextsOf(tooltip, "SPName"), ElementsAre("A", "B"));
    EXPECT_THAT(TextsOf(tooltip, "Desc"), ElementsAre("+8%", "-5%"));

    // The same tooltip is filled again, without a step before the check, so the lines of item 1
    // have to be out of sight as soon as UpdateTooltip returns.
    tooltip.UpdateTooltip({.type = Type::Item, .id = 2});
    EXPECT_THAT(TextsOf(tooltip, "SPName"), ElementsAre("C")) << "the other item's passives are gone";
}

TEST_F(Tooltips, AreAsHighAsWhatTheyTell) {
    const auto heightOf = [](const TooltipContentsGenerator& tooltip) {
        return Util::GetSpecificComponent<engine::Sprite>(&tooltip.object(), "BG")->height();
    };
    auto& tooltip = Open(PrefabsLib::itemTooltip(), {.type = Type::Item, .id = treasure});
    const float whole = heightOf(tooltip);
    // The background is placed by its top edge, so half the height puts its middle at 0. The half
    // is cut to a whole number: a height of 301 would give 150.
    EXPECT_EQ(tooltip.object().Find("BG")->localPosition().y, std::trunc(whole / 2))
        << "the tooltip's middle stays in place";
    tooltip.UpdateTooltip({.type = Type::Item, .id = 3000396});
    player.app.Step();
    EXPECT_LT(heightOf(tooltip), whole) << "the item has neither stats nor classes";

    std::string lines;
    // Forty lines are meant to need more than the 720 units of the screen's height, so the limit
    // itself is put to the test.
    for (int i = 0; i < 40; ++i) lines += "line\n";
    tooltip.UpdateTooltip({.type = Type::Item, .id = 3000396, .origin = lines});
    player.app.Step();
    EXPECT_LE(heightOf(tooltip), 720) << "the tooltip scrolls the rest";
}

TEST_F(Tooltips, OfferWhatCanBeDoneWithAnItem) {
    // Closes each tooltip before returning, so the next subject starts with a new one. The
    // subjects leave out the type and rely on the default of TooltipSubject.
    const auto buttonsFor = [&](const TooltipSubject& subject) {
        auto& tooltip = Open(PrefabsLib::itemTooltip(), subject);
        const std::string buttons = ButtonsOf(tooltip);
        tooltip.ClosePanel();
        return buttons;
    };
    EXPECT_EQ(buttonsFor({.id = treasure}), "BtnObtainInfo ");
    // Hero 1 wears item 13, so it can be taken off or changed; hero 2 below doesn't, and is
    // offered to wear it instead.
    EXPECT_EQ(buttonsFor({.id = treasure, .userUnit = Hero(1), .userItem = Item(13)}),
              "BtnClear BtnChange BtnObtainInfo ");
    EXPECT_EQ(buttonsFor({.id = treasure, .userUnit = Hero(2), .userItem = Item(13)}),
              "BtnWear BtnObtainInfo ");
    // A newly made UserUnit is not among the player's units, so the actions that would change a
    // hero are left out although the item is the player's own.
    EXPECT_EQ(buttonsFor({.id = treasure, .userUnit = std::make_shared<UserUnit>(), .userItem = Item(13)}),
              "BtnObtainInfo ")
        << "the hero is another player's";
}

TEST_F(Tooltips, LieOverThePopupThatOpensThem) {
    constexpr auto grade = DepthManager::Grade::Urgent4th;
    // The tooltip is not told a grade. It has to take over that of the open popup, or it would lie
    // behind it.
    PanelPopup1BtnConfirm::ShowPopup("", "", {.depthGrade = grade});
    EXPECT_EQ(Open(PrefabsLib::itemTooltip(), {.id = treasure}).DepthGrade, grade);
}

TEST_F(Tooltips, TakeItemsOff) {
    const TooltipSubject subject{.id = treasure, .userUnit = Hero(1), .userItem = Item(13)};
    // An engine::Ref turns empty once its object is destroyed, which is how the test sees the
    // tooltip close. A plain reference would dangle here.
    const engine::Ref tooltip = &Open(PrefabsLib::itemTooltip(), subject);
    player.app.Tap("BtnClear");
    EXPECT_TRUE(player.app.StepUntil([&] { return !tooltip; }));
    // Taking off is sent as a request for hero 1 with itemSrl 0, that is, with no item for the
    // slot.
    EXPECT_THAT(player.heard.at(0), HasSubstr(R"("unitSrl":1,"slotType":4,"itemSrl":0,"prevUnitSrl":0)"));

    player.replies["/item/EquipItem"] = R"({"success":false})";
    const engine::Ref other = &Open(PrefabsLib::itemTooltip(), subject);
    player.app.Tap("BtnClear");
    // The tooltip is expected to stay, so the wait would not end by itself; 50 steps bound it.
    EXPECT_FALSE(player.app.StepUntil([&] { return !other; }, 50))
        << "the tooltip stays while the hero wears the item";
}

TEST_F(Tooltips, LockTreasures) {
    auto& tooltip = Open(PrefabsLib::itemTooltip(), {.id = treasure, .userItem = Item(13)});
    // The lock is no child of the icon but is found from two levels above it. Moving either of
    // them in the prefab breaks this lookup.
    const engine::Object& lock =
        *tooltip.object().GetInChildren<ItemUI>()->object().parent()->parent()->Find("BtnTreasureLock");
    // The reply brings the item back with locked set to 1. The picture is expected to change
    // through this data, not through the tap alone.
    player.replies["/item/lock"] =
        R"({"success":true,"packet":{"myData":{"items":{"upserted":[{"srl":13,"item_id":3020001,"locked":1}]}}}})";
    player.app.Tap(lock);
    EXPECT_TRUE(player.app.StepUntil([&] { return lock.Find("Lock")->IsActive(); }))
        << "the lock follows the reply";
    EXPECT_THAT(player.heard.at(0), HasSubstr(R"("itemSrl":13,"locked":1)"));

    // Emptied so that the first request heard below is the one for unlocking, and so that an early
    // request would show up.
    player.heard.clear();
    player.app.Step(200);
    player.app.Tap(lock);
    player.app.Step(20);
    EXPECT_TRUE(player.heard.empty()) << "unlocking asks first";
    // The request may leave after this answer and not before: locking is sent at once, unlocking
    // waits for a yes.
    player.app.Tap("btn_yes");
    EXPECT_TRUE(player.app.StepUntil([&] { return !player.heard.empty(); }));
    EXPECT_THAT(player.heard.at(0), HasSubstr(R"("locked":0)"));
}

TEST_F(Tooltips, LetTheLordUseItsEffectOnceItHasRested) {
    player.Take(R"({"user":{"user_id":7,"silver":5000}})");
    // Sets the server's clock to a known time, so that Now() below doesn't depend on the day the
    // test runs.
    ServerTime::Set(*DateTime::Parse("2024-05-01 12:00:00"));
    TooltipContentsGenerator* tooltip = Util::ShowTooltip(PrefabsLib::lordEffectTooltip());
    tooltip->UpdateLordEffect(Hero(1));
    player.app.Step();
    EXPECT_EQ(ButtonsOf(*tooltip), "");
    // Without the second argument the tooltip merely describes the effect; with true it also
    // offers its use.
    tooltip->UpdateLordEffect(Hero(1), true);
    // An effect begun just now is still resting, so the button is dimmed. The tooltip is not
    // filled again after this change or the next one, so it has to notice the time by itself
    // during a step.
    player.mine.info->lordEffectBegin = ServerTime::Now();
    player.app.Step();
    EXPECT_TRUE(tooltip->object().GetInChildren<ButtonDim>());
    // The earliest possible time means that the rest is long over.
    player.mine.info->lordEffectBegin = DateTime::MinValue;
    player.app.Step();
    EXPECT_FALSE(tooltip->object().GetInChildren<ButtonDim>());

    const engine::Ref open = tooltip;
    player.app.Tap("BtnUse");
    // Gives the popup that asks about the cost time to open before it is answered.
    player.app.Step(20);
    ConsumingGoodsPopupController::ClickYes();
    EXPECT_TRUE(player.app.StepUntil([&] { return !open; }));
    EXPECT_THAT(player.heard.at(0), testing::StartsWith("/user/useLordEffect"));
}

TEST_F(Tooltips, ExplainTheirSubject) {
    // Each case names the prefab that fits its subject's type. The name has to contain the given
    // text, whereas the explanation has to match as a whole. The two base stats differ in sign: 5
    // is written as +5, and -3 keeps its own minus without a plus before it.
    const struct {
        const engine::Object* prefab;
        TooltipSubject subject;
        const char* name;
        const char* text;
    } cases[] = {
        {PrefabsLib::passiveTooltip(), {.type = Type::BaseStat, .id = 1, .amount = 5}, "방어력", "방어력 +5"},
        {PrefabsLib::passiveTooltip(),
         {.type = Type::BaseStat, .id = 1, .amount = -3},
         "방어력",
         "방어력 -3"},
        {PrefabsLib::passiveTooltip(),
         {.type = Type::Passive, .id = 2200091, .passive = {.passiveId = 2200091, .val = 3000396}},
         "도구 자동 사용",
         "위급할 때 작은 회복약을 씁니다."},
        {PrefabsLib::lordEffectTooltip(),
         {.type = Type::LordEffect, .id = 2610001, .userUnit = Hero(1)},
         "너그러운 다스림",
         "모든 영지의 수확이 5% 늘어납니다."},
        {PrefabsLib::runeTooltip(),
         {.type = Type::Rune, .id = 13000012, .runePassive = Rows<RunePassive>()[13010002]},
         "푸른 방어 보패",
         "장수의 보패 자리에 끼웁니다."},
    };
    for (const auto& [prefab, subject, name, text] : cases) {
        auto& tooltip = Open(prefab, subject);
        EXPECT_THAT(TextsOf(tooltip, "Name"), ElementsAre(HasSubstr(name)));
        EXPECT_THAT(TextsOf(tooltip, "Explain"), ElementsAre(text));
        tooltip.ClosePanel();
    }
}

TEST_F(Tooltips, OpenFromTheIconsOfRewards) {
    auto* const icon = Util::InstantiateOnUIRoot(PrefabsLib::itemUI())->GetInChildren<ItemUI>();
    // The icon gets a reward and not a piece the player owns, which leads to the tooltip made for
    // rewards.
    icon->SetReward(RewardInfo::CreateItemInfo(treasure, 1));
    IconTooltip::Show(*icon);
    player.app.Step();
    EXPECT_TRUE(player.app.stage().Find("Tooltip_Item_Reward"));
}

TEST_F(Tooltips, ArenaPassivesCantReplaceLockedOnes) {
    // Passives 1 and 2 are free, 3 is locked.
    player.Take(
        R"({"userArenaPassives":{"upserted":[{"srl":1,"passive_id":16500001}, {"srl":2,"passive_id":16500002},
                                                     {"srl":3,"passive_id":16500003,"is_lock":1}]}})");
    const auto unit = std::make_shared<UserArenaUnit>();
    // Place 0 holds passive 1, place 1 holds the locked passive 3, and the 0 at place 2 means that
    // it is empty.
    unit->passives = {1, 3, 0};
    // Opens the tooltip of one passive for one place of the unit and tells which buttons can be
    // pressed. Both buttons are handed in each time, so their presence proves nothing and
    // IsEnabled is what counts.
    const auto canDo = [&](std::uint64_t shown, int place) {
        auto& tooltip =
            Open(PrefabsLib::passiveTooltip(), {.type = Type::ArenaPassive,
                                                .id = 2200044,
                                                .buttons = {{"BtnClear", {}}, {"BtnChange", {}}},
                                                .passive = {.passiveId = 2200044, .val = 10},
                                                .arenaPassive = (*player.mine.userArenaPassives)[shown],
                                                .arenaUnit = unit,
                                                .arenaPlace = place});
        std::string enabled;
        for (const auto* const button :
             tooltip.object().Find("Contents/Tail")->GetAllInChildren<engine::Button>())
            if (button->IsEnabled()) enabled += button->object().name() + ' ';
        tooltip.ClosePanel();
        return enabled;
    };
    EXPECT_EQ(canDo(1, 0), "BtnClear ") << "the passive is there already";
    EXPECT_EQ(canDo(2, 0), "BtnChange ");
    EXPECT_EQ(canDo(2, 2), "BtnChange ") << "the place is empty";
    EXPECT_EQ(canDo(2, 1), "") << "the passive there is locked";
    // Passive 3 is locked and sits at place 1, so it can neither be cleared nor be put in place 0.
    EXPECT_EQ(canDo(3, 0), "");
}
