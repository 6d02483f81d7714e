// A player at a glance: the face, the level, and how good the hero is who shows the face.
#pragma once

#include "engine/objects/object.h"

class UserInfo;

class UserCommonProfileSmall : public engine::Component {
public:
    void UpdateUI(int faceId, int unitId, int userLev);
    void UpdateUI(const UserInfo& player);
};
