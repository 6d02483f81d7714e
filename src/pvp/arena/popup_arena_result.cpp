/*
 * Shows how a run through the arena ended and claims its rewards. Show fills the popup through
 * UpdateUI, which adds up the cleared levels and sets m_isComplete and m_isPerfect; NewBox and
 * GetReward rely on these flags later. The button starts MakeRoomAndGetReward, which first settles
 * what happens if the places for boxes are full, through ReplaceBox if the player swaps one. Only
 * then does GetReward ask the server, close the popup and pass on to the callback. A refusal or a
 * failed request ends the routine before that.
 */
#include "pvp/arena/popup_arena_result.h"

#include "commerce/time_boxes/popup_time_box.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sprites_lib.h"
#include "core/texts/number_util.h"
#include "data/tables/arena.h"
#include "data/tables/rewards.h"
#include "data/tables/time_boxes.h"
#include "net/http_request.h"
#include "player/contests/user_arenas.h"
#include "player/goods/reward_info.h"
#include "player/goods/user_time_boxes.h"
#include "player/missions/common_missions_distribution.h"
#include "player/missions/user_achievements.h"
#include "player/my_user_data.h"
#include "pvp/arena/arena_util.h"
#include "ui/construction.h"
#include "ui/popups/panel_popup_3buttons.h"
#include "ui/popups/panel_popup_4buttons.h"
#include "ui/popups/popup_get_reward.h"
#include "ui/popups/popup_question.h"
#include "ui/widget_util.h"

COMPONENT(PopupArenaResult)

using EnumData::GoodsType;

void PopupArenaResult::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("OnGetRewardButton", &PopupArenaResult::OnGetRewardButton);
}

void PopupArenaResult::Show(engine::Callback<void()> callback) {
    auto* const popup = Util::InstantiateOnUIRoot<PopupArenaResult>(PrefabsLib::popupArenaResult());
    if (!popup) return;
    popup->m_callback = std::move(callback);
    popup->ShowPanel();
    popup->UpdateUI();
}

static bool IsSilver(int goods) {
    const GoodsType type{goods};
    return type == GoodsType::Silver || type == GoodsType::FreeSilver || type == GoodsType::ChargedSilver;
}
struct Range {
    int least = 0, most = 0;
};
// The silver from a level's missions, which is drawn when it is paid; none if they give no goods at all.
static std::optional<Range> SilverOf(const UserArenaLevel& level, const ArenaLevel& row) {
    std::optional<Range> silver;
    for (int i = 0; i < row.rewardMission.size() && i < static_cast<int>(level.missions.size()); ++i) {
        // A mission that wasn't fulfilled gets no reward row here and is skipped, as is one whose
        // reward names no known set of goods.
        const Reward* const reward =
            level.missions[static_cast<std::size_t>(i)] ? Rows<Reward>()[row.rewardMission[i]] : nullptr;
        const SetGood* const set = reward ? Rows<SetGood>()[reward->setGood] : nullptr;
        if (!set) continue;
        // A set of goods without silver still creates the range, so such a level counts as 0 to 0
        // and not as none.
        if (!silver) silver.emplace();
        for (int j = 0; j < set->good.size(); ++j) {
            if (!IsSilver(set->good[j])) continue;
            silver->least += set->min.Get(j, 0);
            silver->most += set->max.Get(j, 0);
        }
    }
    return silver;
}
static void ShowLevel(const engine::Object& row, const UserArenaLevel& level, const ArenaLevel& data) {
    Util::SetUITexture(row.Find("Face"),
                       SpritesLib::GetFaceTextureByUnitId(ArenaUtil::GetEnemyFaceUnitId(level.level)));
    for (std::size_t i = 0; i < level.missions.size(); ++i)
        Util::SetUISprite(row.Find("Stamp" + std::to_string(i + 1)),
                          level.clear && level.missions[i] ? "miniquest_icon_s" : "miniquest_icon_n");
    Util::SetObjectVisible(row.Find("Clear"), level.clear);
    Util::SetObjectVisible(row.Find("Boss"), data.isBoss != 0);
}

