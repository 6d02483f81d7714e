// What the book of bonds and the popup of one of them both show.
#pragma once

#include <string>
#include <vector>

#include "core/enum.h"
#include "engine/objects/object.h"

struct RelationList;

namespace RelationView {

ENUM(Progress, Locked, Doing, CompleteAble, Completed)
Progress StateOf(const RelationList& relation);
void ShowState(engine::Object* label, const RelationList& relation);

// What the player has to do before a bond can be sealed.
struct Step {
    CLASS_ENUM(Kind, Heroes, Achievement, Mission)
    Kind kind;
    int id = 0;  // of the achievement or the mission
    std::string text = {};
    int progress = 0, maximum = 1;
    bool isPaid = false;  // with goods
    bool IsDone() const { return progress >= maximum; }
};
std::vector<Step> StepsOf(const RelationList& relation);

// The children of these objects are the places that there are.
void ShowTier(engine::Object* stars, int tier);
void ShowFaces(engine::Object* faces, const RelationList& relation);  // a tap opens the hero's menu
void ShowStats(engine::Object* stats, const RelationList& relation);
void ShowPassives(engine::Object* passives, const RelationList& relation);

}  // namespace RelationView
