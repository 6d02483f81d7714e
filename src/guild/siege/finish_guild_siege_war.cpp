#include "guild/siege/finish_guild_siege_war.h"

#include "core/battle/scene_data_pipe.h"
#include "core/looks/sprites_lib.h"
#include "core/texts/format.h"
#include "data/tables/guild_siege.h"
#include "guild/guild_manager.h"
#include "guild/guild_ui_mark_name.h"
#include "guild/siege/guild_siege_war.h"
#include "guild/siege/guild_siege_war_defence_controller.h"
#include "guild/siege/guild_siege_war_flow_controller.h"
#include "guild/siege/guild_siege_war_manager.h"
#include "player/missions/common_missions_distribution.h"
#include "ui/widget_util.h"

COMPONENT(FinishGuildSiegeWar)

static bool IsPractice() { return TheBattle().isGuildSiegeWarShamMode(); }

void FinishGuildSiegeWar::Describe(engine::ComponentClass& type) {
    FinishBase::Describe(type);
    type.Operation("GoToGuildSiegeWar", &FinishGuildSiegeWar::GoToGuildSiegeWar);
}

void FinishGuildSiegeWar::ShowFinish() {
    FinishBase::ShowFinish();
    ShowDefender();
    Util::SetObjectVisible(object().Find("War"), !IsPractice());
    Util::SetObjectVisible(object().Find("Practice"), IsPractice());
    StartRoutine(End());
}

void FinishGuildSiegeWar::ShowDefender() const {
    const GuildSiegeWarFlowController& flow = SiegeFlow();
    const auto guild = GuildDataSet::instance()[flow.targetGuildId];
    const GuildMember* const member = guild ? guild->GetMember(flow.targetUserId) : nullptr;
    if (member) Util::SetUILabel(object().Find("Enemy/Name"), {"{0}", text::AsWritten(member->name)});
    if (auto* const mark = object().GetInChildren<GuildUIMarkName>(true); mark && guild)
        mark->ShowGuild(&guild->info);
    const GuildSiegeWarDefenceDeck* const deck = flow.targetDefenceDeck();
    if (deck && !deck->unitList.empty())
        Util::SetUITexture(object().Find("Enemy/Face"),
                           SpritesLib::GetFaceTextureByUnitId(deck->unitList[0]->unitId));
    const GuildSiegeTownFacility* const facility = Rows<GuildSiegeTownFacility>()[flow.controlFacilityId];
    if (facility) Util::SetUILabel(object().Find("Facility"), facility->name);
}

// The war in which the battle was begun. It may have ended meanwhile, and is no longer known once the season
// is over.
static const GuildSiegeWarWar* FoughtWar() { return SiegeWar().league.wars[SiegeWar().warId].get(); }
// The player's own points: others attack at the same time.
static int Points() {
    const GuildMember* const me = GuildManager::myInfo();
    return me ? me->stat.atkPoint : 0;
}
// Whoever was expelled during the battle has still won it, but hears no more of the war.
void FinishGuildSiegeWar::ShowWar(int gained, bool isMember) const {
    const GuildSiegeWarWar* const war = FoughtWar();
    GuildSiegeWarFacilityWars* const castle = SiegeFlow().targetCastle();
    const GuildSiegeWarFacilityWar* const place =
        castle ? (*castle)[SiegeFlow().controlFacilitySlot] : nullptr;
    for (const char* const row : {"War/PointsTitle", "War/Points", "War/DefendersTitle", "War/Defenders"})
        Util::SetObjectVisible(object().Find(row), war && place && isMember);
    if (!war || !place) return Util::SetUILabel(object().Find("War/Gained"), "공방전이 종료되었습니다.");
    Util::SetUILabel(object().Find("War/Gained"), {"+{0}점", gained});
    Util::SetUILabel(object().Find("War/Points"), Format("{0} : {1}", war->atkPoint, war->defPoint));
    Util::SetUILabel(object().Find("War/Defenders"),
                     place->fall ? LocalizedText("함락")
                                 : LocalizedText("{0} / {1}", place->aliveCount(), place->loadedMemberNum()));
}

engine::Routine FinishGuildSiegeWar::Report() {
    const int before = Points();
    JsonWriter defenders;
    SiegeFlow().defenceController().SerializeGuildSiegeWarResult(defenders);
    const Reply reply = co_await SiegeWar().EndBattle({{"isWin", isWin()},
                                                       {"data", PrepareBattleResult(isWin(), false, false)},
                                                       {"defenders", ParseJson(defenders.text())}});
    if (!reply.success()) co_return;  // the player knows why the battle doesn't count
    const bool isMember = reply.packet().Find("myGuildData") != nullptr;
    if (const auto guild = GuildDataSet::instance()[SiegeFlow().targetGuildId]; guild && isMember)
        co_await guild->siegeWar().GetFacilityDefenceInfo(SiegeFlow().controlFacilitySlot, true);
    ShowWar(reply.packet().Get("gained_point", Points() - before), isMember);
}

engine::Routine FinishGuildSiegeWar::End() {
    // The player goes on also when the report fails, or its reply can't be read.
    if (!IsPractice()) co_await StartRoutine(Report());
    CloseBattle();
    CommonMissionsDistribution::CheckMissions();
    co_await ShowCelebrations(0);
    SetButtonsEnable(true);
}
