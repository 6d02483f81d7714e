/*
 * Lets a guild build, reinforce and exchange the facilities of its siege castle. The selection
 * popup lists cards according to its mode. In management a card leads to the popup that builds or
 * reinforces; in an exchange the player first picks the place and then its new facility, and a
 * last popup confirms the change. Changes are made by the server: a request is sent, and the
 * result of CommonCallback decides whether it succeeded. The cards read the guild's siege data
 * afresh, so they must be refreshed after a change.
 */
#include "guild/siege/siege_facility_popups.h"

#include <cmath>

#include "core/client_const.h"
#include "core/looks/prefabs_lib.h"
#include "core/scene_util.h"
#include "core/texts/number_util.h"
#include "data/level_util.h"
#include "data/tables/guild_siege.h"
#include "engine/widgets/grid.h"
#include "guild/guild_manager.h"
#include "guild/guild_permission.h"
#include "guild/siege/guild_siege_war.h"
#include "guild/siege/guild_siege_war_manager.h"
#include "guild/siege/siege_facility_view.h"
#include "guild/siege/siege_match.h"
#include "guild/siege/siege_popups.h"
#include "ui/construction.h"
#include "ui/popups/consuming_popups.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/widget_util.h"

COMPONENT(GuildSiegeWarFacilityListItem)
COMPONENT(GuildPopupSiegeWarFacilitySelect)
COMPONENT(GuildPopupSiegeWarFacilityReinforce)
COMPONENT(GuildPopupSiegeWarFacilityChange)
COMPONENT(GuildPopupSiegeWarFortressChange)

using EnumData::GoodsType;
using Slot = EnumData::GuildSiegeFacilitySlot;

// An id without a table row gets the name of an empty plot, so texts can be built without checking
// for a fortress or dependent facility first.
static Text NameOf(int facilityId) {
    const GuildSiegeTownFacility* const row = Rows<GuildSiegeTownFacility>()[facilityId];
    return row ? row->name : Text("빈 터");
}
// The facilities that can take this place, where the castle's plan allows a change.
static std::vector<int> Substitutes(const GuildSiegeWarFacilityWar& place) {
    // A place whose slot isn't in the plan has no substitutes. OnSelectFacility takes the empty
    // list as the sign that nothing can be exchanged.
    if (!PermanentDataUtil::GetGuildSiegeSlotBySlotNo(place.slot)) return {};
    std::vector<int> ids = OwnSiege().GetChangableFacilityIds(place);
    // A place can't be exchanged for what already stands there.
    std::erase(ids, place.facilityId);
    return ids;
}

// ---- A card

void GuildSiegeWarFacilityListItem::Describe(engine::ComponentClass& type) {
    type.Operation("Choose", &GuildSiegeWarFacilityListItem::Choose);
}

// Null as long as the guild hasn't built this facility. Code here uses that as the test for
// "built".
const GuildSiegeWarFacility* GuildSiegeWarFacilityListItem::facility() const {
    return OwnSiege().facilities[facilityId];
}
const GuildSiegeTownFacility* GuildSiegeWarFacilityListItem::row() const {
    return Rows<GuildSiegeTownFacility>()[facilityId];
}
// False for a facility that is already built and for an unknown id. The needed level itself is
// enough: at guild level 5, a facility that needs 5 can be built.
bool GuildSiegeWarFacilityListItem::canConstruct() const {
    return !facility() && row() && GuildManager::myGuild().level >= row()->needGuildLv;
}

// The place is given for cards that stand for a spot in the castle and is null for those that
// stand for a kind of facility. The card keeps the pointer, so the place must outlive it.
void GuildSiegeWarFacilityListItem::SetData(int id, const GuildSiegeWarFacilityWar* place, OnClick onClick) {
    facilityId = id;
    facilityWar = place;
    m_onClick = std::move(onClick);
    Select(false);
    Refresh();
}

