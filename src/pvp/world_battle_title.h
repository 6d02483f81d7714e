// The title before a battle against another player: the place, and both players.
#pragma once

#include <memory>
#include <vector>

#include "core/enums/battle.h"
#include "core/texts/localized_text.h"
#include "engine/drawing/texture.h"
#include "engine/objects/object.h"
#include "engine/objects/routine.h"

namespace BattlePlay {
class BattleUser;
}
class UserData;

class WorldBattleTitle : public engine::Component {
public:
    static void Describe(engine::ComponentClass&) {}
    // IsFor is false for modes without another player, which have a title of their own. Show ends when the
    // title has disappeared.
    static bool IsFor(EnumData::BattleMode mode);
    static engine::Routine Show(EnumData::BattleMode mode);

    // A player's part of the title.
    struct Player {
        std::uint64_t uid = 0;  // the player's guild is shown; 0: none
        std::shared_ptr<engine::Texture> face;
        LocalizedText name = {};
        int level = 0, force = 0;
        int rankBefore = 0;                    // place in the last season of the annihilation war; 0: none
        LocalizedText tier = {}, points = {};  // empty in modes without them
        std::shared_ptr<engine::Texture> tierIcon = {};
        std::vector<std::shared_ptr<engine::Texture>> faces = {};  // the heroes who fight, if they are known
    };
    static Player Of(EnumData::BattleMode mode, const UserData& user);
    // With isHidden the player's name and guild aren't shown.
    static Player Of(EnumData::BattleMode mode, const BattlePlay::BattleUser& user, bool isHidden);

private:
    void SetBattleAreaInfo(EnumData::BattleMode mode);
    void SetUserInfo(EnumData::BattleMode mode);
    void ShowPlayer(const char* side, const Player& player);
    void TakeRoomOfFaces();
};
