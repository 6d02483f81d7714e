/*
 * Checks the lookups that lead from table rows, enum values and names to prefabs, sprites,
 * textures and sounds. The tests fill small tables first, and those for prefabs and sprites also
 * list the content files that exist, before the application starts. Which files are listed
 * therefore decides which fallback a lookup has to take. The tests also fix how a failed lookup
 * ends, since some give null or an empty path and others throw.
 */
#include <gtest/gtest.h>

#include "core/looks/prefabs_lib.h"
#include "core/looks/sounds_lib.h"
#include "core/looks/sprites_lib.h"
#include "engine/widgets/sprite.h"
#include "sample_data.h"
#include "support/content_folder.h"
#include "support/test_application.h"

using PrefabsLib::GetPrefab;

TEST(PrefabsLib, ByNameRowAndNumber) {
    const SampleData data = {
        {"Skills", "id:int\tfxPrefab:text\tsfxPrefab:text\n1\tfire_hit\t\n2\t_hit\tsmoke"}};
    const ContentFolder content = {{"Prefabs/ArenaSlot.xml"},
                                   {"Prefabs/EffectPrefabs/fire.xml"},
                                   {"Prefabs/EffectPrefabs/fire_hit.xml"},
                                   {"Prefabs/GUIPrefabs/TreasureCreComp/Change_1Tier.xml"},
                                   {"Prefabs/UnitClass/ScreenFx_Crit.xml"}};
    const TestApplication app(content);
    // This lookup gives null without creating the resource manager, so the pair of checks has to
    // stay ahead of the lookups that load files.
    EXPECT_EQ(PrefabsLib::m_common_goods_popupBtn2(), nullptr);
    EXPECT_FALSE(ResourceManager::HasInstance());

    EXPECT_TRUE(PrefabsLib::arenaSlot());
    // Asking by accessor or by path gives the same object.
    EXPECT_EQ(PrefabsLib::arenaSlot(), GetPrefab("Prefabs/ArenaSlot"));
    EXPECT_EQ(PrefabsLib::craftCountGridItem(), nullptr);
    EXPECT_TRUE(PrefabsLib::GetUnitScreenFxPrefab(EnumData::UnitScreenFx::Crit));
    // The argument counts from 0 and the file names from 1, so 0 finds Change_1Tier.
    EXPECT_TRUE(PrefabsLib::GetTreasureCreCompChangeTier(0));

    EXPECT_EQ(PrefabsLib::GetSkillPrefab(1), GetPrefab("Prefabs/EffectPrefabs/fire_hit"));
    // The chain prefab is the skill's name without "_hit": fire_hit leads to fire. In row 2
    // nothing is left of the name, so the result is null.
    EXPECT_EQ(PrefabsLib::GetSkillChainPrefab(1), GetPrefab("Prefabs/EffectPrefabs/fire"));
    EXPECT_EQ(PrefabsLib::GetSkillChainPrefab(2), nullptr);
    EXPECT_EQ(PrefabsLib::GetSkillSpcPrefab(1), nullptr);
    EXPECT_EQ(PrefabsLib::GetSkillPrefab(-5), nullptr);
    // An unknown skill gave null above, but an unknown map object throws.
    EXPECT_THROW(PrefabsLib::GetMapObjectPrefab(-1), std::runtime_error);
    EXPECT_THROW(PrefabsLib::GetHealingTileEffectPrefab(EnumData::ConditionAniType::APPLY),
                 std::runtime_error);
}