// Kept apart from SetData so that a card can be redrawn after building without losing its
// selection or callback.
void GuildSiegeWarFacilityListItem::Refresh() const {
    const GuildSiegeTownFacility* const row = this->row();
    Util::SetUILabel(object().Find("Name"), NameOf(facilityId));
    // An empty plot shows its name alone; level and cost would have nothing to show.
    if (!row) {
        for (const char* const part : {"Level", "Cost"}) Util::SetObjectVisible(object().Find(part), false);
        return;
    }
    constexpr engine::Color green{0, 0.83f, 0.18f}, red{0.87f, 0.2f, 0.16f};
    const GuildSiegeWarFacility* const built = facility();
    // The row is known to exist here, so this means that the guild's level is too low.
    const bool isLocked = !built && !canConstruct();
    Util::ShowSiegeFacility(object().Find("Picture"), facilityId);
    // A card has three states: a built facility shows its level in green, a locked one the needed
    // guild level in red, and one that can be built hides this label. In the last case the text is
    // still written, but not seen.
    Util::SetObjectVisible(object().Find("Level"), built || isLocked);
    if (built)
        Util::SetUILabel(object().Find("Level"), green, {"LV {0}", built->level()});
    else
        Util::SetUILabel(object().Find("Level"), red, {"연합 LV {0} 필요", row->needGuildLv});
    Util::SetObjectVisible(object().Find("Cost"), !built);
    Util::SetUILabel(object().Find("Cost/Value"), Util::Commify(row->costValue));
}

void GuildSiegeWarFacilityListItem::Select(bool isSelected) const {
    Util::SetObjectVisible(object().Find("Select"), isSelected);
}

// ---- Choosing a facility

void GuildPopupSiegeWarFacilitySelect::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("OnConstructFacility", &GuildPopupSiegeWarFacilitySelect::OnConstructFacility);
    type.Operation("OnReinforceFacility", &GuildPopupSiegeWarFacilitySelect::OnReinforceFacility);
    type.Operation("OnSelectFacility", &GuildPopupSiegeWarFacilitySelect::OnSelectFacility);
}

// Meant for Management and ChangeFrom. ChangeTo also needs m_facilityWarToChange, which
// OnSelectFacility sets before it switches the mode.
void GuildPopupSiegeWarFacilitySelect::Show(Mode mode) {
    auto* const popup = Util::InstantiateOnUIRoot<GuildPopupSiegeWarFacilitySelect>(
        PrefabsLib::guildSiegeWarPopupFacilityManage());
    if (!popup) return;
    GuildManager::GetGuildStorage();  // asks how much money the guild has now
    popup->m_mode = mode;
    popup->ShowPanel();
    popup->UpdateUI();
}

// Rebuilds the whole list for the current mode. It runs when the popup opens and again between the
// two steps of an exchange.
void GuildPopupSiegeWarFacilitySelect::UpdateUI() {
    engine::Object* const grid = object().Find("List/Scroll View/Grid");
    if (!grid) return;
    Extensions::DeleteChild(*grid);
    // The selected card was among those just deleted. The null also makes AddCard select the first
    // new card.
    m_selected = nullptr;
    const bool isManagement = m_mode == Mode::Management;
    Util::SetUILabel(object().Find("Title/Label"), isManagement ? "요새, 기관 건설/강화" : "요새, 기관 교체");
    Util::SetUILabel(object().Find("Desc"), isManagement ? "건설/강화할 요새, 기관을 선택해주세요."
                                            : m_mode == Mode::ChangeFrom
                                                ? "교체될 시설을 선택해주세요."
                                                : "새로 교체할 시설을 선택해주세요.");
    Util::SetUILabel(object().Find("Target"),
                     m_mode == Mode::ChangeTo
                         ? LocalizedText("교체 대상: {0}", NameOf(m_facilityWarToChange->facilityId))
                         : LocalizedText());
    switch (m_mode) {
        case Mode::Management:
            // Lists the whole table, built or not; the cards themselves show which is which.
            for (const GuildSiegeTownFacility& row : Rows<GuildSiegeTownFacility>()) AddCard(row.id);
            break;
        case Mode::ChangeFrom:
            // Dependent facilities are left out because they are replaced together with their
            // fortress. The loop binds references, so &place points to the castle's own entry and
            // not to a copy that would end with the loop.
            for (const auto& [slot, place] : OwnSiege().facilityWars.facilities)
                if (slot != Slot::LeftDependency && slot != Slot::RightDependency)
                    AddCard(place.facilityId, &place);
            break;
        case Mode::ChangeTo:
            for (const int id : Substitutes(*m_facilityWarToChange)) AddCard(id);
            // With nothing to choose from, the popup closes instead of showing an empty list.
            if (grid->childCount() == 0) return ClosePanel();
            break;
    }
    if (auto* const layout = grid->Get<engine::Grid>()) layout->Reposition();
    // OnSelectItem has already done this if there is a card; an empty list needs it here.
    ShowButtons();
}

