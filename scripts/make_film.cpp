// Paints the film of the tutorial: the Red Gate burns, and somebody carries its banner away into the morning.
// scripts/make-film runs it.
extern "C" {
#include <libavcodec/avcodec.h>
#include <libavformat/avformat.h>
#include <libavutil/opt.h>
#include <libswscale/swscale.h>
}

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <thread>
#include <vector>

namespace {

// Computes the colour of each pixel straight from its place and the time, and encodes the frames
// as a video. For each of the 240 frames main has Paint fill one RGB buffer, converts it to the
// encoder's format, and writes out the packets that the encoder hands back. At, called once for
// each pixel, layers the scene from back to front out of noise and of shapes whose distance is
// negative inside, which Step turns into soft edges. At keeps nothing between calls, so the
// threads of Paint share only the buffer.
constexpr int width = 960, height = 540, rate = 24, seconds = 10;
constexpr float aspect = float(width) / height;

struct Color {
    float r = 0, g = 0, b = 0;
};
// Clamps t, so callers may pass shares that leave 0 to 1, as the sky does with y / 0.62f below the
// horizon. Add doesn't clamp; Paint cuts off sums above 1.
Color Mix(Color a, Color b, float t) {
    t = std::clamp(t, 0.0f, 1.0f);
    return {a.r + (b.r - a.r) * t, a.g + (b.g - a.g) * t, a.b + (b.b - a.b) * t};
}
Color Add(Color a, Color b, float t) { return {a.r + b.r * t, a.g + b.g * t, a.b + b.b * t}; }
// The ends may be given in falling order: Step(0.0015f, -0.0015f, d) is 1 inside a shape and 0
// outside. They must differ, or this divides by zero.
float Step(float from, float to, float x) {
    x = std::clamp((x - from) / (to - from), 0.0f, 1.0f);
    return x * x * (3 - 2 * x);
}

// Unsigned arithmetic lets the products wrap, where signed overflow would be undefined. The same
// place gives the same value in each frame.
float Hash(int x, int y) {
    auto h = static_cast<unsigned>(x) * 374761393u + static_cast<unsigned>(y) * 668265263u;
    h = (h ^ (h >> 13)) * 1274126177u;
    return float((h ^ (h >> 16)) & 0xffff) / 0xffff;
}
float Noise(float x, float y) {
    // Floor, unlike a plain cast, also rounds down below zero, where the drifting smoke takes its
    // coordinates; a cast would make the cells beside 0 overlap.
    const int left = int(std::floor(x)), top = int(std::floor(y));
    const float u = Step(0, 1, x - float(left)), v = Step(0, 1, y - float(top));
    const float above = Hash(left, top) * (1 - u) + Hash(left + 1, top) * u;
    const float below = Hash(left, top + 1) * (1 - u) + Hash(left + 1, top + 1) * u;
    return above * (1 - v) + below * v;
}
float Clouds(float x, float y) {
    return 0.55f * Noise(x, y) + 0.3f * Noise(x * 2.1f, y * 2.1f) + 0.15f * Noise(x * 4.3f, y * 4.3f);
}

// The height of a chain of hills at x. y runs downwards from 0 to 1, x to the aspect.
float Ridge(float x, float base, float size, float shift) {
    // The three weights add up to 1, so the line stays within size of base. As y runs downwards,
    // subtracting lifts the hill.
    return base - size * (0.6f * std::sin(x * 2.3f + shift) + 0.3f * std::sin(x * 5.1f + shift * 2) +
                          0.1f * std::sin(x * 13 + shift));
}
// Joins shapes by their distances: max keeps what lies in all of its arguments, min what lies in
// one of them. The result is negative inside; only its sign and its values close to an edge matter
// to the callers.
float Keep(
    float x,
    float y) {  // how far a place is outside of the keep: three storeys under wide roofs, between two walls
    x -= 0.66f;
    float outside = std::max(std::fabs(x) - 0.30f, 0.62f - y);
    for (int storey = 0; storey < 3; ++storey) {
        // The feet are at 0.62, 0.515 and 0.41, the half widths 0.15, 0.115 and 0.08. Each roof
        // ends 0.105 above its foot, just where the next storey begins.
        const float foot = 0.62f - 0.105f * float(storey), half = 0.15f - 0.035f * float(storey);
        outside = std::min(outside, std::max({std::fabs(x) - half, y - foot, foot - 0.08f - y}));
        const float roof = (y - (foot - 0.105f)) / 0.035f;  // 0 at the roof's ridge, 1 at its eaves
        // The square bends the roof's flanks: the reach is 0.75 of the half width at the ridge and
        // 1.25 of it at the eaves.
        const float reach = half * (0.75f + 0.5f * roof * roof);
        outside = std::min(outside, std::max({std::fabs(x) - reach, -roof * 0.035f, (roof - 1) * 0.035f}));
    }
    return outside;
}
float Line(float x, float y, float x0, float y0, float x1, float y1, float thick) {
    const float dx = x1 - x0, dy = y1 - y0;
    // The clamp holds the nearest point between both ends, which makes them round. The ends must
    // not coincide, or the length below the fraction is zero.
    const float t = std::clamp(((x - x0) * dx + (y - y0) * dy) / (dx * dx + dy * dy), 0.0f, 1.0f);
    return std::hypot(x - x0 - dx * t, y - y0 - dy * t) - thick;
}

Color At(float x, float y, float time) {
    // Dawn comes between 5.8 and 9 seconds. The fire grows for 2 seconds and sinks to 0.15 of its
    // strength when dawn is complete.
    const float dawn = Step(5.8f, 9, time), blaze = Step(0, 2, time) * (1 - 0.85f * dawn);
    Color color = Mix(Mix({0.02f, 0.03f, 0.08f}, {0.10f, 0.14f, 0.28f}, y / 0.7f),
                      Mix({0.20f, 0.26f, 0.46f}, {0.98f, 0.66f, 0.42f}, y / 0.62f), dawn);
    const float moon = std::hypot(x - 1.42f, y - 0.17f - 0.01f * time);
    color = Add(color, {0.5f, 0.55f, 0.7f},
                (1 - dawn) * (std::exp(-moon * 9) * 0.5f + Step(0.044f, 0.040f, moon)));
    // The centre rises from 0.66 to 0.61. The far hills, painted next, reach to about 0.608 here,
    // so roughly the upper half of the sun shows.
    const float sun = std::hypot(x - 1.45f, y - 0.66f + 0.05f * dawn);
    color = Add(color, {1, 0.75f, 0.4f}, dawn * (std::exp(-sun * 5) * 0.6f + Step(0.062f, 0.056f, sun)));

    const Color far = Mix({0.07f, 0.10f, 0.20f}, {0.56f, 0.42f, 0.46f}, dawn);
    color = Mix(color, far, Step(-0.002f, 0.002f, y - Ridge(x, 0.58f, 0.06f, 1)));

    // Smoke drifts with the wind, lit from below.
    const float rise = std::clamp((0.66f - y) / 0.66f, 0.0f, 1.0f);
    const float drift = x - 0.66f - rise * 0.35f;
    // Adding time to y makes the pattern climb, and taking it from x moves it to the right. The
    // plume widens with its height, and the last factor hides it at the ground.
    const float smoke = Clouds(drift * 4 - time * 0.2f, y * 4 + time * 0.55f) *
                        std::exp(-drift * drift / (0.02f + 0.12f * rise)) * Step(0, 0.1f, rise);
    color = Mix(color, Mix({0.05f, 0.04f, 0.05f}, {0.85f, 0.32f, 0.10f}, blaze * (0.75f - rise * 1.5f)),
                smoke * (0.9f - 0.5f * dawn));

    // Flames lick over the roofs, and stand in the windows.
    const auto flames = [&](float reach) {
        // Low places get a bonus of up to 0.55 and places far from the middle a penalty, so the
        // noise passes the threshold in tongues that narrow upwards. A larger reach gives a wider
        // fire.
        const float foot = std::clamp((y - 0.30f) / 0.34f, 0.0f, 1.0f);
        const float wild = Clouds(x * 13, y * 7 + time * 3.1f);
        const float middle = std::fabs(x - 0.66f) / reach;
        return blaze * Step(0.22f, 0.36f, y) *
               Step(0.50f, 0.85f, wild + foot * 0.55f - middle * 0.42f - 0.12f);
    };
    const Color fire = Mix({0.95f, 0.28f, 0.05f}, {1, 0.86f, 0.42f}, Clouds(x * 9, y * 9 + time * 4));
    // This fire is hidden by the keep, which is painted later; the weaker, narrower one after the
    // keep is added on top, so that flames seem to stand on both sides of it.
    if (y < 0.66f) color = Mix(color, fire, flames(0.30f) * 0.9f);
    const float keep = Keep(x, y);
    Color wall = Mix({0.03f, 0.02f, 0.03f}, {0.20f, 0.14f, 0.17f}, dawn);
    // Coordinates within a grid of windows, about 0 at each window's middle. fmod keeps the sign
    // of its argument, so 10 is added to keep it positive to the left of the keep.
    const float across = std::fmod(x - 0.66f + 10, 0.05f) - 0.025f, up = std::fmod(y + 0.03f, 0.105f) - 0.05f;
    const auto hasWall = [&](float side) {  // all of a window lies within the keep, or none is there
        // x - across and y - up are the window's middle. The corners tested lie 0.014 and 0.02
        // from it, a little beyond the window's 0.008 and 0.016, which leaves a rim of wall.
        return std::max(Keep(x - across + side, y - up - 0.02f), Keep(x - across + side, y - up + 0.02f)) < 0;
    };
    if (std::fabs(across) < 0.008f && std::fabs(up) < 0.016f && hasWall(-0.014f) && hasWall(0.014f))
        wall = Mix(wall, fire, blaze);
    color = Mix(color, wall, Step(0.0015f, -0.0015f, keep));
    if (y < 0.66f) color = Add(color, fire, flames(0.22f) * 0.35f);

    const Color land = Mix({0.03f, 0.035f, 0.06f}, {0.24f, 0.19f, 0.22f}, dawn);
    color =
        Mix(color,
            Add(land, {0.5f, 0.16f, 0.03f}, blaze * std::exp(-std::hypot(x - 0.66f, (y - 0.66f) * 2.5f) * 5)),
            Step(-0.002f, 0.002f, y - Ridge(x, 0.67f, 0.02f, 3)));
    // Light in the air over all that is painted so far. The noise runs along time alone, so the
    // whole glow flickers together.
    color =
        Add(color, {0.55f, 0.17f, 0.04f},
            blaze * (0.45f + 0.08f * Noise(time * 9, 0)) * std::exp(-std::hypot(x - 0.66f, y - 0.5f) * 3.2f));

    for (int i = 0; i < 60; ++i) {  // embers
        // Each ember repeats its flight at its own pace, from 0.12 to 0.24 flights a second. Its
        // hashes depend on i alone, so it keeps its course from frame to frame; it has faded out
        // by the time it starts again.
        const float life = std::fmod(time * (0.12f + 0.12f * Hash(i, 1)) + Hash(i, 2), 1.0f);
        const float ex = 0.46f + 0.4f * Hash(i, 3) + life * 0.5f + 0.02f * std::sin(time * 3 + float(i));
        const float distance = std::hypot(x - ex, y - (0.62f - life * 0.62f));
        if (distance < 0.006f)
            color = Add(color, {1, 0.55f, 0.15f}, blaze * (1 - life) * Step(0.005f, 0.001f, distance));
    }

    // Somebody carries the banner over the near hill.
    const float ground = Ridge(x, 0.87f, 0.05f, 4.4f);
    const Color near = Mix({0.008f, 0.010f, 0.02f}, {0.09f, 0.065f, 0.09f}, dawn);
    // The walker goes from 0.98 to 1.36 in ten seconds. The cosine lifts the body most when the
    // stride is zero, that is, when the legs pass each other.
    const float px = 0.98f + 0.038f * time, stride = std::sin(time * 5) * 0.016f,
                py = Ridge(px, 0.87f, 0.05f, 4.4f) - std::fabs(std::cos(time * 5)) * 0.003f;
    const float wave = 0.008f * std::sin((x - px) * 38 + time * 6);
    const float pole = Line(x, y, px + 0.022f, py - 0.02f, px + 0.03f, py - 0.27f, 0.0022f);
    // flagX is measured backwards from the pole, so the cloth trails behind the walker. The clamp
    // lets the wave grow from nothing at the pole to its full size 0.11 away.
    const float flagX = px + 0.03f - x, flagY = y - (py - 0.262f) - wave * std::clamp(flagX * 9, 0.0f, 1.0f);
    const float flag = std::max({-flagX, flagX - 0.125f, -flagY, flagY - 0.085f});
    color = Mix(color, Mix({0.30f, 0.03f, 0.04f}, {0.80f, 0.14f, 0.12f}, dawn + wave * 14),
                Step(0.0015f, -0.0015f, flag));
    const float cloak = std::max(
        {std::fabs(x - px) - 0.010f - 0.016f * (y - py + 0.085f) / 0.07f, y - py + 0.018f, py - 0.088f - y});
    const float body = std::min({std::hypot(x - px - 0.002f, y - py + 0.097f) - 0.0125f, cloak,
                                 Line(x, y, px, py - 0.03f, px + stride, py + 0.002f, 0.005f),
                                 Line(x, y, px, py - 0.03f, px - stride, py + 0.002f, 0.005f),
                                 Line(x, y, px, py - 0.072f, px + 0.024f, py - 0.06f, 0.004f), pole});
    color = Mix(color, near, Step(0.0015f, -0.0015f, body));
    // Painted after the figure, so the hill covers a foot that reaches below the ground.
    color = Mix(color, near, Step(-0.002f, 0.002f, y - ground));
    // Black at the start, fully shown from 0.8 to 9.1 seconds, and black again from 9.9.
    const float shown = Step(0, 0.8f, time) * (1 - Step(float(seconds) - 0.9f, float(seconds) - 0.1f, time));
    return Mix({}, color, shown);
}

// Four workers take every fourth row each, so they never write the same pixel and need no lock.
// The jthreads join when workers is destroyed, before the things captured by reference go; on
// return the picture is complete.
void Paint(std::vector<unsigned char>& pixels, float time) {
    const auto paint = [&](int first, int step) {
        for (int row = first; row < height; row += step)
            for (int column = 0; column < width; ++column) {
                // Both coordinates are divided by the height, which keeps circles round.
                const Color color = At((float(column) + 0.5f) / height, (float(row) + 0.5f) / height, time);
                const float grain = (Hash(column, row + int(time * 999)) - 0.5f) *
                                    0.012f;  // grain keeps bands of colour from showing in the sky
                unsigned char* const pixel = &pixels[std::size_t(row * width + column) * 3];
                const float parts[] = {color.r, color.g, color.b};
                for (int i = 0; i < 3; ++i)
                    pixel[i] = static_cast<unsigned char>(std::clamp(parts[i] + grain, 0.0f, 1.0f) * 255);
            }
    };
    const int count = 4;
    std::vector<std::jthread> workers;
    for (int i = 0; i < count; ++i) workers.emplace_back(paint, i, count);
}

// FFmpeg's functions report failure by a negative number. This ends the program with exit code 1,
// so code after a Check can rely on the call.
int Check(int result, const char* what) {
    if (result >= 0) return result;
    std::fprintf(stderr, "%s: %d\n", what, result);
    std::exit(1);
}

}  // namespace

