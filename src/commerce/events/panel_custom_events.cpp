/*
 * Shows the server's events, lets the player take their rewards and open signs on the bingo board,
 * and tells the world map on closing whether something still waits. Open fetches the events into
 * m_data; later answers are merged there, and OnUpdate redraws from it when m_isOld is set. While
 * m_isOpening is set, redrawing waits and the bingo routines change the cells themselves. They
 * break off when m_selected changes, and what was won stays in m_rewards and m_specialRewards
 * until a popup shows it.
 */
#include "commerce/events/panel_custom_events.h"

#include "commerce/events/bingo_layout.h"
#include "commerce/events/custom_event_downloader.h"
#include "core/central_timer.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sounds_lib.h"
#include "core/looks/sprites_lib.h"
#include "core/scene_util.h"
#include "core/texts/number_util.h"
#include "core/texts/time_texts.h"
#include "data/item_kinds.h"
#include "data/tables/items.h"
#include "engine/objects/tween.h"
#include "engine/widgets/grid.h"
#include "engine/widgets/progress_bar.h"
#include "net/http_request.h"
#include "player/goods/user_items.h"
#include "player/my_user_data.h"
#include "player/user_options.h"
#include "ui/construction.h"
#include "ui/effects.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/popups/popup_get_reward.h"
#include "ui/popups/popup_question.h"
#include "ui/reward_grid.h"
#include "ui/widget_util.h"
#include "ui/widgets/goods/item_ui.h"
#include "world/menu/panel_world_map_main.h"

COMPONENT(PanelCustomEvents)
COMPONENT(CustomEventEntryItem)
COMPONENT(CustomEventIcon)
COMPONENT(WorldEventRankingDetail)

using Type = CustomEventIngame::Type;
using UnitType = CustomEventUnit::Type;

void PanelCustomEvents::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("ShowRanking", &PanelCustomEvents::ShowRanking);
    type.Operation("OpenRandomly", &PanelCustomEvents::OpenRandomly);
    type.Operation("OpenSurely", &PanelCustomEvents::OpenSurely);
    type.Operation("OpenAll", &PanelCustomEvents::OpenAll);
}

// This is true for a waiting reward and also for a bingo sign that can be paid for, since isNew
// covers both.
static bool HasRewardIn(const CustomEvents& data) {
    return std::ranges::any_of(
        data.GetEvents(), [&](const CustomEventIngame* event) { return data.CheckEventState(*event).isNew; });
}
// What all players together have reached, up to the goal; none when the server doesn't tell it. The whole sum
// may not fit into an int.
static engine::RoutineOf<std::optional<int>> AskForWorldRecord(std::uint64_t unitId, int goal) {
    const Reply reply = co_await HttpRequest::SendAndWait(
        "/customEvent/getWorldEventPoint", {{"eventUnitId", unitId}}, {.showNetworkIndicator = false});
    // A failed request and an answer without the value both become -1, which the next line turns
    // into none. A real 0 stays a 0.
    const std::int64_t value = reply.success() ? reply.body().Get("recordValue", std::int64_t{-1}) : -1;
    if (value < 0) co_return std::nullopt;
    // The cut to the goal comes before the cast, so that the number fits: a sum of 5,000,000,000
    // with a goal of 3,000,000 gives 3,000,000.
    co_return static_cast<int>(std::min<std::int64_t>(value, goal));
}
engine::RoutineOf<bool> PanelCustomEvents::HasReward() {
    const Reply reply =
        co_await HttpRequest::SendAndWait("/customEvent/getEventInfo", {}, {.showNetworkIndicator = false});
    // Works on data of its own, so no panel has to be open. If the request fails, the data stays
    // empty and the answer is false.
    CustomEvents data;
    if (reply.success()) data.Deserialize(reply.packet());
    // The sums have to be there before HasRewardIn looks, since ValueOf takes a missing one for 0
    // and would overlook rewards of world units. They are asked for one after the other.
    for (const auto& unit : data.units)
        if (unit->isWorldUnit())
            data.worldRecordValues[unit->id] = (co_await AskForWorldRecord(unit->id, unit->goal)).value_or(0);
    co_return HasRewardIn(data);
}
void PanelCustomEvents::ClosePanelImpl() {
    // Closing may cut off a bingo opening whose rewards were granted but not shown yet; this is
    // the last chance to show them.
    ShowRewardsLeft();
    PanelWorldMapMain::MarkEvents(HasRewardIn(m_data));
}
// The panel is made only after the server has answered. The order from there on matters: data,
// pictures, world records, choice of the first event, and then showing.
engine::Routine PanelCustomEvents::Open(engine::Callback<void()> onNone) {
    const Reply reply = co_await HttpRequest::SendAndWait("/customEvent/getEventInfo", {});
    // A failed request doesn't mean that there are no events: onNone isn't called, so
    // CustomEventIcon leaves its icon where it is.
    if (!reply.success()) co_return;
    auto* const popup = Util::InstantiateOnUIRoot<PanelCustomEvents>(PrefabsLib::customEventPopup());
    if (!popup) co_return;
    popup->m_data.Deserialize(reply.packet());
    // These pointers lead into the popup's own m_data and end with it, so nothing may read them
    // after the Destroy below.
    const auto events = popup->m_data.GetEvents();
    if (events.empty()) {
        popup->object().Destroy();
        PanelPopup1BtnConfirm::ShowPopup("알림", "진행 중인 이벤트가 없습니다.",
                                         {.ignoreTappingOutside = true});
        onNone();
        co_return;
    }
    std::vector<std::string> pictures;
    // Takes all events and not just the ones shown, because Init deletes the pictures that it
    // isn't told of. An event that the filter hides now may show up later.
    for (const auto& event : popup->m_data.ingames) pictures.push_back(event->imagePath);
    // Has to come before Select, which asks for a picture at once and would get none before Init.
    CustomEventDownloader::instance().Init(UserOptions::instance().customEventFilePath, pictures);
    CentralTimer::instance().AddTimer(10, {popup, &PanelCustomEvents::AskForWorldRecords});
    // Asks right away, so that the gauges needn't wait for the timer.
    popup->AskForWorldRecords();
    popup->Select(events.front()->id);
    popup->ShowPanel();
}
void PanelCustomEvents::OnDestroyed() {
    // Names the same object and method as AddTimer in Open, so that the timer doesn't call a panel
    // that is gone.
    CentralTimer::instance().RemoveTimer({this, &PanelCustomEvents::AskForWorldRecords});
}

