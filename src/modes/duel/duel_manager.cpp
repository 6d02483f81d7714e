/*
 * Stages a duel in place of the battle's picture. Start hides the battle's view, builds the stage
 * with both heroes, changes the music and shows the card; the methods for words and blows need the
 * heroes it creates. They are coroutines to be waited for in turn, and they decide nothing: who
 * strikes and how it ends is passed in. End brings back the music and destroys the object, upon
 * which OnDestroyed restores the battle's view.
 */
#include "modes/duel/duel_manager.h"

#include "battle/field/geo_man.h"
#include "battle/units/unit_data.h"
#include "core/battle/running_battle.h"
#include "core/looks/bgm_player.h"
#include "core/looks/common_sounds.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sounds_lib.h"
#include "core/looks/sprites_lib.h"
#include "data/tables/tiles.h"
#include "data/tables/units.h"
#include "engine/drawing/camera.h"
#include "engine/drawing/sprite_renderer.h"
#include "engine/objects/stage.h"
#include "modes/duel/duel_intro.h"
#include "script/show/popup_dialog.h"
#include "ui/overlay.h"

COMPONENT(DuelManager)

using engine::Seconds;
using EnumData::DuelAction;
using EnumData::DuelAttack1;
using EnumData::DuelAttack2;

// ---- The stage

void DuelManager::OpenStage() {
    // The camera is remembered before it is switched off, so that OnDestroyed can switch on the
    // same one.
    m_battleCamera = engine::Camera::Main();
    if (m_battleCamera) m_battleCamera->SetEnabled(false);
    engine::Camera* const widgets = Util::GetUICamera();
    for (engine::Object* const seen :
         {widgets ? &widgets->object() : nullptr, engine::Stage::Current().Find("MiniMapCamera_Btn")}) {
        if (!seen) continue;
        seen->SetActive(false);
        // Only objects that were found and hidden are listed, and OnDestroyed shows just these
        // again.
        m_hidden.emplace_back(seen);
    }
    m_stage = Util::InstantiateOn(PrefabsLib::duelStage(), nullptr);
}

// The view is restored here and not in End, so it also returns when the object is destroyed in
// another way. The battle's objects may be gone by then, hence the tests.
void DuelManager::OnDestroyed() {
    if (m_stage) m_stage->Destroy();
    if (m_battleCamera) m_battleCamera->SetEnabled(true);
    for (const auto& object : m_hidden)
        if (object) object->SetActive(true);
}

// Only the player's hero can wear another hero's look, or another skin.
UnitLook DuelManager::LookOf(const Fighter& fighter) const {
    UnitLook look = fighter.unit->look();
    // The enemy is recognised by address, so this needs m_enemy itself; a copy of it would keep
    // its look.
    if (&fighter == &m_enemy) look.lookUnitId = look.skinId = 0;
    return look;
}

void DuelManager::PlaceHeroes() {
    const auto place = [this](Fighter& fighter, const char* name, IntVector2 cell,
                              DuelHero::Direction direction) {
        UnitLook look = LookOf(fighter);
        look.faceDirection = direction;
        fighter.hero = engine::Stage::Current().Create(name, m_stage)->Add<DuelHero>();
        fighter.hero->Enter(look, (&fighter == &m_own ? m_enemy : m_own).unit->look(), cell);
    };
    // Both stand in row 12, six cells apart and face to face.
    place(m_own, "Own", {13, 12}, Zorvik::UnitDirection::left);
    place(m_enemy, "Enemy", {7, 12}, Zorvik::UnitDirection::right);
}

void DuelManager::Dress(const UnitData& unit) {
    // The unit is compared by address; one that isn't the player's fighter changes nothing.
    if (m_own.unit == &unit && m_own.hero) m_own.hero->Dress(unit.look().lookUnitId);
}

void DuelManager::ShowWeather() {
    static constexpr std::pair<Zorvik::Weather, const char*> names[] = {
        {Zorvik::Weather::serenity, "Sun"},    {Zorvik::Weather::cloud, "Cloud"},
        {Zorvik::Weather::rain, "Rain"},       {Zorvik::Weather::snow, "Snow"},
        {Zorvik::Weather::storm, "RainStorm"}, {Zorvik::Weather::fog, "Fog"}};
    // A weather that isn't in the table shows nothing.
    for (const auto& [weather, name] : names)
        if (weather == runningBattle.weather)
            Util::InstantiateOn(PrefabsLib::GetDuelWeather(name), m_stage, {.preserveLocalPosition = true});
}

