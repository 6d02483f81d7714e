// The small profile of a player: face, level, and the grade of the hero whose face it is.
#pragma once

#include "engine/objects/object.h"

class UserInfo;

class UserCommonProfileSmall : public engine::Component {
public:
    void UpdateUI(int faceId, int unitId, int userLev);
    void UpdateUI(const UserInfo& player);
};
