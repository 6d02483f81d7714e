/*
 * Keeps one key binding per action in memory and writes each change to the device's preferences at
 * once. The table of actions supplies the default keys, descriptions and editability, and its
 * index ties together the id, the slot in Bindings and the name of the preference. Bindings loads
 * everything when it is created, going through the same JSON text that it stores. The free
 * functions at the end are the way in: SetBindKey checks the id and looks for duplicates before it
 * lets Bindings store anything.
 */
#include "player/key_bindings.h"

#include "core/json.h"
#include "core/singleton.h"
#include "core/texts/format.h"
#include "engine/application.h"
#include "engine/device/preferences.h"

using engine::Key;

namespace {

struct Action {
    // The single key that the action has until the player stores another binding, and again after
    // ResetBindKeys.
    Key usual;
    const char* description;
    bool isEditable = true;
};

// The index is the KeyBindId.
constexpr Action actions[] = {
    {Key::None, "", false},
    {Key::Alpha1, "배치 장수 선택1", false},
    {Key::Alpha2, "배치 장수 선택2", false},
    {Key::Alpha3, "배치 장수 선택3", false},
    {Key::Alpha4, "배치 장수 선택4", false},
    {Key::Alpha5, "배치 장수 선택5", false},
    {Key::Alpha6, "배치 장수 선택6", false},
    {Key::Alpha7, "배치 장수 선택7", false},
    {Key::Alpha8, "배치 장수 선택8", false},
    {Key::Alpha9, "배치 장수 선택9", false},
    {Key::Alpha0, "배치 장수 선택10", false},
    {Key::Q, "협공"},
    {Key::W, "공격"},
    {Key::E, "책략"},
    {Key::R, "도구"},
    {Key::T, "대기"},
    {Key::D, "턴 종료"},
    {Key::F, "총 퇴각"},
    {Key::Period, "연출 장동"},
    {Key::Slash, "연출 건너뛰기"},
    {Key::F1, "실록"},
    {Key::F2, "거점 관리"},
    {Key::F3, "민심"},
    {Key::F4, "연합"},
    {Key::F5, "보물 제작"},
    {Key::F6, "상점"},
    {Key::F7, "관리"},
    {Key::F8, "전투"},
    {Key::F9, "사건"},
    {Key::F10, "경쟁전 상자"},
    {Key::F11, "보물 상자"},
    {Key::F12, "게임 설정"},
    {Key::V, "게임 이벤트"},
    {Key::S, "출사표"},
    {Key::C, "대화 하기"},
    {Key::L, "서신"},
    {Key::H, "도움말"},
    {Key::A, "자동 배치"},
    {Key::X, "전체 취소"},
    {Key::BackQuote, "대기실 이동"},
    {Key::UpArrow, "위"},
    {Key::DownArrow, "아래"},
    {Key::RightArrow, "오른쪽"},
    {Key::LeftArrow, "왼쪽"},
    {Key::Tab, "다음 항목"},
    {Key::Escape, "취소", false},
    {Key::Minus, "감소"},
    {Key::Plus, "증가"},
    {Key::Space, "좌물쇠"},
    {Key::B, "게시판"},
    {Key::Return, "확인", false},
};
constexpr int actionCount = static_cast<int>(std::size(actions));
// Stops the build when an id is added without a row or the other way round. It compares only the
// counts, so the order of the rows still has to be kept equal to the enum by hand.
static_assert(actionCount == DeclarationOf(KeyBindId()).CountMembers());

// Doesn't check the range, so the id must have a row in the table; IsEditable tests IsDeclared
// first for that reason.
const Action& Of(KeyBindId id) { return actions[static_cast<std::size_t>(ToInt(id))]; }
bool IsDeclared(KeyBindId id) { return id > KeyBindId::NONE && ToInt(id) < actionCount; }

// The number of the id goes into the stored name, for example KEYBOARD_11 for PINCER_ATTACK.
// Inserting or moving ids in the enum would hand players' stored bindings to other actions.
std::string PreferenceOf(KeyBindId id) { return Format("KEYBOARD_{0}", ToInt(id)); }

class Bindings : public Singleton<Bindings> {
public:
    void OnCreated() override {
        // Starts at 1, so slot 0 stays an empty binding, which Get returns for NONE and for
        // undeclared ids.
        for (int i = 1; i < actionCount; ++i) {
            const KeyBindId id{i};
            // The default is turned into JSON as well, so that stored and default bindings take
            // the same way through the parser.
            const std::string usual = KeyBindingHelper::ToJsonString({Of(id).usual});
            m_keys[static_cast<std::size_t>(i)] =
                KeyBindingHelper::ParseFromJsonString(engine::Stored().GetText(PreferenceOf(id), usual));
        }
    }
    const KeyBindData& Get(KeyBindId id) const {
        return m_keys[IsDeclared(id) ? static_cast<std::size_t>(ToInt(id)) : 0];
    }
    // Has no range check of its own: SetBindKey passes only declared ids. Memory and preferences
    // change together, so the two can't drift apart.
    void Set(KeyBindId id, const KeyBindData& binding) {
        m_keys[static_cast<std::size_t>(ToInt(id))] = binding;
        engine::Stored().SetText(PreferenceOf(id), KeyBindingHelper::ToJsonString(binding));
    }

private:
    std::array<KeyBindData, actionCount> m_keys;
};

}  // namespace

