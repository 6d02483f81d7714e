/*
 * Puts on the screen what a story has to show: spoken lines, questions, titles and panels. Each
 * method hands back a routine that ends when its piece is over, so a script that awaits them shows
 * one after the other. Titles go after a fixed time. Questions and panels wait for the player, but
 * may go on without a tap when play is automatic. Windows are held through references that are
 * tested again after each wait, since a tap or a change of scene may have removed them meanwhile.
 */
#include "script/show/story_scene_view.h"

#include "core/battle/running_battle.h"
#include "core/battle/running_script.h"
#include "core/battle/scene_data_pipe.h"
#include "core/client_const.h"
#include "core/loaded_scene_check_util.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sounds_lib.h"
#include "core/looks/sprites_lib.h"
#include "data/tables/arena.h"
#include "data/tables/battle_maps.h"
#include "data/tables/units.h"
#include "engine/application.h"
#include "engine/objects/tween.h"
#include "engine/widgets/grid.h"
#include "engine/widgets/panel.h"
#include "modes/instances/instance_run.h"
#include "player/contests/user_arenas.h"
#include "player/my_user_data.h"
#include "player/units/user_units.h"
#include "pvp/world_battle_title.h"
#include "script/event_scenario.h"
#include "script/show/popup_dialog.h"
#include "social/missions/panel_mission_info.h"
#include "ui/construction.h"
#include "ui/popups/get_unit_popup.h"
#include "ui/popups/panel_popup_center_text.h"
#include "ui/widget_util.h"

COMPONENT(StorySceneView)

using EnumData::UnitJoining;
using ObjectRef = engine::Ref<engine::Object>;

// The script reaches the view through this pointer, so the view created last is the one it uses.
void StorySceneView::OnCreated() { EventScenario::instance().view = this; }

static engine::Routine FadeAway(ObjectRef object, float seconds) {
    if (!object) co_return;
    engine::Tween::AlphaTo(*object, 0, {.time = seconds, .ignoreTimeScale = true});
    // Real time matches a fade that ignores the time scale; otherwise a changed game speed would
    // remove the object too early or too late.
    co_await engine::RealSeconds(seconds);
    if (object) object->Destroy();
}

// ---- Lines and questions

engine::Routine StorySceneView::Say(Line line) {
    // This is no coroutine itself: the voice starts with the call, and only the window waits to be
    // awaited. The numbers of the voices start one above those of the clips, so voice 1 plays clip
    // 0.
    const Unit* const person = Rows<Unit>()[line.unitId];
    if (line.speaker && person && person->dialogSnd != 0 && line.voice != EnumData::DialogVoice::NONE)
        engine::SoundManager::PlayVoice(SoundsLib::GetResource(person->dialogSnd, ToInt(line.voice) - 1));
    return PopUpDialog::Say(std::move(line));
}

engine::RoutineOf<int> StorySceneView::Ask(Question question) {
    const ObjectRef window = Util::InstantiateOnUIRoot(PrefabsLib::popUpSelectWindow());
    engine::Object* const list = window ? window->Find("Choices") : nullptr;
    // With nothing to choose from, the answer is 0, the same as for the first choice.
    if (!list || question.choices.empty()) co_return 0;
    Util::SetObjectVisible(window->Find("QBg"), !question.text.empty());
    Util::SetUILabel(window->Find("QBg/Question"), question.text);
    Util::SetUITexture(window->Find("Face"), SpritesLib::GetFaceTextureByFaceId(question.faceId));

    // The click handlers share this value and may outlive the routine, so it can't be a plain
    // local variable.
    const auto chosen = std::make_shared<std::optional<int>>();
    for (int i = 0; i < static_cast<int>(question.choices.size()); ++i) {
        engine::Object* const row = Util::InstantiateOn(PrefabsLib::GetPrefab("Prefabs/UI/Row"), list);
        // The choice whose index is in before turns grey but can still be taken.
        const engine::Color color = i == question.before ? engine::Color{0.5f, 0.5f, 0.5f} : engine::Color();
        Util::SetUILabel(row->Find("Label"), color, {"{0}", question.choices[i]});
        // Only the first tap counts, also while the window is fading away.
        Util::SetButtonClick(row, [chosen, i] {
            if (!*chosen) *chosen = i;
        });
    }
    list->Get<engine::Grid>()->Reposition();
    // While the game plays one battle after the other, the first choice is taken after a moment.
    const double& now = engine::Application::instance().time().sinceStart;
    constexpr double readingTime = ClientConst::watingTimeOnAutoprocess;
    // The clock is captured by reference so that each check sees the present time; end is a copy
    // fixed at the start. A window that has vanished ends the wait too, as nobody could answer any
    // more.
    co_await engine::Until([=, &now, end = now + readingTime] {
        return *chosen || !window || (now >= end && InstanceRun::IsOn());
    });
    co_await FadeAway(window, 0.1f);
    // Read after the fade, so a tap in that last moment still counts if there was no answer
    // before. Without one the result is 0.
    co_return chosen->value_or(0);
}