// ---- The list of events

void PanelCustomEvents::Select(std::uint64_t eventId) {
    // Choosing the same event again does nothing, which keeps the scroll position and the picture.
    // A new value in m_selected is also the sign for running bingo routines to break off.
    if (std::exchange(m_selected, eventId) == eventId) return;
    // The id has to be that of a known event, since selected() is used here without a test.
    ShowPicture(*selected());
    for (UIReuseGrid* const entries : object().GetAllInChildren<UIReuseGrid>(true)) entries->SetPostion(0);
    UpdateUI();
}

void PanelCustomEvents::ShowEvents() {
    engine::Object* const grid = object().Find("List/Scroll View/Grid");
    const auto events = m_data.GetEvents();
    if (!grid || events.empty()) return;
    // The chosen event can drop out of the list: one that the filter hides is shown only while
    // something waits, and so vanishes once its last reward is taken. The first event takes its
    // place.
    if (std::ranges::find(events, m_selected, &CustomEventIngame::id) == events.end())
        Select(events.front()->id);
    // Rows are used again and added only when they run out. With 5 rows and 3 events, rows 3 and 4
    // are hidden; with 3 rows and 5 events, two are made.
    for (int i = 0; i < std::max(grid->childCount(), static_cast<int>(events.size())); ++i) {
        engine::Object* const row = i < grid->childCount()
                                        ? grid->Child(i)
                                        : Util::InstantiateOn(PrefabsLib::customEventIngameListItem(), grid);
        if (!row) return;
        row->SetActive(i < static_cast<int>(events.size()));
        if (!row->IsActiveSelf()) continue;
        const CustomEventIngame& event = *events[static_cast<std::size_t>(i)];
        const CustomEvents::State state = m_data.CheckEventState(event);
        Util::SetUILabel(row->Find("Label"), event.title);
        Util::SetObjectVisible(row->Find("Select"), event.id == m_selected);
        Util::SetObjectVisible(row->Find("newtag"), state.isNew);
        Util::SetObjectVisible(row->Find("Clear"), state.isClear);
        // Keeps the id and not the event, so the click doesn't depend on a record that a later
        // answer might replace.
        Util::ReplaceButtonClick(row, {this, [this, id = event.id] { Select(id); }});
    }
    grid->Get<engine::Grid>()->Reposition();
}

// ---- The chosen event

void PanelCustomEvents::OnUpdate() {
    // The order of the two tests matters: during an opening m_isOld isn't touched, so the redraw
    // is put off and not lost. Drawn earlier, the board would show the new sign and its lines
    // before ShowOpened brings them forward.
    if (m_isOpening || !std::exchange(m_isOld, false)) return;
    ShowEvents();
    // Read only after ShowEvents, which may have chosen another event.
    const CustomEventIngame* const event = selected();
    if (!event) return;
    Util::SetUILabel(object().Find("Title/Label"), event->title);
    Util::SetUILabel(object().Find("Description"), event->description);
    // For a type that isn't one of these three, all parts below are hidden, and only title and
    // description remain.
    const bool isNormal = event->type == ToInt(Type::Normal), isWorld = event->type == ToInt(Type::World),
               isBingo = event->type == ToInt(Type::Bingo);
    Util::SetObjectVisible(object().Find("Banner"), isNormal || isWorld);
    Util::SetObjectVisible(object().Find("World"), isWorld);
    Util::SetObjectVisible(object().Find("Bingo"), isBingo);
    Util::SetObjectVisible(object().Find("Entries"), isNormal || isWorld);
    if (isWorld) ShowWorld(*event);
    if (isBingo) ShowBingo(*event);
    // Bingo has a list of its own inside its board, and the other types share one.
    const char* const list = isBingo ? "Bingo/Entries/Scroll View/Grid" : "Entries/Scroll View/Grid";
    if (auto* const grid = Util::GetSpecificComponent<UIReuseGrid>(&object(), list))
        grid->ChangeItem(EntriesOf(*event));
}

