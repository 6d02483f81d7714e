/*
 * Shows the board of one hero or treasure: its passives, the posts of players with their votes,
 * and for heroes also statistics of equipment. Show opens the panel and Init fills its head and
 * selects the first view; Select then loads each view when it is first needed. Posts arrive page
 * by page through GetBoardList, which gathers them as shared PostData in m_postDatas and hands
 * them to the grid. Each BoardGridItem draws one of these posts and sends the votes on it. As the
 * list, the row and a running vote share the same PostData, a counted vote shows wherever the post
 * is drawn next.
 */
#include "social/board/panel_board.h"

#include "core/build.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sprites_lib.h"
#include "core/texts/number_util.h"
#include "data/item_kinds.h"
#include "data/passive_util.h"
#include "data/permanent_data.h"
#include "data/tables/competitions.h"
#include "data/tables/items.h"
#include "data/tables/passives.h"
#include "data/tables/runes.h"
#include "data/tables/tiles.h"
#include "data/tables/units.h"
#include "engine/drawing/text.h"
#include "net/http_request.h"
#include "player/my_user_data.h"
#include "player/user_ban_contents.h"
#include "player/user_options.h"
#include "social/board/popup_board_rating.h"
#include "ui/application_popups.h"
#include "ui/construction.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/tooltips/icon_tooltips.h"
#include "ui/tooltips/tooltip.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/zorvik_button.h"
#include "ui/widgets/goods/item_ui.h"
#include "ui/widgets/goods/rune_ui.h"
#include "ui/widgets/heroes/special_state_ui.h"

COMPONENT(PanelBoard)
COMPONENT(BoardGridItem)

using EnumData::BoardType, EnumData::CountryCode;

// Hides a post when its votes against reach the limit and also outweigh those in favour by the set
// ratio. With a ratio of 70 the bound is 70 / 30 = 2.33: 14 against and 6 in favour reach it, 13
// and 6 (2.17) don't.
bool PostData::ContentHide() const {
    const UserOptions& options = UserOptions::instance();
    // Both sides are raised to at least 1, so a post without any helpful votes, or a ratio of 100,
    // doesn't divide by zero.
    const auto share = [](int one, int other) {
        return static_cast<double>(std::max(1, one)) / std::max(1, other);
    };
    return nothelpfulCount >= options.bulletinHideLimit &&
           share(nothelpfulCount, helpfulCount) >=
               share(options.bulletinHideRatio, 100 - options.bulletinHideRatio);
}

// Registers the handlers under text names, after those of the base class. The strings are separate
// from the method names, so renaming a method leaves the name it is called by unchanged.
void PanelBoard::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("OnBtnNext", &PanelBoard::OnBtnNext);
    type.Operation("OnBtnPrevious", &PanelBoard::OnBtnPrevious);
    type.Operation("SelectRecommend", &PanelBoard::SelectRecommend);
    type.Operation("SelectLatest", &PanelBoard::SelectLatest);
    type.Operation("ShowStatisticsView", &PanelBoard::ShowStatisticsView);
    type.Operation("ShowBoardView", &PanelBoard::ShowBoardView);
    type.Operation("OnBtnRating", &PanelBoard::OnBtnRating);
}

// Opens a new panel, or just a notice while the option bulletinEnable is off. A skinItemId of 0
// stands for the hero's usual face; treasures don't use it.
void PanelBoard::Show(BoardType type, int dataId, int skinItemId) {
    if (!UserOptions::instance().bulletinEnable) {
        PanelPopup1BtnConfirm::ShowPopup("알림", "게시판이 공사중이라 이용할 수 없습니다.",
                                         {.depthGrade = DepthManager::Grade::Urgent5th});
        return;
    }
    auto* const panel = Util::InstantiateOnUIRoot<PanelBoard>(PrefabsLib::boardPanel());
    if (!panel) return;
    panel->ShowPanel();
    panel->Init(type, dataId, skinItemId);
}

