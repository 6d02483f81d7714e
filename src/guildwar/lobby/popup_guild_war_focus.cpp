#include "guildwar/lobby/popup_guild_war_focus.h"

#include "core/prefabs_lib.h"
#include "data/permanent_data.h"
#include "data/tables/guild_war.h"
#include "engine/text.h"
#include "guild/guild_manager.h"
#include "guild/guild_ui_mark_name.h"
#include "guildwar/lobby/town_colors.h"
#include "ui/cells.h"
#include "ui/widget_util.h"

COMPONENT(PopupGuildWarFocus)

static GuildWarTownColors& Colors() { return GuildWarTownColors::instance(); }
static const engine::Object* Cell(const char* name) {
    return PrefabsLib::GetPrefab(std::string("Prefabs/GUIPrefabs/GuildWar/") + name);
}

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

void PopupGuildWarFocus::Show(std::uint64_t targetGuildId, engine::Callback<void()> callback) {
    auto* const popup = Util::InstantiateOnUIRoot<PopupGuildWarFocus>(PrefabsLib::PopupGuildWarFocus());
    if (!popup) return;
    popup->m_targetGuildId = targetGuildId;
    popup->m_callback = std::move(callback);
    popup->ShowPanel();
}

void PopupGuildWarFocus::ShowPanelImpl() {
    const GuildWarWorld* const world =
        PermanentData::instance().guildWarWorlds[Colors().SelectedGuildWarWorld()];
    if (world) Util::SetUILabel(object().Find("Title/Label"), {"{0} 연합 주시", world->name});
    UpdateUI();
    StartRoutine(LoadNames());
}

engine::Routine PopupGuildWarFocus::LoadNames() {
    std::vector<std::uint64_t> guilds;
    for (const auto& each : Colors().all()) guilds.push_back(each.ownerGuildId);
    if (m_targetGuildId != 0) guilds.push_back(m_targetGuildId);
    if (guilds.empty()) co_return;
    const Reply reply = co_await HttpRequest::SendAndWait(
        "/guildWar/getGuildInfos", {{"guildListId", guilds}}, {.showNetworkIndicator = false});
    if (!reply.success()) co_return;
    GuildManager::OnGuildResponse(reply);
    for (auto each : std::vector(Colors().all())) {
        const auto guild = GuildDataSet::instance()[each.ownerGuildId];
        if (guild) Colors().SetTownColorWithGuildId(ColorFor(*guild, each.index));
    }
    UpdateUI();
}

// By what is known of the guild now, or else was when it got its colour.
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
    for (int color = 0; color < GuildWarTownColors::colors; ++color) {
        engine::Object* const choice = choices.Next();
        if (!choice) continue;
        Util::SetUISpriteColor(choice->Find("Color"), GuildWarTownColors::ColorOf(color));
        Util::SetObjectVisible(choice->Find("Check"), own && own->index == color);
        Util::ReplaceButtonClick(choice, {this, [this, color] { Choose(color); }});
        Util::SetButtonEnable(choice, m_targetGuildId != 0);
    }
    choices.End();
    Util::ReplaceButtonClick(object().Find("BtnNone"), {this, [this] { Choose(-1); }});
    Util::SetButtonEnable(object().Find("BtnNone"), own != nullptr);

    Util::Cells rows(object().Find("List/Scroll View/Grid"), Cell("GuildWarFocusListItem"));
    for (int color = 0; color < GuildWarTownColors::colors; ++color)
        for (const auto& each : Colors().all()) {
            engine::Object* const row = each.index == color ? rows.Next() : nullptr;
            if (!row) continue;
            ShowGuild(row, each.ownerGuildId);
            Util::SetObjectVisible(row->Find("Select"), each.ownerGuildId == m_targetGuildId);
            Util::ReplaceButtonClick(row, {this, [this, id = each.ownerGuildId] {
                                               m_targetGuildId = id;
                                               UpdateUI();
                                           }});
        }
    rows.End();
    Util::SetObjectVisible(object().Find("Empty"), rows.count() == 0);
}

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
    Colors().RefreshGuildColor();
    m_callback();
    ClosePanel();
}