void PanelCustomEvents::ShowPicture(const CustomEventIngame& event) {
    engine::Object* const banner = object().Find("Banner");
    // The common picture is set first, so that the banner of the previous event doesn't stay while
    // the new one loads, or for good if it can't be had.
    Util::SetUITexture(banner, SpritesLib::GetTexture("TextureAtlas/UI/Event/DawnFeast"));
    CustomEventDownloader::instance().GetTexture(
        event.imagePath, {this, [this, banner, id = event.id](std::shared_ptr<engine::Texture> picture) {
                              // The answer may come after the player has moved on. Without the
                              // comparison of ids, a slow picture would land on the banner of
                              // another event.
                              if (picture && id == m_selected) Util::SetUITexture(banner, std::move(picture));
                          }});
}

// Normal events give one row for each unit, with the unit's own rewards. The others give one row
// for each reward of a unit, so a unit with three steps makes three rows.
std::vector<PanelCustomEvents::Entry> PanelCustomEvents::EntriesOf(const CustomEventIngame& event) const {
    std::vector<Entry> entries;
    const auto progressOf = [](std::int64_t value, std::int64_t goal) {
        // The value is cut to the goal: 120 of 100 reads as 100 / 100.
        return Util::Commify(std::min(value, goal)) + " / " + Util::Commify(goal);
    };
    for (const CustomEventUnit* const unit : m_data.GetEventUnits(event.id)) {
        if (event.type == ToInt(Type::Normal)) {
            // The name of the argument and the id go with the request: here the unit is meant,
            // further down the single reward.
            entries.push_back({unit->description, progressOf(m_data.ValueOf(*unit), unit->goal),
                               unit->rewards, m_data.isClear(*unit), m_data.canGetReward(*unit),
                               "/customEvent/giveReward", "eventUnitId", unit->id});
            continue;
        }
        // The unit that opens signs and the world unit get no rule row, because ShowBingoControls
        // and ShowWorld show them elsewhere.
        const auto rewards = m_data.GetRewards(unit->id);
        // a unit without rewards is a rule
        if (rewards.empty() && !unit->IsOf(UnitType::BingoOpen) && !unit->isWorldUnit())
            entries.push_back({unit->description, unit->description2, {}});
        // Without a request a row has neither progress nor a button, as for a ranking.
        const char* const request = unit->IsOf(UnitType::Ranking) ? nullptr
                                    : unit->isWorldUnit()         ? "/customEvent/giveWorldEventReward"
                                    : unit->IsOf(UnitType::BingoComplete)
                                        ? "/customEvent/giveBingoCompleteReward"
                                        : "/customEvent/giveEventReward";
        // The progress is measured against each reward's goalMin and not the unit's goal, so one
        // value of 50 may read 30 / 30 in one row and 50 / 100 in the next.
        for (const CustomEventReward* const reward : rewards)
            entries.push_back({reward->description,
                               request ? progressOf(m_data.ValueOf(*unit), reward->goalMin) : "",
                               reward->rewards, m_data.isClear(*reward), m_data.canGetReward(*reward),
                               request, "eventRewardId", reward->srl});
    }
    return entries;
}

// The event may have ended while the player looked at it.
static bool IsGranted(const Reply& reply) {
    if (reply.failed()) PanelPopupCenterText::Show("이미 종료되었습니다.", 2);
    return reply.success();
}

// The entry is taken by value, because the routine goes on after the wait, when the row that it
// came from may already show another one.
engine::Routine PanelCustomEvents::Request(Entry entry) {
    const Reply reply = co_await HttpRequest::SendAndWait(entry.request, {{entry.argument, entry.id}});
    if (!IsGranted(reply)) co_return;
    // The answer has to be merged before UpdateUI, so that the row is drawn as taken and its
    // button is off.
    m_data.Deserialize(reply.packet());
    PanelPopup1BtnConfirm::ShowPopup("보상 획득", "이벤트 보상을 획득하셨습니다.\n서신을 확인 하세요.",
                                     {.ignoreTappingOutside = true});
    UpdateUI();
}

