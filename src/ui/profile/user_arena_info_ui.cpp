/*
 * Shows a player's arena results as a page of best results and two lists of runs, the kept ones
 * and the rest. Init only remembers the player and empties the tab; Open then starts Load, which
 * asks the server, sorts the runs and fills the pages. One's own data comes from Mine() and
 * another player's from the reply, but both end up in the same lists. ShowPage redraws from m_runs
 * whenever the tab or a run's lock changes. A row passes its keep button on to the tab, which does
 * the request.
 */
#include "ui/profile/user_arena_info_ui.h"

#include <charconv>

#include "core/build.h"
#include "core/game_time.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sprites_lib.h"
#include "core/scene_util.h"
#include "core/texts/number_util.h"
#include "data/tables/arena.h"
#include "engine/widgets/grid.h"
#include "heroes/details/hero_in_arena.h"
#include "player/my_user_data.h"
#include "player/units/user_units.h"
#include "pvp/arena/arena_util.h"
#include "ui/construction.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/zorvik_tab_buttons.h"

COMPONENT(UserArenaInfoUI)
COMPONENT(UserArenaInfoListItemUI)

namespace {

int MaxLevel() { return UserArenaLevels::maxLevel(); }
bool IsComplete(int level) { return level >= MaxLevel(); }
// Three stamps can be won on each level. If MaxLevel() is 10, a run is perfect with level 10 and
// 30 stamps, and merely complete with 29.
bool IsPerfect(int level, int stamps) { return IsComplete(level) && stamps >= 3 * MaxLevel(); }
LocalizedText OutOf(int reached, int most) { return {"{0} / {1}", reached, most}; }

// Returns pointers to the table's own rows, sorted by their order column; rows with equal order
// keep the sequence of the table.
std::vector<const ArenaScenario*> OpenScenarios() {
    std::vector<const ArenaScenario*> open;
    for (const ArenaScenario& scenario : Rows<ArenaScenario>()) {
        const std::string_view country = scenario.country;
        int flags = 0;
        // The country column is text that holds a number. A row whose text does not start with a
        // number is left out.
        const auto read = std::from_chars(country.data(), country.data() + country.size(), flags);
        if (read.ec == std::errc() && Util::OpenedContentByCountryCode(flags)) open.push_back(&scenario);
    }
    std::ranges::stable_sort(open, {}, &ArenaScenario::order);
    return open;
}

}  // namespace

// ---- The tab

bool UserArenaInfoUI::isMine() const { return m_uid == Mine().info->uid; }

void UserArenaInfoUI::OnStarted() {
    if (auto* const strip = Util::GetSpecificComponent<ZorvikTabButtons>(object().Find("TabButtons"))) {
        // The tab is selected before the handler is added, so a change raised by this selection
        // finds no handler yet.
        strip->SelectTab(ToInt(m_tabMode));
        strip->OnTabChanged.Add({this, &UserArenaInfoUI::OnTabChanged});
    }
}

void UserArenaInfoUI::Init(std::uint64_t uid, const Reply&) {
    // Everything from the previous player is dropped before the redraw. The chosen tab stays, and
    // with m_isLoaded off ShowPage hides both the best results and the hint for an empty list.
    m_uid = uid;
    m_isLoaded = false;
    m_runs.clear();
    ShowPage();
}

void UserArenaInfoUI::Open() {
    // m_isLoaded is set only by a successful Load, so after a failure the next opening asks again.
    if (!m_isLoaded) StartRoutine(Load());
}