// Starts the posts over in each panel found on the stage, even in one that shows its statistics at
// the moment, so that its list is fresh when the player turns to it.
void PanelBoard::Refresh() {
    for (auto* const panel : engine::Stage::Current().FindComponents<PanelBoard>()) panel->Reload();
}

// The type, id and zone must be set first: the head and both requests are made from them.
void PanelBoard::Init(BoardType type, int dataId, int skinItemId) {
    m_type = type;
    m_dataId = dataId;
    m_serviceZone = Util::GetCountryCode();
    if (auto* const grid = object().GetInChildren<UIReuseGrid>(true))
        grid->callBackNextLoading = {this, [this] {
                                         // A page is asked for only when no request is under way.
                                         // m_pageIdx moves on with the answer, so a second request
                                         // before that would ask for the same page again.
                                         if (!m_loading.IsRunning()) m_loading = StartRoutine(GetBoardList());
                                     }};
    if (type == BoardType::Unit)
        ShowHero(skinItemId);
    else
        ShowTreasure();
    // A treasure has no statistics, so its panel begins with the posts, and UpdateBoardInfoUI
    // hides the switch between the views.
    Select(type == BoardType::Unit ? BoardInfoType::Statistics : BoardInfoType::Board);
}

// ---- The hero or the treasure

static void ShowPassive(engine::Object* place, TooltipSubject subject, bool isOfTreasure) {
    // Fills one place with a passive, or hides it when the id has no row. Callers rely on this to
    // clear surplus places: they pass an empty subject or id 0.
    auto* const icon = place ? place->Get<PassiveUI>() : nullptr;
    const Passive* const passive = Rows<Passive>()[subject.passive.passiveId];
    Util::SetObjectVisible(place, passive != nullptr);
    if (!icon || !passive) return;
    subject.id = passive->id;
    icon->SetPassive(passive, subject.passive.val);
    icon->SetIsTreasurePassive(isOfTreasure);
    // The subject moves into the handler, because the touch comes long after this call has
    // returned.
    icon->OnClickCallback = [subject = std::move(subject)](SpecialStateUI&) {
        Util::ShowTooltip(PrefabsLib::passiveTooltip(), subject);
    };
}
// The subject keeps a pointer to the list, so this must be given a row of the table and not a
// temporary copy.
static TooltipSubject PassiveOf(const PassiveList& list) {
    return {.type = TooltipSubject::Type::Passive,
            .passive = {.passiveId = list.passive, .val = list.val},
            .passiveList = &list};
}

// Fills the head from the unit and its hero; if either row is missing, the head stays as the
// prefab has it.
void PanelBoard::ShowHero(int skinItemId) {
    const Unit* const unit = Rows<Unit>()[m_dataId];
    const Hero* const hero = unit ? Rows<Hero>()[unit->heroId] : nullptr;
    if (!hero) return;
    Util::SetUILabel(object().Find("Title/Label"), unit->name);
    Util::SetUILabel(object().Find("Head/Desc"), hero->desc);
    Util::SetObjectVisible(object().Find("Head/Item"), false);
    Util::SetUITexture(object().Find("Head/Face"),
                       skinItemId != 0 ? SpritesLib::GetFaceTextureByUnitIdAndSkinItemId(m_dataId, skinItemId)
                                       : SpritesLib::GetFaceTextureByUnitId(m_dataId));
    const engine::Object* const passives = object().Find("Head/Passives");
    const UnitPassive* const row = Rows<UnitPassive>()[m_dataId];
    // Goes through the places rather than the passives: with four places and three ids, the fourth
    // gets an empty subject and is hidden.
    for (int i = 0; passives && i < passives->childCount(); ++i) {
        const PassiveList* const list =
            row && i < row->listId.size() ? Rows<PassiveList>()[row->listId[i]] : nullptr;
        ShowPassive(passives->Child(i), list ? PassiveOf(*list) : TooltipSubject{}, false);
    }
}

