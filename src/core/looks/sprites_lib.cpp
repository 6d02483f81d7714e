/*
 * Finds pictures and animation templates for table rows: an id leads to a row, the row's fields
 * fill in a path, and the catalogue loads it. Faces go through a chain of rows, from skin item to
 * skin to face or from unit to hero to face. Battle looks need a search: LooksOf lists four
 * candidates and FindLook tries each at falling job levels until something loads. The functions
 * that return a unit's sheet or collection throw when nothing is found, while icon and face
 * lookups pass on an empty path or null.
 */
#include "core/looks/sprites_lib.h"

#include "core/enums/skills.h"
#include "core/looks/portraits.h"
#include "data/permanent_data.h"
#include "data/tables/battle_maps.h"
#include "data/tables/items.h"
#include "data/tables/jobs.h"
#include "data/tables/map_objects.h"
#include "data/tables/passives.h"
#include "data/tables/runes.h"
#include "data/tables/skills.h"
#include "data/tables/story.h"
#include "data/tables/towns.h"
#include "data/tables/units.h"
#include "engine/widgets/sprite.h"
#include "player/units/user_unit.h"
#include "player/user_info.h"

int Util::ConvertJobLevel2AppearanceLevel(int jobLevel) {
    // Levels 0 to 4 give appearances 1, 2, 2, 3 and 3; a level outside that range gives 1.
    constexpr int levels[] = {1, 2, 2, 3, 3};
    return jobLevel < 0 || jobLevel > 4 ? 1 : levels[jobLevel];
}

