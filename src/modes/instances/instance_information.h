// What the hall tells of the instance, or of the category, that the player has chosen there, and what he can
// do with it.
#pragma once

#include "core/texts/localized_text.h"
#include "engine/objects/object.h"
#include "modes/instances/auto_clear.h"

struct SpecialInstance;

class InstanceInformation : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    void Show(const Instance* instance);  // none for an empty page
    void Show(const SpecialInstance& category, const LocalizedText& entrance);
    // Why it can't be played now; empty while it can.
    static LocalizedText WhyClosed(const Instance& instance);
    static bool IsExpeditionOut();  // it has the provinces' instances to itself

    engine::Callback<void()> onEnter;                // the category
    engine::Callback<void(bool isFought)> onPlayed;  // goes to battle, or was cleared

private:
    void ShowGroups(bool isCategory) const;
    bool IsOpen() const;  // or tells why not
    void Fight();
    void Clear();
    void ClearAll();
    void Repeat();
    void Enter() { onEnter(); }

    const Instance* m_instance = nullptr;
};