void CustomEventEntryItem::Describe(engine::ComponentClass& type) {
    type.Operation("OnClickRequestReward", &CustomEventEntryItem::OnClickRequestReward);
}
// Unique items that the player has are marked, since nobody needs a second one.
static void MarkOwnedUniques(const engine::Object* icons) {
    if (!icons) return;
    for (ItemUI* const icon : icons->GetAllInChildren<ItemUI>()) {
        // An icon may have no item behind it, and then there is nothing to mark.
        const Item* const item = icon->itemData();
        if (item && Util::IsUnique(*item) && Mine().items->HasItemByItemId(item->id))
            Util::SetUILabel(&icon->centerDesc()->object(), engine::Color{1, 0.25f, 0.2f}, "보유");
    }
}
// A row may have shown another entry before, so all its parts are set again, including those that
// are hidden or empty now. The copy in m_entry is what a click sends.
void CustomEventEntryItem::UpdateData(const PanelCustomEvents::Entry& entry) {
    m_entry = entry;
    Util::SetUILabel(object().Find("Desc"), entry.description);
    Util::SetUILabel(object().Find("Progress"), entry.progress);
    Util::AddRewardUI(object().Find("Items"), entry.rewards,
                      {.scale = 0.7f, .depth = 10, .showsRange = true});
    // Has to follow AddRewardUI, whose icons it marks.
    MarkOwnedUniques(object().Find("Items"));
    Util::SetObjectVisible(object().Find("Clear"), entry.isClear);
    Util::SetUILabel(object().Find("Btn/Label"), entry.isClear ? "완료" : "받기");
    // The button is hidden when nothing can be asked for, and only disabled when the reward isn't
    // reached yet or was taken.
    Util::SetObjectVisible(object().Find("Btn"), entry.request != nullptr);
    Util::SetButtonEnable(object().Find("Btn"), entry.canGetReward);
}
void CustomEventEntryItem::OnClickRequestReward() {
    // The row doesn't know its panel, so it climbs from itself through its parents to the first
    // object that has one. Without any, the click does nothing.
    for (const engine::Object* above = &object(); above; above = above->parent())
        if (auto* const panel = above->Get<PanelCustomEvents>()) return panel->Take(m_entry);
}

// ---- The common goal of all players

void PanelCustomEvents::ShowWorld(const CustomEventIngame& event) const {
    const engine::Object* const world = object().Find("World");
    if (!world) return;
    // Both parts are hidden first and shown again only by a unit that fills them, so nothing
    // remains of an event chosen before.
    for (const char* const part : {"Total", "Own"}) Util::SetObjectVisible(world->Find(part), false);
    Util::SetObjectVisible(world->Find("Ranking"), m_data.FindUnit(event.id, UnitType::Ranking) != nullptr);
    for (const CustomEventUnit* const unit : m_data.GetEventUnits(event.id)) {
        if (!unit->IsOf(UnitType::Contribution)) continue;
        const int value = m_data.ValueOf(*unit);
        // A contribution counts either for all players together or for this one alone, and each
        // kind has its own part of the panel.
        if (!unit->isWorldUnit()) {
            Util::SetObjectVisible(world->Find("Own"), true);
            Util::SetUILabel(world->Find("Own/Note"), unit->description2);
            Util::SetUILabel(world->Find("Own"), {"{0} : {1}", unit->description, Util::Commify(value)});
            continue;
        }
        Util::SetObjectVisible(world->Find("Total"), true);
        Util::SetUILabel(world->Find("Total/Title"), unit->description);
        Util::SetUILabel(world->Find("Total/Note"), unit->description2);
        Util::SetUILabel(world->Find("Total/Gauge/Value"),
                         {"{0}/{1}", Util::Commify(value), Util::Commify(unit->goal)});
        // The gauge moves on from where it stands, so an update doesn't make it jump. A value of
        // 250 with a goal of 1,000 leads to 0.25, and a goal of 0 gives an empty gauge in place of
        // a division by zero.
        if (auto* const bar = Util::GetSpecificComponent<engine::ProgressBar>(world, "Total/Gauge"))
            engine::Tween::ValueTo(
                bar->object(), bar->value(),
                unit->goal > 0 ? static_cast<float>(value) / static_cast<float>(unit->goal) : 0,
                {.name = "WorldPoint",
                 .easeType = engine::EaseType::linear,
                 .ignoreTimeScale = true,
                 .onUpdate = {bar, &engine::ProgressBar::SetValue}});
    }
}

void PanelCustomEvents::AskForWorldRecords() {
    // Each unit has a routine of its own, so a slow answer for one doesn't hold up the others.
    for (const auto& unit : m_data.units)
        if (unit->isWorldUnit()) StartRoutine(ReadWorldRecord(unit->id));
}
engine::Routine PanelCustomEvents::ReadWorldRecord(std::uint64_t unitId) {
    // The unit has to be known, as its goal is read without a test; AskForWorldRecords takes the
    // ids from the units themselves.
    const std::optional<int> value = co_await AskForWorldRecord(unitId, m_data.units[unitId]->goal);
    // Without an answer the last known value stays, so that a failed request doesn't throw the
    // gauge back to 0.
    if (!value) co_return;
    m_data.worldRecordValues[unitId] = *value;
    UpdateUI();
}

