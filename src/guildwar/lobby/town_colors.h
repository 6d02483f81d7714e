// The guilds that the player keeps an eye on, each in a colour of the player's choice. They are kept on the
// device, by battle world; changes last once they are saved.
#pragma once

#include <vector>

#include "core/json.h"
#include "core/singleton.h"
#include "engine/math.h"

class GuildWarTownColors : public Singleton<GuildWarTownColors> {
public:
    struct TownColor {
        int index = 0;  // of the colour
        std::uint64_t ownerGuildId = 0;
        // The guild's name and mark, as they were known last.
        std::string name;
        int emblemIndex = 0;
        int rank = 0;  // isn't saved

        void Read(const JsonObject& json);
        engine::Color color() const { return ColorOf(index); }
    };
    static constexpr int colors = 21;  // three palettes of seven
    static engine::Color ColorOf(int index);

    int SelectedGuildWarWorld() const { return m_world; }
    void UpdateGuildWarColor(int battleWorldId);  // reads the colours of another battle world
    void RefreshGuildColor();                     // goes back to the saved colours
    void SaveTownColor() const;

    const std::vector<TownColor>& all() const { return m_all; }
    const TownColor* Find(std::uint64_t guildId) const;
    // Pale white for guilds without a colour.
    engine::Color GetTownColorWithGuildId(std::uint64_t guildId) const;
    // A guild has one colour at most.
    void SetTownColorWithGuildId(TownColor color);
    void RemoveTownColorWithGuildId(std::uint64_t guildId);

private:
    std::string Key() const;

    int m_world = 0;
    std::vector<TownColor> m_all;
};
