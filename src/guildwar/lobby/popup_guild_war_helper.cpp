/*
 * Opens the guide as a popup from its prefab and wires the two parts that react to taps. The job
 * list calls ShowJob with the corps picked, which fills the corps page; the tab buttons call
 * OnTabChanged, which switches pages. ShowPanelImpl attaches both handlers before it fills the
 * list and selects the first tab, so a selection made during that set-up reaches them.
 */
#include "guildwar/lobby/popup_guild_war_helper.h"

#include "core/looks/prefabs_lib.h"
#include "data/tables/guild_war.h"
#include "guildwar/entities/rules.h"
#include "guildwar/hud/corps_views.h"
#include "guildwar/render/guild_war_material.h"
#include "ui/construction.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/zorvik_tab_buttons.h"

COMPONENT(PopupGuildWarHelper)

void PopupGuildWarHelper::Show() {
    if (auto* const popup = Util::InstantiateOnUIRoot<PopupGuildWarHelper>(PrefabsLib::GuildWarHelper()))
        popup->ShowPanel();
}

void PopupGuildWarHelper::ShowPanelImpl() {
    if (auto* const jobs = object().GetInChildren<GuildWar::CorpsJobList>(true)) {
        jobs->onSelect = {this, &PopupGuildWarHelper::ShowJob};
        // The filter turns down siege weapons, so the guide doesn't list them.
        jobs->Fill([](const GuildWarCorpsJob& job) {
            return job.corpsJobType != ToInt(GuildWar::GuildWarCorpsJobType::SiegeWeapon);
        });
    }
    auto* const tabs = object().GetInChildren<ZorvikTabButtons>(true);
    if (!tabs) return;
    tabs->OnTabChanged.Add({this, &PopupGuildWarHelper::OnTabChanged});
    tabs->SelectTab(0);
}

void PopupGuildWarHelper::OnTabChanged(ZorvikButton& tab) {
    const engine::Object* const pages = object().Find("Pages");
    // A page belongs to a tab by object name, so renaming one without the other leaves all pages
    // hidden for that tab.
    for (int i = 0; pages && i < pages->childCount(); ++i)
        pages->Child(i)->SetActive(pages->Child(i)->name() == tab.object().name());
}

void PopupGuildWarHelper::ShowJob(const GuildWarCorpsJob& job) const {
    const engine::Object* const page = object().Find("Pages/BtnCorpsInfo");
    if (!page) return;
    constexpr int firstTeam = 1;
    // GetOrAdd lets later picks reuse the material of the first one.
    if (engine::Object* const picture = page->Find("Portrate"))
        picture->GetOrAdd<GuildWar::GuildWarMaterial>()->SetCorpsMaterial(
            GuildWar::GuildWarGuildColors::GetTeamColors(firstTeam),
            GuildWar::GetCorpsSizeGrade(job.maxCorpsHp, false), job.corpsPrefab1);
    GuildWar::ShowRank(page->Find("Grade"), job);
    Util::SetUILabel(page->Find("Name"), job.name);
    Util::SetUILabel(page->Find("Desc"), job.desc);
    GuildWar::ShowPassives(page->Find("Passives"), {job.passiveListId.begin(), job.passiveListId.end()});
    if (auto* const skills = page->GetInChildren<GuildWar::CorpsSkillView>(true))
        skills->Show(GuildWar::FunctionsOf(job));
}
