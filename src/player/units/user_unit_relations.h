// Relations are bonds between heroes, which the player buys and completes. A completed relation makes its
// members stronger.
#pragma once

#include "core/battle/troop_stat.h"
#include "core/enums/units.h"
#include "player/records.h"

struct RelationList;

struct UserUnitRelation {
    std::uint64_t srl = 0, uid = 0;
    int relationId = 0;  // RelationLists id
    EnumData::UnitRelationStatus status = EnumData::UnitRelationStatus::NotPurchased;
    bool favorite = false;
    bool appliedStat = false;  // the members have the relation's stats

    void Read(const JsonObject& json);
    engine::Event<> deserializeCallback;
    // Whether enough members of the relation are among the heroes of a real-time match.
    bool IsUsableInMultiplay(const std::vector<int>& unitIds) const;
};

class UserUnitRelations : public Records<UserUnitRelation, int> {
public:
    UserUnitRelations() : Records("unitRelations", "relation_id") {}
    void Deserialize(const JsonObject& myData);
    // Copies another player's relations for a battle. The copies give stats to nobody.
    void CopyFrom(std::uint64_t uid, const UserUnitRelations& source);

    bool IsPurchased(int id) const;
    bool IsDoing(int id) const { return IsPurchasedOnly(id) && !IsCompleteMission(id); }
    bool IsCompleteAble(int id) const { return IsPurchasedOnly(id) && IsCompleteMission(id); }
    bool IsCompleteMission(int id) const;  // the player has done all that the relation asks for
    bool IsCompleted(int id) const;
    std::vector<int> GetCompletedIdList() const;
    std::vector<int> GetNotCompletedList() const;  // the relations that are bought but not completed
    std::vector<Pointer> GetCompletedListInMultiplay(const std::vector<int>& unitIds) const;
    static void SetFavorite(int id, bool favorite);
    static TroopStat StatOf(const RelationList& row);  // the stats that a relation gives to its members

    // Whether the player hasn't seen the relation in the book yet.
    bool IsNew(int id) const;
    int NewCount() const;
    void ClearNewCount();  // marks all relations as seen

private:
    bool IsPurchasedOnly(int id) const;
    std::vector<int> IdsWith(EnumData::UnitRelationStatus status) const;
};

namespace Util {

bool IsRelationCompleteUnit(int unitId);  // the player has completed a relation of this hero

}  // namespace Util
