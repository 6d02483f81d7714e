/*
 * Lets the player pick a scenario, buy a locked one, and start the current run with the pick.
 * InitGrid builds the list and calls SelectItem, which keeps the id in m_selectedScenario and
 * redraws the details through UpdateRightUI; Purchase and StartArena act on that id. A purchase
 * rebuilds the list, as a lock has to go. A successful start stores the id in the preferences,
 * where the next InitGrid finds it, and closes the popup.
 */
#include "pvp/arena/popup_arena_scenario.h"

#include "core/build.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sprites_lib.h"
#include "core/scene_util.h"
#include "core/texts/number_util.h"
#include "data/tables/arena.h"
#include "engine/application.h"
#include "engine/device/preferences.h"
#include "engine/drawing/text.h"
#include "engine/widgets/grid.h"
#include "engine/widgets/scroll_view.h"
#include "net/http_request.h"
#include "net/plugin_manager.h"
#include "player/contests/user_arenas.h"
#include "player/my_user_data.h"
#include "pvp/arena/arena_util.h"
#include "ui/construction.h"
#include "ui/popups/consuming_popups.h"
#include "ui/popups/popup_question.h"
#include "ui/price.h"
#include "ui/widget_util.h"

COMPONENT(PopupArenaScenario)

static constexpr const char* selectedKey = "ARENA_SELECTED_SCENARIO";
// The record may be null for a scenario that the player has none for, so it has to be tested
// before use.
static const UserArenaScenarios::Pointer& RecordOf(int scenarioId) {
    return (*Mine().userArenaScenarios)[scenarioId];
}
static bool IsOpen(const ArenaScenario& scenario) {
    const auto& record = RecordOf(scenario.id);
    return scenario.isLock == 0 || (record && record->purchased);
}

// Shows the stamp of a scenario: one for runs with all stamps, another for runs that were only completed.
static void ShowStamps(const engine::Object& place, const UserArenaScenarios::Pointer& record) {
    const bool isPerfect = record && record->perfectCnt > 0;
    Util::SetObjectVisible(place.Find("ClearStamp1"), record && !isPerfect && record->clearCnt > 0);
    Util::SetObjectVisible(place.Find("ClearStamp2"), isPerfect);
}

void PopupArenaScenario::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("GotoWorldMap", &PopupArenaScenario::GotoWorldMap);
    type.Operation("OnPurchaseButton", &PopupArenaScenario::OnPurchaseButton);
    type.Operation("OnStartArenaButton", &PopupArenaScenario::OnStartArenaButton);
}

PopupArenaScenario* PopupArenaScenario::Show() {
    auto* const popup = Util::InstantiateOnUIRoot<PopupArenaScenario>(
        PrefabsLib::GetPrefab("Prefabs/GUIPrefabs/Multiplay/Arena/Popup_ArenaScenario"));
    if (!popup) return nullptr;
    popup->InitGrid();
    popup->ShowPanel();
    return popup;
}

void PopupArenaScenario::GotoWorldMap() { ArenaUtil::LeaveArena(); }

void PopupArenaScenario::InitGrid() {
    engine::Object* const grid = object().Find("List/Scroll View/Grid");
    if (!grid) return;
    std::vector<const ArenaScenario*> scenarios =
        Rows<ArenaScenario>().Where([](const ArenaScenario& scenario) {
            // The country is kept as text; a scenario whose text isn't a number is left out, like
            // one whose content isn't open.
            const auto country = text::Parse<int>(scenario.country);
            return country && Util::OpenedContentByCountryCode(*country);
        });
    // The sort is stable, so scenarios with equal order stay in the sequence in which they were
    // selected.
    std::ranges::stable_sort(scenarios, {}, &ArenaScenario::order);
    Extensions::DeleteChild(*grid);
    for (const ArenaScenario* const scenario : scenarios) {
        // The row is named after the scenario's id, which is how SelectItem finds the one to mark.
        engine::Object* const row =
            Util::InstantiateOn(PrefabsLib::GetPrefab("Prefabs/GUIPrefabs/Multiplay/Arena/ArenaScenarioItem"),
                                grid, {.targetName = std::to_string(scenario->id)});
        if (!row) return;
        const auto& record = RecordOf(scenario->id);
        Util::SetUILabel(row->Find("Name"), scenario->name);
        Util::SetUITexture(row->Find("Face"), SpritesLib::GetFaceTextureByFaceId(scenario->face));
        Util::SetObjectVisible(row->Find("Lock"), !IsOpen(*scenario));
        Util::SetUILabel(row->Find("Lock/Price"), Util::Commify(scenario->price));
        ShowStamps(*row, record);
        Util::ReplaceButtonClick(row, {this, [this, id = scenario->id] { SelectItem(id); }});
    }
    if (auto* const layout = grid->Get<engine::Grid>()) layout->Reposition();
    const int kept = engine::Stored().GetInt(selectedKey, 0);
    // The stored id may belong to a scenario that isn't listed now, or be the default 0. Then the
    // first one is selected, or 0 for an empty list.
    const bool isThere =
        std::ranges::count(scenarios, kept, [](const ArenaScenario* each) { return each->id; }) > 0;
    SelectItem(isThere ? kept : scenarios.empty() ? 0 : scenarios[0]->id);
    auto* const list = object().GetInChildren<engine::ScrollView>(true);
    const auto row =
        std::ranges::find(scenarios, m_selectedScenario, [](const auto* each) { return each->id; });
    // The position is a share from 0 to 1: the third of five rows gives 2 / 4 = 0.5. More than one
    // scenario is needed to avoid dividing by zero, and isThere ensures that row was found.
    // SelectItem had to run first, since the search uses m_selectedScenario.
    if (list && isThere && scenarios.size() > 1)
        list->ScrollTo(
            {0, static_cast<float>(row - scenarios.begin()) / static_cast<float>(scenarios.size() - 1)});
}

