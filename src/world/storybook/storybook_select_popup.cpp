/*
 * Lists the storybooks open in the player's country with their state, and leads into the chosen
 * one. Opening the popup sends a request whose reply corrects the storybook data; then the ids to
 * list are collected and given to a reuse grid, whose cells build their contents from an id. A
 * click goes from the cell to the popup, which keeps the focused id, and a second quick click buys
 * or enters the storybook. Entering writes the id and date to the preferences, where the next
 * opening reads them, and fills the battle's data pipe before the stage selection loads.
 */
#include "world/storybook/storybook_select_popup.h"

#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "core/game_time.h"
#include "core/looks/prefabs_lib.h"
#include "core/scene_util.h"
#include "core/texts/languages.h"
#include "core/texts/localization.h"
#include "core/texts/number_util.h"
#include "core/texts/time_texts.h"
#include "core/zorvik_load_indicator.h"
#include "data/tables/story.h"
#include "data/tables/units.h"
#include "engine/application.h"
#include "engine/device/preferences.h"
#include "engine/widgets/anchor.h"
#include "net/http_request.h"
#include "net/plugin_manager.h"
#include "net/server_time.h"
#include "player/missions/user_storybooks.h"
#include "player/my_user_data.h"
#include "player/units/user_units.h"
#include "ui/construction.h"
#include "ui/popups/consuming_popups.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/price.h"
#include "ui/ui_components.h"
#include "ui/widget_util.h"
#include "world/menu/panel_world_map_main.h"
#include "world/storybook/need_unit_cond_checker.h"
#include "world/storybook/popup_language.h"
#include "world/storybook/popup_stage_need_unit.h"

using EnumData::GoodsType;
using EnumData::ScenarioModeLevel;

COMPONENT(StorybookSelectPopup)
COMPONENT(StorybookSelectListItem)

static constexpr const char* lastStorybookKey = "lastStorybookId";
// The key holds the player's uid, so accounts on one device keep separate dates. The id under
// lastStorybookKey is shared by them.
static std::string LastPlayedKey(int storybookId) {
    return UserStorybooks::GetPrefsKeyString_StorybookRecentPlayed(Mine().info->uid, storybookId);
}
// Null when the id has no row; the callers check for it.
static const Storybook* RowOf(int storybookId) { return Rows<Storybook>()[storybookId]; }

void StorybookSelectPopup::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Field("grid", &StorybookSelectPopup::m_grid);
    type.Field("tabs", &StorybookSelectPopup::m_tabs);
}

void StorybookSelectPopup::ShowStorybook(int storybookId) {
    auto* const popup = Util::InstantiateOnUIRoot<StorybookSelectPopup>(PrefabsLib::storybookSelectPopup());
    if (!popup) return;
    // Without a stored id the focus is -1, which matches no row, so the list stays where it is.
    popup->m_focusedStorybookId =
        storybookId > 0 ? storybookId : engine::Stored().GetInt(lastStorybookKey, -1);
    popup->ShowPanel();
}

bool StorybookSelectPopup::SetFocusSpecificStorybook(int storybookId) {
    engine::Object* const open = UIComponents::instance().IsExist("StorybookSelectPopup")
                                     ? UIComponents::instance().Item("StorybookSelectPopup")
                                     : nullptr;
    auto* const popup = open ? open->Get<StorybookSelectPopup>() : nullptr;
    if (!popup) return false;
    popup->m_focusedStorybookId = storybookId;
    // The list is rebuilt first because the scroll position is an index into it. A storybook that
    // the current tab leaves out gets the focus, but the list doesn't move to it.
    popup->UpdateUI();
    popup->ScrollToFocused();
    return true;
}

void StorybookSelectPopup::ShowPanelImpl() {
    const bool isKorean = Util::IsValidCountryCode(EnumData::CountryCode::KOR);
    // While the tabs are hidden, m_seriesTabType keeps its initial All and nothing is filtered
    // out.
    m_tabs->object().SetActive(isKorean);  // only Korean storybooks come out in episodes
    if (isKorean) {
        // Added before the first tab is selected, so that a change raised by SelectTab reaches the
        // popup.
        m_tabs->OnTabChanged.Add({this, &StorybookSelectPopup::OnTabChanged});
        m_tabs->SelectTab(0);
        if (auto* const place = Util::GetSpecificComponent<engine::Anchor>(&object(), "List")) {
            constexpr float belowTabs = 152;
            // Moves the list down to leave room for the tabs; without them it keeps the margin of
            // the prefab.
            place->margin.top = belowTabs;
            place->Apply();
        }
    }
    StartRoutine(Load());
}
// All listed storybooks count as seen when the popup closes.
void StorybookSelectPopup::ClosePanelImpl() {
    // When the request fails, Load closes the popup before anything was listed, and the marks of
    // new storybooks must survive that.
    if (m_isLoaded) Mine().storybooks->SetIsNewAll();
    PanelWorldMapMain::UpdateAlarms();
}

