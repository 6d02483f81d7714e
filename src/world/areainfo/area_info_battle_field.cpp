// The panel about a battle field: what holding it yields, and how the player's own field stands.
#include "core/texts/number_util.h"
#include "data/item_kinds.h"
#include "data/tables/battle_fields.h"
#include "data/tables/items.h"
#include "data/tables/towns.h"
#include "net/server_time.h"
#include "player/goods/goods.h"
#include "player/land/user_battle_fields.h"
#include "player/land/user_states.h"
#include "player/my_user_data.h"
#include "pvp/competition/popup_competition_battle_info.h"
#include "ui/popups/panel_popup_1btn_confirm.h"
#include "ui/popups/panel_popup_3buttons.h"
#include "ui/reward_grid.h"
#include "ui/widget_util.h"
#include "ui/widgets/goods/reward_progressbar_ui.h"
#include "ui/widgets/place_marks.h"
#include "world/areainfo/panel_area_info.h"
#include "world/map/world_map_control_flow.h"
#include "world/map/world_map_controller.h"

using EnumData::BattleFieldRewardType;
using EnumData::GoodsType;

namespace {

// One kind of goods that a battle field yields, with its places in the panel.
struct Yield {
    // The field's row holds a bare number here; YieldsOf turns it into the enum, and ShowKind
    // decides whether it means goods or an item.
    BattleFieldRewardType type;
    int perHour;
    // Paths from the panel's root, as Part takes them: the row in the list of figures, then the
    // caption and the gauge that belong to the same kind further down.
    const char *row, *label, *gauge;
};
// Both entries are returned even if the field yields one kind only, so the callers have to skip
// what they can't show. ShowHolding and ShowOccupation both build the list from here, which keeps
// each kind on the same row and gauge in the first drawing and in later refreshes.
std::array<Yield, 2> YieldsOf(const BattleField& field) {
    return {
        {{BattleFieldRewardType{field.productionType0}, field.productionValue0, "InfoListBattleField/List04",
          "BattleFieldGoods/ProductionLabel01", "BattleFieldGoods/ProductionUI01/Goods"},
         {BattleFieldRewardType{field.productionType1}, field.productionValue1, "InfoListBattleField/List05",
          "BattleFieldGoods/ProductionLabel02", "BattleFieldGoods/ProductionUI02/Goods"}}};
}

// Gives the gauge the picture of this kind of goods, and returns the kind's name; empty for an unknown kind.
std::string_view ShowKind(const engine::Object* gauge, BattleFieldRewardType type) {
    // The name is returned even when the object or its widget is missing; then only the picture is
    // left out.
    auto* const counter = gauge ? gauge->Get<RewardProgressbarUI>() : nullptr;
    // Goods are tried first. A type that maps to GoodsType::None is looked up in the item table
    // instead.
    if (const GoodsType goods = Util::GetBattleFieldRewardGoodsType(type); goods != GoodsType::None) {
        if (counter) counter->SetType(goods);
        return Util::GetGoodsTypeName(goods);
    }
    const Item* const item = Rows<Item>()[Util::GetBattleFieldRewardItemId(type)];
    if (!item) return {};
    if (counter) counter->SetType(EnumData::ItemType{item->itemType});
    return item->name;
}

// The order of the tests matters: a running search hides the protection, and both come before the
// dates. The moment of SearchAvailableDate itself still counts as battle: with that date at
// 12:00:00 the text says so at 12:00:00, and says occupied a second later.
LocalizedText StateOf(const UserBattleField& held) {
    if (held.IsSearching()) return "정찰중";
    if (held.IsSafeguard()) return "보호중";
    return ServerTime::Now() <= held.SearchAvailableDate ? "전투중" : "점령중";
}

// Days are put in front only when there is at least one: two hours read "02:00:00", a day and two
// hours "1.02:00:00".
std::string WithDays(TimeSpan time) {
    const std::string clock = Format("{0:00}:{1:00}:{2:00}", time.hours(), time.minutes(), time.seconds());
    return time.days() > 0 ? Format("{0}.{1}", time.days(), clock) : clock;
}

}  // namespace

