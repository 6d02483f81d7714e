/*
 * Shows a player's wins and losses in competitions and in the annihilation war, one kind per tab.
 * Init only resets the state; Open selects the tab, draws at once and starts Load if no answer is
 * held. One answer covers both kinds, so changing tabs only redraws from m_info through UpdateUI.
 */
#include "ui/profile/user_pvp_map_info_ui.h"

#include "core/looks/prefabs_lib.h"
#include "core/rounding.h"
#include "core/scene_util.h"
#include "data/tables/competitions.h"
#include "engine/widgets/grid.h"
#include "ui/construction.h"
#include "ui/profile/pvp_score_row.h"
#include "ui/widget_util.h"

COMPONENT(UserPvpMapInfoUI)

void UserPvpMapInfoUI::OnStarted() {
    if (auto* const tabs = Util::GetSpecificComponent<ZorvikTabButtons>(&object(), "TabButtons"))
        tabs->OnTabChanged.Add({this, &UserPvpMapInfoUI::OnTabChanged});
}

void UserPvpMapInfoUI::Init(std::uint64_t uid, const Reply&) {
    m_uid = uid;
    m_info = nullptr;
    m_curTab = PvpType::Competition;
}

void UserPvpMapInfoUI::Open() {
    if (auto* const tabs = Util::GetSpecificComponent<ZorvikTabButtons>(&object(), "TabButtons"))
        tabs->SelectTab(ToInt(m_curTab));
    // Drawn even without an answer, to clear the rows and scores of the player shown before.
    UpdateUI();
    if (m_info.is_null()) StartRoutine(Load());
}
void UserPvpMapInfoUI::OnTabChanged(ZorvikButton& tab) {
    // The order of the tab buttons in the scene has to match the order of PvpType.
    const PvpType type{tab.object().siblingIndex()};
    // Redraws only on a real change, so an event for the tab that is already current does nothing.
    if (std::exchange(m_curTab, type) != type) UpdateUI();
}

engine::Routine UserPvpMapInfoUI::Load() {
    const std::uint64_t uid = m_uid;
    const Reply reply =
        co_await HttpRequest::SendAndWait("/user/getUserPvpMapStatInfo", {{"search_user_id", uid}});
    // Init may have chosen another player during the wait, so a late answer is dropped. After a
    // failure m_info stays null and the next Open asks again.
    if (!reply.success() || uid != m_uid) co_return;
    json::value info = reply.body().Nested("pvp_map_info");
    if (!info.is_object()) co_return;
    m_info = std::move(info);
    UpdateUI();
}

static void ShowScore(const engine::Object* score, const JsonObject& told) {
    if (!score) return;
    const int win = told.Get("win", 0), lose = told.Get("lose", 0);
    const double share = win + lose == 0 ? 0 : static_cast<double>(win) / (win + lose);
    Util::SetUILabel(score->Find("Point"), {"{0}승 {1}패", win, lose});
    // Rounds to tenths of a percent: 2 wins and 1 loss give 0.6667, then 667, then 66.7%.
    Util::SetUILabel(score->Find("per"), {"{0:F1}%", RoundToInt(share * 1000) / 10.0});
}

void UserPvpMapInfoUI::UpdateUI() const {
    const JsonObject all = m_info.is_object() ? JsonObject(m_info) : JsonObject();
    const JsonObject battles = all.Object(m_curTab == PvpType::Competition ? "competition_info" : "pvp_info");
    ShowScore(object().Find("Score/WeekScore"), battles.Object("week"));
    ShowScore(object().Find("Score/TotalScore"), battles.Object("total"));

    engine::Object* const list = object().Find("Detail/Scroll View/Grid");
    if (!list) return;
    Extensions::DeleteChild(*list);
    // Generic because the two tables have different row types, which share id, name and
    // battleMapImage.
    const auto addRows = [&](const auto& fields) {
        for (const auto& field : fields) {
            const std::string key = std::to_string(field.id);
            if (!battles.Find(key)) continue;
            const JsonObject score = battles.Object(key);
            if (const auto* const row = Util::InstantiateOn(PrefabsLib::pvpScoreDetailListItem(), list))
                ShowPvpScoreRow(*row, field.name, field.battleMapImage,
                                {score.Get("week_win", 0), score.Get("week_lose", 0)},
                                {score.Get("win", 0), score.Get("lose", 0)});
        }
    };
    if (m_curTab == PvpType::Competition)
        addRows(Rows<CompetitionMap>());
    else
        addRows(Rows<AnnihilationWar>());
    if (auto* const grid = list->Get<engine::Grid>()) grid->Reposition();
    // The list is empty while the answer is awaited too, but only an answer tells that there are
    // no results.
    Util::SetObjectVisible(object().Find("Empty"), m_info.is_object() && list->childCount() == 0);
}
