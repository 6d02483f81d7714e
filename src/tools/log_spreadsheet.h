// Sends log records to a web script that appends them to a spreadsheet: so the log of a test device can be
// read from afar. The script opens a sheet for each run, and hears about the device before the first record.
#pragma once

#include <deque>

#include "core/singleton.h"
#include "tools/log_records.h"

class MLogSpreadsheetWriter : public Singleton<MLogSpreadsheetWriter> {
public:
    std::string scriptURL;  // the setting LOG_SPREADSHEET_URL, unless a test sets another
    std::string logPath = "$PROJECT_NAME/$TIME";  // path of the sheet

    void OnCreated() override;
    // Sends a record once the sheet is open. Records are dropped when it can't be opened.
    void Write(const MLogData& data);

    enum class State { NONE, INITIALIZING, READY, ERROR };
    State state() const { return m_state; }

private:
    engine::Routine Begin();
    engine::RoutineOf<bool> OpenSheet();
    engine::Routine Post(std::string text, std::string type);

    State m_state = State::NONE;
    std::string m_spreadsheetId;
    std::deque<std::string> m_waiting;
    int m_index = 0, m_sending = 0;
};