// Needs m_battleField, which UpdateUI has tested. Whether m_userBattleField is set then parts the
// two views: the figures of a holding with the defence button, or the promised rewards and rules
// with the recon button.
void PanelAreaInfo::ShowBattleField() {
    const BattleField& field = *m_battleField;
    std::vector<std::string_view> groups{"Top/name", "Top/State", "Top/Sprite", "Top/BattleFieldType"};
    // The player may have no entry for this state. The condition group is then left out of the
    // list, and so ShowGroups hides it.
    const auto& state = (*Mine().states)[field.state];
    if (state) groups.push_back("Top/inst_stateCondition");
    if (m_userBattleField)
        groups.insert(groups.end(),
                      {"InfoListBattleField", "BattleFieldGoods", "BottomBtn/BtnBattleFieldDefense"});
    else
        groups.insert(groups.end(), {"InfoListTown2", "BottomBtn/BtnBattleFieldRecon"});
    ShowGroups(groups);

    // A second lookup with the same key: the table row gives the state's name, while the player's
    // entry above gives its condition.
    const State* const stateRow = Rows<State>()[field.state];
    Util::SetUILabel(Part("Top/name"), field.name);
    Util::SetUILabel(Part("Top/State"), stateRow ? std::string_view(stateRow->name) : std::string_view());
    Util::SetUILabel(Part("Top/BattleFieldType/AreaType"), m_userBattleField ? "아군" : "중립");
    if (auto* const condition = Part("Top/inst_stateCondition")->Get<StateConditionUI>())
        condition->SetStateCondition(state.get());
    // The difficulty counts from zero, so 0 lights one star, 2 lights three, and 4 or more light
    // all five.
    for (int i = 0; i < 5; ++i)
        Util::SetUISprite(Part("Top/BattleFieldType/Difficulty/Sprite" + std::to_string(i)),
                          i <= field.battleFieldDifficulty ? "star_n" : "star_d");
    // A held field has no use for the rest, which fills InfoListTown2, a group that is hidden in
    // that case.
    if (m_userBattleField) return ShowHolding();

    // ShowStateReward uses the same list for towns. Each of the two therefore sets the rule's
    // visibility, the title, the rewards and the text every time; whatever one of them left out
    // would remain from the other.
    const engine::Object* const list = Part("InfoListTown2");
    Util::SetObjectVisible(list->Find("BattleFieldRule"), true);
    Util::SetUILabel(list->Find("TitleBg_02/title"), "중립 거점 점령 보상");
    Util::AddRewardUI(list->Find("Scroll View/Grid"), field, {.scale = 0.7f});
    Util::SetUILabel(list->Find("Text"),
                     "중립 거점을 점유 시 위의 보상을 시간에 \n따라 생산하여 획득할 수 있습니다. ");
    // Both limits are kept in seconds. For instance, a baseOccupation of 1800 is told as 30
    // minutes and a maxOccupation of 14400 as 4 hours.
    Util::SetUILabel(
        list->Find("BattleFieldRule/RuleDesc"),
        {"1일 1회, {0}분 ~ {1}시간 까지 점령 가능합니다.\n중립 거점 유실 시 당일 재 점령 "
         "불가능합니다.\n점령 시간에 따라 보상을 획득합니다.\n점령 성공 시 생산량의 100 % 를 받습니다\n점령 "
         "실패 시 생산량의 50 % 만 받습니다.\n점령 보상은 서신으로 지급됩니다.",
         TimeSpan::FromSeconds(field.baseOccupation).minutes(),
         TimeSpan::FromSeconds(field.maxOccupation).hours()});
}

// Writes what stays the same between two full drawings, and leaves the time and the gauges to
// ShowOccupation. Tick calls only the latter, so the state and the battle count change no sooner
// than the next UpdateUI.
void PanelAreaInfo::ShowHolding() {
    const engine::Object* const list = Part("InfoListBattleField");
    Util::SetUILabel(list->Find("List01/StateValue"), StateOf(*m_userBattleField));
    Util::SetUILabel(list->Find("List03/DefenseValue"), {"{0}회", m_userBattleField->BattleCount});
    for (const Yield& yield : YieldsOf(*m_battleField)) {
        const std::string_view name = ShowKind(Part(yield.row), yield.type);
        // An unknown kind has no name, and its row and label are then left as they are.
        if (name.empty()) continue;
        // The row tells maxValue, the same figure that ShowOccupation hands to the gauge beside
        // nowValue, so the two agree.
        const int most = m_userBattleField->GetRewardValue(yield.perHour, false).maxValue;
        Util::SetUILabel(Part(yield.row)->Find("TotalValue"), Util::Commify(most));
        Util::SetUILabel(Part(yield.label), name);
        // The gauge needs the picture too; its returned name is dropped, being the one already
        // written to the label.
        ShowKind(Part(yield.gauge), yield.type);
    }
    ShowOccupation();
}

