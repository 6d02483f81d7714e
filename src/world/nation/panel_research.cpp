/*
 * Builds the board of technologies for the chosen tab and the tooltip in which one of them is
 * researched. PanelResearch deletes and remakes its cells from the Tech table, and each TechInfo
 * draws one row of that table. A tap on a cell opens a PopupTechTooltip, which asks for payment,
 * sends the request and raises OnUpdate; the board is then rebuilt and OnResearchUIChanged passes
 * the news on. Levels aren't kept here but read anew through Util::GetTechUserLevel. A cell or
 * tooltip must be given its technology first, since its other methods follow m_tech without a
 * check.
 */
#include "world/nation/panel_research.h"

#include "core/build.h"
#include "core/features.h"
#include "core/looks/prefabs_lib.h"
#include "core/scene_util.h"
#include "data/tables/lords.h"
#include "data/tables/units.h"
#include "engine/widgets/scroll_view.h"
#include "engine/widgets/sprite.h"
#include "net/http_request.h"
#include "net/plugin_manager.h"
#include "player/land/user_techs.h"
#include "player/missions/common_missions_distribution.h"
#include "player/missions/user_common_missions.h"
#include "player/my_user_data.h"
#include "ui/construction.h"
#include "ui/popups/consuming_popups.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/zorvik_tab_buttons.h"
#include "world/menu/marked_menu.h"

COMPONENT(PanelResearch)
COMPONENT(TechInfo)
COMPONENT(PopupTechTooltip)

using EnumData::GoodsType;

namespace {

// A cell stands at its position times interval, less offset: column 3, row 1 gives x = 360 - 380 =
// -20 and y = 117 - 376 = -259. Scrolling and the lines between cells use the same interval.
constexpr engine::Vec2 interval{120, 117}, offset{380, 376};  // of the cells on the board

// Indexed by ResearchTab, so the entries must keep the order of that enum, and a new tab needs an
// entry here.
constexpr struct {
    const char *name, *description;
    engine::Color color;
} kinds[] = {{"전투", "전투에서 쓰이는 기술들을 연구합니다.", {0.6f, 0.17f, 0.13f}},
             {"내정", "내정에서 쓰이는 기술들을 연구합니다.", {32 / 255.0f, 120 / 255.0f, 65 / 255.0f}},
             {"편성",
              "방어군에 편성되는 병사들을 모병 가능하도록 연구합니다.",
              {32 / 255.0f, 84 / 255.0f, 135 / 255.0f}}};

// Reads a list by the level already reached, so entry 0 belongs to the step from level 0 to 1.
// Past the end the last entry holds: {10, 20} gives 20 at level 1 and also at level 5.
int AtLevel(const Ints& values, int level) {
    return values.empty()
               ? 0
               : values[static_cast<std::size_t>(std::clamp(level, 0, static_cast<int>(values.size()) - 1))];
}
Price PriceOf(const Tech& tech, int level) {
    return {GoodsType{AtLevel(tech.cType, level)}, AtLevel(tech.cVal, level)};
}
// Leaves the price out, so a technology counts as researchable even when the player can't pay for
// it yet.
bool CanResearch(const Tech& tech) {
    const int level = Util::GetTechUserLevel(tech);
    return level < tech.maxLv && Util::HasRankForTech(tech, level) && Util::IsTechUpgradable(tech);
}

}  // namespace

// ---- The board

void PanelResearch::OnStarted() {
    ShowRow(m_row);  // the board has found its place only now
    auto* const tabs = Util::GetSpecificComponent<ZorvikTabButtons>(&object(), "Tabs");
    if (!tabs) return;
    tabs->SelectTab(ToInt(m_currentTab));
    // Added after SelectTab, so that a change raised inside that call doesn't rebuild the board
    // once more.
    tabs->OnTabChanged.Add({this, &PanelResearch::OnTabChanged});
}

void PanelResearch::OnTabChanged(ZorvikButton& tab) {
    // The tab's place among its siblings becomes the enum value, so the tabs must be laid out in
    // the order of ResearchTab.
    m_currentTab = ResearchTab{tab.object().siblingIndex()};
    UpdateUI();
}

