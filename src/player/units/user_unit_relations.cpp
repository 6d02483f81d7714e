/*
 * Tracks which relations the player has bought and completed, and carries the stats of completed
 * ones over to their members. A reply is merged first, then stats are added for completed
 * relations and taken back for removed ones, with appliedStat on each relation guarding against
 * doing either twice. Progress checks compare a relation's table row with the player's own heroes
 * and missions. Marks for relations already seen are kept in the device's preferences rather than
 * in the records.
 */
#include "player/units/user_unit_relations.h"

#include "core/texts/format.h"
#include "data/tables/relations.h"
#include "engine/application.h"
#include "engine/device/preferences.h"
#include "net/http_request.h"
#include "player/missions/user_achievements.h"
#include "player/missions/user_common_missions.h"
#include "player/my_user_data.h"
#include "player/units/user_units.h"
#include "player/user_data.h"

PLAYER_PART(UserUnitRelations)

using EnumData::UnitRelationStatus;

namespace {

// The uid is part of the key, so players who share a device keep separate marks: uid 7 and
// relation 12 give "7_relation_12_new".
std::string SeenKey(int relationId) { return Format("{0}_relation_{1}_new", Mine().info->uid, relationId); }

// Adds a completed relation's stats to its members, or takes them back. Repeated calls change nothing.
void ApplyStat(UserUnitRelation& relation, bool add) {
    const UserData* const owner = UserData::Of(relation.uid);
    // Deserialize runs this over all relations after each merge, so without the appliedStat test a
    // completed relation would add its stats again with every reply.
    if (!owner || relation.status != UnitRelationStatus::Completed || relation.appliedStat == add) return;
    relation.appliedStat = add;
    const RelationList* const row = Rows<RelationList>()[relation.relationId];
    if (!row) return;
    // If the relation gives 5 atk, relationStat of each member the owner has goes up by 5, and
    // down by the same 5 when taken back. Members the owner lacks are skipped.
    for (const int unitId : row->unitId)
        if (const auto& unit = owner->units->GetUserUnitFromID(unitId))
            unit->relationStat += UserUnitRelations::StatOf(*row) * (add ? 1 : -1);
}

}  // namespace

// Pairs baseStatType and baseStatVal by position. Values are assigned, not added, so a type listed
// twice keeps its last value, and types other than the five below are ignored.
TroopStat UserUnitRelations::StatOf(const RelationList& row) {
    TroopStat stat;
    for (int i = 0; i < row.baseStatType.size(); ++i) {
        const auto at = static_cast<std::size_t>(i);
        const int value = row.baseStatVal[at];
        switch (static_cast<EnumData::StatType>(row.baseStatType[at])) {
            case EnumData::StatType::ATK:
                stat.atk = value;
                break;
            case EnumData::StatType::DEF:
                stat.def = value;
                break;
            case EnumData::StatType::INT:
                stat.inte = value;
                break;
            case EnumData::StatType::AGI:
                stat.agi = value;
                break;
            case EnumData::StatType::MOR:
                stat.mor = value;
                break;
            default:
                break;
        }
    }
    return stat;
}

// ---- Replies

void UserUnitRelation::Read(const JsonObject& json) {
    json.Read("srl", srl);
    json.Read("user_id", uid);
    json.Read("relation_id", relationId);
    status = json.Get("status", UnitRelationStatus::NotPurchased);
    favorite = json.Get("favorite", 0) != 0;
    deserializeCallback.Raise();
}

void UserUnitRelations::Deserialize(const JsonObject& myData) {
    const Changes changes = Merge(myData);
    if (!changes) return;
    for (const Pointer& relation : *this) ApplyStat(*relation, true);
    // Removed relations are no longer reached by the loop above, so the merge's list of changes is
    // the last chance to take their stats back.
    for (const Pointer& relation : changes.removed) ApplyStat(*relation, false);
    deserializeCallback.Raise();
}

// Only the id and status come from the source. Clear() drops earlier entries first, and ApplyStat
// isn't called, so appliedStat stays false on the copies.
void UserUnitRelations::CopyFrom(std::uint64_t uid, const UserUnitRelations& source) {
    Clear();
    for (const Pointer& relation : source) {
        const auto copy = std::make_shared<UserUnitRelation>();
        copy->srl = 1;
        copy->uid = uid;
        copy->relationId = relation->relationId;
        copy->status = relation->status;
        Add(copy->relationId, copy);
    }
}

// ---- Progress

