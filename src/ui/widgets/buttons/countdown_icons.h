// Buttons with a time that runs down.
#pragma once

#include "core/date_time.h"
#include "engine/objects/callback.h"
#include "engine/objects/object.h"

// The base of these buttons, which is updated each second.
class CountdownIcon : public engine::Component {
public:
    virtual void ShowIcon() = 0;

protected:
    void OnAwake(bool awake) override;
    void SetLabel(const char* format, TimeSpan time) const;
};

// Shows when the next free treasure box opens, or that one can be taken.
class TreasureBoxIconUI : public CountdownIcon {
public:
    void ShowIcon() override;
    static int isAvailableTreasureBox();   // the number of open boxes
    engine::Callback<void()> OnAvailable;  // called when another box has opened

private:
    bool m_wasAvailable = true;
};

// Shows how long the pedlar's shop is open. The button hides itself when the shop has closed, and has to be
// shown again for the next time.
class PackManIconUI : public CountdownIcon {
public:
    static void Describe(engine::ComponentClass& type);
    void ShowIcon() override;
    static bool isAvailablePackManShop();  // also false when the shop is known to be sold out

private:
    void OnClick();
};

// Shows how long the pedlar waits for help, and leads to him.
class PackManHelpIconUI : public CountdownIcon {
public:
    static void Describe(engine::ComponentClass& type);
    void ShowIcon() override;

private:
    void OnClick();
};
