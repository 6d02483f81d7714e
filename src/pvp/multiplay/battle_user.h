// One of the two players of a match: name and rank, the heroes, and how far the player has come.
#pragma once

#include "player/units/fair_rule.h"
#include "pvp/multiplay/battle_unit.h"
#include "pvp/multiplay/steps.h"

class UserInfo;
class UserUnitGroup;
struct UserBattleFormation;

namespace BattlePlay {

struct BattleFormationData {
    int id = 0, level = 0;  // BattleFormations id
    struct Place {
        int position, unitId;
    };
    std::vector<Place> places;

    void Read(const JsonObject& json);
    void Serialize(JsonWriter& writer) const;
    void SetBattleFormation(const UserBattleFormation& formation);
    void Add(int position, int unitId);  // a position that is taken keeps its unit
    void Clear() { *this = {}; }
    int Count() const { return static_cast<int>(places.size()); }
    int GetUnitIdByIndex(int position) const;  // 0: the position is free
    int GetIndexByUnitId(int unitId) const;    // also 0 for a unit without a position
    int GetEffectValue(EnumData::BattleFormationEffectType type) const;
};

struct BattleTech {
    int id = 0, level = 0;
    void Read(const JsonObject& json);
    void Serialize(JsonWriter& writer) const;
};

class BattleUser {
public:
    using Step = Multiplay::Step;

    BattleUser() = default;
    BattleUser(const UserInfo& player, int point, int tierGrade, int unitCount);

    std::uint64_t uid = 0;
    std::string nationName;
    int level = 0, mmr = 0, point = 0, tierGrade = 0;
    int faceUnitID = 0, skinItemID = 0;
    EnumData::CampLocation slot = EnumData::CampLocation::Left;
    Step step = Step::None;  // the last step that the player has reached
    EnumData::MultiplayBattleResult result = EnumData::MultiplayBattleResult::None;
    EnumData::MultiplayUserState multiplayUserState = EnumData::MultiplayUserState::Online;
    bool hasLeft = false;  // the player has been away for so long that the opponent wins by leaving, too
    int memberCnt = 0;     // number of people who watch the player

    std::vector<BattleUnit> pickedUnits;
    std::vector<int> bannedUnitIds;  // picked units that the opponent has banned
    BattleFormationData formation;
    std::vector<int> order;  // Units ids in the order of their turns; 0: a free place
    std::vector<BattleTech> techs;
    std::vector<int> unitRelations;  // RelationLists ids
    bool readyToBattle = false, startBattle = false;
    int lastControlTurn = 0;  // the unit turn in which the player has acted last
    FairRule fairRule;

    std::string chattingRoomId() const { return "multiplayWatch_" + std::to_string(uid); }

    // ---- The player's heroes

    // Takes the player's own heroes from a deck, held ones first.
    void SetDeckUnit(const UserUnitGroup& group);
    void EquipAnew();  // the picked heroes take what they wear now
    void ClearPickUnits() { SetPickedUnits({}); }
    void BeginAgain();  // heroes and order as before the battle
    BattleUnit* GetBattleUnit(int unitId);
    const BattleUnit* GetBattleUnit(int unitId) const {
        return const_cast<BattleUser*>(this)->GetBattleUnit(unitId);
    }
    std::shared_ptr<UserUnit> GetUserUnit(int unitId) const;
    std::shared_ptr<UserUnit> GetUserUnitBySrl(std::uint64_t srl) const;
    bool IsBanned(int unitId) const { return std::ranges::count(bannedUnitIds, unitId) > 0; }
    std::vector<std::shared_ptr<UserUnit>> battleUnits() const;  // picked heroes that weren't banned

    std::optional<int> GetEmptyOrder() const;
    void SwapOrder(int unitId, int other);

    // ---- Brawls, in which some heroes wait to take the place of others

    std::vector<int> queueUnits;  // Units ids, the next one first
    int supportUnitId = 0;
    void UnitTag(int fightingUnitId, int waitingUnitId);
    EnumData::Brawl_Unit_State GetBrawlUnitState(int unitId) const;
    int GetQueueUnitCount() const;  // number of waiting heroes who live

    // ---- As JSON. Members that a message lacks stay as they are, and invalid ones change nothing.

    void Read(const JsonObject& json);
    void ReadUnits(const JsonObject& json);
    void ReadBannedUnits(const JsonObject& json) { json.Read("bannedUnits", bannedUnitIds); }
    void ReadFormation(const JsonObject& json) { json.Read("formation", formation); }
    void ReadOrder(const JsonObject& json);
    void ReadTechs(const JsonObject& json);
    // The message for the opponent in a step, as the text of a JSON object.
    std::string Tell(Step step) const;

private:
    void SetPickedUnits(std::vector<BattleUnit> units);
    void SetBrawlUnitList();

    std::shared_ptr<UserData> m_belongings;  // the items of the player's heroes
    std::vector<int> m_orderBefore;  // the order before the first heroes changed places; empty if none did
};

}  // namespace BattlePlay