// The server may have opened or closed some storybooks since the game data was made.
engine::Routine StorybookSelectPopup::Load() {
    const Reply reply = co_await HttpRequest::SendAndWait("/storybook/getStorybookData", {});
    if (!reply.success()) {
        // Only a failed request gets a message. A reply that is neither a success nor a failure
        // closes the popup silently.
        if (reply.failed()) PanelPopupCenterText::Show("서버와 통신에 실패했습니다. 다시 시도해 주세요.", 1);
        ClosePanel();
        co_return;
    }
    // Has to come before UpdateUI, which reads the corrected rows.
    PermanentDataUtil::CorrectStoryBooks(reply.body());
    m_isLoaded = true;
    UpdateUI();
    ScrollToFocused();
}
void StorybookSelectPopup::ScrollToFocused() {
    // The grid receives m_storybooks as it is, so an index in it is also the position in the grid.
    const auto focused = std::ranges::find(m_storybooks, m_focusedStorybookId);
    if (focused != m_storybooks.end()) m_grid->SetPostion(static_cast<int>(focused - m_storybooks.begin()));
}

// ---- The list of storybooks

static bool IsStillPublished(const Storybook& storybook) {
    // A storybook counts as published in episodes while at least one of its scenarios opens in the
    // future. Once the last one has opened it belongs to the complete ones, even if its
    // serialization is still 1. Dates that can't be parsed are ignored.
    return storybook.serialization == 1 &&
           std::ranges::any_of(Rows<Scenario>(), [&](const Scenario& scenario) {
               const auto opens = DateTime::Parse(scenario.openDate);
               return scenario.StorybookId == storybook.id && opens &&
                      *opens > Util::GetGMTTime(ServerTime::Now());
           });
}

void StorybookSelectPopup::UpdateUI() {
    m_storybooks.clear();
    for (const Storybook& storybook : Rows<Storybook>()) {
        if (!Util::OpenedContentByCountryCode(storybook.country)) continue;
        // The comparison serves both tabs: Serializing keeps the storybooks for which
        // IsStillPublished is true, Complete those for which it is false. All skips the test and
        // its search through the scenarios.
        if (m_seriesTabType != SeriesTabType::All &&
            IsStillPublished(storybook) != (m_seriesTabType == SeriesTabType::Serializing))
            continue;
        m_storybooks.push_back(storybook.id);
    }
    m_grid->ChangeItem(m_storybooks);
}
void StorybookSelectPopup::OnTabChanged(ZorvikButton& tab) {
    // The tab is recognized by its object's name, which must equal an enumerator's name; with
    // another name it shows all storybooks.
    SelectStoryType(ParseEnum<SeriesTabType>(tab.object().name()).value_or(SeriesTabType::All));
}
void StorybookSelectPopup::SelectStoryType(SeriesTabType type) {
    m_seriesTabType = type;
    UpdateUI();
}
void StorybookSelectPopup::OnStorybookListSelected(int storybookId) {
    m_focusedStorybookId = storybookId;
    // The ids stay the same, so no new list is needed: the rows only have to compare themselves
    // with the new focus.
    m_grid->Refresh();
}

// ---- Choosing a storybook

void StorybookSelectPopup::OnStorybookListDoubleClicked(int storybookId) {
    const UserStorybooks& owned = *Mine().storybooks;
    const Storybook* const storybook = RowOf(storybookId);
    if (!storybook || !owned.CanPassNeedUnitsCondition(storybookId) ||
        !owned.CanPassPreStorybookClrearCondition(storybookId))
        return;
    // Asked before the purchase, so that nobody pays for a storybook in a language the game isn't
    // set to.
    if (!Util::IsCurrentLanguageSupported(storybook->language))
        return PanelPopupCenterText::Show("현재 언어가 해당 연의를 지원하지 않습니다.", 2);
    if (owned[storybookId])
        OnStorybookEnter(storybookId);
    else
        StartRoutine(Purchase(*storybook));
}

// The storybook is read again after each wait, so the reference must outlive the routine; the
// caller passes a row of the data table.
engine::Routine StorybookSelectPopup::Purchase(const Storybook& storybook) {
    const GoodsType goods{storybook.goodsType};
    if (!co_await ConsumingGoodsPopupController::WaitForPayment(
            {.title = "구매", .text = {"{0}을 구매합니다.", storybook.name}, .button = "구매"},
            {{goods, storybook.price}}))
        co_return;
    const Reply reply =
        co_await HttpRequest::SendAndWait("/storybook/purchaseStorybook", {{"storybookId", storybook.id}});
    // For a dropped reply the outcome isn't known here, so neither success nor failure is
    // announced.
    if (reply.wasDropped()) co_return;
    // A successful reply without the member counts as not bought.
    const bool isBought = reply.success() && reply.body().Get("purchased", false);
    PanelPopupCenterText::Show(isBought ? "구매에 성공하였습니다." : "구매에 실패하였습니다.", 1);
    if (isBought) PluginManager::TrackCommodity(goods, "연의모드 구매", storybook.price, true);
    // Buying doesn't enter the storybook. The rows are built again to pick up the new ownership,
    // and the player chooses once more.
    UpdateUI();
}

