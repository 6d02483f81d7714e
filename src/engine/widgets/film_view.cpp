/*
 * Plays a film on a clock that starts with its first update, not with Play. Each OnUpdate advances
 * the film to the time passed, moves its new picture into one texture and its sound into a stream,
 * and at the end stops everything and tells the result. Draw only shows the latest picture.
 */
#include "engine/widgets/film_view.h"

#include "engine/application.h"
#include "engine/device/collider.h"
#include "engine/device/sound.h"
#include "engine/drawing/texture.h"
#include "engine/drawing/video.h"

namespace engine {

void FilmView::Describe(ComponentClass& type) {
    Widget::Describe(type);
    type.Operation("OnClick", &FilmView::OnClick);
}
COMPONENT(FilmView)

FilmView::FilmView() = default;
FilmView::~FilmView() = default;

void FilmView::OnCreated() { object().GetOrAdd<BoxCollider>(); }

void FilmView::Play(const std::filesystem::path& file, Callback<void(End)> ended) {
    Stop();
    m_film = std::make_unique<Video>(file);
    m_ended = std::move(ended);
    // With showsAtOnce the film ends on its first update, as skipped unless it has failed.
    m_isSkipped = Application::instance().time().showsAtOnce;
}

void FilmView::OnClick() {
    constexpr double grace = 1;  // seconds
    // A tap before the first update or 0.4 seconds after it is ignored; one after 1 second counts.
    m_isSkipped =
        m_isSkipped || (m_startedAt && Application::instance().time().sinceStart - *m_startedAt >= grace);
}

void FilmView::Stop() {
    m_film = nullptr;
    m_sound = nullptr;
    m_picture = nullptr;
    m_startedAt.reset();
}

void FilmView::OnUpdate() {
    if (!m_film) return;
    const double now = Application::instance().time().sinceStart;
    if (!m_startedAt) m_startedAt = now;  // the film's first picture can be seen
    if (auto picture = m_film->Advance(now - *m_startedAt)) {
        if (!m_picture) m_picture = std::make_shared<Texture>(Pixels());
        m_picture->Update(std::move(*picture));
    }
    if (const auto sound = m_film->TakeSound(); !sound.empty()) {
        if (!m_sound) m_sound = std::make_unique<SoundStream>(SoundChannel::music);
        m_sound->Add(sound);
    }
    if (!m_film->IsOver() && !m_isSkipped) return;
    // Has to be found before Stop drops the film. Stop in turn comes before the call, or it would
    // end a film that the handler starts with Play.
    const End end = m_film->HasFailed() ? End::failed : m_isSkipped ? End::skipped : End::played;
    Stop();
    TakeAndCall(m_ended, end);
}

void FilmView::Draw(Canvas& canvas) {
    if (!m_picture) return;
    const Color color = shownColor();
    const Rect all = Bounds();
    const Vec2 picture = m_picture->size();
    // The smaller ratio keeps the whole picture visible: 1600 by 800 in 1280 by 720 is scaled by
    // 0.8 to 1280 by 640, with black bars of 40 above and below.
    const Vec2 size = picture * std::min(all.width / picture.x, all.height / picture.y);
    const Vec2 corner = all.center() - size / 2;
    canvas.Fill(all, Color{0, 0, 0, color.a});
    canvas.Quad(m_picture.get(), {corner.x, corner.y, size.x, size.y}, {0, 0, 1, 1}, color);
}

}  // namespace engine
