/*
 * Fills the widgets that guild war screens share: lists, icons, bars and labels are found by name
 * beneath an engine object and set from table rows. The free functions draw once from their
 * arguments and keep nothing. The three components keep their data and selection, and a tap
 * changes that state and then runs UpdateUI(), which draws it all again. Clicks are therefore set
 * anew on each pass, and they capture table pointers or ids by value, not places in a list.
 */
#include "guildwar/hud/corps_views.h"

#include "core/looks/prefabs_lib.h"
#include "core/looks/sprites_lib.h"
#include "core/texts/number_util.h"
#include "data/tables/guild_war.h"
#include "data/tables/texts.h"
#include "guildwar/entities/corps.h"
#include "ui/cells.h"
#include "ui/widget_util.h"

namespace GuildWar {

COMPONENT(CorpsJobList)
COMPONENT(CorpsSkillView)
COMPONENT(PassiveView)

static const engine::Object* Cell(const char* name) {
    return PrefabsLib::GetPrefab(std::string("Prefabs/GUIPrefabs/GuildWar/") + name);
}

void ShowIcon(engine::Object* sprite, std::string_view atlas, std::string_view icon) {
    // If the atlas or the icon in it is not found, an empty frame is set, so the sprite does not
    // go on showing an earlier picture.
    const auto pictures = SpritesLib::GetGuildWarSkillAtlas(atlas);
    const engine::SpriteFrame* const frame = pictures ? pictures->Find(icon) : nullptr;
    Util::SetUISprite(sprite, frame ? *frame : engine::SpriteFrame());
}

void ShowPassiveIcons(engine::Object* list, const std::vector<UIGuildWarPassiveData>& kinds, int most) {
    Util::Cells cells(list, Cell("PassiveIcon"));
    for (const UIGuildWarPassiveData& kind : kinds) {
        // Kinds without a row or an icon name are passed over before a cell is taken, so they use
        // up none of the places. With most 2 and kinds A, B without icon, C and D, the cells show
        // A and C.
        const GuildWarPassiveAttribute* const look = kind.p_passiveAttribute;
        engine::Object* const cell =
            look && !look->icon.empty() && cells.count() < most ? cells.Next() : nullptr;
        if (cell) ShowIcon(cell->Find("Icon"), look->atlas, look->icon);
    }
    cells.End();
}

static const char* GetTileHeightString(int height) {
    constexpr const char* texts[] = {"", "높이: 저", "높이: 중", "높이: 고", "높이: 최고"};
    // Heights from 255 up mean impassable and are tested before the table. 1 to 4 have a name, so
    // 2 gives "높이: 중"; 0, negative heights and those from 5 to 254 give an empty text.
    if (height >= 255) return "높이: 이동불가";
    return height >= 0 && height < static_cast<int>(std::size(texts)) ? texts[height] : "";
}
void ShowGround(const engine::Object& panel, const TileData* tile) {
    Util::SetUILabel(panel.Find("Tile"), tile && tile->p_tileType ? tile->p_tileType->name : Text());
    Util::SetUILabel(panel.Find("Height"),
                     tile && tile->p_tile ? GetTileHeightString(tile->p_tile->height) : "");
}

// ---- Kinds

void CorpsJobList::Fill(const std::function<bool(const GuildWarCorpsJob&)>& filter, int selectedId) {
    // The previous selection and all unfolded types are forgotten on each fill. If no job passes
    // the filter, selected() stays null and onSelect is not called.
    m_jobs.clear();
    m_open.clear();
    m_selected = nullptr;
    for (const GuildWarCorpsJob& job : Rows<GuildWarCorpsJob>())
        if (job.corpsJobType > 0 && filter(job)) m_jobs.push_back(&job);
    // Sorting by type first puts jobs of one type side by side. UpdateUI() depends on it, as it
    // starts a heading whenever the type changes; within a type orderNumber decides.
    std::ranges::stable_sort(m_jobs, {}, [](const GuildWarCorpsJob* job) {
        return std::pair(job->corpsJobType, job->orderNumber);
    });
    // An id that is not among the filtered jobs, such as 0 when no job has it, falls back to the
    // first job in sorted order.
    const auto wanted = std::ranges::find(m_jobs, selectedId, &GuildWarCorpsJob::id);
    if (!m_jobs.empty()) Select(wanted == m_jobs.end() ? *m_jobs.front() : **wanted);
}

void CorpsJobList::Select(const GuildWarCorpsJob& job) {
    // Selection and unfolding are stored before the redraw, which reads both, and onSelect comes
    // last, so a listener that asks selected() gets the new job.
    m_selected = &job;
    m_open.insert(job.corpsJobType);
    UpdateUI();
    onSelect(job);
}

void CorpsJobList::UpdateUI() {
    Util::Cells rows(&object(), Cell("CorpsInfoNameListItem"));
    // 0 stands for no heading yet. Fill() lets only types above 0 in, so the first job differs
    // from it and gets a heading.
    int type = 0;
    for (const GuildWarCorpsJob* const job : m_jobs) {
        const bool isOpen = m_open.contains(job->corpsJobType);
        // exchange() stores the job's type and returns the one before, so this holds at the first
        // job of each type. For types 1, 1, 2 the comparisons are 0 with 1, 1 with 1 and 1 with 2,
        // which gives two headings.
        if (std::exchange(type, job->corpsJobType) != job->corpsJobType) {
            engine::Object* const head = rows.Next();
            if (!head) return;
            Util::SetUILabel(head->Find("Type"), GetCorpsJobName(GuildWarCorpsJobType{type}));
            // Headings and jobs use the same prefab, so each of them also clears or hides the
            // parts that belong to the other.
            Util::SetUILabel(head->Find("Name"), "");
            Util::SetObjectVisible(head->Find("Select"), false);
            Util::SetObjectVisible(head->Find("Open"), !isOpen);
            Util::ReplaceButtonClick(head, {this, [this, type] {
                                                // erase() returns 0 if the type was folded, and then
                                                // it is unfolded. Other types keep their state, so
                                                // several can be open at once.
                                                if (m_open.erase(type) == 0) m_open.insert(type);
                                                UpdateUI();
                                            }});
        }
        engine::Object* const row = isOpen ? rows.Next() : nullptr;
        if (!row) continue;
        Util::SetUILabel(row->Find("Type"), "");
        Util::SetUILabel(row->Find("Name"), job->name);
        Util::SetObjectVisible(row->Find("Select"), job == m_selected);
        Util::SetObjectVisible(row->Find("Open"), false);
        Util::ReplaceButtonClick(row, {this, [this, job] {
                                           // canChoose is read at the moment of the tap, so it can
                                           // be changed without a new fill. While it is false,
                                           // headings still fold and unfold.
                                           if (canChoose && job != m_selected) Select(*job);
                                       }});
    }
    rows.End();
}

// ---- Functions of corps

std::vector<int> FunctionsOf(const GuildWarCorpsJob& job) {
    std::vector<int> functions{job.basicAttackFunctionId};
    functions.insert(functions.end(), job.functionId.begin(), job.functionId.end());
    // Ids below 1 are empty places in the table. A basic attack 5 with functions 0, 8 and 0
    // becomes 5, 8; without a basic attack the first real function leads.
    std::erase_if(functions, [](int id) { return id < 1; });
    return functions;
}

void ShowRank(const engine::Object* marks, const GuildWarCorpsJob& job) {
    // Marks count from 0: at rank 3 the marks 0 to 2 are active and the rest are not. Null marks
    // end the loop before it starts.
    for (int i = 0; marks && i < marks->childCount(); ++i) marks->Child(i)->SetActive(i < job.corpsJobRank);
}

static float ShareOf(std::int64_t value, std::int64_t most) {
    // A maximum of 0 or less gives an empty gauge instead of a division by zero, and values beyond
    // either end are held at 0 or 1: 150 of 100 fills the bar, no more.
    return most > 0 ? std::clamp(static_cast<float>(value) / static_cast<float>(most), 0.0f, 1.0f) : 0;
}
void ShowBar(const engine::Object* bar, std::int64_t value, std::int64_t most) {
    if (!bar) return;
    Util::SetUIGauge(bar->Find("Fill"), ShareOf(value, most));
    // The label takes the numbers as they are; only the gauge is clamped.
    Util::SetUILabel(bar->Find("Value"), {"{0} / {1}", Util::Commify(value), Util::Commify(most)});
}
void ShowStat(const engine::Object* stat, int shown, float share) {
    if (!stat) return;
    Util::SetUIGauge(stat->Find("Fill"), share);
    Util::SetUILabel(stat->Find("Value"), Util::Commify(shown));
}
void ShowStat(const engine::Object* stat, int value) {
    ShowStat(stat, value,
             ShareOf(value, GetPermanentDataGuildWarConst(EGuildWarConstantsId::corpsMaxStatGauge)));
}
void ShowMovement(const engine::Object* stat, int move) {
    // The label drops the last digit while the gauge compares the undivided value, so a move of 45
    // reads 4 but fills the bar by 45 of corpsMaxMoveGauge.
    ShowStat(stat, move / 10,
             ShareOf(move, GetPermanentDataGuildWarConst(EGuildWarConstantsId::corpsMaxMoveGauge)));
}
void ShowExp(const engine::Object* bar, const CorpsData& corps) {
    const GuildWarLevelExp* const row = Rows<GuildWarLevelExp>()[corps.level()];
    // corpsExpSum is taken off so that the bar starts empty at the level. With CurrentExp 350, a
    // sum of 300 and a need of 200 it shows 50 / 200, a quarter full.
    if (corps.level() < corps.maxLevel() && row)
        return ShowBar(bar, corps.CurrentExp() - row->corpsExpSum, row->corpsNeedExp);
    // At the highest level, or without a row for the level, the bar is full. ShowBar() writes "1 /
    // 1" into the label, so "MAX" has to be set after it.
    ShowBar(bar, 1, 1);
    if (bar) Util::SetUILabel(bar->Find("Value"), "MAX");
}

void CorpsSkillView::Show(std::vector<int> functionIds) {
    m_functions = std::move(functionIds);
    // A job without functions hides the whole view, and the selection is left alone, as front()
    // needs at least one id.
    object().SetActive(!m_functions.empty());
    if (!m_functions.empty()) Select(m_functions.front());
}
void CorpsSkillView::Select(int functionId) {
    m_selected = functionId;
    UpdateUI();
}

void CorpsSkillView::UpdateUI() {
    Util::Cells icons(object().Find("Icons"), Cell("CorpsFunction"));
    for (const int id : m_functions) {
        const GuildWarCombatActiveFunction* const function = Rows<GuildWarCombatActiveFunction>()[id];
        // Ids without a table row are skipped before a cell is taken, so they leave no blank icon.
        engine::Object* const icon = function ? icons.Next() : nullptr;
        if (!icon) continue;
        ShowIcon(icon->Find("Icon"), function->atlas, function->icon);
        Util::SetObjectVisible(icon->Find("Select"), id == m_selected);
        Util::ReplaceButtonClick(icon, {this, [this, id] { Select(id); }});
    }
    icons.End();
    const GuildWarCombatActiveFunction* const function = Rows<GuildWarCombatActiveFunction>()[m_selected];
    if (!function) return;
    const StringDefine* const type = Rows<StringDefine>()[function->functionTypeId];
    Util::SetUILabel(object().Find("Name"), function->name);
    Util::SetUILabel(object().Find("Type"), type ? type->txt : "");
    Util::SetUILabel(object().Find("Cost"), {"기력: {0}", function->actionPoint});
    Util::SetUILabel(object().Find("Desc"), function->desc);
    Util::SetUITexture(object().Find("HitRange"),
                       SpritesLib::GetGuildWarTargetRangeTexture(function->targetRange));
    Util::SetUITexture(object().Find("EffectRange"),
                       SpritesLib::GetGuildWarTargetEffectTexture(function->effectArea));
}

// ---- Passives

// The end of the next passive of this kind that counts; 0: none does.
static int EndOf(const UIGuildWarPassiveData& kind) {
    int end = 0;
    // An end of 0 in the result means none found yet, and the earliest end wins: enabled parts
    // ending at 0, 50 and 30 give 30. Parts that are not enabled are ignored even if they end
    // sooner.
    for (const auto& part : kind.parts)
        if (part.enabled && part.end_date > 0) end = end ? std::min(end, part.end_date) : part.end_date;
    return end;
}

void PassiveView::Show(std::vector<UIGuildWarPassiveData> kinds, int now) {
    m_kinds = std::move(kinds);
    m_now = now;
    // Popups call this again and again while open, so a selected kind that is still present stays
    // unfolded. Only when it has gone does the selection move to the first kind, or to null on an
    // empty list.
    if (std::ranges::find(m_kinds, m_selected, &UIGuildWarPassiveData::p_passiveAttribute) == m_kinds.end())
        m_selected = m_kinds.empty() ? nullptr : m_kinds.front().p_passiveAttribute;
    UpdateUI();
}

void PassiveView::UpdateUI() {
    Util::Cells rows(object().Find("Scroll View/Grid"), Cell("PassiveRow"));
    const auto add = [&](const Row& shown) {
        if (engine::Object* const row = rows.Next()) ShowRow(*row, shown);
    };
    for (const UIGuildWarPassiveData& kind : m_kinds) {
        const GuildWarPassiveAttribute* const look = kind.p_passiveAttribute;
        if (!look) continue;
        add({look, kind.passiveValue, EndOf(kind), false, true});
        // A single cause would only repeat the row of its kind, so parts follow only from two on.
        // A selected kind with three parts takes four rows, its own first.
        if (look != m_selected || kind.parts.size() < 2) continue;
        for (const auto& part : kind.parts)
            add({look, part.p_passiveList->passiveValue, part.end_date, true, part.enabled});
    }
    Util::SetObjectVisible(object().Find("None"), rows.count() == 0);
    rows.End();
}

void PassiveView::ShowRow(engine::Object& row, const Row& shown) {
    const GuildWarPassiveAttribute& look = *shown.look;
    ShowIcon(row.Find("Icon"), look.atlas, look.icon);
    Util::SetUILabel(row.Find("Name"), {"{0}", GetPassiveAttributeName(look, shown.value)});
    Util::SetUILabel(
        row.Find("Desc"),
        {"{0}", shown.isPart ? std::string() : GetPassiveAttributeDescription(look, shown.value)});
    // An end of 0 leaves the time blank, while an end already past is shown as 0: with end 100 and
    // now 130, max() stops the text from getting -30.
    Util::SetUILabel(
        row.Find("Time"),
        {"{0}", shown.end > 0 ? GetShortTimeSpanText(std::max(0, shown.end - m_now)) : std::string()});
    Util::SetObjectVisible(row.Find("Back"), !shown.isPart);
    Util::SetObjectVisible(row.Find("Select"), !shown.isPart && &look == m_selected);
    Util::SetObjectVisible(row.Find("Dim"), !shown.counts);
    // The click captures the address of the table row, not of shown, which is gone after this
    // call. A tap on a part selects the kind that is already unfolded.
    Util::ReplaceButtonClick(&row, {this, [this, kind = &look] {
                                        m_selected = kind;
                                        UpdateUI();
                                    }});
}

void ShowPassives(engine::Object* list, const std::vector<int>& passiveListIds) {
    Util::Cells rows(list, Cell("CorpsPassiveListItem"));
    for (const int id : passiveListIds) {
        const GuildWarPassiveList* const entry = Rows<GuildWarPassiveList>()[id];
        // Two lookups are needed, from the list entry to its attribute; the entry brings the value
        // and the attribute the name and icon. If either is not found, no row is taken.
        const auto* const kind =
            entry ? Rows<GuildWarPassiveAttribute>()[entry->passiveAttributeId] : nullptr;
        engine::Object* const row = kind ? rows.Next() : nullptr;
        if (!row) continue;
        ShowIcon(row->Find("Icon"), kind->atlas, kind->icon);
        Util::SetUILabel(row->Find("Name"), {"{0}", GetPassiveAttributeName(*kind, entry->passiveValue)});
    }
    rows.End();
}

}  // namespace GuildWar
