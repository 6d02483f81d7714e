// The buttons of the guild siege, each of which opens another of its pages.
#pragma once

#include "engine/callback.h"
#include "engine/object.h"

class GuildPageButtonBase : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type) {
        type.Operation("OnClick", &GuildPageButtonBase::OnClick);
    }
    engine::Callback<void()> OnClickCallback;  // what the screen that holds it does after the page has opened

private:
    virtual void OnClickImpl() = 0;
    void OnClick() {
        OnClickImpl();
        OnClickCallback();
    }
};
