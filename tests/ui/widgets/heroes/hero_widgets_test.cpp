/*
 * Tests the widgets that show a hero: runes, equipment, passives, rewards, figures and the marks
 * of leaders and places. The fixture gives a known player two heroes, one with equipment and a
 * rune and one without, and the tests make widgets from prefabs and compare the names of sprites,
 * texts and clips. Changes arrive through player.Take; some widgets follow them on their own,
 * while EquipUI is handed the hero again. Several tests also save pictures for a person to look
 * at, which the assertions don't judge.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "core/looks/kit2d_sprite_animator.h"
#include "core/looks/prefabs_lib.h"
#include "core/scene_util.h"
#include "data/tables/conditions.h"
#include "data/tables/passives.h"
#include "data/tables/runes.h"
#include "engine/widgets/button.h"
#include "engine/widgets/sprite.h"
#include "player/goods/user_items.h"
#include "player/goods/user_treasures.h"
#include "player/land/user_towns.h"
#include "player/units/user_units.h"
#include "support/known_player.h"
#include "ui/construction.h"
#include "ui/popups/get_unit_popup.h"
#include "ui/popups/popup_get_reward.h"
#include "ui/widgets/goods/reward_item_ui.h"
#include "ui/widgets/goods/rune_ui.h"
#include "ui/widgets/goods/top_goods_info.h"
#include "ui/widgets/heroes/equip_ui.h"
#include "ui/widgets/heroes/hero_figure.h"
#include "ui/widgets/heroes/leader_effects.h"
#include "ui/widgets/heroes/special_state_ui.h"
#include "ui/widgets/heroes/stat_meters.h"
#include "ui/widgets/heroes/unit_common_profile.h"
#include "ui/widgets/place_marks.h"
#include "ui/widgets/scenario_ui.h"

namespace {

struct HeroWidgets : testing::Test {
    HeroWidgets() {
        player.app.MakeUIRoot();
        // Hero 1 has 3010013 and 3010092 as gear, item 13 as weapon treasure, no armor treasure,
        // and rune 13000003 in slot_1. Hero 2 has none of these. The tests below depend on exactly
        // these gaps.
        player.Take(R"({"user":{"user_id":7,"gold":1200,"silver":8000,"food":500,"stamp":30,"fame":7},
            "items":{"upserted":[{"srl":13,"item_id":3020001},{"srl":14,"item_id":3020005}]},
            "runeItems":{"upserted":[{"srl":1,"item_id":13000002,"amount":3,"passive":13010001}]},
            "runeSlots":{"upserted":[{"srl":1,"user_id":7,"unit_id":1100001,"slot_1":13000003,"slot_1_passive":13010002}]},
            "units":{"upserted":[{"srl":1,"user_id":7,"unit_id":1100001,"weapon":3010013,"armor":3010092,"weapon_tr":"13"},
                                 {"srl":2,"user_id":7,"unit_id":1100004,"exp":500,"job_level":1}]}})");
    }
    template <class T>
    T& Make(std::string_view path) {
        engine::Object* const object =
            Util::InstantiateOnUIRoot(PrefabsLib::GetPrefab("Prefabs/" + std::string(path)));
        player.app.Step();
        // With true the search also finds a T on an inactive object, which matters for widgets
        // that start hidden.
        return *object->GetInChildren<T>(true);
    }
    // The look of a widget's part: its text or its picture; "-" when it is hidden.
    static std::string Look(const engine::Component& widget, std::string_view path) {
        const engine::Object* const part = widget.object().Find(path);
        // A path that doesn't exist also gives "-", so a mistyped path looks like a hidden part.
        // An active part must have a Label or a Sprite, as one of them is read.
        if (!part || !part->IsActive()) return "-";
        const auto* const label = part->Get<engine::Label>();
        return label ? label->text() : part->Get<engine::Sprite>()->sprite();
    }
    auto Hero(std::uint64_t srl) { return (*player.mine.units)[srl]; }

    KnownPlayer player;
};

}  // namespace

TEST_F(HeroWidgets, ARuneTellsWhatItRaises) {
    RuneUI& icon = Make<RuneUI>("instance/inst_rune");
    const auto look = [&] {
        return Look(icon, "iconFrame") + ' ' + Look(icon, "desc") + ' ' + Look(icon, "WearNow/Label");
    };
    // Rune 13000002 lights star 2 but not star 3. The update below names only srl and amount, and
    // the icon must show the new amount without another SetUserRune.
    icon.SetUserRune((*player.mine.userRuneItems)[1]);
    EXPECT_EQ(look(), "itembox_Str_n x3 -");
    player.Take(R"({"runeItems":{"upserted":[{"srl":1,"amount":2}]}})");
    EXPECT_EQ(look(), "itembox_Str_n x2 -");
    EXPECT_TRUE(icon.object().Find("Star/2")->IsActive());
    EXPECT_FALSE(icon.object().Find("Star/3")->IsActive());

    // Set before SetUserRune, so the icon is drawn with the badge. The two spaces in the expected
    // look mean that desc is visible but empty; if hidden it would give "-".
    icon.wearing = true;
    icon.SetUserRune(player.mine.userRuneSlots->GroupByUnitId(1100001)->at(0), 1);
    EXPECT_EQ(look(), "itembox_Str_n  착용중");
    EXPECT_EQ(icon.runePd()->tier, 3);
    // A 0 in slot_1 means that the slot is empty. The icon follows this by itself, dropping both
    // its rune and its colored frame.
    player.Take(R"({"runeSlots":{"upserted":[{"srl":1,"slot_1":0}]}})");
    EXPECT_FALSE(icon.runePd()) << "the rune was taken off";
    EXPECT_EQ(Look(icon, "iconFrame"), "itembox_None_n");

    icon.wearing = false;
    icon.SetReward({.type = RewardInfo::Type::Rune, .id = 13000001, .passiveId = 13010001}, false);
    EXPECT_EQ(icon.runePassivePd()->id, 13010001);
    EXPECT_EQ(Look(icon, "Star/1"), "-");
    // A reward of another type is ignored: the rune 13000001 from the call before stays.
    icon.SetReward({.type = RewardInfo::Type::Item, .id = 1}, true);
    EXPECT_EQ(icon.runePd()->id, 13000001);
    icon.SetIsSelected(true);
    EXPECT_EQ(Look(icon, "iconFrame"), "itembox_Str_o");
    // Fields alone don't redraw the icon, so UpdateUI has to follow. The icon is still selected,
    // but _noitem wins over _o.
    icon.isDim = icon.isNone = true;
    icon.UpdateUI();
    EXPECT_EQ(Look(icon, "iconFrame"), "itembox_Str_noitem");
}

TEST_F(HeroWidgets, EquipmentFollowsTheHero) {
    EquipUI& equip = Make<EquipUI>("UI/Equip");
    equip.SetUserUnit(Hero(1));
    EXPECT_EQ(equip.weaponUI()->userItem()->id, 3010013);
    EXPECT_EQ(Look(*equip.weaponUI(), "desc"), "LV.1");
    EXPECT_EQ(equip.GetItemUIByType(EnumData::ItemSlotType::ARMOR_TREASURE), equip.armorUI());
    // A slot type that EquipUI has no icon for gives null, so callers must check the result.
    EXPECT_FALSE(equip.GetItemUIByType(EnumData::ItemSlotType::GOODS));
    const auto isPutOn = [&](const ItemUI* icon) {
        return icon->object().Find("iconFrame/itemEquipFx") != nullptr;
    };
    EXPECT_FALSE(isPutOn(equip.weaponUI()));
    // Only the weapon changes, so only its icon may flicker. The first SetUserUnit put gear into
    // empty icons and caused no effect, as checked above.
    player.Take(R"({"units":{"upserted":[{"srl":1,"weapon":3010014}]}})");
    equip.SetUserUnit(Hero(1));
    EXPECT_TRUE(isPutOn(equip.weaponUI()));
    EXPECT_FALSE(isPutOn(equip.armorUI()));

    // The same two icons now show treasures: srl 13 as the weapon and none as the armor. The empty
    // one must still count as a treasure place.
    equip.SetUserUnitForTresureEquip(Hero(1));
    EXPECT_EQ(equip.weaponUI()->userItem()->srl, 13u);
    EXPECT_FALSE(equip.armorUI()->userItem());
    EXPECT_TRUE(equip.armorUI()->isTreasure());
    // The set replaces what the hero wears instead of adding to it. It names only armor 14, so the
    // weapon icon becomes empty although hero 1 wears 13.
    UserTreasureQuickSlot set;
    set.armor = 14;
    equip.SetUserQuickSlotForTreasureEquip(Hero(1), &set);
    EXPECT_EQ(equip.armorUI()->userItem()->srl, 14u);
    EXPECT_FALSE(equip.weaponUI()->userItem());
    equip.SetUserUnit(nullptr);
    EXPECT_FALSE(equip.armorUI()->userItem());
}

TEST_F(HeroWidgets, ARewardHasTheIconOfItsKind) {
    auto& place = Make<RewardItemUI>("UI/Reward");
    const auto kinds = [&] {
        std::string shown;
        const engine::Object& parent = *place.object().Find("reward");
        // Hidden children are left out of the names but stay in the count, which tells whether an
        // icon was hidden or a new one was made.
        for (int i = 0; i < parent.childCount(); ++i)
            if (parent.Child(i)->IsActive()) shown += parent.Child(i)->name();
        return shown + ' ' + std::to_string(parent.childCount());
    };
    using enum RewardInfo::Type;
    place.SetRewardInfo({.type = Rune, .id = 13000001});
    EXPECT_EQ(kinds(), "inst_rune 1");
    int taps = 0;
    place.SetRewardInfo({.type = Item, .id = 3000396, .count = 2}, [&](RewardItemUI&) { ++taps; });
    EXPECT_EQ(kinds(), "inst_item 2");
    player.app.Tap(*place.object().Find("reward/inst_item/Item/iconFrame"));
    EXPECT_EQ(taps, 1);
    // The count stays at 2, as the hidden rune icon is shown again. If each call made a new icon,
    // it would be 3.
    place.SetRewardInfo({.type = Rune, .id = 13000001});
    EXPECT_EQ(kinds(), "inst_rune 2");

    auto& onTheWay = Make<ExploitRewardUI>("UI/ExploitReward");
    // The text "none" must not keep the item from showing its own picture, and true switches the
    // effect on.
    onTheWay.UpdateUI(3000396, "none", true);
    EXPECT_TRUE(onTheWay.object().Find("Item/iconFrame/icon")->Get<engine::TextureView>()->texture())
        << "the item has a picture of its own";
    EXPECT_TRUE(onTheWay.object().Find("effect")->IsActive());
}

TEST_F(HeroWidgets, PassivesAndConditionsAreShownInSquares) {
    auto& passive = Make<PassiveUI>("instance/inst_passive");
    int taps = 0;
    passive.OnClickCallback = [&](SpecialStateUI&) { ++taps; };
    // Without a passive the square ignores taps. The same tap counts once a passive has been set.
    passive.SetPassive(nullptr, 0);
    player.app.Tap(*passive.object().Find("Slot"));
    EXPECT_EQ(taps, 0);
    passive.SetPassive(Rows<Passive>()[2200044], -3);
    player.app.Tap(*passive.object().Find("Slot"));
    EXPECT_EQ(taps, 1);
    EXPECT_TRUE(passive.object().Find("Slot/bg")->Get<engine::Sprite>()->frame());
    // None of these settings is taken back, so the checks also show which one wins: treasure over
    // minus, disabled over treasure, and none over disabled.
    passive.SetShowMinusVal(true);
    EXPECT_EQ(Look(passive, "Slot"), "PassiveStateFrame01_n");
    passive.SetIsTreasurePassive(true);
    EXPECT_EQ(Look(passive, "Slot"), "itembox_treasure_n");
    passive.SetButtonEnable(false);
    EXPECT_EQ(Look(passive, "Slot"), "itembox_d");
    player.app.Tap(*passive.object().Find("Slot"));
    EXPECT_EQ(taps, 1);
    passive.SetIsNone(true);
    EXPECT_EQ(Look(passive, "Slot"), "itembox_n_noitem");

    auto& condition = Make<ConditionUI>("instance/inst_condition");
    condition.SetCondition(Rows<Condition>()[2100001]);
    EXPECT_TRUE(condition.object().Find("Slot/bg")->Get<engine::Sprite>()->frame());

    auto& enhance = Make<EnhancePassiveUI>("instance/inst_enhance_passive");
    enhance.UpdateWithPassiveListId(2300003);
    EXPECT_NE(Look(enhance, "iconFrame/icon"), "-");
    // An id of 0 stands for no passive and brings up the Dim part.
    enhance.UpdateWithPassiveListId(0);
    EXPECT_NE(Look(enhance, "Dim"), "-");
}

TEST_F(HeroWidgets, NewsOfHeroesWaitForTheServer) {
    auto& news = Make<GetUnitPopup>("Popup/ResurrectionUnit");
    news.Reset();
    EXPECT_EQ(Look(news, "BtmConfirm/Label"), "처리중");
    // One hero comes by unit id alone, the other from the player's own units. The grid keeps the
    // order of the calls, so Child(1) is the second hero.
    news.AddUnit(1100002);
    news.AddUnitFromMine(1100004);
    EXPECT_EQ(news.GetGridCount(), 2);
    EXPECT_EQ(news.object().Find("GridUnits")->Child(1)->GetInChildren<UnitCommonProfile>()->unitId(),
              1100004);
    news.Show();
    player.app.Step();
    player.app.Tap(*news.object().Find("BtmConfirm"));
    player.app.Step();
    // The search includes inactive objects, so the popup must be destroyed and not just hidden.
    // From here on news refers to an object that is gone and must not be used.
    EXPECT_FALSE(player.app.stage().FindComponent<GetUnitPopup>(true));
}

// The widgets of heroes in pictures: have a look at them when you change one.
TEST_F(HeroWidgets, StandTogether) {
    engine::LogCapture log;
    auto& window = Make<engine::Sprite>("UI/Frame");
    window.SetSize({1270, 640});
    const auto place = [&](engine::Component& widget, engine::Vec2 at) {
        // The component may sit below the root of its prefab, so the whole instance is moved into
        // the window. Positions are then relative to the window. Call this once per widget, or the
        // climb ends at the window itself.
        engine::Object* shown = &widget.object();
        while (shown->parent() != Util::GetUIRoot()) shown = shown->parent();
        shown->SetParent(&window.object());
        shown->SetLocalPosition(engine::Vec3(at));
    };
    Make<TopGoodsInfo>("UI/TopGoodsInfo");

    auto& profile = Make<UnitCommonProfile>("instance/inst_profile");
    profile.UpdateUI(*Hero(2));
    place(profile, {-520, 130});
    auto& equip = Make<EquipUI>("UI/Equip");
    equip.SetUserUnit(Hero(1));
    place(equip, {-250, 190});
    // A second EquipUI shows the same hero's treasures, so both modes stand one above the other in
    // the picture.
    auto& treasures = Make<EquipUI>("UI/Equip");
    treasures.SetUserUnitForTresureEquip(Hero(1));
    place(treasures, {-250, 90});
    auto& troops = Make<TroopsStatMeter>("UI/TroopsStatMeter");
    troops.SetUserUnitStat(*Hero(1));
    place(troops, {170, 130});
    auto& points = Make<UnitStatMeter>("UI/UnitStatMeter");
    points.SetUserUnit(Hero(2).get());
    place(points, {170, -60});
    auto& stats = Make<GeneralStatMeter>("UI/GeneralStatMeter");
    // The second list mixes gains, a loss and zeros, so that each case can be seen in the picture.
    stats.SetStats(Hero(1)->generalStat(), {20, -15, 0, 5, 0});
    place(stats, {170, -220});
    for (int i = 0; i < 4; ++i) {
        auto& icon = Make<RuneUI>("instance/inst_rune");
        // The offset comes to 7 * i, so the rows are 0, 7, 14 and 21. The passives below use rows
        // 4, 7, 10 and 13, the conditions 0, 5, 10 and 15; the tables must be at least that long.
        icon.SetRune(Rows<Rune>().begin() + i * 6 + i, true);
        place(icon, {-550 + 100.0f * static_cast<float>(i), -60});
        auto& passive = Make<PassiveUI>("instance/inst_passive");
        passive.SetPassive(Rows<Passive>().begin() + 4 + i * 3, 1);
        place(passive, {-560 + 66.0f * static_cast<float>(i), -150});
        auto& condition = Make<ConditionUI>("instance/inst_condition");
        condition.SetCondition(Rows<Condition>().begin() + i * 5);
        place(condition, {-280 + 66.0f * static_cast<float>(i), -150});
    }
    auto& tile = Make<ScenarioUI>("UI/ScenarioTile");
    tile.UpdateUI(4110001, EnumData::ScenarioModeLevel::Normal);
    place(tile, {510, 140});
    player.app.Step(40);
    player.app.SavePicture("hero_widgets");

    // One reward of each of four kinds, so that the popup has to mix different icons in one list.
    PopupGetReward::Show(
        {{.type = RewardInfo::Type::Good, .id = 5, .count = 300},
         {.type = RewardInfo::Type::Item, .id = 3000396, .count = 4},
         {.type = RewardInfo::Type::Unit, .id = 1100006, .count = 1},
         {.type = RewardInfo::Type::Rune, .id = 13000004, .count = 1, .passiveId = 13010001}});
    player.app.Step(20);
    player.app.SavePicture("rewards");
    // Messages that start with "not built yet" are accepted here, and any other line fails the
    // test. An empty log passes as well.
    EXPECT_THAT(log.lines(), testing::Each(testing::Pair(testing::_, testing::StartsWith("not built yet"))));
}

TEST_F(HeroWidgets, AHeroStandsOnAnyScreen) {
    using enum Zorvik::UnitDirection;
    engine::Object& window = *Util::InstantiateOnUIRoot(PrefabsLib::GetPrefab("Prefabs/UI/Window"));
    // The look is passed by value, so the loop below can change its own copy without touching
    // figures made earlier.
    const auto show = [&](UnitLook look, float x, float y, float size) -> HeroFigure& {
        HeroFigure& figure = *HeroFigure::Create(look, &window, size);
        figure.object().SetLocalPosition({x, y});
        return figure;
    };
    UnitLook look = LookOf(*Hero(1));
    HeroFigure& figure = show(look, -400, 0, 240);
    const auto clip = [&] { return figure.object().Get<kit2dSpriteAnimator>()->CurrentClip()->name; };
    EXPECT_EQ(clip(), "Ready_F");
    // There is no separate clip for the right: the left one is played and mirrored with flipX.
    figure.Play("Attack", right);
    EXPECT_EQ(clip(), "Attack_L");
    EXPECT_TRUE(figure.object().Get<engine::SpriteRenderer>()->flipX);
    // An action without a clip falls back to Ready, but still turns to the direction asked for.
    figure.Play("Dancing", left);
    EXPECT_EQ(clip(), "Ready_L");

    float x = -200;
    for (const auto direction : {front, left, back, right}) {
        look.faceDirection = direction;
        // The cast reuses the number of the direction, just to give each column a different side.
        look.unitSide = static_cast<Zorvik::UnitSide>(direction);
        // x grows inside the call, so the columns stand at -100, 0, 100 and 200. The second row
        // reads the x already raised and lines up below.
        show(look, x += 100, 60, 96);
        show(LookOf(*Hero(2)), x, -80, 96).Play("Cast", direction);
    }
    player.app.Step(20);
    player.app.SavePicture("hero_figures");
}

TEST_F(HeroWidgets, PlacesAndLeadersHaveTheirMarks) {
    player.Take(R"({"towns":{"upserted":[{"srl":1,"user_id":7,"town_id":4500001,"owner":7}]}})");
    // Unlike place in the picture test, this moves the object of the component itself and leaves
    // its parent as it is.
    const auto put = [&](engine::Component& mark, float x, float y) {
        mark.object().SetLocalPosition({x, y});
    };
    auto& lord = Make<LordEffectUI>("UI/LordEffect");
    auto& mayor = Make<MayorEffectUI>("UI/MayorEffect");
    auto& idle = Make<MayorEffectUI>("UI/MayorEffect");
    // Until a hero is set, the mark shows a placeholder picture.
    EXPECT_EQ(Look(lord, "Icon"), "LordEffect_q");
    lord.SetLordEffect(Hero(1));
    mayor.SetMayorEffect(Hero(1), (*player.mine.towns)[4500001]);
    idle.SetMayorEffect(Hero(1), nullptr);
    EXPECT_EQ(Look(lord, "Icon") + ' ' + Look(lord, "Level"), "lord_1 LV.1");
    const auto isGrey = [](const MayorEffectUI& mark) {
        // A default Color stands for an untinted sprite, so any other tint counts as grey.
        return mark.object().Find("Icon")->Get<engine::Sprite>()->color() != engine::Color{};
    };
    EXPECT_FALSE(isGrey(mayor));
    EXPECT_TRUE(isGrey(idle)) << "the hero has no town";
    put(lord, -300, 150), put(mayor, -200, 150), put(idle, -100, 150);

    auto& state = Make<StateConditionUI>("UI/StateCondition");
    state.SetStateCondition(nullptr);
    EXPECT_TRUE(state.object().Find("unaffected")->IsActive());
    put(state, 0, 150), put(Make<NationFlagUI>("UI/NationFlag"), 80, 150);

    const int level = player.mine.info->level();
    // Three labels, five levels below the player, equal and five above, stand at x -100, 0 and
    // 100. Their colors are compared with GetLevelColor for the same level.
    for (int above = -5; above <= 5; above += 5) {
        auto& label = Make<CustomPlaceLabel>("UI/PlaceLabel");
        label.object().SetName("Value");
        label.SetText(std::to_string(level + above));
        EXPECT_EQ(label.object().Get<engine::TextMesh>()->style.color,
                  CustomPlaceLabel::GetLevelColor(level + above));
        label.object().SetLocalScale({100, 100});
        put(label, static_cast<float>(above) * 20, 0);
    }
    // The parentheses around Color are needed: the preprocessor doesn't group by braces and would
    // split the macro's arguments at the commas.
    EXPECT_EQ(CustomPlaceLabel::GetLevelColor(level), (engine::Color{1, 0.831f, 0}));
    player.app.Step(2);
    player.app.SavePicture("place_marks");
    player.app.Tap(lord.object());
    // The tooltip is looked up by its name directly below the UI root, after ten steps in which it
    // can appear.
    player.app.Step(10);
    EXPECT_TRUE(player.app.stage().Find("UI Root/Tooltip_LordEffect"));
    player.app.SavePicture("lord_effect");
}
