/*
 * Shows the scenarios of a storybook as a chart, lets the player pick one and a difficulty, and
 * leads into the battle. The tiles are built once at the start, and changes in the player's data
 * then refresh them in place. The difficulty lies in TheBattle(), which is shared with other
 * scenes, and selects the focus, the looks and the locks; the focused tile feeds the details, the
 * gauge and the buttons. Entering goes from GoScenarioCheck through CheckAndGo, which settles
 * energy, rollback and saved scenes, to GoScenarioMap. The tiles have to exist before a focus is
 * set, since the focus is a pointer to one of them.
 */
#include "social/stages/panel_stage_select.h"

#include "commerce/boxes/panel_popup_box_shop.h"
#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "core/game_time.h"
#include "core/looks/bgm_player.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sounds_lib.h"
#include "core/looks/sprites_lib.h"
#include "core/resource_manager.h"
#include "core/restart.h"
#include "core/texts/format.h"
#include "core/texts/localization.h"
#include "core/texts/number_util.h"
#include "core/tutorial_util.h"
#include "core/zorvik_load_indicator.h"
#include "data/march_price.h"
#include "data/tables/battle_maps.h"
#include "data/tables/jobs.h"
#include "data/tables/story.h"
#include "data/tables/units.h"
#include "engine/application.h"
#include "engine/device/preferences.h"
#include "engine/drawing/text.h"
#include "engine/objects/tween.h"
#include "engine/widgets/scroll_view.h"
#include "engine/widgets/sprite.h"
#include "heroes/energy_recovery.h"
#include "heroes/relations/like_ability_popups.h"
#include "net/http_request.h"
#include "net/server_time.h"
#include "patch/patch_processor.h"
#include "player/goods/user_items.h"
#include "player/goods/user_subscriptions.h"
#include "player/missions/user_interactives.h"
#include "player/missions/user_save_flags.h"
#include "player/missions/user_scenarios.h"
#include "player/missions/user_storybook_reward_histories.h"
#include "player/my_user_data.h"
#include "player/units/user_units.h"
#include "script/event_scenario.h"
#include "script/xml_importer.h"
#include "social/stages/classic_scenario.h"
#include "social/stages/panel_ambition.h"
#include "social/stages/stage_select_detail.h"
#include "social/stages/storybook_grade_rewards_ui.h"
#include "ui/construction.h"
#include "ui/popups/firm_question.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/popups/panel_popup_3buttons.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/popups/simple_loading_indicator.h"
#include "ui/widget_util.h"
#include "ui/widgets/ui_texture_material_animation.h"
#include "world/storybook/need_unit_cond_checker.h"
#include "world/storybook/popup_stage_need_unit.h"

COMPONENT(PanelStageSelect)

using engine::Vec2;
using EnumData::ScenarioModeLevel;
using EnumData::ScenarioModeUI;

static const Storybook* CurrentStorybook() { return Rows<Storybook>()[TheBattle().storybookId]; }
// In such a storybook progress can be taken back, so CheckAndGo asks about a rollback and doesn't
// offer to continue a saved scene.
static bool IsInteractive() { return CurrentStorybook() && CurrentStorybook()->rollBack == 1; }

void PanelStageSelect::Describe(engine::ComponentClass& type) {
    type.Operation("GoScenarioCheck", &PanelStageSelect::GoScenarioCheck);
    type.Operation("OnNeedUnitBtnClick", &PanelStageSelect::OnNeedUnitBtnClick);
    type.Operation("showLikeAbilityState", &PanelStageSelect::showLikeAbilityState);
    type.Operation("OnBtnDownLoad", &PanelStageSelect::OnBtnDownLoad);
    type.Operation("GoWorldMap", &PanelStageSelect::GoWorldMap);
    type.Operation("OnLevelModeChanged", &PanelStageSelect::OnLevelModeChanged);
    type.Operation("OnBtnClassicStamp", &PanelStageSelect::OnBtnClassicStamp);
    type.Operation("OnBtnOpenStampBox", &PanelStageSelect::OnBtnOpenStampBox);
    type.Operation("OnBtnResetClassicMode", &PanelStageSelect::OnBtnResetClassicMode);
    type.Operation("OnClassicStampBoxInfomationClicked",
                   &PanelStageSelect::OnClassicStampBoxInfomationClicked);
}

static void PlayMusicOfLevel() {
    // Indexed by the difficulty, so the order has to be that of ScenarioModeLevel: normal, hard,
    // classic.
    constexpr const char* music[] = {"BGM/Track18", "BGM/Track17", "BGM/Track11"};
    const auto level = static_cast<std::size_t>(TheBattle().scenarioModeLevel);
    BGMPlayer::instance().Play(SoundsLib::GetAudioClip(music[level]), true);
}

