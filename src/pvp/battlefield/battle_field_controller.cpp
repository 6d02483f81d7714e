/*
 * Takes the player from the server's queue to a ground that can be attacked, and on to the scene
 * "Recon". TakePlace asks for the place in the queue: place 1 leads to SearchBattleField, a later
 * one to a popup, from which OnUpdate repeats the question. A ground that is found goes into
 * attackFieldData, and the scene changes once GetOpponentData has loaded its owner. Replies can
 * arrive after the player has left the queue, so m_isWaiting is checked when the routines of the
 * queue resume. The defence takes a separate way through LoadDefence and m_defence.
 */
#include "pvp/battlefield/battle_field_controller.h"

#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "core/loaded_scene_check_util.h"
#include "core/zorvik_load_indicator.h"
#include "data/tables/battle_fields.h"
#include "engine/application.h"
#include "net/http_request.h"
#include "player/contests/opponent_user_data.h"
#include "player/my_user_data.h"
#include "player/user_data_set.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "world/areainfo/panel_area_info.h"
#include "world/map/world_map_control_flow.h"
#include "world/recon/recon_controller.h"

COMPONENT(BattleFieldController)

static double Now() { return engine::Application::instance().time().sinceStart; }

static LocalizedText ErrorText(std::string_view error) {
    return {"오류가 발생했습니다. 다시 시도해 주세요. (code : {0})", Util::GetBattleFieldErrorCode(error)};
}
bool BattleFieldController::ShowResponseError(const JsonObject& packet, engine::Callback<void()> onConfirm) {
    // An error needs both "success" set to false and an "errorType"; a packet without "success"
    // counts as a success. A refusal without "errorType" returns false and shows nothing, which is
    // why SetBattleFieldDefenseUnits has a text of its own for it.
    if (packet.Get("success", true) || !packet.Find("errorType")) return false;
    const std::string error = packet.Get("errorType", "");
    LocalizedText text = ErrorText(error);
    if (error == "daily cooltime") text = "중립 거점 점령은 하루에 한번 점령할 수 있습니다.";
    if (error == "disabled") text = "광산이 무너져 복구 중입니다.";
    PanelPopup1BtnConfirm::ShowPopup("안내", text, {.onConfirm = std::move(onConfirm)});
    return true;
}

// ---- The queue

void BattleFieldController::RequestAddWaitUser(SearchType type) {
    m_searchType = type;
    // Has to be set before the request starts, because TakePlace gives up on a reply that finds it
    // false.
    m_isWaiting = true;
    PanelAreaInfo::EnableReconBtn(false);
    ZorvikLoadIndicator::instance().StartInScene(TakePlace("/battleField/addWaitUser"));
}

engine::Routine BattleFieldController::TakePlace(const char* path) {
    const Reply reply = co_await HttpRequest::SendAndWait(path, {{"fieldId", ActingFieldId()}});
    if (!m_isWaiting) co_return;  // the player has left the queue meanwhile
    // With the popup open a failed request does not end the queue: m_isWaiting stays true, and
    // OnUpdate asks again after the next interval.
    if (!reply.success() || ShowResponseError(reply.packet())) {
        EndWithoutPopup();
        co_return;
    }
    constexpr int first = 1;
    m_waitIndex = reply.packet().Get("waitUserIndex", first);
    if (m_waitIndex == first)
        ZorvikLoadIndicator::instance().StartInScene(SearchBattleField());
    else
        ShowPopupWaitIndex();
}

// Lets the player search again, unless the queue's popup is open: there the queue goes on, and can be left.
void BattleFieldController::EndWithoutPopup() const {
    if (!m_popupWaitUser) PanelAreaInfo::EnableReconBtn(true);
}

LocalizedText BattleFieldController::WaitText() const {
    constexpr std::array dots{"", ".", ".."};
    // The dots show that the wait goes on: seconds 0, 1 and 2 give none, one and two, and second 3
    // starts again with none (3 % 3 = 0).
    return {"현재 대기 중 군주님은 [FF0000]{0}[-] 입니다.{1}", m_waitIndex,
            dots[static_cast<std::size_t>(m_shownSeconds) % dots.size()]};
}

void BattleFieldController::ShowPopupWaitIndex() {
    m_askedTime = Now();
    m_shownSeconds = 0;
    if (m_waitIndex == 0) return EndWithoutPopup();  // the server has told no place in the queue
    if (m_popupWaitUser)
        m_popupWaitUser->SetLabel2(WaitText());
    else
        m_popupWaitUser =
            PanelPopup1BtnConfirm::ShowPopup("대기", WaitText(),
                                             {.onConfirm = [this] { StartRoutine(CancelWaitUser()); },
                                              .confirm = "취소",
                                              .ignoreTappingOutside = true});
}

