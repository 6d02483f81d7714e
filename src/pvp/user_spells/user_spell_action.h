// A spell of a player, from its choice to its effect. Like every decision of a match it goes to the match's
// server first, and happens on all clients when it comes back.
#pragma once

#include <optional>

#include "core/singleton.h"
#include "engine/objects/callback.h"
#include "engine/objects/routine.h"
#include "pvp/user_spells/user_spells.h"

namespace BattlePlay {
struct BattleControl;
}

class UserSpellAction : public SceneSingleton<UserSpellAction> {
public:
    // ---- The player's own. Unless the spell needs nobody, the player picks units next: the status is
    // USER_SPELL.

    void Action(int spellId);
    const std::optional<SpellAim>& aim() const { return m_aim; }
    void SelectUnit(UnitData& unit);
    void ResetData();  // the player has thought better of it

    // ---- Anybody's, as the match tells. Answers what is wrong with it, or none.

    const char* Action(const BattlePlay::BattleControl& control);
    engine::Event<> applySpellCallBack;  // it has happened, and was paid

private:
    void Emit();
    engine::Routine Apply(SpellAim aim);

    std::optional<SpellAim> m_aim;
};

// Why a spell can't be cast.
namespace UserSpellError {
inline constexpr const char *ERR_SELECT_TARGET = "대상이 잘못 지정되었습니다.",
                            *ERR_SHORT_OF_CASH = "병법 COST가 부족합니다.",
                            *ERR_OTHER = "다시 시도해 주세요.";
void ShowError(const char* message);
}  // namespace UserSpellError