void StorybookSelectPopup::OnStorybookEnter(int storybookId) {
    engine::Stored().SetInt(lastStorybookKey, storybookId);
    engine::Stored().SetText(LastPlayedKey(storybookId),
                             DateTime::Now().ToString(ClientConst::DATE_STRING_FORMAT));
    SceneDataPipe& story = TheBattle();
    story.storybookId = storybookId;
    // The level may be left from another storybook. Classic falls back to Normal where it isn't
    // opened; the other levels are kept.
    if (story.scenarioModeLevel == ScenarioModeLevel::Classic &&
        !PermanentDataUtil::IsStorybookClassicModeOpened(storybookId))
        story.scenarioModeLevel = ScenarioModeLevel::Normal;
    // Comes last, so that the storybook and level are in place when the next scene starts.
    ZorvikLoadIndicator::instance().LoadScene("StageSelect");
}

// ---- A row of the list

void StorybookSelectListItem::Describe(engine::ComponentClass& type) {
    // The name of the operation differs from the method's. Whatever calls these operations uses
    // the names given here.
    type.Operation("Select", &StorybookSelectListItem::OnClick);
    type.Operation("OnChoose", &StorybookSelectListItem::OnChoose);
    type.Operation("ShowNeedUnits", &StorybookSelectListItem::ShowNeedUnits);
    type.Operation("ShowLanguages", &StorybookSelectListItem::ShowLanguages);
}

void StorybookSelectListItem::OnClick() {
    constexpr double doubleClick = ClientConst::FLOW_DOUBLECLICK_TIME;
    const double now = engine::Application::instance().time().sinceStart;
    // The initial -1 means that there was no click yet; without that test a first click soon after
    // the start of the game could pass for a second one.
    const bool isSecond = m_lastClickTime >= 0 && now - m_lastClickTime < doubleClick;
    m_lastClickTime = now;
    list()->OnStorybookListSelected(m_storybookId);
    if (isSecond) OnChoose();
}
// Also an operation of its own, so one call is enough here, without the double click.
void StorybookSelectListItem::OnChoose() { list()->OnStorybookListDoubleClicked(m_storybookId); }
void StorybookSelectListItem::ShowNeedUnits() {
    using namespace NeedUnitCondChecker;
    PopupStageNeedUnit::Show(GetMissingUnitIds(GetNeedUnitIdsFromStorybook(m_storybookId)));
}
void StorybookSelectListItem::ShowLanguages() {
    if (const Storybook* const storybook = RowOf(m_storybookId))
        PopupLanguage::Show(Util::GetSupportedLanguage(storybook->language));
}

// The weekday of new episodes is stored as a power of ten: 1 is Sunday, 10 Saturday, 100 Friday and so on.
static std::optional<DayOfWeek> DayOfEpisodes(const Storybook& storybook) {
    // Only storybooks in serialization have a weekday. Codes of 0 or less are turned away, because
    // they have no logarithm.
    const int code = storybook.serialization == 1 ? ParseUtil::ParseInt(storybook.dayofWeek) : 0;
    if (code <= 0) return {};
    // The exponent counts the days backwards from Sunday. For 1000 it is 3, and (7 - 3) % 7 = 4 is
    // Thursday; for 1 it is 0, and the outer remainder turns 7 into 0, Sunday.
    return DayOfWeek{(7 - static_cast<int>(std::log10(code))) % 7};
}