// Unlike a hero, an item holds its passives itself, as two parallel lists of ids and values. A
// missing id becomes 0 and hides the place; a missing value is shown as 0.
void PanelBoard::ShowTreasure() {
    const Item* const item = Rows<Item>()[m_dataId];
    if (!item) return;
    Util::SetUILabel(object().Find("Title/Label"), item->name);
    Util::SetUILabel(object().Find("Head/Desc"), item->desc);
    Util::SetObjectVisible(object().Find("Head/Face"), false);
    engine::Object* const icon = object().Find("Head/Item");
    if (auto* const itemUI = icon ? icon->GetInChildren<ItemUI>(true) : nullptr) itemUI->SetItem(item->id);
    const engine::Object* const passives = object().Find("Head/Passives");
    for (int i = 0; passives && i < passives->childCount(); ++i) {
        const int id = i < item->passive.size() ? item->passive[i] : 0;
        const int value = i < item->passiveVal.size() ? item->passiveVal[i] : 0;
        ShowPassive(
            passives->Child(i),
            {.type = TooltipSubject::Type::Passive, .id = id, .passive = {.passiveId = id, .val = value}},
            true);
    }
}

// ---- Posts

static bool HasSeveralZones() {
    const CountryCode own = Util::GetCountryCode();
    return own == CountryCode::TWN || own == CountryCode::JPN || own == CountryCode::GLB;
}

// Draws tabs and views from m_type, m_boardInfoType and m_sortType alone, so callers set these
// fields before they call it.
void PanelBoard::UpdateBoardInfoUI() {
    const bool isBoard = m_boardInfoType == BoardInfoType::Board;
    Util::SetObjectVisible(object().Find("Board"), isBoard);
    Util::SetObjectVisible(object().Find("Statistics"), !isBoard);
    Util::SetObjectVisible(object().Find("Views"), m_type == BoardType::Unit);
    Util::SetObjectVisible(object().Find("Board/Zone"), HasSeveralZones());
    const auto choose = [&](const char* path, bool isChosen) {
        const engine::Object* const tab = object().Find(path);
        if (auto* const button = tab ? tab->Get<ZorvikButton>() : nullptr) button->UpdateButtonUI(isChosen);
    };
    choose("Views/BtnUnitInfo", !isBoard);
    choose("Views/BtnBoard", isBoard);
    choose("Board/BtnMyRecommend", m_sortType == SortType::Recommend);
    choose("Board/BtnMyLatest", m_sortType == SortType::Newest);
}

// Loads a view when it is first chosen and keeps it afterwards. The flags are set only by a
// successful answer, so after a failure choosing the view again asks again.
void PanelBoard::Select(BoardInfoType type) {
    m_boardInfoType = type;
    UpdateBoardInfoUI();
    if (type == BoardInfoType::Board) {
        if (!m_responsedBoard) Reload();
    } else if (!m_responsedStatistics) {
        // This part comes from the local tables and needs no answer, so it appears even when the
        // request fails.
        ShowTileDefenses();
        StartRoutine(GetStatistics());
    }
}

// The server does the sorting, by the order_type of the request, so the pages loaded so far are of
// no use in another order.
void PanelBoard::Sort(SortType type) {
    m_sortType = type;
    UpdateBoardInfoUI();
    Reload();
}

void PanelBoard::MoveZone(int step) {
    constexpr CountryCode zones[] = {CountryCode::TWN, CountryCode::JPN, CountryCode::GLB};
    const auto now = std::ranges::find(zones, m_serviceZone);
    if (now == std::end(zones)) return;
    // Adding 3 keeps the sum from going negative, since % would keep the minus sign. From TWN (0)
    // a step of -1 gives (0 - 1 + 3) % 3 = 2, GLB; from GLB a step of 1 gives 6 % 3 = 0, TWN.
    m_serviceZone = zones[(now - zones + step + 3) % 3];
    Reload();
}