void PopupArenaResult::UpdateUI() {
    const auto run = Mine().userArenas->GetCurrentArenaInfo();
    if (!run) return;
    const int last = UserArenaLevels::maxLevel(), cleared = std::max(0, run->clearLevel());
    const engine::Object* const list = object().Find("List");
    int stamps = 0;
    std::optional<Range> silver;
    const ArenaLevel* lastCleared = nullptr;
    for (int number = 1; number <= last; ++number) {
        const auto& level = (*Mine().userArenaLevels)[number];
        engine::Object* const row = list && number <= list->childCount() ? list->Child(number - 1) : nullptr;
        const ArenaLevel* const data = level ? level->GetPd() : nullptr;
        Util::SetObjectVisible(row, data != nullptr);
        if (row && data) ShowLevel(*row, *level, *data);
        // Levels that aren't cleared show a row but add nothing to the totals. A cleared level
        // counts even if the list has no row for it.
        if (!data || !level->clear) continue;
        stamps += level->stamp();
        // The ends of the ranges are added separately: 100 to 200 from one level and 50 to 50 from
        // another make 150 to 250, shown below as 150~250.
        if (const auto ofLevel = SilverOf(*level, *data))
            silver = {silver ? silver->least + ofLevel->least : ofLevel->least,
                      silver ? silver->most + ofLevel->most : ofLevel->most};
        // The loop goes upwards, so the highest cleared level remains, and it alone decides the
        // box shown below.
        lastCleared = data;
    }
    m_isComplete = run->state == EnumData::ArenaState::Complete;
    // A run over 10 levels needs 30 stamps to be perfect, three for each level, and it must also
    // be complete.
    m_isPerfect = m_isComplete && stamps >= 3 * last;
    Util::SetUILabel(object().Find("RewardInfo/StageClear"), {"{0}/{1}", cleared, last});
    Util::SetUILabel(object().Find("RewardInfo/GetStamp"), {"{0}/{1}", stamps, 3 * last});
    Util::SetObjectVisible(object().Find("RewardInfo/ClearStamp1"), m_isComplete && !m_isPerfect);
    Util::SetObjectVisible(object().Find("RewardInfo/ClearStamp2"), m_isPerfect);
    Util::SetObjectVisible(object().Find("RewardInfo/None"), cleared < 1);
    Util::SetObjectVisible(object().Find("RewardInfo/Silver"), silver.has_value());
    const Range paid = silver.value_or(Range());
    Util::SetUILabel(object().Find("RewardInfo/Silver/Count"),
                     Util::Commify(paid.least) +
                         (paid.most > paid.least ? "~" + Util::Commify(paid.most) : std::string()));
    ArenaUtil::UpdateRewardTimeBoxUI(object().Find("RewardInfo/Box"), !lastCleared ? 0
                                                                      : m_isPerfect
                                                                          ? lastCleared->rewardPerfect
                                                                          : lastCleared->rewardClear);
    Util::SetUILabel(object().Find("BtnConfirm/Label"), cleared > 0 ? "받기" : "확인");
}

void PopupArenaResult::OnGetRewardButton() {
    // A second tap is ignored while the first routine still waits for an answer or the server, so
    // the rewards aren't requested twice at once.
    if (!m_request.IsRunning()) m_request = StartRoutine(MakeRoomAndGetReward());
}

// ---- The two places for boxes of the arena

// The box that has to go for a new one; none while a place is free. A place that isn't bought yet doesn't
// count.
static UserTimeBoxes::Pointer WeakestBox() {
    UserTimeBoxes::Pointer weakest;
    for (const int slot : UserTimeBoxes::ArenaSlots()) {
        const auto box = Mine().userTimeBoxes->GetBoxByIndex(slot);
        // This test has to come before the next: an empty place that must still be bought would
        // otherwise pass for a free one. The search ends here with the weakest box found so far,
        // or null if there was none.
        if (!box && UserTimeBoxes::IsPurchaseSlot(slot)) return weakest;
        // One free place is enough to need no replacement. A box with status Decide counts as free
        // too.
        if (!box || box->status == EnumData::TimeBoxStatus::Decide) return nullptr;
        // Pairs compare the order of the box type first and the time left second, negated so that
        // a longer wait is worth less. Of two boxes with order 3, one with 500 left gives (3,
        // -500) and goes before one with 100 left.
        const auto worth = [](const UserTimeBox& each) {
            return std::pair(each.timeBoxPd() ? each.timeBoxPd()->order : 0, -each.remainTime2Open());
        };
        if (!weakest || worth(*box) < worth(*weakest)) weakest = box;
    }
    return weakest;
}
// Follows the tables from the last cleared level over its reward to the set of boxes, and takes
// the first entry. Any missing link gives null, which MakeRoomAndGetReward treats as no new box.
// UpdateUI must have set m_isPerfect before.
const TimeBox* PopupArenaResult::NewBox() const {
    const auto run = Mine().userArenas->GetCurrentArenaInfo();
    const auto level = run ? (*Mine().userArenaLevels)[run->clearLevel()] : nullptr;
    const ArenaLevel* const row = level && level->clear ? level->GetPd() : nullptr;
    const Reward* const reward =
        row ? Rows<Reward>()[m_isPerfect ? row->rewardPerfect : row->rewardClear] : nullptr;
    const SetTimeBox* const set = reward ? Rows<SetTimeBox>()[reward->setTimeBox] : nullptr;
    return set && !set->timeBox.empty() ? Rows<TimeBox>()[set->timeBox[0]] : nullptr;
}

