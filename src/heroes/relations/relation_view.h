// Parts that the book of bonds and the popup about one bond have in common.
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

// A condition for the bond's battle.
struct Step {
    CLASS_ENUM(Kind, Heroes, Achievement, Mission)
    Kind kind;
    int id = 0;  // the id of the achievement or the mission
    std::string text = {};
    std::string task = {};  // what the player has to do, where text is just a title
    int progress = 0, maximum = 1;
    bool isPaid = false;  // the step is done by giving goods
    bool IsDone() const { return progress >= maximum; }
};
std::vector<Step> StepsOf(const RelationList& relation);

// The Show functions fill the children of an object, and hide those that are left over.
void ShowTier(engine::Object* stars, int tier);
void ShowFaces(engine::Object* faces, const RelationList& relation);  // a tap on a face opens the hero's menu
void ShowStats(engine::Object* stats, const RelationList& relation);
void ShowPassives(engine::Object* passives, const RelationList& relation);

}  // namespace RelationView
