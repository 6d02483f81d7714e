/*
 * Turns typing into a text value and shows it in a label with a caret. OnUpdate hands each event
 * to Take while the field is selected; typed and pasted text and the keys that change the value go
 * through Replace to SetValue, which applies the limit and raises changed. Take ends with Show,
 * which puts the composition into the value at the caret and, in a selected field, calls ShowCaret
 * to measure the marks in the label. The caret is a byte offset within the value. Which field is
 * selected is asked of Pointers, not stored here.
 */
#include "engine/widgets/text_input.h"

#include "engine/application.h"
#include "engine/device/collider.h"
#include "engine/device/device.h"
#include "engine/drawing/camera.h"
#include "engine/drawing/text.h"
#include "engine/widgets/ui_root.h"

namespace engine {

// The blinking line, and another below what is being composed.
class TextInput::Caret : public Widget {
public:
    void Draw(Canvas& canvas) override {
        const Color color = shownColor();
        for (const Rect& line : underlines) canvas.Fill(line, color);
        const Time& time = Application::instance().time();
        // Counting from the last move makes the caret visible for 0.55 seconds right after each
        // one, then hidden for 0.45.
        if (std::fmod(time.sinceStart - movedAt, 1.0) < 0.55) canvas.Fill(line, color);
    }
    Rect Bounds() const override { return {}; }