void PanelStageSelect::OnStarted() {
    // The id is read and cleared in one step, so the message appears once and not again when the
    // chart is next opened.
    if (const int book = std::exchange(TheBattle().storybookFirstEndingId, 0); book != 0)
        if (const Storybook* const row = Rows<Storybook>()[book])
            PanelPopupCenterText::ShowCenterMiddle({"{0} 연의의 극한 모드가 열렸습니다.", row->name}, 1.6f);
    // The tiles come first, because InitScenarioFocusing looks for the focus among them.
    DrawChart();
    InitScenarioFocusing();
    PlayMusicOfLevel();
    UpdateLevelMode();
    // The history arrives later. The look is drawn above with what is known so far, and again when
    // the answer is here.
    UserStorybookRewardHistories::RequestHistory({TheBattle().storybookId},
                                                 {this, &PanelStageSelect::UpdateLevelMode});
    TutorialUtil::RunTutorialCheckingScript(TutorialUtil::TutorialType::Chronicle);
    const MyUserData& mine = Mine();
    // Each callback added here needs its counterpart in OnDestroyed, or the lists would keep
    // calling a panel that is gone.
    mine.scenarios->deserializeCallback.Add({this, &PanelStageSelect::UpdateScenarioUIs});
    mine.units->deserializeCallback.Add(
        {this, &PanelStageSelect::UpdateBtns});  // a hero whom the scenario needs may have joined
    mine.items->deserializeCallback.Add({this, &PanelStageSelect::UpdateClassicStampUI});
}
void PanelStageSelect::OnDestroyed() {
    // The player's data can be gone before the panel; then there is no list left to leave.
    if (!MyUserData::hasInstance()) return;
    const MyUserData& mine = Mine();
    mine.scenarios->deserializeCallback.Remove({this, &PanelStageSelect::UpdateScenarioUIs});
    mine.units->deserializeCallback.Remove({this, &PanelStageSelect::UpdateBtns});
    mine.items->deserializeCallback.Remove({this, &PanelStageSelect::UpdateClassicStampUI});
}

// Each difficulty has a focus of its own. The reference serves for reading and for setting, and it
// follows the current mode, so a caller that changes the mode has to call this again. It is null
// as long as no tile was chosen.
ScenarioUI*& PanelStageSelect::Focusing() {
    return m_focusing[static_cast<std::size_t>(TheBattle().scenarioModeLevel)];
}

// ---- The chart

static constexpr float columnWidth = 262, rowHeight = 196;

// Scenarios that the player knows and those right after them, by rows and columns.
static std::map<std::pair<int, int>, const Scenario*> CollectChart() {
    const auto& rows = Rows<Scenario>();
    // Sorted by row and then by column, which DrawChart relies on to go from top to bottom. Two
    // scenarios for the same cell leave the later one.
    std::map<std::pair<int, int>, const Scenario*> cells;
    const auto put = [&](const Scenario* row) {
        // The chart has three columns, counted from 1 like the rows. Scenarios with a place
        // outside of them, and ids without a row in the table, are left out.
        if (row && row->chartRow >= 1 && row->chartColumn >= 1 && row->chartColumn <= 3)
            cells[{row->chartRow, row->chartColumn}] = row;
    };
    const UserScenarios& mine = *Mine().scenarios;
    for (const auto& record : mine.GetPlayableStorybookScenarios(TheBattle().storybookId)) {
        const Scenario* const row = rows[record->id];
        put(row);
        // A follower without a record is added as the next step. One that has a record is left to
        // the outer loop, which adds it if it counts as playable.
        for (const int next : row->nextScenario)
            if (!mine[next]) put(rows[next]);
    }
    return cells;
}

void PanelStageSelect::DrawChart() {
    engine::Object* const chart = object().Find("Chart/Scroll View/Grid");
    if (!chart) return;
    int lastRow = 0;
    for (const auto& [place, row] : CollectChart()) {
        // With rows 1, 2 and 4 the chart ends after row 2. As lastRow begins at 0, a chart without
        // a first row stays empty.
        if (place.first > lastRow + 1) break;  // later rows aren't reached by the story yet
        lastRow = place.first;
        auto* const tile = Util::InstantiateOn<ScenarioUI>(PrefabsLib::m_flowChartItem(), chart);
        if (!tile) return;
        // Column 2 is the middle, so column 1 lies at -262 and column 3 at 262. Rows go downwards
        // from 0: row 3 lies at -392.
        tile->object().SetLocalPosition({static_cast<float>(place.second - 2) * columnWidth,
                                         static_cast<float>(1 - place.first) * rowHeight});
        tile->UpdateUI(row->id, TheBattle().scenarioModeLevel);
        tile->UpdateUIState();
        tile->OnClickCallback = {this, &PanelStageSelect::OnItemClick};
        tile->OnDoubleClickCallback = {this, &PanelStageSelect::OnDoubleClicked};
        // The map finds a tile by its scenario. The list beside it keeps the order of rows, so its
        // first tile can serve as the default focus and its last one tells the number of rows.
        m_tiles[row->id] = tile;
        m_inOrder.push_back(tile);
    }
    DrawWays();
}

// In the storybook that branches by ambition, the ways that the player's decisions have opened are coloured.
static engine::Color ColorOfWay(const ScenarioUI& from, const Scenario& to) {
    constexpr engine::Color gray{0.5f, 0.5f, 0.5f}, red{0.67f, 0, 0}, blue{0, 0.25f, 0.73f};
    constexpr int neutral = ClientConst::AMBITION_DEFAULT;
    // Other storybooks don't branch by ambition, and a way from a scenario that can't be played
    // yet isn't open.
    if (to.StorybookId != ClientConst::STORYBOOK_ZORVIK ||
        !Mine().scenarios->CanPlayScenarioNew(from.scenarioId(), TheBattle().scenarioModeLevel))
        return gray;
    const int ambition = from.currentAmbition();
    // Neutral counts as the upper side: with 50, a way that needs "Minus" stays gray and others
    // turn red; with 49, a way that needs "Plus" stays gray and others turn blue. A way without a
    // condition takes the colour of the side the player is on.
    if (ambition >= neutral && to.needAmbition != "Minus") return red;
    if (ambition < neutral && to.needAmbition != "Plus") return blue;
    return gray;
}

