/*
 * Lists the guild's weekly reservations and lets members with the right to it add and delete them
 * and switch the rage calibration. ShowPanelImpl draws the list for everyone but sets up the
 * controls only for those members. Each control writes its choice into a field and refreshes the
 * summary, and Add sends the fields as they then stand. The three requests share m_request, so one
 * that is running blocks the others. The reservations are only read here: after a successful reply
 * the list is drawn from them again.
 */
#include "modes/raids/guild_raid_reserves.h"

#include "core/looks/prefabs_lib.h"
#include "core/texts/number_util.h"
#include "core/texts/time_texts.h"
#include "data/tables/raids.h"
#include "engine/drawing/text.h"
#include "guild/guild_manager.h"
#include "guild/guild_permission.h"
#include "modes/raids/guild_raid.h"
#include "modes/raids/raid_manager.h"
#include "player/missions/raid_util.h"
#include "player/missions/user_raids.h"
#include "player/my_user_data.h"
#include "player/user_options.h"
#include "ui/construction.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/popups/panel_popup_2buttons.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/zorvik_tab_buttons.h"
#include "ui/widgets/quantity_slider.h"

COMPONENT(RaidAwakenReserveSetupPopup)

using EnumData::RaidType;

// Fetched through the player's data at each use instead of being kept, so that code after a reply
// sees the reservations as they are then.
static const UserRaidAwakenReserves& Reserves() { return *Mine().raidAwakenReserves; }
// The tabs are named by number. Beasts and days use it as it is; difficulties take 1 off, because
// they count from 0.
static int NumberOf(const ZorvikButton& tab) { return text::Parse<int>(tab.object().name()).value_or(0); }

void RaidAwakenReserveSetupPopup::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("ScheduleAddClicked", &RaidAwakenReserveSetupPopup::ScheduleAddClicked);
    type.Operation("RageCalibrateClicked", &RaidAwakenReserveSetupPopup::RageCalibrateClicked);
}

void RaidAwakenReserveSetupPopup::Show() {
    auto* const popup =
        Util::InstantiateOnUIRoot<RaidAwakenReserveSetupPopup>(PrefabsLib::RaidAwakenReserveSetup());
    if (popup) popup->ShowPanel();
}

void RaidAwakenReserveSetupPopup::ShowPanelImpl() {
    const bool mayChange = GuildPermission::HasPermission(GuildPermission::ReserveRaidAwaken);
    Util::SetObjectVisible(object().Find("Setup"), mayChange);
    Util::SetObjectVisible(object().Find("NoRight"), !mayChange);
    // A copy that the popup changes on its own: the box, the question and Add go by it, not by the
    // reservations.
    m_rageCalibrate = Reserves().CheckCalibrateEnabled();
    UpdateReserveInfoUI();
    UpdateCalibrateUI();
    // The list and the box are already drawn, so other members see them. The hidden controls get
    // no handlers.
    if (!mayChange) return;

    // The order has to follow the beasts' type numbers, since type 3 reads entry 2. A beast can be
    // chosen only if its option is on and the table has a row for it at difficulty 0.
    constexpr bool UserOptions::*offered[] = {
        &UserOptions::raidBlueDragonEnable, &UserOptions::raidVermilionBirdEnable,
        &UserOptions::raidWhiteTigerEnable, &UserOptions::raidBlackTortoiseEnable};
    for (int type = 1; type <= 4; ++type)
        Util::SetButtonEnable(object().Find("Setup/Bosses/" + std::to_string(type)),
                              UserOptions::instance().*offered[type - 1] && GuildRaidRow(type, 0));
    // The handler goes in before the first tab is selected, so that this selection can already
    // reach it and bring the field in line with the tab.
    const auto begin = [this](const char* strip, auto handler, const char* first) {
        auto* const tabs = object().Find(strip)->Get<ZorvikTabButtons>();
        tabs->OnTabChanged.Add({this, handler});
        tabs->SelectTab(first);
    };
    // The slider keeps a reference to value and writes through it long after this call has
    // returned, so only fields of the popup may be passed, never a local variable.
    const auto offer = [this](const char* name, QuantitySlider::Range range, int& value) {
        auto* const slider = object().Find(name)->Get<QuantitySlider>();
        slider->OnChanged = {this, [this, &value](int chosen) {
                                 value = chosen;
                                 UpdateMultiplierInfo();
                             }};
        slider->Set(range);
    };
    begin("Setup/Bosses", &RaidAwakenReserveSetupPopup::OnRaidTypeChanged, "1");
    begin("Setup/Levels", &RaidAwakenReserveSetupPopup::OnDifficultyChanged, "1");
    begin("Setup/Days", &RaidAwakenReserveSetupPopup::OnDayChanged, "1");
    offer("Setup/Hour", {.min = 0, .max = 23, .value = 0}, m_hour);
    offer("Setup/Multiplier", {.min = 1, .max = 10, .value = 1}, m_multiplier);
}

