/*
 * Plays a film by pulling: the caller hands in the moment, and packets are read and decoded just
 * far enough to serve it. Decoded pictures wait in a queue until they are due, while sound is
 * resampled at once and piles up until TakeSound fetches it. Video wraps the reader, turns its
 * exceptions into a failed film, and drops it as soon as the film is over or skipped.
 */
#include "engine/drawing/video.h"

extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
#include <libswresample/swresample.h>
#include <libswscale/swscale.h>
}

#include <deque>

#include "engine/log.h"
#include "engine/objects/owned.h"

namespace engine {
namespace {

// Pictures are decoded this far ahead of the moment, so that the sound stored among them is there
// before it is due.
constexpr double soundLead = 0.25;  // seconds
constexpr double missingEnd = 0.5;  // seconds that a film may be shorter than it says

// The library clears the caller's pointer too.
void CloseInput(AVFormatContext* input) { avformat_close_input(&input); }
void FreeDecoder(AVCodecContext* decoder) { avcodec_free_context(&decoder); }
void FreeFrame(AVFrame* frame) { av_frame_free(&frame); }
void FreePacket(AVPacket* packet) { av_packet_free(&packet); }
void FreeResampler(SwrContext* resampler) { swr_free(&resampler); }

using Decoded = Owned<AVFrame, FreeFrame>;

}  // namespace

// Decodes a film's file from its start to its end.
class FilmReader {
public:
    // Throws when there is nothing to show. A missing or unreadable sound track is no reason for
    // that: the film then plays silently.
    explicit FilmReader(const std::filesystem::path& file) {
        av_log_set_level(AV_LOG_QUIET);
        AVDictionary* options = nullptr;
        av_dict_set(&options, "protocol_whitelist", "file", 0);  // a film's file may name other files to read
        AVFormatContext* input = nullptr;
        // The prefix keeps a colon in the path from being read as the name of a protocol. The call
        // leaves the options it did not use in the dictionary, so that is freed on success and
        // failure alike. On failure the library has freed the input itself, so m_input takes it
        // over only afterwards.
        const int result = avformat_open_input(&input, ("file:" + file.string()).c_str(), nullptr, &options);
        av_dict_free(&options);
        if (result < 0) throw std::runtime_error("it cannot be opened");
        m_input.reset(input);
        avformat_find_stream_info(input, nullptr);
        m_pictures = Open(AVMEDIA_TYPE_VIDEO);
        m_sounds = Open(AVMEDIA_TYPE_AUDIO);
        if (!m_pictures.decoder) throw std::runtime_error("there are no pictures in it");
        // Decodes the first pictures already here, so that a film with a readable header but no
        // usable picture fails now and not while it is playing.
        ReadUntil(0);
        if (m_frames.empty()) throw std::runtime_error("its pictures cannot be read");
    }

    std::optional<Pixels> Advance(double seconds) {
        ReadUntil(seconds);
        Decoded due;
        // When several pictures are due, only the latest survives; the earlier ones are freed
        // without the cost of converting them. No result means that the picture shown before
        // stays.
        while (!m_frames.empty() && TimeOf(*m_frames.front()) <= seconds) {
            due = std::move(m_frames.front());
            m_frames.pop_front();
        }
        return due ? std::optional(Convert(*due)) : std::nullopt;
    }

    // Whether all pictures were shown for as long as the film lasts.
    bool IsOver(double seconds) const { return m_atEnd && m_frames.empty() && seconds >= m_end; }
    // Whether less than the whole film was there: its last piece is torn, or it says that it is longer.
    bool IsCut() const {
        if (m_isTorn) return true;
        // A duration worked out from the bitrate is only an estimate, so it proves nothing about
        // missing content. Otherwise, a film that says 10 seconds counts as cut when its content
        // ends at 9.4, but not at 9.6.
        const bool isGuessed = m_input->duration_estimation_method == AVFMT_DURATION_FROM_BITRATE;
        if (isGuessed || m_input->duration == AV_NOPTS_VALUE) return false;
        return m_end + missingEnd < static_cast<double>(m_input->duration) / AV_TIME_BASE;
    }

    std::vector<std::int16_t> TakeSound() { return std::exchange(m_samples, {}); }

private:
    struct Track {
        int index = -1;
        double second = 0;  // one tick of the track's clock
        Owned<AVCodecContext, FreeDecoder> decoder;
    };

    Track Open(AVMediaType type) {
        const AVCodec* codec = nullptr;
        Track track;
        // The search also picks the decoder. Every failure here returns an empty track, whose
        // index of -1 matches no packet and whose null decoder callers test for.
        track.index = av_find_best_stream(m_input.get(), type, -1, -1, &codec, 0);
        if (track.index < 0) return {};
        const AVStream& stream = *m_input->streams[track.index];
        track.second = av_q2d(stream.time_base);
        track.decoder.reset(avcodec_alloc_context3(codec));
        if (avcodec_parameters_to_context(track.decoder.get(), stream.codecpar) < 0 ||
            avcodec_open2(track.decoder.get(), codec, nullptr) < 0)
            return {};
        return track;
    }

    double TimeOf(const Track& track, const AVFrame& frame) const {
        // Some files don't start their clock at zero. With ticks of 1/90000 second, timestamp
        // 135000 is 1.5 seconds; if the file starts at 0.5, the picture belongs at 1.0.
        const double start = m_input->start_time == AV_NOPTS_VALUE
                                 ? 0
                                 : static_cast<double>(m_input->start_time) / AV_TIME_BASE;
        return static_cast<double>(frame.best_effort_timestamp) * track.second - start;
    }
    double TimeOf(const AVFrame& picture) const { return TimeOf(m_pictures, picture); }

