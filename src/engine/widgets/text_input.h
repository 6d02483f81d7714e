// A field to type into. It is typed into while its object is selected, by a tap or by code.
#pragma once

#include "engine/device/key.h"
#include "engine/widgets/action_list.h"
#include "engine/widgets/label.h"

namespace engine {

struct Typing;

class TextInput : public Component {
public:
    static void Describe(ComponentClass& type);

    static TextInput* current() { return s_current; }  // the field whose change or submit is being told
    static TextInput* selected();                      // the field that is typed into

    const std::string& value() const { return m_value; }
    // Cuts a text that is too long; calls `changed` only when the value is really another one.
    void SetValue(std::string_view value);
    ActionList changed;
    ActionList submitted;  // by the return key, where that doesn't begin a new line
    void Submit();

    bool IsSelected() const { return selected() == this; }
    void SetSelected(bool selected);

    const std::string& placeholder() const { return m_placeholder; }  // shown while there is no value
    void SetPlaceholder(std::string_view text);
    Label* label() const { return m_label; }
    int characterLimit = 0;  // in UTF-16 units; 0: none
    bool isMultiLine = false;

    void OnCreated() final;
    void OnUpdate() final;
    void OnDisabled() final;

private:
    friend class Currently<TextInput>;
    class Caret;

    void OnPress(bool pressed);
    void OnSelect(bool selected);
    void Take(const Typing& typing);
    void TakeKey(Key key);
    void Paste(std::string_view text);
    void Replace(std::size_t from, std::size_t to, std::string_view text);
    void Show();
    void ShowCaret();

    static Ref<TextInput> s_current;
    std::string m_value, m_placeholder;
    Color m_placeholderColor{0.6f, 0.6f, 0.6f};
    Color m_valueColor;
    Ref<Label> m_label;
    std::size_t m_caret = 0;    // bytes of the value in front of it
    std::string m_composition;  // stands at the caret until it is settled
    int m_compositionCaret = 0;
    Ref<Caret> m_caretMark;
};

}  // namespace engine
