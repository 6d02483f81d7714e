// Quick battle decks are line-ups that the player has stored for a battle mode and one of its fields.
#pragma once

#include "core/enums/battle.h"
#include "core/texts/localized_text.h"
#include "player/units/user_unit_groups.h"

// The places of a line-up's heroes, for modes in which heroes have places.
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
    int areaId, p;  // the area and the place in it
    // While a battle field's defence is arranged, the copy is a BattleFieldDefenseUnit, which keeps the
    // place.
    std::shared_ptr<UnitInfo> DeepCopy() const override;
};

struct UserQuickBattleDeck {
    std::uint64_t srl = 0, userId = 0;
    std::string nickname;  // given by the player; empty until then
    EnumData::BattleMode battleType = EnumData::BattleMode::Scenario;
    int battlemapId = 0;  // the field's id, which depends on the battle mode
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
    // The price of one more deck in gold; it grows with each deck.
    int PriceOfNextDeck(BattleMode mode, int fieldId) const;
    // The name of a deck without a nickname, with "{0}" for the number of its slot.
    static const char* GetDefaultDeckName(BattleMode mode);

    // Callbacks get whether the request has worked. The player's decks are up to date by then.
    using Done = engine::Callback<void(bool)>;
    void RequestUpdateQuickBattleDeck(BattleMode mode, int fieldId, int slotNum,
                                      std::vector<UserQuickBattleDeckUnit> deckUnits, Done callback) const;
    static void RequestChangeQuickBattleDeckName(std::uint64_t deckSrl, const std::string& newName,
                                                 Done callback);
    static void RequestSetQuickBattleDeckTreasures(std::uint64_t deckSrl, Done callback);
    // Asks the player first; the callback isn't called when the player declines. It also gets the new deck.
    using Purchased = engine::Callback<void(bool, const UserQuickBattleDeck*)>;
    void RequestPurchaseQuickBattleDeck(BattleMode mode, int fieldId, Purchased callback) const;
};

namespace Util {

// The id of the field for which decks are stored now, in a battle mode (None: the current one); and the
// field's title.
int GetQuickBattleModeIdByBattleMode(EnumData::BattleMode mode = EnumData::BattleMode::None);
LocalizedText GetCurrentQuickBattleDeckTitle(int fieldId);
// The question before a deck is put into place; empty when none is needed.
std::string_view GetQuickBattleDeckConfirmPopupCenterText(EnumData::BattleMode mode);

}  // namespace Util
