// A narrator's caption at the bottom of the screen, letter by letter. The next caption can continue it.
#pragma once

#include "engine/objects/object.h"
#include "engine/objects/routine.h"

class UnderDescript : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    struct Caption {
        std::string text = {};   // a key of Localization
        bool continues = false;  // the text continues the previous caption
        bool newLine = false;    // the continued text begins in a new line
        // waits for the player's tap, unless the script goes on by itself; then the box closes
        bool waiting = false;
        bool ongoing = false;  // the next caption continues this one
    };
    static engine::Routine Show(Caption caption);  // lasts until the script can go on

    void OnCreated() override;

private:
    engine::Routine Tell(Caption caption);
    engine::Routine Type(std::size_t shown);
    void OnClick() { m_isTapped = true; }
    void OnSkip(bool skip) {
        if (skip) object().Destroy();
    }

    std::string m_told;
    bool m_isTapped = false;
};