engine::Routine DuelManager::Start(Fighter own, Fighter enemy) {
    // A stage that exists means that a duel is already running; a second Start leaves it as it is.
    if (!own.unit || !enemy.unit || m_stage) co_return;
    m_own = std::move(own);
    m_enemy = std::move(enemy);
    OpenStage();
    if (!m_stage) co_return;
    // Needs both the fighters and the stage, since the heroes are created under the stage.
    PlaceHeroes();

    // The ground under the enemy decides both the music and the landscape. Without a row for it
    // the battle's music plays on.
    const Tile* const ground = Rows<Tile>()[GeoMan::instance().GetTileByGridPos(m_enemy.unit->gridPos())];
    BGMPlayer& music = BGMPlayer::instance();
    // Noted before the duel's music replaces it, for End to play again.
    if (music.playingBgm()) m_battleMusic = music.playingBgm()->clip;
    bool isVoice = false;
    if (ground) music.Play(SoundsLib::GetResource(ground->duelBGM, isVoice), true);
    if (ground) ShowLandscape(ground->duelMap);

    co_await ShowCard();
}

// The landscape covers screens of every shape.
void DuelManager::ShowLandscape(int duelMap) {
    const engine::Object* const map = m_stage->Find("DuelMap");
    const auto* const camera = m_stage->GetInChildren<engine::Camera>();
    auto* const picture = map ? map->Get<engine::SpriteRenderer>() : nullptr;
    if (!picture || !camera) return;
    picture->SetSprite(SpritesLib::GetSprite(SpritesLib::GetDuelBackgroundPath(duelMap)));
    const engine::Vec2 size = picture->Bounds().size(), view = camera->View().size();
    // One factor for both sides keeps the picture's shape, and the larger ratio covers the whole
    // view. A picture of 12.8 by 7.2 in a view of 16 by 7.2 grows by 1.25 to 16 by 9. The factor
    // is at least 1, so it never shrinks.
    if (size.x > 0 && size.y > 0)
        picture->stretchedSize = size * std::max({1.0f, view.x / size.x, view.y / size.y});
}

// The card with both names is shown first; then the stage opens through black.
engine::Routine DuelManager::ShowCard() {
    // With the card the whole takes 4.49 + 0.7 + 0.5 = 5.69 seconds. Without an overlay the waits
    // stay the same.
    constexpr float fadeTime = 0.5f, blackTime = 0.2f;
    const engine::Ref card = Util::InstantiateOn<DuelIntroSceneController>(
        PrefabsLib::m_duelStartScene(), m_stage->Find("DuelUI"), {.preserveLocalPosition = true});
    if (card) {
        card->Show(*m_own.unit, m_own.kingdom, *m_enemy.unit, m_enemy.kingdom);
        co_await Seconds(4.49f);
    }
    Overlay* const overlay = Overlay::instance();
    if (overlay) overlay->FadeOut(fadeTime);
    co_await Seconds(fadeTime + blackTime);
    // The card is removed and the weather added around the start of the fade-in, while the black
    // still covers the change.
    if (card) card->object().DestroyNow();
    if (overlay) overlay->FadeIn(fadeTime);
    ShowWeather();
    co_await Seconds(fadeTime);
}

engine::Routine DuelManager::ShowStartLabel() {
    // The dialogs hide by themselves while the label is already showing.
    for (Fighter* const fighter : {&m_enemy, &m_own})
        if (fighter->words) fighter->words->StartRoutine(fighter->words->Hide());
    const engine::Ref label = Util::InstantiateOn(PrefabsLib::m_duelStartBattleLabel(),
                                                  m_stage->Find("DuelUI"), {.preserveLocalPosition = true});
    co_await Seconds(1.4f);
    // The label can have gone with the stage during the wait, so the Ref is tested.
    if (label) label->Destroy();
}