int main(int, char** arguments) {
    AVFormatContext* file = nullptr;
    Check(avformat_alloc_output_context2(&file, nullptr, nullptr, arguments[1]), "file");
    const AVCodec* codec = avcodec_find_encoder_by_name("libx264");
    if (!codec) codec = avcodec_find_encoder(AV_CODEC_ID_MPEG4);
    AVStream* const stream = avformat_new_stream(file, codec);
    AVCodecContext* const encoder = avcodec_alloc_context3(codec);
    encoder->width = width;
    encoder->height = height;
    // One tick is one frame, so the frame number can serve as pts.
    encoder->time_base = {1, rate};
    encoder->framerate = {rate, 1};
    encoder->pix_fmt = AV_PIX_FMT_YUV420P;
    encoder->bit_rate = 1'000'000;
    // The global header lets the container keep the codec's headers once, outside of the packets.
    // These settings have to be made before the encoder is opened.
    encoder->flags |= AV_CODEC_FLAG_GLOBAL_HEADER | AV_CODEC_FLAG_BITEXACT;
    av_opt_set(encoder->priv_data, "preset", "slow", 0);
    Check(avcodec_open2(encoder, codec, nullptr), "encoder");
    Check(avcodec_parameters_from_context(stream->codecpar, encoder), "stream");
    stream->time_base = encoder->time_base;
    file->flags |= AVFMT_FLAG_BITEXACT;
    Check(avio_open(&file->pb, arguments[1], AVIO_FLAG_WRITE), arguments[1]);
    Check(avformat_write_header(file, nullptr), "header");

    AVFrame* const frame = av_frame_alloc();
    frame->format = encoder->pix_fmt;
    frame->width = width;
    frame->height = height;
    Check(av_frame_get_buffer(frame, 0), "frame");
    SwsContext* const scaler = sws_getContext(width, height, AV_PIX_FMT_RGB24, width, height,
                                              encoder->pix_fmt, SWS_BICUBIC, nullptr, nullptr, nullptr);
    std::vector<unsigned char> pixels(std::size_t(width) * height * 3);
    AVPacket* const packet = av_packet_alloc();
    // Runs once more than there are frames: the last round sends a null frame, which makes the
    // encoder give out the packets it still holds back.
    for (int i = 0; i <= rate * seconds; ++i) {
        const bool isLast = i == rate * seconds;
        if (!isLast) {
            Paint(pixels, float(i) / rate);
            const unsigned char* const rows[] = {pixels.data()};
            const int strides[] = {width * 3};
            // The encoder may still refer to the buffer of an earlier frame; this gives the frame
            // a buffer of its own before it is painted over.
            Check(av_frame_make_writable(frame), "frame");
            sws_scale(scaler, rows, strides, 0, height, frame->data, frame->linesize);
            frame->pts = i;
        }
        Check(avcodec_send_frame(encoder, isLast ? nullptr : frame), "encoding");
        // One frame may yield no packet or several, so this reads until the encoder has none.
        while (avcodec_receive_packet(encoder, packet) == 0) {
            // Writing the header may have changed the stream's time base, so times are converted
            // from the encoder's.
            av_packet_rescale_ts(packet, encoder->time_base, stream->time_base);
            packet->stream_index = stream->index;
            // Takes over the packet's data and leaves it blank, ready for the next round.
            Check(av_interleaved_write_frame(file, packet), "writing");
        }
    }
    Check(av_write_trailer(file), "end");
    avio_closep(&file->pb);
}