void BattleFieldController::OnUpdate() {
    if (!m_popupWaitUser || !m_isWaiting) return;
    const int seconds = static_cast<int>(Now() - m_askedTime);
    if (seconds >= ClientConst::BattleFieldCheckWaitUserDuration) {
        // Restarted before the reply is there, or the next frames would send the same request
        // again.
        m_askedTime = Now();
        ZorvikLoadIndicator::instance().StartInScene(TakePlace("/battleField/checkWaitUser"));
    } else if (std::exchange(m_shownSeconds, seconds) != seconds) {
        m_popupWaitUser->SetLabel2(WaitText());
    }
}

engine::Routine BattleFieldController::CancelWaitUser() {
    // Cleared before the request, so that a reply to an earlier question of the queue is dropped
    // while the server is still working on this one.
    m_isWaiting = false;
    const Reply reply =
        co_await HttpRequest::SendAndWait("/battleField/cancelWaitUser", {{"fieldId", ActingFieldId()}});
    if (reply.success()) ShowResponseError(reply.packet());
    ClosePopupWaitIndex();
}

void BattleFieldController::ClosePopupWaitIndex() {
    m_isWaiting = false;
    if (m_popupWaitUser) m_popupWaitUser->ClosePanel();
    m_popupWaitUser = nullptr;
    PanelAreaInfo::EnableReconBtn(true);
}

// ---- The search for a ground

// Others attack the same grounds.
static void TellWhetherChanged(const Reply& reply) {
    if (reply.errorType() == "changed status")
        PanelPopup1BtnConfirm::ShowPopup("실패", "격전지 정보가 변경되었습니다. 다시 시도해주세요.");
}

void BattleFieldController::RequestSearchBattleField() {
    ZorvikLoadIndicator::instance().StartInScene(SearchBattleField());
}

engine::Routine BattleFieldController::SearchBattleField() {
    // Remembered before the wait, because the reply is handled by where the search began: in the
    // queue, or in "Recon" for another ground.
    const bool isChange = LoadedSceneCheckUtil::isRecon();
    const Reply reply = co_await HttpRequest::SendAndWait(
        "/battleField/searchBattleField",
        {{"fieldId", ActingFieldId()}, {"searchType", ToInt(m_searchType)}});
    // A find from the queue clears the flag on the way to "Recon", so it counts for a search from
    // the queue and is passed over there.
    if (!isChange && !m_isWaiting) co_return;
    const JsonObject packet = reply.packet();
    if (!reply.success()) {
        TellWhetherChanged(reply);
        EndWithoutPopup();
        co_return;
    }
    const bool isFound = packet.Find("battleField") != nullptr;
    // Comes before ShowResponseError, so in "Recon" a reply without a ground leads to the offer
    // even if it names an error.
    if (isChange && !isFound) {
        ZorvikLoadIndicator::instance().StartInScene(OfferWorldMap());
        co_return;
    }
    if (ShowResponseError(packet)) {
        EndWithoutPopup();
        co_return;
    }
    if (!isFound) {  // the player stays in the queue
        // The popup shows the place known so far. OnUpdate asks for it again later, and place 1
        // then leads back to this search.
        ShowPopupWaitIndex();
        co_return;
    }
    attackFieldData = {};
    if (!engine::Guard("a battle field", [&] { attackFieldData.Read(packet.Object("battleField")); })) {
        EndWithoutPopup();
        co_return;
    }
    m_opponentBFIndex = attackFieldData.Index;
    m_rematchedTime = Now();
    // A search from "Recon" renews only m_rematchedTime: looking for another ground restarts the
    // wait for the next change, but gives no more time to look around.
    if (!isChange) {
        m_foundTime = Now();
        ClosePopupWaitIndex();
    }
    if (co_await GetOpponentData()) WorldMapControlFlow::ChangeScene("Recon", false);
}

engine::Routine BattleFieldController::OfferWorldMap() {
    const engine::Ref popup = PanelPopup2Buttons::CreateInstance();
    if (!popup) co_return;
    popup->SetTitle("격전지 정찰 확인");
    popup->SetLabel2(
        "현재 진입 가능한 다른 격전지가 없습니다.\n현재 격전지에 참여하거나 대기열에 진입해야 합니다.");
    popup->SetYes("전략 지도로");
    popup->ShowPanel();
    if (!co_await WaitForYes(popup)) co_return;
    if (ReconController* const scene = ReconController::instance()) scene->GoWorldmap();
}

