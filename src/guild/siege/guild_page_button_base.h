// The buttons of the guild siege, each of which opens another of its pages.
#pragma once

#include "engine/objects/callback.h"
#include "engine/objects/object.h"

class GuildPageButtonBase : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type) {
        type.Operation("OpenPage", &GuildPageButtonBase::OnClick);  // buttons have an OnClick of their own
    }
    // Tells the button's screen that the page has opened.
    engine::Callback<void()> OnClickCallback;

private:
    virtual void OnClickImpl() = 0;
    void OnClick() {
        OnClickImpl();
        OnClickCallback();
    }
};
