/*
 * Shows what a player's nation has achieved on one page and its progress through the stories on
 * another. Init stores the player and marks both pages as not loaded, so it has to run before
 * Open. Open shows the current page if its data is there and otherwise starts Load, which waits
 * for the answer, fills the widgets and calls Open again to reveal them. TogglePage goes through
 * Open too. A page is requested only while its flag in m_isLoaded is false.
 */
#include "ui/profile/user_nation_info_ui.h"

#include <cmath>

#include "core/build.h"
#include "core/game_time.h"
#include "core/looks/prefabs_lib.h"
#include "core/scene_util.h"
#include "data/tables/battle_fields.h"
#include "data/tables/story.h"
#include "data/tables/towns.h"
#include "engine/widgets/grid.h"
#include "engine/widgets/widget.h"
#include "net/server_time.h"
#include "player/contests/user_arenas.h"
#include "player/missions/raid_util.h"
#include "ui/construction.h"
#include "ui/profile/raid_rows.h"
#include "ui/widget_util.h"

COMPONENT(UserNationInfoUI)

void UserNationInfoUI::Describe(engine::ComponentClass& type) {
    type.Operation("TogglePage", &UserNationInfoUI::TogglePage);
}

void UserNationInfoUI::Init(std::uint64_t uid, const Reply&) {
    m_uid = uid;
    m_infoType = InfoType::Nation;
    // Clearing both flags hides the old player's pages at the next Open and has them requested
    // again.
    m_isLoaded = {};
    // ShowStories only appends rows, so the previous player's have to go here. The nation page
    // needs no such step, since ShowNation writes to fixed labels.
    if (engine::Object* const stories = object().Find("Scenario/ScrollView/Scroll View/Grid"))
        Extensions::DeleteChild(*stories);
}

void UserNationInfoUI::TogglePage() {
    m_infoType = m_infoType == InfoType::Nation ? InfoType::Story : InfoType::Nation;
    Open();
}

void UserNationInfoUI::Open() {
    // The page is also the index of its flag: false is 0 for Nation, true is 1 for Story.
    const bool isStory = m_infoType == InfoType::Story,
               isLoaded = m_isLoaded[static_cast<std::size_t>(isStory)];
    // Each page is hidden until its answer is there, since it may still show another player.
    Util::SetObjectVisible(object().Find("Basic"), !isStory && isLoaded);
    Util::SetObjectVisible(object().Find("Scenario"), isStory && isLoaded);
    Util::SetUILabel(object().Find("BtnToggle/Label"), isStory ? "기본 기록" : "연의 기록");
    Util::SetObjectVisible(object().Find("BtnToggle/Right"), !isStory);
    Util::SetObjectVisible(object().Find("BtnToggle/Left"), isStory);
    // A failed request leaves the flag false, so opening the page again is also the retry.
    if (!isLoaded) StartRoutine(Load(m_infoType));
}

// Fetches one page and fills it. The page is a parameter rather than read from m_infoType, because
// the player may toggle while the request is under way; an answer for the page that is not shown
// is still kept.
engine::Routine UserNationInfoUI::Load(InfoType page) {
    // Init may give the tab another player during the wait; this copy tells whether the answer
    // still belongs to the one shown.
    const std::uint64_t uid = m_uid;
    const bool isStory = page == InfoType::Story;
    const Reply reply = co_await HttpRequest::SendAndWait(
        isStory ? "/user/getUserStorybookInfo" : "/user/getUserNationInfo", {{"search_user_id", uid}});
    bool& isLoaded = m_isLoaded[static_cast<std::size_t>(isStory)];
    // Toggling away and back before the answer starts a second request for the same page. The flag
    // is therefore tested after the wait, or the story rows would be added twice.
    if (!reply.success() || uid != m_uid || isLoaded) co_return;
    const json::value info = reply.body().Nested(isStory ? "storybook_info" : "nation_info");
    if (!info.is_object()) co_return;
    // Has to be set before Open runs below, which would otherwise keep the page hidden and send
    // the request again.
    isLoaded = true;
    isStory ? ShowStories(info) : ShowNation(info);
    if (object().IsActive()) Open();
}

// ---- The nation: what its record lacks is "-"

void UserNationInfoUI::ShowNation(const JsonObject& nation) const {
    const engine::Object* const list = object().Find("Basic/List0");
    if (!list) return;
    const DateTime told = nation.Object("user").Get("reg_date", DateTime::MinValue),
                   founded = Util::GetGMTTime(told), now = Util::GetGMTTime(ServerTime::Now());
    // Counts calendar days with the founding day as day 1: founded on the 1st and seen on the 3rd
    // gives 2 + 1 = 3. A current time before the founding also gives 1.
    const int days =
        now < founded ? 1 : static_cast<int>(std::lround((now.date() - founded.date()).totalDays())) + 1;
    Util::SetUILabel(list->Find("Info1/Value"),
                     told == DateTime::MinValue
                         ? LocalizedText("-")
                         : LocalizedText("{0}일 ({1}년 {2}월 {3}일 생성)", days, founded.year(),
                                         founded.month(), founded.day()));
    Util::SetUILabel(list->Find("Info2/Value"),
                     {"{0}/{1}개 점유", nation.Get("town_cnt", 0), Rows<Town>().size()});
    const JsonObject thousand = nation.Object("thousand"), arena = nation.Object("arena");
    // Without a complete run the label shows the best gate reached; from the first complete run on
    // it shows only the number of runs.
    const int complete = thousand.Get("complete", 0);
    Util::SetUILabel(list->Find("Info3/Value1"), !nation.Find("thousand") ? LocalizedText("-")
                                                 : complete < 1
                                                     ? LocalizedText("{0}관문", thousand.Get("best", 0))
                                                     : LocalizedText("완주 {0}회", complete));
    int label = Rows<BattleField>().size();  // the last field stands in the first column
    for (const BattleField& field : Rows<BattleField>()) {
        const JsonObject held = nation.Object("battlefield").Object(std::to_string(field.id));
        // With four fields, the first table row fills Name4 and Value4, and the last one Name1 and
        // Value1.
        const std::string column = std::to_string(label--);
        Util::SetUILabel(list->Find("Info4/Name" + column), field.npcName);
        Util::SetUILabel(list->Find("Info4/Value" + column),
                         {"점령 {0}회 방어 {1}회", held.Get("conquer", 0), held.Get("complete_def", 0)});
    }
    ShowRaids(nation);
    const int last = UserArenaLevels::maxLevel();
    Util::SetUILabel(list->Find("Info6/Value"), {"{0} / {1} 경기", arena.Get("level", 0), last});
    // The total allows three stamps for each level: 20 levels would give 60.
    Util::SetUILabel(list->Find("Info6/Stamp"), {"{0} / {1} 인장", arena.Get("stamp", 0), 3 * last});
    Util::SetUILabel(list->Find("Info6/AllClear"), {"{0}회", arena.Get("clear", 0)});
}

