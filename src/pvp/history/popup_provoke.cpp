/*
 * Builds a popup with one row for each AutoText of type 0 and sends the id of the chosen one to
 * the server. Show does the whole setup: it makes the rows, marks the remembered choice through
 * Select and only then shows the popup. After that a click on a row selects its text and folds the
 * list, and SendProvkeMsg starts the routine that stores the choice, sends it and closes the
 * popup.
 */
#include "pvp/history/popup_provoke.h"

#include "core/looks/prefabs_lib.h"
#include "data/tables/texts.h"
#include "engine/application.h"
#include "engine/device/preferences.h"
#include "engine/widgets/grid.h"
#include "net/http_request.h"
#include "player/nation_name.h"
#include "player/user_data.h"
#include "player/user_data_set.h"
#include "player/user_info.h"
#include "ui/construction.h"
#include "ui/widget_util.h"

COMPONENT(PopupProvoke)

static constexpr const char* storedChoice = "provoke_msg_id";

void PopupProvoke::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("ShowList", &PopupProvoke::ShowList);
    type.Operation("SendProvkeMsg", &PopupProvoke::SendProvkeMsg);
}

void PopupProvoke::Show(std::uint64_t opponentID, int townID) {
    const auto taunts = Rows<AutoText>().Where([](const AutoText& each) { return each.type == 0; });
    auto* const popup =
        taunts.empty() ? nullptr : Util::InstantiateOnUIRoot<PopupProvoke>(PrefabsLib::provokePopup());
    if (!popup) return;
    popup->m_opponentID = opponentID;
    popup->m_townID = townID;
    const UserData* const opponent = UserDataSet::instance().GetUserData(opponentID);
    if (opponent)
        Util::SetUILabel(
            popup->object().Find("Prompt"),
            {"{0}님께 도발문을 남겨주세요.", NationName(opponentID, opponent->info->nationName)});
    engine::Object* const grid = popup->object().Find("List/Scroll View/Grid");
    const int stored = engine::Stored().GetInt(storedChoice, taunts[0]->id);
    // The first text stays chosen if the stored id is no longer among the taunts. With ids 3, 5
    // and 8, a stored 5 gives 5 and a stored 9 gives 3.
    const AutoText* chosen = taunts[0];
    for (const AutoText* const taunt : taunts) {
        if (taunt->id == stored) chosen = taunt;
        engine::Object* const row = Util::InstantiateOn(PrefabsLib::provokeListItem(), grid);
        if (!row) continue;
        // Select finds the row to mark by this name.
        row->SetName(std::to_string(taunt->id));
        Util::SetUILabel(row->Find("Label"), taunt->txt);
        Util::SetButtonClick(row, {popup, [popup, taunt] {
                                       popup->Select(*taunt);
                                       popup->ShowList();
                                   }});
    }
    if (auto* const rows = grid ? grid->Get<engine::Grid>() : nullptr) rows->Reposition();
    // Needs the finished rows, since it sets the mark in each of them.
    popup->Select(*chosen);
    popup->ShowPanel();
}

void PopupProvoke::ShowList() {
    if (engine::Object* const list = object().Find("List")) list->SetActive(!list->IsActiveSelf());
}
void PopupProvoke::Select(const AutoText& text) {
    m_selectedId = text.id;
    Util::SetUILabel(object().Find("BtnSort/Label"), text.txt);
    const engine::Object* const rows = object().Find("List/Scroll View/Grid");
    for (int i = 0; rows && i < rows->childCount(); ++i)
        Util::SetObjectVisible(rows->Child(i)->Find("Select"),
                               rows->Child(i)->name() == std::to_string(text.id));
}

void PopupProvoke::SendProvkeMsg() {
    // Further clicks are ignored while a request is under way, so one taunt is not sent twice.
    if (!m_request.IsRunning()) m_request = StartRoutine(Send());
}
engine::Routine PopupProvoke::Send() {
    // Stored before the request, so the choice is remembered whatever the server answers.
    engine::Stored().SetInt(storedChoice, m_selectedId);
    co_await HttpRequest::SendAndWait(
        "/history/provokeWithMessage",
        {{"opponentID", m_opponentID}, {"townID", m_townID}, {"provokeMsg", std::to_string(m_selectedId)}});
    ClosePanel();
}
