/*
 * Fills the menu of the acting town and passes the player's taps on to the world map. RefreshUI
 * stores the acting town in m_userTown, and the Show methods read the town from there, so they
 * need a refresh that found one. Own castles, own towns that are no castles, and towns of others
 * get different texts and buttons. The actions hold little logic of their own: they start flows of
 * the map, the battle or the deck screen, while ClosePopup tells its listener and hides the menu.
 */
#include "world/areainfo/popup_town_menu.h"

#include "battle/deck/battle_deck.h"
#include "core/battle/scene_data_pipe.h"
#include "core/texts/number_util.h"
#include "core/zorvik_load_indicator.h"
#include "data/tables/texts.h"
#include "data/tables/towns.h"
#include "data/tables/units.h"
#include "net/server_time.h"
#include "player/land/town_rules.h"
#include "player/land/user_defense_decks.h"
#include "player/land/user_towns.h"
#include "player/my_user_data.h"
#include "player/user_info.h"
#include "pvp/history/panel_history.h"
#include "ui/price.h"
#include "ui/widget_util.h"
#include "world/map/harvest_widgets.h"
#include "world/map/world_map_camera_controller.h"
#include "world/map/world_map_control_flow.h"
#include "world/map/world_map_controller.h"
#include "world/recon/recon_controller.h"
#include "world/town/building_upgrades.h"

using EnumData::BattleMode;
using EnumData::GoodsType;
using EnumData::TownBuildingType;

COMPONENT(PopupTownMenu)

void PopupTownMenu::Describe(engine::ComponentClass& type) {
    // The operations are called by these strings. MoveCapital, for one, sends "RefreshUI" to this
    // menu by name, so a renamed string has to change there too.
    type.Operation("RefreshUI", &PopupTownMenu::RefreshUI);
    type.Operation("GoIntoTown", &PopupTownMenu::GoIntoTown);
    type.Operation("ReconTown", &PopupTownMenu::ReconTown);
    type.Operation("AttackTown", &PopupTownMenu::AttackTown);
    type.Operation("ChangeOpponent", &PopupTownMenu::ChangeOpponent);
    type.Operation("HarvestTownGoods", &PopupTownMenu::HarvestTownGoods);
    type.Operation("SetDefenceUnitDeck", &PopupTownMenu::SetDefenceUnitDeck);
    type.Operation("ClickShamBattle", &PopupTownMenu::ClickShamBattle);
    type.Operation("ClosePopup", &PopupTownMenu::ClosePopup);
}

static const engine::Color red{1, 0.34f, 0.27f};

// A missing row gives an empty text instead of a null access. The view does not own its
// characters.
static std::string_view TextOf(int id) {
    const StringDefine* const text = Rows<StringDefine>()[id];
    return text ? std::string_view(text->txt) : std::string_view();
}

// The town is looked up anew on each call. Visibility is set before the early return, so that a
// menu without a town disappears, and the three Show methods come after it because they use
// m_userTown without a check.
void PopupTownMenu::RefreshUI() {
    m_userTown = ActingTown();
    setVisible(m_userTown != nullptr);
    if (!m_userTown) return;
    ShowFacts();
    ShowPlunder();
    ShowButtons();
}

// The menu closes when the player drags the map.
void PopupTownMenu::OnUpdate() {
    const auto* const camera = WorldMapCameraController::instance();
    if (camera && camera->isPanning()) ClosePopup();
}

void PopupTownMenu::ClosePopup() {
    // ShowHarvestButton adds this countdown while the harvest has to wait. It is removed here so
    // that it does not outlive the closed menu; the next refresh adds it again if there is still
    // time to wait.
    if (engine::Object* const seconds = object().Find("Btn/Mine/Btn_04/Remaining"))
        if (auto* const countdown = seconds->Get<HarvestRemainTimeEffect>()) countdown->Destroy();
    OnClosePopup();
    setVisible(false);
}

// ---- Contents

