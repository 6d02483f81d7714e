/*
 * Draws a deck on the grid of its battle formation, lets the player switch to another formation or
 * buy it, and shows a deck's faces in a strip. Two numberings run through the code: a slot is a
 * hero's position in the deck, a place is a cell of the grid counted row by row, and formationIdx
 * leads from slot to place. Init stores the shared formation and deck and then draws; a choice or
 * a purchase leads back to UpdateBattleFormationPresets, which rebuilds the presets and ends in
 * UpdateUI. Whoever passes in the formation shares it, so a chosen preset changes the caller's
 * object too.
 */
#include "battle/deck/ui_battle_formation.h"

#include "core/battle/running_match.h"
#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sprites_lib.h"
#include "core/scene_util.h"
#include "core/texts/number_util.h"
#include "data/tables/battle_formations.h"
#include "engine/widgets/grid.h"
#include "engine/widgets/widget.h"
#include "player/contests/user_battle_formations.h"
#include "player/my_user_data.h"
#include "player/units/user_unit_groups.h"
#include "player/units/user_units.h"
#include "pvp/annihilation/battle_formation_popups.h"
#include "pvp/competition/competition_manager.h"
#include "ui/construction.h"
#include "ui/widget_util.h"

COMPONENT(UIBattleFormationTile)
COMPONENT(UIBattleFormation)
COMPONENT(UIBattleFormationFaces)

using EnumData::PvpPositionType;

// ---- A cell of the formation

void UIBattleFormationTile::SetPositionType(PvpPositionType line) const {
    // NONE leaves the tile's look as it is; the other lines show one of the three backgrounds and
    // hide the rest.
    if (line == PvpPositionType::NONE) return;
    Util::SetObjectVisible(object().Find("Front"), line == PvpPositionType::FRONT_LINE);
    Util::SetObjectVisible(object().Find("Center"), line == PvpPositionType::MIDDLE_LINE);
    Util::SetObjectVisible(object().Find("Back"), line == PvpPositionType::REAR_LINE);
}
// The index counts from 0 and is shown from 1, so index 0 reads "1". A negative index marks a cell
// without a hero and hides the face and both numbers; the label is written even then, but can't be
// seen.
void UIBattleFormationTile::SetIndex(int index, bool useBigNumber) const {
    Util::SetObjectVisible(object().Find("Face"), index >= 0);
    Util::SetObjectVisible(object().Find("BigNumber"), index >= 0 && useBigNumber);
    Util::SetObjectVisible(object().Find("SmallNumber"), index >= 0 && !useBigNumber);
    for (const char* const label : {"BigNumber/Label", "SmallNumber/Label"})
        Util::SetUILabel(object().Find(label), std::to_string(index + 1));
}
// The id 0 stands for an empty place and clears the picture, so a face drawn earlier doesn't
// remain.
void UIBattleFormationTile::SetFace(int unitId, int skinItemId) const {
    Util::SetUITexture(
        object().Find("Face"),
        unitId != 0 ? SpritesLib::GetFaceTextureByUnitIdAndSkinItemId(unitId, skinItemId) : nullptr);
}

// A brawl has no lines, so the backgrounds tell the sides apart instead: Front for the own side,
// Back for the enemy, and Ground for a cell that belongs to neither.
void UIBattleFormationTile::SetBrawlFight(Zorvik::UnitSide side) const {
    Util::SetObjectVisible(object().Find("Front"), side == Zorvik::UnitSide::OWN);
    Util::SetObjectVisible(object().Find("Back"), side == Zorvik::UnitSide::ENEMY);
    Util::SetObjectVisible(object().Find("Ground"), side == Zorvik::UnitSide::NUM);
}

// ---- The deck on its formation

void UIBattleFormation::Init(std::shared_ptr<UserBattleFormation> userBattleFormation,
                             std::shared_ptr<UserUnitGroup> userUnitGroup, bool useBigNumber,
                             bool hideLevel) {
    // The fields are set before the drawing starts, because the methods called from there read
    // them and take no arguments.
    m_userBattleFormation = std::move(userBattleFormation);
    m_userUnitGroup = std::move(userUnitGroup);
    m_useBigNumber = useBigNumber;
    m_hideLevel = hideLevel;
    UpdateBattleFormationPresets();
}

