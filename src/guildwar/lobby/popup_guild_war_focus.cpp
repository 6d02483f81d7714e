/*
 * Lets the player give guilds one of a range of colours, shown a tab at a time, and tells the
 * opener whenever those colours change. The popup keeps no colours of its own: it edits the shared
 * GuildWarTownColors directly, and UpdateUI redraws everything from there and from the target
 * guild. Picking a guild in a row makes it the new target, and picking a colour goes through
 * Choose and Change. Guild details arrive later through LoadNames, so drawing falls back on what
 * was kept with the colour. Save calls SaveTownColor, while Revert and Close call
 * RefreshGuildColor.
 */
#include "guildwar/lobby/popup_guild_war_focus.h"

#include "core/looks/prefabs_lib.h"
#include "data/tables/guild_war.h"
#include "engine/drawing/text.h"
#include "guild/guild_manager.h"
#include "guild/guild_ui_mark_name.h"
#include "guildwar/lobby/town_colors.h"
#include "ui/cells.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/zorvik_tab_buttons.h"

COMPONENT(PopupGuildWarFocus)

constexpr int palette = 7;  // colours on a tab

static GuildWarTownColors& Colors() { return GuildWarTownColors::instance(); }
static const engine::Object* Cell(const char* name) {
    return PrefabsLib::GetPrefab(std::string("Prefabs/GUIPrefabs/GuildWar/") + name);
}

// Keeps the guild's name, mark and rank beside its colour, so that ShowGuild can still draw it
// when GuildDataSet has no entry for it.
static GuildWarTownColors::TownColor ColorFor(const GuildData& guild, int color) {
    const GuildInfo& info = guild.info;
    return {color, info.guildId, info.name, info.markTextureIndex(), info.guildwarRank()};
}

void PopupGuildWarFocus::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("OnClickBtnSave", &PopupGuildWarFocus::OnClickBtnSave);
    type.Operation("OnClickBtnRevert", &PopupGuildWarFocus::OnClickBtnRevert);
    type.Operation("OnClickBtnClose", &PopupGuildWarFocus::OnClickBtnClose);
}

// A targetGuildId of 0 means no guild is chosen yet: the colour buttons stay disabled and the hint
// shows until a guild in a row is clicked.
void PopupGuildWarFocus::Show(std::uint64_t targetGuildId, engine::Callback<void()> callback) {
    auto* const popup = Util::InstantiateOnUIRoot<PopupGuildWarFocus>(PrefabsLib::PopupGuildWarFocus());
    if (!popup) return;
    popup->m_targetGuildId = targetGuildId;
    popup->m_callback = std::move(callback);
    popup->ShowPanel();
}

void PopupGuildWarFocus::ShowPanelImpl() {
    const GuildWarWorld* const world = Rows<GuildWarWorld>()[Colors().SelectedGuildWarWorld()];
    if (world) Util::SetUILabel(object().Find("Title/Label"), {"{0} 연합 주시", world->name});
    auto* const tabs = object().GetInChildren<ZorvikTabButtons>(true);
    if (!tabs) return;
    // Added before SelectTab, so that a change raised there reaches the handler that does the
    // drawing.
    tabs->OnTabChanged.Add({this, &PopupGuildWarFocus::OnColorTabChanged});
    const auto* const own = Colors().Find(m_targetGuildId);
    // Opens the tab with the target's colour: index 9 gives 9 / 7 = tab 1, which holds colours 7
    // to 13. A target without a colour opens tab 0.
    tabs->SelectTab(own ? own->index / palette : 0);
}

void PopupGuildWarFocus::OnColorTabChanged(ZorvikButton& tab) {
    // The tab's place among its siblings picks the colours, so the third tab starts at 2 * 7 = 14.
    // Reordering the tab objects changes which colours they show.
    m_firstColor = tab.object().siblingIndex() * palette;
    UpdateUI();
    // insert succeeds only on the first visit, so returning to a tab sends no second request.
    if (m_loaded.insert(m_firstColor).second) StartRoutine(LoadNames(m_firstColor));
}

engine::Routine PopupGuildWarFocus::LoadNames(int firstColor) {
    std::vector<std::uint64_t> guilds;
    for (int color = firstColor; color < firstColor + palette; ++color)
        for (const auto& each : Colors().all())
            if (each.index == color) guilds.push_back(each.ownerGuildId);
    // The target may have no colour or one on another tab, yet Choose needs its details to give it
    // a first colour.
    if (m_targetGuildId != 0 && !GuildDataSet::instance()[m_targetGuildId]) guilds.push_back(m_targetGuildId);
    if (guilds.empty()) co_return;
    const Reply reply = co_await HttpRequest::SendAndWait(
        "/guildWar/getGuildInfos", {{"guildListId", guilds}}, {.showNetworkIndicator = false});
    if (!reply.success()) co_return;
    // Must precede the loop, which looks the guilds up in GuildDataSet.
    GuildManager::OnGuildResponse(reply);
    // Walks a copy because the loop writes to the same collection. It is read after the wait, so a
    // colour chosen meanwhile stays, and only name, mark and rank are renewed.
    for (auto each : std::vector(Colors().all())) {
        const auto guild = GuildDataSet::instance()[each.ownerGuildId];
        if (guild) Colors().SetTownColorWithGuildId(ColorFor(*guild, each.index));
    }
    UpdateUI();
}

