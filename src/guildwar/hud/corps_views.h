// What several screens of the guild war tell of corps: which kinds there are, what they can do, and what
// helps or hinders them.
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
    // Those that the filter lets pass. The selected one's type is open; 0: the first of all.
    void Fill(const std::function<bool(const GuildWarCorpsJob&)>& filter, int selectedId = 0);
    const GuildWarCorpsJob* selected() const { return m_selected; }
    bool canChoose = true;

private:
    void Select(const GuildWarCorpsJob& job);
    void UpdateUI();

    std::vector<const GuildWarCorpsJob*> m_jobs;
    const GuildWarCorpsJob* m_selected = nullptr;
    std::set<int> m_open;  // types
};

// Signs of what a corps can do; the selected one is told in full.
class CorpsSkillView : public engine::Component {
public:
    static void Describe(engine::ComponentClass&) {}
    void Show(std::vector<int> functionIds);  // those of a job: its attack first

private:
    void Select(int functionId);
    void UpdateUI();

    std::vector<int> m_functions;
    int m_selected = 0;
};
std::vector<int> FunctionsOf(const GuildWarCorpsJob& job);
void ShowRank(const engine::Object* marks, const GuildWarCorpsJob& job);  // as many as its rank

// Bars have a "Fill" and a "Value".
void ShowBar(const engine::Object* bar, std::int64_t value, std::int64_t most);
// A "Stat" with a bar up to the highest value there is.
void ShowStat(const engine::Object* stat, int value);
void ShowStat(const engine::Object* stat, int shown, float share);
void ShowMovement(const engine::Object* stat, int move);
void ShowExp(const engine::Object* bar, const CorpsData& corps);  // from its level to the next

// What helps or hinders somebody, one kind after the other; the selected one with all that it comes from, of
// which what doesn't count is pale.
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

// A sign out of an atlas of functions or passives.
void ShowIcon(engine::Object* sprite, std::string_view atlas, std::string_view icon);
// What helps or hinders somebody, the most important first.
void ShowPassiveIcons(engine::Object* list, const std::vector<UIGuildWarPassiveData>& kinds, int most);
// On what somebody stands: its "Tile" and "Height"; none is no matter.
void ShowGround(const engine::Object& panel, const TileData* tile);
// Passives as rows (PassiveRow) in a list: GuildWarPassiveLists ids.
void ShowPassives(engine::Object* list, const std::vector<int>& passiveListIds);

}  // namespace GuildWar
