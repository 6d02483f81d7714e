// Commands of stories for sounds, texts and the important areas of a map.

#include "battle/field/map_loader.h"
#include "battle/show/battle_camera_controller.h"
#include "core/battle/coordinate_system.h"
#include "core/battle/scene_data_pipe.h"
#include "core/looks/bgm_player.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sounds_lib.h"
#include "data/tables/story.h"
#include "data/tables/tutorials.h"
#include "engine/application.h"
#include "script/commands/play_music.h"
#include "script/event_scenario.h"
#include "script/story_view.h"
#include "ui/construction.h"
#include "ui/input_state.h"
#include "ui/widgets/descript_information.h"

// ---- Sound

void EventCmd0x24::_Apply() {
    // The name must be noted before Play changes the music. Silence, or a source without a clip,
    // is noted as an empty name, which Play in turn understands as a stop.
    const engine::AudioSource* const playing = BGMPlayer::instance().playingBgm();
    m_before.Note(playing && playing->clip ? playing->clip->name() : "");
    Play(musicFileName);
}
// An empty name stops the music at once; others are looked up under "BGM/".
void EventCmd0x24::Play(const std::string& name) {
    if (name.empty())
        BGMPlayer::instance().StopImmediately();
    else
        BGMPlayer::instance().Play(SoundsLib::GetAudioClip("BGM/" + name), true);
}

namespace {

struct EventCmd0x23 final : EventCmdBase {
    COMMAND(EventCmd0x23, 308, "PlaySound", soundFileName, playCount)
    std::string soundFileName;
    int playCount = -1;  // 0: the sound repeats, 255: it stops, else it plays once
    void Do() override {
        const auto clip = SoundsLib::GetAudioClip(soundFileName);
        constexpr int stop = 255;
        // 255 must be sorted out before the call of PlaySE, which would play the sound once for
        // it. A stop needs soundFileName too, since the sound is named by its clip.
        if (playCount == stop)
            engine::SoundManager::StopSE(clip);
        else
            engine::SoundManager::PlaySE(clip, playCount == 0);
    }
};

struct EventCmd0x22 final : EventCmdBase {
    COMMAND(EventCmd0x22, 306, "PlayAni")
};

// ---- Texts

// A text in the DescriptInformation, which stays open for further ones.
struct EventCmd0x16 final : EventCmdBase {
    COMMAND(EventCmd0x16, 301, "DisplayInfo", strings, waiting, uiCameraEventOnNode)
    std::string strings;
    bool waiting = false;
    bool uiCameraEventOnNode = false;  // whether a tutorial's player can touch the screen afterwards

