// The screen on which the player picks heroes for battles of all modes and for the defence of towns. It also
// lists the heroes for those who only look after them, choose one for a book, or choose those who stand for
// the player.
//
// Code that opens the deck for a battle begins with that battle:
//
//     BattleDeck* const deck = BattleDeck::Begin({.mode = BattleMode::Raid, .battlemapID = raid.battleMap});
//     if (deck) deck->ShowPanel();
//
// Picks are kept in SceneDataPipe, where the battle finds them.
#pragma once

#include <map>
#include <set>

#include "core/battle/coming_battle.h"
#include "core/enum.h"
#include "core/enums/screens.h"
#include "core/texts/localized_text.h"
#include "engine/objects/callback.h"
#include "script/event_cmd_base.h"
#include "ui/self_registering.h"

class BattleDeckLeftBox;
class BattleDeckRightBox;
class DeckFormation;
class PanelPopup2Buttons;
class UserInstance;
class UserUnit;
struct Item;
struct Raid;
struct WorldBoss;

// The object "Battle_Deck".
class BattleDeck : public PanelSelfRegister2UIComponentsBehaviour {
public:
    static void Describe(engine::ComponentClass& type);
    static BattleDeck* instance();  // none in scenes without a deck

    CLASS_ENUM(Type, BattleDeck, UnitManage, UnitSelect, RepresentDeck)
    Type type() const { return m_type; }

    // ---- Opening

    // Chooses the battle for which the deck will open. What was prepared before comes back when the deck
    // closes, unless the heroes march. Changes nothing, and answers none, in scenes without a deck.
    static BattleDeck* Begin(ComingBattle next);
    // Shows the deck in place of a screen, which comes back after it.
    static void ShowInPlaceOf(PanelSelfRegister2UIComponentsBehaviour& screen, ComingBattle next);
    void ShowPanel() override;
    void Show(Type type);
    void ShowUnitManage() { Show(Type::UnitManage); }
    void SelectMyUnit(int unitId);  // shows the heroes as ShowUnitManage does, and selects this one
    void ShowRepresentSelect() { Show(Type::RepresentDeck); }
    // Lets the player choose a hero for a book that lifts those below its level up to it. Calls back once,
    // with nullptr when nobody was chosen.
    void ShowUnitSelect(const Item& growUpItem, engine::Callback<void(UserUnit*)> onSelect);
    int growUpLevel() const;

    // Modes whose battle only the caller knows: call these right after ShowPanel.
    void InitOnRaid(const Raid& raid);
    void InitOnWorldBoss(const WorldBoss& boss);
    void InitOnInstance(const UserInstance* instance);
    void InitOnInstanceExpedition();

    // Whether a match waits for the player to place the heroes.
    bool IsMatchFormation() const;

    engine::Callback<void()> OnPickUpFinished;  // called once, when the deck has closed

    // ---- Picking

    // Whether the hero can be picked, or taken out; if not, the player is told why.
    static bool TryPick(const UserUnit& hero, bool isQuickBattle = false);
    static bool IsAllowed(const LocalizedText& refusal);
    struct Pick {
        std::uint64_t srl;
        int place;
    };
    static void SetPicks(const std::vector<Pick>& picks);  // replaces all picks by those of a stored deck
    // Sends the picked heroes into the battle without asking the player. Answers why the server refuses;
    // nothing when the battle has begun.
    engine::RoutineOf<LocalizedText> GoAgain();
    void OnPicksChanged();
    // Units ids of the heroes who help the guild in a siege, or attack in it.
    static std::vector<int> GuildDeckUnits();

    BattleDeckLeftBox* battleDeckLeftBox() const;
    BattleDeckRightBox* battleDeckRightBox() const;
    DeckFormation* deckFormation() const;
    // The event script that leads a battle map; it has no scenes when the map has no script.
    const EventScenes& ScriptOf(int battleMapId);

    // ---- Closing

    void ClosePanel() override;
    void ClosePanelByShortcut() override;

    void OnEnabled() override { Init(); }
    void OnDisabled() override;

private:
    void Init();
    const char* GetTitle() const;
    void InitMode();
    void InitSiege();
    void InitDefence();
    void InitGuildSiege();
    engine::Routine AskForSupportDeck();
    static bool IsForGuild();
    void LoadSlots(int battleMapId);
    void ShowButtons() const;
    void ShowMissionInfo();
    void SwitchFormation();
    void ShowSynergies();
    void ShowArenaStage();
    void ShowFairRule();
    void ShowSoldiers();
    void UpdateAttackCostUI();

    void AutoAssign();
    void AssignCancel();
    void Regroup();  // the list moves heroes to where they belong after many picks have changed
    void LoadQuickDeck() { StartRoutine(OpenQuickDecks(EnumData::QuickBattleDeckAction::assign)); }
    void SaveQuickDeck();
    engine::Routine OpenQuickDecks(EnumData::QuickBattleDeckAction action);

    // ---- Sending or storing the deck (sortie.cpp)

    void Confirm();  // the main button
    engine::Routine GoBattle();
    engine::RoutineOf<bool> CheckSquadIsFull() const;
    engine::RoutineOf<bool> CheckProtectMode() const;
    engine::RoutineOf<bool> Pay();
    engine::RoutineOf<bool> SendPayment();
    void StartBattle();
    void StartScript();
    engine::Routine SetDefenceDeck();
    engine::Routine SetWarDeck();
    engine::Routine SetCompetitionDeck();
    engine::Routine SetArenaDeck();
    engine::Routine SetGuildDeck();
    engine::Routine StartGuildSiege();
    engine::Routine SetRepresentDeck();
    void ChooseUnit();

    // ---- Placing heroes for a match (match_formation.cpp)

    void InitMatch();
    void EndMatchFormation();
    void OnFormationTimeUp();
    void OnMatchCanceled();
    void LeaveMatch();
    engine::Routine SetMatchFormation();

    void GetBack();
    void GoReconMap();
    engine::Routine LeaveDeck();
    engine::Routine LeaveForMap();
    engine::RoutineOf<bool> CheckChangeDefenseDeck() const;
    bool IsChangeDefenseDeck() const;

    Type m_type = Type::BattleDeck;
    std::optional<ComingBattle> m_former;  // what was prepared before the deck's battle
    struct Opening {
        Type type;
        ComingBattle battle;
    };
    // What the deck was opened for, once another battle was chosen in it. Closing leads back to where the
    // deck was opened.
    std::optional<Opening> m_first;
    int m_needFood = 0;
    int m_siegeMap = 0;  // BattleMaps id of the siege for which heroes were picked here
    const Item* m_growUpItem = nullptr;
    engine::Callback<void(UserUnit*)> OnSelectUnitCallback;
    bool doNotShowAreaInfo = false;
    engine::Ref<PanelPopup2Buttons> m_question;  // asks whether to leave a match
    engine::RoutineHandle m_sortie;              // runs while a question or a request about the deck is open
    std::set<std::uint64_t> m_pickedAtOpening;
    std::map<int, EventScenes> m_scripts;  // by BattleMaps id
};
