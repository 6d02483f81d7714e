/*
 * Builds the closing screen of a guild war from the war's tables, which are still in memory at
 * this point. ShowFinish fills two halves before the base class shows the screen: ShowHolder
 * compares the defender with the winner and lists the sides, while ShowDeeds sums up kills,
 * contribution and rewards. Both need the world's data, so ShowFinish calls them only when it is
 * there. The player is logged out of the war when the screen is destroyed, so the history button
 * can still read the tables until then.
 */
#include "guildwar/lobby/finish_guild_war.h"

#include "core/looks/prefabs_lib.h"
#include "core/rounding.h"
#include "data/tables/guild_war.h"
#include "engine/drawing/text.h"
#include "guild/guild_ui_mark_name.h"
#include "guildwar/backend/manager.h"
#include "guildwar/entities/names.h"
#include "guildwar/lobby/popup_guild_war_battle_history.h"
#include "guildwar/lobby/season.h"
#include "ui/cells.h"
#include "ui/reward_grid.h"
#include "ui/value_tweens.h"
#include "ui/widget_util.h"

COMPONENT(FinishGuildWar)

using GuildWar::EGuildWarGuildPositionType;
using GuildWar::GuildData;
using GuildWar::UserData;
using GuildWar::WorldData;

// The guild keeps its position as a plain number, so the enum is turned into a number for the
// comparison.
static bool IsOn(const GuildData& guild, EGuildWarGuildPositionType side) {
    return guild.position_type() == ToInt(side);
}
// Serves the large panels of the holder and the small rows of the list alike. The guild's name is
// an argument of the pattern "{0}" and not the pattern itself.
static void ShowGuild(engine::Object* panel, const GuildData& guild, bool isBig) {
    if (!panel) return;
    Util::SetUILabel(panel->Find("GuildName"), {"{0}", text::AsWritten(guild.guild_name())});
    Util::ShowGuildMark(panel->Find("Mark"), guild.emblem_sprite_index(), guild.guildwar_rank(), isBig);
}

void FinishGuildWar::Describe(engine::ComponentClass& type) {
    FinishBase::Describe(type);
    type.Operation("OnClickBtnBattleHistory", &FinishGuildWar::OnClickBtnBattleHistory);
}

void FinishGuildWar::ShowFinish() {
    // Without tables or world data both halves keep what the template shows, but the base class
    // still finishes the screen.
    if (const GuildWar::DataTables* const war = GuildWar::WarTables(); war && war->worldData()) {
        ShowHolder(*war);
        ShowDeeds(*war);
    }
    FinishBase::ShowFinish();
}

void FinishGuildWar::OnDestroyed() { GuildWar::Manager::OnLogout(); }

void FinishGuildWar::OnClickBtnBattleHistory() {
    if (const GuildWar::DataTables* const war = GuildWar::WarTables()) PopupGuildWarBattleHistory::Show(*war);
}

// Guilds of the computer count as nobody.
void FinishGuildWar::ShowHolder(const GuildWar::DataTables& war) const {
    std::vector<const GuildData*> sides;  // the defender first
    const GuildData *winner = nullptr, *defender = nullptr;
    for (const GuildData& guild : war.guildDataTables) {
        // Skipping these before the winner is looked for means that a town won by the computer
        // leaves winner null, and the screen shows Nobody.
        if (GuildWar::IsNpcGuild(guild.guild_id())) continue;
        if (guild.guild_id() == war.worldData()->victory_guild_id()) winner = &guild;
        // The first defender goes to the front, wherever it stands in the tables: attackers A and
        // B followed by defender D give D, A, B. The label of a side below relies on this same
        // pointer.
        if (!defender && IsOn(guild, EGuildWarGuildPositionType::Defender)) {
            defender = &guild;
            sides.insert(sides.begin(), &guild);
        } else if (IsOn(guild, EGuildWarGuildPositionType::Attacker)) {
            sides.push_back(&guild);
        }
    }
    // An arrow from the old holder to the new one needs two different guilds of players. If the
    // computer held the town before, only the current holder appears.
    const bool hasChanged = winner && defender && winner != defender;
    engine::Object* const previous = object().Find("Result/Previous");
    engine::Object* const current = object().Find("Result/Current");
    Util::SetObjectVisible(previous, hasChanged);
    Util::SetObjectVisible(object().Find("Result/Arrow"), hasChanged);
    Util::SetObjectVisible(current, winner);
    Util::SetObjectVisible(object().Find("Result/Nobody"), !winner);
    if (hasChanged) ShowGuild(previous, *defender, true);
    if (winner) ShowGuild(current, *winner, true);

    constexpr std::size_t most = 4;
    // Filling up adds null pointers, so a defender with one attacker gives two guilds and two dark
    // rows. It also cuts the list at four.
    sides.resize(most);  // places without a guild are dark rows
    Util::Cells rows(object().Find("Result/Guilds"),
                     PrefabsLib::GetPrefab("Prefabs/GUIPrefabs/GuildWar/ResultGuild"));
    for (const GuildData* const guild : sides) {
        engine::Object* const row = rows.Next();
        if (!row) continue;
        // Mark and Dim are set before the row is left, so that dark rows get their look too.
        Util::SetObjectVisible(row->Find("Mark"), guild);
        Util::SetObjectVisible(row->Find("Dim"), !guild);
        if (!guild) continue;
        ShowGuild(row, *guild, false);
        Util::SetUILabel(row->Find("Side"), guild == defender ? "방어(행동)" : "공격");
    }
    rows.End();

    const GuildWarTown* const town = Rows<GuildWarTown>()[war.worldData()->p_guildwar_town_id()];
    Util::SetUISprite(object().Find("Detail/TownImage"),
                      town ? GuildWar::GetTownSpriteName(town->grade) : "");
    Util::SetUILabel(object().Find("Detail/TownName"), town ? town->name : "");
}

