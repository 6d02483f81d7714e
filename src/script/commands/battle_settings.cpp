/*
 * Carries out the commands that set a battle up: which heroes may be sent, who leads each side,
 * how victory and defeat are worded, and what a unit wears. The rules for the deck are checked
 * while the script is read, and the command later uses that result. The leaders go into
 * mapVariable of EventScenario, from which the conditions are worded, so the leaders must be set
 * before the conditions are built. The finished texts lie in runningScript, with the former ones
 * kept for undoing.
 */
#include "script/commands/battle_settings.h"

#include "battle/units/troop_man.h"
#include "core/battle/running_battle.h"
#include "core/battle/running_match.h"
#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "core/texts/format.h"
#include "core/texts/localization.h"
#include "data/tables/battle_maps.h"
#include "data/tables/items.h"
#include "data/tables/units.h"
#include "player/goods/user_item.h"
#include "player/land/user_town.h"
#include "player/missions/user_save_flags.h"
#include "player/my_user_data.h"
#include "player/user_data_util.h"
#include "script/story_view.h"

static const Unit* FindUnit(int unitId) { return Rows<Unit>()[unitId]; }

// ---- Heroes whom the player sends into battle

bool SaveFlagInfo::Holds() const { return Mine().saveflags->GetSaveFlagValue(id) == value; }

void DeckRule::ImportXmlData(const ScriptElement& script) {
    ReadParameters(script);
    // Decided once, while the script is read, so save flags that change later don't count. With no
    // saveFlagInfo at all it is true.
    isMet = std::ranges::all_of(saveFlagInfo, &SaveFlagInfo::Holds);
    // Enabling beats disabling: with 5 and 7 enabled, and 7 and 9 disabled, only 9 stays disabled.
    // Ids without a row drop out of both lists.
    const auto isForced = [this](int id) { return std::ranges::count(enableUnitID, id) > 0; };
    std::erase_if(enableUnitID, [](int id) { return !FindUnit(id); });
    std::erase_if(disableUnitID, [&](int id) { return !FindUnit(id) || isForced(id); });
}

std::vector<int> EventCmd0x06::ForcedUnits() const {
    std::vector<int> units = enableUnitID;
    if (forceEnableZorvik) units.insert(units.begin(), ClientConst::ZORVIK);
    return units;
}

void EventCmd0x4A::Do() {
    if (isMet) Extract(enableUnitID);
    TheBattle().AutoAssignDeck(true);
}

// ---- Conditions of victory and defeat

void EventCmd0x45::_Apply() {
    constexpr int againstPlayer = 1;
    const BattleMap* const map = Rows<BattleMap>()[TheBattle().battlemapID];
    // On such a map the opponent's mayor replaces the enemy leader named in the script, and below
    // the hero picked under 0 replaces the player's. Both must happen before mapVariable is
    // filled.
    if (map && map->mapType == againstPlayer && TheBattle().opponentTown)
        enemyUnitID = TheBattle().opponentTown->mayorUnitId;
    if (const auto* const leader = TheBattle().pickedUnitSrls.Find(0)) myUnitID = leader->unitID;
    EventScenario::instance().mapVariable = {.bFlag1 = flag_1,
                                             .bFlag2 = flag_2,
                                             .nGrade = grade,
                                             .nEnymyValor = valor_1,
                                             .nEnemyLeaderID = enemyUnitID,
                                             .nOwnValor = valor_2,
                                             .nOwnLeaderID = myUnitID,
                                             .nWeatherIndex = weather};
}

// A list of conditions in the player's language, each with its number.
class Conditions {
public:
    // Line breaks at either end would count as further conditions in Add.
    explicit Conditions(const std::string& key) : m_text(Localization::Get(key)) {
        while (m_text.starts_with('\n')) m_text.erase(0, 1);
        while (m_text.ends_with('\n')) m_text.pop_back();
    }
    void Add(std::string_view format, const auto&... values) {
        // Two conditions on two lines hold one break, so lines is 2 and the next number is 3; an
        // empty text starts with 1.
        const auto lines = m_text.empty() ? 0 : 1 + std::ranges::count(m_text, '\n');
        const std::string number = Localization::Get(Format("{0}.", lines + 1));
        if (!m_text.empty()) m_text += '\n';
        m_text += Format(Localization::Get(format), number, values...);
    }
    std::string text() const { return m_text; }

private:
    std::string m_text;
};