void PanelStageSelect::DrawWays() {
    const bool isHard = TheBattle().scenarioModeLevel == ScenarioModeLevel::Hard;
    // This runs again at every refresh, so the old lines go first. They are all removed before a
    // new one is drawn, because a line is kept by the tile it leads to, which comes later in the
    // list than the tile it starts from.
    for (ScenarioUI* const tile : m_inOrder) {
        for (const auto& line : tile->flowLines)
            if (line) line->Destroy();
        tile->flowLines.clear();
    }
    engine::Object* const ways = object().Find("Chart/Scroll View/Ways");
    if (!ways) return;
    for (ScenarioUI* const from : m_inOrder) {
        const Scenario& row = *from->scenarioData();
        // Nothing follows an ending, whatever its row lists.
        if (EnumData::ScenarioKind{row.scenarioKind} == EnumData::ScenarioKind::Ending) continue;
        if (isHard && from->uiMode() == ScenarioModeUI::Hide) continue;
        for (const int next : row.nextScenario) {
            const auto to = m_tiles.find(next);
            // A follower can be missing from the chart, for instance beyond a gap in the rows.
            if (to == m_tiles.end()) continue;
            engine::Object* const line = Util::InstantiateOn(PrefabsLib::m_flowLine(), ways);
            auto* const sprite = line ? line->Get<engine::Sprite>() : nullptr;
            if (!sprite) return;
            const Vec2 begin = from->object().localPosition().xy(),
                       end = to->second->object().localPosition().xy();
            const Vec2 way = end - begin;
            line->SetLocalPosition((begin + end) * 0.5f);
            // The length is set as the height, so the line stands upright when it isn't turned. A
            // way straight to the right has an angle of 0 and needs -90; one straight down has -90
            // and needs -180.
            line->SetLocalRotation(std::atan2(way.y, way.x) * 180 / std::numbers::pi_v<float> - 90);
            sprite->SetHeight(std::hypot(way.x, way.y));
            sprite->SetColor(ColorOfWay(*from, *to->second->scenarioData()));
            line->SetActive(to->second->uiMode() != ScenarioModeUI::Hide);
            // Kept by the target, so that the next call can find and remove it.
            to->second->flowLines.emplace_back(line);
        }
    }
}

void PanelStageSelect::ScrollCenterFocusingScenario() {
    engine::Object* const view = object().Find("Chart/Scroll View");
    auto* const scroll = view ? view->Get<engine::ScrollView>() : nullptr;
    if (!scroll || !Focusing()) return;
    // The list is in the order of rows, so its last tile has the greatest one. It can't be empty
    // here, as there is a focus.
    const float rows = static_cast<float>(m_inOrder.back()->scenarioData()->chartRow);
    const float height = scroll->bounds().height, window = scroll->panel().viewSize.y;
    // The middle of the focused row, measured from the top. Row 3 of 10 in a chart 1960 high gives
    // 2.5 / 10 * 1960 = 490.
    const float middle = (static_cast<float>(RowOf(Focusing())->chartRow) - 0.5f) / rows * height;
    // The position is a share of the way that can be scrolled. With the middle at 490, a window of
    // 800 and a chart of 1960 it is (490 - 400) / 1160, about 0.08. The clamp holds the first and
    // last rows at the edge, and a chart that fits into the window stays at 0, which also avoids a
    // division by zero.
    scroll->ScrollTo(
        {0, height > window ? std::clamp((middle - window / 2) / (height - window), 0.0f, 1.0f) : 0});
}

void PanelStageSelect::OnUpdate() {
    // The chart finds its place on the screen in the first frame, and loses its scroll position then.
    if (!std::exchange(m_isCentred, true)) ScrollCenterFocusingScenario();
    UpdateChapter();
}

// The picture behind the chart is that of the chapter in the middle of it.
void PanelStageSelect::UpdateChapter() {
    const engine::Object* const view = object().Find("Chart/Scroll View");
    const engine::Object* const grid = view ? view->Find("Grid") : nullptr;
    if (!grid || m_inOrder.empty()) return;
    const engine::Rect window = view->Get<engine::Panel>()->View();
    // Brings the middle of the window into the coordinates of the grid, in which the tiles have
    // their places.
    const float middle = window.y + window.height / 2 - grid->localPosition().y;
    const ScenarioUI* const seen = *std::ranges::min_element(m_inOrder, {}, [middle](const ScenarioUI* tile) {
        return std::abs(tile->object().localPosition().y - middle);
    });
    const int chapter = seen->scenarioData()->chapterNo;
    // This runs in every frame, so the picture is changed only when the chapter is a different
    // one; otherwise the fade would start anew each time and never end.
    if (std::exchange(m_chapter, chapter) != chapter) ShowChapterPicture();
}
void PanelStageSelect::ShowChapterPicture() {
    // A player who scrolls quickly passes several chapters. Stopping the earlier routine keeps it
    // from putting its picture over the newer one.
    m_chapterChange.Stop();
    m_chapterChange = StartRoutine(ChangeChapterPicture());
}
engine::Routine PanelStageSelect::ChangeChapterPicture() {
    engine::Object* const picture = object().Find("ChapterImg");
    if (!picture) co_return;
    constexpr float fade = 0.5f;
    // The first picture has nothing to replace, so it skips the fading out and the wait.
    if (std::exchange(m_hasPicture, true)) {
        engine::Tween::AlphaTo(*picture, 0, {.time = fade});
        co_await engine::Seconds(fade);
    }
    Util::SetUITexture(picture, SpritesLib::GetChronicleChapterImage(m_chapter));
    if (auto* const view = picture->Get<UITextureMaterialAnimation>()) view->Play();
    engine::Tween::AlphaTo(*picture, 1, {.time = 0.2f});
}

