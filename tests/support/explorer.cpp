/*
 * Walks through the client's screens by tapping what can be tapped, and collects warnings, faults
 * of the layout and places that can't be left. Look describes what is in front, Remember files it
 * as a view with the way there, and Explore tries one button after another and goes back by the
 * back key. When a way ends, GoTo begins anew and repeats the route to a view with buttons left.
 * BeginAnew sets the application that the other steps use, so it has to run first.
 */
#include "support/explorer.h"

#include <algorithm>
#include <cmath>

#include "core/back_button.h"
#include "core/loaded_scene_check_util.h"
#include "core/zorvik_load_indicator.h"
#include "engine/device/collider.h"
#include "engine/drawing/camera.h"
#include "engine/widgets/ui_root.h"
#include "support/inspection.h"
#include "support/sight.h"
#include "ui/input_state.h"

using namespace engine;
using namespace sight;

namespace {

// Views that share a name but differ in their buttons are faces of one screen. Only the first 8
// are inspected and give buttons to try, so a list that keeps changing can't use up the walk.
constexpr int facesOfAScreen = 8;
constexpr const char* backKey = "";  // stands for the back key in a route

// Counts how deep a route ends, not how long it is: tap, tap, back, tap goes 1, 2, 1, 2 and ends
// at 2 after four steps. Going back at the top stays at 0.
int DepthOf(const std::vector<std::string>& route) {
    int depth = 0;
    for (const std::string& step : route) depth = step == backKey ? std::max(depth - 1, 0) : depth + 1;
    return depth;
}

}  // namespace

Explorer::Explorer(std::function<TestApplication&()> enter, std::string pictures)
    : m_enter(std::move(enter)), m_pictures(std::move(pictures)) {}

// False only if input stays locked or loading doesn't end. Otherwise the screen rests once two
// rounds find the same colliders in the same order and something can be tapped; after 40 rounds it
// is taken as it is.
bool Explorer::Settle() {
    const auto isFree = [] { return Util::GetInputState() && !ZorvikLoadIndicator::instance().isLoading(); };
    std::int64_t before = -1, now = 0;
    for (int i = 0; i < 40; ++i) {  // screens may open or fade after a while
        if (!m_app->WaitUntil(isFree)) return false;
        m_app->Step(15);
        before = std::exchange(now, 0);
        for (const BoxCollider* const collider : m_app->stage().FindComponents<BoxCollider>())
            now = now * 31 + collider->object().id();
        if (before == now && !Look().buttons.empty()) return true;
    }
    return true;
}

void Explorer::Tap(const Object& button) {
    // The path is read before the tap, as the tap may close the screen that holds the button.
    m_lastTap = PathOf(button);
    m_app->Tap(button);
}

Explorer::Sight Explorer::Look() const {
    Sight sight;
    std::set<std::string> shown;
    const bool isOnMap = LoadedSceneCheckUtil::isWorldMap();  // the map's towns can be tapped
    const Pointers& pointers = m_app->pointers();
    for (const BoxCollider* const collider : m_app->stage().FindComponents<BoxCollider>()) {
        const Object& object = collider->object();
        const bool isWidget = object.GetInParents<UIRoot>() != nullptr;
        // On the user interface a button must offer OnClick; in the world only the map's objects
        // with OnPointerClick count.
        if (isWidget ? !Offers(object, "OnClick") : !isOnMap || !Offers(object, "OnPointerClick")) continue;
        const Vec2 place = m_app->PlaceOf(object);
        const Object* const widget = pointers.FindWidget(place);
        // Keeps only what a tap at that place would really hit. A widget covered by another is
        // left out, and so is a town with a widget over it.
        if (isWidget ? widget != &object : widget || pointers.FindInWorld(place) != &object) continue;
        if (isWidget) {
            const Object* const screen = ScreenOf(object);
            if (std::ranges::find(sight.fronts, screen) == sight.fronts.end()) sight.fronts.push_back(screen);
        }
        sight.buttons.emplace(PathOf(object), &object);
    }
    // The set sorts the screens, so the name doesn't depend on the order in which colliders were
    // found. The id adds a hash of the buttons' paths: the same name with other buttons is another
    // face.
    for (const Object* const front : sight.fronts) shown.insert(PathOf(*front));
    sight.name = LoadedSceneCheckUtil::currentScene();
    for (const std::string& name : shown) sight.name += '+' + name;
    std::size_t hash = 0;
    for (const auto& [path, button] : sight.buttons) hash = hash * 31 + std::hash<std::string>()(path);
    sight.id = sight.name + '#' + std::to_string(hash);
    return sight;
}

