/*
 * Turns a server reply or a description into a usable hero: raw values are stored first, then the
 * table rows, the capped experience, the level and the passives are derived from them. A reply
 * writes to the hero's own values, while the setters for experience and job level write to those
 * in force, which a battle can dictate. Rows are kept as pointers, so SetId and SetJobLevel look
 * them up again. Energy is worked out from the stored amount and its time when it is asked for.
 */
#include "player/units/user_unit.h"

#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "core/texts/format.h"
#include "core/texts/localization.h"
#include "data/level_util.h"
#include "data/tables/items.h"
#include "data/tables/jobs.h"
#include "data/tables/soldiers.h"
#include "data/tables/units.h"
#include "net/server_time.h"
#include "player/goods/user_runes.h"
#include "player/goods/user_subscriptions.h"
#include "player/land/tech_effect_judgment.h"
#include "player/missions/common_missions_distribution.h"
#include "player/my_user_data.h"
#include "player/units/user_units.h"
#include "player/user_data_set.h"

namespace {

// These stand in for missing rows, so the cached row pointers can be followed without a null
// check. They live as long as the program, as those pointers require.
constexpr Unit unknownUnit{};
constexpr Job unknownJob{};
constexpr JobType unknownJobType{};
constexpr LevelExp unknownLevel{};

template <class Row>
const Row* RowOr(const Table<Row>& table, int id, const Row& unknown) {
    const Row* const row = table[id];
    return row ? row : &unknown;
}
const LevelExp& LevelRow(int level) { return *RowOr(Rows<LevelExp>(), level, unknownLevel); }

// An absent or empty value leaves the flag alone; other text than "Y" clears it.
void ReadFlag(const JsonObject& json, const char* key, bool& flag) {
    const std::string text = json.Get(key, "");
    if (!text.empty()) flag = text == "Y";
}

}  // namespace

UserUnit::UserUnit() : m_unitInfo(&unknownUnit), m_jobDesc(&unknownJobType) {
    // Growth gives job no initial value, so both sets need one before job() is first read.
    m_real.job = m_custom.job = &unknownJob;
}
UserUnit::UserUnit(const Description& description) : UserUnit() {
    uid = description.uid;
    srl = description.srl;
    nickName = description.nickName;
    skinItemId = description.skinItemId;
    // The order matters: the id selects the class row and the job level the limit, and SetExp caps
    // the experience by both.
    SetId(description.id);
    SetJobLevel(description.jobLevel);
    SetExp(description.exp);
    m_real.pieces[0].exp = description.weaponExp;
    m_real.pieces[1].exp = description.armorExp;
    SetPiece(EquipSlot::Weapon, description.weapon);
    SetPiece(EquipSlot::Armor, description.armor);
    SetPiece(EquipSlot::Kit, description.kit);
}

// ---- Replies

