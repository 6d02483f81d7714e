/*
 * Shows the result of an attack on a battle field, reports it to the server and leads on to the
 * field's defence. ShowFinish fills in what is known locally and starts the routine that sends the
 * result; rewards and celebrations follow only when the server has accepted it. GoToRecon is the
 * step from a victory to the arrangement of the defence.
 */
#include "pvp/battlefield/finish_battle_field.h"

#include "core/battle/scene_data_pipe.h"
#include "core/looks/sprites_lib.h"
#include "core/texts/number_util.h"
#include "guild/guild_ui_mark_name.h"
#include "player/contests/opponent_user_data.h"
#include "player/missions/common_missions_distribution.h"
#include "player/missions/user_achievements.h"
#include "player/my_user_data.h"
#include "player/nation_name.h"
#include "player/user_info.h"
#include "pvp/battlefield/battle_field_controller.h"
#include "script/event_scenario.h"
#include "ui/widget_util.h"
#include "world/map/world_map_control_flow.h"

COMPONENT(FinishBattleField)

void FinishBattleField::Describe(engine::ComponentClass& type) {
    FinishBase::Describe(type);
    type.Operation("GoToRecon", &FinishBattleField::GoToRecon);
}

void FinishBattleField::SetButtonsEnable(bool isEnable) const {
    for (const char* const button : {"BottomMenu/BtnBattleFieldDefense", "BottomMenu/BtnClose"})
        Util::SetButtonEnable(object().Find(button), isEnable);
}

void FinishBattleField::ShowFinish() {
    FinishBase::ShowFinish();
    Util::SetUILabel(object().Find("State"), isWin() ? "점령 성공" : "점령 실패");
    // A victory adds 1 to both achievements: one is reported with the value 0, the other with the
    // id of the field that was attacked. A defeat adds nothing.
    if (isWin())
        for (const auto& [what, value] :
             {std::pair(EnumData::AchievementCheckType::VICTORY_SIEGE_WARFARE, 0),
              {EnumData::AchievementCheckType::CONQUEST_BATTLEFIELD, ActingFieldId()}})
            Mine().achievements->OnUpdateAchievement(what, value, 1);
    // Exactly one of the two buttons is shown at first: the defence after a victory, closing after
    // a defeat. GoToRecon brings the close button back for the winner.
    Util::SetObjectVisible(object().Find("BottomMenu/BtnBattleFieldDefense"), isWin());
    Util::SetObjectVisible(object().Find("BottomMenu/BtnClose"), !isWin());

    const UserInfo& opponent = *OpponentUserData::instance().info;
    Util::SetUILabel(object().Find("Enemy/Name"), {"{0}", NationName(opponent.uid, opponent.nationName)});
    Util::SetUITexture(object().Find("Enemy/Face"), SpritesLib::GetUserVisibleFaceUnitTexture(&opponent));
    if (auto* const guild = object().GetInChildren<GuildUIMarkName>(true)) guild->SetUserId(opponent.uid);
    StartRoutine(SendBattleFieldBattleEnd());
}

engine::Routine FinishBattleField::SendBattleFieldBattleEnd() {
    RequestArguments arguments{{"fieldId", ActingFieldId()},
                               {"index", BattleFieldController::instance().opponentBFIndex()},
                               {"isWin", isWin()},
                               {"gainedItems", EventScenario::instance().SerializeGainedRewards()},
                               {"data", PrepareBattleResult(isWin(), true, false)},
                               {"attackGroup", TheBattle().GetPickedUnitIdsString()},
                               {"ownedInfo", Mine().battleFields->SerializeToInfo()}};
    // Each group is sent under the name with the same index, so the order of the deck must match
    // groupNames: the group at index 0 goes out as groupNames[0]. Without a deck for this field,
    // the report is sent without these arguments.
    if (const auto defence = UserBattleFields::GetAutoDefenseDeck(ActingFieldId()))
        for (std::size_t i = 0; i < defence->size(); ++i)
            arguments.emplace_back(UserBattleFields::groupNames[i], (*defence)[i]);
    const Reply reply = co_await HttpRequest::SendAndWait("/battleField/endBattleFieldAttack", arguments);
    // When the request fails, the routine ends after telling the player, so no rewards are filled
    // in and no celebrations start.
    if (!reply.success()) {
        co_await ShowResultFail(reply);
        co_return;
    }
    // The callback fills the reward labels from the reply, where a missing amount is shown as 0.
    // The experience that TakeResult returns is needed for the celebrations below.
    const int addUserExp = TakeResult(reply, [&] {
        for (const auto& [label, key] :
             {std::pair("Gold", "addGold"), {"Silver", "addSilver"}, {"Food", "addFood"}})
            Util::SetUILabel(object().Find("Reward/" + std::string(label)),
                             Util::Commify(reply.body().Get(key, 0)));
        SetRewardsGainedInThisBattle(reply.packet().Array("gainedItemsInBattle"));
        UpdateRewardUI(1, RewardInfo::Deserialize(reply.body().Object("sealRewardItems")),
                       object().Find("Item/Scroll View/Grid"), true);
    });
    CommonMissionsDistribution::CheckMissions();
    co_await ShowCelebrations(addUserExp);
    // Reached only after the celebrations have ended, since they are awaited.
    SetButtonsEnable(true);
}

void FinishBattleField::GoToRecon() {
    TheBattle().ClearInfo(false);
    WorldMapControlFlow::instance().DefenseDeckBattleField();
    // The way to the world map stays open, in case the server refuses the defence.
    engine::Object* const close = object().Find("BottomMenu/BtnClose");
    if (!close) return;
    close->SetLocalPosition({170, 0});
    close->SetActive(true);
}