void GuildPopupSiegeWarFacilitySelect::AddCard(int facilityId, const GuildSiegeWarFacilityWar* place) {
    auto* const card = Util::InstantiateOn<GuildSiegeWarFacilityListItem>(
        PrefabsLib::guildSiegeWarPopupFacilityListItem(), object().Find("List/Scroll View/Grid"));
    if (!card) return;
    card->SetData(facilityId, place, {this, &GuildPopupSiegeWarFacilitySelect::OnSelectItem});
    // Has to follow SetData, which removes the selection mark. The first card is thus selected
    // from the start.
    if (!m_selected) OnSelectItem(*card);
}

// Works for the card that is already selected too: the mark goes off and on again, and the buttons
// are updated. OnGrown relies on this.
void GuildPopupSiegeWarFacilitySelect::OnSelectItem(GuildSiegeWarFacilityListItem& card) {
    if (m_selected) m_selected->Select(false);
    m_selected = &card;
    card.Select(true);
    ShowButtons();
}

// The mode and the card decide which button is visible, the permission only whether it can be
// pressed. In management a built facility shows "BtnReinforce", while an unbuilt one, or no
// selection, shows "BtnConstruct". Both steps of an exchange show "BtnSelect".
void GuildPopupSiegeWarFacilitySelect::ShowButtons() const {
    const bool isManagement = m_mode == Mode::Management, isBuilt = m_selected && m_selected->facility();
    engine::Object* const construct = object().Find("BtnConstruct");
    Util::SetObjectVisible(construct, isManagement && !isBuilt);
    const bool mayManage = GuildPermission::HasPermission(GuildPermission::SiegeWarMng);
    Util::SetButtonEnable(construct, mayManage && m_selected && m_selected->canConstruct());
    Util::SetObjectVisible(object().Find("BtnReinforce"), isManagement && isBuilt);
    Util::SetButtonEnable(object().Find("BtnReinforce"), mayManage);
    Util::SetObjectVisible(object().Find("BtnSelect"), !isManagement);
    Util::SetButtonEnable(object().Find("BtnSelect"), mayManage);
}

void GuildPopupSiegeWarFacilitySelect::OnConstructFacility() {
    using Mode = GuildPopupSiegeWarFacilityReinforce::Mode;
    if (m_selected) GuildPopupSiegeWarFacilityReinforce::Show(*m_selected, Mode::Construct);
}
void GuildPopupSiegeWarFacilitySelect::OnReinforceFacility() {
    using Mode = GuildPopupSiegeWarFacilityReinforce::Mode;
    if (m_selected) GuildPopupSiegeWarFacilityReinforce::Show(*m_selected, Mode::Reinforce);
}

