// Before a battle against another player: where it is, and who meets whom.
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
    // Until it has gone. False for modes without opponents, which have another one.
    static bool IsFor(EnumData::BattleMode mode);
    static engine::Routine Show(EnumData::BattleMode mode);

    // One of those who meet.
    struct Player {
        std::uint64_t uid = 0;  // whose guild is shown; 0: nobody's
        std::shared_ptr<engine::Texture> face;
        LocalizedText name = {};
        int level = 0, force = 0;
        int rankBefore = 0;                    // of the annihilation war's last season; 0: none
        LocalizedText tier = {}, points = {};  // empty: the mode has none
        std::shared_ptr<engine::Texture> tierIcon = {};
        std::vector<std::shared_ptr<engine::Texture>> faces = {};  // of those who fight, where that is known
    };
    static Player Of(EnumData::BattleMode mode, const UserData& user);
    // Whoever stays unknown has neither a name nor a guild.
    static Player Of(EnumData::BattleMode mode, const BattlePlay::BattleUser& user, bool isHidden);

private:
    void SetBattleAreaInfo(EnumData::BattleMode mode);
    void SetUserInfo(EnumData::BattleMode mode);
    void ShowPlayer(const char* side, const Player& player);
};
