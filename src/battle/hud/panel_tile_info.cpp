/*
 * Shows the kinds of ground in the battle: a list of them, their places coloured on the map, and
 * the details of the kind in focus. FocusTile is the centre: it stores the id in m_focusedTileId,
 * highlights the list entry, colours the map anew and fills in the details. Opening the panel and
 * tapping a list entry both lead to it. The list has to be built before the focus is set, since
 * entries are found by their object name, the tile id.
 */
#include "battle/hud/panel_tile_info.h"
#include "battle/field/quick_path_finder_context.h"

#include "battle/field/geo_man.h"
#include "battle/rules/skill_util.h"
#include "battle/show/battle_camera_controller.h"
#include "battle/show/selection_display.h"
#include "battle/units/troop_man.h"
#include "battle/units/unit_data.h"
#include "core/battle/coordinate_system.h"
#include "core/looks/color_util.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sounds_lib.h"
#include "core/scene_util.h"
#include "data/permanent_data.h"
#include "data/tables/conditions.h"
#include "data/tables/jobs.h"
#include "data/tables/texts.h"
#include "data/tables/tiles.h"
#include "engine/device/sound.h"
#include "engine/widgets/grid.h"
#include "engine/widgets/scroll_view.h"
#include "ui/construction.h"
#include "ui/ui_components.h"
#include "ui/widget_util.h"
#include "ui/widgets/buttons/zorvik_ui_button.h"

COMPONENT(PanelTileInfo)

namespace {
// A tap on it opens the tile panel, and does nothing if the object or its component is missing.
class ClickMapInfo : public ZorvikUIButton {
    void UpdateButtonState() override { UIComponents::instance().TurnOffAllButtons(); }
    void OnClickImpl() override {
        engine::Object* const found = UIComponents::instance().Item("TileInfo");
        if (auto* const panel = found ? found->Get<PanelTileInfo>() : nullptr) panel->ShowPanel();
    }
};
COMPONENT(ClickMapInfo)
}  // namespace

static constexpr engine::Color white, darkGray{0.235f, 0.235f, 0.235f}, blue{0.49f, 0.78f, 0.86f},
    red{1, 0.45f, 0.45f}, orange{0.92f, 0.67f, 0}, green{0, 0.83f, 0.04f};

PanelTileInfo* PanelTileInfo::Shown() {
    if (!UIComponents::instance().IsActiveSelf("TileInfo")) return nullptr;
    return UIComponents::instance().Item("TileInfo")->Get<PanelTileInfo>();
}

void PanelTileInfo::Describe(engine::ComponentClass& type) {
    ZorvikUIPanel::Describe(type);
    type.Operation("ToggleTileListPanel", &PanelTileInfo::ToggleTileListPanel);
    type.Operation("ToggleTileInfoPopup", &PanelTileInfo::ToggleTileInfoPopup);
}

// ---- Open and closed

void PanelTileInfo::ShowPanelImpl() {
    // The focus starts on the ground under the first living own unit. With none alive it takes the
    // first kind in the map's list, and with an empty list the last focus stays, 0 at first.
    const auto& own = TroopMan::instance().GetUnitsBySide(Zorvik::UnitSide::OWN);
    const auto alive = std::ranges::find_if(own, &UnitData::isAlive);
    const std::vector<int>& types = GeoMan::instance().GetTileTypeList();
    if (alive != own.end())
        m_focusedTileId = GeoMan::instance().GetTileByGridPos((*alive)->gridPos());
    else if (!types.empty())
        m_focusedTileId = types.front();
    ShowParts();
    UpdateTileList();
    FocusTile(m_focusedTileId);
}

// The list and the tile's details can each make room for the map, and stay away until they are wanted again.
void PanelTileInfo::ShowParts() const {
    constexpr engine::Color shown{0.945f, 0.839f, 0.58f}, hidden{0.6f, 0.6f, 0.6f};
    Util::SetObjectVisible(object().Find("List"), m_isVisibleTileListPanel);
    Util::SetObjectVisible(object().Find("Info"), m_isVisibleTileInfoPopup);
    Util::SetLabelColor(object().Find("BtnList/Label"), m_isVisibleTileListPanel ? shown : hidden);
    Util::SetLabelColor(object().Find("BtnInfo/Label"), m_isVisibleTileInfoPopup ? shown : hidden);
}
void PanelTileInfo::ToggleTileListPanel() {
    // Neither opening nor closing the panel resets this flag, so a list put away is still away at
    // the next opening.
    m_isVisibleTileListPanel = !m_isVisibleTileListPanel;
    ShowParts();
}
void PanelTileInfo::ToggleTileInfoPopup() {
    m_isVisibleTileInfoPopup = !m_isVisibleTileInfoPopup;
    ShowParts();
}