// Loads the owner of the ground. False when there is nobody to fight against.
engine::RoutineOf<bool> BattleFieldController::GetOpponentData() {
    const Reply reply = co_await HttpRequest::SendAndWait(
        "/battleField/getOpponentData", {{"fieldId", ActingFieldId()}, {"index", m_opponentBFIndex}});
    TellWhetherChanged(reply);
    if (!reply.success() || ShowResponseError(reply.packet())) co_return false;
    const JsonObject opponent = reply.packet().Object("targetUserData");
    if (!opponent.Find("user")) co_return false;
    SceneDataPipe& battle = TheBattle();
    const BattleField* const field = Rows<BattleField>()[ActingFieldId()];
    if (field && !battle.isBattleFieldMode()) {  // another owner of the ground meets the same heroes
        battle.Prepare({.mode = EnumData::BattleMode::BattleField, .battlemapID = field->battleMap});
        battle.PickInitialUnits(false, false);
    }
    UserDataSet::instance().DestroyOpponentUserData();
    battle.opponentData = opponent.members();
    OpponentUserData::instance().Deserialize(opponent);
    // The owner's data can hold the same ground; then they replace what the search has told about
    // it.
    if (const auto& held = (*OpponentUserData::instance().battleFields)[ActingFieldId()])
        attackFieldData = *held;
    co_return co_await GetBattleFieldUnits();
}

engine::RoutineOf<bool> BattleFieldController::GetBattleFieldUnits() {
    const Reply units =
        co_await HttpRequest::SendAndWait("/battleField/getBattleFieldUnits", {{"fieldId", ActingFieldId()}});
    co_return units.success() && !ShowResponseError(units.packet());
}

int BattleFieldController::GetReconRemainTime() const {
    // Fractions of a second are cut from the elapsed time: after 12.9 seconds 12 are taken off.
    // Once the time is over, the result goes below 0.
    return ClientConst::BattleFieldReconDuration - static_cast<int>(Now() - m_foundTime);
}
int BattleFieldController::GetRematchingWait() const {
    // Rounded up, so with 0.2 seconds left it still says 1 and does not reach 0 too early.
    return static_cast<int>(std::ceil(ClientConst::BattleFieldRematchingTerm - (Now() - m_rematchedTime)));
}

// ---- The defence

void BattleFieldController::ArrangeDefence() { ZorvikLoadIndicator::instance().StartInScene(LoadDefence()); }

engine::Routine BattleFieldController::LoadDefence() {
    if (!co_await GetBattleFieldUnits()) co_return;
    co_await HttpRequest::SendAndWait(
        "/quickBattleDeck/get",
        {{"battleType", ToInt(EnumData::BattleMode::BattleFieldDefenseDeck)}, {"fieldId", ActingFieldId()}});
    // Copies the groups that GetBattleFieldUnits has just loaded, so it cannot move before that
    // request. Prepare leaves the picked heroes as they are.
    m_defence.PickInitialUnits();
    m_defence.Prepare();
    WorldMapControlFlow::ChangeScene("Recon", false);
}

engine::RoutineOf<bool> BattleFieldController::SetBattleFieldDefenseUnits() {
    RequestArguments arguments{{"fieldId", ActingFieldId()},
                               {"ownedInfo", Mine().battleFields->SerializeToInfo()}};
    // The group's number is its index in groupNames, so the order of the names decides under which
    // one a group is stored.
    for (std::size_t i = 0; i < UserBattleFields::groupNames.size(); ++i)
        arguments.emplace_back(UserBattleFields::groupNames[i],
                               m_defence.SerializeGroup(static_cast<int>(i)));
    const Reply reply =
        co_await HttpRequest::SendAndWait("/battleField/setBattleFieldDefenseUnits", arguments);
    if (!reply.success()) co_return false;
    const JsonObject packet = reply.packet();
    if (packet.Get("success", true)) co_return true;
    if (packet.Get("errorType", "") == "not owned")
        PanelPopup1BtnConfirm::ShowPopup("안내", "중립 거점을 약탈당해 방어 부대를 배치할 수 없습니다.");
    else if (!ShowResponseError(packet))
        PanelPopup1BtnConfirm::ShowPopup("안내", ErrorText(""));
    co_return false;
}