void RaidAwakenReserveSetupPopup::OnRaidTypeChanged(ZorvikButton& tab) {
    m_raidType = NumberOf(tab);
    const auto& info = Mine().raidAwakenInfos->GetRaidAwakenInfo(GuildManager::myGuildId());
    // The highest difficulty belongs to one beast, so the levels have to be enabled anew whenever
    // another is chosen. Without raid info only the first level is open.
    const int highest = info ? info->GetHighestDifficulty(m_raidType) : 0;
    for (int level = 0; level < 4; ++level)
        Util::SetButtonEnable(object().Find("Setup/Levels/" + std::to_string(level + 1)), level <= highest);
    // The level chosen for the last beast may be closed for this one. With difficulty 3 chosen and
    // a highest of 1, tab "2" is selected, and OnDifficultyChanged lowers m_difficulty to 1.
    if (highest < m_difficulty)
        object().Find("Setup/Levels")->Get<ZorvikTabButtons>()->SelectTab(std::to_string(highest + 1));
    UpdateMultiplierInfo();
}
void RaidAwakenReserveSetupPopup::OnDifficultyChanged(ZorvikButton& tab) {
    m_difficulty = NumberOf(tab) - 1;
    UpdateMultiplierInfo();
}
void RaidAwakenReserveSetupPopup::OnDayChanged(ZorvikButton& tab) {
    m_day = NumberOf(tab);
    UpdateMultiplierInfo();
}

// Each handler ends here, because the time and the cost are put together from several controls.
void RaidAwakenReserveSetupPopup::UpdateMultiplierInfo() const {
    Util::SetUILabel(object().Find("Setup/When"),
                     {"매주 {0} {1:00} 시",
                      LocalizedText(Util::GetDayOfWeekFullString(DayOfWeek{m_day})).Build(), m_hour});
    // A beast that costs 500 shows 2,000 at a multiplier of 4. Without a table row the label keeps
    // its last text.
    if (const Raid* const raid = GuildRaidRow(m_raidType, m_difficulty))
        Util::SetUILabel(object().Find("Setup/Cost"), {"보상 {0}배 / 소모 분노 {1}", m_multiplier,
                                                       Util::Commify(raid->entCost * m_multiplier)});
}

void RaidAwakenReserveSetupPopup::UpdateReserveInfoUI() {
    // Counts the rows filled so far and not the reservations passed, so that skipped ones leave no
    // gap in the list.
    int place = 0;
    for (const auto& reserve : Reserves()) {
        const Raid* const raid = GuildRaidRow(reserve->RaidType, reserve->Difficulty);
        // Deleted reservations and those without a table row get no place. Neither do those for
        // which the popup has no row left, as Find then returns nothing.
        engine::Object* const row =
            raid && !reserve->Deleted ? object().Find("Rows/" + std::to_string(place + 1)) : nullptr;
        if (!row) continue;
        ++place;
        row->SetActive(true);
        Util::SetUILabel(
            row->Find("Label"),
            {"매주 {0}요일, {1:00}:00, 각성 {2}({3}), {4}각성, ({5}분노)",
             LocalizedText(Util::GetDayOfWeekString(DayOfWeek{reserve->DayOfWeek})).Build(), reserve->Hour,
             LocalizedText(Util::GetRaidBossNameByType(RaidType{reserve->RaidType})).Build(),
             LocalizedText(Util::GetRaidDifficultyString(reserve->Difficulty)).Build(), reserve->Multiplier,
             Util::Commify(raid->entCost * reserve->Multiplier)});
        engine::Object* const button = row->Find("Delete");
        Util::SetObjectVisible(button, GuildPermission::HasPermission(GuildPermission::ReserveRaidAwaken));
        // Rows are used again at each update, so the old click is replaced and not added to;
        // otherwise one tap would also ask for an earlier reservation. The index is copied from
        // the reservation because it can differ from the place: if number 1 is skipped between 0
        // and 4, the second row deletes 4.
        Util::ReplaceButtonClick(button, {this, [this, index = reserve->Idx] {
                                              if (!m_request.IsRunning())
                                                  m_request = StartRoutine(Delete(index));
                                          }});
    }
    // Has to come before the loop below, which goes on counting with place.
    Util::SetObjectVisible(object().Find("Empty"), place == 0);
    // With two rows filled this starts at row 3 and stops at the first number that doesn't exist,
    // so the rows have to be numbered without gaps.
    while (engine::Object* const unused = object().Find("Rows/" + std::to_string(++place)))
        unused->SetActive(false);
}

