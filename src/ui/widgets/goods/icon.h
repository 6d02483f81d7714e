// The common base of the icons of items, goods, heroes, runes and skills. An icon tells its owner when it is
// touched, and the list around it can be dragged by it.
#pragma once

#include "core/texts/localized_text.h"
#include "engine/drawing/texture.h"
#include "engine/objects/callback.h"
#include "engine/objects/object.h"

// The part of an icon that takes touches: its frame, or a portrait.
class IconFrame : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    // "itembox" sets the pictures "itembox_n", "_o" (pressed), "_p" (disabled)
    void SetLook(const std::string& name);
    void SetPicture(std::string_view spriteName);  // sets one picture for all states

    // Whether the list around the icon can be dragged by it.
    bool isScrollable() const;
    void SetIsScrollable(bool isScrollable);

private:
    void SetSprites(std::string_view normal, std::string_view pressed, std::string_view disabled);
    void PassOn(const char* touch, const engine::Value& argument = {}) const;
    void OnClick() { PassOn("OnClick"); }
    void OnDoubleClick() { PassOn("OnDoubleClick"); }
    void OnSelect(bool selected) { PassOn("OnSelect", selected); }
    void OnPress(bool pressed) { PassOn("OnPress", pressed); }
};

namespace Util {

// Lights so many stars of a grid, in the colour for that number; 0 hides the grid.
void ShowStars(engine::Object* grid, int count, std::span<const engine::Rgba> colors);

// Shows a word on a badge with that picture; an empty word hides the badge.
void ShowBadge(engine::Object* badge, std::string_view spriteName, LocalizedText text);

}  // namespace Util

template <class Self>
class Icon : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type) {
        type.Operation("OnClick", &Icon::OnClick);
        type.Operation("OnDoubleClick", &Icon::OnDoubleClick);
        type.Operation("OnSelect", &Icon::OnSelect);
        type.Operation("OnPress", &Icon::OnPress);
    }

    // The handlers are only called for icons that show something.
    engine::Callback<void(Self&)> OnClickHandler, OnDoubleClickHandler, OnSelectHandler, OnPressHandler,
        OnReleaseHandler;

    virtual bool IsValid() const { return true; }
    virtual void OnClick() { Tell(OnClickHandler); }
    virtual void OnSelect(bool selected) {
        if (selected) Tell(OnSelectHandler);
    }
    virtual void OnPress(bool pressed) { Tell(pressed ? OnPressHandler : OnReleaseHandler); }

    IconFrame* frame() const { return object().template GetInChildren<IconFrame>(true); }
    bool isScrollable() const { return frame() && frame()->isScrollable(); }
    void SetIsScrollable(bool isScrollable) {
        if (IconFrame* const touched = frame()) touched->SetIsScrollable(isScrollable);
    }

private:
    void OnDoubleClick() { Tell(OnDoubleClickHandler); }
    void Tell(const engine::Callback<void(Self&)>& handler) {
        if (handler && IsValid()) handler(static_cast<Self&>(*this));
    }
};