void PanelTileInfo::ClosePanelImpl() { SelectionDisplay::instance().HideAllSelection(); }

// ---- The kinds of ground

void PanelTileInfo::UpdateTileList() {
    engine::Object* const grid = object().Find("List/Scroll View/Grid");
    if (!grid) return;
    // Old entries go first, or a second opening would add the same kinds again.
    Extensions::DeleteChild(*grid);
    for (const int tileId : GeoMan::instance().GetTileTypeList()) {
        const Tile* const tile = Rows<Tile>()[tileId];
        // The object's name is the tile id, by which ShowInList finds the entry again. A kind
        // without a row in the tile table gets no entry.
        engine::Object* const entry =
            tile ? Util::InstantiateOn(PrefabsLib::GetPrefab("Prefabs/GUIPrefabs/TileInfoListItem"), grid,
                                       {.targetName = std::to_string(tileId)})
                 : nullptr;
        if (!entry) continue;
        const engine::Color color = ParseUtil::ParseRGBColor(tile->color);
        Util::SetUISpriteColor(entry->Find("tile/tile_color"), color);
        Util::SetUILabel(entry->Find("tile_name"), color, tile->name);
        Util::SetButtonClick(entry, {this, [this, tileId] {
                                         engine::SoundManager::PlaySE(SoundsLib::m_audioclip_confirm());
                                         FocusTile(tileId);
                                         // The camera moves just for a tap on the list; FocusTile
                                         // alone leaves the view where it is.
                                         LookAt(tileId);
                                     }});
    }
    if (auto* const cells = grid->Get<engine::Grid>()) cells->Reposition();
}

// Goes through all entries, so that the highlight leaves the old one as the new one gets it. An id
// that is not in the list clears every highlight.
void PanelTileInfo::ShowInList(int tileId) const {
    const engine::Object* const grid = object().Find("List/Scroll View/Grid");
    for (int i = 0; grid && i < grid->childCount(); ++i) {
        const bool isFocused = grid->Child(i)->name() == std::to_string(tileId);
        Util::SetObjectVisible(grid->Child(i)->Find("select_bg"), isFocused);
        auto* const list = Util::GetSpecificComponent<engine::ScrollView>(&object(), "List/Scroll View");
        // ScrollTo gets the entry's share of the way: with 5 entries the first gives 0, the third
        // 2 / 4 = 0.5 and the last 1.
        if (isFocused && list && list->ShouldMove())  // a list that scrolls has several entries
            list->ScrollTo({0, static_cast<float>(i) / static_cast<float>(grid->childCount() - 1)});
    }
}

void PanelTileInfo::FocusTile(int tileId) {
    m_focusedTileId = tileId;
    ShowInList(tileId);
    const GeoMan& map = GeoMan::instance();
    // The old marks are cleared first because the whole map is marked anew, in each kind's colour,
    // with the last argument true just for the focused kind. Places whose id has no row stay
    // unmarked.
    SelectionDisplay::instance().HideAllSelection();
    for (int y = 0; y < map.dimension().y; ++y)
        for (int x = 0; x < map.dimension().x; ++x) {
            const int there = map.GetTileByGridPos({x, y});
            if (const Tile* const tile = Rows<Tile>()[there])
                SelectionDisplay::instance().marks().MarkAsGround(
                    {x, y}, ParseUtil::ParseRGBColor(tile->color), there == tileId);
        }
    UpdateTilePopUpInfo();
}

// Moves the camera to the last tile of this kind.
void PanelTileInfo::LookAt(int tileId) {
    const GeoMan& map = GeoMan::instance();
    auto* const camera = BattleCameraController::Main();
    // Runs backwards from the last row and column, so the first hit is the last tile: of {2, 1}
    // and {5, 3} it takes {5, 3}. Without a camera nothing is searched.
    for (int y = map.dimension().y - 1; camera && y >= 0; --y)
        for (int x = map.dimension().x - 1; x >= 0; --x)
            if (map.GetTileByGridPos({x, y}) == tileId)
                return camera->MoveCamera(CoordinateSystem::convertGridPosToWorldPos({x, y}));
}

// ---- The effects of a kind of ground

