/*
 * Leads a player from the choice between founding and joining to a guild with its terms. The first
 * popup opens either the founding popup or the list of recruiting guilds, then closes.
 * GuildPopupCreate derives from GuildPopupJoinConfig, keeps its widgets, getters and message
 * check, and replaces Execute, so the same button either changes a guild's terms or founds a
 * guild. The terms are read from the widgets when Execute runs.
 */
#include "guild/guild_popup_create.h"

#include "core/client_const.h"
#include "core/looks/filter_manager.h"
#include "core/looks/prefabs_lib.h"
#include "core/scene_util.h"
#include "engine/widgets/text_input.h"
#include "engine/widgets/toggle.h"
#include "guild/guild_errors.h"
#include "guild/guild_manager.h"
#include "guild/guild_popup_recruit.h"
#include "guild/guild_popup_select_mark.h"
#include "guild/guild_rules.h"
#include "guild/guild_ui_mark_name.h"
#include "net/server_time.h"
#include "ui/click_handler.h"
#include "ui/construction.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/button_purchase.h"
#include "ui/widgets/buttons/zorvik_tab_buttons.h"
#include "ui/widgets/quantity_slider.h"

COMPONENT(GuildPopupCreateJoin)
COMPONENT(GuildPopupJoinConfig)
COMPONENT(GuildPopupCreate)

// ---- GuildPopupCreateJoin

void GuildPopupCreateJoin::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("OnCreateGuildClicked", &GuildPopupCreateJoin::OnCreateGuildClicked);
    type.Operation("OnJoinGuildClicked", &GuildPopupCreateJoin::OnJoinGuildClicked);
}

void GuildPopupCreateJoin::Show() {
    if (auto* const popup =
            Util::InstantiateOnUIRoot<GuildPopupCreateJoin>(PrefabsLib::popupChoiceGuildIdentity()))
        popup->ShowPanel();
}

void GuildPopupCreateJoin::ShowPanelImpl() {
    // Need and Dim only show the state; OnCreateGuildClicked asks isAbleCreateGuild again and
    // tells the player why it refuses.
    const bool canCreate = GuildManager::isAbleCreateGuild();
    Util::SetUILabel(object().Find("Create/Need"), {"RANK {0}부터", ClientConst::GuildMasterMinRank});
    for (const char* const part : {"Create/Need", "Create/Dim"})
        Util::SetObjectVisible(object().Find(part), !canCreate);
}

void GuildPopupCreateJoin::OnCreateGuildClicked() {
    if (!GuildManager::isAbleCreateGuild())
        return PanelPopupCenterText::Show("랭크가 낮아서 연합을 생성할 수 없습니다.", 2);
    // A player who has no member record skips the wait; otherwise founding is refused until
    // freeDate has come.
    if (const GuildMember* const me = GuildManager::myInfo(); me && ServerTime::Now() < me->freeDate)
        return PanelPopupCenterText::Show(GetGuildErrorMsg("guild_err_apply_cooltime"), 2);
    GuildPopupCreate::Show();
    ClosePanel();
}
void GuildPopupCreateJoin::OnJoinGuildClicked() {
    GuildPopupRecruitList::Show();
    ClosePanel();
}

// ---- GuildPopupJoinConfig

void GuildPopupJoinConfig::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("OnExecuteClicked", &GuildPopupJoinConfig::OnExecuteClicked);
}

void GuildPopupJoinConfig::Show(AcceptType acceptType, int rankLimit, const std::string& recruitMsg) {
    auto* const popup = Util::InstantiateOnUIRoot<GuildPopupJoinConfig>(PrefabsLib::popupGuildJoinConfig());
    if (!popup) return;
    // ShowPanelImpl fills the widgets from these fields, so they are set before ShowPanel.
    popup->m_acceptType = acceptType;
    popup->m_rankLimit = rankLimit;
    popup->m_recruitMsg = recruitMsg;
    popup->ShowPanel();
}

void GuildPopupJoinConfig::ShowPanelImpl() {
    // The tabs must stand in the order of the AcceptType values: the value serves here as a tab's
    // index, and acceptType() turns the sibling index back into the value.
    if (auto* const tabs = Util::GetSpecificComponent<ZorvikTabButtons>(&object(), "AcceptTypes"))
        tabs->SelectTab(ToInt(m_acceptType));
    // The upper bound is the last element of EventListFilterRange. A limit outside the range opens
    // at the nearer end: with bounds of 10 and 100, a limit of 5 would start the slider at 10.
    constexpr int least = ClientConst::GuildJoinMinRank,
                  most = std::end(ClientConst::EventListFilterRange)[-1];
    if (auto* const slider = Util::GetSpecificComponent<QuantitySlider>(&object(), "RankLimit"))
        slider->Set({.min = least, .max = most, .value = std::clamp(m_rankLimit, least, most)});
    if (auto* const input = Util::GetSpecificComponent<engine::TextInput>(&object(), "RecruitMsg")) {
        input->characterLimit = ClientConst::GuildRecruitMsgLength;
        input->SetValue(m_recruitMsg);
        Util::MakeRoomForKeyboard(object(), input->object());
    }
}