void PopupTownMenu::ShowFacts() const {
    const UserTown& town = *m_userTown;
    const auto& units = Rows<Unit>();
    Util::SetUILabel(object().Find("Name"), TownUtil::GetTownNameColor(town.id), town.townInfo->name);
    Util::SetUILabel(object().Find("Grade"), {"분류:{0}", Util::GetTownCategoryDesc(town.id)});
    const Unit* const ruler =
        !town.IsOwnTerritory() ? nullptr : units[town.isCastle() ? town.mayorUnitId : Mine().info->kingUnit];
    Util::SetUILabel(object().Find("Ruler"), {town.isCastle() ? "태수:{0}" : "군주:{0}",
                                              ruler ? std::string_view(ruler->name)
                                                    : std::string_view(town.IsOwnTerritory() ? "-" : "??")});
    using enum TownBuildingType;
    // The name of the enum value is also the name of the child object, as in "Buildings/SAFE", so
    // neither can be renamed alone. The line starts empty in each round, which clears the label
    // when the town is no castle or a table row is missing.
    for (const auto building : {CASTLE, FOOD_PLANT, SILVER_PLANT, FOOD_STORAGE, SILVER_STORAGE, SAFE}) {
        LocalizedText line;
        const TownFunctionGroup* const group = BuildingUpgrades::GroupOf(town.id, building);
        const TownFunction* const function = Rows<TownFunction>()[town.GetFunctionId(building)];
        if (town.isCastle() && group && function)
            line = {"{0}({1}): {2} {3}", group->name, town.GetBuildingLevel(building),
                    BuildingUpgrades::GetFigureName(function->resultType),
                    TownUtil::GetUpgradeEffectString(function->id, town.GetLeaderEffectBonus(building))};
        Util::SetUILabel(object().Find("Buildings/" + std::string(EnumName(building))), line);
    }
}

void PopupTownMenu::ShowPlunder() const {
    constexpr int titleOfOthers = 9000504, titleOfOwn = 9000505, fullMark = 9000509;
    const UserTown& town = *m_userTown;
    if (town.isCastle())
        Util::SetUILabel(object().Find("Plunder/Title"),
                         TextOf(town.IsOwnTerritory() ? titleOfOwn : titleOfOthers));
    // Each entry ties a label to its goods and to the storage building whose function value is the
    // limit for them.
    for (const auto& [path, type, store] :
         {std::tuple("Plunder/Food", GoodsType::Food, TownBuildingType::FOOD_STORAGE),
          std::tuple("Plunder/Silver", GoodsType::Silver, TownBuildingType::SILVER_STORAGE)}) {
        if (!town.isCastle()) {
            Util::SetUILabel(object().Find(path), "");
        } else if (!town.IsOwnTerritory()) {
            Util::SetUILabel(object().Find(path), red, "??");
        } else {
            const int amount = town.GetHarvestAmount(type);
            // Reaching the limit already counts as full: with a limit of 500, an amount of 500
            // gets the mark in brackets and 499 does not.
            const bool isFull = amount >= town.GetFunctionValue(store);
            Util::SetUILabel(object().Find(path), engine::Color(),
                             isFull ? LocalizedText("{0} ({1})", Util::Commify(amount), TextOf(fullMark))
                                    : LocalizedText(Util::Commify(amount)));
        }
    }
}

void PopupTownMenu::ShowButtons() const {
    const bool isOwn = m_userTown->IsOwnTerritory();
    const MyUserData& player = Mine();
    // Prices depend on how many towns the player owns. The row can be missing, and then the price
    // labels keep their former texts.
    const DigitValue* const prices = Rows<DigitValue>()[player.towns->myTownCount()];
    // An own town that is no castle offers no buttons at all, so the whole block goes, not just
    // one of its halves.
    Util::SetObjectVisible(object().Find("Btn"), !isOwn || m_userTown->isCastle());
    Util::SetObjectVisible(object().Find("Btn/Mine"), isOwn);
    Util::SetObjectVisible(object().Find("Btn/Enemy"), !isOwn);
    if (isOwn) {
        ShowHarvestButton();
        ShowDefenseButton();
        constexpr int levelOfShamBattles = 10;
        // The lock is visible up to level 9 and gone from level 10 on.
        Util::SetObjectVisible(object().Find("Btn/Mine/Btn_06/LimitRank"),
                               player.info->level() < levelOfShamBattles);
    } else if (prices) {
        Util::SetUILabel(object().Find("Btn/Enemy/Btn_01/Cost"), std::to_string(prices->townAttackFood));
        Util::SetUILabel(object().Find("Btn/Enemy/Btn_02/Cost"), std::to_string(prices->townReconFood));
        Util::SetUILabel(object().Find("Btn/Enemy/Btn_03/Cost"),
                         std::to_string(ReconController::GetChangeMatchingCost()));
    }
    // The capital cannot be made the capital again, so its button goes. The price below is the
    // same field, from the row for the same town count, that MoveCapital::Move asks the player to
    // pay; the two must stay in step.
    Util::SetObjectVisible(object().Find("Btn/Mine/Btn_02"), !m_userTown->isCapital);
    if (prices)
        Util::SetGoodsText(object().Find("Btn/Mine/Btn_02/Cost"), GoodsType::Silver, prices->captialSilver);
}

