/*
 * Fills a profile tab with progress, raids, results against other players and the representative
 * heroes, all for the player given to Init. Init keeps the default_info part of the reply, because
 * ShowRecords reads it again whenever the record tab changes. For another player it also builds a
 * separate UserData, from which ShowHeroes takes the heroes; a null m_player stands for one's own
 * data in Mine(). Between these calls OnUpdate only animates the heroes that are visible.
 */
#include "ui/profile/user_default_info_ui.h"

#include "battle/deck/battle_modes.h"
#include "core/battle/random_generater.h"
#include "core/battle/scene_data_pipe.h"
#include "core/build.h"
#include "core/looks/sprites_lib.h"
#include "core/scene_util.h"
#include "core/texts/number_util.h"
#include "data/tables/rankings.h"
#include "data/tables/story.h"
#include "engine/application.h"
#include "engine/widgets/widget.h"
#include "heroes/details/panel_unit_tree_info.h"
#include "player/missions/raid_util.h"
#include "player/my_user_data.h"
#include "player/units/user_unit_groups.h"
#include "player/units/user_units.h"
#include "pvp/competition/competition_rewards.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/profile/raid_rows.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/zorvik_tab_buttons.h"
#include "world/lobby/zorvik_lobby.h"

using EnumData::BattleMode, EnumData::TierType;

COMPONENT(UserDefaultInfoUI)

void UserDefaultInfoUI::OnStarted() {
    if (auto* const strip =
            Util::GetSpecificComponent<ZorvikTabButtons>(object().Find("PVPScore/TabButtons")))
        strip->OnTabChanged.Add({this, &UserDefaultInfoUI::OnRecordTabChanged});
}

void UserDefaultInfoUI::Init(std::uint64_t uid, const Reply& profile) {
    m_info = profile.body().Nested("default_info");
    const JsonObject info(m_info);
    const bool isMine = uid == Mine().info->uid;
    // Reset first, since ShowHeroes takes a null m_player to mean one's own profile, and the tab
    // may have shown somebody else before.
    m_player = nullptr;
    if (!isMine) {
        const auto player = std::make_shared<UserData>(false);
        // Both the whole body and its default_info are read into the same object, and this must be
        // done before ShowHeroes looks up heroes in it.
        player->Deserialize(profile.body());
        player->Deserialize(info);
        m_player = player;
    }
    Util::SetUILabel(object().Find("ContentInfo/List/Info1/Value"),
                     Util::Commify(info.Get("battle_point", 0)));
    ShowProgress(info);
    ShowRaids(info);
    // A new player starts at the current records. ShowRecords is called below in any case, so the
    // rows change even if the strip is absent or already stands on its first tab.
    m_pvpTab = PvpRecordTab::Current;
    if (auto* const strip =
            Util::GetSpecificComponent<ZorvikTabButtons>(object().Find("PVPScore/TabButtons")))
        strip->SelectTab(0);
    ShowRecords();
    // The privacy setting governs only whether a click opens a hero; the heroes are shown either
    // way. A missing setting counts as 0, so another player's heroes then stay closed.
    ShowHeroes(info, isMine || profile.body().Object("privacy_open_info").Get("open_unit_info", 0) != 0);
}

// ---- Progress

void UserDefaultInfoUI::ShowProgress(const JsonObject& info) const {
    int points = 0;  // the most points that can be won on each level
    for (const Scenario& scenario : Rows<Scenario>()) {
        const Storybook* const storybook = Rows<Storybook>()[scenario.StorybookId];
        // Scenarios of storybooks that are missing or not open, and endings, do not count towards
        // the maximum, so 100% refers to what can be played here.
        if (storybook && Util::OpenedContentByCountryCode(storybook->country) &&
            EnumData::ScenarioKind{scenario.scenarioKind} != EnumData::ScenarioKind::Ending)
            points += 3;
    }
    const JsonObject stamps = info.Object("scenario_stamp"), thousand = info.Object("thousand");
    const auto percent = [&](const char* level) {
        // With 40 counted scenarios the maximum is 120 points, so 30 points give 25.0%. The test
        // for 0 avoids a division by zero when nothing is open.
        return points == 0 ? 0 : static_cast<float>(stamps.Get(level, 0)) / static_cast<float>(points) * 100;
    };
    const engine::Object* const list = object().Find("ContentInfo/List");
    if (!list) return;
    Util::SetUILabel(list->Find("Info2/Value"),
                     {"일반 {0:F1}% 극한{1:F1}%", percent("normal"), percent("hard")});
    Util::SetUILabel(list->Find("Info3/Value"),
                     {"완주 {0}회 ({1}/30단계)", thousand.Get("complete", 0), thousand.Get("best", 0)});
}