TEST(SpritesLib, UnitsTakeTheNextBestLook) {
    const SampleData data = {
        {"Units", "id:int\tbattlePrefab:text\teventPrefab:text\tjobType:int\n1\tArn\tArn\t7\n2\tBel\tBel\t8"},
        {"JobTypes", "id:int\tbattlePrefab:text\n7\tBow\n8\tSpear"},
        {"Skins", "id:int\tbattlePrefab:text\n5\tFeast"}};
    // The object name inside each file tells the tests which one was picked. Arn has looks for Bow
    // alone, the skin Feast and the default Normal for Spear alone, and Bel has none.
    const ContentFolder content = {
        {"TextureAtlas/Unit/Arn/Bow_01/ANI_Arn#Bow#01.xml", "<object name='first'/>"},
        {"TextureAtlas/Unit/Arn/Bow_02/ANI_Arn#Bow#02.xml", "<object name='second'/>"},
        {"TextureAtlas/Unit/Feast/Spear_01/ANI_Feast#Spear#01.xml", "<object name='skin'/>"},
        {"TextureAtlas/Unit/Normal/Spear_01/ANI_Normal#Spear#01.xml", "<object name='default'/>"},
        {"TextureAtlas/Unit/Arn/Bow_01/SPR_Arn#Bow#01 Data/atlas0.png"},
        {"TextureAtlas/EventUnit/0000/SPR_EventUnit#0000 Data/atlas0.png"},
        {"TextureAtlas/UI/Units/Normal#Spear#01.png"}};
    const TestApplication app(content);
    const auto look = [](int unit, int skin, int job, int jobLevel) {
        return SpritesLib::GetUnitCollection(unit, skin, job, jobLevel)->name();
    };
    // Level 4 takes the 02 look, although 01 is there too.
    EXPECT_EQ(look(1, 0, 7, 4), "second");
    EXPECT_EQ(look(1, 5, 8, 0), "skin");
    // Arn has no Spear, and the unit's own Bow is preferred to the default Spear, which also
    // exists.
    EXPECT_EQ(look(1, 0, 8, 0), "first");  // the look of the unit's own job
    EXPECT_EQ(look(2, 0, 8, 4), "default");
    // The default look is tried for the requested job only. Normal has no Bow, and that it has one
    // for Bel's own job, Spear, doesn't help.
    EXPECT_THROW(look(2, 0, 7, 4), std::runtime_error);
    EXPECT_THROW(look(1, 0, 7, -1), std::runtime_error);
    // A unit without a row fails in the table, hence another exception than for an absent look.
    EXPECT_THROW(look(3, 0, 7, 0), std::out_of_range);

    // Feast has no Bow, so the unit's own look is used. Level 3 has to make do with the 01 sheet,
    // the one sheet listed for Arn, and the path comes without its extension.
    const auto sheet = SpritesLib::GetUnitTexture(1, 5, 7, 3);
    EXPECT_TRUE(sheet.texture);
    EXPECT_EQ(sheet.path, "TextureAtlas/Unit/Arn/Bow_01/SPR_Arn#Bow#01 Data/atlas0");
    // Bel has no event sheet, so the one of 0000 steps in. No event collection is listed, not even
    // for 0000, and so the next call throws.
    EXPECT_TRUE(SpritesLib::GetEventUnitTexture(2).texture);
    EXPECT_THROW(SpritesLib::GetEventUnitCollection(2), std::runtime_error);

    auto* const view = engine::Stage::Current().Create("view")->Add<engine::TextureView>();
    SpritesLib::SetUnitGridTexture(view, 2, 0, 8, 2);
    EXPECT_TRUE(view->texture());
    SpritesLib::SetUnitGridTexture(view, 2, 6, 8, 2);  // no such skin
    EXPECT_TRUE(view->texture());
    // The view still shows the picture of the call before, so this proves that a failed lookup
    // clears it.
    SpritesLib::SetUnitGridTexture(view, 2, 0, 7, 2);
    EXPECT_FALSE(view->texture());
}

TEST(SpritesLib, FacesMapsAndIcons) {
    // Unit 1 leads to hero 3, the hero to face 1, and that row lists the pictures A and B.
    const SampleData data = {{"Faces", "id:int\tface:texts\n1\tA|B"},
                             {"Heros", "id:int\tfaceId:int\n3\t1"},
                             {"Units", "id:int\theroId:int\n1\t3"},
                             {"BattleMaps", "id:int\tprefab:text\n1\tField"}};
    const ContentFolder content = {{"TextureAtlas/Face/A.png"},
                                   {"TextureAtlas/UI/WorldBossImage/icon_hide.png"}};
    const TestApplication app(content);
    // An index outside the list is moved to its nearest end: 7 gives the last picture and -1 the
    // first. The path is made without looking for the file, as B isn't in the folder.
    EXPECT_EQ(SpritesLib::GetFacePath(1, 7), "TextureAtlas/Face/B");
    EXPECT_EQ(SpritesLib::GetFacePath(1, -1), "TextureAtlas/Face/A");
    EXPECT_EQ(SpritesLib::GetFacePath(2), "");
    EXPECT_TRUE(SpritesLib::GetFaceTextureByUnitIdAndSkinId(1, 0));
    // An unknown skin gives no picture, and the unit's own face doesn't replace it.
    EXPECT_FALSE(SpritesLib::GetFaceTextureByUnitIdAndSkinId(1, 9));
    EXPECT_FALSE(SpritesLib::GetTexture(""));

    EXPECT_EQ(SpritesLib::GetBattleMapPath(1), "TextureAtlas/BattleMap/Field.png");
    EXPECT_EQ(SpritesLib::GetBattleMapPath(2), "");
    // Number 0 falls back to the first map. Numbers are padded to two digits and longer ones stay
    // whole, as 123 shows.
    EXPECT_EQ(SpritesLib::GetDuelBackgroundPath(0), "TextureAtlas/DuelMap/DuelMap_01");
    EXPECT_EQ(SpritesLib::GetDuelBackgroundName(123), "DuelMap_123");
    EXPECT_EQ(SpritesLib::GetGuildMarkTexture.PathOf(3), "TextureAtlas/UI/Guild/Mark/Guildmark_03");
    // The one icon in the folder is icon_hide, so false must lead to it; None has no icon even
    // with true.
    EXPECT_TRUE(SpritesLib::GetWeaknessIcon(EnumData::WeaknessType::Fire, false));
    EXPECT_FALSE(SpritesLib::GetWeaknessIcon(EnumData::WeaknessType::None, true));
}