// Gives "-" when the raid is closed or the answer lacks its records, a fixed text for "no record"
// when the difficulty has no name, and otherwise the name.
static LocalizedText DifficultyOf(int difficulty, bool isOpen) {
    const std::string_view text = Util::GetRaidDifficultyString(difficulty);
    return !isOpen ? "-" : text.empty() ? "공략 기록 없음" : text;
}

void UserNationInfoUI::ShowRaids(const JsonObject& nation) const {
    const engine::Object* const list = object().Find("Basic/List0/Info5");
    if (!list) return;
    const json::array &raids = nation.Array("raid"), &awakened = nation.Array("raid_awaken");
    // Row i uses Icon and Value i + 1 for the normal raid and Value i + 5 for the awakened one, so
    // row 0 fills Value1 and Value5. This numbering has room for four rows; a fifth would write
    // its normal result into Value5.
    for (std::size_t i = 0; i < std::size(raidRows); ++i) {
        const bool isOpen = IsOpen(raidRows[i]);
        const bool isAwakenedOpen =
            isOpen && UserOptions::instance().raidAwakenEnable && nation.Find("raid_awaken");
        // Normal raids count difficulties from 1, so 1 becomes difficulty 0 below. A 0 or a
        // missing entry becomes -1, the same value that an awakened raid without a record gets.
        int cleared = 0;
        if (i < raids.size()) ReadJson(raids[i], cleared);
        engine::Object* const icon = list->Find("Icon" + std::to_string(i + 1));
        Util::SetUITexture(icon, Util::GetRaidFaceTexture(EnumData::RaidType{static_cast<int>(i) + 1}));
        if (auto* const face = Util::GetSpecificComponent<engine::Widget>(icon))
            face->SetColor(isOpen ? engine::Color() : engine::Color{0.5f, 0.5f, 0.5f});
        Util::SetUILabel(list->Find("Value" + std::to_string(i + 1)),
                         DifficultyOf(cleared - 1, isOpen && nation.Find("raid")));
        const JsonObject awake = i < awakened.size() ? JsonObject(awakened[i]) : JsonObject();
        const engine::Object* const value = list->Find("Value" + std::to_string(i + 5));
        if (!value) continue;
        Util::SetUILabel(list->Find("Value" + std::to_string(i + 5)),
                         DifficultyOf(awake.Get("difficulty", -1), isAwakenedOpen));
        Util::SetUILabel(value->Find("Damaged"),
                         isAwakenedOpen ? LocalizedText("피해량 {0}", awake.Get("damage", std::int64_t{0}))
                                        : LocalizedText("-"));
    }
}

// ---- The stories

void UserNationInfoUI::ShowStories(const JsonObject& stories) const {
    engine::Object* const grid = object().Find("Scenario/ScrollView/Scroll View/Grid");
    if (!grid) return;
    for (const Storybook& storybook : Rows<Storybook>()) {
        const json::value* const told = stories.Object("storybook").Find(std::to_string(storybook.id));
        if (!told || !Util::OpenedContentByCountryCode(storybook.country)) continue;
        const auto* const scenarios = PermanentDataUtil::GetScenarioListInStorybook(storybook.id);
        // Endings are left out, so they do not lower the percentage. A storybook without a
        // scenario list counts as 0.
        const auto played = !scenarios ? 0 : std::ranges::count_if(*scenarios, [](const Scenario* scenario) {
            return EnumData::ScenarioKind{scenario->scenarioKind} != EnumData::ScenarioKind::Ending;
        });
        // Each scenario is worth three stamps: 12 stamps in 10 scenarios give 12 / 30 * 100 =
        // 40.0%. With no scenarios the share is 0, which avoids a division by zero.
        const auto percent = [&](const char* level) {
            const int stamps = JsonObject(*told).Get(level, 0);
            return played == 0 ? 0 : static_cast<float>(stamps) / static_cast<float>(3 * played) * 100;
        };
        const engine::Object* const row = Util::InstantiateOn(PrefabsLib::userInfoStorybookListItem(), grid);
        if (!row) return;
        Util::SetUILabel(row->Find("Name"), storybook.name);
        Util::SetUILabel(row->Find("State"),
                         {"일반 {0:F1}% 극한 {1:F1}%", percent("normal"), percent("hard")});
        Util::SetUISprite(row->Find("ScenarioThumb"), storybook.image);
    }
    if (auto* const rows = grid->Get<engine::Grid>()) rows->Reposition();
}
