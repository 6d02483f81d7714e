// Buttons that tell how long something takes or lasts.
#pragma once

#include "core/date_time.h"
#include "engine/objects/callback.h"
#include "engine/objects/object.h"

// Shows itself anew each second.
class CountdownIcon : public engine::Component {
public:
    virtual void ShowIcon() = 0;

protected:
    void OnAwake(bool awake) override;
    void SetLabel(const char* format, TimeSpan time) const;
};

// When the next free treasure box opens, or that one can be taken.
class TreasureBoxIconUI : public CountdownIcon {
public:
    void ShowIcon() override;
    static int isAvailableTreasureBox();   // how many
    engine::Callback<void()> OnAvailable;  // another one has opened

private:
    bool m_wasAvailable = true;
};

// How long the pedlar's shop is open. It is gone when that has closed, until it is shown again.
class PackManIconUI : public CountdownIcon {
public:
    static void Describe(engine::ComponentClass& type);
    void ShowIcon() override;
    static bool isAvailablePackManShop();  // … and has goods left, as far as is known

private:
    void OnClick();
};

// How long the pedlar waits for help; leads there.
class PackManHelpIconUI : public CountdownIcon {
public:
    static void Describe(engine::ComponentClass& type);
    void ShowIcon() override;

private:
    void OnClick();
};
