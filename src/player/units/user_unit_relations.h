// Bonds between heroes, which the player buys and completes. From then on they make their members stronger.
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
    bool appliedStat = false;  // its members have what it gives them

    void Read(const JsonObject& json);
    engine::Event<> deserializeCallback;
    // Whether enough of its members are among the heroes of a real-time match.
    bool IsUsableInMultiplay(const std::vector<int>& unitIds) const;
};

class UserUnitRelations : public Records<UserUnitRelation, int> {
public:
    UserUnitRelations() : Records("unitRelations", "relation_id") {}
    void Deserialize(const JsonObject& myData);
    // The same relations as another's, for a battle. They give nothing to anybody here.
    void CopyFrom(std::uint64_t uid, const UserUnitRelations& source);

    bool IsPurchased(int id) const;
    bool IsDoing(int id) const { return IsPurchasedOnly(id) && !IsCompleteMission(id); }
    bool IsCompleteAble(int id) const { return IsPurchasedOnly(id) && IsCompleteMission(id); }
    bool IsCompleteMission(int id) const;  // the player has done all that it asks for
    bool IsCompleted(int id) const;
    std::vector<int> GetCompletedIdList() const;
    std::vector<int> GetNotCompletedList() const;  // those that were bought
    std::vector<Pointer> GetCompletedListInMultiplay(const std::vector<int>& unitIds) const;
    static void SetFavorite(int id, bool favorite);
    static TroopStat StatOf(const RelationList& row);  // what it gives its members

    // Those that the player hasn't seen in the book.
    bool IsNew(int id) const;
    int NewCount() const;
    void ClearNewCount();  // they have all been seen now

private:
    bool IsPurchasedOnly(int id) const;
    std::vector<int> IdsWith(EnumData::UnitRelationStatus status) const;
};

namespace Util {

bool IsRelationCompleteUnit(int unitId);  // the player has completed one of its bonds

}  // namespace Util