void PanelStageSelect::UpdateScenarioUIs() {
    // Refreshes the tiles that are there; new ones are added by DrawChart alone.
    for (ScenarioUI* const tile : m_inOrder) {
        tile->UpdateUI(tile->scenarioId(), TheBattle().scenarioModeLevel);
        tile->UpdateUIState();
        tile->SetFocus(tile == Focusing());
    }
    // The lines depend on the mode and state of the tiles, so they are drawn after these.
    DrawWays();
    UpdateBtns();
}

void PanelStageSelect::InitScenarioFocusing() {
    // GoScenarioMap stores this id when a scenario is entered, so the player comes back to where
    // they left.
    const int last = engine::Stored().GetInt(Util::GetLastPlayScenarioSaveKey(), 0);
    const bool isHidden = TheBattle().scenarioModeLevel == ScenarioModeLevel::Hard &&
                          Mine().scenarios->GetUIState(ScenarioModeLevel::Hard, last) == ScenarioModeUI::Hide;
    const auto tile = m_tiles.find(last);
    ScenarioUI* const first = m_inOrder.empty() ? nullptr : m_inOrder[0];
    // The first tile steps in when the last scenario isn't on this chart, as after playing another
    // storybook, or when the hard mode hides it. An empty chart leaves no focus.
    Focusing() = tile != m_tiles.end() && !isHidden ? tile->second : first;
    // Code that asks TheBattle() for the scenario sees the focused one from the start. Later taps
    // move only the focus, and GoScenarioMap sets the id again.
    if (Focusing()) TheBattle().scenarioId = Focusing()->scenarioId();
    UpdateScenarioUIs();
    UpdateFocusingScenarioInfo();
    ScrollCenterFocusingScenario();
}

void PanelStageSelect::FocusScenario(int scenarioId) {
    const auto tile = m_tiles.find(scenarioId);
    if (tile == m_tiles.end()) return;
    // Goes the way of a tap, so that the details and the old focus are handled alike; only the
    // scrolling is added, which a tap doesn't need.
    OnItemClick(*tile->second);
    ScrollCenterFocusingScenario();
}

void PanelStageSelect::OnItemClick(ScenarioUI& tile) {
    // Taken off before the new one is set, so a tap on the tile already in focus still leaves it
    // focused.
    if (Focusing()) Focusing()->SetFocus(false);
    Focusing() = &tile;
    tile.SetFocus(true);
    UpdateFocusingScenarioInfo();
}

static bool CanEnter(const Scenario& row) {
    // Two things are needed: the player's progress has to allow it, and the script of the story
    // has to be available. UpdateBtns tells the two apart.
    return Mine().scenarios->CanPlayScenarioNew(row.id, TheBattle().scenarioModeLevel) &&
           XmlImporter::CheckEventScipt(row.eventScript);
}

void PanelStageSelect::OnDoubleClicked(ScenarioUI& tile) {
    const Scenario* const row = tile.scenarioData();
    // The same conditions under which UpdateBtns shows the button for entering, so a double tap
    // can't get past a lock or a missing hero.
    if (&tile == Focusing() && row && CanEnter(*row) &&
        NeedUnitCondChecker::CheckScenarioNeedUnitCondition(row->id))
        GoScenarioCheck();
}

// ---- The details and the buttons of the scenario

static LocalizedText PlaceAndYear(const Scenario& row) {
    // Year 0 stands for an unknown one. Negative years lie before the era and are told without the
    // sign: -208 becomes 208 with the other prefix.
    if (row.year == 0) return {"{0} (연도미상)", row.placeName};
    if (row.year > 0) return {"{0} (서기 {1}년)", row.placeName, row.year};
    return {"{0} (기원전 {1}년)", row.placeName, -row.year};
}

void PanelStageSelect::UpdateFocusingScenarioInfo() {
    const Scenario* const row = RowOf(Focusing());
    engine::Object* const info = object().Find("Info");
    // Without a focus the whole block of details disappears.
    Util::SetObjectVisible(info, row);
    if (!row || !info) return;
    if (PanelAmbition* const gauge = PanelAmbition::instance()) gauge->UpdateGuageWithScenarioID(*Focusing());
    const BattleMap* const map = Rows<BattleMap>()[row->BattlemapId];
    const bool isEnding = Util::IsEnding(row->id);
    // An ending is named by its place even where it has a map, and so is a scenario whose map
    // isn't in the table.
    Util::SetUILabel(info->Find("Stage_Name"), isEnding || !map ? row->placeName : map->mapTitle);
    Util::SetObjectVisible(info->Find("Stage_Place"), !isEnding);
    Util::SetUILabel(info->Find("Stage_Place"), PlaceAndYear(*row));
    Util::SetObjectVisible(object().Find("likeAbilityState"), IsInteractive());
    const auto& record = (*Mine().scenarios)[row->id];
    // A scenario that was never played has no record, which counts as not won.
    Util::SetObjectVisible(object().Find("Modes/Btn_normal/enabled"),
                           record && record->GetVictoryCount(ScenarioModeLevel::Normal) > 0);
    StageSelectDetail::UpdateUI(*info, *row);
    UpdateBtns();
}