// Returns the stored view, and on the way shortens what is known: a view's route by depth, and the
// route to each button by number of steps. Explore builds its next route from the latter.
Explorer::View& Explorer::Remember(const Sight& sight, const Route& route) {
    const auto [found, isNew] = m_views.try_emplace(sight.id);
    View& view = found->second;
    if (isNew || DepthOf(route) < DepthOf(view.route)) view.route = route;
    for (const auto& [path, button] : sight.buttons) {
        Route& way = m_ways.try_emplace(sight.name + path, view.route).first->second;
        if (view.route.size() < way.size()) way = view.route;
    }
    if (!isNew) return view;
    view.name = sight.name;
    // Counts faces when they are new. From the ninth on, a face is remembered with its route but
    // gives nothing to try.
    if (++m_viewsOf[sight.name] > facesOfAScreen) return view;
    for (const auto& [path, button] : sight.buttons) view.untried.push_back(path);
    for (const Object* const front : sight.fronts)
        for (const std::string& fault : Inspect(*m_app, *front)) Complain(sight, fault);
    if (!m_pictures.empty()) {
        KeepPicture(*m_app, m_pictures + "_" + std::to_string(m_views.size()));
        std::printf("%3zu %s  <- %s\n", m_views.size(), sight.name.c_str(), m_lastTap.c_str());
        std::fflush(stdout);
    }
    return view;
}

// What Look found before points into the former world, so callers look again afterwards.
void Explorer::BeginAnew() {
    m_app = &m_enter();
    m_lastTap = "";
    Settle();
}

// False if a button of the route isn't there or the screen doesn't come to rest. The client then
// stays wherever it stopped, and Explore decides what to do.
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
    int backKeys = 0;  // pressed in a row
    while (taps-- > 0) {
        // Each pass costs one of the taps, also one that only goes back. The route becomes the
        // best known one to this view, not the one just walked.
        View& view = Remember(here, route);
        route = view.route;
        // A button that was tried on another face of this screen leads to the same.
        while (!view.untried.empty() && !m_tried.insert(view.name + view.untried.back()).second)
            view.untried.pop_back();
        if (!view.untried.empty() && DepthOf(view.route) <= depth) {
            // A copy, because pop_back destroys the text in the list.
            const std::string path = view.untried.back();
            view.untried.pop_back();
            backKeys = 0;
            const Warnings log;
            Tap(*here.buttons.at(path));
            const bool rests = Settle();
            for (const LogLine& line : log.lines()) Complain(here, "after " + path + ": " + line.message);
            if (!rests) {
                Complain(here, "nothing can be tapped after " + path);
                BeginAnew();
                route.clear();
                here = Look();
                continue;
            }
            const Sight next = Look();
            if (next.id != here.id) {
                // Starts from the shortest known way to a face with this button. If the sight is
                // the same as before, the route stays too.
                route = m_ways[view.name + path];
                route.push_back(path);
            }
            here = next;
            continue;
        }
        // Goes back to where there is more to see.
        const Sight left = here;
        for (int i = 0; i < 5 && here.id == left.id; ++i) {  // a key is lost while the server is asked
            // Waits longer before each new press: 0, 10, 20, 30 and 40 steps.
            m_app->Step(10 * i);
            m_app->PressKey(Key::Escape);
            if (!Settle()) Complain(left, "nothing can be tapped after the back key");
            here = Look();
        }
        if (!IsAskedWhetherToQuit(m_app->stage())) {
            // Some screens ask whether to leave them, and the key says no to that.
            const bool isCircle = ++backKeys > 20;
            // More than 20 back keys in a row mean that the screens lead in a circle. Then the
            // walk gives up going back, without a complaint, and picks another view.
            if (here.id != left.id && !isCircle) {
                route.push_back(backKey);
                continue;
            }
            const BackButtonManager* const keys = BackButtonManager::instance();
            // A scene may lock the back key, and a story waits for its answer.
            if (!isCircle && (!keys || !keys->showLockMessage) && !here.name.ends_with("PopUpSelectWindow"))
                Complain(here, "the back key doesn't leave what came after " + m_lastTap);
        }
        backKeys = 0;
        View* next = nullptr;
        for (auto& [id, each] : m_views) {
            // Drops buttons that were tried meanwhile on another face, so that no route is
            // repeated for nothing. Of the views left within the depth, the one with the fewest
            // steps to repeat is taken.
            std::erase_if(each.untried, [&](const auto& path) { return m_tried.contains(each.name + path); });
            if (each.untried.empty() || DepthOf(each.route) > depth) continue;
            if (!next || each.route.size() < next->route.size()) next = &each;
        }
        if (!next) return;
        const View goal = *next;
        const bool isThere = GoTo(goal);
        route = goal.route;
        here = Look();
        if (!isThere || here.name != goal.name) {  // the world has changed meanwhile
            for (auto& [id, each] : m_views)
                if (each.route == goal.route) each.untried.clear();
            // The route no longer leads there, so every view with this route has lost its buttons
            // to try, or the same goal would be chosen again.
            route.clear();
            BeginAnew();
            here = Look();
        } else if (View& face = Remember(here, route); &face != next) {  // another face than last time
            // Buttons that this face shows too move over to it and are tried here in the next
            // pass. Those that remain wait for their own face, but after three misses they are
            // given up, so the walk can't return for ever.
            std::erase_if(next->untried, [&](const std::string& path) {
                const bool isHere = here.buttons.contains(path);
                if (isHere) face.untried.push_back(path);
                return isHere;
            });
            if (++next->misses == 3) next->untried.clear();
        }
    }
}

void Explorer::Complain(const Sight& sight, const std::string& what) {
    // Prints a fault only when it is newly recorded and pictures are kept, so repeats stay silent.
    if (m_faults.emplace(what, sight.name).second && !m_pictures.empty())
        std::printf("FAULT %s   (%s)\n", what.c_str(), sight.name.c_str());
}