// Lists the formations that have a place for each hero who fights.
void UIBattleFormation::UpdateBattleFormationPresets() {
    if (!m_userBattleFormation) return;
    // The list of presets is optional: where it is missing or inactive, only the deck itself is
    // drawn.
    if (engine::Object* const grid = object().Find("Presets"); grid && grid->IsActiveSelf()) {
        // The old presets go first, since this method runs again after each choice and purchase
        // and would otherwise add the list a second time.
        Extensions::DeleteChild(*grid);
        const int count = TheBattle().GetBattleUnitCount();
        for (const BattleFormation& row : Rows<BattleFormation>()) {
            // A formation of another size would leave heroes without a place or places without
            // heroes: with 5 fighting heroes, only rows with 5 entries are offered.
            if (row.formationIdx.size() != count) continue;
            engine::Object* const preset =
                Util::InstantiateOn(PrefabsLib::GetPrefab("Prefabs/GUIPrefabs/PVP/BattleFormationPreset"),
                                    grid, {.targetName = row.name});
            if (preset) ShowPreset(*preset, row);
        }
        // The cells are laid out once, after the last preset has been added.
        if (auto* const cells = grid->Get<engine::Grid>()) cells->Reposition();
    }
    UpdateUI();
}

void UIBattleFormation::ShowPreset(engine::Object& preset, const BattleFormation& row) {
    // A formation that costs nothing belongs to everyone and needn't be in the player's list.
    const bool isOwned = row.cost == 0 || Mine().battleFormations->Contains(row.name);
    Util::SetObjectVisible(preset.Find("Select"), row.name == m_userBattleFormation->formationName);
    Util::SetObjectVisible(preset.Find("Dim"), !isOwned);
    Util::SetUILabel(preset.Find("Name"), isOwned ? LocalizedText() : LocalizedText(row.name));
    // The row is captured by reference and read when the player clicks, so the table's rows must
    // live longer than the presets. Ownership is captured as it is now; a purchase rebuilds the
    // presets and thereby renews it.
    Util::SetButtonClick(&preset, {this, [this, &row, isOwned] {
                                       if (isOwned)
                                           OnSelectPreset(row);
                                       else
                                           OfferPreset(row);
                                   }});
    // The picture of a formation has a number in each cell that is used.
    const engine::Object* const numbers = preset.Find("Numbers");
    const auto* const frame = preset.Get<engine::Widget>();
    // Width and height are divisors below, so a row without a proper size gets no numbers.
    if (!numbers || !frame || row.width < 1 || row.height < 1) return;
    const engine::Vec2 cell{frame->width() / static_cast<float>(row.width),
                            frame->height() / static_cast<float>(row.height)};
    for (int i = 0; i < numbers->childCount(); ++i) {
        engine::Object& number = *numbers->Child(i);
        // The picture can hold more numbers than the formation has heroes; the surplus ones are
        // hidden.
        number.SetActive(i < row.formationIdx.size());
        if (!number.IsActiveSelf()) continue;
        const int place = row.formationIdx[i];
        // Place modulo width gives the column, place divided by width the row; the half steps to
        // the cell's middle, and the origin is the frame's centre. In a 3 by 3 formation on a
        // frame of 90 by 90, place 5 is column 2, row 1, and lies at x = 2.5 * 30 - 45 = 30, y =
        // 45 - 1.5 * 30 = 0.
        number.SetLocalPosition(
            {(static_cast<float>(place % row.width) + 0.5f) * cell.x - frame->width() / 2,
             frame->height() / 2 - (static_cast<float>(place / row.width) + 0.5f) * cell.y});
    }
}

void UIBattleFormation::OfferPreset(const BattleFormation& row) {
    // The offer is shown on a formation of its own, so the player's present one stays unchanged
    // while the popup is open.
    const auto offered = std::make_shared<UserBattleFormation>();
    offered->ApplyDeck(row);
    PopupBattleFormationInfo::Show(offered, m_userUnitGroup, PopupBattleFormationInfo::Mode::Purchase,
                                   {this, &UIBattleFormation::UpdateBattleFormationPresets});
}
void UIBattleFormation::OnSelectPreset(const BattleFormation& formation) {
    // Choosing the present formation again raises no event. For a real change the formation is
    // replaced first, so listeners already find the new one.
    if (m_userBattleFormation->formationName != formation.name) {
        m_userBattleFormation->ApplyDeck(formation);
        OnFormationChanged();
    }
    UpdateBattleFormationPresets();
}

