// Plays the film that a script has put into the data folder, once the scene "Movie" shows, and lets the
// tutorial go on after it. Sits beside a FilmView.
#pragma once

#include "engine/objects/object.h"

class MoviePlayer : public engine::Component {
public:
    static inline std::string movieName;                                             // a plain file name
    static std::string FileOf(const std::string& name) { return "Movies/" + name; }  // in the data folder

    void OnStarted() override { StartRoutine(Run()); }

private:
    engine::Routine Run();
};
