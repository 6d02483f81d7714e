// The player's formations for annihilation wars and competitions. Formations have levels, which make them
// stronger.
#pragma once

#include "core/enums/units.h"
#include "player/records.h"

struct BattleFormation;
struct BattleFormationFunc;

struct UserBattleFormation {
    std::uint64_t srl = 0;
    std::string formationName;  // the name in BattleFormations
    int level = 0;

    void Read(const JsonObject& json) {
        json.Read("srl", srl);
        json.Read("formation_name", formationName);
        level = json.Get("lv", 0);
    }
    const BattleFormation* battleFormation() const;
    int GetMaxLevel() const;
    const BattleFormationFunc* GetBattleFormationFunc(int atLevel) const;
    int GetEffectValue(EnumData::BattleFormationEffectType type) const { return GetEffectValue(type, level); }
    int GetEffectValue(EnumData::BattleFormationEffectType type, int atLevel) const;
    // Turns this object into another formation, with the level that the player has in it.
    void ApplyDeck(const BattleFormation& battleFormation);
};

class UserBattleFormations : public Records<UserBattleFormation> {
public:
    UserBattleFormations() : Records("battleFormations") {}

    const Pointer& Named(std::string_view name) const {
        return First([=](const UserBattleFormation& formation) { return formation.formationName == name; });
    }
    bool Contains(std::string_view name) const { return Named(name) != nullptr; }
    std::uint64_t GetSrl(std::string_view name) const { return Named(name) ? Named(name)->srl : 0; }
    int GetLevel(std::string_view name) const { return Named(name) ? Named(name)->level : 0; }
};
