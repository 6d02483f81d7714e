// The record of a match: who plays, what each player has decided, and the random numbers by which both
// clients come to the same battle. A match that is continued, watched or replayed begins from a whole record.
#pragma once

#include <deque>

#include "pvp/multiplay/battle_control.h"
#include "pvp/multiplay/battle_user.h"

class UserInfo;

namespace BattlePlay {

class BattlePlayData {
public:
    BattlePlayData(int battleId, const UserInfo& player);
    // Reads the server's record, with hostUid as the player whose side is the own one. Throws when that
    // player or an opponent is missing.
    BattlePlayData(std::uint64_t hostUid, const JsonObject& json);

    void Read(const JsonObject& json);

    int battleId = 0;  // CompetitionMaps id
    std::string battleKey;
    bool friendly = false;
    FairRule fairRule;
    std::vector<int> turnTime;  // seconds for a unit's turn, by how many turns its player has let pass

    // ---- The players. Their addresses stay valid.

    const std::deque<BattleUser>& users() const { return m_users; }
    std::deque<BattleUser>& users() { return m_users; }
    BattleUser* operator[](std::uint64_t uid);
    BattleUser* host() { return (*this)[m_hostUid]; }  // the player whose side is the own one on this client
    BattleUser* opponent();
    const BattleUser* GetWinner() const { return WithResult(EnumData::MultiplayBattleResult::Win); }
    const BattleUser* GetRetreater() const { return WithResult(EnumData::MultiplayBattleResult::Retreat); }

    EnumData::CampLocation SideToSlot(Zorvik::UnitSide side);
    Zorvik::UnitSide SlotToSide(EnumData::CampLocation slot);

    // ---- The controls, in order

    const std::vector<BattleControl>& controls() const { return m_controls; }
    int controlIdx() const { return static_cast<int>(m_controls.size()); }  // place of the next control
    void AddControl(BattleControl control) { m_controls.push_back(std::move(control)); }
    BattleControl* battleControl();  // the first control that is still to be carried out, or none
    bool didCompleteProcessControls() { return !battleControl(); }
    int GetLastRandomIndex() const;  // random index of the last control that was carried out
    // Forgets the controls from that unit turn on. The earlier ones will be carried out anew.
    void RollBack(int turnIdx);
    void CompleteControls();  // marks all controls as carried out

    std::vector<BattleSticker> stickers;
    // Sets the random numbers that both clients draw from; an empty list changes nothing.
    void SetRandomList(std::vector<int> randoms);

    void SerializeLastControlTurn(JsonWriter& writer) const;
    void ReadLastControlTurns(const json::array& turns);

private:
    const BattleUser* WithResult(EnumData::MultiplayBattleResult result) const;
    void ReadUsers(const json::array& rows);

    std::uint64_t m_hostUid = 0;
    std::deque<BattleUser> m_users;
    std::vector<BattleControl> m_controls;
    std::size_t m_appliedCount = 0;  // controls before this one were carried out
    std::vector<int> m_randomList;
};

}  // namespace BattlePlay