bool UserUnitRelations::IsPurchased(int id) const {
    // A completed relation counts as purchased too; one without a record doesn't.
    return (*this)[id] && (*this)[id]->status != UnitRelationStatus::NotPurchased;
}
bool UserUnitRelations::IsPurchasedOnly(int id) const {
    // Completed relations are excluded here, which keeps them out of both IsDoing and
    // IsCompleteAble.
    return (*this)[id] && (*this)[id]->status == UnitRelationStatus::Purchased;
}
bool UserUnitRelations::IsCompleted(int id) const {
    return (*this)[id] && (*this)[id]->status == UnitRelationStatus::Completed;
}

// Checks the members' levels, then the story book achievement, then the missions. It looks at the
// player's own data through Mine(), even when called on another player's relations.
bool UserUnitRelations::IsCompleteMission(int id) const {
    const RelationList* const row = Rows<RelationList>()[id];
    if (!row) return false;
    // Every member must be owned and have reached unitLevel; one missing hero fails the check.
    const bool areMembersReady = std::ranges::all_of(row->unitId, [&](int unitId) {
        const auto& unit = Mine().units->GetUserUnitFromID(unitId);
        return unit && unit->realLevel() >= row->unitLevel;
    });
    if (!areMembersReady) return false;
    const MyUserData& mine = Mine();
    // Works for achievements and common missions alike. A mission without a record counts as not
    // completed.
    const auto isCompleted = [](const auto& records, int id) {
        return records[id] && records[id]->IsCompleted();
    };
    if (row->missionStoryBook > 0 && !isCompleted(*mine.achievements, row->missionStoryBook)) return false;
    for (const int id : row->mission) {
        // The first 0 ends the list: {12, 15, 0, 0} asks for missions 12 and 15 only.
        if (id == 0) break;
        if (!isCompleted(*mine.commonMissions, id)) return false;
    }
    return true;
}

std::vector<int> UserUnitRelations::IdsWith(UnitRelationStatus status) const {
    std::vector<int> ids;
    for (const Pointer& relation : *this)
        if (relation->status == status) ids.push_back(relation->relationId);
    return ids;
}
std::vector<int> UserUnitRelations::GetCompletedIdList() const {
    return IdsWith(UnitRelationStatus::Completed);
}
std::vector<int> UserUnitRelations::GetNotCompletedList() const {
    return IdsWith(UnitRelationStatus::Purchased);
}

void UserUnitRelations::SetFavorite(int id, bool favorite) {
    // Only sends the request. The local favorite flag stays as it is until Read takes a new value
    // from a reply.
    HttpRequest::Send("/relation/setFavorite", {{"relation_id", id}, {"favorite", favorite}});
}

// ---- In real-time matches

bool UserUnitRelation::IsUsableInMultiplay(const std::vector<int>& unitIds) const {
    const RelationList* const row = Rows<RelationList>()[relationId];
    if (!row) return false;
    // Counts entries of unitIds, so an id that is given twice counts twice.
    const auto hits =
        std::ranges::count_if(unitIds, [&](int unitId) { return row->unitId.Contains(unitId); });
    // Reaching one of the thresholds is enough, and 0 stands for all members. With three members
    // and thresholds {2, 0}, two heroes suffice; with {0} alone, all three are needed. No hits, or
    // no thresholds, means not usable.
    return hits > 0 && std::ranges::any_of(row->passiveUnitCount, [&](int needed) {
               return (needed == 0 ? row->unitId.size() : needed) <= hits;
           });
}
std::vector<UserUnitRelations::Pointer> UserUnitRelations::GetCompletedListInMultiplay(
    const std::vector<int>& unitIds) const {
    return Where([&](const UserUnitRelation& relation) {
        return relation.status == UnitRelationStatus::Completed && relation.IsUsableInMultiplay(unitIds);
    });
}

// ---- New relations

bool UserUnitRelations::IsNew(int id) const { return !(*this)[id] && !engine::Stored().GetBool(SeenKey(id)); }
int UserUnitRelations::NewCount() const {
    return static_cast<int>(std::ranges::count_if(Rows<RelationList>(), [this](const RelationList& row) {
        return PermanentDataUtil::IsOpenRelation(row) && IsNew(row.id);
    }));
}
// Marks only relations that are open now, so one that opens later still shows up as new.
void UserUnitRelations::ClearNewCount() {
    for (const RelationList& row : Rows<RelationList>())
        if (PermanentDataUtil::IsOpenRelation(row) && IsNew(row.id))
            engine::Stored().SetBool(SeenKey(row.id), true);
}

bool Util::IsRelationCompleteUnit(int unitId) {
    return std::ranges::any_of(PermanentDataUtil::GetRelationList(unitId), [](const RelationList* relation) {
        return Mine().unitRelations->IsCompleted(relation->id);
    });
}
