/*
 * Shuffles the pictures of a bingo board with random numbers seeded from the event's id. The board
 * depends on nothing else, so a change to a constant, to the starting list or to the order of the
 * draws would give the same event a different board.
 */
#include "commerce/events/bingo_layout.h"

#include <array>
#include <utility>

// A subtractive generator, whose sums wrap at 32 bits.
class SubtractiveRandom {
public:
    explicit SubtractiveRandom(std::uint32_t seed) {
        std::uint32_t last = 161803398u - seed, next = 1;
        m_table[55] = last;
        for (std::size_t i = 1; i < 55; ++i) {
            // 21 and 55 share no factor, so the 54 steps reach each place from 1 to 54 once. Place
            // 0 stays unused.
            const std::size_t place = 21 * i % 55;
            m_table[place] = next;
            next = Fold(last - next);
            last = m_table[place];
        }
        for (int pass = 0; pass < 4; ++pass)
            for (std::size_t i = 1; i < 56; ++i) m_table[i] = Fold(m_table[i] - m_table[1 + (i + 30) % 55]);
    }
    int Below(int limit) {
        // Both places run from 1 to 55 and then start again at 1; the first draw uses 1 and 32.
        m_first = m_first % 55 + 1;
        m_second = m_second % 55 + 1;
        const std::uint32_t drawn = m_table[m_first] = Fold(m_table[m_first] - m_table[m_second]);
        return static_cast<int>(limit *
                                (static_cast<double>(static_cast<std::int32_t>(drawn)) * (1.0 / most)));
    }

private:
    static constexpr std::uint32_t most = 2147483647;
    static std::uint32_t Fold(std::uint32_t value) {
        return static_cast<std::int32_t>(value) < 0 ? value + most : value;
    }

    std::array<std::uint32_t, 56> m_table{};
    std::size_t m_first = 0, m_second = 31;
};

std::vector<int> BingoLayout::PicturesOf(std::uint64_t eventId) {
    std::vector<int> pictures{1,  2,  3,  4,  5,  7,  8,  10, 11, 12, 13, 14, 15,
                              16, 17, 18, 19, 20, 21, 22, 23, 25, 26, 27, 28};
    SubtractiveRandom random(static_cast<std::uint32_t>(eventId % 2147483647));
    // Each draw covers only the places from i on: the first has a limit of 25, the last one of 2.
    for (std::size_t i = 0; i + 1 < pictures.size(); ++i)
        std::swap(
            pictures[i],
            pictures[i + static_cast<std::size_t>(random.Below(static_cast<int>(pictures.size() - i)))]);
    pictures.insert(pictures.end(), {9, 24, 6});
    return pictures;
}
