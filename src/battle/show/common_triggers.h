// Triggers that the clips of many units have in common. A frame names a common trigger ("common=Damage"), and
// the file says what that is: for everybody, by the class, the unit or the skin that is shown, and by how it
// was struck.
//
//     strikes unit 1100001 slashed              how they strike: the unit counts before its class
//     strikes job 1210003 beShotBy
//     for all                                   all, job ID, damage KIND, unit ID, skin ID
//     Damage Default : effect=Fx_Hit@0,0.1      what it sets off, as in clips
//     Damage DoubleCritical : shake=0.06,0.2    … over the default: Normal or Double, perhaps Critical
//
// Where several speak of the same, the later of these groups wins.
#pragma once

#include <map>

#include "core/enums/battle.h"
#include "core/looks/kit2d_custom_trigger.h"
#include "core/singleton.h"
#include "player/units/unit_look.h"

class CommonTriggers : public Singleton<CommonTriggers> {
public:
    static void Describe(engine::ComponentClass&) {}
    struct Blow {
        UnitLook attacker = {};  // none when the clip shows something else than a blow
        bool isDouble = false, isCritical = false;
    };
    kit2dCustomTrigger GetCommonTriggers(const UnitLook& shown, std::string_view triggerId,
                                         const Blow& blow) const;
    EnumData::DamageEffectType GetDamageEffectType(int unitId, int jobType) const;

    void OnCreated() override;
    void Read(std::string_view text);

private:
    enum class Group { all, job, damage, unit, skin };
    using Key = std::pair<Group, int>;
    static std::optional<Key> ReadKey(std::string_view words);
    kit2dCustomTrigger GetTriggers(Key key, std::string_view triggerId, const Blow& blow) const;

    struct Trigger {
        std::string id;
        kit2dCustomTrigger what;  // displayName tells for which blows the trigger counts
    };
    std::map<Key, std::vector<Trigger>> m_triggers;
    std::map<Key, EnumData::DamageEffectType> m_strikes;
};