void PanelStageSelect::UpdateBtns() {
    const Scenario* const row = RowOf(Focusing());
    const engine::Object* const buttons = object().Find("Info/Buttons");
    if (!row || !buttons) return;
    // The lock is the fallback. The cases below are tried in order and the first that fits picks
    // the button, so exactly one of the four names is shown.
    const char* shown = "Right_Btn_Lock";
    const bool hasScript = XmlImporter::CheckEventScipt(row->eventScript);
    // A date that can't be read counts as long past.
    const DateTime openDate = DateTime::Parse(row->openDate).value_or(DateTime::MinValue);
    if (CanEnter(*row)) {
        // The same button serves two cases, and this flag tells OnNeedUnitBtnClick which one: true
        // for heroes who still have to be recruited, false for heroes who have fallen.
        m_isStageNeedUnitPopup = true;
        const bool hasAll = NeedUnitCondChecker::CheckScenarioNeedUnitCondition(row->id);
        shown = hasAll ? "Right_1Btn_first" : "Right_1Btn_UnitNeed";
        Util::SetUILabel(buttons->Find("Right_1Btn_UnitNeed/Label"), "추가 장수 등용이 필요합니다.");
    } else if (!hasScript && Util::GetGMTTime(ServerTime::Now()) >= openDate) {
        // Reached when the script isn't available but its date has come. The download is offered
        // even if the player's progress doesn't allow entering yet.
        m_isStageNeedUnitPopup = false;
        shown = "Right_Btn_DownLoad";
    } else if (Mine().saveflags->CheckNoneZeroValue(row->checkSaveFlag)) {
        // A flag of the story has been set against a hero whom the scenario needs, so recruiting
        // doesn't help; the button then leads to ShowNeedUnitList.
        m_isStageNeedUnitPopup = false;
        shown = "Right_1Btn_UnitNeed";
        Util::SetUILabel(buttons->Find("Right_1Btn_UnitNeed/Label"), "필수장수가 생존해야 합니다.");
    } else {
        Util::SetUILabel(buttons->Find("Right_Btn_Lock/Label"), GetGuideToEnter());
    }
    // The view makes this a comparison of the texts and not of the addresses of two literals.
    for (const char* const name :
         {"Right_1Btn_first", "Right_1Btn_UnitNeed", "Right_Btn_Lock", "Right_Btn_DownLoad"})
        Util::SetObjectVisible(buttons->Find(name), name == std::string_view(shown));
}

const char* PanelStageSelect::GetGuideToEnter() const {
    constexpr int neutral = ClientConst::AMBITION_DEFAULT;
    const auto mode = TheBattle().scenarioModeLevel;
    const Scenario* const row = RowOf(m_focusing[static_cast<std::size_t>(mode)]);
    // The reasons are tried from here on in a fixed order, and the player is told just the first
    // that fits.
    if (!row) return "이전 시나리오를 진행해야만 합니다";
    const auto openDate = DateTime::Parse(row->openDate);
    // The date counts only in the normal mode, and one that can't be read doesn't hold anyone
    // back.
    if (mode == ScenarioModeLevel::Normal && openDate && Util::GetGMTTime(ServerTime::Now()) < *openDate)
        return "아직 연재 날짜가 안 되었습니다.";
    const int ambition = Mine().saveflags->GetAmbition(row->id, true, TheBattle().storybookId);
    // Only the opposite side is a reason: with an ambition of 50 or more a scenario that needs
    // "Minus" is barred, below that one that needs "Plus". A scenario without a condition matches
    // neither.
    if (row->needAmbition == (ambition >= neutral ? "Minus" : "Plus")) return "야망 조건이 맞아야 합니다.";
    // The first row has no scenario before it, so in the harder modes it is the normal mode that
    // has to be finished.
    if (mode != ScenarioModeLevel::Normal && row->chartRow == 1) return "일반 모드를 완료해야만 합니다";
    return "이전 시나리오를 진행해야만 합니다";
}

void PanelStageSelect::showLikeAbilityState() {
    if (Focusing()) PanelPopupLikeAbilityState::Show(Focusing()->scenarioId());
}

void PanelStageSelect::OnNeedUnitBtnClick() {
    // UpdateBtns has set this flag together with the label of the button, so the list that opens
    // fits the text the player tapped.
    if (!m_isStageNeedUnitPopup)
        ShowNeedUnitList();
    else if (Focusing())
        PopupStageNeedUnit::Show(NeedUnitCondChecker::GetMissingUnitIds(
            NeedUnitCondChecker::GetNeedUnitIdsFromScenario(Focusing()->scenarioId())));
}

void PanelStageSelect::ShowNeedUnitList() const {
    const Scenario* const row = RowOf(m_focusing[static_cast<std::size_t>(TheBattle().scenarioModeLevel)]);
    if (!row) return;
    NeedUnitCondChecker::Units fallen;
    const UserSaveFlags& flags = *Mine().saveflags;
    // The two lists belong together by position: flag number i tells of hero number i. The loop
    // ends with the shorter one, and a flag id of 0 means that the hero isn't checked.
    for (int i = 0; i < static_cast<int>(std::min(row->checkSaveFlag.size(), row->needUnit.size())); ++i)
        if (row->checkSaveFlag[i] > 0 && flags.GetSaveFlagValue(row->checkSaveFlag[i]) > 0)
            fallen.push_back(row->needUnit[i]);
    const std::string names = NeedUnitCondChecker::GetNames(fallen);
    // If no hero can be named, a general sentence takes the place of one that would begin with
    // nothing.
    PanelPopup1BtnConfirm::ShowPopup(
        "알림", names.empty() ? LocalizedText("필수장수가 생존해야 합니다.")
                              : LocalizedText("{0}{1}", names, "이(가) 생존해야 진행할 수 있습니다. "));
}

// ---- The difficulty

void PanelStageSelect::OnLevelModeChanged() {
    using enum ScenarioModeLevel;
    ScenarioModeLevel& mode = TheBattle().scenarioModeLevel;
    const bool hasClassic = PermanentDataUtil::IsStorybookClassicModeOpened(TheBattle().storybookId);
    // Goes round from normal to hard to classic and back. A storybook whose classic mode isn't
    // open returns from hard to normal.
    mode = mode == Normal ? Hard : mode == Hard && hasClassic ? Classic : Normal;
    PlayMusicOfLevel();
    UpdateLevelMode();
    // Has to follow the change of mode, as Focusing() picks its slot by it. The focus is chosen
    // anew from the last scenario played, even if this mode had one before.
    InitScenarioFocusing();
    if (mode == Normal) ShowChapterPicture();
}

