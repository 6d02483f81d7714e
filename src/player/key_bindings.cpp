#include "player/key_bindings.h"

std::vector<engine::Key> KeyBindingSettingDatas::GetBindKey(KeyBindId id) {
    using enum engine::Key;
    // In the order of the ids. Those that the player has chosen come with the settings.
    static constexpr engine::Key defaults[] = {
        None, Alpha1, Alpha2, Alpha3, Alpha4, Alpha5, Alpha6,    Alpha7,  Alpha8,    Alpha9,     Alpha0,
        Q,    W,      E,      R,      T,      D,      F,         Period,  Slash,     F1,         F2,
        F3,   F4,     F5,     F6,     F7,     F8,     F9,        F10,     F11,       F12,        V,
        S,    C,      L,      H,      A,      X,      BackQuote, UpArrow, DownArrow, RightArrow, LeftArrow,
        Tab,  Escape, Minus,  Plus,   Space,  B,      Return};
    static_assert(std::size(defaults) == DeclarationOf(KeyBindId()).CountMembers());
    if (id <= KeyBindId::NONE || id > KeyBindId::ENTER) return {};
    return {defaults[ToInt(id)]};
}
