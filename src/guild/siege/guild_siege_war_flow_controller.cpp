/*
 * Leads the guild siege from the chosen place to a sham battle or to the scene where its defence
 * is arranged. InitBattle stores the target (guild, member, place, deck number and facility), and
 * later steps work from these fields: they find the deck in the guild data, prepare the opponent,
 * bring the deck onto the map or send its arrangement to the server. InitBattle must therefore
 * come before them.
 */
#include "guild/siege/guild_siege_war_flow_controller.h"

#include "battle/deck/battle_deck.h"
#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "core/zorvik_load_indicator.h"
#include "data/tables/guild_siege.h"
#include "guild/guild_manager.h"
#include "guild/siege/guild_siege_war.h"
#include "guild/siege/guild_siege_war_defence_controller.h"
#include "guild/siege/guild_siege_war_manager.h"
#include "guild/siege/siege_slots.h"
#include "player/my_user_data.h"
#include "player/units/npc_data.h"
#include "player/user_data_util.h"

COMPONENT(GuildSiegeWarFlowController)

using EnumData::BattleMode;

GuildSiegeWarFlowController::GuildSiegeWarFlowController()
    : m_defenceController(std::make_unique<GuildSiegeWarDefenceController>()) {}
GuildSiegeWarFlowController::~GuildSiegeWarFlowController() = default;

// ---- The facility and its deck

GuildSiegeWarDefenceDeck* GuildSiegeWarFlowController::targetDefenceDeck() const {
    const auto guild = GuildDataSet::instance()[targetGuildId];
    const GuildMember* const member = guild ? guild->GetMember(targetUserId) : nullptr;
    return member ? member->GetSiegeWarDefenceDeck(controlDefenceDeckSlot) : nullptr;
}
GuildSiegeWarFacilityWars* GuildSiegeWarFlowController::targetCastle() const {
    const auto guild = GuildDataSet::instance()[targetGuildId];
    return guild ? &guild->siegeWar().facilityWars : nullptr;
}

void GuildSiegeWarFlowController::Init() {
    m_defenceController->Init();
    isNpc = false;
    deckUserId = 0;
}
void GuildSiegeWarFlowController::InitBattle(std::uint64_t guildId, std::uint64_t userId, Slot slot,
                                             int deckSlot, int facilityId) {
    Init();
    targetGuildId = guildId;
    targetUserId = userId;
    controlFacilitySlot = slot;
    controlDefenceDeckSlot = deckSlot;
    controlFacilityId = facilityId;
    // Set after Init, which resets it. deckUserId stays 0 until PrepareOpponent fills it.
    isNpc = GuildMember::IsNpcId(userId);
}

bool GuildSiegeWarFlowController::HasFallen(const GuildSiegeWarFacilityWar& place) const {
    // A negative slot turns into a huge number in the cast, so the single bound check rejects it
    // too and the place counts as standing.
    const auto slot = static_cast<std::size_t>(ToInt(place.slot));
    return testMode ? slot < testSubFacilityFall.size() && testSubFacilityFall[slot] : place.fall;
}

// ---- The deck screen

void GuildSiegeWarFlowController::SetSpawnInfoSlots() const {
    const GuildSiegeWarManager& siege = SiegeWar();
    int places = 0;
    // The first match wins: lending goes before the sham mode, and that before enlisting. With no
    // match, places stays 0 and no slots are made.
    if (TheBattle().deckIsFor == ComingBattle::For::lend) {
        places = ClientConst::GuildSiegeWarSupportNum;
    } else if (TheBattle().isGuildSiegeWarShamMode()) {
        places = GuildManager::GetMaxFacilityAtkUnitNum(controlFacilitySlot);
    } else if (TheBattle().deckIsFor == ComingBattle::For::enlist) {
        places = ClientConst::GuildSiegeWarAttackDeckUnit;
    } else if (TheBattle().isGuildSiegeWarMode() && siege.isAttackSequence()) {
        using Phase = GuildSiegeWarWar::GuildSiegeWarPhase;
        const GuildSiegeWarWar* const war = siege.GetCurrentAtkWar();
        places = war && war->phase >= Phase::Fortress ? ClientConst::GuildSiegeWarFortressAtkDeckNum
                                                      : ClientConst::GuildSiegeWarFacilityAtkDeckNum;
    }
    // Old entries are cleared, or a smaller deck would keep surplus ones. Three places give the
    // keys 0, 1 and 2, each with the same bfIndex.
    TheBattle().spawnInfos.clear();
    for (int place = 0; place < places; ++place) TheBattle().spawnInfos[place] = {.bfIndex = place};
}

