/*
 * Fills the siege parts of the defence screen and runs the popups through which obstacles are
 * built. The board's button opens the list of obstacle types. A type chosen there leads to the
 * popup of its variants, and the confirmed variant number goes through a callback to the defence
 * controller. The widgets keep no counts of their own: what is built and what is allowed is read
 * from the controller whenever labels are drawn, so a change must be followed by a redraw.
 */
#include "guild/siege/siege_defence_setting.h"

#include "core/central_timer.h"
#include "core/enum_field.h"
#include "core/looks/prefabs_lib.h"
#include "core/texts/time_texts.h"
#include "data/tables/guild_siege.h"
#include "data/tables/units.h"
#include "guild/siege/guild_siege_war.h"
#include "guild/siege/guild_siege_war_defence_controller.h"
#include "guild/siege/guild_siege_war_flow_controller.h"
#include "guild/siege/guild_siege_war_manager.h"
#include "guild/siege/siege_scene.h"
#include "guild/siege/siege_slots.h"
#include "net/server_time.h"
#include "ui/widget_util.h"
#include "ui/widgets/heroes/hero_figure.h"

COMPONENT(GuildUISiegeWarDefSettingBoard)
COMPONENT(GuildUISiegeWarDefenceFacilityListItem)
COMPONENT(GuildPopupSiegeWarFacilityDefSetting)
COMPONENT(GuildPopupSiegeWarDefenceFacilitySelect)
COMPONENT(GuildSiegeVariantItem)
COMPONENT(GuildSiegeVariantButton)

using ObjectType = EnumData::GuildSiegeObjectType;
using Slot = EnumData::GuildSiegeFacilitySlot;

// Asked for through the flow controller at each use, so these components hold no reference to it.
static GuildSiegeWarDefenceController& Defence() { return SiegeFlow().defenceController(); }
// Gives null when the variant's unit has no row in the table, which is why callers test the
// result.
static const Unit* UnitOf(const GuildSiegeObjectByLV& variant) { return Rows<Unit>()[variant.targetUnit]; }

// ---- The board

void GuildUISiegeWarDefSettingBoard::Describe(engine::ComponentClass& type) {
    type.Operation("OpenList", &GuildUISiegeWarDefSettingBoard::OpenList);
    type.Operation("ReturnToSiege", &GuildUISiegeWarDefSettingBoard::ReturnToSiege);
}
// The controller calls back when picks change, so the first state has to be drawn here. Both
// registrations must be undone in OnDisabled with the same object and method.
void GuildUISiegeWarDefSettingBoard::OnEnabled() {
    Defence().onUpdatePickedUnitIdsCallback.Add({this, &GuildUISiegeWarDefSettingBoard::UpdateLabels});
    CentralTimer::instance().AddTimer(1, {this, &GuildUISiegeWarDefSettingBoard::ShowTime});
    UpdateLabels();
}
void GuildUISiegeWarDefSettingBoard::OnDisabled() {
    CentralTimer::instance().RemoveTimer({this, &GuildUISiegeWarDefSettingBoard::ShowTime});
    Defence().onUpdatePickedUnitIdsCallback.Remove({this, &GuildUISiegeWarDefSettingBoard::UpdateLabels});
}

// The screen also serves other defences, which have no facilities.
void GuildUISiegeWarDefSettingBoard::UpdateLabels() {
    // The addresses are compared: it is a siege only if the controller in use is the siege's own
    // object.
    const bool isSiege = BattleFieldDefenceController::currentController() == &Defence();
    for (const char* const part : {"Around", "Built", "BtnFacilities", "BtnSiege", "Time"})
        Util::SetObjectVisible(object().Find(part), isSiege);
    // Leaves before any siege data is read. The timer keeps calling ShowTime in other defences
    // too, but then its text goes into the hidden "Time" part.
    if (!isSiege) return;
    UpdateLeftLabels();
    UpdateRightLabels();
    ShowTime();
}

// Until the war begins, when the defence can't be changed any more.
void GuildUISiegeWarDefSettingBoard::ShowTime() {
    // Clamped at zero: five seconds after the war has begun the difference is -5 s, and the label
    // stays at zero instead of counting on below it.
    const TimeSpan left = std::max(SiegeWar().GetWarBegin() - ServerTime::Now(), TimeSpan());
    Util::SetUILabel(object().Find("Time/Label"), {"남은 시간 : {0}", Util::GetRemainingTime(left, 3)});
}

