#include "script/show/movie_player.h"

#include "core/zorvik_load_indicator.h"
#include "engine/application.h"
#include "engine/files/files.h"
#include "engine/widgets/film_view.h"
#include "script/event_scenario.h"

using namespace engine;

COMPONENT(MoviePlayer)

Routine MoviePlayer::Run() {
    co_await While([] { return ZorvikLoadIndicator::instance().isLoading(); });
    const Files& files = Application::instance().files();
    const std::string file = FileOf(movieName);
    FilmView* const view = object().Get<FilmView>();
    if (view && files.Exists(file)) {
        std::optional<FilmView::End> end;
        view->Play(files.FullPath(file), {this, [&end](FilmView::End how) { end = how; }});
        co_await While([view] { return view->IsPlaying(); });
        // A film that can't be played stays for the next time.
        if (end && end != FilmView::End::failed) files.Delete(file);
    }
    Steps<ScriptStep>::Run(ScriptStep::endMovie);
}
