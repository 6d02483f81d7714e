// The points with which the players of a match pay for spells. Each side gets some every turn, and one more
// for each place of tactics on the map that it holds. Points aren't sent: all clients compute the same.
#pragma once

#include "core/client_const.h"
#include "core/enums/sides.h"
#include "core/int_vector2.h"
#include "core/json.h"
#include "core/singleton.h"
#include "engine/objects/callback.h"

class BattleMapObject;

struct UserSpellWallet {
    // Only UserSpellCheat changes these values.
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

    static bool IsOn();  // players can cast spells in this battle

    const UserSpellWallet& wallet(UnitSide side) const { return side == UnitSide::OWN ? m_own : m_enemy; }
    void Buy(UnitSide side, int price);
    void Pay(UnitSide side, int income);
    void SetBoth(int cash);
    void PayTurnCompleted();  // gives both sides their points for the turn
    engine::Event<> updateWalletCallBack;

    // Creates the places of tactics on the map. Lists of different lengths create none.
    void CreateTacticsObject(const std::vector<int>& mapObjectIds, const std::vector<IntVector2>& positions);
    int GetPayReward(UnitSide side) const;  // number of places of tactics that the side holds

    void OnCreated() override;

private:
    void ChangePayObjOwner();

    UserSpellWallet m_own, m_enemy;
    std::vector<BattleMapObject*> m_tacticsObjects;
};

// For developers: changes the limit or the initial number of both sides' points.
struct UserSpellCheat {
    enum class Type { Cheat_MaxCost, Cheat_InitCost };
    Type type = Type::Cheat_MaxCost;
    int Value = 0;
    static inline engine::Event<> callBackUpdate;

    void Read(const JsonObject& json);
    void Serialize(JsonWriter& writer) const;
    void Apply() const;
};
