/*
 * Judges heroes against the current picks in SceneDataPipe and the player's records, and keeps no
 * state of its own. WhyNot asks one rule after another and returns the first refusal as a text,
 * while CanPick decides by battle mode how lists show the hero. Neither calls the other, though
 * they share the helpers for cost and the brawl's leader, so a new rule may have to go into both.
 * The missions are judged by trying out the troop with and without a hero.
 */
#include "battle/deck/deck_rules.h"

#include "battle/deck/battle_modes.h"
#include "battle/field/battle_missions.h"
#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "data/tables/missions.h"
#include "player/land/user_battle_fields.h"
#include "player/land/user_defense_decks.h"
#include "player/land/user_towns.h"
#include "player/my_user_data.h"
#include "player/units/unit_picks.h"
#include "player/units/user_units.h"
#include "pvp/battlefield/battle_field_defence_controller.h"
#include "pvp/competition/competition_manager.h"
#include "world/map/world_map_control_flow.h"

using EnumData::BattleMode;

static bool IsPicked(const UserUnit& hero) { return TheBattle().IsPicked(Util::GetPickSrl(hero)); }
// A picked hero passes at once, because the sum already contains that cost. For others the limit
// itself is still allowed: with a limit of 20 and picks worth 17, a hero of cost 3 passes and one
// of cost 4 doesn't.
static bool IsAffordable(const UserUnit& hero) {
    return IsPicked(hero) ||
           TheBattle().GetPickedUnitCosts() + hero.unitConsumptionCost() <= Mine().maxUnitCost();
}

// Whether a brawl's last place must go to a hero who can command it, since nobody does yet.
static bool LacksBrawlLeader() {
    // With two or more places free a leader can still follow, so anybody may be picked. After that
    // the answer depends on whether someone stands at the place competitionBrawlSupportBFIndex.
    return TheBattle().isCompetitionBrawlMode() && TheBattle().GetRemainedSlotCount() <= 1 &&
           !TheBattle().GetPickedUnitID(ClientConst::competitionBrawlSupportBFIndex);
}
static bool CanLeadBrawl(const UserUnit& hero) { return Competition().IsInBrawlRotationJobType(hero.id); }

static LocalizedText WhyNotInStory(const UserUnit& hero) {
    if (TheBattle().IsForcePickByScenario(hero.id)) return "필수 출진 장수는 변경할 수 없습니다.";
    if (TheBattle().IsBannedByScenario(hero.id)) return "이번 전투에 출진할 수 없는 장수입니다.";
    using enum BattleMode;
    if (TheBattle().IsInMode({Scenario, Tutorial, Relation}) && TheBattle().CheckDeadUnit(hero.id))
        return "사망한 장수는 출진 할 수 없습니다.";
    return {};
}

// Mayors stay in their towns, and so do heroes who defend another town.
static LocalizedText WhyNotInDefence(const UserUnit& hero) {
    const MyUserData& mine = Mine();
    const int here = ActingTownId();
    const auto isMine = [&](int townId) {
        const auto& town = (*mine.towns)[townId];
        return town && town->IsOwnTerritory();
    };
    // The checks below apply only while the player holds the acting town.
    if (!TheBattle().isDefenseDeckMode() || !isMine(here)) return {};
    if (TheBattle().IsDefenseTownMayor(hero.id)) return "태수는 반드시 방어에 참여해야 합니다.";
    const auto& defender = (*mine.defenseDecks)[hero.id];
    // An entry for a town that the player no longer holds doesn't bind the hero.
    if (!defender || defender->townID == here || !isMine(defender->townID)) return {};
    const auto& town = (*mine.towns)[defender->townID];
    // A mayor must first be replaced in the other town, while an ordinary defender is only
    // reported as placed there; hence two texts with the same two arguments.
    return {town->mayorUnitId == hero.id
                ? "'{0}'은(는) '{1}'의 태수입니다.\n태수를 교체한 후 배치할 수 있습니다."
                : "'{0}'은(는) 이미 '{1}'에 배치되어 있습니다.",
            hero.localizedName(), town->localizedTownName()};
}

static LocalizedText WhyNotInMode(const UserUnit& hero) {
    if (!TheBattle().IsUsedInMode(hero)) return {};
    if (TheBattle().isGuildWarMode()) return "해당 장수는 이미 사용중인 장수입니다.";
    if (!TheBattle().IsInMode({BattleMode::BattleField, BattleMode::BattleFieldDefenseDeck}))
        return "이미 출진했던 장수는 출진할 수 없습니다.";
    // The hero is known to be in use by now. If no attack group has the hero, the text names the
    // defence.
    return Mine().battleFieldAttackGroups->IsAttackGroup(hero.id)
               ? "격전지 점령에 사용된 장수는 선택할 수 없습니다."
               : "격전지 방어 부대에 사용된 장수는 선택할 수 없습니다.";
}

