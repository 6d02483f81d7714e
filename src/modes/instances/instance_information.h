// The panel at the right of the instances' hall: the description of the chosen instance or category, and its
// buttons.
#pragma once

#include "core/texts/localized_text.h"
#include "engine/objects/object.h"
#include "modes/instances/auto_clear.h"

struct SpecialInstance;

class InstanceInformation : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    void Show(const Instance* instance);  // none hides the panel, for an empty page
    void Show(const SpecialInstance& category, const LocalizedText& entrance);
    // The reason why the instance can't be played now; empty while it can.
    static LocalizedText WhyClosed(const Instance& instance);
    static bool IsExpeditionOut();  // heroes on an expedition keep the provinces' instances to themselves

    engine::Callback<void()> onEnter;                // the player enters the shown category
    engine::Callback<void(bool isFought)> onPlayed;  // the player goes to battle, or has cleared the instance

private:
    void ShowGroups(bool isCategory) const;
    bool IsOpen() const;  // tells the player why not
    void Fight();
    void Clear();
    void ClearAll();
    void Repeat();
    void Enter() { onEnter(); }

    const Instance* m_instance = nullptr;
};
