// Line-ups that the player has stored, for a battle mode and a field of it, to send them out again.
#pragma once

#include "core/enums/battle.h"
#include "core/texts/localized_text.h"
#include "player/units/user_unit_groups.h"

// Where the heroes of a line-up stand, for the modes in which they have places.
struct UserBattleDeckFormation {
    struct Place {
        int areaId = 0, position = 0;
    };
    std::uint64_t srl = 0, userId = 0;
    int fieldId = 0;
    std::vector<Place> areaId2PositionList;  // a place for each hero of the group

    void Read(const JsonObject& json);
};
class UserBattleDeckFormations : public Records<UserBattleDeckFormation> {
public:
    UserBattleDeckFormations() : Records("battleDeckFormations") {}
};

struct UserQuickBattleDeckUnit : UserUnitGroup::UnitInfo {
    UserQuickBattleDeckUnit(int areaId, int p, const UnitInfo& unit) : UnitInfo(unit), areaId(areaId), p(p) {
        holdUnit = false;
    }
    int areaId, p;  // the place
    // While a battle field's defence is arranged: a BattleFieldDefenseUnit, which keeps its place.
    std::shared_ptr<UnitInfo> DeepCopy() const override;
};

struct UserQuickBattleDeck {
    std::uint64_t srl = 0, userId = 0;
    std::string nickname;  // by the player; empty until then
    EnumData::BattleMode battleType = EnumData::BattleMode::Scenario;
    int battlemapId = 0;  // the field
    int slotNum = 0;
    std::uint64_t unitGroupSrl = 0, formationInfoSrl = 0;

    void Read(const JsonObject& json);
    std::vector<UserQuickBattleDeckUnit> deckUnits() const;
};

class UserQuickBattleDecks : public Records<UserQuickBattleDeck> {
public:
    using BattleMode = EnumData::BattleMode;

    UserQuickBattleDecks() : Records("quickBattleDecks") {}

    std::vector<Pointer> GetQuickBattleDeck(BattleMode mode, int fieldId) const;
    // In gold, for one more place; each is dearer than the one before.
    int PriceOfNextDeck(BattleMode mode, int fieldId) const;
    // For one without a nickname; the number of its slot belongs into it.
    static const char* GetDefaultDeckName(BattleMode mode);

    // The callbacks hear whether it has worked. By then the player's decks are up to date.
    using Done = engine::Callback<void(bool)>;
    void RequestUpdateQuickBattleDeck(BattleMode mode, int fieldId, int slotNum,
                                      std::vector<UserQuickBattleDeckUnit> deckUnits, Done callback) const;
    static void RequestChangeQuickBattleDeckName(std::uint64_t deckSrl, const std::string& newName,
                                                 Done callback);
    static void RequestSetQuickBattleDeckTreasures(std::uint64_t deckSrl, Done callback);
    // Asks the player first, and tells nothing when the answer is no. The callback gets the new deck too.
    using Purchased = engine::Callback<void(bool, const UserQuickBattleDeck*)>;
    void RequestPurchaseQuickBattleDeck(BattleMode mode, int fieldId, Purchased callback) const;
};

namespace Util {

// The field of a battle mode (None: the current one) for which decks are stored now, and what it is called.
int GetQuickBattleModeIdByBattleMode(EnumData::BattleMode mode = EnumData::BattleMode::None);
LocalizedText GetCurrentQuickBattleDeckTitle(int fieldId);
// What to ask before a deck is put into place; empty: nothing.
std::string_view GetQuickBattleDeckConfirmPopupCenterText(EnumData::BattleMode mode);

}  // namespace Util
