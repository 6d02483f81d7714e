// A player who never sleeps: starts the client with its local server and does what a person could do, most of
// all what was done least so far. Loses the line, looks at something else on the device, leaves, or is cut
// off in the middle of something, and comes back at once, or hours or months later, on the same device, where
// the nation is as it was.
//
//     RestlessPlayer player(7, "lord");
//     player.Stay(500);
//     player.StayAway(31);
//     player.Stay(500);
//     EXPECT_THAT(player.faults(), testing::IsEmpty());
#pragma once

#include <atomic>
#include <deque>
#include <fstream>
#include <map>
#include <mutex>
#include <random>
#include <set>
#include <string>
#include <unordered_map>
#include <vector>

#include "core/date_time.h"
#include "core/json.h"
#include "support/test_application.h"

class SecondClient;

class RestlessPlayer {
public:
    // `beginning` is that of CLIENT_BEGINNING, or "ruler": a lord who holds the whole land, so that
    // nothing is closed. The same seed leads to the same days and deeds, unless the player meets others.
    RestlessPlayer(unsigned seed, const std::string& beginning);
    ~RestlessPlayer();

    // Whether the player also complains of texts and buttons that are too small, cut off or covered.
    bool isParticular = false;
    // Whether somebody else looks for a match while the player does: a client of its own, and in real time.
    // Such players also lose the line, are expelled from their guild and tap in haste.
    bool meetsOthers = false;
    // How many times as often as others the player is cut off, starts anew, loses the line and the like.
    int unrest = 1;
    // Seconds of real time after which a stay ends: a battle can take minutes.
    double longestStay = 3600;

    void Stay(int deeds);
    void StayAway(double days);
    // Does once more what a diary tells: the lines that a fault comes with, or all that a player has written.
    void Repeat(const std::string& diary);

    // What was tried and where it led, for the next player to go on from there.
    std::string notes() const;
    void Learn(const std::string& notes);

    // What a person would complain about, each with the deeds that led there.
    const std::vector<std::string>& faults() const { return m_faults; }
    // Those among them that the client has logged as errors.
    const std::vector<std::string>& errors() const { return m_errors; }
    // Writes down each deed before it is done, so that also a crash can be followed.
    void KeepDiary(const std::string& file) { m_diary.open(file); }

private:
    // Something to do, as the diary writes it: "tap BattleHud/Buttons/BtnMenu".
    struct Deed {
        std::string kind, path = {};
        engine::Vec2 place = {};
        bool mayBeVain = false;  // a tap on what is chosen already, or a second one that takes back the first
        std::string text() const { return path.empty() ? kind : kind + ' ' + path; }
    };
    struct Sight {
        std::string name;  // the scene and the screens in front
        std::vector<Deed> deeds;
        std::set<const engine::Object*> screens;
    };
    struct Answer {
        std::string path, arguments, error;
    };
    using Picture = std::unordered_map<std::int64_t, std::size_t>;  // what each object shows

    void Begin();
    void End(bool isCutOff);
    void CompareWithLastStay();
    void RuleTheLand();
    void MeetOpponent();
    void Step(int frames, double seconds = 1.0 / 30);
    void Pass(double seconds);
    bool IsFree() const;
    bool WaitUntilFree();
    bool Settle();
    void Note(const std::string& deed);
    void CutOffNext(int frames);  // the client is killed so soon after the next deed
    // The next tap is followed by "leave", or by "next PATH", or comes together with another one: "both
    // PATH".
    void HurryNext(const std::string& how);
    void LoseLine(int requests, int answers);
    void BeExpelled();
    // Whether the client shows the same as one that has just been started.
    void CompareWithNewStart();
    bool GoHome();
    std::map<std::string, std::string> LookAround();

    Sight Look() const;
    std::optional<engine::Vec2> FreePlaceOf(const engine::BoxCollider& collider) const;
    double InterestIn(const std::string& screen, const Deed& deed) const;
    Deed Choose(const Sight& sight);
    // False when the client has to be started anew.
    bool Do(const Sight& sight, Deed deed);
    void Perform(Deed& deed);
    void TapInHaste(engine::Vec2 place, const std::string& how);

    Picture See() const;
    std::vector<Answer> TakeRefusals();
    void Inspect(Sight& sight);  // looks again when something was still moving
    void CompareWithServer();
    void Complain(const std::string& what, bool isError = false);
    int Draw(int sides) { return std::uniform_int_distribution<int>(0, sides - 1)(m_random); }

    std::mt19937 m_random;
    const std::string m_beginning, m_pictures;
    bool m_isToRule;  // once there is an account
    TemporaryFolder m_device;
    std::unique_ptr<TestApplication> m_app;
    std::unique_ptr<SecondClient> m_opponent;  // looks for a match while the player does
    int m_opponentAccount = 20008;
    DateTime m_now;
    std::uint64_t m_uid = 0;  // the player's account, once there is one
    json::object m_nation;    // all that the server knew of it when the client ended
    std::optional<int> m_cutAfter;
    std::optional<std::string> m_haste;

    std::map<std::string, int> m_done;          // how often each deed was done, by path
    std::map<std::string, int> m_vain;          // how often nothing came of it
    std::map<std::string, std::string> m_ways;  // the screen that each deed has led to
    std::map<std::string, double> m_interest;   // how much there is left to try on a screen, or behind it
    std::string m_screen;
    int m_stay = 0;  // deeds on this screen in a row
    bool m_leadsItself = false;

    std::ofstream m_diary;
    std::deque<std::string> m_lastDeeds;
    std::set<std::string> m_known, m_screens, m_texts, m_typed;
    std::vector<std::string> m_faults, m_errors;
    std::mutex m_mutex;  // guards the refusals, which the server's thread writes
    std::vector<Answer> m_refusals;
    std::atomic<int> m_requests = 0;
};