void UserUnit::Read(const JsonObject& json) {
    json.Read("user_id", uid);
    json.Read("srl", srl);
    json.Read("unit_id", id);
    json.Read("job_level", m_real.jobLevel);
    auto& [weapon, armor, kit] = m_real.pieces;
    json.Read("weapon_exp", weapon.exp);
    json.Read("armor_exp", armor.exp);
    json.Read("weapon", weapon.id);
    json.Read("armor", armor.id);
    json.Read("kit", kit.id);
    // The current serial is the default, so a reply without the key equips the same treasure
    // again.
    SetEquippedTreasure(EquipSlot::WeaponTreasure, json.Get("weapon_tr", m_treasures[0].srl));
    SetEquippedTreasure(EquipSlot::ArmorTreasure, json.Get("armor_tr", m_treasures[1].srl));
    SetEquippedTreasure(EquipSlot::KitTreasure, json.Get("kit_tr", m_treasures[2].srl));
    ReadFlag(json, "injury_yn", isInjury);
    ReadFlag(json, "dead_yn", isDemise);
    const std::string favorite = json.Get("is_favorite", "");
    // "Y" becomes 0, "N" 1 and other text 2; an empty value keeps the old state.
    if (!favorite.empty()) m_isFavorite = favorite == "Y" ? 0 : favorite == "N" ? 1 : 2;
    GeneralStat& training = m_real.trainStat;
    json.Read("delta_str", training.str);
    json.Read("delta_wis", training.wis);
    json.Read("delta_cha", training.cha);
    json.Read("delta_dex", training.dex);
    json.Read("delta_luck", training.luck);
    json.Read("look_unit_id", lookUnitID);
    json.Read("exp", m_real.exp);
    json.Read("reinforce_lev", m_real.reinforceLevel);
    json.Read("energy", m_energy);
    json.Read("last_recover_date", m_lastRecoverTime);
    json.Read("skinitem_id", skinItemId);
    json.Read("rune_slot_index", m_runeSlotIndex);
    for (std::size_t i = 0; i < m_passives.size(); ++i)
        json.Read("passive" + std::to_string(i + 1), m_passives[i]);
    persist = true;
    m_isUpdatingFavorite = false;

    // The rows come first because LimitExp reads the class row, and the level comes from the
    // experience after capping. m_real is changed directly, since SetExp would write to the
    // dictated values during a battle that has them.
    UpdatePermanentData();
    m_real.exp = LimitExp(m_real, m_real.exp);
    m_real.level = LevelUtil::GetUnitLevel(m_real.exp);
    for (Growth::Piece& piece : m_real.pieces) UpdateBaseItem(piece);
    for (const EquipSlot slot : {EquipSlot::Weapon, EquipSlot::Armor, EquipSlot::Kit})
        UpdateEquipmentPassives(slot);
    for (int place = 0; place < 3; ++place) UpdateUnitPassive(place);
    UpdateRunePassives();
    InvalidateSkillArr();
    // A reply with init "N" leaves the current points as they are; without the key they are filled
    // up.
    if (json.Get("init", "") != "N") SetStat(true);
    SetTrainStat(m_real.trainStat);
    // Raised last, so that listeners find levels and passives that match the reply.
    deserializeCallback.Raise();
}

void UserUnit::Serialize(JsonWriter& writer) const {
    const auto expOf = [](const Growth::Piece& piece) {
        // The item's own experience takes precedence over the stored number, which serves while
        // there is no item.
        return piece.item ? piece.item->ownExp() : piece.exp;
    };
    // In this report "weapon", "armor" and "kit" carry the item ids of treasures, whereas in Read
    // the same keys carry the ordinary pieces. An empty slot writes neither key.
    const auto writeTreasure = [&](EquipSlot slot, const char* key, const char* levelKey) {
        const ItemPointer& item = GetEquipment(slot);
        if (!item) return;
        writer.Write(key, item->id);
        writer.Write(levelKey, item->EnhanceLevel());
    };
    writer.BeginObject();
    writer.Write("srl", srl);
    writer.Write("unit_id", id);
    writer.Write("exp", m_real.exp);
    writer.Write("weapon_exp", expOf(m_real.pieces[0]));
    writer.Write("armor_exp", expOf(m_real.pieces[1]));
    writer.Write("injury_yn", isInjury ? "Y" : "N");
    writer.Write("dead_yn", isDemise ? "Y" : "N");
    writer.Write("combatPower", combatPower());
    writeTreasure(EquipSlot::WeaponTreasure, "weapon", "w_lev");
    writeTreasure(EquipSlot::ArmorTreasure, "armor", "a_lev");
    writeTreasure(EquipSlot::KitTreasure, "kit", "k_lev");
    if (const UserRuneSlot* const page = runeSlot()) writer.Write("runeSet", page->runeSetId());
    writer.EndObject();
}
void UserUnit::SerializeDefenceInfo(JsonWriter& writer) const {
    writer.BeginObject();
    writer.Write("u", id);
    writer.Write("h", m_res[UnitResType::HP]);
    writer.EndObject();
}

// ---- Owner

