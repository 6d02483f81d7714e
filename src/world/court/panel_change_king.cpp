/*
 * Lets the player replace the lord or the mayor of the acting town. Show stores the office and the
 * town, and nearly everything later branches on that office: the candidates, the price, the heroes
 * compared and the request sent. The list reports each choice to UpdateUI, and SetKing starts the
 * routine for the chosen hero. A new lord leaves the panel open with a fresh list, while a new
 * mayor closes it.
 */
#include "world/court/panel_change_king.h"

#include "core/loaded_scene_check_util.h"
#include "core/looks/prefabs_lib.h"
#include "core/texts/number_util.h"
#include "data/tables/jobs.h"
#include "data/tables/units.h"
#include "net/http_request.h"
#include "net/plugin_manager.h"
#include "player/land/user_towns.h"
#include "player/my_user_data.h"
#include "player/units/user_units.h"
#include "player/user_info.h"
#include "ui/application_popups.h"
#include "ui/construction.h"
#include "ui/popups/consuming_popups.h"
#include "ui/price.h"
#include "ui/ui_components.h"
#include "ui/widget_util.h"
#include "world/areainfo/panel_area_info.h"
#include "world/court/exchange_king.h"
#include "world/court/panel_governor_info.h"
#include "world/map/world_map_control_flow.h"
#include "world/menu/panel_user_info.h"
#include "world/town/popup_town_info_list.h"
#include "world/town/town_info.h"

using EnumData::GoodsType;

COMPONENT(PanelChangeKing)

void PanelChangeKing::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Field("list", &PanelChangeKing::m_list);
    type.Operation("SetKing", &PanelChangeKing::SetKing);
}

void PanelChangeKing::Show(Office office) {
    PanelAreaInfo::ClosePopup();
    auto* const panel = Util::InstantiateOnUIRoot<PanelChangeKing>(PrefabsLib::changeLeaderPanel());
    if (!panel) return;
    // Office, town and listener must be in place before Refill, which reads the first two and
    // causes the first call of the third. A change of lord concerns no particular town, so its id
    // is 0.
    panel->m_office = office;
    panel->m_townId = office == Office::mayor ? ActingTownId() : 0;
    Util::SetUILabel(panel->object().Find("Title/Label"),
                     office == Office::mayor ? "태수 변경" : "군주 변경");
    panel->m_list->OnSelected = {panel, &PanelChangeKing::UpdateUI};
    panel->ShowPanel();
    panel->Refill();
}

// The map's panel about the town opens again.
void PanelChangeKing::ClosePanelImpl() {
    // Show closed the map's panel, and this brings it back for the same town. It is left out for
    // lords, outside the world map, and while the town list is open, from which the player then
    // simply goes on.
    if (m_office == Office::mayor && LoadedSceneCheckUtil::isWorldMap() &&
        !UIComponents::instance().IsActiveInHierarchy("TownInfoList"))
        PanelAreaInfo::Show(m_townId);
}

// ---- The candidates

void PanelChangeKing::Refill() {
    const MyUserData& player = Mine();
    const auto& town = (*player.towns)[m_townId];
    std::vector<std::shared_ptr<UserUnit>> heroes;
    for (const auto& hero : *player.units) {
        // Leaves out the lord and this town's own mayor. Mayors of other towns remain candidates,
        // which is why the price and the requests below have to consider the town a hero already
        // governs.
        const bool isInOffice = player.info->IsKing(hero->id) || (town && town->mayorUnitId == hero->id);
        if (hero->persist && !isInOffice) heroes.push_back(hero);
    }
    // Only mayors are grouped by usefulness; candidates for lord follow the chosen order alone.
    m_list->Show(std::move(heroes), m_office, m_townId, m_office == Office::mayor);
    // The list calls UpdateUI itself when it selects its first hero, but not when it is empty.
    // This call hides the candidate's side and the button in that case.
    UpdateUI();
}

void PanelChangeKing::UpdateUI() {
    const MyUserData& player = Mine();
    const auto& candidate = m_list->selected();
    const bool isMayors = m_office == Office::mayor;
    const auto now =
        isMayors ? player.GetMayorUnit(m_townId) : player.units->GetUserUnitFromID(player.info->kingUnit);
    // For a mayor this is the town being filled. For a lord it is the town the candidate governs
    // now, if any, as that is where the former lord will go.
    const auto town = isMayors    ? (*player.towns)[m_townId]
                      : candidate ? player.towns->GetTownWithMayorUnit(candidate->id)
                                  : nullptr;
    Util::SetObjectVisible(object().Find("Left"), now != nullptr);
    Util::SetObjectVisible(object().Find("Vacant"), !now);
    Util::SetObjectVisible(object().Find("Right"), candidate != nullptr);
    Util::SetObjectVisible(object().Find("Arrow"), candidate != nullptr);
    // Either hero may be null here. Such a block is left untouched, which does no harm because it
    // was hidden above.
    ShowOfficeHolder(object().Find("Left"), now, town);
    ShowOfficeHolder(object().Find("Right"), candidate, town);
    Util::SetObjectVisible(object().Find("BtnChange"), candidate != nullptr);
    if (candidate)
        Util::SetGoodsText(object().Find("BtnChange/Icon/Label"), GoodsType::Food, GetCost(*candidate));
    Util::SetObjectVisible(object().Find("Upkeep"), candidate != nullptr);
    if (candidate)
        Util::SetUILabel(object().Find("Upkeep/Value"), Util::Commify(candidate->unitInfo()->lordFood));
}

