// Plays the film that a script has put into the data folder, once the scene "Movie" shows, and lets the
// tutorial go on after it. Sits beside a FilmView.
#pragma once

#include "engine/objects/object.h"

class MoviePlayer : public engine::Component {
public:
    static inline std::string movieName;                                             // a plain file name
    static std::string FileOf(const std::string& name) { return "Movies/" + name; }  // in the data folder
    // The device keeps the name until the film is over.
    static void SetNext(const std::string& name);
    static bool IsLeftFromLastTime();  // the game has ended before the film

    void OnStarted() override { StartRoutine(Run()); }

private:
    engine::Routine Run();
};