TEST(SoundsLib, ByRowAndWeather) {
    const SampleData data = {
        {"Jobs", "id:int\tmoveSE:text\tselectSE:int\n1\tSE07\t2\n2\t\t0"},
        {"Tiles", "id:int\tSE:text\n1\tSE08\n2\t"},
        {"Towns", "id:int\tsilverPlantFunctionGroups:int\tfoodPlantFunctionGroups:int\n1\t1\t2"},
        {"TownFunctionGroups", "id:int\ticon:text\n1\tWood\n2\tFish"},
        {"Units", "id:int\tselectSE:int\n1\t9"},
        {"SoundGroups", "id:int\tsnd:ints\n1\t1\n2\t2,3"},
        {"Sounds", "id:int\tpath:texts\n1\tVoice/Hello\n2\tSE/SE12\n3\tSE/SE12"}};
    const TestApplication app;
    // Gives a null clip a name, so that silence can be compared like a sound.
    const auto name = [](const engine::AudioClipPtr& clip) { return clip ? clip->name() : "none"; };

    EXPECT_EQ(name(SoundsLib::GetMoveSoundEffect(1, 1)), "SE08");  // the sound of the ground itself
    // Tile 2 has no sound, so the job's is used; job 2 has none either, and the next call stays
    // silent.
    EXPECT_EQ(name(SoundsLib::GetMoveSoundEffect(1, 2)), "SE07");
    EXPECT_EQ(name(SoundsLib::GetMoveSoundEffect(2, 2)), "none");
    // 99 isn't a row of Towns and still gets a track, while 0 means no music.
    EXPECT_EQ(name(SoundsLib::GetTownBGM(99)), "Track24");
    EXPECT_EQ(name(SoundsLib::GetTownBGM(0)), "none");
    EXPECT_EQ(name(SoundsLib::GetConditionSoundEffect(1, true, true)), "SE_M_24");
    // The sound follows the icon of the plant's function group: group 1 is Wood, and group 2, used
    // for food, is Fish.
    EXPECT_EQ(name(SoundsLib::GetBuildingUpgradeSE(1, EnumData::TownBuildingType::SILVER_PLANT)),
              "SE_C_BlackSmith");
    EXPECT_EQ(name(SoundsLib::GetBuildingUpgradeSE(1, EnumData::TownBuildingType::FOOD_PLANT)), "SE_C_Sea");
    EXPECT_EQ(name(SoundsLib::GetWeatherSoundEffect(Zorvik::Weather::fog)), "SE_M_13");
    EXPECT_THROW(SoundsLib::GetWeatherSoundEffect(Zorvik::Weather::random), std::runtime_error);

    // The flag comes from the path and is set even when no clip is found: Voice/Hello gives none
    // but counts as a voice. The second call must set it back to false.
    bool isVoice = false;
    EXPECT_EQ(name(SoundsLib::GetResource(1, isVoice)), "none");
    EXPECT_TRUE(isVoice);
    // Group 2 holds two sounds with the same path, so the name is the same whichever is picked.
    EXPECT_EQ(name(SoundsLib::GetResource(2, isVoice)), "SE12");
    EXPECT_FALSE(isVoice);
    // The group has two sounds, so index 5 finds nothing.
    EXPECT_EQ(name(SoundsLib::GetResource(2, 5)), "none");
    // The unit points to group 9, which has no row; job 1 points to group 2.
    EXPECT_EQ(name(SoundsLib::GetUnitVoice(1, 1)), "SE12");  // the job's voice, since the unit has none
}