void PanelResearch::UpdateUI() {
    const auto& kind = kinds[ToInt(m_currentTab)];
    Util::SetUILabel(object().Find("ResearchTypeTop/text"), kind.name);
    Util::SetUILabel(object().Find("ResearchTypeTop/ex"), kind.description);
    Util::SetUISpriteColor(object().Find("ResearchTypeTop/Color"), kind.color);
    UpdateBoard();
    // 0 also means that no row was found yet; if it stays 0, ShowRow leaves the board at its root.
    // Researchable rows 5, 4 and 7 give 4.
    int next = 0;  // the lowest row where the player can go on
    for (const Tech& tech : Rows<Tech>())
        if (tech.Tab == ToInt(m_currentTab) && CanResearch(tech) && (next == 0 || tech.positionY < next))
            next = tech.positionY;
    ShowRow(next);
}

// The board stands at its root, unless the row lies further up.
void PanelResearch::ShowRow(int row) {
    m_row = row;
    auto* const view = object().GetInChildren<engine::ScrollView>(true);
    if (!view) return;
    constexpr int place = 3;  // of the row in the window, from below
    // Without the reset, each move would add to the one before. Row 5 then moves the board by -(5
    // - 3) * 117 = -234, while rows up to 3 don't move it.
    view->ResetPosition();
    view->MoveBy({0, -interval.y * static_cast<float>(std::max(0, row - place))});
    view->RestrictWithinBounds(true);
}

void PanelResearch::UpdateBoard() {
    engine::Object* const board = object().Find("Board/Scroll View/Grid");
    if (!board) return;
    // All cells are replaced, so a TechInfo pointer mustn't be kept across a call of this method.
    Extensions::DeleteChild(*board);
    int researched = 0, total = 0;
    for (const Tech& tech : Rows<Tech>()) {
        if (tech.Tab != ToInt(m_currentTab)) continue;
        researched += Util::GetTechUserLevel(tech);
        if (!Util::OpenedContentByCountryCode(tech.country)) continue;
        total += tech.maxLv;
        // The cell is named after the technology's id, because ShortCutSpecificTech looks it up by
        // that name.
        auto* const cell = Util::InstantiateOn<TechInfo>(PrefabsLib::techItem(), board,
                                                         {.targetName = std::to_string(tech.id)});
        if (!cell) continue;
        cell->ShowOnBoard(tech);
        Util::SetButtonClick(cell->object().Find("TechsIcon"), {this, [this, cell] { OnClickTech(*cell); }});
    }
    Util::SetUILabel(object().Find("progress/text"), {"{0}/{1}", researched, total});
}

bool PanelResearch::ShortCutSpecificTech(int techId) {
    const Tech* const tech = Rows<Tech>()[techId];
    auto* const tabs = Util::GetSpecificComponent<ZorvikTabButtons>(&object(), "Tabs");
    if (!tech || !tabs) return false;
    m_currentTab = ResearchTab{tech->Tab};
    tabs->SelectTab(tech->Tab);
    UpdateUI();
    // Must follow UpdateUI, which scrolls to a row of its own choice.
    ShowRow(tech->positionY);
    const engine::Object* const found = object().Find("Board/Scroll View/Grid/" + std::to_string(techId));
    if (found) OnClickTech(*found->Get<TechInfo>());
    // False as well when the technology has no cell, for instance because its content isn't
    // opened; the tab has been switched by then.
    return found;
}

void PanelResearch::OnClickTech(TechInfo& cell) {
    const Tech& tech = *cell.tech();
    // The tag is put out only if it is showing, and the cell is redrawn only if that succeeded.
    if (Util::IsTechNeedNewTag(tech, Util::GetTechUserLevel(tech)) &&
        UserTechs::SetNewTagDeactivation(tech.id, Util::GetTechUserLevel(tech))) {
        OnResearchUIChanged.Raise();
        MarkedMenu::UpdateAlarms();
        cell.ShowOnBoard(tech);
    }
    auto* const tooltip = Util::InstantiateOnUIRoot<PopupTechTooltip>(
        PrefabsLib::GetPrefab("Prefabs/GUIPrefabs/Tooltip_research"));
    if (!tooltip) return;
    // Column 2 lies at 240 - 380 = -140, so its tooltip goes to the right at 390; column 3 lies at
    // -20, so its tooltip goes to the left at -390.
    const bool standsRight = cell.object().localPosition().x > -100;
    // the tooltip stands beside the technology's cell
    tooltip->object().SetLocalPosition({standsRight ? -390.0f : 390.0f, 0, 0});
    // The tooltip gets the table row and not the cell, since the cell is deleted when OnUpdate
    // rebuilds the board.
    tooltip->SetTech(tech);
    tooltip->OnUpdate.Add({this, &PanelResearch::UpdateBoard});
    tooltip->OnUpdate.Add({this, [this] { OnResearchUIChanged.Raise(); }});
    tooltip->ShowInvisibleBgPanel();
}

