/*
 * Tells the player about states in stages, each one waiting for a tap. ShowPopup stores the
 * rewards, opens the popup and starts Tell, which reads the player's states and picks the news: a
 * finished conquest of all states, or else losses followed by the latest conquest. Tell passes
 * each item to Present, which fills the labels, lets the map blink and suspends until m_isTapped
 * is set. Closing hands over to the world map, which may go on with its history panel.
 */
#include "world/nation/popup_get_state.h"

#include "core/build.h"
#include "core/looks/prefabs_lib.h"
#include "data/tables/towns.h"
#include "data/tables/units.h"
#include "net/plugin_manager.h"
#include "player/land/user_states.h"
#include "player/my_user_data.h"
#include "ui/construction.h"
#include "ui/input_state.h"
#include "ui/popups/popup_get_reward.h"
#include "ui/popups/popup_staff_roll.h"
#include "ui/widget_util.h"
#include "world/map/world_map_controller.h"
#include "world/nation/state_map.h"

COMPONENT(PopupGetState)

namespace {

// An id without a row gives an empty name instead of a null access. The view points into the table
// row, so no text is copied.
std::string_view NameOf(int stateId) {
    const State* const state = Rows<State>()[stateId];
    return state ? std::string_view(state->name) : std::string_view();
}

// Names the lineages that the state's conquest opens for free.
LocalizedText DescribeUnlocked(int stateId) {
    constexpr int openFromTheStart = 1510001;
    const UnitTree* first = nullptr;
    int count = 0;
    // Counts the lineages of this state that are open in the player's country and keeps the one
    // with the lowest id, so the name shown does not depend on row order. With ids 7, 4 and 9 the
    // text names 4 and says "2 others", which is count - 1.
    for (const UnitTree& tree : Rows<UnitTree>()) {
        if (tree.id == openFromTheStart || tree.state != stateId ||
            !Util::OpenedContentByCountryCode(tree.country))
            continue;
        ++count;
        if (!first || tree.id < first->id) first = &tree;
    }
    if (count == 0) return {};
    if (count == 1) return {"- [FFBB00]{0}[FFFFFF]가 무료 해제 됐습니다.", first->name};
    return {"- [FFBB00]{0} 외 {1}개[FFFFFF]의 패가 무료 해제 됐습니다.", first->name, count - 1};
}

}  // namespace

void PopupGetState::ShowPopup(std::vector<RewardInfo> rewards) {
    auto* const popup = Util::InstantiateOnUIRoot<PopupGetState>(PrefabsLib::m_stateConquered());
    if (!popup) return;
    Util::UseInputOnTutorial(true);
    // The rewards must be in place before Tell starts, because Present reads them from the member.
    popup->m_rewardItems = std::move(rewards);
    DepthManager::instance().SetOneTimeCustomBgColor({0, 0, 0, 0.88f});
    popup->ShowPanel();
    popup->StartRoutine(popup->Tell());
}

engine::Routine PopupGetState::Tell() {
    UserStates& states = *Mine().states;
    // Reading the conquest also resets it to 0, so a later popup does not announce the same state
    // again.
    const int conquered = std::exchange(states.lastConqueredState, 0);
    // The final victory replaces the other news: losses and the single conquest are not told on
    // this path, and the map blinks in all listed states.
    if (states.isAllStatesConquered()) {
        std::vector<int> all;
        for (const auto& state : states) all.push_back(state->stateId);
        co_await Present("천하를 통일했습니다!", {}, {}, std::move(all));
        const bool hasCredits = !Util::IsValidCountryCode(EnumData::CountryCode::CHN) &&
                                !Util::IsValidCountryCode(EnumData::CountryCode::GLB);
        if (hasCredits) co_await PopupStaffRoll::Show();
        if (WorldMapController* const map = WorldMapController::instance()) map->ShowInstance(true);
        ClosePanel();
        co_return;
    }

    std::vector<int> lost;
    for (const auto& state : states)
        if (state->didLost) lost.push_back(state->stateId);
    if (!lost.empty()) {
        const std::string_view first = NameOf(lost.front());
        // Three lost states give others = 2, so the headline names the first and adds "2 others";
        // a single loss gives 0 and the shorter sentence.
        const auto others = static_cast<int>(lost.size()) - 1;
        co_await Present(others == 0 ? LocalizedText("{0}가 유실되었습니다!", first)
                                     : LocalizedText("{0} 외 {1}개의 주가 유실되었습니다!", first, others),
                         {}, {}, lost);
    }
    if (conquered > 0) {
        PluginManager::TrackCity(conquered);
        co_await Present(
            {"{0}를 점령했습니다!", NameOf(conquered)},
            {"- [FFBB00]{0}의 사건[FFFFFF]을 해결 할 수 있습니다.(매일 주 점령 보상을 받을 수 있습니다.)",
             NameOf(conquered)},
            DescribeUnlocked(conquered), {conquered});
    }
    ClosePanel();
}

engine::RoutineOf<void> PopupGetState::Present(LocalizedText headline, LocalizedText line1,
                                               LocalizedText line2, std::vector<int> states) {
    Util::SetUILabel(object().Find("UpText"), std::move(headline));
    Util::SetUILabel(object().Find("DownText/text"), std::move(line1));
    Util::SetUILabel(object().Find("DownText/Name"), std::move(line2));
    StateMap::Show(object().Find("Map/TacticAreas"), states);
    co_await engine::RealSeconds(1.5f);  // keeps an early tap from closing the news unseen
    if (!m_rewardItems.empty()) {
        bool isSeen = false;
        // The exchange empties the member, so when a loss and a conquest are told in a row, only
        // the first Present shows the rewards. The callback may refer to isSeen because this
        // routine stays suspended below, with its locals alive, until the flag is set.
        PopupGetReward::Show(std::exchange(m_rewardItems, {}), {this, [&isSeen] { isSeen = true; }});
        co_await engine::Until([&isSeen] { return isSeen; });
    }
    // Taps during the delay or the reward popup may already have set the flag. Clearing it here
    // means that only a tap from now on ends this item.
    m_isTapped = false;
    co_await engine::Until([this] { return m_isTapped; });
}

void PopupGetState::ClosePanelImpl() {
    Util::UseInputOnTutorial(true);
    object().SetActive(false);  // the map checks whether this popup is still active
    if (WorldMapController* const map = WorldMapController::instance()) map->AutoShowHistoryPanel();
}