// ---- Changing appointments

void RaidAwakenReserveSetupPopup::ScheduleAddClicked() {
    const auto refuse = [](const char* why) { PanelPopup1BtnConfirm::ShowPopup("예약 실패", why); };
    // A negative index means that no slot is free. This and the test for the day come first, so
    // that a refused choice costs no request.
    if (Reserves().GetEmptyIndex() < 0) return refuse("7개 이상의 예약 일정은 등록할 수 없습니다.");
    if (Reserves().CheckDuplicatedDayOfWeek(m_day))
        return refuse("각 요일 별로 1개의 일정만 등록할 수 있습니다.");
    if (!m_request.IsRunning()) m_request = StartRoutine(Add());
}
engine::Routine RaidAwakenReserveSetupPopup::Add() {
    // The first free slot is looked up again for the request. The calibration goes along because a
    // box ticked while there were no reservations has not been sent yet.
    const Reply reply =
        co_await RaidManager::instance().RequestAddReserve({{"idx", Reserves().GetEmptyIndex()},
                                                            {"dayofweek", m_day},
                                                            {"hour", m_hour},
                                                            {"raidType", m_raidType},
                                                            {"difficulty", m_difficulty},
                                                            {"multiplier", m_multiplier},
                                                            {"calibrate", int{m_rageCalibrate}}});
    if (reply.success()) UpdateReserveInfoUI();
}
engine::Routine RaidAwakenReserveSetupPopup::Delete(int index) {
    const Reply reply = co_await RaidManager::instance().RequestDeleteReserve(index);
    // If the request fails the row stays as it is, and its button can be used again.
    if (reply.success()) UpdateReserveInfoUI();
}

// The box to tick: with too little rage the beast comes with a smaller reward, instead of not at all.
void RaidAwakenReserveSetupPopup::UpdateCalibrateUI() const {
    Util::SetObjectVisible(object().Find("Setup/Calibrate/Check"), m_rageCalibrate);
}
void RaidAwakenReserveSetupPopup::RageCalibrateClicked() {
    if (!m_request.IsRunning()) m_request = StartRoutine(ChangeCalibration());
}
engine::Routine RaidAwakenReserveSetupPopup::ChangeCalibration() {
    auto* const question = PanelPopup2Buttons::CreateInstance();
    if (!question) co_return;
    // The question is about the change to come: when the calibration is on, it asks whether to
    // switch it off.
    question->SetTitle(m_rageCalibrate ? "분노 보정 기능 해제" : "분노 보정 소환 확인");
    question->SetLabel4(
        m_rageCalibrate
            ? "이 기능을 해제하면, 보유 분노가 설정한 각성도보다 부족할 경우\n소환을 진행하지 않게 됩니다."
            : "예약 소환 시, 보유 분노가 설정한 각성도보다 부족할 경우\n가능한 각성도로 보정하여 "
              "소환하도록 설정합니다.\n이 기능은 예약 설정된 모든 일정에 적용됩니다.");
    question->SetYes("확인");
    question->SetCancel("취소");
    question->ShowPanel();
    if (!co_await WaitForYes(question)) co_return;
    // Without reservations there is nothing on the server to change, so only the box switches and
    // Add sends it later. Otherwise the server has to accept the new value first; after a failure
    // the box keeps its old state.
    if (!Reserves().empty()) {
        const Reply reply = co_await RaidManager::instance().RequestCalibrateReserve(!m_rageCalibrate);
        if (!reply.success()) co_return;
    }
    m_rageCalibrate = !m_rageCalibrate;
    UpdateCalibrateUI();
}
