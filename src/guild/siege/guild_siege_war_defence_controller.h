// Brings a deck that defends a facility onto the facility's map: heroes, towers and obstacles, each on the
// place that its owner has chosen, or else on one that the map's script keeps for its kind.
#pragma once

#include "guild/siege/guild_siege_war_decks.h"
#include "net/http_request.h"
#include "script/commands/guild_siege_commands.h"

class GuildSiegeWarFacilityWar;
class NPCData;
class UnitData;
class UserData;
struct GuildSiegeObjectByLV;
struct GuildSiegeTownFacilityByLV;

class GuildSiegeWarDefenceController {
public:
    using Deck = GuildSiegeWarDefenceDeck;
    using ObjectType = EnumData::GuildSiegeObjectType;
    using UnitInfo = std::shared_ptr<Deck::DefenceUnitInfo>;
    using ObstacleInfo = std::shared_ptr<Deck::DefenceObstacleInfo>;

    void Init();

    // ---- The map's plan, as its script tells it

    void AddSlotInfo(const GuildSiegeDefenceSlotInfo& slot);  // each slot counts once
    void AddSlotCoordInfo(const EventCmd636& tiles);
    void AddDefaultPosInfo(const GuildSiegeDefenceObjInfo& position) { m_defaults.push_back(position); }
    void ClearSlotInfo();

    const Dictionary<int, GuildSiegeDefenceSlotInfo>& defenceSlot() const { return m_slots; }
    int GetBfGroup(int slotNumber) const;  // -1 for an unknown slot
    int GetMaxNum(ObjectType type) const;  // places for such things
    std::optional<IntVector2> GetTile(const Deck::IDefenceInfo& place) const;

    // ---- The facility

    void InitiateData();  // once before a deck comes onto the map
    std::vector<const GuildSiegeObjectByLV*> GetObjTypeUnitLvDatas(ObjectType type) const;

    // ---- The deck on the map. Those who can't stand anywhere are left out.

    std::vector<UnitData*> ArrangePickedUnits();
    // As many obstacles as the map has places for.
    void SetAutoObstacleDeck() const;
    void ApplyBattleFieldUnitPassives() const;  // what the facility does for its defenders

    void WriteDefenseUnitDecks(RequestArguments& arguments) const;  // as it stands there, to store it

    const std::vector<UnitInfo>& pickedUnits() const { return m_units; }
    int GetPickedNum(ObjectType type) const;
    UnitData* FindObstacle(int bfIndex) const;
    std::vector<UnitData*> GetObstacleByObjectType(ObjectType type) const;
    std::optional<IntVector2> GetDefenceUnitOriginalPos(const UnitData& unit) const;

    // ---- What the facility and its script add. Each index of the plan is used once.

    struct Spawn {
        int bfIndex = -1;
        int unitId = 0, level = 0;                      // Units id
        std::string name = {};                          // empty: its own
        Zorvik::UnitSide side = Zorvik::UnitSide::NUM;  // NUM: the deck's
        IntVector2 tile;
    };
    UnitData* ArrangeInnerCastle(int bfIndex, IntVector2 tile, const DefenceOrders& orders);
    UnitData* SpawnNear(Spawn spawn, const DefenceOrders& orders);  // on a tile where it can stand
    UnitData* SpawnOfFacility(Spawn spawn, int index, bool isSpecial, const DefenceOrders& orders);
    UnitData* FindSpawned(int bfIndex) const;

private:
    struct Tiles {
        std::vector<IntRect> coords;
        DefenceOrders orders;
    };
    struct Obstacle {
        ObstacleInfo info;
        engine::Ref<UnitData> unit;
    };
    struct Spot {
        IntVector2 tile;
        int group;
        const DefenceOrders& orders;
    };
    std::optional<Spot> FindSpot(Deck::IDefenceInfo& place, int& bfIndex, ObjectType type) const;
    bool IsPicked(int bfIndex) const;
    UnitData* ArrangeUnit(const UnitInfo& info);
    UnitData* ArrangeObstacle(const ObstacleInfo& info);
    UnitData* ArrangeObject(const Spawn& spawn, const DefenceOrders& orders);
    void MakeNpcUnits(const Deck& deck) const;
    Zorvik::UnitSide DeckSide() const;

    Dictionary<int, GuildSiegeDefenceSlotInfo> m_slots;
    Dictionary<int, Tiles> m_tiles;
    std::vector<GuildSiegeDefenceObjInfo> m_defaults;

    bool m_isInitiated = false;
    UserData* m_owner = nullptr;  // of the heroes
    std::vector<UnitInfo> m_units;
    std::vector<Obstacle> m_obstacles;
    Dictionary<int, engine::Ref<UnitData>> m_spawned;
};
