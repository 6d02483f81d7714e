#include "support/explorer.h"

#include <algorithm>
#include <cmath>

#include "core/loaded_scene_check_util.h"
#include "core/localization.h"
#include "core/zorvik_load_indicator.h"
#include "engine/camera.h"
#include "engine/collider.h"
#include "engine/text.h"
#include "engine/widgets/button.h"
#include "engine/widgets/grid.h"
#include "engine/widgets/label.h"
#include "engine/widgets/panel.h"
#include "engine/widgets/recycling_grid.h"
#include "engine/widgets/ui_root.h"
#include "ui/input_state.h"
#include "ui/ui_reuse_grid.h"
#include "ui/zorvik_ui_modal_popup.h"

using namespace engine;

namespace {

constexpr int facesOfAScreen = 8;
constexpr const char* backKey = "";  // as a step of a route

int DepthOf(const std::vector<std::string>& route) {
    int depth = 0;
    for (const std::string& step : route) depth = step == backKey ? std::max(depth - 1, 0) : depth + 1;
    return depth;
}

bool IsCell(const Object& object) {
    const Object* const parent = object.parent();
    return parent && (parent->Get<Grid>() || parent->Get<RecyclingGrid>() || parent->Get<UIReuseGrid>());
}

// Where it hangs; the cells of a list are all called alike.
std::string PathOf(const Object& object) {
    if (!object.parent() || object.Get<UIRoot>()) return "";
    std::string name = object.name();
    if (const std::size_t clone = name.find("(Clone)"); clone != std::string::npos) name.resize(clone);
    if (IsCell(object))
        while (!name.empty() && (std::isdigit(static_cast<unsigned char>(name.back())) || name.back() == '_'))
            name.pop_back();
    const std::string above = PathOf(*object.parent());
    return above.empty() ? name : above + '/' + name;
}

bool TakesTaps(const Object& object) {
    return std::ranges::any_of(object.components(), [](const auto& component) {
        return component->IsActive() && component->type().Offers("OnClick");
    });
}

const Object* ScreenOf(const Object& object) {
    const Object* screen = &object;
    while (screen->parent() && !screen->parent()->Get<UIRoot>()) screen = screen->parent();
    return screen;
}

bool HasHangul(std::string_view text) {
    while (!text.empty())
        if (const char32_t letter = text::TakeCodePoint(text); letter >= 0xAC00 && letter <= 0xD7A3)
            return true;
    return false;
}

std::string Short(std::string text) {
    std::ranges::replace(text, '\n', ' ');
    if (text.size() > 60) text = text.substr(0, 60) + "…";
    return '"' + text + '"';
}

bool IsClipped(const Object& object) {
    for (const Object* each = &object; each; each = each->parent())
        if (const auto* const panel = each->Get<Panel>(); panel && panel->clips) return true;
    return false;
}

// What its letters cover; a label counts its whole width.
Rect LettersOf(const Label& label) {
    Rect area = label.PrintedArea();
    TextStyle style = label.style;
    style.width = 0;
    TextLayout line;
    line.Set(label.text(), style);
    const float rest = area.width - line.size().x;
    if (rest <= 0) return area;
    area.width -= rest;
    area.x += label.align() == TextAlign::left ? 0 : label.align() == TextAlign::right ? rest : rest / 2;
    return area;
}

bool LeavesLettersOut(const Label& label) {
    if (label.overflow != Label::Overflow::clamp) return false;
    TextStyle style = label.style;
    style.width = label.width();
    style.maxLines = 0;
    TextLayout whole;
    whole.Set(label.text(), style);
    return whole.size().y > label.PrintedArea().height + 1;
}

}  // namespace

Explorer::Explorer(std::function<TestApplication&()> enter, std::string pictures)
    : m_enter(std::move(enter)), m_pictures(std::move(pictures)) {}

bool Explorer::Settle() {
    const auto isFree = [] { return Util::GetInputState() && !ZorvikLoadIndicator::instance().isLoading(); };
    std::int64_t before = -1, now = 0;
    for (int i = 0; i < 20 && before != now; ++i) {  // screens may open or fade after a while
        if (!m_app->WaitUntil(isFree)) return false;
        m_app->Step(15);
        before = std::exchange(now, 0);
        for (const BoxCollider* const collider : m_app->stage().FindComponents<BoxCollider>())
            now = now * 31 + collider->object().id();
    }
    return true;
}

bool Explorer::IsAskedWhetherToQuit() const {
    const std::string question = Localization::Get("게임을 종료하시겠습니까?");
    const auto labels = m_app->stage().FindComponents<Label>();
    return std::ranges::any_of(labels, [&](const Label* label) { return label->text() == question; });
}