// ---- A technology

void TechInfo::ShowAsIcon(const Tech& tech) {
    m_tech = &tech;
    Util::SetUISprite(object().Find("TechsIcon/Sprite"), tech.icon);
    Util::SetUILabel(object().Find("Name"), tech.name);
    // Hidden by default, also for the icon inside the tooltip; UpdateArrow shows it again on the
    // board if there is a previous technology.
    Util::SetObjectVisible(object().Find("Arrow"), false);
    UpdateLocks();
}
void TechInfo::ShowOnBoard(const Tech& tech) {
    ShowAsIcon(tech);
    object().SetLocalPosition({static_cast<float>(tech.positionX) * interval.x - offset.x,
                               static_cast<float>(tech.positionY) * interval.y - offset.y, 0});
    UpdateArrow();
}

void TechInfo::UpdateLocks() const {
    const int level = Util::GetTechUserLevel(*m_tech);
    // Locks are only for level 0: the first means that research isn't possible yet, the second
    // that it can begin. From level 1 on neither is shown, even if the next level is still barred.
    const bool isLocked = level == 0 && !CanResearch(*m_tech);
    Util::SetObjectVisible(object().Find("TechsIcon/Lock_01"), isLocked);
    Util::SetObjectVisible(object().Find("TechsIcon/Lock_02"), level == 0 && !isLocked);
    Util::SetObjectVisible(object().Find("TechsIcon/newtag"), Util::IsTechNeedNewTag(*m_tech, level));
    constexpr engine::Color complete{1, 204 / 255.0f, 0};
    // A locked technology keeps the normal colour whatever its price, as the lacking colour is
    // meant for a price that alone stands in the way.
    Util::SetUILabel(object().Find("LevelBg/Label"),
                     level >= m_tech->maxLv                       ? complete
                     : isLocked || PriceOf(*m_tech, level).canPay ? Util::payable
                                                                  : Util::lacking,
                     {"{0} / {1}", level, m_tech->maxLv});
}

// The line to the technology that must be researched first; both share a row or a column.
void TechInfo::UpdateArrow() const {
    const Tech* const previous = Rows<Tech>()[m_tech->previous];
    auto* const line = Util::GetSpecificComponent<engine::Sprite>(&object(), "Arrow");
    if (!previous || !line) return;
    line->object().SetActive(true);
    const auto columns = static_cast<float>(m_tech->positionX - previous->positionX),
               rows = static_cast<float>(m_tech->positionY - previous->positionY);
    const bool isInRow = columns != 0;
    // The line is centred halfway back to the previous cell. Two columns to its right, x is -2 *
    // 120 / 2 = -120 and the width 240 - 70 = 170; in a column the sprite is turned by 90 degrees,
    // so its width runs vertically.
    line->object().SetLocalPosition(isInRow ? engine::Vec3{-columns * interval.x / 2, 0, 0}
                                            : engine::Vec3{0, -rows * interval.y / 2, 0});
    line->object().SetLocalRotation(isInRow ? 0 : 90);
    line->SetWidth(isInRow ? std::abs(columns) * interval.x - 70 : std::abs(rows) * interval.y - 70);
}

// ---- A technology's effect and price

void PopupTechTooltip::Describe(engine::ComponentClass& type) {
    ZorvikUIModalPopup::Describe(type);
    type.Operation("OnClickPurchase", &PopupTechTooltip::OnClickPurchase);
}