// ---- Keys

bool KeyBindingHelper::isCustomizable(Key key) {
    using enum Key;
    // Relies on the order of the enumerators in Key: letters, digits, function keys and arrows
    // must each stay in one unbroken run.
    const auto isBetween = [key](Key first, Key last) { return key >= first && key <= last; };
    constexpr Key others[] = {
        KeypadMinus, KeypadPlus, KeypadMultiply, KeypadPeriod, KeypadDivide, LeftBracket, RightBracket,
        Backslash,   Semicolon,  Quote,          Comma,        Period,       Slash,       BackQuote,
        Minus,       Plus,       Space,          Insert,       Home,         End,         PageUp,
        PageDown,    Delete,     Return,         Escape,       Backspace};
    return isBetween(F1, F12) || isBetween(Alpha0, Alpha9) || isBetween(A, Z) ||
           isBetween(Keypad0, Keypad9) || isBetween(UpArrow, LeftArrow) ||
           std::ranges::count(others, key) > 0;
}

bool KeyBindingHelper::isModifier(Key key) { return key >= Key::RightShift && key <= Key::LeftAlt; }

std::string KeyBindingHelper::ToJsonString(const KeyBindData& binding) {
    json::array names;
    for (const Key key : binding) names.emplace_back(engine::KeyName(key));
    return ToJson(json::object{{"keyCodes", std::move(names)}});
}

KeyBindData KeyBindingHelper::ParseFromJsonString(std::string_view text) {
    KeyBindData binding;
    try {
        const json::value stored = ParseJson(text);
        // Entries that aren't strings are skipped one by one, so the remaining keys of the binding
        // survive.
        for (const json::value& name : JsonObject(stored).Array("keyCodes"))
            if (const auto key = name.is_string() ? engine::KeyNamed(name.get_string()) : std::nullopt)
                binding.push_back(*key);
    } catch (const JsonError&) {  // a broken text gives an empty binding
    }
    return binding;
}

// ---- Bindings

const KeyBindData& KeyBindingSettingDatas::GetBindKey(KeyBindId id) { return Bindings::instance().Get(id); }
std::string_view KeyBindingSettingDatas::GetDescription(KeyBindId id) { return Of(id).description; }
bool KeyBindingSettingDatas::IsEditable(KeyBindId id) { return IsDeclared(id) && Of(id).isEditable; }

// Returns the lowest id with exactly these keys in the same order, so {LeftControl, Q} and {Q,
// LeftControl} count as different. An empty binding never counts as a duplicate, which lets
// several actions be without keys.
KeyBindId KeyBindingSettingDatas::CheckDuplicateKeySetting(const KeyBindData& binding) {
    for (int i = 1; i < actionCount && !binding.empty(); ++i)
        if (GetBindKey(KeyBindId{i}) == binding) return KeyBindId{i};
    return KeyBindId::NONE;
}

KeySettingError KeyBindingSettingDatas::SetBindKey(KeyBindId id, const KeyBindData& binding, bool swap) {
    if (!IsDeclared(id)) return KeySettingError::UNDEFINED_ID;
    Bindings& bindings = Bindings::instance();
    const KeyBindData former = bindings.Get(id);
    // Clearing an action that has no keys already isn't reported as EQUAL_KEY; it goes on and
    // succeeds.
    if (!binding.empty() && former == binding) return KeySettingError::EQUAL_KEY;
    if (const KeyBindId other = CheckDuplicateKeySetting(binding); other != KeyBindId::NONE) {
        if (!swap) return KeySettingError::DUPLICATE_KEY;
        // The other action gets the keys that this one gives up. With Q on action 11 and W on
        // action 12, setting W on 11 leaves Q on 12, so no binding is held twice.
        bindings.Set(other, former);
    }
    bindings.Set(id, binding);
    return KeySettingError::SUCCESS;
}

void KeyBindingSettingDatas::ResetBindKeys() {
    // The default keys all differ, so a later step can't take a key from an action that has been
    // reset already. Swapping moves a player's own keys on to actions whose turn is still to come,
    // and EQUAL_KEY just means that nothing had to change.
    for (int i = 1; i < actionCount; ++i) SetBindKey(KeyBindId{i}, {Of(KeyBindId{i}).usual}, true);
}
