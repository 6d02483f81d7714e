/*
 * Shows the menu of guild actions and carries out the one chosen. ShowMenu lists what the player's
 * office permits; a click leads to Open, which shows a popup or starts a coroutine. Such a
 * coroutine asks the player, sends the request through GuildManager and, where needed, reports the
 * outcome. These coroutines are started on the GuildDataSet instance, while the notice popup runs
 * its saving itself and closes when done. OfferSuccession puts its question without the menu and
 * notes on the device that it did so today.
 */
#include "guild/guild_management.h"

#include "core/client_const.h"
#include "core/looks/prefabs_lib.h"
#include "engine/application.h"
#include "engine/device/preferences.h"
#include "engine/drawing/text.h"
#include "engine/widgets/text_input.h"
#include "guild/guild_manager.h"
#include "guild/guild_permission.h"
#include "guild/guild_popup_create.h"
#include "guild/guild_popup_select_mark.h"
#include "guild/guild_rules.h"
#include "guild/guild_texts.h"
#include "guild/siege/guild_siege_war_manager.h"
#include "net/server_time.h"
#include "ui/construction.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/popups/popup_question.h"
#include "ui/popups/popup_sub_menu_buttons.h"
#include "ui/popups/popup_text_input.h"

COMPONENT(GuildPopupChangeNotice)

namespace {

using Right = EnumData::GuildPermission;

std::string GuildName() { return text::AsWritten(GuildManager::myGuild().name); }
void Start(engine::Routine routine) { GuildDataSet::instance().StartRoutine(std::move(routine)); }

engine::RoutineOf<bool> Confirm(LocalizedText title, LocalizedText question) {
    return PopupQuestion::Ask(
        {.title = std::move(title), .text = std::move(question), .yes = "예", .no = "아니오"});
}

engine::Routine ApplyForSiege() { co_await SiegeWar().Apply(); }

engine::Routine Leave() {
    const bool isSure = co_await Confirm(
        {"[{0}]연합을 탈퇴합니다.", GuildName()},
        "탈퇴 후 24시간 동안 연합 가입이 불가능하며,\n사신의 분노는 가입 후 돌아오는 월요일부터 "
        "축적됩니다.\n탈퇴하시겠습니까 ? ");
    if (isSure) co_await GuildManager::Leave();
}

engine::Routine Dismiss() {
    // userNum counts the commander too, so only a guild of one gets past this to the question.
    if (GuildManager::myGuild().userNum >= 2) {
        PanelPopup1BtnConfirm::ShowPopup(
            "알림", {"[{0}]연합에 소속된 연합원이 있어\n해산할 수 없습니다.", GuildName()});
        co_return;
    }
    if (co_await Confirm({"[{0}]연합을 해산합니다.", GuildName()},
                         "해산 후 24시간 동안 연합에 가입하거나 창설할 수 없습니다.\n해산하시겠습니까?"))
        co_await GuildManager::DismissGuild();
}

// Asks for a new name. The typed name comes back with the question until it is valid.
engine::Routine Rename() {
    // Lives outside the loop so that a refused name is offered again as the default value. The
    // first round starts with an empty field.
    std::string name;
    while (true) {
        const auto typed =
            co_await PopupTextInput::Ask({.title = "연합명 변경",
                                          .subTitle = "연합 이름을 입력해 주세요.(한글 8자 / 영어 16자 이내)",
                                          .defaultValue = name});
        // Without an answer there is nothing to check, and the renaming ends.
        if (!typed) co_return;
        name = *typed;
        if (!GuildManager::ValidateGuildName(name)) continue;
        // Checked before the request, since RequestChangeName begins by asking for gold.
        if (name == GuildManager::myGuild().name) {
            PanelPopupCenterText::Show("동일한 연합명으로 변경할 수 없습니다.", 2);
            continue;
        }
        const Reply reply = co_await GuildManager::RequestChangeName(name);
        if (reply.success()) PanelPopupCenterText::Show("연합명이 변경되었습니다.", 2);
        // Only a failed reply brings the question back. After a success, or a reply that isn't a
        // failure, the routine is over.
        if (!reply.failed()) co_return;
    }
}

engine::Routine RegisterByItself() { co_await SiegeWar().SetAutoApply(); }

// The default case is the siege application. A permission added to ShowMenu's list without a case
// of its own here would apply for the siege.
void Open(Right permission) {
    const GuildInfo& guild = GuildManager::myGuild();
    switch (permission) {
        case Right::Mark:
            return GuildPopupSelectMark::Show({.current = guild.markTextureIndex(),
                                               .needCost = true,
                                               .guildWarRank = guild.guildwarRank(),
                                               .freeMark = guild.oriMarkTextureIndex});
        case Right::Motd:
            return GuildPopupChangeNotice::Show();
        case Right::JoinCondition:
            return GuildPopupJoinConfig::Show(guild.acceptType, guild.rankLimit, guild.recruitMsg);
        case Right::Quit:
            return Start(Leave());
        case Right::Dismiss:
            return Start(Dismiss());
        case Right::ChangeName:
            return Start(Rename());
        default:
            return Start(ApplyForSiege());
    }
}

}  // namespace

