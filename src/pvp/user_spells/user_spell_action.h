// Casts the spells of players, from the choice to the effect. Like every order of a match, a spell goes to
// the match's server first, and works on all clients when it comes back.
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
    // ---- The player's own spells. If a spell needs targets, the control status becomes USER_SPELL and the
    // player picks units.

    void Action(int spellId);
    const std::optional<SpellAim>& aim() const { return m_aim; }
    void SelectUnit(UnitData& unit);
    void ResetData();  // cancels the choice of targets

    // ---- Spells that come from the match. Action returns why the spell can't be cast, or null.

    const char* Action(const BattlePlay::BattleControl& control);
    engine::Event<> applySpellCallBack;  // a spell has worked and was paid

private:
    void Emit();
    engine::Routine Apply(SpellAim aim);

    std::optional<SpellAim> m_aim;
};

// Messages that tell why a spell can't be cast.
namespace UserSpellError {
inline constexpr const char *ERR_SELECT_TARGET = "대상이 잘못 지정되었습니다.",
                            *ERR_SHORT_OF_CASH = "병법 COST가 부족합니다.",
                            *ERR_OTHER = "다시 시도해 주세요.";
void ShowError(const char* message);
}  // namespace UserSpellError