    Rect line;
    std::vector<Rect> underlines;
    double movedAt = 0;
};

COMPONENT(TextInput)

Ref<TextInput> TextInput::s_current;

void TextInput::Describe(ComponentClass& type) {
    type.Field("label", &TextInput::m_label);
    type.Field("value", &TextInput::m_value);
    type.Field("placeholder", &TextInput::placeholder, &TextInput::SetPlaceholder);
    type.Field("placeholderColor", &TextInput::m_placeholderColor);
    type.Field("characterLimit", &TextInput::characterLimit);
    type.Field("isMultiLine", &TextInput::isMultiLine);
    type.Field("change", &TextInput::changed);
    type.Field("submit", &TextInput::submitted);
    type.Operation("OnPress", &TextInput::OnPress);
    type.Operation("OnSelect", &TextInput::OnSelect);
}

TextInput* TextInput::selected() {
    const Object* const object = Pointers::Current().selected();
    return object ? object->Get<TextInput>() : nullptr;
}

// Deselecting does nothing when another object is selected, so a disabled field can't take the
// selection from it.
void TextInput::SetSelected(bool selected) {
    if (selected) {
        Pointers::Current().Select(&object());
    } else if (IsSelected()) {
        Pointers::Current().Select(nullptr);
    }
}

void TextInput::OnCreated() {
    object().GetOrAdd<BoxCollider>();
    if (!m_label) m_label = object().GetInChildren<Label>(true);
    if (!m_label) return;
    // Read before Show, which may give the label the placeholder's color.
    m_valueColor = m_label->color();
    m_label->style.hasColorCodes = false;  // a player's text is no markup
    m_label->overflow = Label::Overflow::clip;
    if (!isMultiLine) m_label->style.maxLines = 1;
    Object* mark = m_label->object().Find("Caret");  // of the field that this one was copied from
    if (!mark) mark = m_label->object().CreateChild("Caret");
    m_caretMark = mark->GetOrAdd<Caret>();
    m_caretMark->SetDepth(m_label->depth() + 1);
    m_caretMark->object().SetActive(false);
    m_caret = m_value.size();
    Show();
}

void TextInput::OnDisabled() { SetSelected(false); }

// ---- The value

void TextInput::SetValue(std::string_view value) {
    std::string cut = characterLimit > 0 ? text::Substring(value, 0, characterLimit) : std::string(value);
    if (cut == m_value) return;
    const bool wasEmpty = m_value.empty();
    m_value = std::move(cut);
    // A selected field keeps its caret as far as the new length allows; Replace relies on this and
    // sets it beforehand. Otherwise it goes to the end.
    m_caret = IsSelected() && !wasEmpty ? std::min(m_caret, m_value.size()) : m_value.size();
    m_composition.clear();
    Show();
    // Listeners run last, when the value and the display are already new, and can find this field
    // through current().
    const Currently current(*this);
    changed.Raise();
}

void TextInput::SetPlaceholder(std::string_view text) {
    m_placeholder = text;
    if (object().IsActive()) Show();
}

void TextInput::Submit() {
    const Currently current(*this);
    submitted.Raise();
}

// Puts the text in place of the bytes from `from` up to `to`; an empty text deletes. With a limit
// of 8, "12345" typed after the second letter of "abcdef" is cut to "12": the value becomes
// "ab12cdef" and the caret 4.
void TextInput::Replace(std::size_t from, std::size_t to, std::string_view text) {
    const std::string old = m_value;
    std::string wanted = old.substr(0, from) + std::string(text) + old.substr(to);
    // A text that is too long loses the end of the typed part, not of the old text.
    while (characterLimit > 0 && !text.empty() && text::Length(wanted) > characterLimit) {
        // Bytes of the form 10xxxxxx continue a UTF-8 character, so a whole character is dropped
        // at a time.
        std::size_t end = text.size() - 1;
        while (end > 0 && (text[end] & 0xC0) == 0x80) --end;
        text = text.substr(0, end);
        wanted = old.substr(0, from) + std::string(text) + old.substr(to);
    }
    m_caret = from + text.size();
    SetValue(wanted);
}

// ---- Typing

void TextInput::OnSelect(bool selected) {
    m_composition.clear();
    if (m_caretMark) m_caretMark->object().SetActive(selected);
    if (!selected) Application::instance().input().textArea = std::nullopt;
    Show();
}

void TextInput::OnPress(bool pressed) {
    const Pointer* const pointer = Pointers::Current().current();
    // An empty value shows the placeholder, whose letters are no places for the caret.
    if (!pressed || !pointer || !m_label || m_value.empty()) return;
    const Vec2 place = m_label->object().placement().Undo(pointer->place).xy();
    // The label's text may also hold the composition and so be longer than the value.
    m_caret = std::min(m_label->ByteAt(place), m_value.size());
    Show();
}

void TextInput::OnUpdate() {
    // Selection is checked for each event, because a listener called for an earlier one may have
    // ended it.
    for (const Typing& typing : Application::instance().input().typing())
        if (IsSelected()) Take(typing);
}

void TextInput::Take(const Typing& typing) {
    switch (typing.kind) {
        case Typing::Kind::text:
            m_composition.clear();
            Replace(m_caret, m_caret, typing.text);
            break;
        case Typing::Kind::composition:
            m_composition = typing.text;
            m_compositionCaret = typing.cursor;
            break;
        case Typing::Kind::key:
            if (!m_composition.empty()) break;  // the key belongs to the composition
            if ((typing.withControl && typing.key == Key::V) ||
                (typing.withShift && typing.key == Key::Insert))
                Paste(GetClipboard());
            else
                TakeKey(typing.key);
            break;
    }
    Show();
}

void TextInput::Paste(std::string_view text) {
    std::u16string letters = text::ToUtf16(text);
    while (!letters.empty() && letters.back() == u'\n') letters.pop_back();  // of a copied line
    // In a single line, breaks inside the text become spaces. The step after this removes the
    // other control characters, tabs too.
    if (!isMultiLine) std::ranges::replace(letters, u'\n', u' ');
    std::erase_if(letters, [](char16_t letter) { return letter < u' ' && letter != u'\n'; });
    Replace(m_caret, m_caret, text::FromUtf16(letters));
}

void TextInput::TakeKey(Key key) {
    // Steps back to the first byte of the character before: from 3 in "aé", whose é has two bytes,
    // to 1. At 0 it stays.
    const auto before = [this](std::size_t byte) {
        while (byte > 0 && (m_value[--byte] & 0xC0) == 0x80) {
        }
        return byte;
    };
    const auto after = [this](std::size_t byte) {
        while (byte < m_value.size() && (m_value[++byte] & 0xC0) == 0x80) {
        }
        return byte;
    };
    const auto oneLine = [this](float lines) {
        if (!m_label) return m_caret;
        const Vec2 place = m_label->CaretAt(m_caret);
        // CaretAt gives the upper end of the caret, so half a line lower is the middle of its
        // line. With a line height of 20 and a caret at 100, down asks at 70 and up at 110.
        return m_label->ByteAt({place.x, place.y - (0.5f + lines) * m_label->lineHeight()});
    };
    switch (key) {
        case Key::Backspace:
            Replace(before(m_caret), m_caret, {});
            break;
        case Key::Delete:
            Replace(m_caret, after(m_caret), {});
            break;
        case Key::LeftArrow:
            m_caret = before(m_caret);
            break;
        case Key::RightArrow:
            m_caret = after(m_caret);
            break;
        case Key::UpArrow:
            m_caret = isMultiLine ? oneLine(-1) : 0;
            break;
        case Key::DownArrow:
            m_caret = isMultiLine ? oneLine(1) : m_value.size();
            break;
        case Key::Home:
            m_caret = 0;
            break;
        case Key::End:
            m_caret = m_value.size();
            break;
        case Key::Return:
        case Key::KeypadEnter:
            if (isMultiLine) {
                Replace(m_caret, m_caret, "\n");
            } else {
                Submit();
            }
            break;
        default:
            break;
    }
}

// ---- Display

void TextInput::Show() {
    if (!m_label) return;
    const bool isEmpty = m_value.empty() && m_composition.empty();
    m_label->SetColor(isEmpty ? m_placeholderColor : m_valueColor);
    // substr throws when the caret lies beyond the value, so m_caret must be brought into range
    // before this.
    m_label->SetText(isEmpty ? m_placeholder
                             : m_value.substr(0, m_caret) + m_composition + m_value.substr(m_caret));
    if (!IsSelected()) m_label->shift = {};
    if (IsSelected()) ShowCaret();
}

void TextInput::ShowCaret() {
    const float height = m_label->lineHeight();
    const Rect area = m_label->Bounds();
    std::size_t byte = m_value.empty() && m_composition.empty() ? 0 : m_caret;
    // Finds the caret within the composition: m_compositionCaret counts characters, each passed
    // with its continuation bytes, and the end of the composition is the limit. Without a
    // composition the loop doesn't run.
    for (int i = 0; i < m_compositionCaret && byte < m_caret + m_composition.size(); ++i)
        while (++byte < m_caret + m_composition.size() && (m_label->text()[byte] & 0xC0) == 0x80) {
        }

    m_label->Reveal(byte);
    const Vec2 place = m_label->CaretAt(byte);
    constexpr float width = 2;
    m_caretMark->line = {place.x, place.y - height, width, height};
    m_caretMark->movedAt = Application::instance().time().sinceStart;
    m_caretMark->SetColor(m_valueColor);

    m_caretMark->underlines.clear();
    if (!m_composition.empty()) {
        const Vec2 from = m_label->CaretAt(m_caret), to = m_label->CaretAt(m_caret + m_composition.size());
        if (from.y == to.y) {
            m_caretMark->underlines.push_back({from.x, from.y - height, to.x - from.x, width});
        } else {
            // A composition that wraps is marked from its start to the right edge, and from the
            // left edge to its end in the last line.
            m_caretMark->underlines.push_back({from.x, from.y - height, area.x + area.width - from.x, width});
            m_caretMark->underlines.push_back({area.x, to.y - height, to.x - area.x, width});
        }
    }

    const UIRoot* const root = object().GetInParents<UIRoot>();
    // The input is told where the label lies on the screen; OnSelect withdraws this when the field
    // is left.
    if (const Camera* const camera = root ? root->camera() : nullptr) {
        const Rect inScene = m_label->WorldBounds();
        const Vec2 low = camera->WorldToScreen({inScene.x, inScene.y});
        const Vec2 high = camera->WorldToScreen({inScene.x + inScene.width, inScene.y + inScene.height});
        Application::instance().input().textArea = Rect{low.x, low.y, high.x - low.x, high.y - low.y};
    }
}

}  // namespace engine
