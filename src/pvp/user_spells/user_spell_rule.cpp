/*
 * Keeps one wallet for each side and the list of places of tactics, from whose owners the extra
 * income is counted afresh each time. The methods that change a wallet raise updateWalletCallBack
 * afterwards, by which screens know when to redraw. Places are freed when a unit completes its
 * turn. The cheat changes the static limits that both wallets share.
 */
#include "pvp/user_spells/user_spell_rule.h"

#include "battle/field/battle_map_object.h"
#include "battle/field/geo_man.h"
#include "battle/flow/unit_turn_order.h"
#include "battle/rules/units_on_grid.h"
#include "core/battle/scene_data_pipe.h"
#include "ui/popups/panel_popup_center_text.h"

bool UserSpellRule::IsOn() {
    const SceneDataPipe& battle = TheBattle();
    return battle.isMultiplayMode() && battle.IsOnBattleOption(EnumData::BattleOption::UserSpell);
}

void UserSpellRule::OnCreated() {
    // A place that a unit has left is therefore freed when a turn completes, not during the move.
    UnitTurns().OnUnitTurnCompleted.Add({this, &UserSpellRule::ChangePayObjOwner});
}

// A price above the balance leaves 0 points, not a debt, so callers ask CanBuy first. Every side
// other than OWN means the enemy's wallet.
void UserSpellRule::Buy(UnitSide side, int price) {
    (side == UnitSide::OWN ? m_own : m_enemy).Buy(price);
    updateWalletCallBack.Raise();
}
void UserSpellRule::Pay(UnitSide side, int income) {
    (side == UnitSide::OWN ? m_own : m_enemy).Pay(income);
    updateWalletCallBack.Raise();
}
void UserSpellRule::SetBoth(int cash) {
    for (UserSpellWallet* const wallet : {&m_own, &m_enemy}) {
        wallet->Cash = 0;
        // Paying from 0 instead of assigning keeps the limit: with a limit of 10, SetBoth(15)
        // leaves 10 points.
        wallet->Pay(cash);
    }
    updateWalletCallBack.Raise();
}
// A side that holds two places gets the fixed income plus 2. What exceeds the limit is lost.
void UserSpellRule::PayTurnCompleted() {
    m_own.Pay(ClientConst::UserSpellAutoPayWallet + GetPayReward(UnitSide::OWN));
    m_enemy.Pay(ClientConst::UserSpellAutoPayWallet + GetPayReward(UnitSide::ENEMY));
    updateWalletCallBack.Raise();
}

// ---- Places of tactics

void UserSpellRule::CreateTacticsObject(const std::vector<int>& mapObjectIds,
                                        const std::vector<IntVector2>& positions) {
    if (mapObjectIds.size() != positions.size()) return;
    for (std::size_t i = 0; i < positions.size(); ++i) {
        BattleMapObject& place = GeoMan::instance().CreateNewMapObject({.id = mapObjectIds[i],
                                                                        .pivotPos = positions[i],
                                                                        .appearance = 1,
                                                                        .side = Zorvik::ObjectSide::UNKOWN});
        // NUM stands for nobody, so a new place counts for neither side.
        place.ChangeOwner(UnitSide::NUM);
        // Only pointers are kept, so the map objects must exist as long as this list is used. A
        // second call adds to the list.
        m_tacticsObjects.push_back(&place);
    }
}
int UserSpellRule::GetPayReward(UnitSide side) const {
    return static_cast<int>(std::ranges::count(m_tacticsObjects, side, &BattleMapObject::owner));
}
// A unit that has acted on a place of tactics holds it for its side. The place is free again when nobody
// stands on it.
void UserSpellRule::ChangePayObjOwner() {
    // Only empty places are handled here; one with a unit on it keeps its owner.
    for (BattleMapObject* const place : m_tacticsObjects)
        if (!UnitCommonFunc::GetUnitDataByGridPos(place->pivotPos())) place->ChangeOwner(UnitSide::NUM);
}

// ---- For developers

void UserSpellCheat::Read(const JsonObject& json) {
    // A missing or unknown type is read as Cheat_MaxCost.
    type = json.Get("type", 0) == ToInt(Type::Cheat_InitCost) ? Type::Cheat_InitCost : Type::Cheat_MaxCost;
    json.Read("value", Value);
}
void UserSpellCheat::Serialize(JsonWriter& writer) const {
    writer.BeginObject();
    writer.Write("type", ToInt(type));
    writer.Write("value", Value);
    writer.EndObject();
}
void UserSpellCheat::Apply() const {
    if (type == Type::Cheat_MaxCost) {
        // Wallets aren't cut at once: 12 points under a new limit of 10 stay 12 until the next
        // Pay, which brings them to 10.
        UserSpellWallet::most = Value;
    } else {
        // The new value serves wallets that are created later; SetBoth brings the existing two to
        // it, up to the limit.
        UserSpellWallet::first = Value;
        UserSpellRule::instance().SetBoth(Value);
    }
    PanelPopupCenterText::Show("병법 Cost Cheat 실행", 1.6f);
    // A new limit changes no wallet and so raises no updateWalletCallBack; this event lets the
    // gauge show it.
    callBackUpdate.Raise();
}