// A cell can be given a different storybook later, so each part is both shown and hidden here, and
// texts are replaced rather than left over.
void StorybookSelectListItem::UpdateData(const int& storybookId) {
    m_storybookId = storybookId;
    const Storybook* const row = RowOf(storybookId);
    if (!row) return;
    const UserStorybooks& owned = *Mine().storybooks;
    const bool isOwned = owned[storybookId] != nullptr;
    const bool hasHeroes = owned.CanPassNeedUnitsCondition(storybookId);
    const bool hasPrior = owned.CanPassPreStorybookClrearCondition(storybookId);
    const bool isReadable = Util::IsCurrentLanguageSupported(row->language);
    // The language is kept apart from this, because progress is shown even for a storybook that
    // can't be read in the current language.
    const bool isPlayable = isOwned && hasHeroes && hasPrior;

    const auto show = [this](const char* part, bool isShown) {
        Util::SetObjectVisible(object().Find(part), isShown);
    };
    Util::SetUISprite(object().Find("Cover"), row->image);
    Util::SetUISpriteColor(object().Find("Cover"),
                           isPlayable && isReadable ? engine::Color() : engine::Color{0.45f, 0.45f, 0.45f});
    Util::SetUILabel(object().Find("Title"), row->name);
    const auto day = DayOfEpisodes(*row);
    show("DayOfWeek", day.has_value());
    if (day) Util::SetUILabel(object().Find("DayOfWeek/Label"), Util::GetDayOfWeekString(*day));
    show("Selected", list() && list()->focusedStorybookId() == storybookId);
    show("New", owned.IsNew(storybookId));
    // Also shown when only the purchase is missing. Then Purchase appears with it, while NeedUnits
    // and Prior stay hidden. Enter and Purchase exclude each other through isOwned.
    show("Locked", !isPlayable || !isReadable);
    show("NeedUnits", isReadable && !hasHeroes);
    show("Prior", isReadable && !hasPrior);
    show("Enter", isReadable && isPlayable);
    show("Purchase", isReadable && !isOwned && hasHeroes && hasPrior);
    // An unsupported language hides the other hints and buttons, since meeting those conditions
    // wouldn't help yet.
    show("Language", !isReadable);
    Price(GoodsType{row->goodsType}, row->price).Show(object().Find("Purchase/Icon"));
    ShowProgress(isPlayable, isOwned);
    if (isPlayable && isReadable) {
        // The date written by OnStorybookEnter, or a dash when the player hasn't entered the
        // storybook on this device.
        const std::string last = engine::Stored().GetText(LastPlayedKey(storybookId), "-");
        Util::SetUILabel(object().Find("Condition"), {"최근 진행: {0}", last});
    } else if (isReadable) {
        ShowConditions(*row);
    } else {
        Util::SetUILabel(object().Find("Condition"), "현재 언어를 지원하지 않습니다.");
    }
}

void StorybookSelectListItem::ShowProgress(bool isPlayable, bool isOwned) const {
    int completed = 0;
    if (isPlayable) {
        // A playable storybook is an owned one, so the entry exists and can be dereferenced.
        const auto& storybook = (*Mine().storybooks)[m_storybookId];
        const float rates[] = {storybook->GetAchievementRate(ScenarioModeLevel::Normal),
                               storybook->GetAchievementRate(ScenarioModeLevel::Hard),
                               storybook->GetAchievementRate(ScenarioModeLevel::Classic)};
        // The marks show how many levels are finished, not which. With rates of 100, 20 and 100
        // the count is 2, and marks 1 and 2 light up.
        completed = static_cast<int>(std::ranges::count_if(rates, [](float rate) { return rate >= 100; }));
        const bool hasClassic = storybook->CanUseModeLevel(ScenarioModeLevel::Classic);
        Util::SetUILabel(object().Find("Progress"),
                         hasClassic
                             ? LocalizedText("{0} {1:0.#}% / {2} {3:0.#}% {4}\n{5} {6:0.#}% {7}", "일반",
                                             rates[0], "극한", rates[1], "달성", "무극", rates[2], "달성")
                             : LocalizedText("{0} {1:0.#}% / {2} {3:0.#}% {4}", "일반", rates[0], "극한",
                                             rates[1], "달성"));
    } else {
        // An owned storybook gets here when heroes or an earlier storybook are missing.
        Util::SetUILabel(object().Find("Progress"), isOwned ? "미진행" : "미구매");
    }
    for (int i = 1; i <= 3; ++i)
        Util::SetObjectVisible(object().Find("Complete/" + std::to_string(i)), i <= completed);
}

// Names what the player lacks for the storybook: the end of another one, or heroes.
void StorybookSelectListItem::ShowConditions(const Storybook& storybook) const {
    const MyUserData& player = Mine();
    std::string missing;
    for (const int unitId : storybook.needUnit) {
        const Unit* const unit = Rows<Unit>()[unitId];
        // Ids without a row are left out, as there is no name to show for them.
        if (!unit || player.units->HaveUnit(unitId)) continue;
        missing += (missing.empty() ? "" : ", ") + Localization::Get(unit->name);
    }
    const Storybook* const prior = RowOf(storybook.preStorybook);
    // The text is set in any case; UpdateData has already decided whether the part is visible.
    Util::SetUILabel(object().Find("Prior"), {"{0} 클리어", prior ? std::string(prior->name) : ""});
    // With no hero missing the label is emptied, which also clears the text of the cell's former
    // storybook.
    Util::SetUILabel(object().Find("Condition"),
                     missing.empty() ? LocalizedText() : LocalizedText("{0} 입수", missing));
}
