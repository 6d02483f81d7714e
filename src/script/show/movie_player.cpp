/*
 * Waits until loading is over, plays the chosen film, deletes it and then starts the script step
 * that follows. The film's name is kept both in memory and on the device, so one that was cut
 * short by the end of the game can be found again.
 */
#include "script/show/movie_player.h"

#include "core/zorvik_load_indicator.h"
#include "engine/application.h"
#include "engine/device/preferences.h"
#include "engine/files/files.h"
#include "engine/widgets/film_view.h"
#include "script/event_scenario.h"

using namespace engine;

COMPONENT(MoviePlayer)

static constexpr const char* nameKey = "movie";

void MoviePlayer::SetNext(const std::string& name) {
    movieName = name;
    Stored().SetText(nameKey, name);
    Stored().Flush();
}
// The name in memory starts out empty with the game, so a stored name beside it comes from an
// earlier start.
bool MoviePlayer::IsLeftFromLastTime() { return movieName.empty() && !Stored().GetText(nameKey).empty(); }

Routine MoviePlayer::Run() {
    co_await While([] { return ZorvikLoadIndicator::instance().isLoading(); });
    if (IsLeftFromLastTime()) movieName = Stored().GetText(nameKey);
    const Files& files = Application::instance().files();
    const std::string file = FileOf(movieName);
    FilmView* const view = object().Get<FilmView>();
    std::optional<FilmView::End> end;
    if (view && files.Exists(file)) {
        view->Play(files.FullPath(file), {this, [&end](FilmView::End how) { end = how; }});
        co_await While([view] { return view->IsPlaying(); });
    }
    // A film that can't be played stays for the next time.
    if (end != FilmView::End::failed) {
        // Without a view or a file, end is still empty and so differs from failed: the stored name
        // goes as well.
        files.Delete(file);
        Stored().DeleteKey(nameKey);
    }
    // Runs after a failure too, so that the script doesn't wait for a film that never ends.
    Steps<ScriptStep>::Run(ScriptStep::endMovie);
}