namespace SpritesLib {

namespace {

// The path with the row's value in it; empty without a row.
template <class Row, class Value>
std::string PathOf(const char* format, const Row* row, Value Row::*value) {
    return row ? Format(format, row->*value) : "";
}

// A look that a unit can show; the looks are tried in order.
struct Look {
    // These are views, not copies, so the table rows they point into must outlive the Look.
    std::string_view prefab, jobType;
};
using Looks = std::array<Look, 4>;

// The order is the skin, the unit's own prefab with the given job type, the same prefab with the
// unit's own job type, and last the common "Normal" prefab. A missing row gives an empty name.
// FindLook skips a look with an empty prefab, but not one with an empty job type.
Looks LooksOf(const Unit& unit, const Skin* skin, const JobType* jobType) {
    const auto nameOf = [](const auto* row) { return row ? row->battlePrefab : std::string_view(); };
    const std::string_view job = nameOf(jobType), ownJob = nameOf(Rows<JobType>()[unit.jobType]);
    return {{{nameOf(skin), job}, {unit.battlePrefab, job}, {unit.battlePrefab, ownJob}, {"Normal", job}}};
}

// The first picture or template that `load` finds for a look, from the job level downwards. All levels above
// the fourth look alike.
template <class Load>
auto FindLook(const Looks& looks, int jobLevel, Load&& load) {
    for (const Look& look : looks) {
        if (look.prefab.empty()) continue;  // no skin
        // Level 2 tries appearances 2, 2 and 1, and level 7 is cut to 5 and tries 1, 3, 3, 2, 2
        // and 1. All levels of one look are tried before the next look, so a skin at a lower level
        // wins over the plain unit at the full one. A negative level tries nothing.
        for (int level = std::min(jobLevel, 5); level >= 0; --level) {
            if (auto found = load(look, Util::ConvertJobLevel2AppearanceLevel(level))) return found;
        }
    }
    // The call inside decltype is never run; it only names the type whose default value stands for
    // nothing found.
    return decltype(load(looks[0], 0))();
}

// Throws instead of giving null, so callers may use the reference unchecked; the operation only
// goes into the message.
const Unit& UnitOf(int id, const char* operation) {
    if (const Unit* unit = Rows<Unit>()[id]) return *unit;
    throw std::out_of_range(Format("{0} - can not find unit  [{1}]", operation, id));
}

}  // namespace

engine::SpriteFrame m_sprite_target_focusing(int index) {
    const auto sheet = CatalogueEntry<engine::Atlas>{"TextureAtlas/UI/Battle_unit_move/target_focusing"}();
    // The test for negatives must come before the cast below, which would turn -1 into a huge
    // index. A missing sheet or an index past the end gives an empty frame.
    const bool isThere = sheet && index >= 0 && index < static_cast<int>(sheet->frames().size());
    return isThere ? sheet->frames()[static_cast<std::size_t>(index)].second : engine::SpriteFrame();
}

TexturePtr GetItemTexture(std::string_view atlas, std::string_view icon) {
    return GetTexture(Format("TextureAtlas/UI/Items/{0}/{1}", atlas, icon));
}
TexturePtr GetItemTexture(const Item* item) {
    return item ? GetItemTexture(item->atlas, item->icon) : nullptr;
}
TexturePtr GetRuneTexture(const Rune* rune) {
    return rune ? GetItemTexture(rune->atlas, rune->icon) : nullptr;
}

TexturePtr GetBaseStatIcon(EnumData::StatType statType) {
    // File numbers are one above the enum's: value 0 asks for baseStat_01.
    return GetTexture(Format("TextureAtlas/UI/baseStat/baseStat_{0:D02}", ToInt(statType) + 1));
}

TexturePtr GetWeaknessIcon(EnumData::WeaknessType weakness, bool isRevealed) {
    // The enum's number is the index, so the order here must follow WeaknessType: 3 gives "sword".
    constexpr const char* icons[] = {"fan",   "formal", "stick", "sword", "spear", "bow",   "crossbow",
                                     "capta", "fire",   "water", "earth", "wind",  "poison"};
    const auto kind = static_cast<std::size_t>(ToInt(weakness));
    // Only a revealed weakness reads the table, so only then is the range checked. A negative kind
    // has become huge in the cast and fails the same test.
    if (isRevealed && kind >= std::size(icons)) return nullptr;
    return GetTexture(Format("TextureAtlas/UI/WorldBossImage/icon_{0}", isRevealed ? icons[kind] : "hide"));
}

engine::SpriteFrame GetItemIcon(int itemId) {
    return GetSprite(PathOf("TextureAtlas/Items/{0}", Rows<Item>()[itemId], &Item::icon));
}
engine::SpriteFrame GetSkillIcon(int skillId) {
    return GetSprite(PathOf("TextureAtlas/Magic/{0}", Rows<Skill>()[skillId], &Skill::icon));
}
engine::SpriteFrame GetMapObjectColorBox(int mapObjectId) {
    return GetSprite(PathOf("TextureAtlas/UI/Icon/{0}", Rows<MapObject>()[mapObjectId], &MapObject::marker));
}
engine::SpriteFrame GetSkillHitRange(int skillId) {
    const Skill* skill = Rows<Skill>()[skillId];
    // targetArea is a key, not the picture's number: it leads to a row whose value fills in the
    // name, so a value of 3 asks for H_TYPE03. A missing skill or area gives an empty path.
    const auto* area = skill ? Tables().expandPassiveSkills[skill->targetArea] : nullptr;
    return GetSprite(PathOf("TextureAtlas/Range/H_TYPE{0:00}", area, &ExpandPassive::value));
}
engine::SpriteFrame GetJobHitRange(int jobId) {
    const Job* job = Rows<Job>()[jobId];
    // Shares the H_TYPE pictures with skills, but a job's area is looked up in the melee table.
    const auto* area = job ? Tables().expandPassiveMelees[job->targetArea] : nullptr;
    return GetSprite(PathOf("TextureAtlas/Range/H_TYPE{0:00}", area, &ExpandPassive::value));
}
// Serves skills and jobs alike, since both rows have an effectArea that is a key into the same
// table.
template <class Row>
engine::SpriteFrame GetEffectRange(const Row* row) {
    const auto* area = row ? Tables().expandPassiveDamages[row->effectArea] : nullptr;
    return GetSprite(PathOf("TextureAtlas/Range/E_TYPE{0:00}", area, &ExpandPassive::value));
}
engine::SpriteFrame GetSkillEffectRange(int skillId) { return GetEffectRange(Rows<Skill>()[skillId]); }
engine::SpriteFrame GetJobEffectRange(int jobId) { return GetEffectRange(Rows<Job>()[jobId]); }
engine::SpriteFrame GetTownImage(int townId) {
    return GetSprite(PathOf("TextureAtlas/WorldMap/Town/{0}", Rows<Town>()[townId], &Town::prefab));
}
engine::SpriteFrame GetBattleMapThumnail(int scenarioId) {
    const Scenario* scenario = Rows<Scenario>()[scenarioId];
    return scenario ? GetBattleMapThumnail(scenario->battleImage) : engine::SpriteFrame();
}
engine::SpriteFrame GetBattleMapThumnail(std::string_view battleImage) {
    return GetSprite(Format("TextureAtlas/StageSelect/Battle/{0}", battleImage));
}
engine::SpriteFrame GetBattleMapImage(int mapId) { return GetSprite(GetBattleMapSubstancePath(mapId)); }
engine::SpriteFrame GetEventMapImage(int eventMapId) { return GetSprite(GetEventMapPath(eventMapId)); }
TexturePtr GetTownBGImage(int townID) { return GetTexture(GetTownBGImagePath(townID)); }

std::string GetTownBGImagePath(int townID) {
    return PathOf("TextureAtlas/WorldMap/Town/{0}", Rows<Town>()[townID], &Town::bgTexture);
}
// Differs from GetBattleMapSubstancePath only by the ".png" at the end; GetBattleMapImage loads by
// the path without it.
std::string GetBattleMapPath(int mapId) {
    return PathOf("TextureAtlas/BattleMap/{0}.png", Rows<BattleMap>()[mapId], &BattleMap::prefab);
}
std::string GetBattleMapSubstancePath(int mapId) {
    return PathOf("TextureAtlas/BattleMap/{0}", Rows<BattleMap>()[mapId], &BattleMap::prefab);
}
std::string GetEventMapPath(int mapId) {
    return PathOf("TextureAtlas/EventMap/{0}", Rows<EventMap>()[mapId], &EventMap::prefab);
}
std::string GetDuelBackgroundName(int duelMapId) {
    // Map 0 falls back to the first: 0 and 1 both give DuelMap_01, and 12 gives DuelMap_12.
    return Format("DuelMap_{0:D2}", duelMapId == 0 ? 1 : duelMapId);
}
std::string GetDuelBackgroundPath(int duelMapId) {
    return GetDuelBackgroundPath(GetDuelBackgroundName(duelMapId));
}
std::string GetDuelBackgroundPath(std::string_view fileName) {
    return Format("TextureAtlas/DuelMap/{0}", fileName);
}

std::string GetFacePath(int faceId, int faceType) {
    const Face* face = Rows<Face>()[faceId];
    // An empty list has to leave here, because the clamp below would get an upper bound of -1,
    // under its lower one.
    if (!face || face->face.empty()) return "";
    // A type out of range takes the nearest picture: with three of them, 5 gives index 2 and -1
    // gives index 0.
    const auto name = face->face[static_cast<std::size_t>(std::clamp(faceType, 0, face->face.size() - 1))];
    return name.empty() ? "" : GetFaceWithName.PathOf(name);
}
std::string GetFacePathWithUnitID(int unitID) {
    const Unit* unit = Rows<Unit>()[unitID];
    // A break anywhere in the chain, be it the unit, the hero or the face, ends in an empty path.
    const Hero* hero = unit ? Rows<Hero>()[unit->heroId] : nullptr;
    return hero ? GetFacePath(hero->faceId) : "";
}
TexturePtr GetPortrait(const std::string& facePath) {
    constexpr Picture large{"TextureAtlas/Portrait/{0}"};
    // Keeps only the file name, so "a/b/x" looks for a large picture "x". Without a slash, npos +
    // 1 wraps to 0 and the whole text is used. If there is no large picture, the face itself is
    // loaded.
    const auto portrait = large(facePath.substr(facePath.rfind('/') + 1));
    return portrait ? portrait : GetTexture(facePath);
}
TexturePtr GetFaceTextureByFaceId(int faceId, int faceType) {
    return GetTexture(GetFacePath(faceId, faceType));
}
TexturePtr GetFaceTextureByHeroId(int heroId) {
    const Hero* hero = Rows<Hero>()[heroId];
    return hero ? GetFaceTextureByFaceId(hero->faceId) : nullptr;
}
TexturePtr GetFaceTextureByUnitId(int unitId) { return GetTexture(GetFacePathWithUnitID(unitId)); }
TexturePtr GetFaceTextureBySkinId(int skinId) {
    const Skin* skin = Rows<Skin>()[skinId];
    return skin ? GetFaceTextureByFaceId(skin->face) : nullptr;
}
TexturePtr GetFaceTextureBySkinItemId(int skinItemId) {
    const Item* item = Rows<Item>()[skinItemId];
    return item ? GetFaceTextureBySkinId(item->skinId) : nullptr;
}
TexturePtr GetFaceTextureByUnitIdAndSkinId(int unitId, int skinId) {
    // Skin 0 stands for no skin and shows the unit's own face. Another id without a row gives null
    // and does not fall back to the unit.
    return skinId != 0 ? GetFaceTextureBySkinId(skinId) : GetFaceTextureByUnitId(unitId);
}
TexturePtr GetFaceTextureByUnitIdAndSkinItemId(int unitId, int skinItemId) {
    // Takes the id of an item, whose row leads to the skin; 0 again means the unit's own face, and
    // an unknown item gives null.
    return skinItemId != 0 ? GetFaceTextureBySkinItemId(skinItemId) : GetFaceTextureByUnitId(unitId);
}
TexturePtr GetFaceTexture(const UserUnit* userUnit) {
    return userUnit ? GetFaceTextureByUnitIdAndSkinItemId(userUnit->id, userUnit->skinItemId) : nullptr;
}
TexturePtr GetUserVisibleFaceUnitTexture(const UserInfo* userInfo) {
    return userInfo ? GetFaceTextureByUnitIdAndSkinItemId(userInfo->VisibleFaceUnitID(), userInfo->SkinItemID)
                    : nullptr;
}

Sheet GetUnitTexture(int unitID, int skinId, int jobTypeID, int jobLevel) {
    // An unknown unit throws here, while an unknown skin only drops the first look.
    const Unit& unit = UnitOf(unitID, "GetBattleUnitSprite");
    const JobType* jobType = Rows<JobType>()[jobTypeID];
    Sheet sheet;
    sheet.texture =
        FindLook(LooksOf(unit, Rows<Skin>()[skinId], jobType), jobLevel, [&](Look look, int level) {
            // Written anew on each try. The search stops at the first texture that loads, so the
            // path left in the sheet belongs to that texture. Prefab A, job type B and appearance
            // 2 ask for A/B_02/SPR_A#B#02 Data/atlas0.
            sheet.path = Format("TextureAtlas/Unit/{0}/{1}_{2:D2}/SPR_{0}#{1}#{2:D2} Data/atlas0",
                                look.prefab, look.jobType, level);
            return GetTexture(sheet.path);
        });
    if (sheet.texture) return sheet;
    throw std::runtime_error(Format("GetUnitTexName - can not find unit animation collection. [{0}, {1}]",
                                    unit.battlePrefab, jobType ? jobType->battlePrefab : ""));
}

Template GetUnitCollection(int unitID, int skinId, int jobTypeID, int jobLevel) {
    // Tries the same looks in the same order as GetUnitTexture, but each search stops at its own
    // first hit, so both files of a look must exist for template and sheet to match.
    const Looks looks =
        LooksOf(UnitOf(unitID, "GetBattleUnitSprite"), Rows<Skin>()[skinId], Rows<JobType>()[jobTypeID]);
    const auto load = [](Look look, int level) {
        constexpr Prefab collection{"TextureAtlas/Unit/{0}/{1}_{2:D2}/ANI_{0}#{1}#{2:D2}"};
        return collection(look.prefab, look.jobType, level);
    };
    if (Template found = FindLook(looks, jobLevel, load)) return found;
    throw std::runtime_error(Format("GetUnitCollection - can not find unit animation collection.  [{0}, {1}]",
                                    looks.back().prefab, looks.back().jobType));
}

Sheet GetEventUnitTexture(int unitID) {
    const Unit& unit = UnitOf(unitID, "GetEventUnitTexName");
    // The unit's own event prefab comes first and "0000" stands in for it; the throw is reached
    // only when neither loads.
    for (const std::string_view name : {unit.eventPrefab, Text("0000")}) {
        const std::string path = Format("TextureAtlas/EventUnit/{0}/SPR_EventUnit#{0} Data/atlas0", name);
        if (auto texture = GetTexture(path)) return {texture, path};
    }
    throw std::runtime_error(
        Format("GetEventUnitTexName - can not find event unit main texture. [{0}]", unit.eventPrefab));
}

Template GetEventUnitCollection(int unitID) {
    const Unit& unit = UnitOf(unitID, "GetEventUnitCollection");
    constexpr Prefab collection{"TextureAtlas/EventUnit/{0}/ANI_EventUnit#{0}"};
    // Keep these names and their order the same as in GetEventUnitTexture, so that sheet and
    // template fall back alike.
    for (const std::string_view name : {unit.eventPrefab, Text("0000")}) {
        if (Template found = collection(name)) return found;
    }
    throw std::runtime_error(
        Format("GetEventUnitCollection - can not find unit animation collection. [{0}]", unitID));
}

void SetUnitGridTexture(engine::TextureView* unitTexture, int unitID, int skinId, int jobTypeID,
                        int jobLevel) {
    const Unit* unit = Rows<Unit>()[unitID];
    const JobType* jobType = Rows<JobType>()[jobTypeID];
    const Skin* skin = Rows<Skin>()[skinId];
    // Missing rows leave the view with the texture it had, where the sheet and collection searches
    // would throw for a missing unit. Past this line a null skin can only mean skinId 0.
    if (!unitTexture || !unit || !jobType || (skinId != 0 && !skin)) return;
    // When no look has a picture the search gives null, and that is what the view receives.
    unitTexture->SetTexture(FindLook(LooksOf(*unit, skin, jobType), jobLevel, [](Look look, int level) {
        return GetTexture(Format("TextureAtlas/UI/Units/{0}#{1}#{2:D2}", look.prefab, look.jobType, level));
    }));
}

std::shared_ptr<const engine::Atlas> GetPassiveAtlas(std::string_view atlasName) {
    return GetGuildWarPassiveAtlas(atlasName);
}

std::shared_ptr<const engine::Atlas> GetPassiveAtlas(int passiveId, int val) {
    // A missing row becomes an empty atlas name, which is still passed on to the lookup by name.
    const auto atlasOf = [](const auto* row) { return GetPassiveAtlas(row ? row->atlas : Text()); };
    const Passive* passive = Rows<Passive>()[passiveId];
    // For the four extending types val is a key into that type's own table, and the row found
    // there names the atlas. Other types ignore val and use the atlas of the passive itself.
    // Without a passive row the switch runs on the enum's zero value.
    switch (passive ? EnumData::PassiveType(passive->type) : EnumData::PassiveType()) {
        case EnumData::PassiveType::AttackExtend:
            return atlasOf(Tables().expandPassiveMelees[val]);
        case EnumData::PassiveType::SkillExtend:
            return atlasOf(Tables().expandPassiveSkills[val]);
        case EnumData::PassiveType::ItemExtend:
            return atlasOf(Tables().expandPassiveItems[val]);
        case EnumData::PassiveType::EffectExtend:
            return atlasOf(Tables().expandPassiveDamages[val]);
        default:
            return atlasOf(passive);
    }
}

}  // namespace SpritesLib
