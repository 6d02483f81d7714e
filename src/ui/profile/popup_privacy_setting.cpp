/*
 * Lets the player step the openness of five profile tabs through three ranges. Load fetches the
 * stored ranges and makes the popup only if that succeeds; the buttons change just the chosen
 * copy, and closing the popup sends it if it differs from the stored one.
 */
#include "ui/profile/popup_privacy_setting.h"

#include "core/looks/prefabs_lib.h"
#include "core/texts/time_texts.h"
#include "net/http_request.h"
#include "player/contests/user_competition_stats.h"
#include "player/my_user_data.h"
#include "ui/construction.h"
#include "ui/widget_util.h"

COMPONENT(PopupPrivacySetting)

namespace {

// A row's position is also its index in m_stored and m_chosen and the number given to OnBtn, so a
// change of order or length must be made in Describe, in competition and in the header's count as
// well.
constexpr struct {
    const char *row, *member, *argument;
} parts[] = {{"Unit", "unit_info", "unit"},
             {"Nation", "nation_info", "nation"},
             {"Battlemap", "battlemap_info", "battlemap"},
             {"Competition", "competition_info", "competition"},
             {"Arena", "arena_info", "arena"}};
constexpr int competition = 3;

// The best players can't hide their competitions.
bool IsFixed(int place) { return place == competition && Mine().competitionStats->isPublicTier(); }

}  // namespace

void PopupPrivacySetting::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("OnBtnUnitInfo", &PopupPrivacySetting::OnBtn<0>);
    type.Operation("OnBtnNationInfo", &PopupPrivacySetting::OnBtn<1>);
    type.Operation("OnBtnBattlemapInfo", &PopupPrivacySetting::OnBtn<2>);
    type.Operation("OnBtnCompetitionInfo", &PopupPrivacySetting::OnBtn<competition>);
    type.Operation("OnBtnArenaInfo", &PopupPrivacySetting::OnBtn<4>);
}

// The request runs the routine, as there is no popup yet that could.
void PopupPrivacySetting::Show() { HttpRequest::instance().StartRoutine(Load()); }

engine::Routine PopupPrivacySetting::Load() {
    const Reply reply = co_await HttpRequest::SendAndWait("/user/getPrivacyInfo", {});
    if (!reply.success()) co_return;
    auto* const popup = Util::InstantiateOnUIRoot<PopupPrivacySetting>(PrefabsLib::popupPrivacySetting());
    if (!popup) co_return;
    const JsonObject info = reply.packet().Object("privacy_info");
    // A missing member counts as 0 and a 7 becomes 2, so that the value is one of the three
    // ranges.
    for (std::size_t i = 0; i < std::size(parts); ++i)
        popup->m_stored[i] = std::clamp(info.Get(parts[i].member, 0), 0, 2);
    // Both copies must be set before ShowPanel, since UpdateUI draws from the chosen one and
    // closing compares the two.
    popup->m_chosen = popup->m_stored;
    popup->ShowPanel();
}

void PopupPrivacySetting::UpdateUI() const {
    for (int i = 0; i < count; ++i) {
        const engine::Object* const row = object().Find(parts[i].row);
        if (!row) continue;
        // A fixed row is shown as range 0, but m_chosen keeps the player's real choice, and that
        // is what gets sent.
        const EnumData::UserInfoOpenRange range{IsFixed(i) ? 0 : m_chosen[static_cast<std::size_t>(i)]};
        Util::SetUILabel(row->Find("Button/Label"), Util::GetOpenRangeString(range));
        Util::SetButtonEnable(row->Find("Button"), !IsFixed(i));
        Util::SetObjectVisible(row->Find("Lock"), IsFixed(i));
    }
}

void PopupPrivacySetting::Step(int place) {
    if (IsFixed(place)) return;
    int& range = m_chosen[static_cast<std::size_t>(place)];
    // Goes round 0, 1, 2 and back to 0.
    range = (range + 1) % 3;
    UpdateUI();
}

void PopupPrivacySetting::ClosePanelImpl() {
    // Three presses on one row lead back to its start, so nothing is sent then.
    if (m_chosen == m_stored) return;
    RequestArguments arguments;
    for (std::size_t i = 0; i < std::size(parts); ++i) arguments.emplace_back(parts[i].argument, m_chosen[i]);
    HttpRequest::Send("/user/updatePrivacyInfo", std::move(arguments));
}