void PanelCustomEvents::ShowRanking() {
    if (const CustomEventUnit* const unit = m_data.FindUnit(m_selected, UnitType::Ranking))
        StartRoutine(WorldEventRankingDetail::RequestRankData(unit->id));
}

static void ShowRank(const engine::Object* row, const JsonObject& entry, double percent) {
    if (!row) return;
    // The server counts ranks from 0, so 0 is shown as 1. A missing rank is read as -1, becomes 0
    // and is shown as a dash.
    const int rank = entry.Get("rank", -1) + 1;
    const auto point = entry.Get("point", std::int64_t{0});
    std::string place = LocalizedText("{0}위", rank > 0 ? Util::Commify(rank) : " - ").Build();
    // Rounded up to two places, so that a very small share doesn't read as 0.00: 0.001 becomes
    // 0.01, and 12.341 becomes 12.35. A share of 0 or less is left out.
    if (percent > 0) place += Format("({0:0.00}%)", std::ceil(percent * 100) / 100);
    const bool isOwn = entry.Get("id", std::uint64_t{0}) == Mine().info->uid;
    constexpr engine::Color own{1, 0.92f, 0.016f}, others;
    Util::SetUILabel(row->Find("Rank"), isOwn ? own : others, {"{0}", place});
    Util::SetUILabel(row->Find("Name"), isOwn ? own : others,
                     {"{0}", text::AsWritten(entry.Get("nickName", ""))});
    Util::SetUILabel(row->Find("Point"), Util::Commify(point));
}

// The popup is made only once the answer is there, so a failed request leaves nothing on the
// screen.
engine::Routine WorldEventRankingDetail::RequestRankData(std::uint64_t rankUnitId) {
    const Reply reply = co_await HttpRequest::SendAndWait(
        "/customEvent/getEventRank", {{"eventUnitId", rankUnitId}, {"rankStart", 0}, {"rankEnd", 10}});
    if (!reply.success()) co_return;
    auto* const popup = Util::InstantiateOnUIRoot<WorldEventRankingDetail>(
        PrefabsLib::GetPrefab("Prefabs/GUIPrefabs/WorldEventRanking"));
    if (!popup) co_return;
    // Row 0 is the player's own place. The list follows from row 1 on, so that ranks[0] is in
    // Rows/1.
    ShowRank(popup->object().Find("Rows/0"), reply.body().Object("myRank"),
             reply.body().Get("myRankPct", 0.0));
    const json::array& ranks = reply.body().Array("ranklist");
    // The rows of the prefab set the limit: the loop ends at the first number that has no row.
    // Rows beyond the end of the list are hidden.
    for (std::size_t i = 0;
         const engine::Object* const row = popup->object().Find("Rows/" + std::to_string(i + 1)); ++i) {
        Util::SetObjectVisible(const_cast<engine::Object*>(row), i < ranks.size());
        // The -1 leaves out the share, which the server gives for the player only.
        if (i < ranks.size()) ShowRank(row, ranks[i], -1);
    }
    popup->ShowPanel();
}

// ---- Bingo

static engine::Object* CellOf(const engine::Object& board, int cell) {
    return board.Find("Cells/" + std::to_string(cell));
}

static void BringForward(engine::Object* cell, float size) {
    if (!cell) return;
    // The cell jumps to the larger size at once and then shrinks back to 1 within half a second.
    cell->SetLocalScale({size, size});
    engine::Tween::ScaleTo(*cell, engine::Vec2{1, 1}, {.time = 0.5f, .ignoreTimeScale = true});
}

void PanelCustomEvents::ShowBingo(const CustomEventIngame& event) const {
    const engine::Object* const board = object().Find("Bingo");
    if (!board) return;
    const std::vector<int> pictures = BingoLayout::PicturesOf(event.id);
    const auto& mine = m_data.bingoUsers[event.id];
    // Without a record of the player, no bit is set and all cells are drawn closed.
    const int open = mine ? mine->bingoBoard : 0;
    for (int cell = 0; cell < static_cast<int>(pictures.size()); ++cell) {
        engine::Object* const place = CellOf(*board, cell);
        if (!place) continue;
        place->SetLocalScale({1, 1});  // the player may have left while it came forward
        Util::SetUITexture(
            place->Find("Picture"),
            SpritesLib::GetBingoTexture(Format("Bingo{0:00}", pictures[static_cast<std::size_t>(cell)])));
        // The cell's own bit decides: a board of 5 has bits 0 and 2, so cells 0 and 2 are open and
        // cell 1 is closed.
        Util::SetObjectVisible(place->Find("Closed"), (open >> cell & 1) == 0);
        Util::SetObjectVisible(place->Find("Line"), BingoEventUser::IsInLine(open, cell));
    }
    Util::SetUILabel(board->Find("Period"), {"{0}", Util::GetEventPeriod(event.startDate, event.endDate)});
    // The buttons and numbers are apart from the cells, because an opening refreshes them without
    // drawing the board anew.
    ShowBingoControls(event);
}

