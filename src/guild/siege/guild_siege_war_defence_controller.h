// Brings a deck that defends a guild's facility onto the facility's map: heroes, towers and obstacles, each
// on the place that the deck's owner has chosen, or else on one that the map's script keeps for its kind.
// Battles do so as their script runs; in the scene "Recon" the owner arranges the deck, as the base class
// tells.
//
// The units on the map are copies: the deck itself stays as the server knows it.
#pragma once

#include "guild/siege/guild_siege_war_decks.h"
#include "net/http_request.h"
#include "pvp/battlefield/battle_field_defence_controller.h"
#include "script/commands/guild_siege_commands.h"

struct GuildSiegeObjectByLV;

class GuildSiegeWarDefenceController : public BattleFieldDefenceController {
public:
    using Deck = GuildSiegeWarDefenceDeck;
    using ObjectType = EnumData::GuildSiegeObjectType;

    void Init();  // clears the map

    // ---- The map's plan, as its script tells it

    void AddSlotInfo(const GuildSiegeDefenceSlotInfo& slot);  // a repeated slot is ignored
    void AddSlotCoordInfo(const SiegeTilesCmd& tiles);
    void AddDefaultPosInfo(const GuildSiegeDefenceObjInfo& position) { m_defaults.push_back(position); }
    int GetBfGroup(int slotNumber) const;  // -1 for an unknown slot

    // ---- The deck in a battle

    // Brings the deck onto the map. Returns the units that found a place.
    std::vector<UnitData*> ArrangeDeck(const Deck& deck);
    void ApplyBattleFieldUnitPassives() const;  // the facility's effects on its defenders
    void SerializeGuildSiegeWarResult(JsonWriter& writer) const;
    // The candidates who have their place in that rectangle of the slot.
    std::vector<UnitData*> GetUnitsBySlot(const std::vector<UnitData*>& candidates, int slotNumber,
                                          int coordIndex) const;
    std::optional<IntVector2> GetDefenceUnitOriginalPos(const UnitData& unit) const;  // where the unit began

    // ---- Units of the facility and its script. Each index of the plan is used once.

    struct Spawn {
        int bfIndex = -1;
        int unitId = 0, level = 0;    // Units id
        bool isLevelAbsolute = true;  // false: the level is added to that of the player's deck
        std::string name = {};        // empty: the unit's own name
        Zorvik::UnitSide side = Zorvik::UnitSide::NUM;  // NUM: the side of the deck
        IntVector2 tile;
    };
    UnitData* ArrangeInnerCastle(int bfIndex, IntVector2 tile, const DefenceOrders& orders);
    // Brings a unit onto the nearest tile where it can stand.
    UnitData* SpawnNear(Spawn spawn, const DefenceOrders& orders);
    UnitData* SpawnOfFacility(Spawn spawn, int index, bool isSpecial, const DefenceOrders& orders);
    UnitData* FindSpawned(int bfIndex) const;
    UnitData* FindObstacle(int bfIndex) const;

    // ---- Arranging the deck: obstacles, besides the heroes of the base class

    // GetObjTypeUnitLvDatas lists the variants of a type that the facility offers; GetPickedNum counts the
    // placed ones, GetMaxNum the allowed ones.
    std::vector<const GuildSiegeObjectByLV*> GetObjTypeUnitLvDatas(ObjectType type) const;
    int GetPickedNum(ObjectType type) const;
    int GetMaxNum(ObjectType type) const;
    // The type that the player is placing, or touched last.
    ObjectType controlObjType() const { return m_controlObjType; }
    // The obstacle whose details are shown; none while a hero's are.
    UnitData* arrangedObstacle() const { return m_arrangedObstacle; }
    int GetSubType(const UnitData& obstacle) const;
    void ReadyArrangeObstacle(ObjectType type, int subType);  // the next tapped place gets the obstacle
    void SetObstacleSubType(const UnitData& obstacle, int subType);
    void SetAutoObstacleDeck();  // fills the free places
    void UnPickAllObstacles();
    void WriteDefenseUnitDecks(RequestArguments& arguments) const;

    int battleMap() const override;
    LocalizedText title() const override;
    std::vector<UnitData*> Arrange(const EventScenes& script) override;
    engine::RoutineOf<bool> Save() override;
    bool IsChangeDefenseDeck() const override { return false; }
    LocalizedText GetChangeEquippedItemDefenseUnit(bool /*isExiting*/) const override { return {}; }
    bool IsFitting(const DefencePlace& place) const override;
    bool IsCurrentControlBfGroup(int group) const override;
    bool hasSoldiers() const override { return false; }
    int GetPickedDefenseUnitNum(int group) const override;
    int CalcServerStoredDepenseGroupPower() const override;
    int GetDefUnitMinNum() const override { return 1; }
    int GetDefUnitMaxNum() const override;
    std::vector<std::shared_ptr<UserUnit>> GetUserUnits() const override;
    std::shared_ptr<UserUnit> GetUserUnitFromID(int unitId) const override;
    bool IsOtherDefenceGroupUnit(int unitId) const override;
    bool IsEquipmentWearable(const UserUnit& hero) const override;
    LocalizedText WhyNotPick(int unitId) const override;
    void PickInitialUnits() override { Init(); }
    void SetAutoDefenceDeck() override;
    std::shared_ptr<UserUnit> arrangedUnit() const override;
    bool ClickArrangedUnit(const UnitData& unit) override;
    void OpenUnitList() override;
    void ReadyArrangeUnit() override;

protected:
    UnitData& BringOnMap(UserUnit& hero, const DefencePlace& place) const override;
    void Picked(UnitData& unit, const DefencePlace& place) override;
    void RemovePicked(const UnitData& unit) override;

private:
    using UnitInfo = Deck::DefenceUnitInfo;
    using ObstacleInfo = Deck::DefenceObstacleInfo;
    struct Tiles {
        std::vector<IntRect> coords;
        DefenceOrders orders;
    };
    struct Obstacle {
        ObstacleInfo info;
        engine::Ref<UnitData> unit;
    };

    void InitiateData();
    void MakeNpcUnits(const Deck& deck) const;
    std::vector<std::shared_ptr<UnitInfo>> Defenders() const;
    std::vector<UnitData*> DefendingUnits() const;
    std::vector<UnitData*> GetObstacleByObjectType(ObjectType type) const;

    void LabelAreas(int group, std::vector<IntRect> areas);
    std::optional<DefencePlace> GetPlace(const Deck::IDefenceInfo& info) const;
    std::optional<int> FreeIndex(int slotNumber) const;
    std::optional<DefencePlace> FindPlace(Deck::IDefenceInfo& info, int& bfIndex, ObjectType type) const;
    UnitData* ArrangeUnit(UnitInfo info);
    UnitData* ArrangeObstacle(ObstacleInfo info);
    UnitData* BuildObstacle(const ObstacleInfo& info, const DefencePlace& place) const;
    UnitData* ArrangeObject(const Spawn& spawn, const DefenceOrders& orders);
    const Obstacle* FindObstacle(const UnitData& unit) const;

    Dictionary<int, GuildSiegeDefenceSlotInfo> m_slots;
    Dictionary<int, Tiles> m_tiles;
    std::vector<GuildSiegeDefenceObjInfo> m_defaults;

    bool m_isInitiated = false;
    std::weak_ptr<UserData> m_owner;  // the owner of the heroes
    std::vector<Obstacle> m_obstacles;
    Dictionary<int, engine::Ref<UnitData>> m_spawned;
    ObjectType m_controlObjType = ObjectType::Unit;
    int m_controlSubType = 0;
    engine::Ref<UnitData> m_arrangedObstacle;
};
