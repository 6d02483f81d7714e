/*
 * Shows the player's raid achievements, one tab for each beast. Show opens the popup and selects a
 * tab, OnTabChanged remembers its beast, and UpdateUI counts all tabs and fills the list for that
 * beast. While the popup is enabled, UpdateUI also runs whenever the achievements are read in
 * anew.
 */
#include "modes/raids/raid_achievements.h"

#include "core/looks/prefabs_lib.h"
#include "core/scene_util.h"
#include "data/tables/missions.h"
#include "modes/raids/raid_bosses.h"
#include "player/missions/user_achievements.h"
#include "player/my_user_data.h"
#include "ui/construction.h"
#include "ui/ui_reuse_grid.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/zorvik_tab_buttons.h"

COMPONENT(RaidAchievementPopup)

static UserAchievements& Achievements() { return *Mine().achievements; }

void RaidAchievementPopup::Show(EnumData::RaidType raidType) {
    auto* const popup = Util::InstantiateOnUIRoot<RaidAchievementPopup>(PrefabsLib::RaidAchievementPopup());
    if (!popup) return;
    popup->ShowPanel();
    auto* const tabs = Util::GetSpecificComponent<ZorvikTabButtons>(&popup->object(), "Tabs");
    if (!tabs) return;
    tabs->OnTabChanged.Add({popup, &RaidAchievementPopup::OnTabChanged});
    tabs->SelectTab(RaidBoss::Of(ToInt(raidType)).button);
}

int RaidAchievementPopup::CountWaiting() {
    return Achievements().Count([](const UserAchievement& held) {
        const Achievement* const row = held.achievement();
        // Achievements of other kinds are held in the same collection, so only categories that
        // belong to a beast count.
        return held.IsFinished() && row && std::ranges::any_of(RaidBoss::all, [row](const RaidBoss& boss) {
                   return ToInt(boss.achievements) == row->category;
               });
    });
}

// A reward that is taken here comes with the reply, and the next step can take its place.
void RaidAchievementPopup::OnEnabled() {
    ZorvikUIModalPopup::OnEnabled();
    Achievements().deserializeCallback.Add({this, &RaidAchievementPopup::UpdateUI});
}
void RaidAchievementPopup::OnDisabled() {
    // The user data can be gone before the popup is disabled; there is then no list of callbacks
    // to leave.
    if (MyUserData::hasInstance())
        Achievements().deserializeCallback.Remove({this, &RaidAchievementPopup::UpdateUI});
    ZorvikUIModalPopup::OnDisabled();
}

void RaidAchievementPopup::OnTabChanged(ZorvikButton& tab) {
    const RaidBoss* const boss = RaidBoss::OfTab(tab.object().name());
    if (!boss) return;
    m_raidType = ToInt(boss->type);
    UpdateUI();
    // Only a change of tab scrolls back to the top. UpdateUI doesn't, so taking a reward leaves
    // the player's place alone.
    if (auto* const grid = object().GetInChildren<UIReuseGrid>(true)) grid->SetPostion(0);
}

void RaidAchievementPopup::UpdateUI() {
    std::map<int, std::vector<int>> ids;  // by category
    std::map<int, int> taken;
    for (const auto& held : Achievements()) {
        const Achievement* const row = held->achievement();
        if (!row) continue;
        ids[row->category].push_back(held->achievementId);
        // Adds 1 for a reward already taken: MinValue means that it has not been.
        taken[row->category] += held->reward_date != DateTime::MinValue;
    }
    for (const RaidBoss& boss : RaidBoss::all) {
        // A beast without achievements gets an empty list here, so its tab reads 0/0 and is
        // disabled.
        const std::vector<int>& all = ids[ToInt(boss.achievements)];
        engine::Object* const tab = object().Find(std::string("Tabs/") + boss.button);
        if (!tab) continue;
        Util::SetButtonEnable(tab, !all.empty());
        Util::SetUILabel(tab->Find("Count"), {"{0}/{1}", taken[ToInt(boss.achievements)], all.size()});
    }
    // Moved out at the very end, after the tabs have read its size.
    std::vector<int>& shown = ids[ToInt(RaidBoss::Of(m_raidType).achievements)];
    Util::SetObjectVisible(object().Find("Empty"), shown.empty());
    if (auto* const list = object().GetInChildren<UIReuseGrid>(true)) list->ChangeItem(std::move(shown));
}
