/*
 * Groups the relations that are open in this build's country by member hero, and answers questions
 * about a hero's relations from those groups.
 */
#include "data/tables/relations.h"

#include "core/build.h"
#include "data/derived.h"
#include "engine/drawing/text.h"

bool PermanentDataUtil::IsOpenRelation(const RelationList& relation) {
    // A country text that doesn't parse as a number counts as 0.
    return Util::OpenedContentByCountryCode(text::Parse<int>(relation.country).value_or(0));
}

std::span<const RelationList* const> PermanentDataUtil::GetRelationList(int unitId) {
    static Derived byUnit([] {
        RowGroups<RelationList> groups;
        for (const RelationList& relation : Rows<RelationList>()) {
            if (!IsOpenRelation(relation)) continue;
            // Filed under each member, so a relation of three heroes is found from any of them; 0
            // is no hero.
            for (const int member : relation.unitId)
                if (member != 0) groups.Add(member, relation);
        }
        groups.SortBy(&RelationList::order);
        return groups;
    });
    return (*byUnit)[unitId];
}

bool PermanentDataUtil::IsRelationUnit(int unitId) { return !GetRelationList(unitId).empty(); }

// A relation closed in this country gives false even for its members, since it isn't grouped.
bool PermanentDataUtil::IsRelationUnit(int unitId, int relationId) {
    return std::ranges::any_of(GetRelationList(unitId),
                               [&](const RelationList* relation) { return relation->id == relationId; });
}