// Collects pairs of name and value for the facility being arranged, then spreads them over the
// existing children of "Around". Without a castle, or without a facility in this slot, the labels
// stay as they are.
void GuildUISiegeWarDefSettingBoard::UpdateLeftLabels() const {
    GuildSiegeWarFacilityWars* const castle = SiegeFlow().targetCastle();
    const Slot slot = SiegeFlow().controlFacilitySlot;
    const GuildSiegeWarFacilityWar* const own = castle ? (*castle)[slot] : nullptr;
    if (!own) return;
    using enum EnumData::GuildSiegeFacilitySlot;
    std::vector<std::pair<const char*, LocalizedText>> lines;
    // A slot with no facility, or with one that has no table row, still gets its line, with "-" as
    // the value. The number of lines therefore depends on the kind of slot alone.
    const auto add = [&](const char* name, Slot place) {
        const GuildSiegeWarFacilityWar* const war = (*castle)[place];
        const GuildSiegeTownFacility* const row = war ? war->row() : nullptr;
        lines.emplace_back(name, row ? LocalizedText("LV {0} {1}", war->level(), row->name) : "-");
    };
    // The colour decides the side, and whatever isn't blue counts as left.
    const bool isRight = GuildManager::GetFacilityColor(slot) == GuildManager::FacilityColor::Blue;
    // With the garrison line that follows, a fortress gets five lines (one dependent, two free,
    // the common one, the garrison), the common facility three, and any other facility two: its
    // fortress and its garrison.
    if (GuildManager::IsFortressSlot(slot)) {
        add("귀속 기관", isRight ? RightDependency : LeftDependency);
        add("자유 기관1", isRight ? RightFree1 : LeftFree1);
        add("자유 기관2", isRight ? RightFree2 : LeftFree2);
        add("공용 기관", Common);
    } else if (slot == Common) {
        add("소속 요새1", LeftFortress);
        add("소속 요새2", RightFortress);
    } else {
        add("소속 요새", isRight ? RightFortress : LeftFortress);
    }
    lines.emplace_back("소속 방어군", LocalizedText("{0}", own->loadedMemberNum()));

    const engine::Object* const list = object().Find("Around");
    // The lines are not created here, so the template limits how many can show. With five children
    // and the three lines of the common facility, children 0 to 2 are filled and 3 and 4 are
    // switched off. They are switched on again once there are enough lines.
    for (int i = 0; list && i < list->childCount(); ++i) {
        engine::Object& line = *list->Child(i);
        const auto index = static_cast<std::size_t>(i);
        line.SetActive(index < lines.size());
        if (index >= lines.size()) continue;
        Util::SetUILabel(line.Find("Name"), lines[index].first);
        Util::SetUILabel(line.Find("Value"), lines[index].second);
    }
}

void GuildUISiegeWarDefSettingBoard::UpdateRightLabels() const {
    // The first element spells out std::tuple so that the type of the list can be deduced; the
    // braced ones are converted to it. Each label shows picked and allowed numbers, such as 2/5
    // for two towers out of five.
    for (const auto& [name, text, type] :
         {std::tuple("Built/Towers", "방위 시설 ({0}/{1})", ObjectType::Tower),
          {"Built/Barracks", "병영 ({0}/{1})", ObjectType::Barracks},
          {"Built/Obstacles", "장애물 ({0}/{1})", ObjectType::Obstacle}})
        Util::SetUILabel(object().Find(name),
                         {text, Defence().GetPickedNum(type), Defence().GetMaxNum(type)});
}

void GuildUISiegeWarDefSettingBoard::OpenList() { GuildPopupSiegeWarFacilityDefSetting::Show(); }
void GuildUISiegeWarDefSettingBoard::ReturnToSiege() {
    Defence().Release();
    GuildSiegeWarController::Enter();
}

// ---- GuildUISiegeWarDefenceFacilityListItem