void GuildManagement::ShowMenu() {
    std::vector<PopupSubMenuButtons::Entry> entries;
    // The buttons appear in this order. SiegeWarRegist has to stay last, because the code below
    // changes its label through entries.back().
    for (const Right permission : {Right::Mark, Right::Motd, Right::JoinCondition, Right::Quit,
                                   Right::ChangeName, Right::Dismiss, Right::SiegeWarRegist})
        if (GuildPermission::HasPermission(permission))
            entries.push_back({Util::GetGuildPermissionDesc(permission), [permission] { Open(permission); }});
    if (GuildPermission::HasPermission(Right::SiegeWarRegist)) {
        const auto& season = SiegeWar().schedule();
        // The same permission has just been checked in the loop, so entries isn't empty and its
        // last element is the siege button. The season may be unknown, in which case the label
        // stays as it was.
        if (season && season->isAppliedNext) entries.back().label = "공방전 참가 신청 완료";
        entries.push_back(
            {GuildManager::myGuild().autoApplySiegeWar ? "공방전 자동 참가 해제" : "공방전 자동 참가",
             [] { Start(RegisterByItself()); }});
    }
    // A player without any of these permissions gets no menu at all.
    if (!entries.empty()) PopupSubMenuButtons::Show({"{0}", GuildName()}, entries);
}

// Asks at most once a day for each player on this device. The day is the server's, so the device's
// clock has no say in it.
void GuildManagement::OfferSuccession() {
    if (!MyGuildData::instance().canSucceedToMaster()) return;
    engine::Preferences& stored = engine::Stored();
    // The uid keeps players who share a device apart: uid 42 gets "GulidSuccession_42". Days
    // already stored are found by this exact spelling, so changing it would repeat today's
    // question.
    const std::string key = "GulidSuccession_" + std::to_string(GuildManager::myInfo()->uid);
    const std::string today = ServerTime::Now().ToString("yyyyMMdd");
    if (stored.GetText(key) == today) return;
    // Stored before the question appears, so a player who declines or quits isn't asked again
    // today.
    stored.SetText(key, today);
    stored.Flush();
    Start(Succeed());
}

// Checks the right again, since a button can call this directly, without OfferSuccession.
engine::Routine GuildManagement::Succeed() {
    if (!MyGuildData::instance().canSucceedToMaster()) co_return;
    const bool isSure = co_await Confirm(
        "위임",
        {"[{0}] 연합의 사령관 직위를\n위임 받을 수 있습니다.\n직위를 획득하시겠습니까?", GuildName()});
    if (!isSure) co_return;
    const Reply reply = co_await GuildManager::RequestSucceedToMaster();
    // Fetches the player's new office before it is read below. The message goes by the office
    // actually held, not by the reply alone.
    if (reply.success()) co_await GuildManager::RequestMe();
    // Taken only after the waits, as the replies in between may have changed the player's data.
    const GuildMember* const me = GuildManager::myInfo();
    PanelPopupCenterText::Show(
        me && me->isCommander() ? "사령관 직위를 위임 받았습니다." : "위임받지 못했습니다.", 1);
}

// ---- The notice

void GuildPopupChangeNotice::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("OnCompleteClicked", &GuildPopupChangeNotice::OnCompleteClicked);
}

void GuildPopupChangeNotice::Show() {
    auto* const popup =
        Util::InstantiateOnUIRoot<GuildPopupChangeNotice>(PrefabsLib::popupChangeGuildNotice());
    if (!popup) return;
    popup->ShowPanel();
    // Starts from the current notice, so the player edits it instead of writing a new one.
    if (auto* const input = popup->object().GetInChildren<engine::TextInput>(true))
        input->SetValue(GuildManager::myGuild().motd);
}

void GuildPopupChangeNotice::OnCompleteClicked() {
    constexpr int limit = ClientConst::GuildRecruitMsgLength;
    const auto* const input = object().GetInChildren<engine::TextInput>(true);
    // The notice shares the check and the length limit of the recruiting message. Save takes its
    // text by value, so the coroutine keeps its own copy while it waits for the server.
    if (input && GuildManager::ValidateRecruitMsg(input->value(), limit)) StartRoutine(Save(input->value()));
}

// Saves the notice. After a refusal the typed text stays, unless the player has left the guild.
engine::Routine GuildPopupChangeNotice::Save(std::string notice) {
    const Reply reply = co_await GuildManager::ChangeGuildNotice(notice);
    // Membership can end during the request: a reply with the notInGuild error makes GuildManager
    // call EndMembership before this line runs.
    if (reply.success() || !GuildManager::isGuildMember()) ClosePanel();
}