void PanelCustomEvents::ShowBingoControls(const CustomEventIngame& event) const {
    // The Bingo object has to exist, since it is used below without a test.
    const engine::Object* const board = object().Find("Bingo");
    const CustomEventUnit* const opening = m_data.FindUnit(event.id, UnitType::BingoOpen);
    const auto& mine = m_data.bingoUsers[event.id];
    // A player without a board is treated like one with an empty board: no points, no lines and
    // signs still closed.
    const BingoEventUser none, &user = mine ? *mine : none;
    constexpr int sand = 3100169;
    // There are 13 lines: 5 rows, 5 columns, 2 diagonals and the special cells. Up to 12 complete
    // ones mean that a sign is still closed.
    const bool hasMore = user.HasClosedSigns();
    Util::SetUILabel(board->Find("Points/Value"), Util::Commify(user.bingoPoint));
    Util::AddRewardUI(board->Find("Points/Icon"), RewardInfo::CreateItemInfo(sand, 0),
                      {.scale = 0.5f, .depth = 10, .countable = false});
    Util::SetUILabel(board->Find("Lines"), {"완성한 줄 {0}", Util::Commify(user.bingoLine)});
    Util::AddRewardUI(board->Find("Reward/Items"), opening ? opening->rewards : std::vector<RewardInfo>(),
                      {.scale = 0.6f, .depth = 10, .showLimit = 2, .showsRange = true});
    // Ties each button to its price: checkVal1 for a random opening, checkVal2 for a sure one.
    for (const auto& [name, price] : {std::pair("BtnRandom", &CustomEventUnit::checkVal1),
                                      {"BtnComplete", &CustomEventUnit::checkVal2}}) {
        engine::Object* const button = board->Find(name);
        if (!button) continue;
        // Points aren't asked for here, so the button also works without enough of them, and
        // OpenBingo then tells the player what is lacking.
        Util::SetButtonEnable(button, opening && hasMore && !m_isOpening);
        Util::SetObjectVisible(button->Find("Label"), hasMore);
        Util::SetObjectVisible(button->Find("Cost"), hasMore);
        Util::SetObjectVisible(button->Find("Center"), !hasMore);
        if (opening) Util::SetUILabel(button->Find("Cost"), Util::Commify(opening->*price));
    }
    // Unlike the two above, this one is enabled only if the points pay for at least one random
    // opening.
    Util::SetButtonEnable(board->Find("BtnAll"), !m_isOpening && m_data.CanOpenBingo(event));
}

// Merges the answer into m_data and adds the rewards to those not shown yet, so that several
// openings can end in one popup. The result is the opened cell, or none if the request failed.
engine::RoutineOf<std::optional<int>> PanelCustomEvents::RequestOpening(std::uint64_t unitId, int openType) {
    const Reply reply = co_await HttpRequest::SendAndWait("/customEvent/openBingo",
                                                          {{"eventUnitId", unitId}, {"openType", openType}});
    if (!IsGranted(reply)) co_return std::nullopt;
    const JsonObject packet = reply.packet();
    const auto keep = [&](const char* member, bool isMail, std::vector<RewardInfo>& rewards) {
        for (RewardInfo& reward : RewardInfo::Deserialize(packet.Object(member))) {
            // The mark is only added and never taken away, so a reward that the server itself
            // marks as mail stays one.
            reward.isMail |= isMail;
            rewards.push_back(std::move(reward));
        }
    };
    std::optional<int> opened;
    engine::Guard("an opened star sign", [&] {
        m_data.Deserialize(packet);
        keep("basicRewards", false, m_rewards);
        keep("openRewards", true, m_rewards);
        keep("specialRewards", true, m_specialRewards);
        // Set last, so that the cell is told only after the board and the rewards were taken over.
        opened = packet.Get("openIdx", 0);
    });
    co_return opened;
}