engine::Routine UserArenaInfoUI::Load() {
    // The player is remembered before the wait, because Init can switch the tab to somebody else
    // while the request is under way.
    const std::uint64_t uid = m_uid;
    const bool isOwn = isMine();
    const Reply reply =
        isOwn ? co_await HttpRequest::SendAndWait("/arena/getRecords", {})
              : co_await HttpRequest::SendAndWait("/user/getUserArenaInfo", {{"search_user_id", uid}});
    // A reply is dropped if it failed, if the tab now belongs to another player, or if a second
    // Load for the same player has already filled it. Without the last check, runs from the reply
    // would be added to m_runs twice.
    if (!reply.success() || uid != m_uid || m_isLoaded) co_return;

    std::vector<std::shared_ptr<UserArenaScenario>> results;
    if (isOwn) {
        // The tab shares these records with Mine() instead of copying them, so a lock changed
        // there is seen here too.
        m_runs.assign(Mine().userArenaRecords->begin(), Mine().userArenaRecords->end());
        results.assign(Mine().userArenaScenarios->begin(), Mine().userArenaScenarios->end());
    } else {
        const json::value told = reply.body().Nested("arena_info");
        // Without this object m_isLoaded stays false, and the next Open tries again.
        if (!told.is_object()) co_return;
        const JsonObject info(told);
        for (const json::value& run : info.Array("records"))
            m_runs.emplace_back(std::make_shared<UserArenaRecord>())->Read(JsonObject(run));
        for (const json::value& result : info.Array("scenarios"))
            results.emplace_back(std::make_shared<UserArenaScenario>())->Read(JsonObject(result));
    }
    std::ranges::stable_sort(m_runs, std::greater(), [](const Run& run) { return run->battleDate; });
    // This must come before ShowPage, which keeps the best results hidden until the flag is set.
    m_isLoaded = true;
    ShowAll(results);
    ShowPage();
}

void UserArenaInfoUI::OnTabChanged(ZorvikButton& button) {
    // The position of the button in the strip is the value of the enum, so the buttons must stand
    // in the order of TabMode.
    m_tabMode = TabMode{button.object().siblingIndex()};
    ShowPage();
    // The new list starts from its top, not from where the previous one was scrolled to.
    if (auto* const grid = object().GetInChildren<UIReuseGrid>(true)) grid->SetPostion(0);
}

void UserArenaInfoUI::ShowPage() const {
    const bool isAll = m_tabMode == TabMode::All;
    Util::SetObjectVisible(object().Find("All"), isAll && m_isLoaded);
    Util::SetObjectVisible(object().Find("Runs"), !isAll);
    std::vector<Run> shown;
    // Keep takes the locked runs and the other modes take the unlocked ones, so a run is never in
    // both lists. On the All page the result does not matter, as "Runs" is hidden.
    std::ranges::copy_if(m_runs, std::back_inserter(shown),
                         [this](const Run& run) { return run->isLock == (m_tabMode == TabMode::Keep); });
    // The hint waits for m_isLoaded, so it does not claim that there are no runs while the request
    // is still under way.
    Util::SetObjectVisible(object().Find("Empty"), !isAll && m_isLoaded && shown.empty());
    if (auto* const grid = object().GetInChildren<UIReuseGrid>(true)) grid->ChangeItem(std::move(shown));
}

// ---- Best results

static void ShowScenario(const engine::Object& row, const ArenaScenario& scenario,
                         const UserArenaScenario& result) {
    Util::SetUILabel(row.Find("Name"), scenario.name);
    Util::SetUITexture(row.Find("Face"), SpritesLib::GetFaceTextureByFaceId(scenario.face));
    Util::SetUILabel(row.Find("State/TotalClear/Value"), {"{0}회", result.winCnt});
    Util::SetUILabel(row.Find("State/StageClear/Value"), OutOf(result.bestLevel, MaxLevel()));
    Util::SetUILabel(row.Find("State/GetStamp/Value"), OutOf(result.bestStamp, 3 * MaxLevel()));
    const bool isPerfect = IsPerfect(result.bestLevel, result.bestStamp);
    // At most one of the two marks is visible, as a perfect result hides the one for a merely
    // complete result.
    Util::SetObjectVisible(row.Find("State/ClearStamp1"), IsComplete(result.bestLevel) && !isPerfect);
    Util::SetObjectVisible(row.Find("State/ClearStamp2"), isPerfect);
}

