#include "guildwar/lobby/popup_guild_war_helper.h"

#include "core/prefabs_lib.h"
#include "data/tables/guild_war.h"
#include "guildwar/hud/corps_views.h"
#include "ui/construction.h"
#include "ui/widget_util.h"
#include "ui/widgets/zorvik_tab_buttons.h"

COMPONENT(PopupGuildWarHelper)

void PopupGuildWarHelper::Show() {
    if (auto* const popup = Util::InstantiateOnUIRoot<PopupGuildWarHelper>(PrefabsLib::GuildWarHelper()))
        popup->ShowPanel();
}

void PopupGuildWarHelper::ShowPanelImpl() {
    if (auto* const jobs = object().GetInChildren<GuildWar::CorpsJobList>(true)) {
        jobs->onSelect = {this, &PopupGuildWarHelper::ShowJob};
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
    for (int i = 0; pages && i < pages->childCount(); ++i)
        pages->Child(i)->SetActive(pages->Child(i)->name() == tab.object().name());
}

void PopupGuildWarHelper::ShowJob(const GuildWarCorpsJob& job) const {
    const engine::Object* const page = object().Find("Pages/BtnCorpsInfo");
    if (!page) return;
    Util::SetUISprite(page->Find("Emblem"), job.emblem);
    Util::SetUILabel(page->Find("Name"), job.name);
    Util::SetUILabel(page->Find("Desc"), job.desc);
    GuildWar::ShowPassives(page->Find("Passives"), {job.passiveListId.begin(), job.passiveListId.end()});
    if (auto* const skills = page->GetInChildren<GuildWar::CorpsSkillView>(true))
        skills->Show(GuildWar::FunctionsOf(job));
}