// What everybody who has fought for the victor gets from the town.
static int RewardOfVictory(const GuildWar::DataTables& war) {
    // Relies on the caller having checked worldData().
    const WorldData& world = *war.worldData();
    const GuildWarTown* const town = Rows<GuildWarTown>()[world.p_guildwar_town_id()];
    // The grade of the reward belongs to one battle in one world, hence the key of season, battle
    // and world.
    const auto* const schedule = MyGuildWar::season().details.Find(GuildWarScheduleDetail::Key{
        world.season_key(), world.season_detail_key(), world.p_battle_world_id()});
    const bool hasWon = war.myGuild() && war.myGuild()->guild_id() == world.victory_guild_id();
    return hasWon && town && schedule ? GuildWar::RewardOfTown(*town, schedule->rewardGrade) : 0;
}

void FinishGuildWar::ShowDeeds(const GuildWar::DataTables& war) const {
    using enum GuildWar::EGuildWarUserHistory;
    // These stay 0 for a player without a guild, and the labels then count to 0.
    int guildKills = 0, guildContribution = 0, kills = 0, contribution = 0;
    if (const GuildData* const guild = war.myGuild())
        for (const UserData& user : guild->users) {
            guildKills += user.HistoryValue(TotalDestroyCorpsCount);
            guildContribution += user.contribution();
            // Compares addresses, so myUser() has to point into this same list of users; a copy
            // with equal contents would not match.
            if (&user != war.myUser()) continue;
            kills = user.HistoryValue(TotalDestroyCorpsCount);
            contribution = user.contribution();
        }
    const auto roll = [&](const char* path, int value) {
        const engine::Object* const label = object().Find(path);
        NumberLabelTween::Apply(label ? label->Get<UILabelLocalized>() : nullptr, 0, value, 1);
    };
    // Rounds down, so 2 of 3 gives 66 and the shares of a guild may add up to less than 100. A
    // total of 0 gives 0 instead of a division by zero.
    const auto share = [](int part, int whole) {
        return whole < 1 ? 0 : FloorToInt(static_cast<float>(part) / static_cast<float>(whole) * 100);
    };
    roll("Detail/Kill/Value", kills);
    roll("Detail/Kill/Share", share(kills, guildKills));
    roll("Detail/Contribution/Value", contribution);
    roll("Detail/Contribution/Share", share(contribution, guildContribution));

    std::vector<RewardInfo> rewards;
    const auto add = [&](int reward) {
        const auto infos = RewardInfo::GetRewardInfos(reward, EnumData::RewardType{}, 1);
        rewards.insert(rewards.end(), infos.begin(), infos.end());
    };
    // Someone without a user in this war gets neither reward, even if the guild has won.
    // RewardOfVictory looks at the guild alone and leaves this test to its caller.
    if (war.myUser()) {
        add(GuildWar::RewardFor(contribution));
        add(RewardOfVictory(war));
    }
    Util::SetObjectVisible(object().Find("Detail/Item/Dim"), rewards.empty());
    Util::SetObjectVisible(object().Find("Detail/Item/ByMail"), !rewards.empty());
    // Both rewards are gathered before DistinctRewards runs, so it sees them as one list.
    Util::AddRewardUI(object().Find("Detail/Item/Grid"), RewardInfo::DistinctRewards(rewards),
                      {.scale = 0.8f, .depth = 4, .showsRange = true});
}