void GuildUISiegeWarDefenceFacilityListItem::Describe(engine::ComponentClass& type) {
    type.Field("objectType", &GuildUISiegeWarDefenceFacilityListItem::objectType);
    type.Operation("Choose", &GuildUISiegeWarDefenceFacilityListItem::Choose);
}
// Needs both a free place and something to put there: with 3 of 3 placed, or with no variant
// available, it is false. The list's build button follows this result.
bool GuildUISiegeWarDefenceFacilityListItem::canPlace() const {
    return Defence().GetPickedNum(objectType) < Defence().GetMaxNum(objectType) &&
           !Defence().GetObjTypeUnitLvDatas(objectType).empty();
}
// Shows the names of the variants and how many obstacles of this type are placed. The first label
// depends on the number of variants, not of names: two variants of the same name still count as
// specialised, with that name written once.
void GuildUISiegeWarDefenceFacilityListItem::Setting() const {
    const auto variants = Defence().GetObjTypeUnitLvDatas(objectType);
    std::vector<std::string> names;
    // Duplicates are found by the finished text, so two different units whose names read alike
    // appear once. Variants without a unit row are skipped.
    for (const GuildSiegeObjectByLV* const variant : variants)
        if (const Unit* const unit = UnitOf(*variant))
            if (std::string name = LocalizedText(unit->name).Build(); std::ranges::count(names, name) == 0)
                names.push_back(std::move(name));
    std::string all;
    // The comma goes before each name but the first: "A" and "B" become "A,B".
    for (const std::string& name : names) all += (all.empty() ? "" : ",") + name;
    Util::SetUILabel(object().Find("Attr"),
                     variants.size() > 1 ? LocalizedText("특화({0})", all) : LocalizedText("기본"));
    Util::SetUILabel(object().Find("Num"),
                     {"({0}/{1} 배치)", Defence().GetPickedNum(objectType), Defence().GetMaxNum(objectType)});
}
void GuildUISiegeWarDefenceFacilityListItem::Select(bool isSelected) const {
    Util::SetObjectVisible(object().Find("Select"), isSelected);
}

// ---- The list

void GuildPopupSiegeWarFacilityDefSetting::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("SetPosButton", &GuildPopupSiegeWarFacilityDefSetting::SetPosButton);
    type.Operation("CancelButton", &GuildPopupSiegeWarFacilityDefSetting::CancelButton);
    type.Operation("AutoArrangeButton", &GuildPopupSiegeWarFacilityDefSetting::AutoArrangeButton);
}
void GuildPopupSiegeWarFacilityDefSetting::Show() {
    auto* const popup = Util::InstantiateOnUIRoot<GuildPopupSiegeWarFacilityDefSetting>(
        PrefabsLib::GetPrefab("Prefabs/GUIPrefabs/GuildSiegeWar/Popup_DefenceObjects"));
    if (!popup) return;
    popup->UpdateUI();
    popup->ShowPanel();
}

// The rows are part of the popup's template and aren't created here. Handlers, numbers and marks
// are set anew on each call, so this can run after any change.
void GuildPopupSiegeWarFacilityDefSetting::UpdateUI() {
    for (auto* const row : object().GetAllInChildren<GuildUISiegeWarDefenceFacilityListItem>(true)) {
        row->onClick = {this, &GuildPopupSiegeWarFacilityDefSetting::OnSelectItem};
        row->Setting();
        row->Select(row == m_selectedItem);
    }
    // Stays off until a row has been clicked, and for a row whose type is full or has no variants.
    Util::SetButtonEnable(object().Find("BtnDefence"), m_selectedItem && m_selectedItem->canPlace());
}
void GuildPopupSiegeWarFacilityDefSetting::OnSelectItem(GuildUISiegeWarDefenceFacilityListItem& row) {
    m_selectedItem = &row;
    UpdateUI();
}

void GuildPopupSiegeWarFacilityDefSetting::SetPosButton() {
    if (!m_selectedItem) return;
    // Copied before the popup closes, because the row belongs to it. The callback also captures
    // the value, since it may run much later, when the player confirms a variant.
    const ObjectType type = m_selectedItem->objectType;
    ClosePanel();
    // With fewer than two variants nothing is asked, and ReadyArrangeObstacle is called at once
    // with 0.
    GuildPopupSiegeWarDefenceFacilitySelect::Show(
        type, [type](int subType) { Defence().ReadyArrangeObstacle(type, subType); });
}
// Unlike the other two buttons this one leaves the popup open, so the counts and the build button
// have to be refreshed.
void GuildPopupSiegeWarFacilityDefSetting::CancelButton() {
    Defence().UnPickAllObstacles();
    UpdateUI();
}
void GuildPopupSiegeWarFacilityDefSetting::AutoArrangeButton() {
    Defence().SetAutoObstacleDeck();
    ClosePanel();
}

// ---- Variants of a type

