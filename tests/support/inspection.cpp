/*
 * Finds faults in a screen by measuring its widgets instead of looking at a picture. Inspect sends
 * the screen through two passes, one for labels and one for buttons, which add lines of text to
 * the same list; an empty list means that nothing was found. Both passes turn the areas of widgets
 * into screen coordinates with OnScreen before they compare them with the edges or with each
 * other. Whatever lies in a clipping panel is spared the checks of place, but not those of size.
 */
#include "support/inspection.h"

#include <algorithm>
#include <cstdlib>
#include <filesystem>

#include "core/texts/localization.h"
#include "engine/device/collider.h"
#include "engine/drawing/camera.h"
#include "engine/drawing/text.h"
#include "engine/widgets/button.h"
#include "engine/widgets/label.h"
#include "engine/widgets/panel.h"
#include "engine/widgets/text_input.h"
#include "engine/widgets/ui_root.h"
#include "support/sight.h"
#include "support/test_application.h"

using namespace engine;
using namespace sight;

namespace {

std::string Short(std::string text) {
    // Keeps each fault on one line.
    std::ranges::replace(text, '\n', ' ');
    if (text.size() > 60) text = text.substr(0, 60) + "…";
    return '"' + text + '"';
}

// Begins with the object itself and goes up to the root, so a clipping panel at any height counts.
bool IsClipped(const Object& object) {
    for (const Object* each = &object; each; each = each->parent())
        if (const auto* const panel = each->Get<Panel>(); panel && panel->clips) return true;
    return false;
}

// Figures are numbers such as a level on a portrait or a count on an icon.
bool IsFigure(std::string_view text) {
    // The capitals are there for LV and MAX: "LV.12" is a figure, "Lv.12" is not, since a small v
    // isn't listed. An empty text would count as one too.
    return text.find_first_not_of("0123456789 \n.,:+-~/%xLVMAX") == std::string_view::npos;
}

// The area that a label's letters cover; the label itself counts its whole width.
Rect LettersOf(const Label& label) {
    Rect area = label.PrintedArea();
    TextStyle style = label.style;
    style.width = 0;
    TextLayout line;
    line.Set(label.text(), style);
    const float rest = area.width - line.size().x;
    // The text set on one line fills the area or is wider, as when it wraps, so the whole area
    // counts.
    if (rest <= 0) return area;
    area.width -= rest;
    // Moves the area to where the letters stand. With 200 units at x 10 and letters 80 wide, rest
    // is 120: x stays 10 on the left, becomes 130 on the right and 70 in the centre.
    area.x += label.align() == TextAlign::left ? 0 : label.align() == TextAlign::right ? rest : rest / 2;
    return area;
}

bool LeavesLettersOut(const Label& label) {
    // Only a clamped label is checked. Its text is laid out again at the same width without the
    // limit on lines, and it has lost some if that is higher than what is printed; one unit is
    // left for rounding.
    if (label.overflow != Label::Overflow::clamp) return false;
    TextStyle style = label.style;
    style.width = label.width();
    style.maxLines = 0;
    TextLayout whole;
    whole.Set(label.text(), style);
    return whole.size().y > label.PrintedArea().height + 1;
}

Rect OnScreen(const Object& object, const Rect& area) {
    const Rect place = object.placement().Around(area);
    // The object must stand below a UIRoot with a camera, as both are used without a check.
    const Camera& camera = *object.GetInParents<UIRoot>()->camera();
    const Vec2 low = camera.WorldToScreen({place.x, place.y});
    const Vec2 high = camera.WorldToScreen({place.x + place.width, place.y + place.height});
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

void InspectTexts(TestApplication& app, const Object& screen, std::vector<std::string>& faults) {
    constexpr float smallest = 18, smallestFigures = 15;  // heights of a line, in units of the screen
    const Vec2 size = app.graphics().size();
    std::vector<std::pair<const Label*, Rect>> printed;
    for (const Label* const label : screen.GetAllInChildren<Label>()) {
        const std::string& text = label->text();
        if (text.empty() || label->shownAlpha() < 0.05f) continue;
        const std::string what = PathOf(label->object()) + ' ' + Short(text);
        if (what.starts_with("StaffRoll/")) continue;  // the staff roll leaves the screen
        // These texts are shown as they are: entries of a LocaleItem and what stands in an input
        // field. For others, a translation that differs from the text shows that the key itself
        // was printed.
        const bool isAsWritten =
            what.find("/LocaleItem/") != std::string::npos || label->object().GetInParents<TextInput>();
        if (!isAsWritten && Localization::Get(text) != text) faults.push_back("not translated: " + what);
        if (LeavesLettersOut(*label)) faults.push_back("cut off: " + what);
        // The scale counts too: a line of 20 at scale 0.8 measures 16, enough for figures but tiny
        // for words.
        const float line = label->lineHeight() * label->object().placement().yAxis.y;
        if (line < (IsFigure(text) ? smallestFigures : smallest))
            faults.push_back("tiny: " + what + ' ' + std::to_string(static_cast<int>(line)));
        if (IsClipped(label->object())) continue;  // the player can scroll there
        const Rect area = OnScreen(label->object(), LettersOf(*label));
        const float right = area.x + area.width, top = area.y + area.height;
        // A label wholly outside is waiting to slide in; one that is partly outside is a fault,
        // with a unit of tolerance.
        const bool isSeen = right > 0 && top > 0 && area.x < size.x && area.y < size.y;  // else it is to come
        if (isSeen && (area.x < -1 || area.y < -1 || right > size.x + 1 || top > size.y + 1))
            faults.push_back("leaves the screen: " + what);
        for (const auto& [other, covered] : printed) {
            // Apart, the two give a negative width or height. Small overlaps pass, as do labels of
            // another depth or panel, where one may lie above the other on purpose.
            const float width =
                std::min(area.x + area.width, covered.x + covered.width) - std::max(area.x, covered.x);
            const float height =
                std::min(area.y + area.height, covered.y + covered.height) - std::max(area.y, covered.y);
            if (width > 4 && height > 8 && label->depth() == other->depth() &&
                label->panel() == other->panel())
                faults.push_back("text on text: " + what + " and " + PathOf(other->object()) + ' ' +
                                 Short(other->text()));
        }
        // Added after its own comparison, so a label never meets itself and each pair is looked at
        // once.
        printed.emplace_back(label, area);
    }
}

void InspectButtons(TestApplication& app, const Object& screen, std::vector<std::string>& faults) {
    constexpr float finger = 43;  // the width of a finger, in units of the screen
    const Vec2 size = app.graphics().size();
    // The smaller ratio counts: 1920 x 1080 gives 1.5 and a finger of 64.5 pixels, 1280 x 960
    // gives 1 and 43.
    const float unit = std::min(size.x / 1280, size.y / 720);
    std::vector<std::pair<const Object*, const Object*>> covered;  // buttons, each with what covers it
    bool hasOpenList = false;                                      // an open list closes with a tap anywhere
    for (const BoxCollider* const collider : screen.GetAllInChildren<BoxCollider>()) {
        const Object& object = collider->object();
        if (!collider->IsEnabled() || !object.Get<Button>() || !Offers(object, "OnClick")) continue;
        const Rect area = OnScreen(object, collider->Area());
        // A button more than half as wide and half as high as the screen is taken for the one
        // behind an open list.
        hasOpenList |= area.width > size.x / 2 && area.height > size.y / 2;
        if (std::min(area.width, area.height) < finger * unit)
            faults.push_back("hard to hit: " + PathOf(object));
        if (IsClipped(object)) continue;
        if (!Rect{0, 0, size.x, size.y}.Contains(area.center()))
            faults.push_back("off the screen: " + PathOf(object));
        // Asks the pointers what a tap at the button's place would hit. Only another button of the
        // same panel counts as covering it; a dialog in a panel of its own may do so.
        const Object* const hit = app.pointers().FindWidget(app.PlaceOf(object));
        if (hit && !hit->IsChildOf(object) && hit->Get<Button>() &&
            hit->GetInParents<Panel>() == object.GetInParents<Panel>())
            covered.emplace_back(&object, hit);
    }
    // Decided after the loop, because the large button may come later than those it covers. The
    // other faults found stay in the list.
    if (hasOpenList) return;
    for (const auto& [object, hit] : covered)
        faults.push_back("covered: " + PathOf(*object) + " by " + PathOf(*hit));
}

}  // namespace

std::vector<std::string> Inspect(TestApplication& app, const Object& screen) {
    std::vector<std::string> faults;
    InspectTexts(app, screen, faults);
    InspectButtons(app, screen, faults);
    return faults;
}

std::string Look() {
    const char* const value = std::getenv("LOOK");
    // getenv gives null when the variable isn't set, and a string can't be made from that.
    return value ? value : "";
}

void KeepPicture(TestApplication& app, const std::string& name) {
    // With an empty look the path stays at build/pictures itself.
    const std::filesystem::path folder = std::filesystem::path(SOURCE_FOLDER "/build/pictures") / Look();
    std::filesystem::create_directories(folder);
    app.graphics().SavePicture((folder / (name + ".png")).string());
}