void UIBattleFormation::UpdateUI() const {
    const BattleFormation* const row =
        m_userBattleFormation ? m_userBattleFormation->battleFormation() : nullptr;
    if (!row) return;
    // The position of a tile in this list is taken as its place, so the tiles must stand in the
    // object's tree row by row, from the front.
    const std::vector<UIBattleFormationTile*> tiles = object().GetAllInChildren<UIBattleFormationTile>(true);
    // Both are limits in cells, not in lines. With a width of 3, one front line and one middle
    // line they are 3 and 6: tiles 0 to 2 are front, 3 to 5 middle, the others rear.
    const int front = row->frontLine * row->width, middle = front + row->middleLine * row->width;
    for (int i = 0; i < static_cast<int>(tiles.size()); ++i) {
        const UIBattleFormationTile& tile = *tiles[static_cast<std::size_t>(i)];
        tile.SetPositionType(i < front    ? PvpPositionType::FRONT_LINE
                             : i < middle ? PvpPositionType::MIDDLE_LINE
                                          : PvpPositionType::REAR_LINE);
        // Goes the way back from place to slot. With formationIdx 4, 0, 2 the tile 0 is found at
        // slot 1 and shows "2"; tile 1 isn't found, gets -1 and stays empty.
        const auto slot = std::ranges::find(row->formationIdx, i);
        tile.SetIndex(
            slot == row->formationIdx.end() ? -1 : static_cast<int>(slot - row->formationIdx.begin()),
            m_useBigNumber);
    }
    Util::SetUILabel(object().Find("Name"), row->name);
    Util::SetObjectVisible(object().Find("Level"), !m_hideLevel);
    // The level is stored from 0 and shown from 1.
    Util::SetUILabel(object().Find("Level"), {"LV {0}", m_userBattleFormation->level + 1});
    UpdateUnits();
    Util::SetUILabel(object().Find("CombatPower"), Util::Commify(CalculateCombatPower()));
}

void UIBattleFormation::UpdateUnits() const {
    const BattleFormation* const row =
        m_userBattleFormation ? m_userBattleFormation->battleFormation() : nullptr;
    if (!row || !m_userUnitGroup) return;
    const std::vector<UIBattleFormationTile*> tiles = object().GetAllInChildren<UIBattleFormationTile>(true);
    // Takes the shorter of deck and formation, so neither list is read past its end.
    const int count = std::min(static_cast<int>(m_userUnitGroup->unitList.size()), row->formationIdx.size());
    for (int slot = 0; slot < count; ++slot) {
        const auto place = static_cast<std::size_t>(row->formationIdx[slot]);
        const auto& unit = m_userUnitGroup->unitList[static_cast<std::size_t>(slot)];
        // A place beyond the tiles is skipped. A negative one would be too, since the cast turns
        // it into a very large number.
        if (place < tiles.size()) tiles[place]->SetFace(unit->unitId, unit->skinItemId);
    }
}

// Adds up the whole deck, including heroes for whom the formation has no place. An entry that
// isn't among the player's heroes, such as an empty one, adds nothing, and without a deck the sum
// is 0.
int UIBattleFormation::CalculateCombatPower() const {
    int sum = 0;
    if (m_userUnitGroup)
        for (const auto& unit : m_userUnitGroup->unitList)
            if (const auto& hero = Mine().units->GetUserUnitFromID(unit->unitId)) sum += hero->combatPower();
    return sum;
}

// ---- Faces in a strip

void UIBattleFormationFaces::UpdateUI() const {
    const SceneDataPipe& battle = TheBattle();
    const MyUserData& mine = Mine();
    // In other modes the group is null, which empties the strip.
    UpdateUI(battle.isAnnihilationWarMode() ? mine.currentUserUnitGroup().get()
             : battle.isMultiplayMode()     ? mine.currentUserCompetitionUnitGroup().get()
                                            : nullptr);
}

void UIBattleFormationFaces::UpdateUI(const UserUnitGroup* group) const {
    // The commander of a brawl takes part only while the class may command.
    constexpr std::size_t commander = ClientConst::competitionBrawlSupportBFIndex;
    const bool isBrawl = TheBattle().isCompetitionBrawlMode() && !runningMatch.isFriendlyBattle;
    // Reads the group without testing it, so it may be called only where the group is known to
    // exist, as in the loop below.
    const auto isAway = [&](std::size_t place) {
        return isBrawl && place == commander &&
               !Competition().IsInBrawlRotationJobType(group->unitList[place]->unitId);
    };
    std::vector<const UserUnitGroup::UnitInfo*> units;
    // Two passes put the held heroes first and keep the deck's order within each part: A, B held,
    // C becomes B, A, C. A held hero is listed even if isAway would leave it out.
    for (const bool isHeld : {true, false})
        for (std::size_t i = 0; group && i < group->unitList.size(); ++i)
            if (group->unitList[i]->holdUnit == isHeld && (isHeld || !isAway(i)))
                units.push_back(group->unitList[i].get());
    // Runs over the faces of the strip rather than the heroes: faces left over are cleared, and
    // heroes beyond the last face aren't shown.
    for (int i = 0; i < object().childCount(); ++i) {
        const auto* const unit =
            i < static_cast<int>(units.size()) ? units[static_cast<std::size_t>(i)] : nullptr;
        Util::SetUITexture(object().Child(i), unit && unit->unitId != 0
                                                  ? SpritesLib::GetFaceTextureByUnitIdAndSkinItemId(
                                                        unit->unitId, unit->skinItemId)
                                                  : nullptr);
    }
}
