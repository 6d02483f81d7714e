/*
 * Shows the list of followed nations, lets the player open a profile from it or by name, and
 * deletes ticked entries. Show creates the window and starts Load, and UpdateUI turns
 * Mine().followUsers into shared Entry objects that the grid hands to the rows. The rows hold no
 * state of their own beyond that pointer: they call back into the popup to visit, and set the tick
 * in the entry, where the popup collects it for deletion.
 */
#include "ui/profile/popup_visit.h"

#include "core/client_const.h"
#include "core/looks/prefabs_lib.h"
#include "core/scene_util.h"
#include "engine/drawing/text.h"
#include "guild/guild_ui_mark_name.h"
#include "net/http_request.h"
#include "player/my_user_data.h"
#include "player/user_follow_users.h"
#include "ui/construction.h"
#include "ui/popups/popup_text_input.h"
#include "ui/profile/following.h"
#include "ui/profile/popup_user_info.h"
#include "ui/widget_util.h"
#include "ui/widgets/heroes/unit_ui.h"

COMPONENT(PopupVisit)
COMPONENT(VisitUserListItem)

void PopupVisit::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("OnBtnDeleteMode", &PopupVisit::OnBtnDeleteMode);
    // Cancelling needs no function of its own, because ToggleDeleteMode shows the cancel button
    // only while delete mode is on, so a press there switches the mode off.
    type.Operation("OnBtnCancelDelete", &PopupVisit::ToggleDeleteMode);
    type.Operation("OnBtnMyInfo", &PopupVisit::OnBtnMyInfo);
    type.Operation("OnBtnInput", &PopupVisit::OnBtnInput);
}

void PopupVisit::Show(engine::Callback<void()> visitCallback, engine::Callback<void()> editCallback,
                      DepthManager::Grade depth) {
    auto* const popup = Util::InstantiateOnUIRoot<PopupVisit>(PrefabsLib::popupVisit());
    if (!popup) return;
    // The callbacks and the depth are in place before the panel is shown and before Load starts.
    popup->m_visitCallback = std::move(visitCallback);
    popup->m_editCallback = std::move(editCallback);
    popup->DepthGrade = depth;
    popup->ShowPanel();
    popup->StartRoutine(popup->Load());
}

// Fetches the followed nations once for each window. The reply is only checked for success here,
// as UpdateUI takes the list from Mine().followUsers; after a failure the window is left as it
// was.
engine::Routine PopupVisit::Load() {
    const Reply reply =
        co_await HttpRequest::SendAndWait("/user/getFollowUsers", {{"user_id", Mine().info->uid}});
    if (reply.success()) UpdateUI();
}

void PopupVisit::UpdateUI() {
    // The entries are built anew each time, so all ticks are lost here, while m_deleteMode keeps
    // its value.
    m_entries.clear();
    for (const auto& user : *Mine().followUsers)
        m_entries.push_back(
            std::make_shared<Entry>(Entry{user->srl, user->followUserId, user->followUserName,
                                          user->followUserFace, user->followUserFaceUnitSkin}));
    if (auto* const grid = object().GetInChildren<UIReuseGrid>(true)) grid->ChangeItem(m_entries);
    // The hint for an empty list is set on each update, so it also appears when the last entry has
    // been deleted.
    Util::SetObjectVisible(object().Find("Empty"), m_entries.empty());
    Util::SetUILabel(object().Find("Favorite"),
                     {"관심 국가 ({0}/{1})", m_entries.size(), ClientConst::MAX_FOLLOW_USER_NUM});
}

// ---- Visits

engine::Callback<void()> PopupVisit::Closing() { return {this, &PopupVisit::ClosePanel}; }

// Closing() is run by the profile only once it has loaded, so after a failure the list stays open.
// Show reports no result, so m_visitCallback runs either way.
void PopupVisit::Visit(const Entry& entry) {
    PopupUserInfo::Show(entry.uid, PopupUserInfo::Tab::Default, Closing(), DepthGrade);
    m_visitCallback();
}

// Opening one's own profile does not count as a visit: m_visitCallback is not run.
void PopupVisit::OnBtnMyInfo() {
    PopupUserInfo::Show(Mine().info->uid, PopupUserInfo::Tab::Default, Closing(), DepthGrade);
}