// Starts the list over from page 1. The known serials must go together with the posts: if they
// stayed, GetBoardList would take the posts loaded again for duplicates and drop them.
void PanelBoard::Reload() {
    m_loading.Stop();
    m_pageIdx = 1;
    m_postDatas.clear();
    m_known.clear();
    // Empties the rows at once. GetBoardList returns before its own ChangeItem when the answer has
    // no posts, so it would leave the former rows standing.
    if (auto* const grid = object().GetInChildren<UIReuseGrid>(true)) grid->ChangeItem(m_postDatas);
    // a running request shows the empty list itself
    if (!m_loading.IsRunning()) m_loading = StartRoutine(GetBoardList());
}

// Loads the page m_pageIdx and appends its posts. A failed request changes nothing, so the same
// page is asked for next time.
engine::Routine PanelBoard::GetBoardList() {
    const Reply reply =
        co_await HttpRequest::SendAndWait("/bulletin/getBoradList", {{"order_type", ToInt(m_sortType)},
                                                                     {"page", m_pageIdx},
                                                                     {"data_id", m_dataId},
                                                                     {"data_type", ToInt(m_type)},
                                                                     {"service_zone", ToInt(m_serviceZone)}});
    if (!reply.success()) co_return;
    // An empty board counts as answered, too: choosing the view again doesn't repeat the request.
    m_responsedBoard = true;
    const JsonObject body = reply.With("bulletinBoardInfo");
    // Begins with the defaults, so that nothing of an earlier answer, such as the serial of the
    // player's own post, remains where this one leaves a member out.
    m_boardData = {};
    m_boardData.Read(body.Object("bulletinBoardInfo"));
    ShowRating();
    const json::array& posts = body.Array("bulletinBoardList");
    // An empty page after others only marks the end of the list; the notice is for a board without
    // any posts. It must be set before the return below, which would otherwise skip it.
    Util::SetObjectVisible(object().Find("Board/Empty"), posts.empty() && m_postDatas.empty());
    if (posts.empty()) co_return;
    // The answer names the posts the player has voted on in a list of serials apart from the
    // posts, so the mark is put on each post here.
    std::set<std::uint64_t> voted;
    for (const json::value& srl : body.Array("builetinVoteBoardSrls"))
        voted.insert(srl.to_number<std::uint64_t>());
    for (const json::value& told : posts) {
        const auto post = std::make_shared<PostData>();
        post->Read(JsonObject(told));
        post->voted = voted.contains(post->srl);
        // Posts written between two requests push older ones onto the next page, where they would
        // appear a second time. Their serials tell them apart.
        if (m_known.insert(post->srl).second) m_postDatas.push_back(post);
    }
    ++m_pageIdx;
    if (auto* const grid = object().GetInChildren<UIReuseGrid>(true)) grid->ChangeItem(m_postDatas);
}

void PanelBoard::ShowRating() const {
    Util::SetUILabel(object().Find("Board/BtnRating/Label"), m_boardData.mySrl != 0 ? "내 글" : "평점 주기");
    // Rounds down to one decimal, so that the average never looks better than it is: 4.37 becomes
    // 43.7, then 43, and shows as 4.3. An average of 0 means that there are no stars yet and shows
    // as a dash.
    const std::string average =
        m_boardData.star <= 0 ? "-" : Format("{0:0.#}", std::floor(m_boardData.star * 10) / 10);
    Util::SetUILabel(object().Find("Board/Rating/Value"), {"{0}점", average});
    // The gauge takes the exact average as a share of the five stars: 4.37 fills 0.874 of it.
    Util::SetUIGauge(object().Find("Board/Rating/Fill"), m_boardData.star / 5);
    const char* const zone = m_serviceZone == CountryCode::TWN   ? "대만"
                             : m_serviceZone == CountryCode::JPN ? "일본"
                                                                 : "글로벌";
    Util::SetUILabel(object().Find("Board/Zone/Label"), zone);
}

