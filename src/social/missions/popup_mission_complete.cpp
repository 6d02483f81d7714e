/*
 * Fills one popup prefab for three kinds of finished goals. A caller gets the popup from Open,
 * which may return null, then calls one of the Update methods; these pass their texts to Fill and
 * their icon and rewards to ShowPrize. The button and a tap outside both end in OnClickComplete,
 * so a listener on OnComplete hears of either way of closing.
 */
#include "social/missions/popup_mission_complete.h"

#include "core/looks/prefabs_lib.h"
#include "core/looks/sprites_lib.h"
#include "core/scene_util.h"
#include "core/texts/number_util.h"
#include "data/tables/missions.h"
#include "data/tables/rewards.h"
#include "engine/widgets/sprite.h"
#include "ui/construction.h"
#include "ui/reward_grid.h"
#include "ui/widget_util.h"

COMPONENT(PopupMissionComplete)

void PopupMissionComplete::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("OnClickComplete", &PopupMissionComplete::OnClickComplete);
}

PopupMissionComplete* PopupMissionComplete::Open() {
    auto* const popup = Util::InstantiateOnUIRoot<PopupMissionComplete>(PrefabsLib::popupMissionComplete());
    if (popup) popup->ShowPanel();
    return popup;
}

// Without a mission the popup stays as Open left it. The mail note is switched only here; the
// other two kinds leave it as the prefab has it.
void PopupMissionComplete::UpdateMissionUI(const CommonMission* mission,
                                           const std::vector<RewardInfo>& rewards, bool isMail) {
    if (!mission) return;
    Fill("임무 달성", mission->name, {mission->desc, Util::Commify(mission->countVal)});
    ShowPrize("Mission/Mission", mission->icon, rewards);
    Util::SetObjectVisible(object().Find("Desc"), isMail);
}
void PopupMissionComplete::UpdateAchievementUI(const Achievement* achievement,
                                               const std::vector<RewardInfo>& rewards) {
    if (!achievement) return;
    Fill("업적달성", achievement->name, {achievement->desc, achievement->countVal});
    ShowPrize("Mission/Mission", achievement->icon, rewards);
}
void PopupMissionComplete::UpdateExploitRewardUI(int commonRewardId, const std::vector<RewardInfo>& rewards) {
    // A missing row costs only the texts; icon and rewards are still shown.
    if (const CommonReward* const reward = Rows<CommonReward>()[commonRewardId])
        Fill("달성 보상", reward->name, reward->desc);
    constexpr int firstReward = 4990001;
    constexpr std::string_view icons[] = {"icon_mission_reward_01", "icon_mission_reward_02",
                                          "icon_mission_reward_03", "icon_mission_reward_04"};
    // The id gives the icon's place: 4990003 - 4990001 = 2, the third one. An id below the first
    // turns into a huge unsigned number, so the single comparison below catches both ends.
    const auto step = static_cast<std::size_t>(commonRewardId - firstReward);
    ShowPrize("UI/Icon/Icon_worldmap", step < std::size(icons) ? icons[step] : "", rewards);
}

void PopupMissionComplete::Fill(const char* headline, std::string_view name, LocalizedText desc) {
    Util::SetUILabel(object().Find("text"), headline);
    Util::SetUILabel(object().Find("Center/Title"), name);
    Util::SetUILabel(object().Find("Center/Label"), std::move(desc));
}
void PopupMissionComplete::ShowPrize(std::string_view atlas, std::string_view icon,
                                     const std::vector<RewardInfo>& rewards) {
    if (auto* const sprite =
            Util::GetSpecificComponent<engine::Sprite>(&object(), "Center/inst_Skill/Skill/Frame/Icon")) {
        sprite->SetAtlas(SpritesLib::GetTextureAtlas.PathOf(atlas));
        sprite->SetSprite(icon);
    }
    Util::AddRewardUI(object().Find("Center/Grid"), rewards, {.depth = 60});
}

void PopupMissionComplete::OnClickComplete() {
    // OnComplete is a member, so this component must still exist when ClosePanel returns.
    ClosePanel();
    OnComplete.Raise();
}