    // Reads on until a picture beyond the moment is there, with the sound that belongs before it.
    void ReadUntil(double seconds) {
        // Pictures still in the queue count, so a call may read nothing at all. For the moment
        // 2.0, reading goes on until the last queued picture lies beyond 2.25.
        while (!m_atEnd && (m_frames.empty() || TimeOf(*m_frames.back()) <= seconds + soundLead)) {
            const Owned<AVPacket, FreePacket> packet(av_packet_alloc());
            const int result = av_read_frame(m_input.get(), packet.get());
            m_atEnd = result < 0;
            // Each packet overwrites the flag, so damage in the middle is forgotten and only the
            // last packet counts. At the end the flag is kept, and an error other than a regular
            // end of file sets it too.
            m_isTorn = m_atEnd ? m_isTorn || result != AVERROR_EOF : packet->flags & AV_PKT_FLAG_CORRUPT;
            if (m_atEnd) {
                Decode(m_pictures, nullptr);  // gives the pictures that the decoder still holds back
                if (m_sounds.decoder) Decode(m_sounds, nullptr);
            } else if (packet->stream_index == m_pictures.index) {
                Decode(m_pictures, packet.get());
            } else if (packet->stream_index == m_sounds.index) {
                Decode(m_sounds, packet.get());
            }
        }
    }

    void Decode(const Track& track, const AVPacket* packet) {
        avcodec_send_packet(track.decoder.get(), packet);  // damaged packets are passed over
        // Takes out all finished frames after each packet, since one packet may yield none or
        // several, and a decoder whose output is not fetched stops accepting input.
        while (true) {
            Decoded frame(av_frame_alloc());
            if (avcodec_receive_frame(track.decoder.get(), frame.get()) != 0) return;
            const double length = static_cast<double>(frame->pkt_duration) * track.second;
            // The end is that of the longest lasting picture or sound, whichever track it is on.
            m_end = std::max(m_end, TimeOf(track, *frame) + length);
            // Tracks are told apart by address, so this must be called with the members themselves
            // and not with copies.
            if (&track == &m_sounds) {
                AddSound(*frame);
            } else {
                m_frames.push_back(std::move(frame));
            }
        }
    }

    void AddSound(AVFrame& frame) {
        // A damaged film may tell a rate from which the resampler would make minutes of sound out of nothing.
        if (frame.sample_rate < 1000 || frame.sample_rate > 384'000) return;
        // Such a frame tells only how many channels it has; the resampler gets the usual layout
        // for that number.
        if (frame.ch_layout.order == AV_CHANNEL_ORDER_UNSPEC)
            av_channel_layout_default(&frame.ch_layout, frame.ch_layout.nb_channels);
        const Decoded converted(av_frame_alloc());
        av_channel_layout_default(&converted->ch_layout, 2);
        converted->format = AV_SAMPLE_FMT_S16;
        converted->sample_rate = Video::soundRate;
        if (!m_resampler) m_resampler.reset(swr_alloc());
        // The first call sets up a fresh resampler from the two frames. A later frame in another
        // format makes it fail; that frame's sound is dropped, and the next one starts a new
        // resampler.
        if (swr_convert_frame(m_resampler.get(), converted.get(), &frame) != 0) {
            m_resampler.reset();  // a film may go on in another format
            return;
        }
        const auto* const samples = reinterpret_cast<const std::int16_t*>(converted->data[0]);
        // The samples are interleaved, left and right in turn, so there are two values for each of
        // nb_samples.
        m_samples.insert(m_samples.end(), samples, samples + 2 * converted->nb_samples);
    }

    Pixels Convert(const AVFrame& frame) {
        Pixels picture(frame.width, frame.height);
        // The old scaler is released into the call, which either returns it for reuse or frees it
        // and makes another when size or format have changed. Keeping hold of it here would free
        // it twice.
        m_scaler.reset(sws_getCachedContext(
            m_scaler.release(), frame.width, frame.height, static_cast<AVPixelFormat>(frame.format),
            frame.width, frame.height, AV_PIX_FMT_RGBA, SWS_BILINEAR, nullptr, nullptr, nullptr));
        auto* const place = reinterpret_cast<std::uint8_t*>(picture.data.data());
        const int stride = frame.width * 4;
        if (m_scaler) sws_scale(m_scaler.get(), frame.data, frame.linesize, 0, frame.height, &place, &stride);
        return picture;
    }

    Owned<AVFormatContext, CloseInput> m_input;
    Track m_pictures;
    Track m_sounds;
    Owned<SwrContext, FreeResampler> m_resampler;
    Owned<SwsContext, sws_freeContext> m_scaler;
    std::deque<Decoded> m_frames;  // decoded pictures that aren't shown yet
    std::vector<std::int16_t> m_samples;
    bool m_atEnd = false;
    bool m_isTorn = false;
    double m_end = 0;
};

Video::Video(const std::filesystem::path& file) {
    try {
        m_reader = std::make_unique<FilmReader>(file);
    } catch (const std::exception& error) {
        LogWarning("the film " + file.filename().string() + " is passed over: " + error.what());
        // A film that failed counts as over at once, so Advance never reaches the reader that is
        // not there.
        m_over = m_failed = true;
    }
}
Video::~Video() = default;

std::optional<Pixels> Video::Advance(double seconds) {
    if (m_over) return {};
    auto picture = m_reader->Advance(seconds);
    if (m_reader->IsOver(seconds)) {
        // Must be asked before Skip, which destroys the reader. The picture is a copy of its own
        // and outlives it.
        m_failed = m_reader->IsCut();
        Skip();
    }
    return picture;
}

std::vector<std::int16_t> Video::TakeSound() {
    return m_reader ? m_reader->TakeSound() : std::vector<std::int16_t>();
}

void Video::Skip() {
    m_over = true;
    m_reader.reset();
}

}  // namespace engine