void UserArenaInfoUI::ShowAll(const std::vector<std::shared_ptr<UserArenaScenario>>& results) const {
    engine::Object* const page = object().Find("All");
    engine::Object* const grid = page ? page->Find("ScrollView/Scroll View/Grid") : nullptr;
    if (!grid) return;
    // Rows from an earlier player are removed first, since the grid outlives a change of player.
    Extensions::DeleteChild(*grid);
    UserArenaScenario total;
    for (const ArenaScenario* const scenario : OpenScenarios()) {
        const auto found = std::ranges::find(results, scenario->id, &UserArenaScenario::scenarioId);
        // An open scenario without a result still gets a row, filled from a default
        // UserArenaScenario. Results of scenarios that are not open are neither shown nor counted
        // in the totals.
        const UserArenaScenario result = found == results.end() ? UserArenaScenario() : **found;
        if (const engine::Object* const row =
                Util::InstantiateOn(PrefabsLib::arenaScenarioRecordItem(), grid))
            ShowScenario(*row, *scenario, result);
        // Counts are added up over the scenarios, while the best level and stamps take the
        // maximum. Two scenarios with 2 and 3 wins and best levels 7 and 5 give 5 wins and level
        // 7. The two maxima are taken separately and may come from different scenarios.
        for (int UserArenaScenario::*const sum :
             {&UserArenaScenario::tryCnt, &UserArenaScenario::winCnt, &UserArenaScenario::clearCnt,
              &UserArenaScenario::perfectCnt})
            total.*sum += result.*sum;
        for (int UserArenaScenario::*const best :
             {&UserArenaScenario::bestLevel, &UserArenaScenario::bestStamp})
            total.*best = std::max(total.*best, result.*best);
    }
    // The grid is laid out once, after all rows have been added.
    if (auto* const rows = grid->Get<engine::Grid>()) rows->Reposition();
    // The first member of each pair is the name of the child under "Total/Grid" that receives the
    // value.
    const std::pair<const char*, LocalizedText> values[] = {
        {"Try", Util::Commify(total.tryCnt)},
        {"Victory", Util::Commify(total.winCnt)},
        {"StageClear", OutOf(total.bestLevel, MaxLevel())},
        {"GetStamp", OutOf(total.bestStamp, 3 * MaxLevel())},
        {"AllClear", Util::Commify(total.clearCnt)},
        {"AllClearStamp", Util::Commify(total.perfectCnt)}};
    for (const auto& [name, value] : values)
        Util::SetUILabel(page->Find(std::string("Total/Grid/") + name + "/Value"), value);
}

// ---- Keeping runs

void UserArenaInfoUI::OnKeepButtonCallback(const Run& run) {
    // The request names a run by its srl, so a run with srl 0 is not sent. Only the owner can
    // change what is kept.
    if (run && run->srl != 0 && isMine()) StartRoutine(ToggleKeep(run));
}

// The run is taken by value, so it stays alive during the waits even if Init clears m_runs or the
// row is given another run.
engine::Routine UserArenaInfoUI::ToggleKeep(Run run) {
    // The state before the request decides on the question, the value sent and the message, as
    // run->isLock may change during the wait.
    const bool isKept = run->isLock;
    // Only releasing a run needs a confirmation, because an old run can then be deleted for good.
    // Keeping one is sent at once.
    if (isKept) {
        const engine::Ref popup = PanelPopup2Buttons::CreateInstance();
        if (!popup) co_return;
        popup->SetTitle("기록 보관 해제");
        popup->SetLabel2("해당 기록의 보관을 해제합니다.\n오래된 기록일 경우 영구적으로 삭제됩니다.");
        popup->SetYes("보관 해제");
        popup->SetCancel("취소");
        popup->ShowPanel();
        if (!co_await WaitForYes(popup)) co_return;
    }
    const Reply reply = co_await HttpRequest::SendAndWait("/arena/setKeepRecord",
                                                          {{"record_srl", run->srl}, {"lock", !isKept}});
    // Nothing in this function sets isLock. The success message appears only if the record itself
    // shows the new state after the reply.
    if (!ArenaUtil::CheckHttpResponse(reply) || run->isLock == isKept) co_return;
    if (isKept)
        PanelPopup1BtnConfirm::ShowPopup("기록 보관 해제 완료", "해당 기록의 보관을 해제하였습니다.");
    else
        PanelPopup1BtnConfirm::ShowPopup("기록 보관 완료", "해당 기록을 기록 보관실에 추가하였습니다.");
    // The run now belongs to the other list, so the visible one is filtered again.
    ShowPage();
}

