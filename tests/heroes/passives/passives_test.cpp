// Heroes learn passives on the local game server, as the player sees it.
#include "data/tables/passives.h"
#include "engine/widgets/label.h"
#include "heroes/details/panel_unit_tree_info.h"
#include "heroes/passives/passive_rows.h"
#include "heroes/passives/popup_passive_equip.h"
#include "net/server_time.h"
#include "player/goods/goods.h"
#include "player/units/user_unit_passives.h"
#include "player/units/user_units.h"
#include "support/lord_at_home.h"

namespace {

struct Passives : LordAtHome {
    int Points() { return mine.userUnitPassiveInfo->current_point; }
    // The line of the page that shows this text.
    engine::Object* Line(const std::string& name) {
        // A line is either an effect with a name or the head of a group, so both labels are tried
        // and hidden ones ignored. The whole line is returned, so callers can find its buttons. It
        // is null when no line shows the text.
        const engine::Object& list = app.Get("UI Root/HeroInfo/Page/Below/Passive/List/Scroll View/Table");
        for (int i = 0; i < list.childCount(); ++i)
            for (const char* const label : {"Row/Name", "Group/Label"}) {
                engine::Object* const found = list.Child(i)->Find(label);
                if (found && found->IsActive() && found->Get<engine::Label>()->text() == name)
                    return list.Child(i);
            }
        return nullptr;
    }
    const UserUnits::Pointer hero = (*mine.units)[1];
};

}  // namespace

TEST_F(Passives, AreLearntForPointsAndForgottenAgain) {
    PanelUnitTreeInfo::ShowPopup(hero, {}, PanelUnitTreeInfo::UnitInfo::Passive);
    app.Step(30);
    app.SavePicture("passives");
    // The points are noted before anything is learnt, since the reset at the end has to restore
    // exactly this number.
    const int before = Points();
    Press(*Line("비활성 효과")->Find("Row/BtnPassiveChange"));
    ASSERT_TRUE(app.WaitUntil([&] { return app.stage().Find("UI Root/PassiveEquipPopup"); }));
    app.Step(30);
    app.SavePicture("passive_equip");
    const auto* const list =
        app.Get("UI Root/PassiveEquipPopup/LeftList/Scroll View/Grid").Get<UIReuseGrid>();
    Press(*list->CellOf(2));
    const std::string tail = "PassiveEquipPopup/Tooltip/Contents/Tail/PassiveEquipButtons/";
    Press(tail + "BtnChange");
    Answer("2btn/btn_yes");
    // Slot 0 of the hero holds 0 while it is empty, so any other value means that a passive was
    // learnt.
    ASSERT_TRUE(app.WaitUntil([&] { return hero->GetUnitPassive(0) != 0; }));
    app.Step(60);
    // The price is looked up for the passive that the hero really got, so the sum holds whichever
    // one stands in the list's third cell.
    const PassiveList& learnt = *Rows<PassiveList>()[hero->GetUnitPassive(0)];
    EXPECT_EQ(Points(), before - learnt.point);
    app.SavePicture("passives_learnt");

    // Folding a group leaves its head.
    Press(*Line("보물 효과")->Find("Group"));
    EXPECT_TRUE(Line("보물 효과"));
    Press("HeroInfo/Page/Below/Passive/ActivateEffectShow");
    app.SavePicture("passives_active");

    PopupPassiveEquip::Show(hero, 0);
    app.Step(20);
    // A new week begins while the player thinks about a paid reset: nothing is paid, as there are free ones.
    const auto setUsed = [&](int count) {
        mine.userUnitPassiveInfo->Deserialize(JsonObject(json::value{
            {"userUnitPassiveInfo",
             {{"reset_count", count}, {"reset_date", ServerTime::Now().ToString("yyyy-MM-dd HH:mm:ss")}}}}));
    };
    // With two resets used, BtnReset offers a paid one. The count drops to 0 while that question
    // is still open, so the press on its button meets a changed state and must neither cost gold
    // nor remove the passive.
    setUsed(2);
    Press(tail + "BtnReset");
    setUsed(0);
    const int gold = Util::GetOwnedGoods(EnumData::GoodsType::Gold);
    app.SavePicture("passives_paid_reset");
    Press("Common_popup_btn4/Bg/3btn/btn_3");
    EXPECT_TRUE(hero->GetUnitPassive(0) != 0 && Util::GetOwnedGoods(EnumData::GoodsType::Gold) == gold);
    app.Step(200);

    // Asked again, the popup now shows the plain question with two buttons, and the reset goes
    // through. All the points spent come back.
    Press(tail + "BtnReset");
    Answer("2btn/btn_yes");
    ASSERT_TRUE(app.WaitUntil([&] { return hero->GetUnitPassive(0) == 0; }));
    EXPECT_EQ(Points(), before);
    app.Step(60);
    app.SavePicture("passives_forgotten");
}

TEST_F(Passives, PointsAreBoughtForGold) {
    const int before = Points();
    PopupPassiveEquip::Show(hero, 0);
    app.Step(20);
    Press("PassiveEquipPopup/Tooltip/Contents/Tail/PassiveEquipButtons/BtnPurchase");
    app.SavePicture("passive_points");
    // One press on plus raises the amount from 1 to 2, hence the two points more at the end.
    Press("Common_popup_btn2/Bg/Slider/BtnControl/Btn_plus");
    Answer("2btn/btn_purchase");
    EXPECT_TRUE(app.WaitUntil([&] { return Points() == before + 2; }));
}

TEST_F(Passives, TheServerKeepsToTheRules) {
    // Sends requests straight to the server, past the panels and what they would allow, and is
    // true when the answer reports no success.
    const auto refuses = [&](const char* path, RequestArguments arguments) {
        return !Ask(path, std::move(arguments)).success();
    };
    EXPECT_TRUE(
        refuses("/unit/changePassive", {{"unitId", hero->id}, {"passiveListId", 2300001}, {"index", 4}}));
    EXPECT_TRUE(refuses("/unit/changePassive", {{"unitId", hero->id}, {"passiveListId", 1}, {"index", 1}}));
    EXPECT_TRUE(
        refuses("/unit/resetPassive", {{"unit_id", hero->id}, {"isFree", true}, {"useTicket", false}}));
    // A negative number must be refused, or a purchase of -5 points would turn the sum around.
    EXPECT_TRUE(refuses("/unit/purchasePassivePoint", {{"point", -5}}));
}
