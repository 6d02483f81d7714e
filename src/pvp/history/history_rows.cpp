/*
 * Draws the rows of the history's lists and handles taps on them. BattleListItem shows a
 * HistoryRow as a heading, a town, a battle field, practice battles or the battles for a town,
 * depending on which of its fields are set. The grid reuses cells, so UpdateData must reset what a
 * former row left behind, and answers that arrive late must check that m_town is still theirs.
 * m_row and m_town carry the row on to the timer, the user info callback and OnClick. The
 * storybook cell fills its level buttons from the front and hides the rest.
 */
#include "pvp/history/history_rows.h"

#include "core/central_timer.h"
#include "core/texts/number_util.h"
#include "data/tables/battle_fields.h"
#include "data/tables/story.h"
#include "data/tables/towns.h"
#include "player/land/user_histories.h"
#include "player/land/user_towns.h"
#include "player/missions/user_storybooks.h"
#include "player/my_user_data.h"
#include "player/nation_name.h"
#include "player/user_data_set.h"
#include "pvp/history/panel_history.h"
#include "ui/navigation/go_to_scenario.h"
#include "ui/widget_util.h"
#include "world/map/world_map_controller.h"
#include "world/recon/panel_sham_battle.h"
#include "world/town/town_display.h"

COMPONENT(BattleListItem)
COMPONENT(HistoryEventStorybookInfoListItem)

void BattleListItem::Describe(engine::ComponentClass& type) {
    type.Operation("Select", &BattleListItem::OnClick);
}

void BattleListItem::UpdateData(const HistoryRow& row) {
    m_row = row;
    m_town = (*Mine().towns)[row.townId];
    // heading is a C string that must not be null; an empty one marks an ordinary row.
    const bool isHeading = *row.heading != 0;
    Util::SetObjectVisible(object().Find("Heading"), isHeading);
    Util::SetObjectVisible(object().Find("Row"), !isHeading);
    Util::SetObjectVisible(object().Find("Row/Battles"), row.battles != nullptr);
    Util::SetUILabel(object().Find("Heading"), row.heading);
    // Emptied first, since rows with battles or practice battles write no owner and would show
    // that of the cell's former row.
    Util::SetUILabel(object().Find("Row/Owner"), "");
    const auto* const panel = object().GetInParents<PanelHistory>();
    Util::SetObjectVisible(object().Find("Row/Selected"),
                           row.battles && panel && panel->IsSelected(*row.battles));
    ShowLook();
    if (m_town) ShowTown();
    if (row.battles) ShowBattles();
    if (const BattleField* const field = Rows<BattleField>()[row.battleFieldId]) {
        ShowPlace(field->state, field->npcName);
        Util::SetUILabel(object().Find("Row/Info"), {"Rank {0}", "???"});
        Util::SetUILabel(object().Find("Row/Owner"), "???");
    }
    if (row.shamBattles > 0) {
        Util::SetUILabel(object().Find("Row/Title"), "모의전");
        Util::SetUILabel(object().Find("Row/Info"), {"총 {0}회 가능", row.shamBattles});
    }
}

// Towns show their picture, battle fields and practice battles a sign.
void BattleListItem::ShowLook() const {
    // A row with battles takes the town from its first battle, so the list must hold at least one.
    // If the player has no entry for the town, the sign is shown in place of the picture.
    const int townId = m_row.battles ? m_row.battles->battles[0].townID : m_row.townId;
    const auto& town = (*Mine().towns)[townId];
    Util::SetObjectVisible(object().Find("Row/Picture"), town != nullptr);
    Util::SetObjectVisible(object().Find("Row/Sign"), town == nullptr);
    if (town) TownDisplay::ShowPicture(object().Find("Row/Picture"), *town);
    Util::SetUISprite(object().Find("Row/Sign"), m_row.shamBattles > 0 ? "Sham" : "Battlefield");
}

void BattleListItem::ShowPlace(int stateId, std::string_view name) const {
    const State* const state = Rows<State>()[stateId];
    Util::SetUILabel(object().Find("Row/Title"),
                     {"{0} / {1}", state ? std::string_view(state->name) : std::string_view(), name});
}

// ---- Another player's town. Its owner is known only until the player's match-up for it expires

void BattleListItem::ShowTown() {
    // The owner is drawn up to three times: now with what is known, again when the user info
    // arrives, and once more after the match-up has run out.
    ShowPlace(m_town->townInfo->state, m_town->townInfo->name);
    ShowOwner();
    if (m_town->owner() == 0) return;
    // By the time the answer comes, the cell may show another row. The captured town tells whether
    // this one is still on display; if not, the answer is ignored.
    UserDataSet::instance().GetUserInfoAsync(m_town->owner(), {this, [this, shown = m_town](UserInfo&) {
                                                                   if (m_town == shown) ShowOwner();
                                                               }});
    // The match-up has already run out, so there is no later change to wait for.
    if (m_town->remainSec() < 0) return;
    const engine::Callback<void()> leave{this, &BattleListItem::ShowOwner};
    // The cell uses the same callback for each town it shows. Removing the former timer keeps an
    // earlier town's expiry from redrawing this one and timers from piling up.
    CentralTimer::instance().RemoveTimer(leave);
    // One second more than the remaining time, so that the match-up has expired when ShowOwner
    // runs: 30 seconds left set the timer to 31.
    CentralTimer::instance().AddTimer(static_cast<float>(m_town->remainSec() + 1), leave, 1);
}