// Serves both steps of an exchange. The first remembers the place and refills this same popup with
// substitutes; the second opens the confirmation and closes this one.
void GuildPopupSiegeWarFacilitySelect::OnSelectFacility() {
    if (!m_selected) return;
    if (m_mode == Mode::ChangeFrom) {
        // Checked before the mode changes, so that the player stays in the list of places and can
        // pick another. Cards of this mode were given their place by UpdateUI.
        if (Substitutes(*m_selected->facilityWar).empty()) {
            PanelPopup1BtnConfirm::ShowPopup("알림", "교체 가능 기관이 없습니다.");
            return;
        }
        // Taken from the card before UpdateUI deletes it. The place itself belongs to the castle
        // and remains.
        m_facilityWarToChange = m_selected->facilityWar;
        m_mode = Mode::ChangeTo;
        return UpdateUI();
    }
    // The new facility's slot type picks the popup. Both Show functions take the same arguments,
    // so one call serves either.
    const bool isFortress =
        m_selected->row()->slotType == ToInt(EnumData::GuildSiegeFacilitySlotType::Fortress);
    (isFortress ? GuildPopupSiegeWarFortressChange::Show : GuildPopupSiegeWarFacilityChange::Show)(
        *m_facilityWarToChange, m_selected->facilityId);
    ClosePanel();
}

// ---- Building and reinforcing

void GuildPopupSiegeWarFacilityReinforce::Describe(engine::ComponentClass& type) {
    PopupLevelPlus::Describe(type);
    type.Operation("ShowEffect", &GuildPopupSiegeWarFacilityReinforce::ShowEffect);
}
// Mode and id are set before the panel shows, because the methods that describe the target, cost
// and words read them. The id is copied, and the card is needed only by OnGrown, to update the
// list behind this popup.
void GuildPopupSiegeWarFacilityReinforce::Show(GuildSiegeWarFacilityListItem& card, Mode mode) {
    auto* const popup = Util::InstantiateOnUIRoot<GuildPopupSiegeWarFacilityReinforce>(
        PrefabsLib::guildSiegeWarPopupFacilityReinforce());
    if (!popup) return;
    popup->m_mode = mode;
    popup->m_card = &card;
    popup->m_facilityId = card.facilityId;
    popup->OnUpdatedLev = {popup, &GuildPopupSiegeWarFacilityReinforce::OnGrown};
    popup->ShowPanel();
}

// Levels count from 1 and the array from 0, so level 3 is byLv[2]. Level 0, which stands for "not
// built", and levels past the last give null.
static const GuildSiegeTownFacilityByLV* LevelOf(int facilityId, int level) {
    const GuildSiegeTownFacility* const row = Rows<GuildSiegeTownFacility>()[facilityId];
    return row && level >= 1 && level <= row->byLv.size()
               ? Rows<GuildSiegeTownFacilityByLV>()[row->byLv[level - 1]]
               : nullptr;
}

// For an unbuilt facility the target has level 0 and otherwise keeps its defaults.
PopupLevelPlus::Target GuildPopupSiegeWarFacilityReinforce::GetTarget() const {
    Target target{.name = NameOf(m_facilityId)};
    const GuildSiegeWarFacility* const built = OwnSiege().facilities[m_facilityId];
    target.level = built ? built->level() : 0;
    if (!built) return target;
    if (const GuildSiegeTownFacilityByLV* const level = LevelOf(m_facilityId, target.level)) {
        // The facility stores its experience in total, while the target wants the part within the
        // level. If the level starts at 300 and needs 200, a total of 350 gives 50 of 200.
        target.exp = built->exp - level->expSum;
        target.needExp = level->expNeeded;
    }
    // Depends on the guild's level, so it can be lower than the number of levels in the table.
    target.maxLevel =
        LevelUtil::GetGuildSiegeMaxLevelByGuildLevel(m_facilityId, GuildManager::myGuild().level);
    return target;
}
// The total at which the level starts, and what the level needs. The second is at least 1, even
// for a level without a row, so it can serve as a divisor.
std::pair<int, int> GuildPopupSiegeWarFacilityReinforce::GetExpOfLevel(int level) const {
    const GuildSiegeTownFacilityByLV* const row = LevelOf(m_facilityId, level);
    return row ? std::pair(row->expSum, std::max(row->expNeeded, 1)) : std::pair(0, 1);
}
// Guild money is the one means of payment, so the methods below ignore the means they are given.
std::vector<PopupLevelPlus::Means> GuildPopupSiegeWarFacilityReinforce::GetMeans() const {
    return {{IdType::Goods, ToInt(GoodsType::GuildMoney), GuildManager::guildMoney()}};
}