    // Shows the text, waits until the box reports its end, then sets the tutorial's input. An
    // empty text shows no box but still sets the input, so the command can serve for that alone.
    engine::Routine Run() override {
        if (DescriptInformation* const box = strings.empty() ? nullptr : Box()) {
            box->object().SetActive(true);
            // The box is told whether the next command is another DisplayInfo, so that it knows of
            // a text to follow; next is null if there is none.
            const EventCmdBase* const next = Seek(1);
            // Shared with the callback, which the box may hold longer than this routine lives; a
            // plain local could be gone by the time of the call.
            const auto isOver = std::make_shared<bool>(false);
            box->ShowDescription({.text = strings, .waiting = waiting, .ongoing = next && next->id() == id()},
                                 [isOver] { *isOver = true; });
            // Touches are let through while the text is up, whatever an earlier command has set;
            // the setting for afterwards follows at the end of Run.
            box->OnUpdateOnce = [] { Util::UseInputOnTutorial(true); };
            // The second test ends the wait if the box is destroyed before it could report.
            co_await engine::Until([isOver, box = engine::Ref(box)] { return *isOver || !box; });
        }
        Util::UseInputOnTutorial(uiCameraEventOnNode);
    }
    // Shows nothing and leaves the tutorial's input as it is.
    engine::Routine Skip() override { co_return; }

private:
    // Takes the box that is already on the root, and creates one only if there is none;
    // consecutive texts thus share a box.
    static DescriptInformation* Box() {
        engine::Object* const open = Util::GetUIObjectOnRoot("DescriptInformation");
        return open ? open->Get<DescriptInformation>()
                    : Util::InstantiateOnUIRoot<DescriptInformation>(
                          PrefabsLib::GetPrefab("Prefabs/UI/DescriptInformation"));
    }
};

// Ends at once without a view or while the script is fast-forwarded, so the title commands can
// await it without tests of their own.
engine::Routine ShowTitle(StoryView::Title title) {
    StoryView* const view = EventScenario::instance().view;
    if (view && !runningScript.isFastForwardProcess) co_await view->ShowTitle(title);
}

struct EventCmd0x18 final : EventCmdBase {
    COMMAND(EventCmd0x18, 302, "AccidentName", strings, place, time)
    std::string strings, place, time;
    engine::Routine Run() override {
        // A time alone shows no title.
        if (strings.empty() && place.empty()) co_return;
        // The place is kept even if ShowTitle then shows nothing; an empty one leaves the former
        // place standing.
        if (!place.empty()) runningScript.place = place;
        co_await ShowTitle(
            {.accident = strings, .place = place, .time = time.empty() ? Year() : LocalizedText(time)});
    }
    // The year of the scenario, or of the tutorial's step.
    static LocalizedText Year() {
        // A tutorial's step goes before the scenario, which is still the fallback if the step has
        // no row. With neither the text is empty.
        const SceneDataPipe& battle = TheBattle();
        const TutorialFlow* const step =
            runningScript.isTutorial ? Rows<TutorialFlow>()[battle.battlemapID] : nullptr;
        const Scenario* const scenario = Rows<Scenario>()[battle.scenarioId];
        if (step) return YearText(step->year, step->eraName, step->eraYear);
        return scenario ? YearText(scenario->year, scenario->eraName, scenario->eraYear) : LocalizedText();
    }
    // The sign of the year chooses the wording: -206 is shown as 206 BC, 184 as 184 AD, and 0 as
    // an unknown year without the era.
    static LocalizedText YearText(int year, std::string_view era, int eraYear) {
        if (year == 0) return "(연도미상)";
        if (year < 0) return {"{0} {1}년 (기원전 {2}년)", era, eraYear, -year};
        return {"{0} {1}년 (서기 {2}년)", era, eraYear, year};
    }
};

struct EventCmd0x17 final : EventCmdBase {
    COMMAND(EventCmd0x17, 303, "PlaceName", strings)
    std::string strings;
    engine::Routine Run() override {
        if (strings.empty()) co_return;
        // Set before the title, so that it is remembered during fast-forward as well.
        runningScript.place = strings;
        co_await ShowTitle({.place = strings});
    }
};

struct EventCmd0x67 final : EventCmdBase {
    COMMAND(EventCmd0x67, 304, "DisplayChapter", chapter, title)
    int chapter = 0;
    std::string title;
    // Has no test for an empty title, unlike its neighbours, so a chapter can be shown by its
    // number alone.
    engine::Routine Run() override { return ShowTitle({.chapter = chapter, .title = title}); }
};

struct EventCmd0x69 final : EventCmdBase {
    COMMAND(EventCmd0x69, 305, "DisplayInfoShort", description)
    std::string description;
    engine::Routine Run() override {
        if (!description.empty()) co_await ShowTitle({.title = description});
    }
};

// ---- Important areas

struct EventCmd0x5B final : RecordedCmd {
    COMMAND(EventCmd0x5B, 315, "ImportantArea", onceShow, addAreas, delAreas)
    struct ImportantArea {
        // Two opposite corners in any order, both part of the area: (4, 2) and (3, 5) give x 3 to
        // 4 and y 2 to 5, which is 8 tiles.
        IntVector2 startPosition, endPosition;
        PARAMETERS(startPosition, endPosition)
        std::vector<IntVector2> Tiles() const {
            std::vector<IntVector2> tiles;
            const auto [left, right] = std::minmax(startPosition.x, endPosition.x);
            const auto [top, bottom] = std::minmax(startPosition.y, endPosition.y);
            for (int y = top; y <= bottom; ++y)
                for (int x = left; x <= right; ++x) tiles.emplace_back(x, y);
            return tiles;
        }
    };
    bool onceShow = false;  // the areas are shown once, without later reminders
    std::vector<ImportantArea> addAreas, delAreas;

