/*
 * Shows what time boxes may hold, on one page for the arena and one for the competition, which can
 * be leafed through tier by tier. ShowUI stores the tab before the panel is shown, and
 * ShowPanelImpl picks the starting tier and hooks up the tab buttons. Tab changes and tier steps
 * then change m_tab or m_tier and call UpdateUI, which rebuilds the page from these two fields.
 * TimeBoxInfoListItem draws a row of the resulting list.
 */
#include "commerce/time_boxes/panel_time_box_info.h"

#include "core/looks/prefabs_lib.h"
#include "core/looks/sprites_lib.h"
#include "data/tables/rankings.h"
#include "data/tables/time_boxes.h"
#include "player/contests/user_competition_stats.h"
#include "player/my_user_data.h"
#include "player/user_options.h"
#include "ui/construction.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/zorvik_tab_buttons.h"

COMPONENT(PanelTimeBoxInfo)
COMPONENT(TimeBoxInfoListItem)

void PanelTimeBoxInfo::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("NextTier", &PanelTimeBoxInfo::NextTier);
    type.Operation("PrevTier", &PanelTimeBoxInfo::PrevTier);
}

void PanelTimeBoxInfo::ShowUI(Tab tab) {
    auto* const panel = Util::InstantiateOnUIRoot<PanelTimeBoxInfo>(PrefabsLib::popupTimeBoxInfo());
    if (!panel) return;
    panel->m_tab = tab;
    panel->ShowPanel();
}

void PanelTimeBoxInfo::ShowPanelImpl() {
    m_tier = Mine().competitionStats->GetTier();
    // A player without a tier starts on tier 1, so that stepping has a place to begin.
    if (!m_tier) m_tier = PermanentDataUtil::GetCompetitionTier(1);
    if (auto* const tabs = object().GetInChildren<ZorvikTabButtons>()) {
        tabs->SetActiveButton("BtnArena", UserOptions::instance().arenaEnabled);
        tabs->SelectTab(ToInt(m_tab));
        tabs->OnTabChanged.Add({this, &PanelTimeBoxInfo::OnTabChanged});
    }
    UpdateUI();
}
void PanelTimeBoxInfo::OnTabChanged(ZorvikButton& button) {
    m_tab = button.object().name() == "BtnArena" ? Tab::Arena : Tab::Competition;
    UpdateUI();
    // The other tab has another list, so the position is reset; a step between tiers leaves it
    // alone.
    if (auto* const grid = object().GetInChildren<UIReuseGrid>(true)) grid->SetPostion(0);
}
void PanelTimeBoxInfo::Step(int tiers) {
    // Where the lookup finds no such tier, the page stays as it is.
    const Tier* const tier = m_tier ? PermanentDataUtil::GetCompetitionTier(m_tier->tier + tiers) : nullptr;
    if (!tier) return;
    m_tier = tier;
    UpdateUI();
}

void PanelTimeBoxInfo::UpdateUI() const {
    const bool isArena = m_tab == Tab::Arena;
    Util::SetObjectVisible(object().Find("Arena"), isArena);
    Util::SetObjectVisible(object().Find("Tier"), !isArena && m_tier);
    if (m_tier) {
        Util::SetUITexture(
            object().Find("Tier/Icon"),
            SpritesLib::GetTexture("TextureAtlas/UI/PVP/CompetitionTierIcon/" + std::string(m_tier->icon)));
        Util::SetUILabel(object().Find("Tier/Name"), m_tier->name);
    }
    const int line = isArena || !m_tier ? 0 : m_tier->tier - 1;
    const auto type = isArena ? EnumData::TimeBoxInfoType::Arena : EnumData::TimeBoxInfoType::Competition;
    std::vector<TimeBoxDescription> rows;
    for (const TimeBox* const box : PermanentDataUtil::GetSortedTimeBoxList())
        if (box->infoType == ToInt(type) && line < box->desc.size()) rows.push_back({box, line});
    Util::SetUILabel(
        object().Find("Desc"),
        isArena && !rows.empty()
            ? LocalizedText("무장전에서 많이 승리할 수록 더 많은 보상을 획득할 수 있습니다.\n모든 "
                            "인장을 획득하면 ‘{0}’를 획득할 수 있습니다.",
                            rows.back().box->name)
            : "등급이 상승할수록 상자에서 더 많은 보상을 획득할 수 있습니다.");
    if (auto* const grid = object().GetInChildren<UIReuseGrid>()) grid->ChangeItem(std::move(rows));
}

void TimeBoxInfoListItem::UpdateData(const TimeBoxDescription& entry) {
    Util::SetUITexture(object().Find("Picture"), SpritesLib::GetCompetitionBoxTexture(entry.box->icon));
    Util::SetUILabel(object().Find("Name"), entry.box->name);
    Util::SetUILabel(object().Find("Desc"), entry.box->desc[entry.line]);
}
