// Shows a film in its rectangle, as large as fits, with its sound. A tap on it skips the rest,
// but for one in the first second, which was meant for what stood there before.
//     <FilmView size="1280,720"/>
#pragma once

#include <filesystem>

#include "engine/objects/callback.h"
#include "engine/widgets/widget.h"

namespace engine {

class SoundStream;
class Texture;
class Video;

class FilmView : public Widget {
public:
    static void Describe(ComponentClass& type);
    FilmView();
    ~FilmView() override;

    // Tells the film's end once, in a later frame, unless the view is hidden or plays another film before.
    // Routines that wait go on in any case. failed: the film couldn't be played, or broke off before its end.
    enum class End { played, skipped, failed };
    void Play(const std::filesystem::path& file, Callback<void(End)> ended);
    bool IsPlaying() const { return m_film != nullptr; }

    void Draw(Canvas& canvas) override;
    void OnCreated() final;
    void OnUpdate() final;
    void OnDisabled() final { Stop(); }

private:
    void OnClick();
    void Stop();

    std::unique_ptr<Video> m_film;
    std::unique_ptr<SoundStream> m_sound;
    std::shared_ptr<Texture> m_picture;
    Callback<void(End)> m_ended;
    std::optional<double> m_startedAt;  // in real time
    bool m_isSkipped = false;
};

}  // namespace engine