// The popup gets m_boardData as the last answer told it; until one has come, this holds the
// defaults, with no post of the player.
void PanelBoard::OnBtnRating() {
    if (Mine().banContents->IsBan(EnumData::BanContentsType::Board))
        Util::ShowPopupBan(EnumData::BanContentsType::Board);
    else
        PopupBoardRating::Show(m_type, m_dataId, m_boardData);
}

// ---- Statistics of equipment

// Fills the places of a list from its beginning; those that are left stay hidden.
template <class Fill>
static void FillPlaces(engine::Object* list, const json::array& entries, const Fill& fill) {
    if (!list) return;
    int filled = 0;
    // An entry that fill refuses takes no place. Of the entries A, B and C with B refused, A goes
    // to the first place and C to the second, and a third place is hidden.
    for (const json::value& entry : entries)
        if (filled < list->childCount() && fill(*list->Child(filled), entry)) ++filled;
    for (int i = 0; i < list->childCount(); ++i) list->Child(i)->SetActive(i < filled);
    // The "Dim" beside the list covers it when not a single entry could be shown.
    Util::SetObjectVisible(list->parent()->Find("Dim"), filled == 0);
}

static bool ShowPassiveUse(engine::Object& place, const JsonObject& use) {
    const PassiveList* const list = Rows<PassiveList>()[use.Get("id", 0)];
    if (!list) return false;
    Util::SetUILabel(place.Find("Name"), Util::GetPassiveName(list->passive, list->val));
    ShowPassive(place.Find("Icon"), PassiveOf(*list), false);
    return true;
}
// Shows a rune set by the passive it grants and the runes it is made of. A set without a row or
// without a passive is refused before anything is drawn.
static bool ShowRuneUse(engine::Object& place, const JsonObject& use) {
    const RuneSet* const set = Rows<RuneSet>()[use.Get("id", 0)];
    const PassiveList* const list = set ? Rows<PassiveList>()[set->passiveListId] : nullptr;
    if (!list) return false;
    Util::SetUILabel(place.Find("Name"), Util::GetPassiveName(list->passive, list->val));
    ShowPassive(place.Find("Icon"), PassiveOf(*list), false);
    const engine::Object* const runes = place.Find("RuneList");
    for (int i = 0; runes && i < runes->childCount(); ++i) {
        // Rune i is found by the set's type i and main stat i, in the lowest tier the set allows.
        // Places beyond either list are hidden.
        const Rune* const rune =
            i < set->type.size() && i < set->mainStat.size()
                ? PermanentDataUtil::GetRune(EnumData::RuneType{set->type[i]},
                                             EnumData::RuneMainStat{set->mainStat[i]}, set->minTier)
                : nullptr;
        runes->Child(i)->SetActive(rune);
        auto* const icon = runes->Child(i)->GetInChildren<RuneUI>(true);
        if (!rune || !icon) continue;
        icon->SetRune(rune, true);
        icon->OnClickHandler = [](const RuneUI& touched) { IconTooltip::Show(touched); };
    }
    return true;
}
// Shows the treasures of one place of equipment, the one that is used most first.
static bool ShowTreasureUse(engine::Object& place, const JsonObject& use) {
    const EnumData::ItemSlotType slot{use.Get("itemSlot", 0)};
    if (!Util::IsTreasure(slot)) return false;
    Util::SetUILabel(place.Find("Title"), Util::GetItemSlotTypeDesc(slot));
    engine::Object* const icons = place.Find("Grid");
    // The icons keep the order in which the answer lists the treasures. The row counts as filled
    // even if no treasure fits; its own "Dim" shows then.
    FillPlaces(icons, use.Array("usedCounts"), [&](engine::Object& icon, const JsonObject& used) {
        const Item* const item = Rows<Item>()[used.Get("id", 0)];
        auto* const itemUI = icon.GetInChildren<ItemUI>(true);
        // An unknown item, or one for another slot, is passed over and leaves its icon to the
        // next.
        if (!item || !itemUI || EnumData::ItemSlotType{item->slot} != slot) return false;
        itemUI->SetItem(item->id);
        itemUI->OnClickHandler = [id = item->id](ItemUI&) {
            Util::ShowTooltip(PrefabsLib::itemTooltip2Reward(), {.id = id});
        };
        return true;
    });
    return true;
}