void PanelStageSelect::UpdateLevelMode() {
    using enum ScenarioModeLevel;
    struct Look {
        const char* button;
        engine::Color picture;
    };
    // Indexed by the difficulty, so the entries have to stay in the order of ScenarioModeLevel.
    // The colour tints the picture of the chapter; white leaves it as it is.
    constexpr Look looks[] = {{"Btn_normal", {1, 1, 1}},
                              {"Btn_hard", {0.6f, 0.42f, 0.42f}},
                              {"Btn_classic", {0.41960785f, 0.4862745f, 0.6f}}};
    const auto mode = TheBattle().scenarioModeLevel;
    for (const Look& look : looks)
        Util::SetObjectVisible(object().Find("Modes")->Find(look.button),
                               &look == &looks[static_cast<std::size_t>(mode)]);
    const Look& now = looks[static_cast<std::size_t>(mode)];
    if (engine::Object* const picture = object().Find("ChapterImg"))
        picture->Get<engine::Widget>()->SetColor(now.picture);
    Util::SetObjectVisible(object().Find("Classic"), mode == Classic);
    // The seal tells about the boxes of the classic mode.
    if (engine::Object* const seal = object().Find("GradeRewards/Seal"))
        seal->Get<engine::Button>()->Component::SetEnabled(mode == Classic);
    // The text about the boxes belongs to the classic mode, so a refresh closes it and the player
    // opens it again by a tap.
    Util::SetObjectVisible(object().Find("Information"), false);
    UpdateClassicStampUI();
    for (auto* const rewards : object().GetAllInChildren<StorybookGradeRewardsUI>(true)) rewards->UpdateUI();
}

// Shows how many stamps there are for boxes, and how many tokens a reset takes.
void PanelStageSelect::UpdateClassicStampUI() {
    constexpr int stamp = ClientConst::ScenarioClassicStampItemID,
                  resetToken = ClientConst::ScenarioClassicResetItemID;
    const int held = Util::GetItemCount(resetToken);
    // The same sum as in the popup for the reset, which has to change together with this one, or
    // the two would tell different prices.
    const int needed = Util::GetTotalScenarioMissionCount(TheBattle().storybookId) / 3;
    Util::SetUILabel(object().Find("Classic/BtnStamp/Label"), Util::Commify(Util::GetItemCount(stamp)));
    // Only the held amount turns red, and only while it is too small: 12 of 30 shows a red 12,
    // while 30 of 30 is plain.
    Util::SetUILabel(
        object().Find("Classic/BtnReset/Value"),
        {held < needed ? "[FF0000]{0}[-]/{1}" : "{0}/{1}", Util::Commify(held), Util::Commify(needed)});
}
void PanelStageSelect::OnClassicStampBoxInfomationClicked() {
    engine::Object* const information = object().Find("Information");
    const StoryStampBox* const box = Rows<StoryStampBox>()[ClientConst::ScenarioClassicStampBoxID_1];
    // Outside of the classic mode a tap does nothing.
    if (!information || TheBattle().scenarioModeLevel != ScenarioModeLevel::Classic) return;
    Util::SetUILabel(information->Find("Text"), box ? LocalizedText(box->perDesc) : "");
    // A second tap closes the text again.
    information->SetActive(!information->IsActiveSelf());
}

engine::Routine PanelStageSelect::ResetClassicMode() {
    co_await PanelPopupResetClassicScenario::Show(TheBattle().storybookId);
    // The popup's routine doesn't tell how it ended, so the screen is refreshed after a refusal as
    // well, which does no harm.
    UpdateLevelMode();
    UpdateFocusingScenarioInfo();
}
void PanelStageSelect::OnBtnClassicStamp() {
    PanelPopupBoxShop::ShowTab(PanelPopupBoxShop::TabMenu::PROMOTE_BOX);
}
void PanelStageSelect::OnBtnOpenStampBox() { StartRoutine(PanelPopupClassicStampBox::Show()); }

// ---- Entering the scenario

void PanelStageSelect::GoScenarioCheck() {
    const Scenario* const row = RowOf(Focusing());
    if (!row) return;
    // The battle is prepared as a scenario before the script is read and the checks in CheckAndGo
    // ask it about heroes.
    TheBattle().Prepare({.mode = EnumData::BattleMode::Scenario});
    EventScenes scenes;
    // The script's forced and banned heroes are drawn out before the energy check, which goes
    // through the heroes picked by events. If the script can't be read this step is left out, and
    // the checks still run.
    if (XmlImporter::Import(row->eventScript, scenes)) EventScenario::ExtractForcedAndBannedUnit(scenes);
    StartRoutine(CheckAndGo());
}

// In the classic mode all heroes fight at the level of the map.
static int CheckUnitEnergyCostForClassicMode(const Scenario& row) {
    const MyUserData& mine = Mine();
    // The result is the id of the first hero who is too tired, or 0 if nobody is. With this
    // subscription energy isn't checked at all.
    if (mine.subScriptions->ActiveSelf(EnumData::SubScriptionType::Energy_Day_31)) return 0;
    const int dictated = Util::GetClassicLevel(row.id);
    // Without a level set by the map the ordinary check applies.
    if (dictated == 0) return TheBattle().CheckUnitEnergyCost();
    const LevelExp* const level = Rows<LevelExp>()[dictated];
    // What counts is the energy needed at the level of the map, not at the hero's own. If that
    // level needs 12, a hero with 11 is returned, whatever level they have reached. Heroes whom
    // the player doesn't have are passed over.
    for (const int id : TheBattle().pickedByScenarioEventUnits)
        if (const auto& hero = mine.units->GetUserUnitFromID(id);
            hero && level && hero->energy() < level->needEnergy)
            return id;
    return 0;
}