// One opening from the tap to the last popup. ShowSpecialRewards carries on when the reward popup
// closes, and m_isOpening stays set until EndOpening.
engine::Routine PanelCustomEvents::OpenBingo(int openType) {
    const CustomEventIngame* const event = selected();
    const CustomEventUnit* const opening = event ? m_data.FindUnit(event->id, UnitType::BingoOpen) : nullptr;
    if (m_isOpening) co_return;
    if (!opening) {
        PanelPopup1BtnConfirm::ShowPopup("알림", "이벤트 정보를 찾을 수 없습니다.");
        co_return;
    }
    const auto& user = m_data.bingoUsers[event->id];
    // Copied before the request, since the answer overwrites the board. ShowOpened needs the old
    // state to find the lines that are new.
    const int boardBefore = user ? user->bingoBoard : 0;
    // An openType of 1 is the sure opening at checkVal2; any other is a draw at checkVal1.
    if ((user ? user->bingoPoint : 0) < (openType == 1 ? opening->checkVal2 : opening->checkVal1)) {
        PanelPopup1BtnConfirm::ShowPopup("알림", "별자리 개방을 위한 길잡이 모래가 부족합니다.");
        co_return;
    }
    const std::optional<int> opened = co_await RequestOpening(opening->id, openType);
    // The player may have chosen another event during the request. The sign is paid for by then,
    // so EndIfLeft shows its rewards without the animation.
    if (!opened || EndIfLeft(event->id)) co_return;
    // From here on OnUpdate waits, and the buttons are switched off by the next line.
    m_isOpening = true;
    ShowBingoControls(*event);
    engine::RoutineHandle show = StartRoutine(ShowOpened(*opened, boardBefore));
    // Waits for the animation, but no longer than the event stays chosen. Stop then ends a routine
    // that would go on changing cells of another event's board.
    co_await engine::While([&] { return show.IsRunning() && m_selected == event->id; });
    show.Stop();
    if (EndIfLeft(event->id)) co_return;
    PopupGetReward::Show(std::exchange(m_rewards, {}),
                         {this, [this] { StartRoutine(ShowSpecialRewards()); }});
}

// How the next sign is opened for the least sand: when most are open, a draw would often hit one of those,
// and a sure opening is cheaper.
static int CheapestOpening(const CustomEventUnit& opening, const BingoEventUser& user) {
    constexpr int all = BingoEventUser::cells + BingoEventUser::specialCells;
    const int closed = all - std::popcount(static_cast<unsigned>(user.bingoBoard));
    // A draw hits a closed sign in closed of 28 cases, so one new sign costs about checkVal1 * 28
    // / closed. The comparison is multiplied out to avoid the division. With prices of 10 and 50,
    // 6 closed signs give 300 against 280 and a draw; 5 give 250 against 280 and a sure opening.
    // Without the points for that, it remains a draw.
    const bool isSure =
        user.bingoPoint >= opening.checkVal2 && opening.checkVal2 * closed < opening.checkVal1 * all;
    return isSure ? 1 : 0;
}

engine::Routine PanelCustomEvents::OpenAllBingo() {
    const CustomEventIngame* const event = selected();
    const engine::Object* const board = object().Find("Bingo");
    if (m_isOpening || !event || !board || !m_data.CanOpenBingo(*event)) co_return;
    const int sand = m_data.bingoUsers[event->id]->bingoPoint;
    if (!co_await PopupQuestion::Ask(
            {.title = "모두 열기",
             .text = {"길잡이 모래 {0}(으)로 열 수 있는 별자리를 모두 여시겠습니까?", Util::Commify(sand)}}))
        co_return;
    m_isOpening = true;
    ShowBingoControls(*event);
    // Tested again in each round, as each answer brings new points and a new board. The loop ends
    // when the points don't pay for a draw, all lines are complete, the player leaves the event or
    // a request fails.
    while (m_selected == event->id && m_data.CanOpenBingo(*event)) {
        // Looked up anew in each round, because the last answer was merged into m_data.
        // CanOpenBingo has just made sure that both the unit and the board are there.
        const CustomEventUnit& opening = *m_data.FindUnit(event->id, UnitType::BingoOpen);
        const std::optional<int> cell =
            co_await RequestOpening(opening.id, CheapestOpening(opening, *m_data.bingoUsers[event->id]));
        if (!cell) break;
        ShowBingoControls(*event);
        constexpr float pause = 0.15f;
        // The server may name a cell that the board doesn't have; then only the pause follows.
        if (engine::Object* const opened = CellOf(*board, *cell)) {
            engine::SoundManager::PlaySE(SoundsLib::GetAudioClip("SE/SE_Select"));
            Util::SetObjectVisible(opened->Find("Closed"), false);
            BringForward(opened, 1.6f);
        }
        co_await engine::RealSeconds(pause);
    }
    if (EndIfLeft(event->id)) co_return;
    // If nothing was won, as when the first request failed, no popup comes whose closing could end
    // the opening, so it has to end here.
    if (m_rewards.empty()) co_return EndOpening();
    PopupGetReward::Show(RewardInfo::DistinctRewards(std::exchange(m_rewards, {})),
                         {this, [this] { StartRoutine(ShowSpecialRewards()); }});
}

void PanelCustomEvents::ShowRewardsLeft() {
    // Both lists are emptied as they are handed on, so a second call shows nothing twice. If both
    // are empty, no popup appears.
    std::ranges::copy(std::exchange(m_specialRewards, {}), std::back_inserter(m_rewards));
    if (!m_rewards.empty()) PopupGetReward::Show(std::exchange(m_rewards, {}));
}

