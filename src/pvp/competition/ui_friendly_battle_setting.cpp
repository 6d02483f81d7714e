/*
 * Shows the settings of a friendly match room, which are the map, the player's units and the fair
 * rule, and lets the members change them. The buttons for the map and the units only send a
 * message; the room's map and rule settings change when a message arrives in OnMessage, which
 * updates the shared RoomInfo() and then the display. Changing the map and editing units exclude
 * each other, which UpdateButtons shows by disabling the buttons.
 */
#include "pvp/competition/ui_friendly_battle_setting.h"

#include "battle/deck/ui_battle_formation.h"
#include "player/my_user_data.h"
#include "pvp/competition/competition_manager.h"
#include "pvp/competition/friendly_match_popups.h"
#include "pvp/competition/friendly_matching_room.h"
#include "pvp/competition/popup_competition_friendly_await.h"
#include "pvp/multiplay/multiplay_manager.h"
#include "pvp/pvp_map_info_list_item.h"
#include "ui/widget_util.h"

COMPONENT(UIFriendlyBattleSetting)

using Member = FriendlyMatchingRoomMember;

// Null without a room or when the player isn't a member of it. A result that isn't null therefore
// also means that RoomInfo() can be used, which the callers rely on.
static const Member* Me() { return RoomInfo() ? RoomInfo()->Find(Mine().info->uid) : nullptr; }

void UIFriendlyBattleSetting::Describe(engine::ComponentClass& type) {
    type.Operation("OnBtnChangeMap", &UIFriendlyBattleSetting::OnBtnChangeMap);
    type.Operation("OnBtnEditUnits", &UIFriendlyBattleSetting::OnBtnEditUnits);
    type.Operation("OnBtnSetFairRule", &UIFriendlyBattleSetting::OnBtnSetFairRule);
}
void UIFriendlyBattleSetting::OnStarted() {
    Match().OnFriendlyMatchingCallback.Add({this, &UIFriendlyBattleSetting::OnMessage});
}

// ---- Display

void UIFriendlyBattleSetting::UpdateUI() const {
    if (const auto* const map = object().GetInChildren<PvpMapInfoListItem>(true))
        map->UpdateUI(Competition().GetCompetitionBattleMode(), Competition().competitionId(), false);
    if (const auto* const deck = object().GetInChildren<UIBattleFormationFaces>(true))
        deck->UpdateUI(Competition().friendlyMatchUnitGroup.get());
    std::vector<engine::Object*> lines;
    // The children of "FairRule" are filled by position, so their order in the layout must match
    // the order of Limits(). A room without a rule shows the limits of a default FairRule.
    if (const engine::Object* const list = object().Find("FairRule"))
        for (int i = 0; i < list->childCount(); ++i) lines.push_back(list->Child(i));
    const FriendlyMatchingRoom* const room = RoomInfo();
    Util::SetUILabels(lines, (room && room->fairRule ? *room->fairRule : FairRule()).Limits());
    UpdateButtons();
}

void UIFriendlyBattleSetting::UpdateButtons() const {
    const Member* const mine = Me();
    const bool isHost = mine && mine->isHost;
    Util::SetObjectVisible(object().Find("EditFairRule"), isHost);
    Util::SetObjectVisible(object().Find("ChangeMap"), isHost);
    // Comes after the host's buttons are hidden, so someone who isn't a member doesn't see them,
    // and before RoomInfo() is used.
    if (!mine) return;
    // One member editing units blocks the map button, and a map change blocks the unit button;
    // each label names what is being waited for. A player who is ready can't edit units either.
    const bool isEditing = RoomInfo()->IsAnyPlayerEditingDeck(), isChanging = RoomInfo()->isChangingMap;
    Util::SetUILabel(object().Find("ChangeMap/Label"), isEditing ? "부대 편집중..." : "전장 변경");
    Util::SetButtonEnable(object().Find("ChangeMap"), !isEditing && !isChanging);
    Util::SetUILabel(object().Find("EditDeck/Label"), isChanging ? "전장 변경중..." : "부대 편집");
    Util::SetButtonEnable(object().Find("EditDeck"), !isChanging && !mine->isReady());
}

void UIFriendlyBattleSetting::ApplyFairRule() const {
    // Without a rule from the room, the rules in FairRuleManager stay as they are.
    if (!RoomInfo() || !RoomInfo()->fairRule) return;
    FairRuleManager& rules = FairRuleManager::instance();
    const EnumData::BattleMode mode = Competition().friendlyBattleMode();
    rules.OverrideFairRule(mode, *RoomInfo()->fairRule);
    rules.SetApplyFairRule(mode, true);
    // Comes last, after the room's rule has been set and switched on for the friendly mode.
    rules.UpdateFairRule();
}
void UIFriendlyBattleSetting::ShowRandomMap(int mapId, engine::Callback<void()> onEnd) const {
    // Without a map item there is nothing to animate, so onEnd is called at once; otherwise the
    // caller would wait for it forever.
    if (auto* const map = object().GetInChildren<PvpMapInfoListItem>(true))
        map->ShowRandomMap(mapId, std::move(onEnd));
    else
        onEnd();
}

// ---- The player's actions

void UIFriendlyBattleSetting::OnBtnChangeMap() {
    // A player who isn't the host gets the room requested anew instead. For the host,
    // isChangingMap isn't set here but when OnMessage receives "ChangingMap".
    if (!Me() || !Me()->isHost) return RequestRoom();
    Match().FriendlyMatchUpdate({{"type", "ChangingMap"}, {"roomId", RoomInfo()->roomId}});
}
void UIFriendlyBattleSetting::OnBtnEditUnits() {
    // Editing can begin only from Standby; in other states the room is requested anew. The new
    // state is sent as a number and isn't written to the local member here.
    if (!Me() || Me()->state != Member::PlayerState::Standby) return RequestRoom();
    Match().FriendlyMatchUpdate({{"type", "ChangeState"},
                                 {"roomId", RoomInfo()->roomId},
                                 {"uid", Me()->uid},
                                 {"state", ToInt(Member::PlayerState::EditingDeck)}});
}
void UIFriendlyBattleSetting::OnBtnSetFairRule() {
    if (RoomInfo() && RoomInfo()->fairRule)
        PopupCompetitionFriendlyMatchFairRuleSetting::Show(*RoomInfo()->fairRule);
}

void UIFriendlyBattleSetting::OnMessage(const JsonObject& message) {
    // Messages without a room are dropped, since everything below uses RoomInfo().
    if (!RoomInfo()) return;
    const std::string type = message.Get("type", "");
    if (type == "ChangingMap" || type == "CancelChangeMap") {
        RoomInfo()->isChangingMap = type == "ChangingMap";
        UpdateButtons();
        // All members get their buttons updated, but only the host gets the map selection.
        if (RoomInfo()->isChangingMap && Me() && Me()->isHost)
            PopupCompetitionFriendlyBattleMapSelect::Show(RoomInfo()->roomId, Competition().competitionId());
    } else if (type == "ChangeFairRule" && message.Find("fairRule")) {
        // The rule is read into the room first, because ApplyFairRule and UpdateUI both take it
        // from there.
        RoomInfo()->ReadFairRule(message.Object("fairRule"));
        ApplyFairRule();
        UpdateUI();
    }
}
