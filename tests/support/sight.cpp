/*
 * Turns the live object tree and the recent log into things a tester can compare from run to run.
 * Paths and screens are found by climbing the parents until the UI root or the top of the tree.
 * Warnings marks the end of the log when it is made and later reads on from that mark.
 */
#include "support/sight.h"

#include <algorithm>

#include "core/texts/localization.h"
#include "engine/objects/stage.h"
#include "engine/widgets/grid.h"
#include "engine/widgets/label.h"
#include "engine/widgets/recycling_grid.h"
#include "engine/widgets/ui_root.h"

using namespace engine;

static bool IsCell(const Object& object) {
    const Object* const parent = object.parent();
    return parent && (parent->Get<Grid>() || parent->Get<RecyclingGrid>());
}

namespace sight {

std::string PathOf(const Object& object) {
    if (!object.parent() || object.Get<UIRoot>()) return "";
    std::string name = object.name();
    // The name is cut from the mark on, so "Slot(Clone)" becomes "Slot".
    if (const std::size_t clone = name.find("(Clone)"); clone != std::string::npos) name.resize(clone);
    // A cell "Item_12" loses "2", "1" and "_" and becomes "Item"; a cell named with digits alone
    // ends up with an empty name.
    if (IsCell(object))
        while (!name.empty() && (std::isdigit(static_cast<unsigned char>(name.back())) || name.back() == '_'))
            name.pop_back();
    const std::string above = PathOf(*object.parent());
    return above.empty() ? name : above + '/' + name;
}

bool Offers(const Object& object, std::string_view operation) {
    return std::ranges::any_of(object.components(), [=](const auto& component) {
        return component->IsActive() && component->type().Offers(operation);
    });
}

const Object* ScreenOf(const Object& object) {
    const Object* screen = &object;
    while (screen->parent() && !screen->parent()->Get<UIRoot>()) screen = screen->parent();
    return screen;
}

bool IsAskedWhetherToQuit(const Stage& stage) {
    const std::string question = Localization::Get("게임을 종료하시겠습니까?");
    const auto labels = stage.FindComponents<Label>();
    return std::ranges::any_of(labels, [&](const Label* label) { return label->text() == question; });
}

// The number of the newest line, or 0 for an empty log, becomes the mark that lines() hands to
// RecentLog.
std::int64_t Warnings::Latest() {
    const std::vector<LogLine> lines = RecentLog();
    return lines.empty() ? 0 : lines.back().number;
}
std::vector<LogLine> Warnings::lines() const {
    std::vector<LogLine> lines = RecentLog(m_before);
    std::erase_if(lines, [](const LogLine& line) {
        return line.level < LogLevel::warning || line.message.find("refuses control") != std::string::npos;
    });
    return lines;
}

}  // namespace sight