// ---- A run

void UserArenaInfoListItemUI::Describe(engine::ComponentClass& type) {
    type.Operation("OnKeepButton", &UserArenaInfoListItemUI::OnKeepButton);
}

void UserArenaInfoListItemUI::UpdateData(const UserArenaInfoUI::Run& run) {
    m_run = run;
    const auto* const tab = object().GetInParents<UserArenaInfoUI>();
    const bool isMine = tab && tab->isMine(), isPerfect = IsPerfect(run->clearLevel, run->stamp);
    const auto* const profile = object().GetInParents<ZorvikUIModalPopup>();
    // The hero window opened from a face uses the depth of the popup around this row, or Normal5th
    // if there is none.
    const auto depth = profile ? profile->DepthGrade : DepthManager::Grade::Normal5th;
    const DateTime date = Util::GetGMTTime(run->battleDate);
    Util::SetUILabel(object().Find("Time"), {"{0}년 {1}월 {2}일", date.year(), date.month(), date.day()});
    Util::SetUILabel(object().Find("Win"), OutOf(run->clearLevel, MaxLevel()));
    Util::SetUILabel(object().Find("Stamp"), OutOf(run->stamp, 3 * MaxLevel()));
    Util::SetObjectVisible(object().Find("Complete"), IsComplete(run->clearLevel) && !isPerfect);
    Util::SetObjectVisible(object().Find("Perfect"), isPerfect);
    Util::SetObjectVisible(object().Find("Keep"), isMine);
    Util::SetObjectVisible(object().Find("Keep/On"), run->isLock);

    const engine::Object* const faces = object().Find("Faces");
    for (int i = 0; faces && i < faces->childCount(); ++i) {
        engine::Object* const face = faces->Child(i);
        // Faces beyond the group are switched off, and this is set both ways because rows are
        // refilled: with 5 faces and 3 fighters the last two disappear. Fighters beyond the number
        // of faces are not shown.
        face->SetActive(i < std::ssize(run->unitGroup));
        if (!face->IsActiveSelf()) continue;
        const ArenaUnitEntry& fighter = run->unitGroup[static_cast<std::size_t>(i)];
        // The skin is looked up among the player's own heroes. In another player's run, or for a
        // hero who is not among them, it is 0.
        const auto& own = isMine ? Mine().units->GetUserUnitFromID(fighter.unitId) : nullptr;
        const int skin = own ? own->skinItemId : 0;
        Util::SetUITexture(face->Find("Face"),
                           SpritesLib::GetFaceTextureByUnitIdAndSkinItemId(fighter.unitId, skin));
        // The click handler holds the run itself and not m_run, so it belongs to the run that the
        // face shows. Replacing the handler keeps a refilled row from opening the heroes of an
        // earlier run.
        Util::ReplaceButtonClick(face, [run, i, skin, depth] {
            // The hero is shown at the unit level of the arena level reached. The clamp lets a run
            // with clearLevel 0 use level 1; if the table has no such row, the unit level is 1.
            const ArenaLevel* const level =
                Rows<ArenaLevel>().First(&ArenaLevel::level, std::clamp(run->clearLevel, 1, MaxLevel()));
            ShowHeroInArena(run->unitGroup[static_cast<std::size_t>(i)], level ? level->unitLevel : 1, skin,
                            depth);
        });
    }
}

void UserArenaInfoListItemUI::OnKeepButton() {
    if (auto* const tab = object().GetInParents<UserArenaInfoUI>()) tab->OnKeepButtonCallback(m_run);
}
