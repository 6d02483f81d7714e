// Gifts of a story: items that are found, and decisions that bring a letter.

#include "battle/flow/control_flow.h"
#include "battle/rules/units_on_grid.h"
#include "battle/units/troop_man.h"
#include "battle/units/unit_figure.h"
#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "core/loaded_scene_check_util.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sounds_lib.h"
#include "data/tables/items.h"
#include "data/tables/rewards.h"
#include "engine/device/sound.h"
#include "net/http_request.h"
#include "player/goods/reward_info.h"
#include "player/missions/user_save_flags.h"
#include "player/my_user_data.h"
#include "script/commands/decisions.h"
#include "script/commands/run_memory.h"
#include "script/event_scenario.h"
#include "ui/construction.h"
#include "ui/popups/get_item_popup.h"
#include "ui/widget_util.h"

namespace {

// An item that a unit finds. In a battle it is one of those that the server lets the player find there; in a
// story the server gives it, except in stories about relations.
struct EventCmd0x3D final : RecordedCmd {
    // The command has two paths: in a battle, Run calls Do and then reads what _Apply left in
    // m_found; on the scenario map it asks the server and shows the item named in the reply. Only
    // the battle path writes to the records that _Revert undoes.
    COMMAND(EventCmd0x3D, 804, "ItemGet", rewardType, rewardId, saveFlagID, changeView, unitID)
    int rewardType = 0, rewardId = 0;
    int saveFlagID = 0;  // the flag that tells whether the item was given; see ScriptGift
    bool changeView = false;
    int unitID = 0;  // the unit that finds the item; a group: the unit that acts

    engine::Routine Run() override {
        // With saveFlagID 0 there is no flag to ask, so the item can be given on each run. With a
        // flag, a value above 0 ends the command before anything is requested or shown.
        const bool wasGiven = saveFlagID != 0 && Mine().saveflags->GetSaveFlagValue(saveFlagID) > 0;
        if (!IsReward() || wasGiven) co_return;
        if (LoadedSceneCheckUtil::isBattleState()) {
            Do();
            // m_found stays null when the battle has no such item, and then nobody is shown
            // finding it. In fast forward the item is still gained, but the camera, the animation
            // and the popup are left out.
            if (m_found && !runningScript.isFastForwardProcess) co_await ShowFinder(m_found->id);
        } else if (LoadedSceneCheckUtil::isScenarioMap() && !TheBattle().isRelationMode()) {
            engine::SoundManager::PlaySE(SoundsLib::m_audioclip_notice_m34());
            const Reply reply = co_await HttpRequest::SendAndWait("/item/giveItemInScenario",
                                                                  {{"rewardId", rewardId},
                                                                   {"rewardType", rewardType},
                                                                   {"saveFlag", saveFlagID},
                                                                   {"mapId", TheBattle().scenarioId}});
            // A failed request shows nothing and the script goes on. The flag travels with the
            // request and is not set on this side.
            if (reply.success()) co_await ShowItem(reply.body().Get("itemID", 0));
        }
    }
    void _Apply() override {
        SceneDataPipe& battle = TheBattle();
        m_found = battle.GetBattleItem(rewardId);
        Before before{m_found, saveFlagID > 0 ? Mine().saveflags->GetSaveFlagValue(saveFlagID) : 0};
        // The note is made before the early return, so that _Revert, which takes one note, also
        // finds one for a run that gained nothing.
        m_before.Note(before);
        if (!m_found) return;
        // The entry holds both the item's own id and the rewardId it was asked for. _Revert finds
        // it again by item id and flag, so these two must stay as they are here.
        EventScenario::instance().gainedRewards.push_back(
            {m_found->id, m_found->count, saveFlagID, rewardId});
        if (saveFlagID > 0) Mine().saveflags->RegisterSaveFlag(saveFlagID, 1);
    }
    // Undoes _Apply from the note: removes the gained reward, returns the item to the battle and
    // restores the flag. The flag gets its earlier value rather than a fixed 0.
    void _Revert() override {
        const Before before = m_before.Take();
        if (!before.found) return;
        EventScenario::instance().DeleteGainedReward(before.found->id, saveFlagID);
        TheBattle().GiveBackBattleItem(rewardId, *before.found);
        if (saveFlagID > 0) Mine().saveflags->RegisterSaveFlag(saveFlagID, before.flag);
    }

private:
    // An id counts if it has a row in at least one of the four reward tables; rewardType plays no
    // part in the test.
    bool IsReward() const {
        return Rows<Reward>()[rewardId] || Rows<RewardRank>()[rewardId] || Rows<RewardLv>()[rewardId] ||
               Rows<RewardVip>()[rewardId];
    }
    UnitData* Finder() const {
        constexpr int nobody = ClientConst::EVENT_UNIT_NOTHING, firstGroup = 1024, lastGroup = 1030;
        const ControlFlow& turns = Turns();
        const TroopMan& troops = TroopMan::instance();
        // Both ends of the group range are included: 1024 and 1030 are groups, while 1023 and 1031
        // are looked up as single units. For a group or for nobody, the unit under control is
        // taken.
        const bool isOne = unitID != nobody && (unitID < firstGroup || unitID > lastGroup);
        UnitData* finder = isOne ? troops.GetUnitID2Unit(unitID, "") : turns.controllingUnit();
        // When an enemy acts against one of the player's units, for example, the enemy is replaced
        // by its target.
        if (finder && UnitCommonFunc::GetUnitGroup(finder->unitSide()) != Zorvik::UnitGroup::OWNALLY)
            finder = turns.targetUnitData;
        if (finder && finder->isAlive() && !finder->isHiddenByEvent()) return finder;
        // The player's own units are asked before those of allies, so an ally is shown only if no
        // own unit is available.
        UnitData* const other = troops.GetBackUpAliveUnit(unitID, Zorvik::UnitSide::OWN);
        return other ? other : troops.GetBackUpAliveUnit(unitID, Zorvik::UnitSide::ALLY);
    }
    engine::Routine ShowFinder(int itemId) const {
        UnitData* const finder = Finder();
        // The figure is tested again after the popup, since it may have left the scene while the
        // player was reading.
        const engine::Ref<UnitFigure> figure = finder ? finder->figure : nullptr;
        if (BattleView* const view = Turns().view; view && finder && changeView) view->MoveCamera(*finder);
        if (figure) figure->Enqueue("GetItem");
        co_await ShowItem(itemId);
        if (figure) co_await figure->AwaitStates();
    }
    // Shows the popup and waits for it to close. An id without an item row, or a popup that can't
    // be made, ends the routine at once, so callers need no test of their own.
    static engine::Routine ShowItem(int itemId) {
        const Item* const item = Rows<Item>()[itemId];
        auto* const popup = item ? Util::InstantiateOnUIRoot<GetItemPopup>(PrefabsLib::m_getItem()) : nullptr;
        if (!popup) co_return;
        popup->Show(itemId, !LoadedSceneCheckUtil::isScenarioMap());
        Util::SetUILabel(popup->object().Find("Name"), item->name);
        const engine::Ref<GetItemPopup> shown = popup;
        const auto isRead = [] { return runningScript.isAuto(); };
        co_await EventScenario::Wait(1);
        // The wait of one second comes first, so in auto mode the popup stays up for that time
        // before isAuto ends it. Otherwise it lasts until it is closed or hidden.
        co_await engine::Until([=] { return !shown || !shown->object().IsActive() || isRead(); });
        if (shown) shown->HidePanel();
    }

