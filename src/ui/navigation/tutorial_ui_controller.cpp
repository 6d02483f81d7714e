/*
 * Matches rows of the tutorial table to objects of the loaded scene and gives those objects a
 * UITutorial, which carries the rows out. Objects are reached by a sweep under the UI root at a
 * scene step, or singly through CheckUITutorial, and both paths end in Attach. Attach records each
 * mark in a shared list, which RefreshUI walks and another scene step empties.
 */
#include "ui/navigation/tutorial_ui_controller.h"

#include "core/client_const.h"
#include "core/loaded_scene_check_util.h"
#include "core/zorvik_load_indicator.h"
#include "data/derived.h"
#include "data/tables/tutorials.h"
#include "engine/application.h"
#include "engine/device/preferences.h"
#include "net/http_request.h"
#include "player/missions/user_save_flags.h"
#include "player/my_user_data.h"
#include "ui/construction.h"
#include "ui/navigation/ui_tutorial.h"

namespace {

// The rows of each scene, by the name of the object that they are about. The index keeps long lists fast:
// hundreds of objects are created for them, and hardly any has a row.
struct Index {
    std::unordered_set<engine::Name> parents{"UI Root", "Towns", "Instances"};
    std::unordered_map<engine::Name, std::unordered_map<engine::Name, std::vector<const TutorialUI*>>> rows;
};
Derived rowsByObject([] {
    Index index;
    for (const TutorialUI& row : Rows<TutorialUI>()) {
        index.parents.insert(row.head);
        if (row.useFlag == 0) continue;
        for (const Text scene : row.scene) {
            if (scene.empty()) continue;
            // A row is filed under its head and its mid, and the count keeps it from being listed
            // twice when both are the same. Scenes are lowercased here as in RowsOfScene, or
            // lookups would miss.
            for (const Text name : {row.head, row.mid}) {
                auto& rows = index.rows[text::ToLower(scene)][name];
                if (!name.empty() && !std::ranges::count(rows, &row)) rows.push_back(&row);
            }
        }
    }
    return index;
});

std::vector<engine::Ref<UITutorial>> marks;  // the marks of this scene

// This is asked only before a row is attached; a mark that already has the row keeps it.
bool IsOver(const TutorialUI& row) {
    return row.onlyTutorial == 1 && TutorialUIController::DidFinishTutorial();
}

void Attach(engine::Object* object, const TutorialUI& row) {
    if (object && !row.tail.empty()) object = object->Find(row.tail);
    if (!object) return;
    UITutorial* const mark = object->GetOrAdd<UITutorial>();
    mark->AddRow(row);
    if (std::ranges::none_of(marks, [=](const auto& each) { return each == mark; })) marks.push_back(mark);
    // An active object may have been enabled before it got this row, so the row is applied now. An
    // inactive one applies it in OnEnabled.
    if (object->IsActive()) mark->CheckOnEnable();
}

// Scene names in the tables differ from the real ones in their case.
auto RowsOfScene() { return rowsByObject->rows.find(text::ToLower(LoadedSceneCheckUtil::currentScene())); }

void CollectUI() {
    engine::Object* const root = Util::GetUIRoot();
    const auto scene = RowsOfScene();
    if (!root || !Mine().online || scene == rowsByObject->rows.end()) return;
    for (const TutorialUI& row : Rows<TutorialUI>()) {
        const auto ofHead = scene->second.find(row.head);
        // Rows are compared by address, so the index must point into the same table that this loop
        // walks. The test drops rows of other scenes, rows with useFlag 0 and rows without a head.
        if (ofHead != scene->second.end() && std::ranges::count(ofHead->second, &row) && !IsOver(row))
            Attach(root->Find(row.head), row);
    }
}

const bool marksScenes = Steps<SceneStep>::Fill(SceneStep::clearTutorialMarks, [] { marks.clear(); }) &&
                         Steps<SceneStep>::Fill(SceneStep::collectTutorialMarks, [] { CollectUI(); });

constexpr const char* skipTutorialKey = "skipTutorial";
constexpr const char* skipTutorialBattleKey = "skipTutorialBattle";

void Save(int flagId, int value) {
    HttpRequest::Send("/saveflag/save", {{"flagID", flagId}, {"saveValue", value}});
}

}  // namespace

void TutorialUIController::CheckUITutorial(engine::Object& target) {
    const engine::Object* const parent = target.parent();
    if (!parent || !rowsByObject->parents.contains(parent->name()) || !MyUserData::hasInstance() ||
        !Mine().online)
        return;
    const auto scene = RowsOfScene();
    if (scene == rowsByObject->rows.end()) return;
    const auto rows = scene->second.find(target.name());
    if (rows == scene->second.end()) return;
    for (const TutorialUI* const row : rows->second) {
        // With head "A" and mid "B", an object "B" passes by its own name, but an object "A"
        // passes only if its parent is called "A" too. With an empty mid, the head's name is
        // enough.
        const bool isAboutIt = row->mid.empty() || row->mid == target.name() || row->head == parent->name();
        if (isAboutIt && !IsOver(*row)) Attach(&target, *row);
    }
}

void TutorialUIController::RefreshUI() {
    std::erase_if(marks, [](const auto& mark) { return !mark; });
    // Walks a copy, newest mark first, because a refresh can activate objects and so change the
    // list. The second null check covers marks that go away during the loop.
    for (const engine::Ref<UITutorial>& mark : std::vector(marks.rbegin(), marks.rend()))
        if (mark) mark->Refresh();
}

bool TutorialUIController::WillHidePopup(const engine::Object& popup) {
    const auto* const mark = popup.Get<UITutorial>();
    return mark && mark->WillHidePopup();
}
bool TutorialUIController::HoldsBack(const TutorialUI& row) {
    // The button effect is the one action that only points something out, so it doesn't block a
    // shortcut.
    return UITutorial::Action{row.action} != UITutorial::Action::AttatchButtonEffect &&
           UITutorial::IsActive(row);
}

// ---- Players who skip the tutorial

bool TutorialUIController::DidFinishTutorial() {
    // SkipTutorial saves 2, which passes this test; a value of 1 doesn't.
    return Mine().saveflags->GetSaveFlagValue(ClientConst::AllTutorialDoneFlag) > 1;
}
bool TutorialUIController::willSkipTutorial() { return engine::Stored().GetBool(skipTutorialKey); }
bool TutorialUIController::willSkipTutorialBattle() {
    return engine::Stored().GetBool(skipTutorialBattleKey);
}
void TutorialUIController::SetWillSkipTutorial(bool skip) { engine::Stored().SetBool(skipTutorialKey, skip); }
void TutorialUIController::SetWillSkipTutorialBattle(bool skip) {
    engine::Stored().SetBool(skipTutorialBattleKey, skip);
}
void TutorialUIController::SkipTutorial() { Save(ClientConst::AllTutorialDoneFlag, 2); }
void TutorialUIController::SkipTutorialBattle() { Save(ClientConst::ProloguBattleDoneFlag, 1); }
