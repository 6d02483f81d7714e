/*
 * Paints recoloured copies of sheets pixel by pixel and keeps them by kind, sheet, mask and
 * colours. Dyed, Grey and Silhouette first ask Place for their slot, which notes the current
 * frame, and paint only if the slot is empty. What is read from masks and coverings is kept apart,
 * under weak pointers. The references handed out point into these maps, so they last only until
 * ReleaseUnused removes the entry.
 */
#include "engine/drawing/recolor.h"

#include "engine/application.h"

namespace engine {
namespace {

// The weights add up to 256, so that white stays 255 after the shift.
int Luminance(const Rgba& color) { return (color.r * 77 + color.g * 151 + color.b * 28) >> 8; }

}  // namespace

std::shared_ptr<Texture>& Recolored::Place(Kind kind, const std::shared_ptr<Texture>& sheet,
                                           const std::shared_ptr<Texture>& mask, std::array<Rgba, 3> colors) {
    // Entries of a std::map stay where they are when others are added, so the caller can fill the
    // slot through the reference.
    Painted& painted = m_all[{kind, sheet, mask, colors}];
    painted.frame = Application::instance().time().frame;
    if (!painted.texture)
        m_newBytes += sizeof(Rgba) * static_cast<std::size_t>(sheet->width() * sheet->height());
    return painted.texture;
}

const std::vector<Recolored::Stretch>& Recolored::MarkedBy(const std::shared_ptr<Texture>& mask) {
    const auto [entry, isNew] = m_marked.try_emplace(mask);
    if (!isNew) return entry->second;
    // A mask that is never shown needn't stay in memory: it can be unpacked again.
    const bool canGo = !mask->Unpacked().data.empty() && !mask->m_path.empty();
    const Pixels pixels = canGo ? std::exchange(mask->m_pixels, {}) : mask->Read();
    std::vector<Stretch>& stretches = entry->second;
    for (std::size_t i = 0; i < pixels.data.size(); ++i) {
        const Rgba& dye = pixels.data[i];
        if (dye.r + dye.g + dye.b == 0) continue;
        // A stretch goes on only while pixels follow each other with the same dye. Pixels of
        // black, A, A, B give {1, 3, A} and {3, 4, B}.
        if (stretches.empty() || stretches.back().end != i || stretches.back().dye != dye)
            stretches.push_back({i, i, dye});
        stretches.back().end = i + 1;
    }
    stretches.shrink_to_fit();
    return stretches;
}

const std::shared_ptr<Texture>& Recolored::Dyed(const std::shared_ptr<Texture>& sheet,
                                                const std::shared_ptr<Texture>& mask, Rgba red, Rgba green,
                                                Rgba blue) {
    auto& made = Place(Kind::dyed, sheet, mask, {red, green, blue});
    if (made) return made;
    // Stretches count through the mask's pixels and fit only a sheet of the same size. Any other
    // sheet is stored undyed in the slot.
    if (mask->size() != sheet->size()) return made = sheet;
    Pixels pixels = sheet->Read();
    for (const auto& [begin, end, dye] : MarkedBy(mask)) {
        // The part that the mask leaves free keeps the pixel's own colour. Where the channels add
        // up to more than 255, dividing by their sum keeps the result within a byte.
        const int amount = dye.r + dye.g + dye.b, rest = std::max(255 - amount, 0), whole = amount + rest;
        for (std::size_t i = begin; i < end; ++i) {
            Rgba& pixel = pixels.data[i];
            if (pixel.a == 0) continue;
            const int light = Luminance(pixel);
            const auto mix = [&, &dye = dye](int own, int r, int g, int b) {
                // Shading comes from the old brightness: a grey of 100 under a full red mark, with
                // a dye channel of 200, becomes 200 * 100 / 255 = 78.
                const int dyed = (dye.r * r + dye.g * g + dye.b * b) * light / 255;
                return static_cast<std::uint8_t>((own * rest + dyed) / whole);
            };
            pixel = {mix(pixel.r, red.r, green.r, blue.r), mix(pixel.g, red.g, green.g, blue.g),
                     mix(pixel.b, red.b, green.b, blue.b), pixel.a};
        }
    }
    return made = std::make_shared<Texture>(std::move(pixels));
}

const std::shared_ptr<Texture>& Recolored::Grey(const std::shared_ptr<Texture>& sheet) {
    auto& made = Place(Kind::grey, sheet);
    if (made) return made;
    Pixels pixels = sheet->Read();
    for (Rgba& pixel : pixels.data) {
        const auto light = static_cast<std::uint8_t>(Luminance(pixel));
        pixel = {light, light, light, pixel.a};
    }
    return made = std::make_shared<Texture>(std::move(pixels));
}

const std::shared_ptr<Texture>& Recolored::Silhouette(const std::shared_ptr<Texture>& sheet) {
    auto& made = Place(Kind::silhouette, sheet);
    if (made) return made;
    Pixels pixels = sheet->Read();
    for (Rgba& pixel : pixels.data) pixel = {255, 255, 255, pixel.a};
    return made = std::make_shared<Texture>(std::move(pixels));
}

const ShareGrid& Recolored::Shares(const std::shared_ptr<Texture>& covering) {
    const auto [entry, isNew] = m_shares.try_emplace(covering);
    if (!isNew) return entry->second;
    const Pixels pixels = covering->Read();
    for (int y = 0; y <= ShareGrid::side; ++y) {
        for (int x = 0; x <= ShareGrid::side; ++x) {
            // The last corner must fall on the last pixel, not behind it: in a width of 64, corner
            // 8 reads column 63 and corner 4 column 31.
            const Rgba& pixel = pixels.At(x * (pixels.width - 1) / ShareGrid::side,
                                          y * (pixels.height - 1) / ShareGrid::side);
            entry->second.rows[static_cast<std::size_t>(y)][static_cast<std::size_t>(x)] =
                static_cast<float>(Luminance(pixel) * pixel.a) / (255 * 255);
        }
    }
    return entry->second;
}

void Recolored::ReleaseUnused() {
    m_newBytes = 0;
    const std::int64_t lastFrame = Application::instance().time().frame - 1;
    std::erase_if(m_all, [=](const auto& entry) {
        // A count of one is the map's own hold. A dyed sheet that was greyed is also held by the
        // key of the grey one, so it can go only in a call after that entry has gone. Whatever was
        // asked for in this frame or the one before stays.
        return entry.second.texture.use_count() <= 1 && entry.second.frame < lastFrame;
    });
    // Must come after the clearing of m_all, whose keys hold masks and sheets in memory.
    const auto hasGone = [](const auto& entry) { return entry.first.expired(); };
    std::erase_if(m_marked, hasGone);
    std::erase_if(m_shares, hasGone);
}

}  // namespace engine
