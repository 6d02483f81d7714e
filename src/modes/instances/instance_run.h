// Instances that the game plays by itself: one again and again, or one after the other of a province. The
// player picks the heroes of the first battle; from then on a cover keeps him from the game until he stops
// it, or a battle is lost, or there is nothing left to play or to pay with.
#pragma once

#include "battle/deck/battle_deck.h"
#include "core/enums/world.h"
#include "core/singleton.h"

struct Instance;
class PanelPopup2Buttons;

class InstanceRun : public Singleton<InstanceRun> {
public:
    using Type = EnumData::AutoInstanceType;
    struct Wishes {
        // tired heroes are recovered for gold; else the run waits until they have rested
        bool recoversEnergy = false;
        bool hurries = false;  // battles are hurried for gold
        bool boosts = false;   // heroes gain twice the experience, for gold
        // when a province is done, the run goes on in the next (UserOptions tells whether)
        bool movesOn = false;
    };

    static bool IsOn() { return HasInstance() && instance().m_type != Type::Normal; }
    // Opens the deck. Closing it without a battle ends the run.
    void Start(Type type, const Instance& first, const Wishes& wishes);
    // The reason is shown, and its notice is given back; the player's own stop has no reason.
    PanelPopup2Buttons* Stop(const LocalizedText& why = {});
    static void BattleLost();
    // The province that is being played was conquered by another player. Ends when the player has closed the
    // notice.
    static engine::Routine StateLost(int stateId);
    static LocalizedText TextOfAllDone(int stateId);

    LocalizedText Name() const;
    bool isProvince() const { return m_type == Type::Sequential; }
    int count() const { return m_count; }  // battles of this run, including the present one
    // How long the run still waits until all heroes can march again; nothing while it doesn't.
    TimeSpan rest() const;
    void OfferRecovery() { m_offer = StartRoutine(AskToRecover()); }
    bool isOfferingRecovery() const { return m_offer.IsRunning(); }

private:
    PanelPopup2Buttons* End(const LocalizedText& why);
    engine::Routine Play(int instanceId);
    engine::Routine Fight() const;
    const Instance* ChooseNext(LocalizedText& why) const;
    engine::RoutineOf<LocalizedText> GoOn();  // the answer tells why the run can't go on
    engine::RoutineOf<bool> RecoverEnergy();
    engine::Routine AskToRecover();

    engine::RoutineHandle m_run, m_offer;
    Type m_type = Type::Normal;
    Wishes m_wishes;
    int m_instance = 0, m_count = 0, m_subscriptions = 0;
    std::vector<BattleDeck::Pick> m_picks;
    bool m_wasAutoProcess = false, m_isResting = false;
};