UserData* UserUnit::owner() const {
    // A living player set by BelongTo goes before the lookup by uid. The returned pointer doesn't
    // keep the player alive, so don't store it.
    if (const auto player = m_owner.lock()) return player.get();
    return UserDataSet::HasInstance() ? UserDataSet::instance().GetUserData(uid) : nullptr;
}
void UserUnit::BelongTo(std::weak_ptr<UserData> player) {
    m_owner = std::move(player);
    // The owner is already replaced here. Each serial is set to 0 before the call, so
    // SetEquippedTreasure meets an empty slot and gets the old serial to look up anew.
    for (const auto slot : {EquipSlot::WeaponTreasure, EquipSlot::ArmorTreasure, EquipSlot::KitTreasure})
        SetEquippedTreasure(slot, std::exchange(m_treasures[TreasureIndex(slot)].srl, 0));
    UpdateRuneStat();
}
bool UserUnit::isMyUnit() const {
    if (!MyUserData::hasInstance() || !(*Mine().units)[srl]) return false;
    // Heroes of other players, and units of an arena run, can have the same serial.
    const auto player = m_owner.lock();
    // The uid of an owner set by BelongTo outranks the hero's own uid field.
    return (player ? player->info->uid : uid) == Mine().info->uid;
}
std::string UserUnit::localizedName() const { return Localization::Get(m_unitInfo->name); }
std::string UserUnit::ToString() const {
    return Format("{0} lv.{1}({2}/{3})", m_unitInfo->name, level(), srl, id);
}

// ---- Class

void UserUnit::SetId(int newId) {
    id = newId;
    UpdatePermanentData();
}
void UserUnit::UpdatePermanentData() {
    m_unitInfo = RowOr(Rows<Unit>(), id, unknownUnit);
    m_jobDesc = RowOr(Rows<JobType>(), m_unitInfo->jobType, unknownJobType);
    // Remembers the row in force, so job passives are updated just when that row changes. Both
    // sets then get a row for their own job level, so a switch between them finds its row ready.
    const Job* const before = job();
    for (Growth* const each : {&m_real, &m_custom})
        each->job = RowOr(Rows<Job>(), UnitCommonFunc::GetUnitJobId(id, each->jobLevel), unknownJob);
    if (job() != before) UpdateJobPassives();
    // Needed even with the same job, because the unit row may be another one.
    InvalidateStat();
}
int UserUnit::jobID() const { return job()->id; }
EnumData::unitType UserUnit::jobStyle() const { return static_cast<EnumData::unitType>(job()->style); }
int UserUnit::jobType() const { return m_unitInfo->jobType; }
int UserUnit::resourceType() const { return m_jobDesc->resourceType; }
int UserUnit::priority() const { return m_unitInfo->priority; }
int UserUnit::unitSynergyType() const { return m_unitInfo->arenaSynergy; }
bool UserUnit::isSoldierUnit() const { return srl == 0 && Rows<Soldier>().First(&Soldier::unitId, id); }
int UserUnit::skinId() const {
    const Item* const item = skinItemId == 0 ? nullptr : Rows<Item>()[skinItemId];
    return item ? item->skinId : 0;
}

// ---- Level

int UserUnit::LimitExp(const Growth& growth, int exp) const {
    // A highest level below 1 means that there is no limit, and the experience passes unchanged.
    const int maxLevel = LevelUtil::GetMaxLevel(m_jobDesc, growth.jobLevel);
    return maxLevel < 1 ? exp : std::min(exp, LevelUtil::GetUnitExpSum(maxLevel));
}
void UserUnit::SetExp(int exp) {
    Growth& mine = growth();
    const int before = std::exchange(mine.exp, LimitExp(mine, exp));
    mine.level = LevelUtil::GetUnitLevel(mine.exp);
    InvalidateStat();
    // Experience that was 0 before doesn't trigger the mission check, which keeps the first
    // filling of a new hero out of it.
    if (before != 0 && isAvailableMaxUnitLevel()) CommonMissionsDistribution::CheckUnitMIssions();
}
void UserUnit::SetLevel(int level) { SetExp(LevelUtil::GetUnitExpSum(level)); }
// The experience isn't capped again here; a lower limit takes effect at the next SetExp or reply.
void UserUnit::SetJobLevel(int jobLevel) {
    growth().jobLevel = jobLevel;
    UpdatePermanentData();
}
bool UserUnit::isMaxLevel() const { return level() >= LevelUtil::GetMaxLevel(m_jobDesc, jobLevel()); }
bool UserUnit::isAvailableMaxUnitLevel() const { return level() >= LevelUtil::GetMaxLevel(jobType()); }
int UserUnit::baseExpSum() const { return LevelRow(level()).unitExpSum; }
int UserUnit::needExp() const { return LevelRow(level()).unitNeedEXP; }
float UserUnit::expPercentage() const {
    const int need = needExp();
    // The last level has no length and counts as full. Otherwise, a level that begins at 1000 and
    // needs 400 gives 0.25 at 1100.
    return need <= 0 ? 1 : static_cast<float>(exp() - baseExpSum()) / static_cast<float>(need);
}