// Accepts each entry, so the averages stand in the places in the order of the answer.
static bool ShowTraining(engine::Object& place, const json::value& average) {
    Util::SetUILabel(place.Find("Value"), {"{0}", average.to_number<int>()});
    return true;
}

engine::Routine PanelBoard::GetStatistics() {
    const engine::Object& view = *object().Find("Statistics");
    // Shows 0 until the answer comes, in place of the prefab's text.
    Util::SetUILabel(view.Find("MaxJobLv"), {"최종 승급 : {0}명", 0});
    const Reply reply = co_await HttpRequest::SendAndWait("/unit/getStatistics", {{"unit_id", m_dataId}});
    const JsonObject body = reply.With("unitStatistics");
    // An answer without statistics is treated like a failure: the flag stays unset, and the next
    // choice of the view asks again.
    if (!reply.success() || !body.Find("unitStatistics")) co_return;
    m_responsedStatistics = true;
    const JsonObject told = body.Object("unitStatistics");
    Util::SetUILabel(view.Find("MaxJobLv"),
                     {"최종 승급 : {0}명", Util::Commify(told.Get("maxJobLvCount", 0))});
    FillPlaces(view.Find("Treasures/Rows"), told.Array("itemSlotCount"), ShowTreasureUse);
    FillPlaces(view.Find("Passives/Rows"), told.Array("passiveCount"), ShowPassiveUse);
    FillPlaces(view.Find("Runes/Rows"), told.Array("runeSetCount"), ShowRuneUse);
    FillPlaces(view.Find("Training/Rows"), told.Array("trainCount"), ShowTraining);
}

// Shows on which maps of the annihilation war the hero's class defends well.
void PanelBoard::ShowTileDefenses() const {
    const Unit* const unit = Rows<Unit>()[m_dataId];
    engine::Object* const rows = object().Find("Statistics/Tiles/Rows");
    if (!unit || !rows) return;
    const Matrix::Line defenses = Tables().tileJobDefenses[unit->jobType];
    std::vector<int> tiles;
    // Gathers the maps of the wars that admit this class, each once: wars with the tiles 3 and 5,
    // and 5 and 8, give 3, 5, 8. Tiles without a row or a defense value are left out here, so the
    // loop below may use both without checking.
    for (const AnnihilationWar& war : Rows<AnnihilationWar>())
        if (war.jobtype.Contains(unit->jobType))
            for (const int tile : {war.tileId1, war.tileId2})
                if (Rows<Tile>()[tile] && defenses.Find(tile) && std::ranges::count(tiles, tile) == 0)
                    tiles.push_back(tile);
    Util::SetObjectVisible(object().Find("Statistics/Tiles/Dim"), tiles.empty());
    for (int i = 0; i < rows->childCount(); ++i) {
        engine::Object& row = *rows->Child(i);
        const bool isFilled = i < static_cast<int>(tiles.size());
        row.SetActive(isFilled);
        if (!isFilled) continue;
        const int tile = tiles[static_cast<std::size_t>(i)];
        Util::SetUILabel(row.Find("Name"), Rows<Tile>()[tile]->name);
        Util::SetUILabel(row.Find("Value"), {"{0}", defenses[tile]});
    }
}

// ---- A post

void BoardGridItem::Describe(engine::ComponentClass& type) {
    type.Operation("OnBtnLike", &BoardGridItem::OnBtnLike);
    type.Operation("OnBtnDislike", &BoardGridItem::OnBtnDislike);
    type.Operation("OnBtnShowContent", &BoardGridItem::OnBtnShowContent);
}