// ---- Titles, which go by themselves

static engine::Routine ShowBanner(const engine::Object* prefab, LocalizedText above, LocalizedText title,
                                  LocalizedText below, float seconds) {
    const ObjectRef banner = Util::InstantiateOnUIRoot(prefab);
    if (!banner) co_return;
    Util::SetUILabel(banner->Find("Above"), std::move(above));
    // An empty title leaves the prefab's own label alone, which the banner for the start of a
    // battle relies on. The labels above and below are set even if empty.
    if (!title.IsEmpty()) Util::SetUILabel(banner->Find("Title"), std::move(title));
    Util::SetUILabel(banner->Find("Below"), std::move(below));
    co_await engine::RealSeconds(seconds);
    co_await FadeAway(banner, 0.3f);
}

static engine::Routine ShowChapter(int chapter, LocalizedText title) {
    const ObjectRef card = Util::InstantiateOnUIRoot(PrefabsLib::battleTitle());
    if (!card) co_return;
    Util::SetUILabel(card->Find("Above"), {"제 {0} 장", chapter});
    Util::SetUILabel(card->Find("Title"), std::move(title));
    Util::SetUILabel(card->Find("Below"), {});
    // Set before the fade starts, so the card grows out of nothing instead of flashing up first.
    if (auto* const panel = card->Get<engine::Panel>()) panel->alpha = 0;
    engine::Tween::AlphaTo(*card, 1, {.time = 1});
    // The second of fading in is part of these four, which leaves about three in full view.
    co_await EventScenario::Wait(4);
    if (card) engine::Tween::AlphaTo(*card, 0, {.time = 1});
    co_await EventScenario::Wait(1);
    if (card) card->Destroy();
}

// The first filled field decides: chapter, then title, then accident. With an accident that is the
// headline, with the time above and the place below; without one the place moves up to be the
// headline.
engine::Routine StorySceneView::ShowTitle(Title title) {
    const engine::Object* const prefab = PrefabsLib::battleTitle();
    if (title.chapter > 0) return ShowChapter(title.chapter, title.title);
    if (!title.title.empty()) return ShowBanner(prefab, {}, title.title, {}, 2);
    if (title.accident.empty()) return ShowBanner(prefab, title.time, title.place, {}, 2);
    return ShowBanner(prefab, title.time, title.accident, title.place, 2);
}

engine::Routine StorySceneView::ShowBattleTitle() {
    using enum EnumData::BattleMode;
    static constexpr std::array withTitle{Scenario,  Instance, ThousandBattle, Raid,
                                          WorldBoss, Relation, Arena};
    const SceneDataPipe& battle = TheBattle();
    if (!LoadedSceneCheckUtil::isBattleState()) co_return;
    const BattleMap* const map = Rows<BattleMap>()[battle.battlemapID];
    const auto run = Mine().userArenas->GetCurrentArenaLevel();
    // In arena mode the stage's name takes the place of the map's title, provided that a run is
    // going on.
    const ArenaStage* const stage = run && battle.isArenaMode() ? run->GetStagePd() : nullptr;
    // Comes before the check of the map and the mode, so a mode can have this title, the plain
    // banner, both or neither.
    if (WorldBattleTitle::IsFor(battle.battleMode())) co_await WorldBattleTitle::Show(battle.battleMode());
    if (!map || std::ranges::find(withTitle, battle.battleMode()) == withTitle.end()) co_return;
    co_await ShowBanner(PrefabsLib::battleTitle(), {}, stage ? stage->name : map->mapTitle, {}, 2);
}

