// Describes the chosen action of the selected unit, and the effect of the next tap.
#pragma once

#include "core/battle/running_battle.h"
#include "core/enums/battle.h"
#include "core/texts/localized_text.h"
#include "engine/objects/object.h"

class ActionGuideController : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    void OnStarted() override;

private:
    void UpdateActionGuideMessage(ControlStatus status);
    void UpdateGuideMessageByControlSkillId();
    void UpdateGuideMessageByControlItemId();
    void ShowGuide(int stringId);
    void ShowMessage(EnumData::ActionMessageType type, const LocalizedText& text);
    void HideAll();

    engine::Vec2 m_offsetBelowBoss;  // used where a boss's health stands in the guide's usual place
};
