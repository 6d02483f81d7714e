// The player's level and experience on a result screen: what the battle has brought runs in, level by level.
#pragma once

#include "engine/objects/object.h"

class FinishUserProfileExp : public engine::Component {
public:
    static void Describe(engine::ComponentClass&) {}

    // The state of the latest battle's experience. Celebrations wait for isComplete.
    static inline bool isComplete = true, willLevelUp = false;

    void Apply(int addUserExp);  // shows the experience as it was before the battle
    void Animate();  // runs up to the present experience; a new run takes the place of the old one

private:
    void Show(int exp, const char* maxText) const;
    void OnUserExpEffectUpdate(float gained);
    void OnUserExpEffectCompleted();

    int m_expBeforeBattle = 0, m_addUserExp = 0;
    bool m_hasShownLevelUp = false;
};
