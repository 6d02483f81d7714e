// A duel of two heroes, acted out on a stage of its own over a story's battle. The story's script leads it:
//
//     DuelManager& duel = DuelManager::instance();
//     co_await duel.StartRoutine(duel.Start(own, enemy));
//     co_await duel.StartRoutine(duel.Attack(EnumData::DuelAttack1::hitD, true, false));
//     co_await duel.StartRoutine(duel.End());
//
// The manager goes with the duel, and the battle is seen again.
#pragma once

#include "core/singleton.h"
#include "engine/device/sound.h"
#include "modes/duel/duel_hero.h"
#include "script/story_view.h"

class PopUpDialog;

class DuelManager : public SceneSingleton<DuelManager> {
public:
    struct Fighter {
        engine::Ref<UnitData> unit;
        int kingdom = -1;  // shown in place of the hero's own
        engine::Ref<DuelHero> hero = {};
        engine::Ref<PopUpDialog> words = {};
    };
    using Line = StoryView::Line;

    static void Describe(engine::ComponentClass&) {}
    static bool duelStarted() { return hasInstance() && instance().m_stage; }
    static inline bool isStepwise = false, mayStep = false;  // developers look at a story's duel step by step

    // The stage and its music are those of the ground on which the enemy stands.
    engine::Routine Start(Fighter own, Fighter enemy);
    engine::Routine Appear(bool isOurUnit, EnumData::DuelAction action, Line line);
    engine::Routine ShowStartLabel();
    engine::Routine Act(bool isOurUnit, EnumData::DuelAction action);
    engine::Routine Say(bool isOurUnit, Line line, float secondsAfter = 0);
    engine::Routine Attack(EnumData::DuelAttack1 attack, bool isOurUnit, bool isCritical);
    engine::Routine Attack(EnumData::DuelAttack2 attack, bool isOurUnit, bool isFail);
    engine::Routine Die(bool isEnemyUnit);
    void Dress(const UnitData& unit);  // shows the player's changed look
    engine::Routine End();

    void OnDestroyed() override;

private:
    Fighter& Side(bool isOurUnit) { return isOurUnit ? m_own : m_enemy; }
    UnitLook LookOf(const Fighter& fighter) const;
    engine::Routine Speak(bool isOurUnit, Line line);  // ends when the player has read the line
    void OpenStage();
    void PlaceHeroes();
    engine::Routine ShowCard();
    void ShowLandscape(int duelMap);
    void ShowWeather();

    Fighter m_own, m_enemy;
    engine::Ref<engine::Object> m_stage;
    engine::Ref<engine::Component> m_battleCamera;
    std::vector<engine::Ref<engine::Object>> m_hidden;  // the battle's objects, hidden while the duel is seen
    engine::AudioClipPtr m_battleMusic;
};
