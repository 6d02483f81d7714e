// A group of widgets that are drawn together, at one depth among the panels, and clipped when asked for.
#pragma once

#include "engine/widgets/widget.h"

namespace engine {

class Panel : public DrawGroup, public Fading {
public:
    static void Describe(ComponentClass& type);

    float alpha = 1;

    // The window through which its content is seen, in the panel's own axes. Code that scrolls moves the
    // object one way and the clip offset the other, so that the window stands still.
    Vec2 viewCenter;
    Vec2 viewSize{1280, 720};
    Vec2 clipOffset;
    bool clips = false;

    Rect View() const;
    std::optional<Rect> Clip() const override { return clips ? std::optional(View()) : std::nullopt; }

protected:
    void OnAwake(bool awake) override;

private:
    float opacity() const override { return alpha; }
    const Object& place() const override { return object(); }
};

}  // namespace engine
