// The music of a battle or a story. Screens that show the map beforehand play it too.
#pragma once

#include "script/commands/run_memory.h"
#include "script/event_cmd_base.h"

struct EventCmd0x24 final : RecordedCmd {
    COMMAND(EventCmd0x24, 307, "PlayMusic", musicFileName)
    std::string musicFileName;  // empty: silence
    void _Apply() override;
    void _Revert() override { Play(m_before.Take()); }

private:
    static void Play(const std::string& name);
    RunMemory<std::string> m_before;
};
using MusicCmd = EventCmd0x24;