EnumData::GuildAcceptType GuildPopupJoinConfig::acceptType() const {
    const auto* const tabs = Util::GetSpecificComponent<ZorvikTabButtons>(&object(), "AcceptTypes");
    // Without the tabs, or with none selected, the value that the popup opened with stands.
    return tabs && tabs->selected() ? AcceptType{tabs->selected()->object().siblingIndex()} : m_acceptType;
}
int GuildPopupJoinConfig::rankLimit() const {
    const auto* const slider = Util::GetSpecificComponent<QuantitySlider>(&object(), "RankLimit");
    return slider ? slider->value() : m_rankLimit;
}
std::string GuildPopupJoinConfig::recruitMsg() const {
    const auto* const input = Util::GetSpecificComponent<engine::TextInput>(&object(), "RecruitMsg");
    return input ? input->value() : "";
}

// Execute is virtual: in GuildPopupCreate this click runs the founding routine, which therefore
// checks only the name itself. A message that fails the check starts nothing.
void GuildPopupJoinConfig::OnExecuteClicked() {
    if (GuildManager::ValidateRecruitMsg(recruitMsg(), ClientConst::GuildRecruitMsgLength))
        StartRoutine(Execute());
}

// Sends the terms for joining. The typed text stays until the server has accepted it.
engine::Routine GuildPopupJoinConfig::Execute() {
    const Reply reply = co_await GuildManager::SetJoinConfig(recruitMsg(), acceptType(), rankLimit());
    // Also closes when the player no longer belongs to a guild, as there are no terms left to set;
    // other failures keep the popup open.
    if (reply.success() || !GuildManager::isGuildMember()) ClosePanel();
}

// ---- A new guild

void GuildPopupCreate::Describe(engine::ComponentClass& type) {
    GuildPopupJoinConfig::Describe(type);
    type.Operation("OnOpenMarkClicked", &GuildPopupCreate::OnOpenMarkClicked);
    type.Operation("OnRankLimitChanged", &GuildPopupCreate::OnRankLimitChanged);
}

void GuildPopupCreate::Show() {
    if (auto* const popup = Util::InstantiateOnUIRoot<GuildPopupCreate>(PrefabsLib::popupGuildCreate()))
        popup->ShowPanel();
}

void GuildPopupCreate::ShowPanelImpl() {
    // The base fills the shared widgets first. OnRankLimitChanged is then called by hand, so that
    // the slider's visibility fits the toggle before the player touches it.
    GuildPopupJoinConfig::ShowPanelImpl();
    SetMark(m_mark);
    OnRankLimitChanged();
    ButtonPurchase::Show(object().Find("Execute"), EnumData::GoodsType::Gold, ClientConst::GuildCreationCost);
    if (auto* const input = Util::GetSpecificComponent<engine::TextInput>(&object(), "Name")) {
        input->characterLimit = Util::LongestName();
        Util::MakeRoomForKeyboard(object(), input->object());
    }
}

// Serves both for the first drawing and as the callback from GuildPopupSelectMark, so m_mark and
// the picture change together.
void GuildPopupCreate::SetMark(int mark) {
    m_mark = mark;
    Util::ShowGuildMark(object().Find("GuildMarkBig/Mark"), mark, 0, true);
}
void GuildPopupCreate::OnOpenMarkClicked() {
    GuildPopupSelectMark::Show({.current = m_mark, .onClose = {this, &GuildPopupCreate::SetMark}});
}

bool GuildPopupCreate::HasNoRankLimit() const {
    const auto* const toggle = Util::GetSpecificComponent<engine::Toggle>(&object(), "NoRankLimit");
    // A missing toggle counts as off, so the slider's limit is then sent.
    return toggle && toggle->value();
}
void GuildPopupCreate::OnRankLimitChanged() {
    Util::SetObjectVisible(object().Find("RankLimit"), !HasNoRankLimit());
}

engine::Routine GuildPopupCreate::Execute() {
    const auto* const input = Util::GetSpecificComponent<engine::TextInput>(&object(), "Name");
    const std::string name = input ? input->value() : "";
    if (!GuildManager::ValidateGuildName(name)) co_return;
    // A rank limit of 0 stands for none: with the toggle on and the slider at 30, 0 is sent. A
    // failed reply ends the routine with the popup and its input still there.
    const Reply reply = co_await GuildManager::CreateGuild({.name = name,
                                                            .recruitMsg = recruitMsg(),
                                                            .acceptType = acceptType(),
                                                            .mark = m_mark,
                                                            .rankLimit = HasNoRankLimit() ? 0 : rankLimit()});
    if (!reply.success()) co_return;
    ClosePanel();
    PanelPopup1BtnConfirm::ShowPopup("연합 창설", "연합을 성공적으로 창설하였습니다.");
    GuildManager::CountJoining();
}