static void ForgetSavedScene(int scenarioId) {
    // Scene 0 stands for the beginning, which HasSavedScene doesn't count as progress.
    engine::Stored().SetText(Util::GetScenarioSaveKey(), Format("{0}_{1}", scenarioId, 0));
}
static bool HasSavedScene(int scenarioId) {
    const std::string saved = engine::Stored().GetText(Util::GetScenarioSaveKey(), "");
    // The text is the scenario and the scene, joined by an underscore. For scenario 12, "12_3" is
    // a saved scene, while "12_0" isn't. One key serves all scenarios, so the record of another
    // one doesn't count either.
    const auto parts = text::Split(saved, '_');
    return parts.size() == 2 && text::Parse<int>(parts[0]) == scenarioId &&
           text::Parse<int>(parts[1]).value_or(0) > 0;
}

engine::Routine PanelStageSelect::CheckAndGo() {
    // There has to be a focus when this starts, which GoScenarioCheck makes sure of.
    const Scenario& row = *RowOf(Focusing());
    const int tired = TheBattle().scenarioModeLevel == ScenarioModeLevel::Classic
                          ? CheckUnitEnergyCostForClassicMode(row)
                          : TheBattle().CheckUnitEnergyCost();
    if (tired > 0) {
        // Entering ends here even if the player buys energy; they have to press the button again,
        // and all the checks run anew.
        co_await ShowNeedUnitEnergy(tired);
        co_return;
    }
    if (IsInteractive()) {
        if (!co_await ConfirmRollback(row)) co_return;
        // Only after the consent, so a player who declines keeps the saved scene.
        ForgetSavedScene(row.id);
    } else if (HasSavedScene(row.id)) {
        const engine::Ref popup = PanelPopup2Buttons::CreateInstance<OptionalQuestion>();
        if (!popup) co_return;
        // Continuing and starting over differ too much to be decided by a stray tap beside the
        // popup.
        popup->IgnoreTappingOutSide = true;
        popup->SetTitle("이어하기");
        popup->SetLabel2("해당 시나리오에 진행 데이터가 존재합니다. 이어서 진행하시겠습니까?");
        popup->SetYes("이어하기");
        popup->SetCancel("처음부터");
        popup->ShowPanel();
        const PopupAnswer answer = co_await WaitForAnswer(popup);
        // Closing without an answer is neither of the two: the player stays on the chart and the
        // saved scene remains.
        if (answer == PopupAnswer::none) co_return;
        if (answer == PopupAnswer::cancel) ForgetSavedScene(row.id);
    }
    GoScenarioMap();
}

// Asks the player, since going back or deciding anew loses the scenarios after it.
engine::RoutineOf<bool> PanelStageSelect::ConfirmRollback(const Scenario& scenario) {
    const MyUserData& mine = Mine();
    const auto mode = TheBattle().scenarioModeLevel;
    const auto& record = (*mine.scenarios)[scenario.id];
    // A grade counts only if the scenario was entered in this mode; otherwise it is taken as 0,
    // and going there isn't a step back.
    const int grade = record && record->GetEnterState(mode) ? record->GetVictoryGrade(mode) : 0;
    const Scenario* const reached =
        Rows<Scenario>()[mine.interactives->GetCurScenarioId(TheBattle().storybookId, mode)];
    // With row 5 reached, a scenario of row 3 that was already won is a step back, while another
    // of row 5 isn't. If nothing is known to be reached, row 1 is assumed, and no scenario on the
    // chart lies before that.
    const bool goesBack = scenario.chartRow < (reached ? reached->chartRow : 1) && grade > 0;
    // Nothing would be lost, so the player isn't asked and the server isn't called. A decision
    // already made in this scenario is the second reason to ask, even without going back.
    if (!goesBack && !mine.interactives->IsUsedSaveFlag(scenario.id, mode)) co_return true;
    const engine::Ref popup = PanelPopup2Buttons::CreateInstance();
    if (!popup) co_return false;
    popup->SetTitle("진행 상태 변경");
    popup->SetLabel2(
        goesBack ? "이전으로 돌아갈 시 선택한 스테이지 이후의\n진행 정보를 잃게 됩니다.(이미 획득한 인장은 "
                   "유효)\n정말 돌아가시겠습니까?"
                 : "스테이지에 재입장 시 기존의 진행 정보를 잃게 됩니다.\n(이미 획득한 인장은 유효) 정말 "
                   "재입장하시겠습니까?");
    popup->SetYes("예");
    popup->ShowPanel();
    if (!co_await WaitForYes(popup)) co_return false;
    const Reply reply = co_await HttpRequest::SendAndWait(
        "/interactive/rollback",
        {{"storybookId", TheBattle().storybookId}, {"modeLevel", ToInt(mode)}, {"scenarioId", scenario.id}});
    // Entering goes on only after the server has rolled the progress back; a failed request keeps
    // the player on the chart.
    co_return reply.success();
}

// ---- Energy for heroes whom the scenario needs