void GuildSiegeVariantItem::Describe(engine::ComponentClass& type) {
    type.Operation("Choose", &GuildSiegeVariantItem::Choose);
}
void GuildPopupSiegeWarDefenceFacilitySelect::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("OnConfirm", &GuildPopupSiegeWarDefenceFacilitySelect::OnConfirm);
}

// Passes the callback an index into the list that GetObjTypeUnitLvDatas gives for this type. If
// there is a choice, the callback waits in the popup until OnConfirm.
void GuildPopupSiegeWarDefenceFacilitySelect::Show(ObjectType type, OnChosen callback) {
    const auto variants = Defence().GetObjTypeUnitLvDatas(type);
    // Covers an empty list as well as a single variant: in both cases the callback gets 0.
    if (variants.size() < 2) return callback(0);
    auto* const popup = Util::InstantiateOnUIRoot<GuildPopupSiegeWarDefenceFacilitySelect>(
        PrefabsLib::GetPrefab("Prefabs/GUIPrefabs/GuildSiegeWar/Popup_DefenceVariant"));
    if (!popup) return;
    // The remembered index is shared by all types. If 3 was chosen among four variants and this
    // type has two, 3 is out of range and the first is offered.
    if (subTypeIdx >= std::ssize(variants)) subTypeIdx = 0;
    popup->m_type = type;
    popup->m_callback = std::move(callback);
    const auto items = popup->object().GetAllInChildren<GuildSiegeVariantItem>(true);
    // Item i stands for variant i, while a click reports the item's sibling index. The two agree
    // only as long as the items are in template order with no other objects before or between
    // them.
    for (std::size_t i = 0; i < items.size(); ++i) {
        const engine::Object& item = items[i]->object();
        items[i]->object().SetActive(i < variants.size());
        // The index is checked first, as there may be more items than variants.
        const Unit* const unit = i < variants.size() ? UnitOf(*variants[i]) : nullptr;
        if (!unit) continue;
        items[i]->onClick = {popup, &GuildPopupSiegeWarDefenceFacilitySelect::OnSelectItem};
        Util::SetUILabel(item.Find("Name"), unit->name);
        Util::SetUILabel(item.Find("Level"), {"LV {0}", variants[i]->unitLv});
        if (auto* const figure = HeroFigure::Create(
                {.unitId = unit->id, .jobType = unit->jobType, .jobLevel = 1}, item.Find("Figure"), 96))
            figure->SetDepth(3);
    }
    popup->UpdateUI();
    popup->ShowPanel();
}

void GuildPopupSiegeWarDefenceFacilitySelect::UpdateUI() const {
    for (auto* const item : object().GetAllInChildren<GuildSiegeVariantItem>(true))
        Util::SetObjectVisible(item->object().Find("Select"), item->object().siblingIndex() == subTypeIdx);
}
// The choice is stored at once in the static index, so it is offered again next time even if the
// player closes the popup without confirming.
void GuildPopupSiegeWarDefenceFacilitySelect::OnSelectItem(int index) {
    subTypeIdx = index;
    UpdateUI();
}
void GuildPopupSiegeWarDefenceFacilitySelect::OnConfirm() {
    // Copied because m_callback belongs to the popup that is closed next. The index is static and
    // can still be read afterwards.
    const OnChosen callback = m_callback;
    ClosePanel();
    callback(subTypeIdx);
}

// ---- GuildSiegeVariantButton

void GuildSiegeVariantButton::Describe(engine::ComponentClass& type) {
    type.Operation("ChangeVariant", &GuildSiegeVariantButton::ChangeVariant);
}
// The button shows for an obstacle that already stands, while no placement is being tried, and if
// its type has another variant to offer. This is decided when the component is enabled; it isn't
// followed afterwards.
void GuildSiegeVariantButton::OnEnabled() {
    const bool isBuilt = BattleFieldDefenceController::currentController() == &Defence() &&
                         !Defence().triedPlace() && Defence().arrangedObstacle();
    Util::SetObjectVisible(object().Find("BtnVariant"),
                           isBuilt && Defence().GetObjTypeUnitLvDatas(Defence().controlObjType()).size() > 1);
}
void GuildSiegeVariantButton::ChangeVariant() {
    GuildPopupSiegeWarDefenceFacilitySelect::Show(Defence().controlObjType(), [](int subType) {
        // Asked for when the player confirms, not when the popup opens, since the selection may
        // have changed meanwhile. Without a selected obstacle nothing happens.
        if (const UnitData* const obstacle = Defence().arrangedObstacle())
            Defence().SetObstacleSubType(*obstacle, subType);
    });
}