// The two popups use their buttons differently: the third shows the boxes if there are three, but
// replaces a box if there are four, where the fourth shows them. Returns null if the popup can't
// be created.
static PanelPopupBase* AskAboutBoxes(bool canReplace) {
    const auto show = [](auto* popup) {
        popup->SetTitle("상자 최대치");
        popup->SetLabel2("상자가 가득 차서 보상을 받을 수 없습니다.");
        popup->ShowPanel();
        return popup;
    };
    if (!canReplace) {
        auto* const popup = PanelPopup3Buttons::CreateInstance();
        if (!popup) return nullptr;
        popup->SetButton2("상자 포기");
        popup->SetButton3("상자 확인");
        return show(popup);
    }
    auto* const popup = PanelPopup4Buttons::CreateInstance();
    if (!popup) return nullptr;
    popup->SetButton(1, "취소");
    popup->SetButton(2, "상자 포기", PanelPopup4Buttons::orange);
    popup->SetButton(3, "상자 교체", PanelPopup4Buttons::green);
    popup->SetButton(4, "상자 확인", PanelPopup4Buttons::green);
    return show(popup);
}

engine::Routine PopupArenaResult::MakeRoomAndGetReward() {
    const auto weakest = WeakestBox();
    const TimeBox* const next = weakest ? NewBox() : nullptr;
    const TimeBox* const old = next ? weakest->timeBoxPd() : nullptr;
    // The question needs a full set of places, a new box and the type of the old one. If one of
    // these is missing, the rewards are fetched straight away.
    if (old) {
        const engine::Ref question = AskAboutBoxes(old->order < next->order);
        const PopupAnswer answer = co_await WaitForAnswer(question);
        // If the new box isn't better, the third button shows the boxes.
        const bool replaces = answer == PopupAnswer::third && old->order < next->order;
        if (replaces) {
            if (!co_await ReplaceBox(*weakest, *old, *next)) co_return;
        } else if (answer == PopupAnswer::second) {
            if (!co_await PopupQuestion::Ask({.title = "상자 포기",
                                              .text = "상자 수령을 건너뛰고 진행하시겠습니까?\n그 외 보상은 "
                                                      "정상적으로 획득할 수 있습니다."}))
                co_return;
        } else {
            if (answer == PopupAnswer::third || answer == PopupAnswer::fourth)
                PopupTimeBox::ShowUI(PopupTimeBox::TabMode::Arena);
            co_return;
        }
    }
    co_await GetReward();
}

engine::RoutineOf<bool> PopupArenaResult::ReplaceBox(const UserTimeBox& box, const TimeBox& old,
                                                     const TimeBox& next) {
    const int slot = box.index;
    if (!co_await PopupQuestion::Ask(
            {.title = "상자 교체", .text = {"{0}을(를) 버리고\n{1}로 교체합니다.", old.name, next.name}}))
        co_return false;
    co_return ArenaUtil::CheckHttpResponse(co_await HttpRequest::SendAndWait(
        "/arena/expireTimeBox", {{"box_index", slot}, {"new_box_id", next.id}}));
}

engine::Routine PopupArenaResult::GetReward() {
    const Reply reply = co_await HttpRequest::SendAndWait("/arena/getResultReward", {});
    // Achievements and missions are updated only after the server has granted the rewards, so a
    // failed request followed by another tap doesn't count twice.
    if (!ArenaUtil::CheckHttpResponse(reply)) co_return;
    using enum EnumData::AchievementCheckType;
    if (m_isComplete) Mine().achievements->OnUpdateAchievement(ARENA_ALL_CLEAR, 0, 1);
    if (m_isPerfect) Mine().achievements->OnUpdateAchievement(ARENA_ALL_PERFECT, 0, 1);
    if (m_isComplete) CommonMissionsDistribution::CheckMissions();
    // Equal rewards of several missions are added up.
    const auto rewards =
        RewardInfo::DistinctRewards(RewardInfo::Deserialize(reply.packet().Object("rewards")));
    // Copied into the routine before ClosePanel, so that the call below doesn't depend on the
    // popup's member.
    const auto callback = m_callback;
    ClosePanel();
    rewards.empty() ? callback() : Util::ShowGetRewardPopup(rewards, callback);
}