void BattleListItem::ShowOwner() {
    // The timer may fire after the cell has been given a row without a town.
    if (!m_town) return;
    const std::uint64_t owner = m_town->owner();
    const bool isKnown = owner != 0 && owner != Mine().info->uid && !m_town->IsMatchingExpired();
    const UserInfo* const info = isKnown ? &UserDataSet::instance().RegisterUserInfo(owner) : nullptr;
    Util::SetUILabel(object().Find("Row/Info"),
                     info ? LocalizedText("Rank {0}", info->level()) : LocalizedText("Rank {0}", "???"));
    Util::SetUILabel(object().Find("Row/Owner"),
                     {"{0}", info ? NationName(info->uid, info->nationName) : "???"});
}

// ---- Battles for a town

void BattleListItem::ShowBattles() const {
    const BattleList& battles = *m_row.battles;
    // Title and colour come from the first battle of the list, while the count, the reward mark
    // and the honor cover the whole list. An empty list must not get here.
    const BattleData& last = battles.battles[0];
    const Town* const town = Rows<Town>()[last.townID];
    // Indexed by the number of battleResult, so the order must follow BattleResultType: attack
    // won, attack lost, defence won, defence lost. A new result needs a text here too.
    constexpr const char* results[] = {"{0} 공격 성공", "{0} 공격 실패", "{0} 방어 성공", "{0} 방어 실패"};
    constexpr engine::Color won{0.62f, 0.85f, 0.44f}, lost{0.93f, 0.42f, 0.36f};
    Util::SetUILabel(object().Find("Row/Title"), last.didIWon() ? won : lost,
                     {results[ToInt(last.battleResult)], town ? std::string_view(town->name) : ""});
    Util::SetUILabel(object().Find("Row/Info"), {"총 전투 : {0} 회", std::ssize(battles.battles)});
    Util::SetObjectVisible(object().Find("Row/Battles/New"), battles.haveReward());
    Util::SetObjectVisible(object().Find("Row/Battles/Honor"), battles.honor() > 0);
    Util::SetUILabel(object().Find("Row/Battles/Honor/Label"), Util::Commify(battles.honor()));
}

// Battles are selected inside the open history; practice battles and places close it and lead
// elsewhere.
void BattleListItem::OnClick() {
    auto* const panel = object().GetInParents<PanelHistory>();
    if (m_row.battles) return panel->Select(m_row.battles);
    if (m_row.shamBattles > 0) {
        panel->ClosePanel();
        return PanelShamBattle::Show();
    }
    WorldMapController* const map = WorldMapController::instance();
    const int id = m_town ? m_row.townId : m_row.battleFieldId;
    const engine::Object* const marker = map ? map->GetTownObj(id) : nullptr;
    // Without the world map or a marker for the place there is nowhere to go, so the history stays
    // open.
    if (!marker) return;
    panel->ClosePanel();
    if (m_town)
        map->ClickTown(*marker, id);
    else
        map->ClickBattleField(*marker, id, true);
}

// ---- Storybooks

void HistoryEventStorybookInfoListItem::UpdateData(const int& storybookId) {
    const auto& storybook = (*Mine().storybooks)[storybookId];
    const Storybook* const row = storybook ? storybook->data() : nullptr;
    // An unknown storybook leaves the cell as it was.
    if (!row) return;
    Util::SetUISprite(object().Find("Cover"), row->image);
    Util::SetUILabel(object().Find("Title"), row->name);
    using enum EnumData::ScenarioModeLevel;
    // Counts the buttons in use, not the levels. If the normal level has no scenario left, hard
    // takes button 1 and classic button 2, without a gap.
    int place = 0;
    for (const auto& [level, name] : {std::pair(Normal, "일반"), {Hard, "극한"}, {Classic, "무극"}}) {
        const int scenarioId = storybook->GetFirstNotClearedScenarioId(level);
        const Scenario* const scenario = Rows<Scenario>()[scenarioId];
        if (!scenario) continue;
        engine::Object* const button = object().Find("Levels/" + std::to_string(++place));
        Util::SetObjectVisible(button, true);
        Util::SetUILabel(button->Find("Label"), {"{0} ({1})", scenario->accidentName, name});
        // Replaces the former handler, because a reused cell would otherwise also open the
        // scenario of an earlier storybook. The id and level are captured by value, as they end
        // with the loop's turn.
        Util::ReplaceButtonClick(button, [scenarioId, level] { Util::GoToScenario(scenarioId, level); });
    }
    // Goes on from the last button used and hides the others. It stops at the first number that
    // isn't found, so the prefab's buttons must be numbered from 1 without gaps.
    while (engine::Object* const unused = object().Find("Levels/" + std::to_string(++place)))
        unused->SetActive(false);
}
