// A curious player: taps all there is to tap, looks at each screen that is new, and finds the way back.
#pragma once

#include <functional>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "support/test_application.h"

class Explorer {
public:
    // `enter` begins anew before the place from which everything is reached; pictures of what is seen are
    // kept under names that begin with `pictures`, none when that is empty.
    Explorer(std::function<TestApplication&()> enter, std::string pictures);

    // The most taps that lead away from the beginning.
    int depth = 3;

    void Explore(int taps);

    // Faults that a player would complain about, with the place where each was seen first.
    const std::map<std::string, std::string>& faults() const { return m_faults; }

private:
    using Route = std::vector<std::string>;  // buttons, in the order of tapping them
    struct View {
        Route route;
        std::vector<std::string> untried;
        std::string name;
        int misses = 0;  // how often the way there has led to another face of it
    };
    struct Sight {
        std::string id, name;
        std::map<std::string, const engine::Object*> buttons;
        std::vector<const engine::Object*> fronts;  // the screens that can be touched
    };

    Sight Look() const;
    bool Settle();
    void Tap(const engine::Object& button);
    void BeginAnew();
    bool GoTo(const View& view);
    View& Remember(const Sight& sight, const Route& route);
    void Complain(const Sight& sight, const std::string& what);

    const std::function<TestApplication&()> m_enter;
    const std::string m_pictures;
    TestApplication* m_app = nullptr;
    std::map<std::string, View> m_views;
    std::map<std::string, Route> m_ways;   // the shortest to each button of a screen, whichever face shows it
    std::map<std::string, int> m_viewsOf;  // how many of a screen's many faces were looked at
    std::map<std::string, std::string> m_faults;
    std::set<std::string> m_tried;
    std::string m_lastTap;
};