// Runs at the end of ShowHolding and then on each Tick, and needs both the field and the player's
// holding.
void PanelAreaInfo::ShowOccupation() {
    const UserBattleField& held = *m_userBattleField;
    const TimeSpan most = TimeSpan::FromSeconds(m_battleField->maxOccupation);
    // The time stops at the limit: with 4 hours allowed and 5 gone by, 4 hours are shown. The test
    // further down relies on this, since elapsed is no longer less than most once the limit is
    // reached.
    const TimeSpan elapsed = std::min(ServerTime::Now() - held.OwnerChangeDate, most);
    Util::SetUILabel(Part("InfoListBattleField/List02/TerritoryValue"),
                     {"{0:00}:{1:00}:{2:00} / {3}", elapsed.hours(), elapsed.minutes(), elapsed.seconds(),
                      WithDays(most)});
    for (const Yield& yield : YieldsOf(*m_battleField)) {
        const engine::Object* const gauge = Part(yield.gauge);
        auto* const counter = gauge ? gauge->Get<RewardProgressbarUI>() : nullptr;
        // A missing gauge is passed over rather than ending the method, because the check for the
        // end of the holding still has to run.
        if (!counter) continue;
        const auto made = held.GetRewardValue(yield.perHour, false);
        counter->Init(made.nowValue, made.maxValue, 1.5f, false);
    }
    // The news are asked for only once after the holding has ended: the server may go on listing the field
    // for a while.
    if (elapsed < most || ServerTime::Now() < held.SearchAvailableDate ||
        m_refreshedHolding == held.OwnerChangeDate)
        return;
    // The start date marks which holding was asked about, so a later holding of the field, with
    // another date, is asked about again without any reset. It is set before the call, so that a
    // Tick that comes before the answer doesn't ask twice.
    m_refreshedHolding = held.OwnerChangeDate;
    if (WorldMapController* const map = WorldMapController::instance()) map->ShowBattleField();
}

// ---- The player's actions

engine::Routine PanelAreaInfo::ReconBattleField() {
    // Bound before the wait below, so the routine goes on with the field it began with even if the
    // panel has turned to another place meanwhile. After the wait no member of the panel is read.
    const BattleField& field = *m_battleField;
    // A field that isn't open to attack ends the routine with a notice, before any choice is
    // offered.
    if (!Mine().battleFieldAttackGroups->IsAttackField(field.id)) {
        PanelPopup1BtnConfirm::ShowPopup("안내", "중립 거점 점령은 하루에 한번 점령할 수 있습니다.");
        co_return;
    }
    const engine::Ref popup = PanelPopup3Buttons::CreateInstance();
    if (!popup) co_return;
    popup->SetTitle("격전지 입장");
    popup->SetLabel2({"격전지 {0}에 입장합니다.\n정찰 방식을 선택해 주세요.", field.npcName});
    // The button numbers carry the meaning: the third puts occupied fields first, the second
    // neutral ones. The test of the answer below must keep to the same numbers.
    popup->SetButton3("점령지 우선");
    popup->SetButton2("중립지 우선");
    popup->ShowPanel();
    const PopupAnswer answer = co_await WaitForAnswer(popup);
    // Any other answer ends the routine before the control flow has been touched.
    if (answer != PopupAnswer::second && answer != PopupAnswer::third) co_return;
    using enum EnumData::BattleFieldSearchType;
    WorldMapControlFlow& flow = WorldMapControlFlow::instance();
    // ReconBattleField of the flow is given only the kind of search, so the field has to be set
    // beforehand.
    flow.controlBattleFieldId = field.id;
    flow.ReconBattleField(answer == PopupAnswer::third ? Occupied : Neutral);
}

void PanelAreaInfo::SetBattleFieldDefenseDeck() {
    WorldMapControlFlow& flow = WorldMapControlFlow::instance();
    // DefenseDeckBattleField takes no argument; the field reaches it through this member, which
    // must be set first.
    flow.controlBattleFieldId = m_battleField->id;
    flow.DefenseDeckBattleField();
    ClosePanel();
}

void PanelAreaInfo::ShowBattleInfo() { PopupCompetitionBattleInfo::Show(EnumData::BattleMode::BattleField); }
