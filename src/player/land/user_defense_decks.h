// The heroes who defend a player's towns, each at a place of the battlefield. A hero defends at most one
// town.
#pragma once

#include "player/records.h"

class UserUnits;

struct DefenseDeckUnit {
    std::uint64_t srl = 0, uid = 0;
    int townID = 0, unitID = 0;
    int BFIndex = -1;  // the place on the battlefield

    void Read(const JsonObject& json) {
        json.Read("srl", srl);
        json.Read("user_id", uid);
        json.Read("town_id", townID);
        json.Read("unit_id", unitID);
        json.Read("bf_index", BFIndex);
    }
    std::uint64_t unitSrl() const;  // the hero's serial; 0 when the owner or the hero is unknown
};

class UserDefenseDecks : public Records<DefenseDeckUnit, int> {
public:
    using List = std::vector<Pointer>;

    UserDefenseDecks() : Records("townDefenseDecks", "unit_id") {}
    void Deserialize(const JsonObject& myData);

    bool IsDefenseUnit(int unitId) const { return (*this)[unitId] != nullptr; }
    List GetUnitsIn(int townId) const;
    int GetNumUnitsIn(int townId) const;
    bool HasInjuredUnits(const UserUnits& units, int townId) const;
    void RemoveDeckWithTownID(int townId);

    // Writes a town's new deck for the server. picks maps each place to its hero.
    template <class Picks>
    static void SerializeTownDefenseDeck(JsonWriter& writer, const Picks& picks, std::uint64_t uid,
                                         int townId) {
        writer.BeginObject();
        writer.Key("townDefenseDeck");
        writer.BeginArray();
        for (const auto& [place, pick] : picks) {
            writer.BeginObject();
            writer.Write("user_id", uid);
            writer.Write("town_id", townId);
            writer.Write("unit_id", pick.unitID);
            writer.Write("bf_index", place);
            writer.EndObject();
        }
        writer.EndArray();
        writer.EndObject();
    }
};
