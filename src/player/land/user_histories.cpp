/*
 * Turns the battle history of a reply into lists of battles for each town and sums up their goods
 * and honour. Deserialize reads each row into a BattleData, which works out the result from this
 * player's point of view, and BattleHistory::Add then puts it at the front of the town's newest
 * list. Rows therefore have to come oldest first, and Mine().info has to hold the player's id
 * before they are read.
 */
#include "player/land/user_histories.h"

#include "data/tables/texts.h"
#include "engine/drawing/text.h"
#include "net/server_time.h"
#include "player/my_user_data.h"
#include "player/user_data.h"
#include "player/user_data_set.h"

PLAYER_PART(UserHistories)

void BattleData::Read(const JsonObject& json) {
    json.Read("srl", srl);
    json.Read("atk_user_id", atk);
    json.Read("def_user_id", def);
    json.Read("town_id", townID);
    win = json.Get("win_yn", "N") == "Y";
    json.Read("steal_food", food);
    json.Read("steal_silver", silver);
    json.Read("honor", honor);
    json.Read("msg", m_message);
    // A missing date reads as MinValue, so the honour counts as unclaimed.
    gotReward = json.Get("reward_receive_date", DateTime::MinValue) != DateTime::MinValue;
    // The ticks are taken as UTC whatever kind the parsed date has, and only then moved to the
    // device's time zone.
    time = DateTime(json.Get("reg_date", ServerTime::Now()).ticks(), DateTimeKind::Utc).ToLocalTime();

    using enum BattleResultType;
    // win speaks of the attacker, so it is turned round for a defender: "Y" in a battle that the
    // player didn't start gives DefenceFailed. didIAttack later compares these values by order, so
    // both attack results have to stay first in the enum.
    if (atk == Mine().info->uid)
        battleResult = win ? AttackSuccess : AttackFailed;
    else
        battleResult = win ? DefenceFailed : DefenceSuccess;
}

UserInfo& BattleData::opponent() const {
    return UserDataSet::instance().RegisterUserInfo(didIAttack() ? def : atk);
}
LocalizedText BattleData::message() const {
    // A message that is a number, such as "12", shows the AutoText row with that id. Other words,
    // and numbers without a row, are shown as the player wrote them.
    const auto id = text::Parse<int>(m_message);
    const AutoText* const prepared = id ? Rows<AutoText>()[*id] : nullptr;
    return prepared ? LocalizedText(prepared->txt) : LocalizedText("{0}", text::AsWritten(m_message));
}

// ---- BattleList

int BattleList::winCount() const {
    return static_cast<int>(std::ranges::count_if(battles, &BattleData::didIWon));
}
int BattleList::Sum(int BattleData::*goods, bool ofAttacks) const {
    int sum = 0;
    for (const BattleData& battle : battles)
        if (battle.didIAttack() == ofAttacks) sum += battle.*goods;
    return sum;
}
int BattleList::totalHonor() const { return Sum(&BattleData::honor, true) + Sum(&BattleData::honor, false); }
int BattleList::honor() const {
    int sum = 0;
    for (const BattleData& battle : battles)
        if (!battle.gotReward) sum += battle.honor;
    return sum;
}
bool BattleList::haveReward() const { return !std::ranges::all_of(battles, &BattleData::gotReward); }
int BattleList::GotRewards() {
    // The sum has to come before the marks, because honor() skips claimed battles and would return
    // 0 afterwards.
    const int claimed = honor();
    for (BattleData& battle : battles) battle.gotReward = true;
    return claimed;
}
void BattleList::Serialize(JsonWriter& writer) const {
    writer.BeginArray();
    for (const BattleData& battle : battles)
        if (!battle.gotReward) writer.Write(battle.srl);
    writer.EndArray();
}

// ---- BattleHistory and UserHistories

void BattleHistory::Add(const BattleData& battle) {
    const BattleData* const last = lastBattle();
    // A won attack closes a list, so the next battle opens a new one. Battles that were lost, won
    // and lost, oldest first, give two lists: the last battle alone, then the first two. The new
    // list is filled at once below, as lastBattle() reads battles[0] without a check.
    if (!last || last->win) battleLists.insert(battleLists.begin(), BattleList());
    auto& battles = battleLists[0].battles;
    battles.insert(battles.begin(), battle);
}

void UserHistories::Deserialize(const JsonObject& myData) {
    const JsonObject history = myData.Object("history");
    if (!history.Find("upserted")) return;
    battleHistory.Clear();
    for (const json::value& row : history.Array("upserted")) {
        engine::Guard("history", [&] {
            BattleData battle;
            battle.Read(row);
            auto& ofTown = battleHistory[battle.townID];
            if (!ofTown) ofTown = std::make_shared<BattleHistory>();
            ofTown->Add(battle);
        });
    }
    deserializeCallback.Raise();
}