engine::RoutineOf<bool> GuildSiegeWarFlowController::GotoShamBattle(int facilityId, Slot slot,
                                                                    std::uint64_t memberId,
                                                                    engine::Callback<void()> onCancel) {
    const GuildSiegeWarFacilityWar* const war = MyGuildData::instance().siegeWar().facilityWars[slot];
    const GuildSiegeTownFacility* const facility = Rows<GuildSiegeTownFacility>()[facilityId];
    if (!war || !facility) co_return false;
    // Comes before the request because it sets isNpc. The target stays stored even if a later step
    // fails and false is returned.
    InitBattle(GuildManager::myGuildId(), memberId, slot, war->GetMemberSlot(memberId), facilityId);
    const bool isOwn = memberId == Mine().info->uid;
    // Only another real member's data has to be fetched; for a computer's member or the player's
    // own deck, PrepareOpponent turns to EnemyData instead.
    if (!isNpc && !isOwn && !co_await UserDataUtil::RequestOpponentUserData(memberId)) co_return false;
    BattleDeck* const deck =
        BattleDeck::Begin({.mode = BattleMode::GuildSiegeWarSham, .battlemapID = facility->battleMapId});
    if (!deck) co_return false;
    deck->OnPickUpFinished = onCancel;
    deck->ShowPanel();
    co_return true;
}
engine::RoutineOf<Reply> GuildSiegeWarFlowController::RequestStartSiegeWarSham() const {
    return HttpRequest::SendAndWait("/guildSiegeWar/startShamBattle", {{"opponent_id", targetUserId}});
}

// ---- The battle

// A member whom the computer plays, and the player's own deck, fight as the computer's.
void GuildSiegeWarFlowController::PrepareOpponent() {
    const MyUserData& mine = Mine();
    const bool isOwn = targetUserId == mine.info->uid;
    // Another real member fights under their own id. In the other cases the enemy's id replaces
    // it, unless there is no EnemyData; then the target's id remains.
    deckUserId = targetUserId;
    if (!isNpc && !isOwn) return;
    NPCData* const enemy = EnemyData::instance();
    if (!enemy) return;
    deckUserId = enemy->info->uid;
    if (!isOwn) return;
    // The enemy gets copies of just those heroes of the player that stand in the deck. Tech is
    // copied even when no deck is found.
    if (const GuildSiegeWarDefenceDeck* const deck = targetDefenceDeck())
        for (const auto& unit : deck->unitList) enemy->CopyUnit(mine, unit->unitId);
    enemy->CopyTech(*mine.techs);
}
std::vector<UnitData*> GuildSiegeWarFlowController::ArrangeDefenceDeckForBattle() {
    const GuildSiegeWarDefenceDeck* const deck = targetDefenceDeck();
    if (!deck) return {};
    // The passives act on defenders already on the map, so the deck must be arranged first.
    std::vector<UnitData*> placed = m_defenceController->ArrangeDeck(*deck);
    m_defenceController->ApplyBattleFieldUnitPassives();
    return placed;
}

// ---- The defence

void GuildSiegeWarFlowController::GoToDefence(Slot slot, std::uint64_t memberId) {
    const GuildSiegeWarFacilityWar* const war = MyGuildData::instance().siegeWar().facilityWars[slot];
    if (!war || !war->row()) return;
    // InitBattle clears the map, so it goes before the controller is prepared. For a member who
    // doesn't defend the place, deck 1 is arranged.
    InitBattle(GuildManager::myGuildId(), memberId, slot, war->GetMemberSlot(memberId), war->facilityId);
    TheBattle().Prepare({.mode = BattleMode::GuildSiegeWarDefenceDeck});
    m_defenceController->Prepare();
    ZorvikLoadIndicator::instance().LoadScene("Recon", false);
}
engine::RoutineOf<bool> GuildSiegeWarFlowController::RequestSetDefenceUnits() {
    // user_id is the target, who need not be the player. The controller adds the arranged deck to
    // these arguments before they are moved into the request.
    RequestArguments arguments{{"user_id", targetUserId},
                               {"guild_id", GuildManager::myGuildId()},
                               {"slot", controlDefenceDeckSlot},
                               {"facility_id", controlFacilityId}};
    m_defenceController->WriteDefenseUnitDecks(arguments);
    return GuildSiegeWar::SetDefenceDeck(std::move(arguments));
}
