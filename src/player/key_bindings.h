// The keys for actions on a desktop.
#pragma once

#include <string>
#include <vector>

#include "core/enum.h"
#include "engine/device/key.h"

ENUM(KeyBindId, NONE, UNIT1, UNIT2, UNIT3, UNIT4, UNIT5, UNIT6, UNIT7, UNIT8, UNIT9, UNIT10, PINCER_ATTACK,
     NORMAL_ATTACK, USE_ABILITY, USE_ITEM, HOLD_ON, FINISH_TURN, FINISH_OVER, AUTO_TEXT, SKIP_TEXT,
     SHOW_MY_HISTORY_POPUP, SHOW_MANAGE_TOWNS_POPUP, SHOW_MANAGE_POPULARITY_POPUP, SHOW_GUILD_POPUP,
     SHOW_TREASURE_CRAFT_POPUP, SHOW_SHOP_NAVIGATOR, SHOW_MANAGE_NAVIGATOR, SHOW_BATTLE_NAVIGATOR,
     GOTO_INSTANCE_SCENE, SHOW_TIME_BOX_POPUP, SHOW_BOX_SHOP_POPUP, SHOW_GAME_SETTING_POPUP,
     SHOW_GAME_EVENT_POPUP, SHOW_SEASON_PASS_POPUP, SHOW_CHATTING_POPUP, SHOW_MAIL_POPUP, SHOW_HELP,
     AUTO_SELECT_UNIT, DESELECT_ALL_UNIT, SHOW_LOBBY_POPUP, MOVE_CURSOR_UP, MOVE_CURSOR_DOWN,
     MOVE_CURSOR_RIGHT, MOVE_CURSOR_LEFT, MOVE_TAB_RIGHT, ESCAPE, DECREASE_SLIDER_VALUE,
     INCREASE_SLIDER_VALUE, TOGGLE_LOCK_ONOFF, SHOW_NOTICE_BOARD, ENTER)

ENUM(KeySettingError, SUCCESS, DUPLICATE_KEY, EQUAL_KEY, UNDEFINED_ID)

// The keys to hold together, the main key last; empty for an action without a binding.
using KeyBindData = std::vector<engine::Key>;

namespace KeyBindingHelper {

bool isCustomizable(engine::Key key);  // the key can be the main key of a binding
bool isModifier(engine::Key key);
// The binding as it is stored: {"keyCodes":["LeftControl","Q"]}. Unknown key names are left out.
std::string ToJsonString(const KeyBindData& binding);
KeyBindData ParseFromJsonString(std::string_view text);

}  // namespace KeyBindingHelper

// The player's key bindings, which are kept on the device. Changes count at once.
namespace KeyBindingSettingDatas {

const KeyBindData& GetBindKey(KeyBindId id);
std::string_view GetDescription(KeyBindId id);
bool IsEditable(KeyBindId id);

// The action that has this binding; NONE when no action has it.
KeyBindId CheckDuplicateKeySetting(const KeyBindData& binding);
// Refuses a binding that another action has, unless swap lets the two actions exchange theirs.
KeySettingError SetBindKey(KeyBindId id, const KeyBindData& binding, bool swap);
void ResetBindKeys();

}  // namespace KeyBindingSettingDatas