void Explorer::Tap(const Object& button) {
    m_lastTap = PathOf(button);
    m_app->Tap(button);
}

Explorer::Sight Explorer::Look() const {
    Sight sight;
    std::set<std::string> shown;
    for (const BoxCollider* const collider : m_app->stage().FindComponents<BoxCollider>()) {
        const Object& object = collider->object();
        if (!object.GetInParents<UIRoot>() || !TakesTaps(object)) continue;
        if (m_app->pointers().FindWidget(m_app->PlaceOf(object)) != &object) continue;
        const Object* const screen = ScreenOf(object);
        if (std::ranges::find(sight.fronts, screen) == sight.fronts.end()) sight.fronts.push_back(screen);
        const std::string path = PathOf(object);
        if (std::ranges::any_of(avoided, [&](const auto& part) { return path.find(part) != path.npos; }))
            continue;
        sight.buttons.emplace(path, &object);
    }
    for (const Object* const front : sight.fronts) shown.insert(PathOf(*front));
    sight.name = LoadedSceneCheckUtil::currentScene();
    for (const std::string& name : shown) sight.name += '+' + name;
    sight.id = sight.name + '#';
    std::size_t hash = 0;
    for (const auto& [path, button] : sight.buttons) hash = hash * 31 + std::hash<std::string>()(path);
    sight.id += std::to_string(hash);
    return sight;
}

Explorer::View& Explorer::Remember(const Sight& sight, const Route& route) {
    const auto found = m_views.find(sight.id);
    if (found != m_views.end()) return found->second;
    View& view = m_views[sight.id];
    view.route = route;
    view.name = sight.name;
    if (++m_viewsOf[sight.name] > facesOfAScreen) return view;
    for (const auto& [path, button] : sight.buttons) view.untried.push_back(path);
    Inspect(sight);
    if (!m_pictures.empty()) m_app->SavePicture(m_pictures + "_" + std::to_string(m_views.size()));
    std::printf("%3zu %s  <- %s\n", m_views.size(), sight.name.c_str(), m_lastTap.c_str());
    std::fflush(stdout);
    return view;
}

void Explorer::BeginAnew() {
    m_app = &m_enter();
    m_lastTap = "";
    Settle();
}

bool Explorer::GoTo(const View& view) {
    BeginAnew();
    for (const std::string& step : view.route) {
        if (step == backKey) {
            m_app->PressKey(Key::Escape);
        } else {
            const Sight sight = Look();
            const auto button = sight.buttons.find(step);
            if (button == sight.buttons.end()) return false;
            Tap(*button->second);
        }
        if (!Settle()) return false;
    }
    return true;
}

void Explorer::Explore(int taps) {
    BeginAnew();
    Sight here = Look();
    Route route;
    Remember(here, route);
    while (taps-- > 0) {
        View& view = Remember(here, route);
        route = view.route;
        // What was tried on another face of this screen leads to the same.
        while (!view.untried.empty() && !m_tried.insert(view.name + view.untried.back()).second)
            view.untried.pop_back();
        if (!view.untried.empty() && DepthOf(view.route) <= depth) {
            const std::string path = view.untried.back();
            view.untried.pop_back();
            const LogCapture log;
            Tap(*here.buttons.at(path));
            const bool rests = Settle();
            for (const auto& [level, message] : log.lines())
                if (level >= LogLevel::warning) Complain(here, "after " + path + ": " + message);
            if (!rests) {
                Complain(here, "nothing can be tapped after " + path);
                BeginAnew();
                route.clear();
                here = Look();
                continue;
            }
            const Sight next = Look();
            if (next.id != here.id) route.push_back(path);
            here = next;
            continue;
        }
        // Back to where there is more to see.
        const Sight left = here;
        for (int i = 0; i < 3 && here.id == left.id; ++i) {  // a key is lost while the server is asked
            m_app->PressKey(Key::Escape);
            if (!Settle()) Complain(left, "nothing can be tapped after the back key");
            here = Look();
        }
        if (!IsAskedWhetherToQuit()) {
            if (here.id != left.id) {
                route.push_back(backKey);
                continue;
            }
            std::printf("stuck %s", here.name.c_str());
            for (const std::string& step : route) std::printf(" > %s", step.c_str());
            std::printf("\n");
            m_app->SavePicture("stuck_" + std::to_string(m_faults.size()));
            Complain(here, "the back key doesn't leave " + here.name);
        }
        const View* next = nullptr;
        for (auto& [id, each] : m_views) {
            std::erase_if(each.untried, [&](const auto& path) { return m_tried.contains(each.name + path); });
            if (each.untried.empty() || DepthOf(each.route) > depth) continue;
            if (!next || each.route.size() < next->route.size()) next = &each;
        }
        if (!next) return;
        View goal = *next;
        const bool isThere = GoTo(goal);
        route = goal.route;
        here = Look();
        if (!isThere || here.name != goal.name) {  // the world has changed meanwhile
            std::printf("lost %s", goal.name.c_str());
            for (const std::string& step : goal.route) std::printf(" > %s", step.c_str());
            std::printf(" at %s\n", here.name.c_str());
            for (auto& [id, each] : m_views)
                if (each.route == goal.route) each.untried.clear();
            route.clear();
            BeginAnew();
            here = Look();
        }
    }
}