engine::Routine StorySceneView::ShowBattleStart() {
    return ShowBanner(PrefabsLib::battleStart(), {}, {}, {}, 1);
}

// The new limit is read from the running battle, so it has to be changed before this call, and the
// caller passes the old one. From 5 to 3 the new number is red; a number that isn't lower is blue.
engine::Routine StorySceneView::ShowTurnLimit(int before) {
    const int now = runningBattle.turnLimitation();
    PanelPopupCenterText::ShowCenterMiddle(
        {"남은 턴 수 변경\n {0} → {1}{2}", before, now < before ? "[ff0000]" : "[0078ff]", now}, 1);
    co_await engine::Seconds(1);
}

// ---- Panels that the player reads and closes

// Waits until the player closes the panel. After so many seconds it also goes without a tap, if goesByItself
// allows that.
static engine::Routine WaitUntilRead(ObjectRef panel, float seconds, std::function<bool()> goesByItself) {
    const double& now = engine::Application::instance().time().sinceStart;
    const double end = now + seconds;
    // A panel that was destroyed or hidden counts as read, and fast forward ends the wait at once.
    // The function is asked only after the time is up and then on each check, so a switch to
    // automatic play during the wait still works.
    co_await engine::Until([=, &now] {
        return !panel || !panel->IsActive() || runningScript.isFastForwardProcess ||
               (now >= end && goesByItself());
    });
    // Still there if it was only hidden, or if the wait ended without a tap.
    if (panel) panel->Destroy();
    engine::SoundManager::PlaySE(SoundsLib::m_audioclip_popupOff());
}

engine::Routine StorySceneView::ShowConditions() {
    PanelMissionInfo* const panel = PanelMissionInfo::Show();
    if (!panel) co_return;
    co_await WaitUntilRead(&panel->object(), 3, [] {
        const SceneDataPipe& battle = TheBattle();
        // Several reasons let the panel go after its three seconds: the panel's own rule, a battle
        // with other players, or an automatic run of instances.
        return PanelMissionInfo::ClosesByItself() || battle.isMultiplayMode() ||
               battle.autoInstanceProcessType != EnumData::AutoInstanceType::Normal;
    });
}

static engine::Object* Introduce(int unitId) {
    const Unit* const unit = Rows<Unit>()[unitId];
    const Hero* const hero = unit ? Rows<Hero>()[unit->heroId] : nullptr;
    engine::Object* const panel = unit ? Util::InstantiateOnUIRoot(PrefabsLib::unitIndroduction()) : nullptr;
    if (!panel) return nullptr;
    // A tap destroys the panel, and that is what WaitUntilRead notices. The handler is set before
    // the hero is looked at, so a panel without a hero's data can be closed as well.
    Util::SetButtonClick(panel, {panel, &engine::Object::Destroy});
    if (!hero) return panel;
    Util::SetUITexture(panel->Find("face"), SpritesLib::GetFaceTextureByFaceId(hero->faceId));
    Util::SetUILabel(panel->Find("face/NameBg/LabelName"),
                     {"{0} {1}", LocalizedText(unit->name).Build(), LocalizedText(unit->name2).Build()});
    Util::SetUILabel(panel->Find("ExBg/Label"), hero->desc);
    return panel;
}

engine::Routine StorySceneView::ShowJoining(int unitId, UnitJoining joining, bool goesByItself) {
    ObjectRef panel;
    if (joining == UnitJoining::JOIN) {
        panel = Introduce(unitId);
    } else if (Mine().units->GetSrlFromID(unitId) != 0) {
        auto* const popup = Util::InstantiateOnUIRoot<GetUnitPopup>(
            joining == UnitJoining::DEMISE ? PrefabsLib::deadUnit() : PrefabsLib::ResurrectionUnit());
        if (popup) {
            popup->Reset();
            popup->AddUnitFromMine(unitId);
            popup->Show();
            panel = &popup->object();
        }
    }
    // The caller's wish is fixed at the start, while isAuto is asked anew once the seven seconds
    // are over.
    if (panel) co_await WaitUntilRead(panel, 7, [=] { return goesByItself || runningScript.isAuto(); });
}
