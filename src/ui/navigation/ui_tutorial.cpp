/*
 * Carries out the tutorial rows that were given to one object. Rows that hide, disable or dim are
 * applied on enabling and on Refresh while they are active, and each keeps a list of undo steps
 * that Refresh runs once the row no longer holds. Script rows instead wait for the object to be
 * closed or clicked. Whether a row holds is asked anew each time through IsActive, from the scene
 * and the save flags.
 */
#include "ui/navigation/ui_tutorial.h"

#include "core/enums/signs.h"
#include "core/looks/prefabs_lib.h"
#include "core/zorvik_load_indicator.h"
#include "data/tables/tutorials.h"
#include "engine/device/collider.h"
#include "engine/objects/stage.h"
#include "engine/widgets/label.h"
#include "engine/widgets/sprite.h"
#include "player/land/user_towns.h"
#include "player/missions/user_save_flags.h"
#include "player/my_user_data.h"
#include "script/event_scenario.h"
#include "script/xml_importer.h"
#include "ui/click_handler.h"
#include "ui/construction.h"
#include "ui/input_state.h"
#include "ui/widgets/buttons/ui_dead_end_checker.h"
#include "ui/zorvik_ui_modal_popup.h"

COMPONENT(UITutorial)

using Action = UITutorial::Action;

void UITutorial::Describe(engine::ComponentClass& type) {
    type.Operation("OnClick", &UITutorial::OnClick);
    type.Operation("OnPointerClick", &UITutorial::OnPointerClick);
}

bool UITutorial::IsActive(const TutorialUI& row) {
    const std::string scene = text::ToLower(ZorvikLoadIndicator::ActiveSceneName);
    return std::ranges::any_of(row.scene, [&](Text each) { return text::ToLower(each) == scene; }) &&
           MyUserData::hasInstance() &&
           EnumData::CheckCompare(Mine().saveflags->GetSaveFlagValue(row.saveflagId), row.value,
                                  EnumData::CompareSign{row.compare});
}

void UITutorial::AddRow(const TutorialUI& row) {
    // Rows are told apart by id, so attaching the same row again can't run its script twice.
    if (std::ranges::none_of(m_infos, [&](const Info& info) { return info.row->id == row.id; }))
        m_infos.push_back({&row, {}});
}

bool UITutorial::WillHidePopup() const {
    return std::ranges::any_of(m_infos, [](const Info& info) {
        return Action{info.row->action} == Action::HideObject && IsActive(*info.row);
    });
}

// ---- Actions that last as long as their row is active

void UITutorial::CheckOnEnable() {
    for (Info& info : m_infos) {
        // The light works the other way round from the other actions: it is on until the row's
        // condition holds, and goes out then.
        if (Action{info.row->action} == Action::AttatchButtonEffect)
            ShowEffect(!IsActive(*info.row));
        else if (IsActive(*info.row))
            Apply(info);
    }
}

void UITutorial::Refresh() {
    if (object().IsActive()) CheckOnEnable();
    // A hidden object skips the step above, so this loop must run for inactive objects too.
    // Undoing a Hide activates the object, and OnEnabled then applies the rows that still hold, so
    // a second hiding row hides it again.
    for (Info& info : m_infos)
        if (!info.undo.empty() && !IsActive(*info.row)) Revert(info);
}

void UITutorial::Revert(Info& info) {
    // The list is emptied before its steps run, because a step that activates the object can lead
    // back to Apply, which must start with a fresh list. The reverse order restores the earliest
    // recorded state last.
    const auto undo = std::exchange(info.undo, {});
    for (const auto& step : undo | std::views::reverse) step();
}

void UITutorial::Apply(Info& info) {
    switch (Action{info.row->action}) {
        case Action::HideObject:
            return Hide(info);
        case Action::DisableCollider:
            // Only a collider that is enabled now is switched off and gets an undo step. One that
            // was disabled by something else stays disabled later, and applying the row again adds
            // no second step.
            if (const engine::Ref collider = object().Get<engine::BoxCollider>();
                collider && collider->IsEnabled()) {
                collider->SetEnabled(false);
                info.undo.emplace_back([collider] {
                    if (collider) collider->SetEnabled(true);
                });
            }
            return;
        case Action::DimmingButton:
            return Dim(info);
        // Scripts on click or close and help scripts are started by OnClick and OnDisabled, and
        // the button effect is handled in CheckOnEnable.
        default:
            return;
    }
}

void UITutorial::Hide(Info& info) {
    m_isHiding = true;  // OnDisabled must not take this for the player's closing it
    object().SetActive(false);
    m_isHiding = false;
    // A popup that was hidden doesn't open by itself later.
    if (object().Get<ZorvikUIModalPopup>() || !info.undo.empty()) return;
    // The object can be hidden again while the row holds, but one undo step is enough, hence the
    // check for an empty list above. The Ref turns the step into nothing if the object is gone.
    info.undo.emplace_back([self = engine::Ref(&object())] {
        if (self) self->SetActive(true);
    });
}

