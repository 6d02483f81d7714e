// One of several buttons side by side: the one that was clicked looks pressed until another is.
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
        bool hasGradient = false;  // of its label
        engine::Color gradientTop, gradientBottom, color;
    };
    struct Looks {
        Look pressed, normal;
    };
    // At first both are as the template shows the button. Changes are seen when it is pressed or released
    // next.
    Looks& looks();

    void SetPressed() { Show(looks().pressed); }
    void SetNormal() { Show(looks().normal); }
    void SetClick();  // as if it had been tapped
    engine::Event<> OnClickCallback;

    void OnCreated() override { looks(); }

private:
    void Show(const Look& look);

    std::optional<Looks> m_looks;
};