LocalizedText DeckRules::WhyNoRoom(const UserUnit& hero) {
    if (TheBattle().GetEmptySlot() || IsPicked(hero)) return {};
    return TheBattle().isDefenseDeckMode()
               ? "더는 배치할 수 없습니다. 다른 장수를 배치 취소시킨 뒤 부대를 선택하세요."
               : "더는 출진할 수 없습니다. 다른 장수를 출진 취소시킨 뒤 부대를 선택하세요.";
}

LocalizedText DeckRules::WhyNot(const UserUnit& hero, bool isStoredDeck) {
    // The order decides which text the player sees when several rules speak against a hero: story
    // first, then defence, then earlier use in the mode. An empty text means that the rule has no
    // objection.
    for (const auto& refusal : {WhyNotInStory, WhyNotInDefence, WhyNotInMode})
        if (LocalizedText why = refusal(hero); !why.IsEmpty()) return why;
    // For a stored deck the brawl's leader isn't asked for either.
    if (isStoredDeck) return {};
    if (LacksBrawlLeader() && !IsPicked(hero) && !CanLeadBrawl(hero))
        return "해당 장수는 지휘 부대로 선택할 수 없습니다.";
    // A limit on the whole deck doesn't refuse single picks here.
    if (Util::GetBudget() == Util::Budget::ofPicks && !IsAffordable(hero))
        return "Cost가 부족하여 장수를 선택할 수 없습니다.";
    return WhyNoRoom(hero);
}

bool DeckRules::CanPick(const UserUnit& hero) {
    const bool hasPlace = TheBattle().GetRemainedSlotCount() > 0 || IsPicked(hero);
    // Modes differ in what they ask for: a free place, unspent heroes, cost, or nothing at all. A
    // mode without a case of its own falls to the default, which looks at cost alone.
    switch (TheBattle().battleMode()) {
        using enum BattleMode;
        case Scenario:
        case Relation:
            return true;
        case GuildWar:
            return !TheBattle().IsUsedInMode(hero);
        case ThousandBattle:
        case Raid:
        case BattleField:
        case GuildSiegeWar:
        case GuildSiegeWarSham:
        case WorldBoss:
            return hasPlace && !TheBattle().IsUsedInMode(hero);
        case BattleFieldDefenseDeck:
        case GuildSiegeWarDefenceDeck:
            // While there is no controller for the field's defence, nobody is ruled out.
            return !FieldDefence() || FieldDefence()->WhyNotPick(hero.id).IsEmpty();
        case AnnihilationWar:
        case Competition_Annihilation:
            return hasPlace && IsAffordable(hero);
        case Competition_Brawl:
            return IsAffordable(hero) && (!LacksBrawlLeader() || CanLeadBrawl(hero));
        default:
            return IsAffordable(hero);
    }
}

bool DeckRules::HasBudget() { return Util::GetBudget() != Util::Budget::none; }
bool DeckRules::IsTooTired(const UserUnit& hero) { return !Util::DoNotUseEnergy() && !hero.isEnoughEnergy(); }

// ---- Missions about who is sent

std::vector<DeckRules::TroopMission> DeckRules::GetTroopMissions() {
    const std::vector<UserUnit*> troop = TheBattle().GetPickedUserUnits();
    std::vector<TroopMission> missions;
    // IsKeptBy gives no value for some missions; those are left out, so the list holds just the
    // ones that could be judged by the troop.
    for (const int id : UserData::GetMissionIds())
        if (const Mission* const row = Rows<Mission>()[id])
            if (const auto isKept = BattleMission::IsKeptBy(troop, *row)) missions.push_back({row, *isKept});
    return missions;
}
bool DeckRules::WouldBreakMission(const UserUnit& hero) {
    using enum EnumData::BattleMissionType;
    if (Mine().GetMissionGrade() >= ClientConst::MAX_MISSION_SEAL) return false;  // all seals are won
    std::vector<const UserUnit*> troop{&hero};
    std::ranges::copy(TheBattle().GetPickedUserUnits(), std::back_inserter(troop));
    // Compares the missions as the picks leave them with the same missions once the hero has
    // joined. One that the picks already fail isn't blamed on the hero.
    return std::ranges::any_of(GetTroopMissions(), [&](const TroopMission& mission) {
        const bool isAboutHeroes = mission.row->mission == ToInt(EntryCount) ||
                                   mission.row->mission == ToInt(LessCost) ||
                                   mission.row->mission == ToInt(ExcludeJob);
        return isAboutHeroes && mission.isKept && !*BattleMission::IsKeptBy(troop, *mission.row);
    });
}
