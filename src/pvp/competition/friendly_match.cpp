// Friendly matches of CompetitionManager: the map, and the player's heroes for it.

#include "core/client_const.h"
#include "core/texts/format.h"
#include "engine/application.h"
#include "engine/device/preferences.h"
#include "engine/drawing/text.h"
#include "net/server_time.h"
#include "player/my_user_data.h"
#include "player/units/fair_rule.h"
#include "player/units/user_unit_groups.h"
#include "player/units/user_units.h"
#include "pvp/competition/competition_manager.h"
#include "pvp/competition/friendly_matching_room.h"
#include "pvp/multiplay/multiplay_manager.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/popups/panel_popup_center_text.h"

using EnumData::FriendlyMatchingError;

// Gives an empty text when the player is in no room, so callers can put the result into a message
// without a check.
std::string CompetitionManager::friendlyMatchingRoomId() const {
    return friendlyMatchingRoom ? friendlyMatchingRoom->roomId : std::string();
}

// ---- The player's heroes

static std::string UnitsKey(int competitionId) {
    // The key contains both the player's uid and the id of the competition, so accounts that share
    // a device, and different maps, each keep a list of their own.
    return Format(ClientConst::COMPETITION_FRIENDLY_UNITS_SRL_KEY, Mine().info->uid, competitionId);
}
void CompetitionManager::SetFriendlyMatchPickUnits(const std::vector<std::uint64_t>& srls) {
    std::string list;
    // The heroes 11 and 22 become "11,22". The order matters, because InitFriendlyMatchPickUnits
    // derives the held heroes from it.
    for (const std::uint64_t srl : srls) list += (list.empty() ? "" : ",") + std::to_string(srl);
    engine::Stored().SetText(UnitsKey(friendlyMatchId()), list);
    engine::Stored().Flush();  // a client that stops in the match finds the heroes again
    // Builds the group from the text just stored, so a fresh choice and one found after a restart
    // take the same path. It has to come after SetText.
    InitFriendlyMatchPickUnits();
}
// Replaces the group by a new one for the current friendlyMatchId. Whoever still shares the old
// group keeps it unchanged.
void CompetitionManager::InitFriendlyMatchPickUnits() {
    const std::string list = engine::Stored().GetText(UnitsKey(friendlyMatchId()));
    friendlyMatchUnitGroup = std::make_shared<UserUnitGroup>();
    int place = -1;
    for (const std::string_view srl : text::Split(list, ',')) {
        // Counted before the check of the hero, so a lost hero still uses up its place. With
        // "5,7,9", a holdCount of 2 and hero 5 gone, 7 has place 1 and is held, while 9 has place
        // 2 and isn't.
        ++place;
        // An entry that isn't a number is looked up as 0 instead of ending the loop.
        const auto& hero = (*Mine().units)[text::Parse<std::uint64_t>(srl).value_or(0)];
        if (!hero) continue;  // the player no longer has this hero
        const auto unit = std::make_shared<UserUnitGroup::UnitInfo>();
        unit->unitId = hero->id;
        // Takes no argument, so unitId has to be set before it.
        unit->UpdateEquipment();
        unit->holdUnit = place < holdCount();
        friendlyMatchUnitGroup->unitList.push_back(unit);
    }
}

// ---- Switching to friendly matches and back

void CompetitionManager::BeginFriendlyMatch() {
    Match().InitMode(Multiplay::MultiplayMode::Normal, true);
    ChangeCompetitionBattleMode();
}
void CompetitionManager::SetCancelFriendlyMatch() {
    // Drops the override of the fair rule before the flag of InitMode goes back to false, the
    // reverse of BeginFriendlyMatch.
    FairRuleManager::instance().ClearOverriden(friendlyBattleMode());
    Match().InitMode(Multiplay::MultiplayMode::Normal, false);
    ChangeCompetitionBattleMode();
}
void CompetitionManager::ChangeFriendlyMap(int id) {
    SetCompetitionId(id);
    ChangeCompetitionBattleMode();
    // The heroes are stored by friendlyMatchId, so they are loaded again once the new id and its
    // battle mode are set.
    InitFriendlyMatchPickUnits();
}

void CompetitionManager::ShowErrorPopupOnFriendlyMatching(FriendlyMatchingError error,
                                                          const JsonObject& data) {
    using enum FriendlyMatchingError;
    const auto tell = [](const char* title, const char* text) {
        PanelPopup1BtnConfirm::ShowPopup(title, text, {.depthGrade = DepthManager::Grade::Urgent5th});
    };
    switch (error) {
        // Shows nothing, so a caller may pass on a result without testing it for an error first.
        case None:
            break;
        case InvalidRoomId:
            return tell("입장 불가", "잘못된 친선전 번호 입니다.");
        case AlreadyJoin:
            return tell("입장 불가", "입장할 수 없는 상태입니다.");
        case RoomIsFull:
            return tell("입장 불가", "대기실 인원이 최대치 입니다.");
        case BattleState:
            return tell("입장 불가",
                        "이미 대전이 시작되었습니다.\n시작 전에 대기실에 들어와야 관전할 수 있습니다.");
        case Kickedout: {
            // A kicked player also has to see how long the ban lasts, so this case builds its own
            // popup instead of using tell.
            auto* const popup = PanelPopup2Buttons::CreateInstance();
            if (!popup) return;
            popup->SetTitle("입장 불가");
            popup->SetConfirm("확인");
            // The server sends a duration, and the popup wants a point in time: with a remainedSec
            // of 90 it gets the server's present time plus 90 seconds. Without "info" the popup
            // has only its title and button.
            if (data.Find("info"))
                popup->SetRemainedTime(
                    ServerTime::Now() + TimeSpan::FromSeconds(data.Object("info").Get("remainedSec", 0)),
                    "잠시동안 다시 입장할 수 없습니다.");
            popup->DepthGrade = DepthManager::Grade::Urgent5th;
            return popup->ShowPanel();
        }
        case NotHost:
            return tell("알림", "권한이 없습니다.");
        case NoMember:
            PanelPopupCenterText::Show("해당 국가가 대기실에 없습니다.", 2);
    }
}