// ---- Energy

namespace {
constexpr double secondsPerEnergy = ClientConst::ENERGY_RECOVER_TIME;
constexpr int baseMaxEnergy = ClientConst::UNIT_MAX_ENERGY;
}  // namespace

int UserUnit::maxEnergy() const { return TechEffectJudgment::GetValue_2501004(uid, baseMaxEnergy); }
int UserUnit::energy() const {
    const double seconds = (ServerTime::Now() - m_lastRecoverTime).totalSeconds();
    // The energy may be above the maximum until the first recovery.
    if (seconds <= secondsPerEnergy) return m_energy;
    // Whole periods are added and the fraction dropped: 10 points become 12 after two and a half
    // periods, if the maximum allows. The sum is 64 bits wide and capped before the cast, so a
    // very old recovery time can't overflow int.
    return static_cast<int>(std::min<std::int64_t>(
        maxEnergy(), m_energy + static_cast<std::int64_t>(seconds / secondsPerEnergy)));
}
bool UserUnit::isEnoughEnergy() const {
    // An active subscription of this type is enough, whatever the energy.
    return (MyUserData::hasInstance() &&
            Mine().subScriptions->ActiveSelf(EnumData::SubScriptionType::Energy_Day_31)) ||
           energy() >= LevelRow(level()).needEnergy;
}
double UserUnit::time2NextEnergyChargeMilliSecs() const {
    if (isMaxEnergy()) return 0;
    constexpr double period = secondsPerEnergy * 1000;
    // The remainder is the part of the current period that has passed: after 2.5 periods, half a
    // period is left.
    return period - std::fmod((ServerTime::Now() - m_lastRecoverTime).totalMilliseconds(), period);
}
DateTime UserUnit::nextEnergyChargeTime() const {
    return ServerTime::Now() + TimeSpan::FromMilliseconds(time2NextEnergyChargeMilliSecs());
}
float UserUnit::remainedSecondsToMinEnergy() const {
    if (isEnoughEnergy()) return 0;
    const int missing = LevelRow(level()).needEnergy - energy();
    // The first missing point arrives with the next charge, and just the others take a full
    // period. With three missing and half a period to go, that makes 2.5 periods. The factor 0.001
    // turns milliseconds into seconds.
    return static_cast<float>(time2NextEnergyChargeMilliSecs() * 0.001 + (missing - 1) * secondsPerEnergy);
}

int UserUnit::unitHealCost() const {
    // The level's rate is multiplied by the unit's cost: 5 and 3 give 15.
    return isInjury ? LevelRow(level()).cureByLV * unitConsumptionCost() : 0;
}

void UserUnit::SetIsFavorite(int favorite) {
    // A change made while another is pending is dropped, not queued. The flag is set before the
    // request and the callback, so a nested call is dropped too.
    if (m_isUpdatingFavorite || favorite == m_isFavorite) return;
    m_isFavorite = favorite;
    m_isUpdatingFavorite = true;  // holds until the server's next reply about the hero
    Mine().UpdateUnitFavorite(srl, favorite);
    favoriteCallback();
}
