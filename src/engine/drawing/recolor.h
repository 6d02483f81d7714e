// Recoloured sheets: painted once for each set of colours, and kept as long as they are in use.
#pragma once

#include <map>

#include "engine/drawing/texture.h"

namespace engine {

// The share of a picture that is seen at each corner of an 8 x 8 grid over it, the top row first.
struct ShareGrid {
    static constexpr int side = 8;
    std::array<std::array<float, side + 1>, side + 1> rows;
};

class Recolored {
public:
    // The parts that the mask marks red, green and blue take these colours; their shading stays.
    const std::shared_ptr<Texture>& Dyed(const std::shared_ptr<Texture>& sheet,
                                         const std::shared_ptr<Texture>& mask, Rgba red, Rgba green,
                                         Rgba blue);
    const std::shared_ptr<Texture>& Grey(const std::shared_ptr<Texture>& sheet);
    // White wherever the sheet shows something, for tinting as a whole.
    const std::shared_ptr<Texture>& Silhouette(const std::shared_ptr<Texture>& sheet);
    // The shares of a picture below a covering: all where the covering is white, nothing where it is black or
    // clear.
    const ShareGrid& Shares(const std::shared_ptr<Texture>& covering);
    void ReleaseUnused();
    std::size_t newBytes() const { return m_newBytes; }  // of what was painted since

private:
    enum class Kind { dyed, grey, silhouette };
    using Key = std::tuple<Kind, std::shared_ptr<Texture>, std::shared_ptr<Texture>, std::array<Rgba, 3>>;

    std::shared_ptr<Texture>& Place(Kind kind, const std::shared_ptr<Texture>& sheet,
                                    const std::shared_ptr<Texture>& mask = nullptr,
                                    std::array<Rgba, 3> colors = {});

    // Neighbouring pixels that a mask marks alike. Most pixels are in none of these.
    struct Stretch {
        std::size_t begin, end;
        Rgba dye;
    };
    const std::vector<Stretch>& MarkedBy(const std::shared_ptr<Texture>& mask);

    // Nobody else holds a recoloured sheet, so it counts as in use while it is drawn.
    struct Painted {
        std::shared_ptr<Texture> texture;
        std::int64_t frame = 0;  // in which it was last asked for
    };
    std::map<Key, Painted> m_all;
    // What was read from a texture doesn't keep the texture in memory.
    template <class T>
    using ReadFrom = std::map<std::weak_ptr<Texture>, T, std::owner_less<>>;
    ReadFrom<std::vector<Stretch>> m_marked;
    ReadFrom<ShareGrid> m_shares;
    std::size_t m_newBytes = 0;
};

}  // namespace engine