static engine::Ref<engine::Object> PlayOverBoard(const engine::Object* original, engine::Object* cells) {
    // The effect is held by a Ref, which the callers test to learn when it is gone.
    engine::Object* const effect = Util::PlayOn(original, cells);
    if (effect) effect->SetLocalPosition({});
    return effect;
}

// The opened cell comes forward, and then each line that it completes.
engine::Routine PanelCustomEvents::ShowOpened(int cell, int boardBefore) {
    constexpr float pause = 0.6f;
    const engine::Object* const board = object().Find("Bingo");
    engine::Object* const opened = board ? CellOf(*board, cell) : nullptr;
    if (!opened) co_return;  // the server may name a cell that doesn't exist
    // Has to come after the test above, since a cell number out of range would make the shift
    // invalid.
    const int shown = boardBefore | 1 << cell;
    engine::SoundManager::PlaySE(SoundsLib::GetAudioClip("SE/SE_Select"));
    Util::SetObjectVisible(opened->Find("Closed"), false);
    BringForward(opened, 1.6f);
    co_await engine::RealSeconds(pause);
    for (const int line : BingoEventUser::LinesThrough(cell)) {
        // Only lines that this cell has completed are played. With cells 0 to 3 open and cell 4
        // opened, the first row turns from 0xF into 0x1F and is played, while column 4 isn't full
        // and is passed over. If a draw hits an open cell, both boards are the same and no line is
        // played.
        if ((boardBefore & line) == line || (shown & line) != line) continue;
        engine::SoundManager::PlaySE(SoundsLib::GetAudioClip("SE/SE_M_Clear"));
        for (int i = 0; i < BingoEventUser::cells + BingoEventUser::specialCells; ++i) {
            // A cell belongs to the line if its bit is set; the special cells at 25 to 27 are
            // covered as well.
            engine::Object* const each = line >> i & 1 ? CellOf(*board, i) : nullptr;
            if (!each) continue;
            Util::SetObjectVisible(each->Find("Line"), true);
            BringForward(each, 1.25f);
        }
        co_await engine::RealSeconds(pause);
    }
    if (cell < BingoEventUser::cells) co_return;
    const auto effect = PlayOverBoard(PrefabsLib::bingoSpecialOpenEffect(), board->Find("Cells"));
    // Of the effect's three texts only that of the opened cell is shown: cell 26 shows Fx/Text2.
    // The wait after it lasts until the effect is gone.
    for (int i = 0; effect && i < BingoEventUser::specialCells; ++i)
        Util::SetObjectVisible(effect->Find(Format("Fx/Text{0}", i + 1)), cell == BingoEventUser::cells + i);
    while (effect) co_await engine::EndOfFrame();
}

engine::Routine PanelCustomEvents::ShowSpecialRewards() {
    // This is also the usual end of an opening that brought no special reward.
    if (m_specialRewards.empty()) {
        EndOpening();
        co_return;
    }
    engine::SoundManager::PlaySE(SoundsLib::GetAudioClip("SE/SE_Win"));
    const auto effect = PlayOverBoard(PrefabsLib::bingoSpecialCompleteEffect(), object().Find("Bingo/Cells"));
    // Remembered for the comparison after the wait, during which the player may choose another
    // event. If no effect could be made, the popup comes at once.
    const std::uint64_t event = m_selected;
    while (effect && m_selected == event) co_await engine::EndOfFrame();
    if (EndIfLeft(event)) co_return;
    // The opening ends only when this popup is closed, and the redraw that was put off follows
    // then.
    PopupGetReward::Show(std::exchange(m_specialRewards, {}), {this, &PanelCustomEvents::EndOpening});
}
// Whoever has chosen another event meanwhile reads at once what the signs have brought.
bool PanelCustomEvents::EndIfLeft(std::uint64_t eventId) {
    // If it answers true, everything is wound up and the caller has to return at once; otherwise
    // its rewards were shown and m_isOpening cleared while it went on.
    if (m_selected == eventId) return false;
    ShowRewardsLeft();
    EndOpening();
    return true;
}
void PanelCustomEvents::EndOpening() {
    // Each way out of an opening has to lead here. As long as the flag is set, OnUpdate draws
    // nothing and the bingo buttons stay off.
    m_isOpening = false;
    UpdateUI();
}

// ---- The button

void CustomEventIcon::Describe(engine::ComponentClass& type) {
    type.Operation("OnClickEvent", &CustomEventIcon::OnClickEvent);
}
void CustomEventIcon::ToggleIconActive(bool isActive) {
    object().SetActive(isActive);
    // The grid is arranged again after the change, so that a hidden icon leaves no gap.
    if (auto* const grid = object().parent() ? object().parent()->Get<engine::Grid>() : nullptr)
        grid->Reposition();
}
void CustomEventIcon::OnClickEvent() {
    // The icon hides itself when Open finds no event to show.
    StartRoutine(PanelCustomEvents::Open({this, [this] { ToggleIconActive(false); }}));
}