// The price follows the player's level, not the hero's. A new lord who governs a town costs both
// fees, since the town needs a new mayor too: with 100 for a lord and 40 for a mayor that makes
// 140, against 100 for a hero without a town and 40 for a plain change of mayor.
int PanelChangeKing::GetCost(const UserUnit& hero) const {
    const MyUserData& player = Mine();
    const LevelExp* const prices = Rows<LevelExp>()[player.info->level()];
    if (!prices) return 0;
    if (m_office == Office::mayor) return prices->mayorChangeFood;
    return prices->lordChangeFood + (player.towns->IsMayorUnit(hero.id) ? prices->mayorChangeFood : 0);
}

// ---- The change

void PanelChangeKing::SetKing() {
    // The routine gets its own pointer to the hero, so the choice stays fixed even if the list
    // changes while it waits.
    if (const auto hero = m_list->selected())
        StartRoutine(m_office == Office::mayor ? ChangeMayor(hero) : ChangeLord(hero));
}

// Passed to TellTownInvaded by both routines. The panel closes only for a fallen town on the world
// map; otherwise it stays open.
void PanelChangeKing::LeaveFallenTown(EnumData::townStatusType status) {
    if (status == EnumData::townStatusType::fallen && LoadedSceneCheckUtil::isWorldMap()) ClosePanel();
}

engine::Routine PanelChangeKing::ChangeLord(std::shared_ptr<UserUnit> hero) {
    const MyUserData& player = Mine();
    // The former lord and the hero's town are noted before anything is sent, because the second
    // request needs both after the lord has changed.
    const int former = player.info->kingUnit;
    const auto town = player.towns->GetTownWithMayorUnit(hero->id);
    if (!co_await ConsumingGoodsPopupController::WaitForPayment(
            {.title = "군주 변경",
             .text = {"{0}으(로) 변경합니다.", hero->unitInfo()->name},
             .button = "변경"},
            {{GoodsType::Food, GetCost(*hero)}}))
        co_return;
    const Reply reply = co_await HttpRequest::SendAndWait(
        "/user/changeKing", {{"unitid", hero->id}, {"targetUnitTownId", town ? town->id : 0}});
    if (!reply.success() || Util::TellTownInvaded(reply, {this, &PanelChangeKing::LeaveFallenTown}))
        co_return;
    PluginManager::TrackCommodity(GoodsType::Food, "군주 변경", reply.body().Get("deltaFood", 0), true);
    // A hero without a town leaves no post behind, so one request is enough.
    if (!town) co_return OnKingChanged();
    Mine().towns->RemoveMatchUp(town->id);
    // Puts the former lord in charge of the town that the new lord has left.
    const Reply followUp =
        co_await HttpRequest::SendAndWait("/town/changeMayor", {{"townid", town->id}, {"unitid", former}});
    // The new lord is already in office here, so a failed second request still ends in
    // OnKingChanged. When it succeeds and the town has a mayor, a popup names both, and
    // OnKingChanged waits for the player to confirm it.
    if (followUp.success() && town->mayorUnitId != 0)
        ExchangeKing::TellNewLord(town->id, {this, &PanelChangeKing::OnKingChanged});
    else
        OnKingChanged();
}
void PanelChangeKing::OnKingChanged() {
    PanelUserInfo::RefreshUI();
    Util::InstantiateOnUIRoot(PrefabsLib::changeLeaderEffect());
    // Rebuilds the list, since the new lord must drop out of it and the former one may appear.
    Refill();
}

engine::Routine PanelChangeKing::ChangeMayor(std::shared_ptr<UserUnit> hero) {
    UserTowns& towns = *Mine().towns;
    // The hero may be mayor elsewhere. That town's id goes to the server with the request, or 0 if
    // there is none.
    const auto governed = towns.GetTownWithMayorUnit(hero->id);
    if (!co_await ConsumingGoodsPopupController::WaitForPayment(
            {.title = "태수 변경",
             .text = {"{0}으(로) 변경합니다.", hero->unitInfo()->name},
             .button = "변경"},
            {{GoodsType::Food, GetCost(*hero)}}))
        co_return;
    const Reply reply = co_await HttpRequest::SendAndWait("/town/changeMayor",
                                                          {{"townid", m_townId},
                                                           {"unitid", hero->id},
                                                           {"targetUnitTownId", governed ? governed->id : 0},
                                                           {"afterBattle", 0}});
    if (!reply.success() || Util::TellTownInvaded(reply, {this, &PanelChangeKing::LeaveFallenTown}))
        co_return;
    // Reached only when the server has accepted the change and reported no invasion. The other
    // views of the town are updated before the panel closes.
    towns.RemoveMatchUp(m_townId);
    PluginManager::TrackCommodity(GoodsType::Food, "태수 변경", reply.body().Get("cost", 0), true);
    PanelGovernorInfo::OnMayorUpdated(m_townId);
    TownInfo::Refresh();
    PopupTownInfoList::RefreshUI();
    ClosePanel();
}
