/*
 * Turns a shortcut type into the moves that bring the player there, and hands them to ShortCutRun.
 * The tutorial is asked first, then panels are closed if wanted, and then the type decides between
 * the store, the choice of a hero and the list of ways. The version for a table row calls the
 * single one for each of its moves and counts their successes.
 */
#include "ui/navigation/common_mission_short_cut.h"

#include "commerce/store/store_lists.h"
#include "data/tables/missions.h"
#include "data/tables/tutorials.h"
#include "player/land/user_towns.h"
#include "player/my_user_data.h"
#include "ui/depth_manager.h"
#include "ui/navigation/short_cut_run.h"
#include "ui/navigation/tutorial_ui_controller.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/self_registering.h"

using enum EnumData::ShortCutType;
using EnumData::ShortCutType;
using Move = ShortCutRun::Move;

namespace {

// The moves are handed over in this order. A scene comes before the focus or panel that needs it,
// as a place in a scene can't be found until that scene is there.
struct Way {
    ShortCutType type;
    std::array<std::optional<Move>, 2> moves;
};
// Shortcuts that aren't listed show a screen.
constexpr Way ways[] = {{SCENE_STAGE, {Move::loadScene}},
                        {SCENE_WORLDMAP, {Move::loadScene}},
                        {SCENE_ANNIHILATIONWAR, {Move::loadScene}},
                        {SCENE_THOUSAND, {Move::loadScene}},
                        {SCENE_COMPETITION, {Move::loadScene}},
                        {SCENE_ARENA, {Move::loadScene}},
                        {SHOW_INSTANCE_NORMAL, {Move::loadScene, Move::focus}},
                        {SHOW_INSTANCE_SPECIAL, {Move::loadScene, Move::focus}},
                        {SHOW_INSTANCE_LIMIT, {Move::loadScene, Move::focus}},
                        {SHOW_GUILD_LOBBY, {Move::loadScene, Move::showPanel}},
                        {SHOW_GUILD_SHOP, {Move::loadScene, Move::showPanel}},
                        {SCENE_BATTLEFIELD, {Move::focus}},
                        {SHOW_TOWN, {Move::focus}},
                        {FOCUS_CLOUD, {Move::focus}},
                        {SHOW_TECH, {Move::focus}},
                        {SHOW_UNIT_INFO, {Move::focus}},
                        {FOCUS_TOWN, {Move::focus}},
                        {SHOW_STORYBOOK, {Move::showPanel, Move::focus}},
                        {SHOW_UNIT_TREE_SPECIFIC, {Move::showPanel, Move::focus}},
                        {SHOW_MARKET, {Move::market}},
                        {NONE, {}}};

void CloseAllPanelPopup() {
    DepthManager::instance().PopAllNormalPopups();
    PanelSelfRegister2UIComponentsBehaviour::CloseAllPanelByShortcut();
}

// Whether the tutorial holds the player back, who is then told what has to be done first.
bool IsHeldBack(int tutorialId) {
    // An id of 0 or less, an unknown row and a row that isn't in use all let the player pass
    // without a message.
    const TutorialUI* const row = tutorialId > 0 ? Rows<TutorialUI>()[tutorialId] : nullptr;
    if (!row || row->useFlag == 0 || !TutorialUIController::HoldsBack(*row)) return false;
    PanelPopupCenterText::Show(row->unableMsg, 2);
    return true;
}

}  // namespace

bool CommonMissionShortCut::ShortCut(ShortCutType type, int detail, const Options& options) {
    // Asked before anything is closed, so that a player who is held back keeps the open panels.
    if (IsHeldBack(options.tutorialId)) return false;
    if (options.closeAllPanelPopup) CloseAllPanelPopup();
    // A closed part of the store is reported through onFailure; the result is still true, since
    // false stands for the tutorial alone.
    if (type == SHOW_MARKET && !StoreLists::IsActivatedShopMode(EnumData::ShopMode{detail})) {
        options.onFailure();
        return true;
    }
    // onSuccess travels with the move and is called later, so this branch returns before the call
    // at the end.
    if (type == UNIT_SELECT) {  // the player may choose nobody, and the server refuse
        ShortCutRun::instance().ShortCut(Move::chooseHero, type, detail, options.onSuccess);
        return true;
    }
    if (TableOf<ShortCutType>().Find(ToInt(type))) {
        const auto way = std::ranges::find(ways, type, &Way::type);
        // NONE is listed with no moves, because a type that isn't found here gets showPanel.
        // SHOW_EVENT, for example, isn't listed and becomes a single showPanel.
        const auto moves = way == std::end(ways) ? Way{type, {Move::showPanel}}.moves : way->moves;
        for (const auto& move : moves)
            if (move) ShortCutRun::instance().ShortCut(*move, type, detail);
    }
    // Called as soon as the moves are handed over, not when the player arrives. A type that its
    // table lacks gets here too, without any move.
    options.onSuccess();
    return true;
}

void CommonMissionShortCut::ShortCut(const Shortcut& shortCut, engine::Callback<void()> onSuccess,
                                     engine::Callback<void()> onFailure) {
    // Each move gets its own copy of the callback, so the count has to be shared between the
    // copies. It also has to outlive this call, as the choice of a hero reports later.
    const auto done = std::make_shared<int>();
    const auto onDone = [=, total = shortCut.quick.size()] {
        if (++*done < total) return;
        // The caller hears of the success while the panels are still open; they close right after.
        onSuccess();
        CloseAllPanelPopup();
    };
    for (int i = 0; i < shortCut.quick.size(); ++i) {
        const auto move = static_cast<std::size_t>(i);
        if (shortCut.quick[move] >= 0)
            ShortCut(ShortCutType{shortCut.quick[move]}, shortCut.quickDetail[move],
                     {.tutorialId = shortCut.checkTutorId1, .onSuccess = onDone, .onFailure = onFailure});
    }
}

bool CommonMissionShortCut::IsMoveButtonEnable(const CommonMission& mission) {
    if (mission.quick == 0) return false;
    // Relies on the order of the enum: the types from DO_UP_TOWN_CASTLE to DO_UP_TOWN_ALL are
    // about raising towns. For other types a shortcut is enough.
    if (mission.checkType < ToInt(EnumData::CommonMissionCheckType::DO_UP_TOWN_CASTLE) ||
        mission.checkType > ToInt(EnumData::CommonMissionCheckType::DO_UP_TOWN_ALL))
        return true;
    // Here the detail is the id of a town, and the way is open only if the player has that town.
    // An unknown town counts as closed.
    const auto& town = (*Mine().towns)[mission.quickdetail];
    return town && town->IsOwnTerritory();
}

void CommonMissionShortCut::ShowLimitMessge() {
    PanelPopup1BtnConfirm::ShowPopup("알림", "군주 랭크가 낮아 임무를 수행할 수 없습니다.",
                                     {.ignoreTappingOutside = true});
}