engine::Routine DuelManager::End() {
    co_await Seconds(2);
    // If no music was playing when the duel began, the duel's music is stopped instead.
    if (m_battleMusic)
        BGMPlayer::instance().Play(m_battleMusic, true);
    else if (BGMPlayer::HasInstance())
        BGMPlayer::instance().StopImmediately();
    // Must stay last, since it destroys the manager's own object.
    object().Destroy();
}

// ---- The heroes

engine::Routine DuelManager::Appear(bool isOurUnit, DuelAction action, Line line) {
    DuelHero& hero = *Side(isOurUnit).hero;
    // Runs beside the flashes. Fade pauses for 0.5 seconds, so the hero becomes visible between
    // about 0.5 and 0.6 seconds, while the second flash, from 0.2 to 1.2, is dying down.
    hero.StartRoutine(hero.Fade(0, 1, 0.1f));
    co_await Seconds(0.1f);
    co_await hero.Flash(0.1f, true);
    co_await hero.Flash(1, false);
    co_await Seconds(1);
    // With 0 seconds a pose is merely set, and the line follows 0.2 seconds later.
    co_await hero.Act(action, 0);
    co_await Seconds(0.2f);
    co_await Speak(isOurUnit, std::move(line));
}

engine::Routine DuelManager::Act(bool isOurUnit, DuelAction action) {
    return Side(isOurUnit).hero->Act(action, 0.1f);
}

engine::Routine DuelManager::Die(bool isEnemyUnit) {
    // The flag means the enemy here, the reverse of isOurUnit in the other methods, so it is
    // negated for Side.
    Side(!isEnemyUnit).hero->Fall();
    co_await Seconds(3);
}

// The dialog is created with a fighter's first line and used again for later ones. The routine
// ends when the dialog's own Speak has ended.
engine::Routine DuelManager::Speak(bool isOurUnit, Line line) {
    Fighter& speaker = Side(isOurUnit);
    if (!speaker.words)
        speaker.words = Util::InstantiateOn<PopUpDialog>(
            isOurUnit ? PrefabsLib::popUpDialogWindowRight() : PrefabsLib::popUpDialogWindowLeft(),
            m_stage->Find("DuelUI"), {.preserveLocalPosition = true});
    if (!speaker.words) co_return;
    if (engine::Object* const box = speaker.words->object().Find("Window"))
        box->SetLocalPosition({0, isOurUnit ? -252.f : 252.f, 0});
    // The speaker stays the real unit, while the unit and face shown follow the look. A skin
    // counts only without a borrowed look.
    line.speaker = speaker.unit;
    const UnitLook look = LookOf(speaker);
    const bool isDisguised = look.lookUnitId > 0;
    line.unitId = isDisguised ? look.lookUnitId : look.unitId;
    line.faceId = isDisguised ? PermanentDataUtil::GetFaceIdFromUnitId(look.lookUnitId)
                              : PermanentDataUtil::GetFaceIdFromUnitIdAndSkinId(look.unitId, look.skinId);
    co_await speaker.words->StartRoutine(speaker.words->Speak(std::move(line)));
}

// The other hero's words stay until this line was read.
engine::Routine DuelManager::Say(bool isOurUnit, Line line, float secondsAfter) {
    // In an exchange the first hero's words stay through the answer and the pause after it; then
    // they are hidden, and the answer itself remains.
    co_await Speak(isOurUnit, std::move(line));
    co_await Seconds(secondsAfter);
    if (const Fighter& other = Side(!isOurUnit); other.words)
        co_await other.words->StartRoutine(other.words->Hide());
}

// ---- Blows

static void PlayBlow(const SoundsLib::Clip& clip) { CommonSounds::PlayVaried(clip()); }

