// What players of a match pay their spells with. Each side has points of its own: some come with every turn,
// and one more for each place of tactics on the map that the side holds. Nobody sends them: all clients count
// the same.
#pragma once

#include "core/client_const.h"
#include "core/enums/sides.h"
#include "core/int_vector2.h"
#include "core/json.h"
#include "core/singleton.h"
#include "engine/objects/callback.h"

class BattleMapObject;

struct UserSpellWallet {
    // Only developers change them.
    static inline int first = ClientConst::UserSpellInitPayWallet,
                      most = ClientConst::UserSpellMaxPossessionWallet;

    int Cash = first;
    void Pay(int income) { Cash = std::min(Cash + income, most); }
    void Buy(int price) { Cash = std::max(0, Cash - price); }
    bool CanBuy(int price) const { return Cash >= price; }
};

class UserSpellRule : public SceneSingleton<UserSpellRule> {
public:
    using UnitSide = Zorvik::UnitSide;

    static bool IsOn();  // the battle has spells of players

    const UserSpellWallet& wallet(UnitSide side) const { return side == UnitSide::OWN ? m_own : m_enemy; }
    void Buy(UnitSide side, int price);
    void Pay(UnitSide side, int income);
    void SetBoth(int cash);
    void PayTurnCompleted();  // what a turn brings to both
    engine::Event<> updateWalletCallBack;

    // Places of tactics. Lists of different lengths make none.
    void CreateTacticsObject(const std::vector<int>& mapObjectIds, const std::vector<IntVector2>& positions);
    int GetPayReward(UnitSide side) const;  // so many of them are the side's

    void OnCreated() override;

private:
    void ChangePayObjOwner();

    UserSpellWallet m_own, m_enemy;
    std::vector<BattleMapObject*> m_tacticsObjects;
};

// For developers: another limit, or another beginning, of what both sides can pay.
struct UserSpellCheat {
    enum class Type { Cheat_MaxCost, Cheat_InitCost };
    Type type = Type::Cheat_MaxCost;
    int Value = 0;
    static inline engine::Event<> callBackUpdate;

    void Read(const JsonObject& json);
    void Serialize(JsonWriter& writer) const;
    void Apply() const;
};
