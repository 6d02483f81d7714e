// Tests of the screens about heroes and items.
#include "heroes/details/panel_hero_info.h"
#include "core/battle/scene_data_pipe.h"
#include "core/looks/prefabs_lib.h"
#include "data/tables/items.h"
#include "data/tables/passives.h"
#include "engine/widgets/label.h"
#include "heroes/items/panel_item_info.h"
#include "heroes/items/popup_item_place.h"
#include "heroes/passives/popup_passive_info.h"
#include "player/goods/user_items.h"
#include "player/units/user_units.h"
#include "support/lord_at_home.h"
#include "ui/construction.h"
#include "ui/widgets/heroes/unit_name_list_item.h"

namespace {

// Adds to the lord's home a way to read labels and to open prefabs. Text puts "UI Root/" before
// the path, so callers leave it out.
struct HeroInfo : LordAtHome {
    std::string Text(const std::string& path) {
        return app.Get("UI Root/" + path).Get<engine::Label>()->text();
    }
    // T is the component wanted from the new object. The object can then be found under the last
    // part of the prefab's path, as "ItemInfo" is below.
    template <class T>
    T& Open(const char* prefab) {
        T* const panel = Util::InstantiateOnUIRoot<T>(PrefabsLib::GetPrefab(prefab));
        EXPECT_TRUE(panel) << prefab;
        return *panel;
    }
};

}  // namespace

TEST_F(HeroInfo, ShowsHeroesPickedForTheBattle) {
    const std::vector heroes(mine.units->begin(), mine.units->end());
    // The last argument is the place in the troop, 0 to 4. The heroes have to be picked before
    // Show, as the panel lists the troop rather than all of the lord's heroes.
    for (int i = 0; i < 5; ++i) SceneDataPipe::instance().PickUnit(heroes[i]->srl, heroes[i]->id, true, i);
    PanelHeroInfo::Show();
    auto& panel = *app.Get("UI Root/PanelHeroInfo").Get<PanelHeroInfo>();
    panel.ChangeUnit(heroes[1]->srl);
    app.Step(60);
    app.SavePicture("hero_pages_troop");
    EXPECT_EQ(app.Get("UI Root/PanelHeroInfo/Unit_list/Scroll View/Grid")
                  .GetAllInChildren<UnitNameListItem>()
                  .size(),
              5u);

    Press("PanelHeroInfo/Tabs/Biographies");
    app.SavePicture("hero_pages_person");
    Press("PanelHeroInfo/Tabs/Spc");
    app.SavePicture("hero_pages_actions");

    Press("PanelHeroInfo/BtnHeroList");
    const std::string list = "PanelHeroInfo/HeroList/";
    // The button reads "descending", so the first row read below holds the highest hero.
    EXPECT_EQ(Text(list + "Descend/Label"), "내림차순");
    app.SavePicture("hero_pick");
    // Finds the row at each call, since the order changes between the calls.
    const auto hero = [&](int i) {
        return app.Get("UI Root/" + list + "Box/LongList/Scroll View/Grid").Child(i);
    };
    const auto first = [&] { return hero(0)->Find("Name")->Get<engine::Label>()->text(); };
    const std::string highest = first();
    Press(list + "Descend");
    EXPECT_NE(first(), highest);
    Press(list + "SortType");
    app.SavePicture("hero_pick_sorting");
    Press(list + "HeroListSort/Around");
    // The third row is taken so that the focus moves away from heroes[1]. Choosing a hero only
    // hides the list, which stays a child of the panel.
    Press(*hero(2));
    EXPECT_FALSE(panel.object().Find("HeroList")->IsActive());
    EXPECT_NE(panel.focusedUnitSrl(), heroes[1]->srl);
}

TEST_F(HeroInfo, ACardTellsOfAnItem) {
    // Any treasure will do, but the lord has to own one for the card to have something to show.
    const auto treasure = mine.items->First(&UserItem::isTreasure);
    ASSERT_TRUE(treasure);
    Open<PanelItemInfo>("Prefabs/Heroes/Items/ItemInfo").SetItemData(treasure->itemInfo);
    app.Step(5);
    app.SavePicture("item_info");
    Press("ItemInfo/BtnObtain");
    // The card's button opens one popup with the places where the item is found.
    EXPECT_EQ(app.stage().FindComponents<PopupItemPlace>().size(), 1u);
}

TEST_F(HeroInfo, APassiveTellsWhatAHeroNeeds) {
    // Without a passive there is nothing to tell, so Show opens no popup and doesn't fail either.
    PopupPassiveInfo::Show(*mine.units->begin(), {}, nullptr, 0, false, false);
    EXPECT_FALSE(app.stage().Find("UI Root/PopupPassiveInfo"));
    const Passive& passive = *Rows<Passive>().begin();
    // The passive is shown with the level and class that it needs. Its state then reads "not
    // acquired".
    PopupPassiveInfo::Show(*mine.units->begin(), {.level = 99, .jobLevel = 1}, &passive, 12, false, true);
    app.Step(20);
    app.SavePicture("passive_info");
    EXPECT_EQ(Text("PopupPassiveInfo/Cond"), "미획득");
    Press("PopupPassiveInfo/BtnChange");
    // The change button also closes the popup.
    EXPECT_FALSE(app.stage().Find("UI Root/PopupPassiveInfo"));
}
