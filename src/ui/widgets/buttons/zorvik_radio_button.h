// One of several buttons side by side. The button that was clicked looks pressed until another one is
// clicked.
#pragma once

#include "engine/objects/callback.h"
#include "engine/objects/object.h"

class ZorvikRadioButton : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    struct Look {
        std::string sprite, pressedSprite;
        engine::Vec3 position;
        float height = 0;
        bool hasGradient = false;  // the label has a colour gradient
        engine::Color gradientTop, gradientBottom, color;
    };
    struct Looks {
        Look pressed, normal;
    };
    // The looks of the pressed and the normal button, both taken from the template at first. Changes are seen
    // the next time that the button is pressed or released.
    Looks& looks();

    void SetPressed() { Show(looks().pressed); }
    void SetNormal() { Show(looks().normal); }
    void SetClick();  // does the same as a tap
    engine::Event<> OnClickCallback;

    void OnCreated() override { looks(); }

private:
    void Show(const Look& look);

    std::optional<Looks> m_looks;
};