void PopupArenaScenario::SelectItem(int scenarioId) {
    m_selectedScenario = scenarioId;
    const engine::Object* const grid = object().Find("List/Scroll View/Grid");
    for (int i = 0; grid && i < grid->childCount(); ++i)
        Util::SetObjectVisible(grid->Child(i)->Find("Selected"),
                               grid->Child(i)->name() == std::to_string(scenarioId));
    UpdateRightUI();
}

void PopupArenaScenario::UpdateRightUI() const {
    engine::Object* const detail = object().Find("Detail");
    const ArenaScenario* const scenario = Rows<ArenaScenario>()[m_selectedScenario];
    Util::SetObjectVisible(detail, scenario != nullptr);
    if (!detail || !scenario) return;
    const auto& record = RecordOf(scenario->id);
    const int levels = UserArenaLevels::maxLevel();
    Util::SetUILabel(detail->Find("Name"), scenario->name);
    Util::SetUILabel(detail->Find("Desc"), scenario->desc);
    Util::SetObjectVisible(detail->Find("BtnConfirm"), IsOpen(*scenario));
    Util::SetObjectVisible(detail->Find("BtnPurchase"), !IsOpen(*scenario));
    Price(EnumData::GoodsType::Gold, scenario->price).Show(detail->Find("BtnPurchase/Icon"));
    ShowStamps(*detail, record);
    Util::SetUILabel(detail->Find("TotalClear"), {"{0}회", record ? record->winCnt : 0});
    Util::SetUILabel(detail->Find("StageClear"), {"{0}/{1}", record ? record->bestLevel : 0, levels});
    Util::SetUILabel(detail->Find("GetStamp"), {"{0}/{1}", record ? record->bestStamp : 0, levels * 3});
    std::vector<int> units(scenario->unit.begin(), scenario->unit.end());
    if (scenario->deckSetting != 0) units.clear();  // these heroes are chosen later in the run
    engine::Object* const faces = detail->Find("Faces");
    ArenaUtil::ShowFaces(faces, units);
    // An empty list leaves all faces active, for heroes not known yet. Otherwise the surplus ones
    // are switched off: two units on five places keep the first two.
    for (int i = 0; faces && i < faces->childCount(); ++i)
        faces->Child(i)->SetActive(units.empty() || i < static_cast<int>(units.size()));
    Util::SetObjectVisible(detail->Find("Unknown"), units.empty());
}

engine::Routine PopupArenaScenario::Purchase() {
    // The row is fetched before the waits, so the scenario that was paid for is also the one
    // requested and selected afterwards, whatever m_selectedScenario holds by then.
    const ArenaScenario* const scenario = Rows<ArenaScenario>()[m_selectedScenario];
    if (!scenario || !co_await ConsumingGoodsPopupController::WaitForPayment(
                         {.title = "잠금 해제", .text = "시작 장수의 잠금을 해제합니다.", .button = "예"},
                         {{EnumData::GoodsType::Gold, scenario->price}}))
        co_return;
    const Reply reply =
        co_await HttpRequest::SendAndWait("/arena/purchaseScenario", {{"scenarioId", scenario->id}});
    if (!ArenaUtil::CheckHttpResponse(reply)) co_return;
    // The cost in the reply counts, not the price in the table; a reply without a cost, or with 0,
    // isn't tracked.
    if (const int cost = reply.body().Get("cost", 0); cost > 0)
        PluginManager::TrackCommodity(EnumData::GoodsType::Gold, "무장전 시나리오 구입", cost, true);
    // InitGrid goes back to the scenario stored at the last start, so the bought one has to be
    // selected again after it.
    InitGrid();
    SelectItem(scenario->id);
}

engine::Routine PopupArenaScenario::StartArena() {
    // The run must exist already: the request only names the scenario for it, with the run's srl.
    const auto run = Mine().userArenas->GetCurrentArenaInfo();
    if (!run ||
        !co_await PopupQuestion::Ask({.title = "무장전 시작", .text = "선택한 장수로 무장전을 시작합니다."}))
        co_return;
    const Reply reply = co_await HttpRequest::SendAndWait(
        "/arena/selectScenario", {{"arenaSrl", run->srl}, {"scenarioId", m_selectedScenario}});
    if (!ArenaUtil::CheckHttpResponse(reply)) co_return;
    // Stored only once the server has accepted, so a failed or cancelled start leaves the earlier
    // choice in place.
    engine::Stored().SetInt(selectedKey, m_selectedScenario);
    ClosePanel();
}