// The grid gives a row other posts as the player scrolls, so every part is set anew, including
// what OnBtnShowContent has uncovered.
void BoardGridItem::UpdateData(const std::shared_ptr<PostData>& post) {
    m_post = post;
    // Index counts from 0: the first three rows carry a tag with 1, 2 or 3.
    Util::SetObjectVisible(object().Find("Tag"), Index < 3);
    Util::SetUILabel(object().Find("Tag/Label"), {"{0}", Index + 1});
    Util::SetUILabel(object().Find("Name"), {"{0}", text::AsWritten(post->nation_name)});
    Util::SetUILabel(object().Find("Rank"), {"LV {0}", post->rank});
    Util::SetUILabel(object().Find("Time"), post->upd_date.ToLocalTime().ToString("yyyy.MM.dd HH:mm"));
    Util::SetUILabel(object().Find("Content"), {"{0}", text::AsWritten(post->comment)});
    Util::SetUILabel(object().Find("BtnLike/Count"), Util::Commify(post->helpfulCount));
    Util::SetUILabel(object().Find("BtnDislike/Count"), Util::Commify(post->nothelpfulCount));
    Util::SetObjectVisible(object().Find("Content"), !post->ContentHide());
    Util::SetObjectVisible(object().Find("Hidden"), post->ContentHide());
    // Players can't vote on their own posts.
    const bool isOwn = post->user_id == Mine().info->uid;
    for (const char* const button : {"BtnLike", "BtnDislike"})
        Util::SetButtonEnable(object().Find(button), !isOwn);
}

// Uncovers the text in this row only until the next UpdateData, which hides it again; the post
// itself doesn't remember it.
void BoardGridItem::OnBtnShowContent() {
    Util::SetObjectVisible(object().Find("Content"), true);
    Util::SetObjectVisible(object().Find("Hidden"), false);
}

// Answers what can be decided here without a request: a ban first, then a vote that was already
// given.
void BoardGridItem::Vote(bool isHelpful) {
    if (!m_post) return;
    if (Mine().banContents->IsBan(EnumData::BanContentsType::Board))
        Util::ShowPopupBan(EnumData::BanContentsType::Board);
    else if (m_post->voted)
        PanelPopupCenterText::Show("이미 추천 / 비추천을 했습니다", 1);
    else
        StartRoutine(Send(m_post, isHelpful));
}

// The row may show another post when the answer comes.
engine::Routine BoardGridItem::Send(std::shared_ptr<PostData> post, bool isHelpful) {
    const Reply reply = co_await HttpRequest::SendAndWait(
        "/bulletin/writeHelpful",
        {{"data_id", post->id},
         {"data_type", ToInt(Rows<Unit>()[post->id] ? BoardType::Unit : BoardType::Treasure)},
         {"boardUserID", post->user_id},
         {"boardSrl", post->srl},
         {"helpful", isHelpful ? 1 : 0},
         {"nothelpful", isHelpful ? 0 : 1}});
    if (!reply.success()) co_return;
    const JsonObject packet = reply.packet();
    // The request may have gone through and the vote still be refused. An answer that doesn't
    // mention "success" counts as accepted.
    if (packet.Get("success", true)) {
        // Counts the vote here instead of loading the list again, which would throw the player
        // back to its beginning.
        ++(isHelpful ? post->helpfulCount : post->nothelpfulCount);
        post->voted = true;
        PanelPopupCenterText::Show(isHelpful ? "추천 성공!" : "비추천 성공!", 1);
        // If the row has moved on to another post, nothing is redrawn; the new count shows when
        // this post is next given to a row.
        if (m_post == post) UpdateData(post);
    } else if (packet.Get("errorType", "") == "already data") {
        // The server knows of a vote that the list hadn't marked. Marking it now lets Vote answer
        // the next touch by itself; the counts stay as they were told.
        post->voted = true;
        PanelPopupCenterText::Show("이미 추천 / 비추천을 했습니다", 1);
    }
}