// Buttons are dimmed through their checker, which also gets the row's message, while other sprites
// and labels are painted directly. The paint is the first button's disabled colour, or mid grey if
// there are no buttons.
void UITutorial::Dim(Info& info) {
    Revert(info);  // dims widgets anew, with those that were added since
    engine::Color dark{0.5f, 0.5f, 0.5f};
    std::unordered_set<const engine::Widget*> ofButtons;
    const auto buttons = object().GetAllInChildren<engine::Button>(true);
    if (!buttons.empty()) dark = buttons.front()->color(engine::Button::State::disabled);
    for (engine::Button* const button : buttons) {
        // The widgets that buttons colour are remembered so that paint leaves them out.
        ofButtons.insert(button->target());
        const engine::Ref checker = button->object().GetOrAdd<UIDeadEndChecker>();
        checker->SetDimmed(true, info.row->unableMsg);
        info.undo.emplace_back([checker] {
            if (checker) checker->SetDimmed(false);
        });
    }
    const auto paint = [&](engine::Widget* widget) {
        if (ofButtons.contains(widget)) return;
        info.undo.emplace_back([widget = engine::Ref(widget), color = widget->color()] {
            if (widget) widget->SetColor(color);
        });
        // Keeps the widget's own alpha: one at 0.3 stays at 0.3, and an invisible one doesn't
        // appear.
        widget->SetColor(dark.WithAlpha(widget->alpha()));
    };
    for (engine::Sprite* const sprite : object().GetAllInChildren<engine::Sprite>(true)) paint(sprite);
    for (engine::Label* const label : object().GetAllInChildren<engine::Label>(true)) paint(label);
}

// ---- A light around buttons and towns that the player is to find

static bool IsOwnTown(const engine::Object& object) {
    // The object's name is read as the town's number, and a name that isn't a number looks up 0. A
    // town that isn't found counts as not owned.
    const auto& town = (*Mine().towns)[text::Parse<int>(object.name()).value_or(0)];
    return town && town->IsOwnTerritory();
}

void UITutorial::ShowEffect(bool isShown) {
    const bool isTown = object().tag == "Towns";
    if (isTown && IsOwnTown(object())) isShown = false;
    const char* const name = isTown ? "TownEffect" : "ButtonEffect";
    // The effect is found again by the name it was created with, so an object gets one at most. It
    // is created only when it has to be shown.
    engine::Object* effect = object().Find(name);
    if (!effect && isShown) {
        // Looked up before the effect is added, so it can't be a sprite of the effect itself.
        // Without a sprite to measure, a button gets no light.
        const engine::Sprite* const lit = object().GetInChildren<engine::Sprite>(true);
        if (!isTown && !lit) return;
        effect = Util::InstantiateOnWithoutTutorial(
            isTown ? PrefabsLib::townEffect() : PrefabsLib::buttonEffect(), &object(), {.targetName = name});
        if (!effect) return;
        Util::InitLocalTransform(effect);
        if (auto* const light = isTown ? nullptr : effect->GetInChildren<engine::Sprite>(true)) {
            constexpr float around = 260;
            // A sprite of 200 by 80 gets a light of 460 by 340, one depth below it.
            light->SetSize({lit->width() + around, lit->height() + around});
            light->SetDepth(lit->depth() - 1);
        }
    }
    if (effect) effect->SetActive(isShown);
}

// ---- Scripts

static void RunTutorial(const TutorialUI& row) {
    if (!row.script.empty()) EventScenario::instance().EnqueueTutorial(std::string(row.script));
}

void UITutorial::OnDisabled() {
    // The scripts for a closed object don't run when the tutorial has hidden it, or when its scene ends.
    if (m_isHiding || (ZorvikLoadIndicator::HasInstance() && !ZorvikLoadIndicator::instance().isSceneShown()))
        return;
    for (const Info& info : m_infos) {
        if (Action{info.row->action} != Action::ExcuteScriptOnClose || !IsActive(*info.row)) continue;
        const engine::Object* const other =
            info.row->checkObject.empty() ? nullptr : engine::Stage::Current().Find(info.row->checkObject);
        // A script with a checkObject is held back while that object is active, and runs if it is
        // inactive or not found.
        if (!other || !other->IsActive()) RunTutorial(*info.row);
    }
}

void UITutorial::OnClick() {
    for (const Info& info : m_infos) {
        if (!IsActive(*info.row)) continue;
        if (Action{info.row->action} == Action::ExcuteScriptOnClick) RunTutorial(*info.row);
        // The import comes last, so a running help is not disturbed by loading another, and
        // RunHelp needs it to succeed.
        if (Action{info.row->action} == Action::HelpScript && !info.row->script.empty() &&
            !runningScript.isHelpRunning && XmlImporter::ImportHelp(info.row->script))
            EventScenario::instance().RunHelp();
    }
}
void UITutorial::OnPointerClick(int clicksInARow) {
    // The second click of a double click arrives as 2 and is dropped, so a script isn't queued
    // twice.
    if (clicksInARow <= 1 && !Util::IsClickCovered() && Util::IsUsingMainCameraInput()) OnClick();
}