// The cost of what is still missing of this level, and of all levels up to `toLevel`.
int GuildPopupSiegeWarFacilityReinforce::GetLevelUpCost(int toLevel, const Means& /*means*/) const {
    // Construction has a fixed price, whatever level is asked for.
    if (m_mode == Mode::Construct) {
        const GuildSiegeTownFacility* const row = Rows<GuildSiegeTownFacility>()[m_facilityId];
        return row ? row->costValue : 0;
    }
    const Target now = GetTarget();
    int missing = now.needExp - now.exp;
    // From level 2 with 50 of 200 to level 4: 150 are missing in level 2, and the loop adds the
    // need of level 3 alone. If that is 300, 450 points are paid for. For a single level the loop
    // doesn't run.
    for (int level = now.level + 1; level < toLevel; ++level) missing += GetExpOfLevel(level).second;
    return missing * ClientConst::GuildSiegeWarFacilityLvUpCostPerExp;
}

PopupLevelPlus::Words GuildPopupSiegeWarFacilityReinforce::GetWords() const {
    return m_mode == Mode::Construct ? Words{"건설", "건설 확인", "건설이 완료되었습니다."}
                                     : Words{"강화", "강화 확인", "강화가 완료되었습니다."};
}

// The base draws first, so that what is set here has the last word on the parts they share.
void GuildPopupSiegeWarFacilityReinforce::UpdateUI() {
    PopupLevelPlus::UpdateUI();
    const GuildSiegeTownFacility* const row = Rows<GuildSiegeTownFacility>()[m_facilityId];
    if (!row) return;
    const bool isConstruction = m_mode == Mode::Construct;
    Util::SetUILabel(object().Find("Title/Label"),
                     {isConstruction ? "{0}을(를) 건설합니다." : "{0}을(를) 강화합니다.", row->name});
    Util::ShowSiegeFacility(object().Find("Picture"), m_facilityId);
    Util::SetObjectVisible(object().Find("BtnEffect"),
                           row->facilityType == ToInt(EnumData::GuildFacilityType::UnitReinforce));
    Util::SetObjectVisible(object().Find("Purchase"), isConstruction);
    Util::SetUILabel(object().Find("Purchase/Name"), row->name);
    Util::SetUILabel(object().Find("Purchase/Desc"), row->desc);
    // A facility that doesn't exist yet has no progress to show. When reinforcing, these parts are
    // left as the base class set them.
    if (isConstruction)
        for (const char* const part : {"Info", "Target", "Slider"})
            Util::SetObjectVisible(object().Find(part), false);
    // Compared with the length of the table, not with what the guild's level allows. At level 5 of
    // 10 the text names the guild level needed for level 6; at level 10 it says that growth is
    // complete.
    const bool isLast = GetTarget().level >= row->byLv.size();
    const GuildSiegeTownFacilityByLV* const next = LevelOf(m_facilityId, GetTarget().level + 1);
    Util::SetUILabel(object().Find("Done/Text"), isLast || !next
                                                     ? LocalizedText("최대 LV까지 성장하였습니다.")
                                                     : LocalizedText("연합 LV {0} 필요", next->needGuildLv));
}

// Asks the player and gives the answer; the change itself is left to Request.
engine::RoutineOf<bool> GuildPopupSiegeWarFacilityReinforce::Confirm(Means /*means*/, int cost) {
    const bool isConstruction = m_mode == Mode::Construct;
    return ConsumingGoodsPopupController::WaitForPayment(
        {.title = GetWords().question,
         .text = isConstruction ? "아래의 비용을 지불하고 건설합니다." : "아래의 비용을 지불하고 강화합니다.",
         .button = GetWords().action},
        {{GoodsType::GuildMoney, cost}});
}

