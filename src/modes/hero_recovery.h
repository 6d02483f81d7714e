// Lets heroes fight again who rest after a thousand battle or a raid. The button stands in the lobby and
// where heroes are picked; the battle's mode tells what it takes.
#pragma once

#include "engine/objects/object.h"
#include "engine/objects/routine.h"

class UIThousandBattleRecoveryButton : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    void SetRecoverHandler(engine::Callback<void()> onRecover) { m_onRecover = std::move(onRecover); }
    void UpdateRecoveryCount() const;

    void OnEnabled() override { UpdateRecoveryCount(); }

private:
    void Recover();
    engine::Routine RecoverThousandBattle();
    engine::Routine RecoverRaid();
    void ShowRecovery();

    engine::Callback<void()> m_onRecover;
    engine::RoutineHandle m_request;
};