std::string EventCmd0x19::BuildWinCondition() const {
    const auto& leaders = EventScenario::instance().mapVariable;
    Conditions conditions(victoryString);
    if (autoWin) return conditions.text();
    // Without a leader of some valour the whole enemy must fall. A leader's id that has no row
    // adds no line.
    if (leaders.nEnemyLeaderID < 1 || leaders.nEnymyValor < 1)
        conditions.Add("{0} 적을 전멸시킨다");
    else if (const Unit* const leader = FindUnit(leaders.nEnemyLeaderID))
        conditions.Add("{0} {1}의 퇴각", Localization::Get(leader->name));
    return conditions.text();
}
std::string EventCmd0x19::BuildLoseCondition() const {
    const auto& leaders = EventScenario::instance().mapVariable;
    Conditions conditions(loseString);
    if (autoLose) return conditions.text();
    const Unit* const leader = leaders.nOwnValor > 0 ? FindUnit(leaders.nOwnLeaderID) : nullptr;
    if (leader) conditions.Add("{0} {1}의 사망", Localization::Get(leader->name));
    // Unless autoLose is set, the turn limit is added whether or not there is a leader.
    conditions.Add("{0} {1}턴을 넘긴다", TheBattle().GetBattleLimitTurn());
    return conditions.text();
}

void EventCmd0x19::_Apply() {
    m_before.Note({runningScript.winCondition, runningScript.loseCondition});
    runningScript.winCondition = BuildWinCondition();
    runningScript.loseCondition = BuildLoseCondition();
}
void EventCmd0x19::_Revert() {
    std::tie(runningScript.winCondition, runningScript.loseCondition) = m_before.Take();
}
bool CatchesUpWithMatch() {
    return TheBattle().isMultiplayMode() &&
           (runningMatch.isContinuedBattle || runningMatch.isLoadingBattleForWatching ||
            runningBattle.isEndBattle);
}
engine::Routine EventCmd0x19::Run() {
    // Do comes first, so the texts are ready for the button even if nothing is shown now.
    Do();
    StoryView* const view = EventScenario::instance().view;
    // The conditions don't cover heroes who are being placed: a button shows them.
    const bool isPlacing = runningBattle.controlStatus == ControlStatus::ARENA_SETTING;
    if (view && !isPlacing && !CatchesUpWithMatch()) co_await view->ShowConditions();
}

// ---- Equipment

void EventCmd0x48::_Apply() {
    using Slot = UserUnit::EquipSlot;
    // A unitID in the script takes precedence over targetUnitInfo.
    UnitData* const unit =
        unitID != 0 ? TroopMan::instance().GetUnitID2Unit(unitID, "") : targetUnitInfo.GetUnit();
    if (!unit) return;
    UserUnit& hero = unit->userUnit();
    // Asked before the equipment changes, since new equipment can move the full strength that the
    // unit is measured by.
    const bool isFresh = hero.IsInFullStrength();
    const auto wear = [&](Slot slot, int itemId, int level) {
        // An item id of 0 or less, or one with no row, leaves the slot as it is. A level of 0 is
        // worked out from the hero's level.
        if (itemId <= 0 || !Rows<Item>()[itemId]) return;
        if (level == 0) level = UserDataUtil::GetItemLvByUnitLv(hero.level(), itemId);
        hero.SetEquipment(UserItem::MakeNPCEquipableItem(0, itemId, level, 0), slot);
    };
    wear(Slot::Weapon, weaponItem, weaponLevel);
    wear(Slot::Armor, instrumentItem, instrumentLevel);
    wear(Slot::Kit, extraItem, 1);
    if (isFresh) hero.SetStat(true);  // a unit in full strength stays so with its new equipment
}