    struct Before {
        const RewardInfo* found = nullptr;
        int flag = 0;
    };
    RunMemory<Before> m_before;
    // The latest result, kept for Run to display. Undoing relies on m_before instead, which holds
    // the state from before each run.
    const RewardInfo* m_found = nullptr;
};

// Saves a decision, and sends the letter that it brings.
struct EventCmd330 final : EventCmdBase {
    COMMAND(EventCmd330, 330, "GiveMail", saveFlagId, saveFlagValue, mailId, senderUnitId)
    bool CanBeDisabled() const override { return false; }
    int saveFlagId = 0, saveFlagValue = 0;
    int mailId = 0, senderUnitId = 0;
    engine::Routine Run() override {
        // A decision already stored with this value ends the command, so running the script again
        // sends no second letter.
        if (Mine().saveflags->GetSaveFlagValue(saveFlagId) == saveFlagValue) co_return;
        // An answer without a value counts as not saved. The letter goes out only after a
        // confirmed save, and only if both the letter and its sender are given; 0 in either means
        // a decision without a letter.
        const std::optional<bool> isSaved = co_await SaveChoice({saveFlagId}, saveFlagValue);
        if (isSaved.value_or(false) && mailId != 0 && senderUnitId != 0)
            co_await HttpRequest::SendAndWait("/mail/sendMailByEvent",
                                              {{"mailId", mailId}, {"senderId", senderUnitId}});
    }
};
struct EventCmd331 final : EventCmdBase {
    COMMAND(EventCmd331, 331, "MessageWithURL")
    bool CanBeDisabled() const override { return false; }
};

}  // namespace
