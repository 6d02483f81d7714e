#include "script/show/story_scene_view.h"

#include "core/sounds_lib.h"
#include "data/permanent_data.h"
#include "data/tables/units.h"
#include "engine/log.h"
#include "script/event_scenario.h"
#include "script/show/popup_dialog.h"

COMPONENT(StorySceneView)

void StorySceneView::OnCreated() { EventScenario::instance().view = this; }

engine::Routine StorySceneView::Say(Line line) {
    const Unit* const person = PermanentData::instance().units[line.unitId];
    if (person && person->dialogSnd != 0 && line.voice != EnumData::DialogVoice::NONE)
        engine::SoundManager::PlayVoice(SoundsLib::GetResource(person->dialogSnd, ToInt(line.voice) - 1));
    return PopUpDialog::Say(std::move(line));
}

engine::RoutineOf<int> StorySceneView::Ask(Question) {
    NOT_BUILT("questions to the player");
    co_return 0;
}
engine::Routine StorySceneView::ShowTitle(Title) {
    NOT_BUILT("titles of stories");
    co_return;
}
engine::Routine StorySceneView::ShowJoining(int, EnumData::UnitJoining) {
    NOT_BUILT("heroes who join the player");
    co_return;
}
engine::Routine StorySceneView::ShowBattleTitle() {
    NOT_BUILT("titles of battles");
    co_return;
}
engine::Routine StorySceneView::ShowConditions() {
    NOT_BUILT("how a battle is won");
    co_return;
}
engine::Routine StorySceneView::ShowBattleStart() {
    NOT_BUILT("the banner at the start of a battle");
    co_return;
}
engine::Routine StorySceneView::ShowTurnLimit(int) {
    NOT_BUILT("changes of the turn limit");
    co_return;
}