// Technologies of one group have the same effect, and only the best of them counts.
static int CurrentValue(const Tech& tech) {
    int best = 0;
    for (const Tech& each : Rows<Tech>())
        if (each.group == tech.group) best = std::max(best, Features::Manager::GetValue(each.id));
    return best;
}
static LocalizedText DescribeEffect(const Tech& tech, int value) {
    if (tech.val.empty()) return tech.effectDesc;
    // With descType 1 the value is the id of a unit, whose name goes into the text; an unknown id
    // falls back to the bare number.
    const Unit* const hero = tech.descType == 1 ? Rows<Unit>()[value] : nullptr;
    return hero ? LocalizedText(tech.effectDesc, hero->name) : LocalizedText(tech.effectDesc, value);
}
static std::string DescribeConditions(const Tech& tech, int level) {
    std::string text =
        LocalizedText("[{0}]군주 LV.{1} 이상", Util::HasRankForTech(tech, level) ? "FFFFFF" : "FF0000",
                      AtLevel(tech.needRank, level))
            .Build();
    const Tech* const previous = Rows<Tech>()[tech.previous];
    // The rank is listed in either case, white or red, but the previous technology only while it
    // holds this one back.
    if (previous && !Util::IsTechUpgradable(tech))
        text +=
            LocalizedText("\n[FF0000]{0} ({1}/{2}) 이상", previous->name, previous->maxLv, previous->maxLv)
                .Build();
    return text;
}

void PopupTechTooltip::SetTech(const Tech& tech) {
    m_tech = &tech;
    UpdateUI();
}

void PopupTechTooltip::UpdateUI() {
    const int level = Util::GetTechUserLevel(*m_tech);
    if (auto* const icon = object().GetInChildren<TechInfo>(true)) icon->ShowAsIcon(*m_tech);
    Util::SetUILabel(object().Find("BG/Head/NameValue"), m_tech->name);

    const auto show = [&](const char* item, bool isShown, const LocalizedText& text) {
        Util::SetObjectVisible(object().Find(Format("BG/{0}", item)), isShown);
        Util::SetUILabel(object().Find(Format("BG/{0}/Explain", item)), text);
    };
    const bool isComplete = level >= m_tech->maxLv;
    show("Current", level > 0, DescribeEffect(*m_tech, CurrentValue(*m_tech)));
    // The list is read by the current level: at level 2, entry 2 is the effect of level 3. The
    // current effect above is the best of the whole group instead.
    show("Next", !isComplete, DescribeEffect(*m_tech, AtLevel(m_tech->val, level)));
    show("Conditions", !isComplete, {"{0}", isComplete ? "" : DescribeConditions(*m_tech, level)});

    const bool canResearch = CanResearch(*m_tech);
    for (const char* const button : {"BtnResearch", "BtnCancel"})
        Util::SetObjectVisible(object().Find(Format("BG/Buttons/{0}", button)), canResearch);
    Util::SetObjectVisible(object().Find("BG/Buttons/BtnCancelLong"), !canResearch);
    PriceOf(*m_tech, level).Show(object().Find("BG/Buttons/BtnResearch/Icon"));
}

void PopupTechTooltip::OnClickPurchase() {
    // Further taps are ignored while a payment or request is still under way.
    if (!m_request.IsRunning()) m_request = StartRoutine(Research());
}
engine::Routine PopupTechTooltip::Research() {
    const int level = Util::GetTechUserLevel(*m_tech);
    const LocalizedText question = level == 0 ? LocalizedText("{0}을(를) 연구합니다.", m_tech->name)
                                              : LocalizedText("{0}을(를) LV.{1}에서 LV.{2}로 연구합니다.",
                                                              m_tech->name, level, level + 1);
    if (!co_await ConsumingGoodsPopupController::WaitForPayment(
            {.title = "연구",
             .text = question,
             .button = "연구",
             .onIfHarvest = {this, [this] { OnUpdate.Raise(); }}},
            {{GoodsType{AtLevel(m_tech->cType, level)}, AtLevel(m_tech->cVal, level)}}))
        co_return;
    const Reply reply = co_await HttpRequest::SendAndWait("/tech/UpdateTech", {{"techId", m_tech->id}});
    if (!reply.success()) co_return;
    UpdateUI();
    OnUpdate.Raise();
    // The goods and cost reported are those in the reply, not the price shown before; without a
    // goods type nothing is tracked.
    if (const auto type = reply.body().Get("goodsType", GoodsType::None); type != GoodsType::None)
        PluginManager::TrackCommodity(type, "연구 업그레이드", reply.body().Get("cost", 0), true);
    Mine().commonMissions->OnUpdateCommonMission(EnumData::CommonMissionCheckType::DO_UP_TECH, m_tech->id, 1);
    CommonMissionsDistribution::CheckMissions();
}
