// The commands of the player's selected corps, each on a button that also tells what keeps the corps from it.
// While the player chooses a tile, the panel tells what for.
#pragma once

#include "guildwar/entities/data_tables.h"

struct GuildWarCombatActiveFunction;

namespace GuildWar {

// The obstacle that keeps a corps from a command: the first reason that holds.
struct CommandState {
    CLASS_ENUM(Status, ShowActive, ShowLock, ShowDisturbance, ShowCoolTime, ShowActionPointLimit)
    Status status = Status::ShowActive;
    int seconds = 0;  // the rest of the disturbance or cool-down

    friend bool operator==(const CommandState&, const CommandState&) = default;
};
CommandState StateOf(const CorpsData& corps, const GuildWarCombatActiveFunction& function);
CommandState StateOf(const CorpsData& corps, const CorpsCustomFunctionData& action);

}  // namespace GuildWar

class UIGuildWarBottomButtons : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);

    void OnStarted() override;
    void OnUpdate() override;

private:
    void UpdateMainButton();
    void UpdateCommands(const GuildWar::CorpsData* corps);
    void OnClickCancel();
    void OnClickNextPlace();

    float m_untilUpdate = 0;
};