void UserDefaultInfoUI::ShowRaids(const JsonObject& info) const {
    const json::array& cleared = info.Array("raid");
    for (std::size_t i = 0; i < std::size(raidRows); ++i) {
        // The rows are named from 1 while i starts at 0, so i = 0 fills "List1". RaidType below is
        // shifted in the same way, and raidRows must keep the same order.
        engine::Object* const row = object().Find("ContentInfo/List/Info4/Raid/List" + std::to_string(i + 1));
        if (!row) continue;
        int value = 0;
        // The reply may list fewer raids than there are rows; the others keep 0, which means
        // nothing cleared.
        if (i < cleared.size()) ReadJson(cleared[i], value);
        // The value is one above the difficulty, so 1 stands for difficulty 0.
        const std::string_view difficulty = Util::GetRaidDifficultyString(value - 1);
        // Grey marks a raid that is switched off in the options of this client, whatever the shown
        // player has cleared.
        const engine::Color color = IsOpen(raidRows[i]) ? engine::Color() : engine::Color{0.5f, 0.5f, 0.5f};
        const auto face = Util::GetRaidFaceTexture(EnumData::RaidType{static_cast<int>(i) + 1});
        row->SetActive(face != nullptr);
        Util::SetUITexture(row->Find("Icon"), face);
        if (auto* const icon = Util::GetSpecificComponent<engine::Widget>(row->Find("Icon")))
            icon->SetColor(color);
        Util::SetUILabel(row->Find("Value"), color, difficulty.empty() ? "미진행" : difficulty);
        Util::SetObjectVisible(row->Find("Clear"), value > 0);
    }
}

// ---- Battles against other players

void UserDefaultInfoUI::OnRecordTabChanged(ZorvikButton& button) {
    // The button's position in the strip is converted to the enum, so the buttons must follow the
    // order of PvpRecordTab.
    m_pvpTab = PvpRecordTab{button.object().siblingIndex()};
    ShowRecords();
}

void UserDefaultInfoUI::ShowRecords() const {
    constexpr struct {
        const char* member;
        BattleMode mode;
        TierType tier;
    } records[] = {{"pvp_record", BattleMode::AnnihilationWar, TierType::Annihilation},
                   {"competition_record", BattleMode::Competition_Annihilation, TierType::Competition}};
    const engine::Object* const grid = object().Find("PVPScore/ScrollView/Grid");
    // The children of the grid are matched to the table above by position alone, so at least two
    // are needed and their order counts.
    if (!grid || grid->childCount() < static_cast<int>(std::size(records))) return;
    const bool isBest = m_pvpTab == PvpRecordTab::Best;
    int place = 0;
    for (const auto& [member, mode, tierType] : records) {
        const engine::Object* const entry = grid->Child(place++);
        const JsonObject record = JsonObject(m_info).Object(member);
        // A record or number missing from the reply becomes 0, which is shown as a dash for both
        // rank and points.
        const int rank = record.Get(isBest ? "best_rank" : "rank", 0);
        const int points = record.Get(isBest ? "best_point" : "point", 0);
        Util::SetUILabel(entry->Find("Title"), Util::GetBattleModeName(mode));
        Util::SetUILabel(entry->Find("Ranking"),
                         rank < 1 ? LocalizedText("-") : LocalizedText("{0} 위", Util::Commify(rank)));
        Util::SetUILabel(entry->Find("Point"), points < 1 ? std::string("-") : Util::Commify(points));
        // The tier follows from the points just read, so the tab of best records shows the tier
        // for the best points.
        const Tier* const tier = Util::GetTierByPoint(tierType, points);
        Util::SetUITexture(entry->Find("TierIcon"), CompetitionPictures::TierIcon(tier));
    }
}