void Explorer::Complain(const Sight& sight, const std::string& what) {
    if (m_faults.emplace(what, sight.name).second) {
        std::printf("FAULT %s   (%s)\n", what.c_str(), sight.name.c_str());
        std::fflush(stdout);
    }
}

void Explorer::Inspect(const Sight& sight) {
    const bool isKorean = Localization::language() == EnumData::Locale::KO_KR;
    const Rect screen{0, 0, m_app->graphics().size().x, m_app->graphics().size().y};
    const float unit = m_app->graphics().size().y / 720;
    struct Printed {
        const Label* label;
        Rect area;
    };
    std::vector<Printed> printed;
    for (const Object* const front : sight.fronts) {
        for (const auto* const popup : front->GetAllInChildren<SelfRegister2UIComponentsBehaviour>())
            m_screens.insert(std::string(popup->type().name()));
        const UIRoot* const root = front->GetInParents<UIRoot>();
        const auto onScreen = [&](const Object& object, const Rect& area) {
            const Rect place = object.placement().Around(area);
            const Vec2 low = root->camera()->WorldToScreen({place.x, place.y});
            const Vec2 high = root->camera()->WorldToScreen({place.x + place.width, place.y + place.height});
            return Rect{low.x, low.y, high.x - low.x, high.y - low.y};
        };
        for (const Label* const label : front->GetAllInChildren<Label>()) {
            if (label->text().empty() || label->shownAlpha() < 0.05f || !label->IsEnabled()) continue;
            const Rect area = onScreen(label->object(), LettersOf(*label));
            const std::string what = PathOf(label->object()) + " " + Short(label->text());
            if (!isKorean && HasHangul(label->text())) Complain(sight, "Korean: " + what);
            if (LeavesLettersOut(*label)) Complain(sight, "cut off: " + what);
            if (IsClipped(label->object())) continue;
            if (area.x < -1 || area.y < -1 || area.x + area.width > screen.width + 1 ||
                area.y + area.height > screen.height + 1)
                Complain(sight, "leaves the screen: " + what);
            if (area.height > 0 && label->lineHeight() * label->object().placement().yAxis.y < 17)
                Complain(sight, "tiny: " + what);
            for (const Printed& other : printed) {
                const float width = std::min(area.x + area.width, other.area.x + other.area.width) -
                                    std::max(area.x, other.area.x);
                const float height = std::min(area.y + area.height, other.area.y + other.area.height) -
                                     std::max(area.y, other.area.y);
                if (width > 4 * unit && height > 8 * unit && label->panel() == other.label->panel())
                    Complain(sight, "text on text: " + what + " and " + PathOf(other.label->object()) + " " +
                                        Short(other.label->text()));
            }
            printed.push_back({label, area});
        }
        for (const BoxCollider* const collider : front->GetAllInChildren<BoxCollider>()) {
            const Object& object = collider->object();
            if (!object.Get<Button>() || !TakesTaps(object)) continue;
            const Rect area = onScreen(object, collider->Area());
            const std::string what = PathOf(object);
            if (std::min(area.width, area.height) < 43 * unit)
                Complain(sight, "hard to hit: " + what + " " +
                                    std::to_string(static_cast<int>(area.width / unit)) + " x " +
                                    std::to_string(static_cast<int>(area.height / unit)));
            if (IsClipped(object)) continue;
            if (!screen.Contains(area.center())) {
                Complain(sight, "off the screen: " + what);
                continue;
            }
            const Object* const hit = m_app->pointers().FindWidget(m_app->PlaceOf(object));
            if (hit && !hit->IsChildOf(object) && ScreenOf(*hit) == front && hit->Get<Button>() &&
                hit->Get<BoxCollider>()->WorldBounds().width < screen.width / 2)  // no veil of a list
                Complain(sight, "covered: " + what + " by " + PathOf(*hit));
        }
    }
}
