/*
 * Cuts a text into rows and cells without copying the whole of it: m_rest is a view that shrinks
 * from the front, so the text must outlive the reader. Read asks TakeLine for a line, and for more
 * while a quoted cell is still open.
 */
#include "core/texts/csv.h"

#include "engine/drawing/text.h"

CsvReader::CsvReader(std::string_view text) : m_rest(text) {
    if (m_rest.starts_with("\xEF\xBB\xBF")) m_rest.remove_prefix(3);
}

bool CsvReader::TakeLine(std::string& line, bool isContinued) {
    if (!isContinued) {
        while (!m_rest.empty() && static_cast<unsigned char>(m_rest.front()) < 32) m_rest.remove_prefix(1);
    }
    if (m_rest.empty()) return false;
    const std::size_t end = std::min(m_rest.find_first_of("\n\r\v"), m_rest.size());
    // Taken as one break, or a quoted cell would gain an empty line.
    const bool isPair = m_rest.substr(end).starts_with("\r\n");
    line = text::Replace(m_rest.substr(0, end), "\\n", "\n");
    if (!isContinued) line = text::Replace(text::Replace(line, "\\r", "\r"), "\\v", "\v");
    m_rest.remove_prefix(std::min(end + (isPair ? 2 : 1), m_rest.size()));
    return true;
}

bool CsvReader::Read(std::vector<std::string>& cells) {
    std::string line;
    if (!TakeLine(line, false)) return false;
    cells.clear();
    // The end itself counts as a start, so "a," gives two cells, the second one empty.
    for (std::size_t at = 0; at <= line.size();) {
        std::string& cell = cells.emplace_back();
        if (at == line.size() || line[at] != '"') {
            const std::size_t end = std::min(line.find(',', at), line.size());
            cell = line.substr(at, end - at);
            at = end + 1;
            continue;
        }
        for (++at;; ++at) {
            for (; at >= line.size(); at = 0) {
                // The text ended inside the quotes: the row is kept as far as it got.
                if (!TakeLine(line, true)) return true;
                cell += '\n';
            }
            if (line[at] == '\\' && line.compare(at + 1, 1, "\"") == 0) {
                ++at;
            } else if (line[at] == '"') {
                if (line.compare(at + 1, 1, "\"") != 0) break;
                ++at;
            }
            cell += line[at];
        }
        // Whatever stands between the closing quote and the next comma is dropped.
        at = std::min(line.find(',', at), line.size()) + 1;
    }
    return true;
}