// Shows a single blow with a known outcome. The attacker's clip runs on its own, so that the
// defender can react in the middle of it: after 0.4 seconds, or 0.7 for a critical blow.
engine::Routine DuelManager::Attack(DuelAttack1 attack, bool isOurUnit, bool isCritical) {
    DuelHero &attacker = *Side(isOurUnit).hero, &defender = *Side(!isOurUnit).hero;
    PlayBlow(isCritical ? SoundsLib::m_audioclip_critical_atk : SoundsLib::m_audioclip_atk);
    attacker.StartRoutine(attacker.Act(DuelAction::attackD, 0));
    if (isCritical) attacker.StartRoutine(attacker.Flash(0.3f, true));
    co_await Seconds(isCritical ? 0.7f : 0.4f);

    // Taken before the defender moves or turns.
    const IntVector2 back = -defender.ahead();
    constexpr int far = 3;
    // The sounds of success belong to hitD alone; a defended blow sounds like a missed one,
    // critical or not.
    PlayBlow(attack != DuelAttack1::hitD ? SoundsLib::m_audioclip_normal_atk_miss
             : isCritical                ? SoundsLib::m_audioclip_critical_atk_success
                                         : SoundsLib::m_audioclip_normal_atk_success);
    switch (attack) {
        case DuelAttack1::hitD:
            defender.StartRoutine(defender.Act(DuelAction::hurtD, 0));
            break;
        case DuelAttack1::defendD:
            defender.StartRoutine(defender.Act(DuelAction::defendD, 0.1f));
            break;
        case DuelAttack1::chargeD:
            defender.StartRoutine(defender.Act(DuelAction::defendD, 0));
            defender.RaiseDust();
            // Returns straight after the slide, without the short pause that ends the other
            // outcomes.
            co_return co_await defender.Slide(back * far, 0.2f);
        case DuelAttack1::backD:
            // The defender dodges without a change of pose.
            co_await defender.Slide(back * far, 0.05f);
            break;
        case DuelAttack1::missD:  // the struck hero vanishes, and appears behind the blow
            co_await defender.Vanish(0.08f);
            co_await defender.Slide(defender.ahead() * 2 * far, 0.01f);
            co_await Seconds(0.2f);
            break;
        default:
            break;
    }
    co_await Seconds(0.05f);
}

// Shows the blows of the second kind: a dash by both heroes, a blow on the spot or a blow while
// running. Other values end at once and show nothing.
engine::Routine DuelManager::Attack(DuelAttack2 attack, bool isOurUnit, bool isFail) {
    DuelHero &attacker = *Side(isOurUnit).hero, &defender = *Side(!isOurUnit).hero;
    if (attack == DuelAttack2::dashD) {  // both heroes run past each other
        const engine::Ref lines = Util::InstantiateOn(
            PrefabsLib::GetDuelDashAttackEffect(), m_stage->Find("DuelUI"), {.preserveLocalPosition = true});
        PlayBlow(SoundsLib::m_audioclip_critical_atk);
        constexpr int farthest = 10;
        // One slide is started and the other waited for, so both run together; the handle is then
        // waited for so that neither is cut short. From columns 13 and 7 the heroes reach 3 and
        // 17, and Slide stops them at the edge if there is less room. They don't turn, so they end
        // back to back.
        const engine::RoutineHandle other =
            defender.StartRoutine(defender.Slide(defender.ahead() * farthest, 0.1f));
        co_await attacker.Slide(attacker.ahead() * farthest, 0.1f);
        co_await other;
        co_await Seconds(0.1f);
        if (lines) lines->Destroy();
        co_return;
    }
    if (attack != DuelAttack2::attack2D && attack != DuelAttack2::movingAtkD) co_return;
    PlayBlow(SoundsLib::m_audioclip_atk);
    attacker.StartRoutine(attacker.Act(DuelAction::attackD, 0));
    co_await Seconds(0.4f);
    PlayBlow(isFail ? SoundsLib::m_audioclip_normal_atk_miss : SoundsLib::m_audioclip_normal_atk_success);
    // A failed blow is blocked, not dodged.
    defender.StartRoutine(defender.Act(isFail ? DuelAction::defendD : DuelAction::hurtD, 0));
    if (attack == DuelAttack2::movingAtkD) {
        co_await attacker.Slide(attacker.ahead() * 6, 0.05f);
        co_await Seconds(0.25f);
    } else if (defender.cell().x != 0) {
        const IntVector2 back = -defender.ahead();
        co_await attacker.Slide(attacker.ahead(), 0);
        co_await defender.Slide(back, 0);
    }
    co_await Seconds(0.05f);
}
