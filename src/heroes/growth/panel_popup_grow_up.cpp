/*
 * Sets a hero's present level, class and reinforcement beside those a ticket would bring, and runs
 * the caller's action once the player agrees. The forecast comes from LevelTicket::GetOutcome, and
 * nothing is sent to the server from here.
 */
#include "heroes/growth/panel_popup_grow_up.h"

#include "core/looks/prefabs_lib.h"
#include "data/job_util.h"
#include "data/tables/items.h"
#include "data/tables/jobs.h"
#include "data/tables/units.h"
#include "heroes/growth/level_ticket.h"
#include "player/units/user_unit.h"
#include "ui/construction.h"
#include "ui/widget_util.h"

COMPONENT(PanelPopupGrowUp)

void PanelPopupGrowUp::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("OnClickUse", &PanelPopupGrowUp::OnClickUse);
}

void PanelPopupGrowUp::Show(const UserUnit& userUnit, const Item& growUpItem,
                            engine::Callback<void()> onUse) {
    auto* const popup = Util::InstantiateOnUIRoot<PanelPopupGrowUp>(PrefabsLib::growUpPopup());
    // Without a popup, onUse is dropped and never called.
    if (!popup) return;
    popup->m_onUse = std::move(onUse);
    popup->Fill(userUnit, growUpItem);
    popup->ShowPanel();
}

void PanelPopupGrowUp::Fill(const UserUnit& hero, const Item& item) const {
    const int level = item.effectValue;
    const auto [jobLevel, reinforceLevel] = LevelTicket::GetOutcome(hero, level);
    // A class without a row gets an empty label.
    const auto nameOf = [&](int each) -> LocalizedText {
        const Job* const job = Rows<Job>()[Util::GetJobId(hero.jobType(), each)];
        return job ? job->name : Text();
    };
    // Each row has two labels, for example "LV/Now" and "LV/Next", so the names passed below must
    // match the objects in the prefab.
    const auto show = [this](const std::string& row, LocalizedText now, LocalizedText next) {
        Util::SetUILabel(object().Find(row + "/Now"), std::move(now));
        Util::SetUILabel(object().Find(row + "/Next"), std::move(next));
    };
    Util::SetUILabel(object().Find("Target"),
                     {"{0}에게 {1}를 사용합니다.", hero.unitInfo()->name, item.name});
    show("LV", {"LV {0}", hero.level()}, {"LV {0}", level});
    show("Grade", nameOf(hero.jobLevel()), nameOf(jobLevel));
    // Levels of reinforcement count from 0 but are shown from 1: 0 appears as "1".
    show("Reinforce", std::to_string(hero.reinforceLevel() + 1), std::to_string(reinforceLevel + 1));
}

void PanelPopupGrowUp::OnClickUse() {
    // The panel is closed first, so the action starts with this popup already dismissed.
    ClosePanel();
    engine::TakeAndCall(m_onUse);
}
