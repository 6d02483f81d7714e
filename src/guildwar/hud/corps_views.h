// Widgets about corps for several screens of the guild war: lists of their kinds, functions and passives.
#pragma once

#include <functional>
#include <set>

#include "core/enums/guild_war.h"
#include "engine/objects/callback.h"
#include "engine/objects/object.h"
#include "guildwar/entities/names.h"

struct GuildWarCorpsJob;

namespace GuildWar {

class CorpsData;
class TileData;

// Kinds of corps under the names of their types, which a tap folds up.
class CorpsJobList : public engine::Component {
public:
    static void Describe(engine::ComponentClass&) {}

    engine::Callback<void(const GuildWarCorpsJob&)> onSelect;
    // Shows the jobs that the filter lets pass. The selected job's type is unfolded; selectedId 0: the first
    // job is selected.
    void Fill(const std::function<bool(const GuildWarCorpsJob&)>& filter, int selectedId = 0);
    const GuildWarCorpsJob* selected() const { return m_selected; }
    bool canChoose = true;

private:
    void Select(const GuildWarCorpsJob& job);
    void UpdateUI();

    std::vector<const GuildWarCorpsJob*> m_jobs;
    const GuildWarCorpsJob* m_selected = nullptr;
    std::set<int> m_open;  // types that are unfolded
};

// Signs of a corps' functions; the selected function is told in full.
class CorpsSkillView : public engine::Component {
public:
    static void Describe(engine::ComponentClass&) {}
    void Show(std::vector<int> functionIds);  // the functions of a job, its attack first

private:
    void Select(int functionId);
    void UpdateUI();

    std::vector<int> m_functions;
    int m_selected = 0;
};
std::vector<int> FunctionsOf(const GuildWarCorpsJob& job);
// Shows as many marks as the job's rank.
void ShowRank(const engine::Object* marks, const GuildWarCorpsJob& job);

// Bars have a "Fill" and a "Value".
void ShowBar(const engine::Object* bar, std::int64_t value, std::int64_t most);
// A "Stat" with a bar up to the highest value there is.
void ShowStat(const engine::Object* stat, int value);
void ShowStat(const engine::Object* stat, int shown, float share);
void ShowMovement(const engine::Object* stat, int move);
void ShowExp(const engine::Object* bar, const CorpsData& corps);  // from the corps' level to the next

// The passives on a corps or building, one kind after the other. The selected kind is unfolded into its
// causes; those that don't count are pale.
class PassiveView : public engine::Component {
public:
    static void Describe(engine::ComponentClass&) {}
    void Show(std::vector<UIGuildWarPassiveData> kinds, int now);

private:
    struct Row {
        const GuildWarPassiveAttribute* look;
        int value, end;
        bool isPart, counts;
    };
    void UpdateUI();
    void ShowRow(engine::Object& row, const Row& shown);

    std::vector<UIGuildWarPassiveData> m_kinds;
    int m_now = 0;
    const GuildWarPassiveAttribute* m_selected = nullptr;
};

// Shows a sign from an atlas of functions or passives.
void ShowIcon(engine::Object* sprite, std::string_view atlas, std::string_view icon);
// Shows the signs of passives, the most important first.
void ShowPassiveIcons(engine::Object* list, const std::vector<UIGuildWarPassiveData>& kinds, int most);
// Shows the ground of a tile on the panel's "Tile" and "Height"; both are empty without a tile.
void ShowGround(const engine::Object& panel, const TileData* tile);
// Shows passives as rows (PassiveRow) of a list, by GuildWarPassiveLists ids.
void ShowPassives(engine::Object* list, const std::vector<int>& passiveListIds);

}  // namespace GuildWar