// Reinforcing sends the present level along with the wanted one, while construction sends just the
// facility. The cost isn't part of the request.
engine::RoutineOf<bool> GuildPopupSiegeWarFacilityReinforce::Request(int toLevel, Means /*means*/,
                                                                     int /*cost*/) {
    RequestArguments arguments{{"guild_id", GuildManager::myGuildId()}, {"facility_id", m_facilityId}};
    const bool isConstruction = m_mode == Mode::Construct;
    if (!isConstruction) {
        arguments.push_back({"curLv", GetTarget().level});
        arguments.push_back({"targetLv", toLevel});
    }
    const Reply reply = co_await HttpRequest::SendAndWait(
        isConstruction ? "/guildSiegeWar/constructFacility" : "/guildSiegeWar/reinforceFacility", arguments);
    co_return SiegeWar().CommonCallback(reply);
}

// Brings the card in the list up to date after a success. Refresh redraws the card, and Choose
// leads to OnSelectItem and ShowButtons, so that after building "BtnReinforce" takes the place of
// "BtnConstruct".
void GuildPopupSiegeWarFacilityReinforce::OnGrown() {
    if (m_card) {
        m_card->Refresh();
        m_card->Choose();  // updates the buttons: the facility allows other steps now
    }
    // There is nothing more to build, whereas a reinforced facility can go on to further levels in
    // the open popup.
    if (m_mode == Mode::Construct) ClosePanel();
}

// A facility needn't stand in the castle, or even be built, to have its effect shown: a missing
// fortress is passed as 0, and so is missing experience.
void GuildPopupSiegeWarFacilityReinforce::ShowEffect() {
    GuildSiegeWarFacilityWars& castle = OwnSiege().facilityWars;
    const GuildSiegeWarFacilityWar* const place = castle.GetFacilityById(m_facilityId);
    const GuildSiegeWarFacilityWar* const fortress = place ? castle.GetParentFacilityWar(*place) : nullptr;
    const GuildSiegeWarFacility* const built = OwnSiege().facilities[m_facilityId];
    GuildPopupSiegeWarHeadquarter::Show(fortress ? fortress->facilityId : 0, m_facilityId,
                                        built ? built->exp : 0);
}

// ---- Exchanging facilities

void GuildPopupSiegeWarFacilityChange::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("OnChangeBtn", &GuildPopupSiegeWarFacilityChange::OnChangeBtn);
}

// Fills a card that is already part of the popup, and does nothing if the template has no card of
// this name.
void GuildPopupSiegeWarFacilityChange::ShowCard(const char* name, int facilityId) const {
    engine::Object* const card = object().Find(name);
    if (auto* const view = card ? card->Get<GuildSiegeWarFacilityListItem>() : nullptr)
        view->SetData(facilityId);
}

void GuildPopupSiegeWarFacilityChange::Show(const GuildSiegeWarFacilityWar& facilityFrom, int facilityTo) {
    auto* const popup = Util::InstantiateOnUIRoot<GuildPopupSiegeWarFacilityChange>(
        PrefabsLib::guildSiegeWarPopupFacilityChange());
    const GuildSiegeWarFacilityWar* const fortress =
        OwnSiege().facilityWars.GetParentFacilityWar(facilityFrom);
    if (!popup) return;
    // The slot is kept instead of a pointer to the place, as the request names the place by its
    // slot.
    popup->m_slot = facilityFrom.slot;
    popup->m_to = facilityTo;
    const int fortressId = fortress ? fortress->facilityId : 0;
    Util::SetUILabel(
        popup->object().Find("Desc"),
        {"{0}의 기관 {1}을(를) {2}으로 교체합니다.\n해당 기관의 다음 연합공방전 배치 병력의 설정이 "
         "초기화됩니다.\n",
         NameOf(fortressId), NameOf(facilityFrom.facilityId), NameOf(facilityTo)});
    popup->ShowCard("FortressFrom", fortressId);
    popup->ShowCard("FacilityFrom", facilityFrom.facilityId);
    popup->ShowCard("FacilityTo", facilityTo);
    popup->ShowPanel();
}