void PopupVisit::OnBtnInput() { StartRoutine(AskForName()); }
engine::Routine PopupVisit::AskForName() {
    const auto name = co_await PopupTextInput::Ask({.title = "국명 입력",
                                                    .subTitle = "방문할 국가의 국명을 입력해주세요.",
                                                    .emptyText = "국명을 입력하세요.",
                                                    .notInputAlertText = "국명을 입력해주세요.",
                                                    .depth = DepthGrade});
    // No name means that there is nothing to look up, so neither a request nor a callback follows.
    if (!name) co_return;
    PopupUserInfo::Show(*name, Closing());
    m_visitCallback();
}

// ---- Deleting entries

void PopupVisit::ToggleDeleteMode() {
    m_deleteMode = !m_deleteMode;
    // Ticks are cleared on entering and on leaving the mode, so a cancelled choice cannot be part
    // of a later deletion.
    for (const auto& entry : m_entries) entry->isTicked = false;
    // The grid gets the same entries again so that the rows are refilled, since UpdateData reads
    // deleteMode() and the ticks. The mode must therefore be switched before this call.
    if (auto* const grid = object().GetInChildren<UIReuseGrid>(true)) grid->ChangeItem(m_entries);
    Util::SetObjectVisible(object().Find("Btn_FavoriteEditCancel"), m_deleteMode);
    Util::SetUILabel(object().Find("Btn_FavoriteEdit/Label"), m_deleteMode ? "삭제" : "편집");
}

void PopupVisit::OnBtnDeleteMode() {
    // One button has two roles: the first press enters delete mode, and the next one deletes what
    // is ticked. With nothing ticked, the press does nothing and the mode stays on.
    if (!m_deleteMode) return ToggleDeleteMode();
    std::vector<std::uint64_t> srls;
    for (const auto& entry : m_entries)
        if (entry->isTicked) srls.insert(srls.begin(), entry->srl);  // the request lists the last entry first
    if (!srls.empty()) StartRoutine(Delete(std::move(srls)));
}

engine::Routine PopupVisit::Delete(std::vector<std::uint64_t> srls) {
    std::string list;
    // The numbers are joined into one string that looks like a JSON array: with the entries 3, 5
    // and 8, of which 3 and 8 are ticked, the request carries "[8,3]".
    for (const std::uint64_t srl : srls) list += (list.empty() ? "" : ",") + std::to_string(srl);
    const Reply reply = co_await HttpRequest::SendAndWait(
        "/user/deleteFollowUsers", {{"user_id", Mine().info->uid}, {"srls", "[" + list + "]"}});
    // The rows are rebuilt whatever the reply was, which also drops the ticks; only a success is
    // reported to the opener.
    UpdateUI();
    if (reply.success()) m_editCallback();
}

// ---- A row

void VisitUserListItem::Describe(engine::ComponentClass& type) {
    type.Operation("OnBtnVisit", &VisitUserListItem::OnBtnVisit);
    type.Operation("OnBtnCheckDelete", &VisitUserListItem::OnBtnCheckDelete);
}

void VisitUserListItem::UpdateData(const std::shared_ptr<PopupVisit::Entry>& entry) {
    m_entry = entry;
    // The row finds its popup through its parents, and without one it shows itself as outside
    // delete mode.
    const auto* const popup = object().GetInParents<PopupVisit>();
    const bool isEdited = popup && popup->deleteMode();
    if (auto* const face = object().GetInChildren<UnitUI>(true))
        face->SetUnit(entry->faceUnitId, entry->faceUnitSkin);
    if (auto* const name = Util::GetSpecificComponent<UILabelLocalized>(object().Find("Name"))) {
        // A nation's name is a player's own text, so translation is switched off and the name goes
        // in as an argument of a fixed format.
        name->SetTransalatable(false);
        name->SetContext({"{0}", text::AsWritten(entry->name)});
    }
    Util::SetObjectVisible(object().Find("Delete"), isEdited);
    Util::SetObjectVisible(object().Find("Delete/Check"), entry->isTicked);
    Util::SetObjectVisible(object().Find("BtnVisit"), !isEdited);
    if (auto* const guild = object().GetInChildren<GuildUIMarkName>(true)) guild->SetUserId(entry->uid);
}

void VisitUserListItem::OnBtnVisit() {
    if (auto* const popup = object().GetInParents<PopupVisit>()) popup->Visit(*m_entry);
}
void VisitUserListItem::OnBtnCheckDelete() {
    // The tick is stored in the shared entry, so PopupVisit::OnBtnDeleteMode sees it, and it
    // survives when this row is filled with another entry.
    m_entry->isTicked = !m_entry->isTicked;
    Util::SetObjectVisible(object().Find("Delete/Check"), m_entry->isTicked);
}