// ---- Heroes

static void OpenUnitInfo(const std::shared_ptr<UserUnit>& hero) {
    if (TheBattle().isArenaMode())
        return PanelPopupCenterText::Show("무장전에서는 장수 정보에 진입할 수 없습니다.", 1.5f);
    // The profile can lie over a story.
    PanelUnitTreeInfo::ShowPopup(hero, {}, PanelUnitTreeInfo::UnitInfo::Info,
                                 DepthManager::instance().highestGrade());
}

// Fills the slots with the representative heroes, adds up their combat power and centres the row.
void UserDefaultInfoUI::ShowHeroes(const JsonObject& info, bool canBeOpened) {
    engine::Object* const grid = object().Find("Hero/Grid");
    if (!grid) return;
    const MyUserData& mine = Mine();
    std::vector<int> unitIds;
    const auto& group = (*mine.unitGroups)[mine.info->RepresentGroup];
    // One's own heroes come from the local group, so they reflect its present state; the reply is
    // used for another player, or if that group does not exist.
    if (!m_player && group)
        for (const auto& unit : group->unitList) unitIds.push_back(unit->unitId);
    else
        for (const json::value& unit : info.Array("represent_unit_group"))
            unitIds.push_back(JsonObject(unit).Get("u", 0));

    int power = 0, last = 0;
    for (int i = 0; i < grid->childCount(); ++i) {
        engine::Object* const slot = grid->Child(i);
        const auto& heroes = m_player ? *m_player->units : *mine.units;
        const std::shared_ptr<UserUnit> hero =
            i < std::ssize(unitIds) ? heroes.GetUserUnitFromID(unitIds[static_cast<std::size_t>(i)])
                                    : nullptr;
        // A slot is hidden if there are fewer heroes than slots, or if the hero's id is not found
        // in the player's units.
        slot->SetActive(hero != nullptr);
        if (!hero) continue;
        if (auto* const figure = slot->Get<ZorvikLobby::Unit>()) figure->UpdateUI(hero);
        // Where opening is not allowed, an empty callback still replaces the old one, so a click
        // cannot open a hero of the player shown before.
        Util::ReplaceButtonClick(slot, canBeOpened ? engine::Callback<void()>([hero] { OpenUnitInfo(hero); })
                                                   : engine::Callback<void()>());
        power += hero->combatPower();
        last = i;
    }
    // The row of heroes is centred, however few there are.
    const float middle = (grid->Child(0)->localPosition().x + grid->Child(last)->localPosition().x) / 2;
    grid->SetLocalPosition({-middle, grid->localPosition().y, 0});
    Util::SetObjectVisible(object().Find("Hero/Dim"), unitIds.empty());
    Util::SetUILabel(object().Find("Hero/Power"), Util::Commify(power));
}

// Moves one of the heroes from time to time.
void UserDefaultInfoUI::OnUpdate() {
    const engine::Object* const grid = object().Find("Hero/Grid");
    constexpr float pause = 5;
    m_idleFor += engine::Application::instance().time().delta;
    if (!grid || grid->childCount() == 0 || m_idleFor < pause) return;
    // The timer restarts before the slot is drawn, so drawing a hidden slot uses up the turn and
    // the next attempt follows after another full pause.
    m_idleFor = 0;
    const engine::Object* const slot = grid->Child(RandomGenerater::Next(grid->childCount(), true));
    if (auto* const figure = slot->IsActive() ? slot->Get<ZorvikLobby::Unit>() : nullptr)
        figure->PlayAnimation();
}