    void ImportXmlData(const ScriptElement& script) override {
        ReadParameters(script);
        // Either list is enough to show the newer form. The single area of an older script becomes
        // an entry of addAreas, so the methods below needn't tell the forms apart.
        if (!addAreas.empty() || !delAreas.empty()) return;
        // older scripts write a single area without an element of its own
        script.Get(addAreas.emplace_back());
        script.Read("Remind", onceShow);
    }
    // The camera shows the middle of the areas for a moment, if that tile is marked.
    engine::Routine Run() override {
        // The marks come first, because the test below looks for the middle among them.
        Do();
        const engine::Ref<BattleCameraController> camera = BattleCameraController::Main();
        const IntVector2 middle = Middle();
        // The middle of several areas can lie between them on an unmarked tile; then the camera
        // stays where it is.
        if (!camera || std::ranges::count(MapLoader::instance().destinations, middle) == 0) co_return;
        const engine::Vec2 before = camera->object().position().xy();
        camera->MoveCamera(CoordinateSystem::convertGridPosToWorldPos(middle));
        co_await EventScenario::Wait(3.5f);
        // The camera may have gone during the wait, so the reference is tested again.
        if (camera) camera->MoveCamera(before);
    }
    // Leaves out the trip of the camera.
    engine::Routine Skip() override { return RecordedCmd::Run(); }
    void _Apply() override {
        EventScenario::ImportantAreas& areas = EventScenario::instance().importantAreas;
        // Copies both states before anything below changes them; _Revert puts them back whole.
        m_before.Note({areas, MapLoader::instance().destinations});
        // The areas to remind of are replaced, not added to. A command that only deletes, or shows
        // once, leaves the former ones.
        if (!onceShow && !addAreas.empty()) {
            areas = {.remind = true};
            for (const ImportantArea& area : addAreas) areas.tiles.push_back(area.Tiles());
        }
        // Deleting comes first, so a tile in both lists ends up marked.
        Mark(delAreas, false);
        Mark(addAreas, true);
    }
    // Puts back the copies instead of undoing tile by tile, since Mark also erases marks that were
    // there before. Later commands must therefore be reverted first. The listeners are told by
    // hand because the list is assigned directly.
    void _Revert() override {
        const Before before = m_before.Take();
        EventScenario::instance().importantAreas = before.areas;
        MapLoader::instance().destinations = before.marks;
        MapLoader::instance().OnMarksChanged.Raise();
    }

private:
    IntVector2 Middle() const {
        IntVector2 sum;
        // The average of the areas' centres. For (0, 0)-(2, 2) and (4, 0)-(6, 2) the centres (1,
        // 1) and (5, 1) add up to (6, 2), and half of that is (3, 1), a tile of neither area.
        for (const ImportantArea& area : addAreas) sum += (area.startPosition + area.endPosition) / 2;
        // Without added areas there is nothing to divide by, and the sum is returned as it began.
        return addAreas.empty() ? sum : sum / static_cast<float>(addAreas.size());
    }
    static void Mark(const std::vector<ImportantArea>& areas, bool isMarked) {
        MapLoader& map = MapLoader::instance();
        // Tiles are erased even when they are about to be marked, so marking an area again doesn't
        // list its tiles twice. Erasing by value also removes the doubles that overlapping areas
        // of one command leave.
        for (const ImportantArea& area : areas)
            for (const IntVector2 tile : area.Tiles()) std::erase(map.destinations, tile);
        map.OnMarksChanged.Raise();  // areas that were marked before blink anew
        if (!isMarked) return;
        for (const ImportantArea& area : areas)
            std::ranges::copy(area.Tiles(), std::back_inserter(map.destinations));
        map.OnMarksChanged.Raise();
    }
    struct Before {
        EventScenario::ImportantAreas areas = {};
        std::vector<IntVector2> marks = {};
    };
    RunMemory<Before> m_before;
};

}  // namespace
