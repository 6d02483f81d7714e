// A film: its pictures as they come due, and its sound.
#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>
#include <optional>
#include <vector>

#include "engine/drawing/texture.h"

namespace engine {

// A film that can't be played is over from the start.
class Video {
public:
    static constexpr int soundRate = 44100;

    explicit Video(const std::filesystem::path& file);
    ~Video();

    // Goes on to that many seconds since the film's start. Answers the picture to show from now on; none
    // while the last picture stays.
    std::optional<Pixels> Advance(double seconds);
    // The next sound samples, left and right in turn. They come a little before they are due.
    std::vector<std::int16_t> TakeSound();
    void Skip();

    bool IsOver() const { return m_over; }
    bool HasFailed() const { return m_failed; }  // the film can't be played, or broke off before its end

private:
    std::unique_ptr<class FilmReader> m_reader;
    bool m_over = false;
    bool m_failed = false;
};

}  // namespace engine
