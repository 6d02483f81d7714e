// Where the player stands in a guild war, and the next step: to join, to raise a corps, to wait, or to look
// after the corps on the field.
#pragma once

#include "engine/objects/routine.h"
#include "guildwar/entities/data_tables.h"

class UIGuildWarCorpsManagement : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    void OnUpdate() override;

private:
    CLASS_ENUM(UIStatus, None, EntryCost, CorpsCreate, CorpsInfo, Respawn, MountingSiegeWeapon)
    struct Standing {
        UIStatus status = UIStatus::None;
        GuildWar::UserCorpsData* command = nullptr;
        GuildWar::CorpsData* corps = nullptr;
    };
    static Standing Find();
    void UpdateText(const Standing& standing);
    void ShowCorps(const GuildWar::CorpsData& corps);
    void ShowTimer(const char* what, std::int64_t until);

    void OnClickBattleWorldJoin();
    engine::Routine Join();
    void OnClickCreateCorps();
    void OnClickInfo();
    void OnClickPassives();
    void OnClickDismiss();
    void OnClickCameraMove();

    engine::RoutineHandle m_joining;
    float m_untilUpdate = 0;
};