static void ShowChange(engine::Object* label, int value) {
    // 5 becomes a blue +5, -3 a red -3 and 0 a white 0. The minus comes with the number itself, so
    // only the plus is added.
    Util::SetUILabel(label, value < 0 ? red : value > 0 ? blue : white, {value > 0 ? "+{0}" : "{0}", value});
}

// Each class once, in the order in which its first unit came.
static std::vector<const JobType*> ClassesInBattle() {
    std::vector<const JobType*> classes;
    for (const UnitData* const unit : TroopMan::instance().allUnitData()) {
        const JobType* const jobType = unit->userUnit().jobDesc();
        // Units without a class row, or whose class has no tileInfo set, are passed over.
        // Searching the list itself keeps the order of arrival, which a sorted set would lose.
        if (jobType && jobType->tileInfo && !std::ranges::count(classes, jobType)) classes.push_back(jobType);
    }
    return classes;
}

// Reads the row of m_focusedTileId, so FocusTile has to store the id before it calls this. If the
// row or the Info object is missing, the old texts stay.
void PanelTileInfo::UpdateTilePopUpInfo() const {
    const Tile* const tile = Rows<Tile>()[m_focusedTileId];
    const engine::Object* const info = object().Find("Info");
    if (!tile || !info) return;
    const engine::Color ground = ParseUtil::ParseRGBColor(tile->color);
    Util::SetUISpriteColor(info->Find("tile_color"), ground);
    Util::SetUILabel(info->Find("tile_name"), ground, tile->name);
    using EnumData::SkillTypes;
    constexpr std::pair<const char*, SkillTypes> elements[] = {{"attribute_fire", SkillTypes::ATK_FIRE},
                                                               {"attribute_water", SkillTypes::ATK_WATER},
                                                               {"attribute_earth", SkillTypes::ATK_GROUND},
                                                               {"attribute_wind", SkillTypes::ATK_WIND}};
    for (const auto& [name, element] : elements)  // the weather, too, decides which elements work
        Util::SetLabelColor(info->Find(name),
                            SkillUtil::CanUseElementOnTile(element, tile->id) ? white : darkGray);
    ShowChange(info->Find("HP/per"), tile->hp);
    ShowChange(info->Find("MP/per"), tile->mp);
    // The condition is stored as text, and what can't be read as a number counts as id 0. If the
    // id has no row, the whole block is hidden.
    const Condition* const condition = Rows<Condition>()[text::Parse<int>(tile->setCondition).value_or(0)];
    Util::SetObjectVisible(info->Find("CONDITION"), condition != nullptr);
    if (condition) {
        Util::SetUISprite(info->Find("CONDITION/icon"), condition->icon);
        Util::SetUILabel(info->Find("CONDITION/name"), condition->name);
        Util::SetUILabel(info->Find("CONDITION/per"), {"{0}%", tile->effectRate});
    }
    Util::SetLabelColor(info->Find("buff_clean"), tile->clearBuff == 1 ? white : darkGray);
    Util::SetLabelColor(info->Find("debuff_clean"), tile->clearDebuff == 1 ? white : darkGray);

    engine::Object* const grid = info->Find("Scroll View/Grid");
    if (!grid) return;
    // The rows are built anew for each focus, since defence and cost depend on the tile as well as
    // on the class.
    Extensions::DeleteChild(*grid);
    constexpr int impassable = TileNode::impassable;
    for (const JobType* const jobType : ClassesInBattle()) {
        const engine::Object* const row =
            Util::InstantiateOn(PrefabsLib::GetPrefab("Prefabs/GUIPrefabs/TileInfoJobListItem"), grid);
        if (!row) return;
        Util::SetUILabel(row->Find("Specialities"), jobType->name);
        const int defence = Tables().tileJobDefenses[jobType->id][tile->id];
        Util::SetUILabel(row->Find("TileEffect"), Util::GetTileAttrColor(defence), {"{0}%", defence});
        const int cost = Tables().tileJobCosts[jobType->id][tile->id];
        const StringDefine* const never = Rows<StringDefine>()[9005060];
        // A cost of 2 is green, 3 orange and the impassable one red; other costs, such as 1, are
        // blue. The impassable cost is shown as a word, or as its number if the text row is
        // missing.
        const engine::Color color = cost == impassable ? red : cost == 3 ? orange : cost == 2 ? green : blue;
        Util::SetUILabel(row->Find("MovePoint"), color,
                         cost == impassable && never ? LocalizedText(never->txt) : std::to_string(cost));
    }
    if (auto* const cells = grid->Get<engine::Grid>()) cells->Reposition();
}