// A second press while the request is running is ignored, so the exchange isn't sent twice.
void GuildPopupSiegeWarFacilityChange::OnChangeBtn() {
    if (!m_request.IsRunning()) m_request = StartRoutine(Change());
}
// After a failure the popup stays open and the player can press again. Closing comes last, because
// the popup holds this routine in m_request.
engine::Routine GuildPopupSiegeWarFacilityChange::Change() {
    if (!co_await ChangeFacility()) co_return;
    GuildPanelSiegeWarMatch::RefreshUI();
    ClosePanel();
}

// The arguments are taken by value, since the routine outlives the caller's expression while it
// waits. The two strings are plain pointers and must last as long, which the literals passed below
// do.
static engine::RoutineOf<bool> SendChange(const char* path, RequestArguments arguments, const char* done) {
    const Reply reply = co_await HttpRequest::SendAndWait(path, std::move(arguments));
    // The reply is handled before success is announced, and a refused change shows no success
    // text.
    if (!SiegeWar().CommonCallback(reply)) co_return false;
    PanelPopupCenterText::Show(done, 1.6f);
    co_return true;
}
engine::RoutineOf<bool> GuildPopupSiegeWarFacilityChange::ChangeFacility() {
    return SendChange(
        "/guildSiegeWar/changeFacility",
        {{"guild_id", GuildManager::myGuildId()}, {"slot", ToInt(m_slot)}, {"facility_id", m_to}},
        "기관이 교체되었습니다.");
}
// Names the fortress alone; the dependent facility that changes with it, as the popup says, isn't
// sent.
engine::RoutineOf<bool> GuildPopupSiegeWarFortressChange::ChangeFacility() {
    return SendChange(
        "/guildSiegeWar/changeFortress",
        {{"guild_id", GuildManager::myGuildId()}, {"slot", ToInt(m_slot)}, {"fortress_id", m_to}},
        "요새와 기관이 교체되었습니다.");
}

// Exchanging a fortress also replaces its dependent facility, so the popup shows two pairs: the
// old and new fortress, and the old and new dependent. The new dependent is the facility that the
// new fortress's row links to.
void GuildPopupSiegeWarFortressChange::Show(const GuildSiegeWarFacilityWar& fortressFrom, int fortressTo) {
    auto* const popup = Util::InstantiateOnUIRoot<GuildPopupSiegeWarFortressChange>(
        PrefabsLib::guildSiegeWarPopupFortressChange());
    const GuildSiegeTownFacility* const row = Rows<GuildSiegeTownFacility>()[fortressTo];
    if (!popup || !row) return;
    const GuildSiegeWarFacilityWar* const dependent = fortressFrom.GetDependentFacilityWar();
    // A fortress may have no dependent facility; the id is then 0, which NameOf and the cards
    // receive like any other.
    const int dependentFrom = dependent ? dependent->facilityId : 0;
    popup->m_slot = fortressFrom.slot;
    popup->m_to = fortressTo;
    Util::SetUILabel(
        popup->object().Find("Desc"),
        {"{0}(을)를 {1}(으)로 교체하고,\n요새 귀속 기관인 {2}이(가) {3}(으)로 교체됩니다.\n해당 요새와 "
         "기관의 다음 연합공방전 배치 병력의 설정이 초기화됩니다.",
         NameOf(fortressFrom.facilityId), row->name, NameOf(dependentFrom), NameOf(row->linkedFacility)});
    popup->ShowCard("FortressFrom", fortressFrom.facilityId);
    popup->ShowCard("FortressTo", fortressTo);
    popup->ShowCard("FacilityFrom", dependentFrom);
    popup->ShowCard("FacilityTo", row->linkedFacility);
    popup->ShowPanel();
}