// A town can be taxed again a minute after the last harvest.
void PopupTownMenu::ShowHarvestButton() const {
    // One of the two goods is enough to enable the button. At 12:05:00 the bound is 12:04:00: food
    // taken at 12:04:30 has to wait, but silver taken at 12:03:59 makes the button ready. A
    // harvest exactly a minute ago does not count yet.
    const DateTime aMinuteAgo = ServerTime::Now() - TimeSpan::FromMinutes(1);
    const bool isReady =
        m_userTown->foodHarvestDateTime < aMinuteAgo || m_userTown->silverHarvestDateTime < aMinuteAgo;
    engine::Object* const button = object().Find("Btn/Mine/Btn_04");
    if (!button) return;
    Util::SetButtonEnable(button, isReady);
    Util::SetLabelColor(button->Find("Label"), isReady ? engine::Color() : engine::Color{0.5f, 0.5f, 0.5f});
    // The countdown component looks after this label while the player waits. GetOrAdd keeps a
    // repeated refresh from stacking a second one on it.
    engine::Object* const seconds = button->Find("Remaining");
    if (isReady)
        Util::SetUILabel(seconds, "");
    else if (seconds)
        seconds->GetOrAdd<HarvestRemainTimeEffect>();
}

void PopupTownMenu::ShowDefenseButton() const {
    const MyUserData& player = Mine();
    // With 5 slots and 3 units the label ends in "(2)". At zero or below the number is left out.
    // The red colour depends on injured units alone, whether slots are free or not.
    const int free = m_userTown->GetDefenceSlotCount() - player.defenseDecks->GetNumUnitsIn(m_userTown->id);
    const bool isAnybodyHurt = player.defenseDecks->HasInjuredUnits(*player.units, m_userTown->id);
    Util::SetUILabel(
        object().Find("Btn/Mine/Btn_05/Label"), isAnybodyHurt ? red : engine::Color(),
        free > 0 ? LocalizedText("{0} ({1})", LocalizedText("방어(행동)").Build(), free) : "방어(행동)");
}

// ---- The player's actions

void PopupTownMenu::GoIntoTown() { WorldMapControlFlow::instance().ManageTown(); }
void PopupTownMenu::ReconTown() { WorldMapControlFlow::instance().ReconTown(); }
void PopupTownMenu::AttackTown() { WorldMapControlFlow::instance().AttackTown(); }
// The battle mode is set before the payment is awaited, and a new opponent is fetched only when
// PayForRematch reports success.
static engine::Routine PayForOtherOpponent() {
    TheBattle().SetBattleMode(BattleMode::Siege);
    if (co_await ReconController::PayForRematch())
        WorldMapControlFlow::instance().RenewOppenentUserReconTown();
}
void PopupTownMenu::ChangeOpponent() { ZorvikLoadIndicator::instance().StartInScene(PayForOtherOpponent()); }
// Works on the acting town's id, not on m_userTown, and does nothing when there is no map
// controller.
void PopupTownMenu::HarvestTownGoods() {
    if (WorldMapController* const map = WorldMapController::instance()) map->HarvestTownGoods(ActingTownId());
}
// Listeners hear of the change first, and the history panel is closed before the deck begins. The
// deck screen opens only if BattleDeck::Begin accepts the mode.
void PopupTownMenu::SetDefenceUnitDeck() {
    OnSetDefenseDeck();
    PanelHistory::Close();
    if (BattleDeck::Begin({.mode = BattleMode::DefenseDeck}))
        WorldMapController::instance()->ShowBattleDeckUI(true, false);
}
void PopupTownMenu::ClickShamBattle() { WorldMapControlFlow::instance().ReconTownOnShamBattle(); }
