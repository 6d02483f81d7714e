/*
 * Links the records about a corps to it and works out its state for the present moment. The
 * OnModified methods of its parts find the corps by key, join a list or slot in it and look up the
 * table rows that getters read later. The getters combine the corps' own record with these links,
 * which may be missing, and many also use Now(), so their results move on between two messages of
 * the server. Sums of passives and damage are kept in m_effects and dropped when a record behind
 * them changes.
 */
#include "guildwar/entities/corps.h"

#include "data/tables/guild_war.h"
#include "guildwar/entities/data_tables.h"

namespace GuildWar {

namespace {

// The key is built from the record's own fields, and `list` names the member of the corps to join.
// Without such a corps the link is joined to null and the result is null, so callers check it
// before they write to the corps.
template <class List>
CorpsData* JoinCorps(DataTables& tables, const auto& record, auto& link, List CorpsData::*list) {
    CorpsData* const corps = tables.corpsDataTables[KeyOf<CorpsKey>(record)];
    link.Join(corps ? &(corps->*list) : nullptr);
    return corps;
}

}  // namespace

void CorpsInformationData::ReadTexts(const data& root) {
    m_nationName = TextOf(root, CorpsInformation::nation_name());
}
void CorpsInformationData::OnModified(DataTables& tables) {
    JoinCorps(tables, *this, corps, &CorpsData::info);
    p_job = Rows<GuildWarCorpsJob>()[job_id()];
}
void CorpsSiegeWeaponData::OnModified(DataTables& tables) {
    JoinCorps(tables, *this, corps, &CorpsData::siegeWeapon);
    p_siegeWeapon = Rows<GuildWarSiegeWeapon>()[p_siege_weapon()];
}
void CorpsFunctionData::OnModified(DataTables& tables) {
    JoinCorps(tables, *this, corps, &CorpsData::functions);
    p_function = Rows<GuildWarCombatActiveFunction>()[p_corps_function_id()];
}
void CorpsCustomFunctionData::OnModified(DataTables& tables) {
    CorpsData* const owner = JoinCorps(tables, *this, corps, &CorpsData::customFunctions);
    if (!owner) return;
    const auto type = static_cast<ECorpsCustomActionType>(custom_action_type());
    // Only these two types leave their end date on the corps itself. CalculateCustomActionCooltime
    // reads the date from the record instead, for whichever type it is asked.
    if (type == ECorpsCustomActionType::GlobalCool) owner->globalCoolTime = cooldown_date();
    if (type == ECorpsCustomActionType::Move) owner->moveCoolTime = cooldown_date();
}
const char* CorpsCustomFunctionData::icon() const {
    switch (static_cast<ECorpsCustomActionType>(custom_action_type())) {
        case ECorpsCustomActionType::Move:
            return "skill_icon_move";
        case ECorpsCustomActionType::MountSiegeWeapon:
            return "skill_icon_mountsiegeweapon";
        case ECorpsCustomActionType::DismountSiegeWeapon:
            return "skill_icon_dismountsiegeweapon";
        default:
            return "skill_icon_actioncancel";
    }
}
void CorpsPassiveData::OnModified(DataTables& tables) {
    rows.Find(p_passive_list());
    // A passive can get another end date or other rows while it stays in the same list, so the
    // kept sums are dropped here explicitly.
    if (CorpsData* const owner = JoinCorps(tables, *this, corps, &CorpsData::passives))
        owner->ResetPassiveMaxValidDate();
}
void CorpsPassiveDamageData::OnModified(DataTables& tables) {
    if (CorpsData* const owner = JoinCorps(tables, *this, corps, &CorpsData::passiveDamages))
        owner->ResetPassiveMaxValidDate();
}

void CorpsData::OnModified(DataTables& tables) {
    TileData* const at = tables.tileDataTables[GridPos()];
    tile.Join(at ? &at->corps : nullptr);
    m_effects.Reset();
    // The guild is taken from the record, not from owner_guild(): user_corps and user come after
    // corps in the linking order, so the path to the owner may still be incomplete here.
    m_minimap.Set(tables, at, guild_id());
}
void CorpsData::OnDestroy(DataTables& tables) { m_minimap.Set(tables, nullptr, 0, false); }

// The owner is reached over userCorps, its user and that user's guild. A gap anywhere on this path
// gives null, guild id 0 and the colours of no guild.
UserData* CorpsData::owner_user() const { return userCorps ? userCorps->user : nullptr; }
GuildData* CorpsData::owner_guild() const {
    const UserData* const user = owner_user();
    return user ? user->guild : nullptr;
}
std::uint64_t CorpsData::owner_guild_id() const { return owner_guild() ? owner_guild()->guild_id() : 0; }
const GuildWarGuildColors::TeamColors& CorpsData::GetGuildColors() const {
    const GuildData* const guild = owner_guild();
    return guild ? guild->GetGuildColors() : GuildWarGuildColors::GetNoneTeamColors();
}

int CorpsData::Now() const { return GetDataTables() ? GetDataTables()->GetCurrentTimeStamp() : 0; }

bool CorpsData::IsSiegeWeapon() const {
    // The weapon's record alone is not enough, the job must be of that kind too. When both hold,
    // experience, top level and crew points come from the old values in that record.
    return siegeWeapon && info && info->p_job &&
           info->p_job->defType == ToInt(GuildWarCorpsDefType::SiegeWeapon);
}
int CorpsData::CurrentExp() const { return IsSiegeWeapon() ? siegeWeapon->oldCorps_exp() : exp(); }
int CorpsData::maxLevel() const {
    if (IsSiegeWeapon()) return siegeWeapon->oldCorpsInfo_job_max_level();
    return info ? info->job_max_level() : 1;
}
int CorpsData::CurrentMilitaryPower() const {
    // A strength below 1 is passed on as the server sent it, so a beaten corps is not raised to 1
    // by the next line.
    if (military_power() < 1) return military_power();
    // Damage worked out here never finishes a corps: with a strength of 500 and 600 due the result
    // is 1, and only a new record can bring it to 0.
    return std::max(1, military_power() - m_effects.Damage(passiveDamages, Now(), MaxMilitaryPower()));
}
ActionPoints CorpsData::crewsActionPoints() const {
    if (!IsSiegeWeapon()) return actionPoints();
    const CorpsSiegeWeaponData& old = *siegeWeapon;
    return {old.oldCorps_action_point(), old.oldCorpsInfo_max_action_point(),
            old.oldCorpsInfo_action_point_recovery_time(), old.oldCorpsInfo_action_point_recovery_amount(),
            old.oldCorps_lastest_action_date()};
}
ActionPoints CorpsData::actionPoints() const {
    // Without its information the corps has no known maximum or recovery, so those fields keep
    // their defaults.
    if (!info) return {.current = action_point(), .since = lastest_action_date()};
    return {action_point(), info->max_action_point(), info->action_point_recovery_time(),
            info->action_point_recovery_amount(), lastest_action_date()};
}
int CorpsData::GetCurrentActionPoint() const { return crewsActionPoints().At(Now()).current; }

const std::string& CorpsData::nationName() const {
    // Static, so that the returned reference stays valid after the call.
    static const std::string none;
    return info ? info->nation_name() : none;
}
int CorpsData::basicAttackFunctionId() const {
    return info && info->p_job ? info->p_job->basicAttackFunctionId : 0;
}
const GuildWarCombatActiveFunction* CorpsData::p_basicAttackFunction() const {
    return Rows<GuildWarCombatActiveFunction>()[basicAttackFunctionId()];
}
int CorpsData::basicAttackRange() const {
    return p_basicAttackFunction() ? p_basicAttackFunction()->targetRange : 0;
}

std::string_view CorpsData::GetPrefabPrefix() const {
    const GuildWarCorpsJob* const job = info ? info->p_job : nullptr;
    if (!job) return "";
    // A siege weapon is decided before water and level. Until mounting is complete it has the
    // temporary look, then the job's first one; without a row for the weapon the job's look is
    // used at once.
    if (siegeWeapon) {
        const bool isReady = Now() >= siegeWeapon->mount_complete_date() || !siegeWeapon->p_siegeWeapon;
        return isReady ? job->corpsPrefab1 : siegeWeapon->p_siegeWeapon->temporaryPrefab;
    }
    if (IsWater()) return job->shipPrefab;
    // Levels up to 2 have the first look, 3 and 4 the second, and 5 or more the third.
    if (level() <= 2) return job->corpsPrefab1;
    return level() <= 4 ? job->corpsPrefab2 : job->corpsPrefab3;
}

std::optional<IActionResourceCalculated> CorpsData::CalculateCorpsCombatActionResource(int functionId) const {
    const auto* const function = Rows<GuildWarCombatActiveFunction>()[functionId];
    if (!GetDataTables() || !function) return std::nullopt;
    const auto* const used =
        GetDataTables()->corpsFunctionDataTables[CorpsFunctionKey(corps_id(), functionId)];
    // A function without a record has no cool-down running, which a date of 0 stands for. The cost
    // is set against actionPoints(), not against the crew's points that GetCurrentActionPoint
    // shows.
    return CalculateActionResource(Now(), used ? used->cooldown_date() : 0, function->coolTime,
                                   function->actionPoint, actionPoints());
}
std::optional<IActionResourceCalculated> CorpsData::CalculateCustomActionCooltime(ECorpsCustomActionType type,
                                                                                  int key) const {
    if (!GetDataTables() || type == ECorpsCustomActionType::None) return std::nullopt;
    // Cost and cool-down come from a rule for the type, not from a table row as for combat
    // functions. The record is found by corps, type and `key` together.
    const CorpsCustomActionResource action = GetCorpsCustomActionResource(type);
    const auto* const used = GetDataTables()->corpsCustomFunctionDataTables[CorpsCustomFunctionKey(
        corps_id(), static_cast<std::int16_t>(type), key)];
    return CalculateActionResource(Now(), used ? used->cooldown_date() : 0, action.cooldownTime,
                                   action.actionPoint, actionPoints());
}

// The reference leads to the kept map, which a later call may clear and fill again, so copy what
// must last.
const std::map<int, int>& CorpsData::corpsPassiveValues() const { return m_effects.Values(passives, Now()); }
const std::vector<PassiveMarkerType>& CorpsData::GetCorpsPassiveMarkerTypes() const {
    return m_effects.Markers(passives, Now());
}

}  // namespace GuildWar
