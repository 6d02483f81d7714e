/*
 * Tries the popup in which heroes change clothes and the player's portrait gets its face. Each
 * test opens it for another purpose, waits for it, taps a choice and confirms through one shared
 * helper, whose condition says what must have changed. The tests build on the cells standing in
 * the same order as the data: clothes with the hero's own first, faces as in the sorted list.
 */
#include "heroes/looks/popup_skin_item_info.h"

#include <gmock/gmock.h>

#include "player/goods/user_items.h"
#include "player/units/user_units.h"
#include "world/entered_world_map.h"

using namespace engine;

namespace {

struct LooksTest : EnteredWorldMap {
    // Throws where other helpers assert, because ASSERT macros can't be used in a function that
    // returns a value. The popup counts as open only when input is open too.
    PopupSkinItemInfo* WaitForPopup() {
        if (!app.WaitUntil([&] { return Popup() && Util::GetInputState(); }))
            throw std::runtime_error("it doesn't open");
        app.Step(20);
        return Popup();
    }
    PopupSkinItemInfo* Popup() { return app.stage().FindComponent<PopupSkinItemInfo>(); }
    // Confirms the current choice and waits until isDone sees its effect. The popup must be open;
    // it is looked up anew, as it may have been closed and shown again.
    void Change(const std::function<bool()>& isDone) {
        ASSERT_TRUE(app.WaitUntil(Util::GetInputState));
        app.Tap(*Popup()->object().Find("Change"));
        ASSERT_TRUE(app.WaitUntil(isDone));
        app.Step(20);
    }
};

constexpr int hanGyeol = 1100001, robe = 3070001;

}  // namespace

TEST_F(LooksTest, HeroesPutOnOtherClothesAndTakeThemOff) {
    Enter("lord");
    const auto hero = player.units->GetUserUnitFromID(hanGyeol);
    ASSERT_TRUE(hero);
    PopupSkinItemInfo::ShowChangeUnitSkin(hanGyeol);
    WaitForPopup();
    app.SavePicture("looks_clothes");
    app.Tap(*app.stage().FindComponents<SkinItem>()[1]->object().Find("Name"));
    app.Step(20);
    Change([&] { return hero->skinItemId == robe; });
    app.SavePicture("looks_changed");
    // The first cell stands for the hero's own look, so confirming it sets the id back to 0.
    app.Tap(*app.stage().FindComponents<SkinItem>()[0]->object().Find("Name"));
    app.Step(20);
    Change([&] { return hero->skinItemId == 0; });
}

TEST_F(LooksTest, AnyHeroOfHighRankCanLendTheFace) {
    Enter("lord");
    PopupSkinItemInfo::ShowChangeKingFace();
    WaitForPopup();
    app.SavePicture("looks_faces");
    const std::vector<int> heroes = PopupSkinItemInfo::GetSortedKingFaceUnitList(false);
    EXPECT_EQ(heroes[0], player.info->kingUnit);
    ASSERT_GE(heroes.size(), 2U);
    // Index 1 is the first face that differs from the present one, since the king's unit leads the
    // list.
    app.Tap(app.stage().FindComponents<SkinItemUnitList>()[1]->object());
    app.Step(20);
    Change([&] { return player.info->VisibleFaceUnitID() == heroes[1]; });
    app.SavePicture("looks_face_changed");

    Popup()->ClosePanel();
    app.Step(20);
    // Lending a face changes only what is visible: the king's unit is still the same hero. That
    // hero is then dressed in the robe, so that the leader's portrait has something other than 0
    // to show.
    ASSERT_EQ(player.info->kingUnit, hanGyeol);
    HttpRequest::Send("/unit/changeUnitSkin",
                      {{"unitId", hanGyeol}, {"skinItemSrl", player.items->GetItem(robe)->srl}});
    ASSERT_TRUE(app.WaitUntil([&] { return player.units->GetUserUnitFromID(hanGyeol)->skinItemId == robe; }));
    PopupSkinItemInfo::ShowChanageLeaderFace();
    WaitForPopup();
    app.SavePicture("looks_leader");
    // Nothing is tapped before confirming, as the leader's face is the only choice needed. This
    // time the popup closes by itself.
    Change([&] { return player.info->VisibleFaceUnitID() == player.info->kingUnit; });
    EXPECT_EQ(player.info->SkinItemID, robe) << "the portrait shows the clothes that the hero wears";
    EXPECT_FALSE(Popup());
}

TEST_F(LooksTest, FacesAreAlsoChosenForSomebodyElse) {
    Enter("lord");
    const int mine = player.info->VisibleFaceUnitID();
    int chosen = 0;
    // Here the choice goes to the callback alone. The condition is that the popup has gone, and
    // the player's own face must be what it was before.
    PopupSkinItemInfo::ChooseFace({mine, player.info->SkinItemID},
                                  [&](PopupSkinItemInfo::FaceChoice face) { chosen = face.unitId; });
    WaitForPopup();
    const std::vector<int> heroes = PopupSkinItemInfo::GetSortedKingFaceUnitList(false);
    ASSERT_GE(heroes.size(), 2U);
    app.Tap(app.stage().FindComponents<SkinItemUnitList>()[1]->object());
    app.Step(20);
    Change([&] { return !Popup(); });
    EXPECT_EQ(chosen, heroes[1]);
    EXPECT_EQ(player.info->VisibleFaceUnitID(), mine);
}
