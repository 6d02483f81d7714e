// Hands the window's events to the input, and to the application what concerns it as a whole.
#include <SDL.h>

#include "engine/application.h"
#include "engine/device/input.h"
#include "engine/device/preferences.h"

namespace engine {
namespace {

// Three routes lead to a key: the switch for codes that need a pair of their own, then two rows of
// consecutive codes, then the characters below 128. A code that none of them takes gives
// Key::None, which TakeWindowEvents drops.
Key KeyOf(SDL_Keycode code) {
    switch (code) {
        case SDLK_KP_0:
            return Key::Keypad0;
        case SDLK_KP_PERIOD:
            return Key::KeypadPeriod;
        case SDLK_KP_DIVIDE:
            return Key::KeypadDivide;
        case SDLK_KP_MULTIPLY:
            return Key::KeypadMultiply;
        case SDLK_KP_MINUS:
            return Key::KeypadMinus;
        case SDLK_KP_PLUS:
            return Key::KeypadPlus;
        case SDLK_KP_ENTER:
            return Key::KeypadEnter;
        case SDLK_KP_EQUALS:
            return Key::KeypadEquals;
        case SDLK_EQUALS:  // most keyboards have plus on this key
            return Key::Plus;
        case SDLK_UP:
            return Key::UpArrow;
        case SDLK_DOWN:
            return Key::DownArrow;
        case SDLK_RIGHT:
            return Key::RightArrow;
        case SDLK_LEFT:
            return Key::LeftArrow;
        case SDLK_INSERT:
            return Key::Insert;
        case SDLK_HOME:
            return Key::Home;
        case SDLK_END:
            return Key::End;
        case SDLK_PAGEUP:
            return Key::PageUp;
        case SDLK_PAGEDOWN:
            return Key::PageDown;
        case SDLK_PAUSE:
            return Key::Pause;
        case SDLK_RSHIFT:
            return Key::RightShift;
        case SDLK_LSHIFT:
            return Key::LeftShift;
        case SDLK_RCTRL:
            return Key::RightControl;
        case SDLK_LCTRL:
            return Key::LeftControl;
        case SDLK_RALT:
            return Key::RightAlt;
        case SDLK_LALT:
            return Key::LeftAlt;
        // Android's back button comes as this code, so a game handles it together with Escape.
        case SDLK_AC_BACK:
            return Key::Escape;
        default:
            break;
    }
    // Carries a run of SDL codes over to a run of keys by their distance from the first, so Key
    // must list them in the same order without gaps. SDLK_F3 is two after SDLK_F1 and becomes
    // Key::F1 + 2.
    const auto inRow = [code](SDL_Keycode first, int count, Key start) -> std::optional<Key> {
        if (code < first || code >= first + count) return std::nullopt;
        return static_cast<Key>(static_cast<int>(start) + code - first);
    };
    // Only 1 to 9 are in this row: SDL puts the keypad's 0 after its 9, which is why the switch
    // handles it.
    if (const auto key = inRow(SDLK_KP_1, 9, Key::Keypad1)) return *key;
    if (const auto key = inRow(SDLK_F1, 12, Key::F1)) return *key;
    // Keys that write a character have its number here and in SDL.
    return code > 0 && code < 128 && !KeyName(static_cast<Key>(code)).empty() ? static_cast<Key>(code)
                                                                              : Key::None;
}

// An id without a window leaves both at 0, so callers need no check of their own.
Vec2 SizeOf(std::uint32_t windowId) {
    int width = 0, height = 0;
    if (SDL_Window* const window = SDL_GetWindowFromID(windowId)) SDL_GetWindowSize(window, &width, &height);
    return {static_cast<float>(width), static_cast<float>(height)};
}

// SDL counts from the window's upper edge downwards.
Vec2 PlaceOf(std::uint32_t windowId, int x, int y) {
    // In a window 600 high, y = 100 from the top becomes 500 from the bottom.
    return {static_cast<float>(x), SizeOf(windowId).y - static_cast<float>(y)};
}

// SDL gives a finger's place as fractions of the window, so y is turned over before scaling:
// (0.25, 0.25) in a window of 800 by 600 becomes (200, 450).
void TakeFinger(Input& input, const SDL_TouchFingerEvent& finger, TouchPhase phase) {
    input.PushTouch(finger.fingerId, phase, Vec2(finger.x, 1 - finger.y) * SizeOf(finger.windowID));
}

// Buttons are numbered 0 left, 1 right, 2 middle, unlike SDL, where the middle one comes before
// the right one. Further buttons are dropped.
void TakeButton(Input& input, const SDL_MouseButtonEvent& button) {
    if (button.which == SDL_TOUCH_MOUSEID) return;  // SDL also tells the finger itself
    const Vec2 place = PlaceOf(button.windowID, button.x, button.y);
    const bool down = button.type == SDL_MOUSEBUTTONDOWN;
    if (button.button == SDL_BUTTON_LEFT) input.PushMouseButton(0, down, place);
    if (button.button == SDL_BUTTON_RIGHT) input.PushMouseButton(1, down, place);
    if (button.button == SDL_BUTTON_MIDDLE) input.PushMouseButton(2, down, place);
}

// Opens and closes the keyboard where text is typed.
void OfferKeyboard(const std::optional<Rect>& area) {
    // No area means that nothing takes text now.
    if (!area) {
        if (SDL_IsTextInputActive()) SDL_StopTextInput();
        return;
    }
    SDL_Window* const window = SDL_GetKeyboardFocus();
    const float height = window ? SizeOf(SDL_GetWindowID(window)).y : 0;
    // The area is measured upwards from the lower edge, SDL's rectangle downwards from the upper
    // one. In a window 600 high, an area with y = 100 and height 40 gets its top at 600 - 100 - 40
    // = 460.
    const SDL_Rect place{static_cast<int>(area->x), static_cast<int>(height - area->y - area->height),
                         static_cast<int>(area->width), static_cast<int>(area->height)};
    // Set before text input starts, so that the system knows the place when it opens its keyboard.
    // If input is already active, only the rectangle moves.
    SDL_SetTextInputRect(&place);
    if (!SDL_IsTextInputActive()) SDL_StartTextInput();
}

}  // namespace

// Brings text input in line with what the input asks for, then empties SDL's queue, passing events
// on in the order in which they came.
void Application::TakeWindowEvents() {
    // Without the video system there is no window and no text input to ask about.
    if (!SDL_WasInit(SDL_INIT_VIDEO)) return;
    // SDL opens text input from the start, and would take the game's keys for syllables.
    if (m_offeredTextArea != m_input.textArea || m_input.textArea.has_value() != SDL_IsTextInputActive())
        OfferKeyboard(m_offeredTextArea = m_input.textArea);

    SDL_Event event;
    while (SDL_PollEvent(&event)) {
        switch (event.type) {
            case SDL_FINGERDOWN:
                TakeFinger(m_input, event.tfinger, TouchPhase::began);
                break;
            case SDL_FINGERMOTION:
                TakeFinger(m_input, event.tfinger, TouchPhase::moved);
                break;
            case SDL_FINGERUP:
                TakeFinger(m_input, event.tfinger, TouchPhase::ended);
                break;
            case SDL_MOUSEMOTION:
                // As with the buttons, moves that SDL makes up from a finger are left out, or one
                // touch would count twice.
                if (event.motion.which != SDL_TOUCH_MOUSEID)
                    m_input.PushMouseMove(PlaceOf(event.motion.windowID, event.motion.x, event.motion.y));
                break;
            case SDL_MOUSEBUTTONDOWN:
            case SDL_MOUSEBUTTONUP:
                TakeButton(m_input, event.button);
                break;
            case SDL_MOUSEWHEEL:
                // The precise value keeps fractions of a step, as touchpads send them.
                m_input.PushWheel(event.wheel.preciseY);
                break;
            case SDL_KEYDOWN:
            case SDL_KEYUP:
                // SDL repeats the down event while a key is held, and the repeats are passed on as
                // well.
                if (const Key key = KeyOf(event.key.keysym.sym); key != Key::None)
                    m_input.PushKey(key, event.type == SDL_KEYDOWN);
                break;
            // Typed text comes apart from the keys, as layouts and input methods can make one
            // character out of several keys.
            case SDL_TEXTINPUT:
                m_input.PushText(event.text.text);
                break;
            case SDL_TEXTEDITING:
                m_input.PushComposition(event.edit.text, event.edit.start);
                break;
            case SDL_WINDOWEVENT:
                // The window's content may be lost once it was covered, so drawing only what
                // changed wouldn't be enough.
                if (event.window.event == SDL_WINDOWEVENT_EXPOSED) m_graphics->DrawAnew();
                if (event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED)
                    m_stage.Tell(&Component::OnApplicationFocus, true);
                if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST)
                    m_stage.Tell(&Component::OnApplicationFocus, false);
                break;
            case SDL_APP_DIDENTERBACKGROUND:
                m_stage.Tell(&Component::OnApplicationPause, true);
                // Comes after the components were told, so that preferences they set on pausing
                // are written too. Mobile systems may end an app in the background without another
                // event.
                m_preferences->Flush();
                break;
            case SDL_APP_WILLENTERFOREGROUND:
                m_stage.Tell(&Component::OnApplicationPause, false);
                break;
            case SDL_QUIT:
                // The loop goes on after this, so events that are still queued are taken as well.
                Quit();
                break;
            default:
                break;
        }
    }
}

}  // namespace engine