// Shows a guild as it is known now, or else as it was when it got its colour.
static void ShowGuild(engine::Object* panel, std::uint64_t guildId) {
    if (!panel) return;
    const auto guild = GuildDataSet::instance()[guildId];
    const auto* const kept = Colors().Find(guildId);
    const std::string name = guild ? guild->info.name : kept ? kept->name : "";
    Util::SetUILabel(panel->Find("Name"),
                     name.empty() ? LocalizedText("연합 없음") : LocalizedText("{0}", text::AsWritten(name)));
    Util::ShowGuildMark(panel->Find("Mark"),
                        guild  ? guild->info.markTextureIndex()
                        : kept ? kept->emblemIndex
                               : 0,
                        guild  ? guild->info.guildwarRank()
                        : kept ? kept->rank
                               : 0);
    Util::SetObjectVisible(panel->Find("Color"), kept);
    if (kept) Util::SetUISpriteColor(panel->Find("Color"), kept->color());
}

void PopupGuildWarFocus::UpdateUI() {
    ShowGuild(object().Find("Target"), m_targetGuildId);
    const auto* const own = Colors().Find(m_targetGuildId);
    Util::Cells choices(object().Find("Colors"), Cell("FocusColor"));
    Util::Cells rows(object().Find("Guilds"), Cell("FocusGuilds"));
    for (int color = m_firstColor; color < m_firstColor + palette; ++color) {
        if (engine::Object* const choice = choices.Next()) {
            Util::SetUISpriteColor(choice->Find("Color"), GuildWarTownColors::ColorOf(color));
            Util::SetObjectVisible(choice->Find("Check"), own && own->index == color);
            // Replaced rather than added, since each redraw passes here again. The colour is
            // captured by value because the loop variable is gone by the time of a click.
            Util::ReplaceButtonClick(choice, {this, [this, color] { Choose(color); }});
            Util::SetButtonEnable(choice, m_targetGuildId != 0);
        }
        if (engine::Object* const row = rows.Next()) ShowGuilds(*row, color);
    }
    choices.End();
    rows.End();
    Util::ReplaceButtonClick(object().Find("BtnNone"), {this, [this] { Choose(-1); }});
    Util::SetButtonEnable(object().Find("BtnNone"), own != nullptr);
    Util::SetObjectVisible(object().Find("Hint"), m_targetGuildId == 0);
}

void PopupGuildWarFocus::ShowGuilds(engine::Object& row, int color) {
    Util::SetUISpriteColor(row.Find("Color"), GuildWarTownColors::ColorOf(color));
    Util::Cells cells(row.Find("Scroll View/Grid"), Cell("GuildWarFocusListItem"));
    for (const auto& each : Colors().all()) {
        // Takes a cell only for a guild of this colour, so the others leave no gaps in the row.
        engine::Object* const cell = each.index == color ? cells.Next() : nullptr;
        if (!cell) continue;
        ShowGuild(cell, each.ownerGuildId);
        Util::SetObjectVisible(cell->Find("Select"), each.ownerGuildId == m_targetGuildId);
        Util::ReplaceButtonClick(cell, {this, [this, id = each.ownerGuildId] {
                                            m_targetGuildId = id;
                                            UpdateUI();
                                        }});
    }
    cells.End();
}

// A negative colour removes the target's colour. Otherwise current guild data is preferred over
// the kept details, and with neither of them no colour is set.
void PopupGuildWarFocus::Choose(int color) {
    const auto guild = GuildDataSet::instance()[m_targetGuildId];
    const auto* const kept = Colors().Find(m_targetGuildId);
    if (color < 0)
        Colors().RemoveTownColorWithGuildId(m_targetGuildId);
    else if (guild)
        Colors().SetTownColorWithGuildId(ColorFor(*guild, color));
    else if (kept)
        Colors().SetTownColorWithGuildId({color, m_targetGuildId, kept->name, kept->emblemIndex, kept->rank});
    Change();
}
// Runs the callback before anything is saved, so the opener can follow each choice while the popup
// is open.
void PopupGuildWarFocus::Change() {
    UpdateUI();
    m_callback();
}

void PopupGuildWarFocus::OnClickBtnSave() {
    Colors().SaveTownColor();
    m_callback();
    ClosePanel();
}
void PopupGuildWarFocus::OnClickBtnRevert() {
    Colors().RefreshGuildColor();
    Change();
}
void PopupGuildWarFocus::OnClickBtnClose() {
    // Comes before the callback, so that the opener reads the colours as they are after the
    // refresh.
    Colors().RefreshGuildColor();
    m_callback();
    ClosePanel();
}