engine::Routine PanelStageSelect::ShowNeedUnitEnergy(int unitId) {
    const UserUnits& units = *Mine().units;
    const auto& tired = units.GetUserUnitFromID(unitId);
    const engine::Ref<PanelPopup3Buttons> popup = tired ? PanelPopup3Buttons::CreateInstance() : nullptr;
    if (!popup) co_return;
    // Energy can lie above the maximum, and the lower bound keeps such a hero from reducing the
    // sum.
    const auto missingOf = [](const UserUnit& hero) { return std::max(hero.maxEnergy() - hero.energy(), 0); };
    std::vector<std::uint64_t> all;
    int missingOfAll = 0;
    // Collects the heroes on the deck who aren't fully rested, for the button that restores all of
    // them.
    for (const UserUnit* const hero : TheBattle().GetShowedUnitsOnDeck())
        if (!hero->isMaxEnergy()) {
            all.push_back(hero->srl);
            missingOfAll += missingOf(*hero);
        }
    // The price for all is worked out from the sum of their missing energy, not by adding up
    // single prices.
    const int price = EnergyRecovery::PriceOf(missingOf(*tired)),
              priceOfAll = EnergyRecovery::PriceOf(missingOfAll);
    const std::string name(Rows<Unit>()[unitId]->name);

    // The number of the button pressed, 2 for all and 3 for the one hero; 0 if the popup was just
    // closed.
    const auto chosen = std::make_shared<int>(0);
    popup->SetTitle("기력 부족");
    popup->SetLabel2({"필수 출진 장수 {0}의 기력이 부족합니다.\n기력 회복을 하시겠습니까?", name});
    popup->SetButton2("모두회복", {EnumData::GoodsType::Gold, priceOfAll});
    popup->SetButton3("회복", {EnumData::GoodsType::Gold, price});
    popup->Btn2Pressed.Add([chosen] { *chosen = 2; });
    popup->Btn3Pressed.Add([chosen] { *chosen = 3; });
    popup->ShowPanel();
    // Copied before the wait, since the player's units may be replaced by an answer of the server
    // in the meantime and the reference would then lead nowhere.
    const std::uint64_t srl = tired->srl;
    co_await engine::Until([popup] { return !popup; });
    if (*chosen == 0) co_return;
    // The list was gathered for the other button and is cut down to the tired hero, in step with
    // the price chosen below.
    if (*chosen == 3) all = {srl};
    co_await EnergyRecovery::Recover(
        {.title = "기력 회복",
         .text = all.size() > 1 ? LocalizedText("모든 유닛의 기력을 회복합니다.")
                                : LocalizedText("{0}의 기력을 회복합니다.", name),
         .button = "회복"},
        all, *chosen == 3 ? price : priceOfAll);
}

void PanelStageSelect::GoScenarioMap() {
    // Taps have moved only the focus, so the scenario to be played is fixed here, before the scene
    // changes and the tiles are gone.
    TheBattle().scenarioId = Focusing()->scenarioId();
    // InitScenarioFocusing reads this when the chart opens the next time.
    engine::Stored().SetInt(Util::GetLastPlayScenarioSaveKey(), TheBattle().scenarioId);
    TheBattle().SetScenarioClassicMode();
    ZorvikLoadIndicator::instance().LoadScene("ScenarioMap", false);
}
void PanelStageSelect::GoWorldMap() { ZorvikLoadIndicator::instance().LoadScene("WorldMap"); }

// ---- Episodes that come one by one

void PanelStageSelect::OnBtnDownLoad() {
    const Scenario* const row = RowOf(Focusing());
    const auto openDate = row ? DateTime::Parse(row->openDate) : std::nullopt;
    ResourceManager& resources = ResourceManager::instance();
    // There is something to load only in builds that fetch their bundles, and only once the date
    // of the episode has come. An unreadable date ends it as well.
    if (resources.bundleType() != ResourceManager::BundleType::Download || !openDate ||
        Util::GetGMTTime(ServerTime::Now()) < *openDate)
        return;
    // The list of bundles held by the running game may not name the episode yet. In that case the
    // player is offered a restart further below instead of a download.
    if (resources.patchProcessor().GetBundleListInfo().ExistSeriseStoryPackages(*openDate)) {
        // The download starts from the indicator's callback, so the indicator is there before
        // DownLoadEventScript writes its progress into it.
        SimpleLoadingIndicator::Show({this, [this] { StartRoutine(DownLoadEventScript()); }});
        SimpleLoadingIndicator::UpdateConditionLabel("용량을 계산 중입니다");
        return;
    }
    auto* const popup = PanelPopup2Buttons::CreateInstance();
    if (!popup) return;
    popup->SetTitle("내려받기 오류");
    popup->SetLabel2("정상적인 내려받기를 위해 재접속이 필요합니다.\n재접속하시겠습니까?");
    popup->SetYes("재접속");
    popup->SetCancel("취소");
    popup->OnYes.Add(Util::Restart);
    popup->ShowPanel();
}

engine::Routine PanelStageSelect::DownLoadEventScript() {
    const Scenario* const row = RowOf(Focusing());
    BasePatchProcessor& processor = ResourceManager::instance().patchProcessor();
    SimpleLoadingIndicator::UpdateConditionLabel("내려받기 중입니다");
    SimpleLoadingIndicator::UpdatePercentText(0);
    if (co_await processor.DownloadAssetBundles(
            DateTime::Parse(row->openDate).value_or(DateTime::MinValue))) {
        // The short wait lets the player see the full percentage before the indicator goes.
        SimpleLoadingIndicator::UpdatePercentText(100);
        co_await engine::Seconds(0.2f);
        // The texts are loaded again before the tiles are drawn, so that these can already use
        // what came with the episode. The refresh also exchanges the download button, as the
        // script is now found.
        Localization::Reload();
        UpdateScenarioUIs();
    }
    // Reached after a failure too; the download button then stays, and the player can try again.
    SimpleLoadingIndicator::Hide();
}
