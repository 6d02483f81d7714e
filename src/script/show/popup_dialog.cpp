/*
 * Shows one spoken line in a pooled window: Say picks the side and place from where the speaker
 * stands on the screen, adds a bubble over the figure, awaits Speak and Hide, and gives both
 * objects back to their pools. Speak fills the window, lets Type bring out the words and then
 * waits for the reader. The stage is what connects these routines with the taps: OnClick only
 * moves it from typing to complete to closing, and the routines look at it once a frame. The open
 * flag tells Speak whether to fade in from nothing and Hide whether there is anything to fade out.
 */
#include "script/show/popup_dialog.h"

#include "battle/rules/sides.h"
#include "battle/show/battle_camera_controller.h"
#include "battle/units/unit_data.h"
#include "battle/units/unit_figure.h"
#include "core/back_button.h"
#include "core/battle/coordinate_system.h"
#include "core/battle/running_script.h"
#include "core/client_const.h"
#include "core/loaded_scene_check_util.h"
#include "core/looks/game_object_pool.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sounds_lib.h"
#include "core/looks/sprites_lib.h"
#include "core/scene_util.h"
#include "data/job_util.h"
#include "data/tables/units.h"
#include "engine/application.h"
#include "engine/device/collider.h"
#include "engine/drawing/camera.h"
#include "engine/drawing/text.h"
#include "engine/objects/tween.h"
#include "engine/widgets/panel.h"
#include "engine/widgets/ui_root.h"
#include "modes/instances/instance_run.h"
#include "player/user_options.h"
#include "ui/construction.h"
#include "ui/ui_label_localized.h"
#include "ui/widget_util.h"

COMPONENT(PopUpDialog)

using EnumData::DialogPortraitPosition;
using EnumData::DialogType;

void PopUpDialog::Describe(engine::ComponentClass& type) { type.Operation("OnClick", &PopUpDialog::OnClick); }

// ---- The window's place

engine::Object* ShowTalkEmoticon(const UnitData* speaker, DialogType type) {
    // A speaker without a visible figure gets no bubble. Say copes with the null that comes back.
    if (!speaker || !speaker->figure || !speaker->figure->object().IsActive()) return nullptr;
    struct Sign {
        const char* pool;
        decltype(PrefabsLib::emoticon_talk_left) prefab;
    };
    // The number of the dialog type picks the row, so the rows must stay in the order of that
    // enum. The second index is 0 for left and 1 for right.
    static constexpr Sign signs[][2] = {{{"emoticon_talk_left", PrefabsLib::emoticon_talk_left},
                                         {"emoticon_talk_right", PrefabsLib::emoticon_talk_right}},
                                        {{"emoticon_think_left", PrefabsLib::emoticon_think_left},
                                         {"emoticon_think_right", PrefabsLib::emoticon_think_right}},
                                        {{"emoticon_frighten_left", PrefabsLib::emoticon_frighten_left},
                                         {"emoticon_frighten_right", PrefabsLib::emoticon_frighten_right}}};
    using enum Zorvik::UnitDirection;
    const bool isRight = speaker->faceDirection == back || speaker->faceDirection == right;
    const auto kind = static_cast<std::size_t>(type);
    // A type without a row of its own, such as one with the number 3, shows no bubble instead of
    // reading past the table.
    if (kind >= std::size(signs)) return nullptr;
    const Sign& sign = signs[kind][isRight];
    GameObjectPool& pools = GameObjectPool::instance();
    if (!pools.IsExist(sign.pool)) pools.MakePool(sign.pool, sign.prefab(), true, 1);
    engine::Object* const shown = pools.GetObject(sign.pool);
    if (!shown) return nullptr;

    const bool isBattle = LoadedSceneCheckUtil::isBattleState();
    const float x = isRight ? 0.3f : isBattle ? -0.3f : -0.35f;
    const float y = (isBattle ? 0.59f : 0.9f) + Util::GetJobTypeFxOffset(speaker->unitId());
    shown->SetParent(nullptr, false);
    // The place is taken from the figure once. As the bubble has no parent, it doesn't follow a
    // figure that walks on.
    shown->SetPosition(speaker->figure->object().position() + engine::Vec3{x, y, 0});
    return shown;
}

engine::Routine PopUpDialog::Say(StoryView::Line line) {
    // Fill looks the unit up again and uses the row without a check, so an unknown unit has to be
    // turned away here.
    if (!Rows<Unit>()[line.unitId] || !engine::Camera::Main()) co_return;
    // The camera is told to move before the speaker's place on the screen is worked out, since the
    // side and the height of the window below depend on that place.
    if (auto* const camera = BattleCameraController::Main(); camera && line.speaker && line.movesCamera)
        camera->MoveCamera(CoordinateSystem::convertGridPosToWorldPos(line.speaker->gridPos()), true);
    // The speaker's place on the screen, from its lower left corner to 1,1.
    const engine::Vec2 place = engine::Camera::Main()->WorldToViewport(
        line.speaker ? CoordinateSystem::convertGridPosToWorldPos(line.speaker->gridPos()) : engine::Vec2());
    const bool isStoryMap = LoadedSceneCheckUtil::isScenarioMap();
    // On a story map a speaker at x 0.3 gets the right window and one at 0.7 the left. Elsewhere
    // AUTO means left.
    if (line.direct == DialogPortraitPosition::AUTO)
        line.direct =
            isStoryMap && place.x < 0.5f ? DialogPortraitPosition::RIGHT : DialogPortraitPosition::LEFT;

    const bool isLeft = line.direct == DialogPortraitPosition::LEFT;
    const char* const pool = isLeft ? "PopUpDialogWindowLeft" : "PopUpDialogWindowRight";
    GameObjectPool& pools = GameObjectPool::instance();
    if (!pools.IsExist(pool))
        pools.MakePool(pool,
                       isLeft ? PrefabsLib::popUpDialogWindowLeft() : PrefabsLib::popUpDialogWindowRight(),
                       false, 1);
    const engine::Ref<engine::Object> object = pools.GetObject(pool);
    auto* const window = Util::GetSpecificComponent<PopUpDialog>(object);
    if (!window) co_return;
    object->SetParent(Util::GetUIRoot(), false);
    const bool isAside = isStoryMap && !line.staysInPlace;
    const bool isOnMap = line.speaker && (isStoryMap || LoadedSceneCheckUtil::isBattleState());
    // A speaker in the lower 35 percent of the screen would be covered by the low window, so it
    // goes to the top unless the line has to stay in place.
    const bool isAbove = isOnMap && place.y < 0.35f && !line.staysInPlace;
    if (auto* const box = Util::GetSpecificComponent<engine::Widget>(object, "Window")) {
        constexpr float margin = 8, high = 112, low = -198;  // high is below the switches at the top
        const float room = (Util::GetUIRoot()->Get<engine::UIRoot>()->View().width - box->width()) / 2;
        // Keeps the box within the view. With a view of 1280 and a box of 1000 the room is 140 and
        // the shift 132; a box of 800 would allow 232 but is held at 137. A box wider than the
        // view isn't shifted at all.
        const float aside = std::clamp(room - margin, 0.0f, 137.0f);
        // The shift leads away from the speaker: one in the left half pushes the window to the
        // right.
        box->object().SetLocalPosition(
            {isAside ? (place.x < 0.5f ? aside : -aside) : 0, isAbove ? high : low, 0});
    }
    const engine::Ref<engine::Object> sign = ShowTalkEmoticon(line.speaker, line.type);
    co_await window->StartRoutine(window->Speak(line));
    // The window may have gone while the line was being read, so the reference is tested before it
    // is used again, and once more before the pool gets it back.
    if (object) co_await window->StartRoutine(window->Hide());
    for (engine::Object* const used : {object.get(), sign.get()})
        if (used) pools.DisposeObject(used);
}

void PopUpDialog::Fill(const StoryView::Line& line) const {
    const engine::Object* const box = object().Find("Window");
    if (!box) return;
    Util::SetObjectVisible(box->Find("Bg/Normal"), line.type != DialogType::THINK);
    Util::SetObjectVisible(box->Find("Bg/Think"), line.type == DialogType::THINK);
    // A face given by name goes before the one given by number.
    Util::SetUITexture(box->Find("Face"), line.faceName.empty()
                                              ? SpritesLib::GetFaceTextureByFaceId(line.faceId, line.faceType)
                                              : SpritesLib::GetFaceWithName(line.faceName));
    const Unit& person = *Rows<Unit>()[line.unitId];
    if (auto* const name = Util::GetSpecificComponent<UILabelLocalized>(box, "Words/LabelName")) {
        // A line without a speaker on the map is coloured like one from the player's own side.
        const bool isOurs = !line.speaker || UnitCommonFunc::GetUnitGroup(line.speaker->unitSide()) ==
                                                 Zorvik::UnitGroup::OWNALLY;
        name->style.gradientTop = isOurs ? engine::Color{1, 0.91f, 0.706f} : engine::Color{0.84f, 0.906f, 1};
        name->style.gradientBottom = isOurs ? engine::Color{1, 0.494f, 0} : engine::Color{0, 0.4f, 0.941f};
        if (line.name.empty())
            name->SetContext(
                {"{0} {1}", LocalizedText(person.name).Build(), LocalizedText(person.name2).Build()});
        else
            name->SetKey(line.name);
    }
}

// ---- The words

std::size_t AfterLetter(std::string_view words, std::size_t from) {
    // Takes a bracket for a code only if it closes within nine positions, which leaves room for
    // eight characters inside. An unclosed or longer one is ordinary text and appears letter by
    // letter.
    const auto skipCodes = [&] {
        while (from < words.size() && words[from] == '[') {
            const std::size_t end = words.find(']', from);
            if (end == std::string_view::npos || end - from > 9) return;
            from = end + 1;
        }
    };
    skipCodes();
    if (from < words.size()) {
        // One whole code point is taken, so a letter of several bytes, as in Korean, is never cut.
        std::string_view rest = words.substr(from);
        text::TakeCodePoint(rest);
        from = words.size() - rest.size();
    }
    // Codes behind the letter come along with it: "[ff0000]A[-]B" from 0 gives 12, the position of
    // B.
    skipCodes();
    return from;
}

// The words are taken by value because the routine goes on over many frames, when the caller's
// text may be gone.
engine::Routine PopUpDialog::Type(std::string words) {
    constexpr double secondsForOne = 0.05;
    auto* const label = Util::GetSpecificComponent<UILabelLocalized>(&object(), "Window/Words/LabelDialog");
    if (!label) co_return;
    label->SetText("");
    const engine::Time& time = engine::Application::instance().time();
    double next = time.sinceStart + secondsForOne;
    for (std::size_t shown = 0; shown < words.size();) {
        // Leaves before the first wait, so the full text set at the end shows at once.
        if (UserOptions::instance().dialogAuto) break;
        co_await engine::NextFrame();
        if (m_stage != Stage::typing || runningScript.isFastForwardProcess) break;
        // Catches up after a slow frame: if 0.12 seconds have passed since the start, the steps at
        // 0.05 and 0.10 are both due and two letters appear.
        for (; next <= time.sinceStart && shown < words.size(); next += secondsForOne)
            shown = AfterLetter(words, shown);
        label->SetText(std::string_view(words).substr(0, shown));
    }
    label->SetText(words);
}

static float FadeTime() { return UserOptions::instance().dialogAuto ? 0.01f : 0.1f; }

engine::Routine PopUpDialog::Speak(StoryView::Line line) {
    Fill(line);
    const float iconDelay = UserOptions::instance().dialogAuto ? 0.01f : 0.25f;
    // Must be set before Type runs. The line before has left the stage at closing, and Type stops
    // as soon as it finds anything but typing.
    m_stage = Stage::typing;
    TakeTaps(true);
    engine::Object* const icon = object().Find("Window/Words/WaitingIcon");
    Util::SetObjectVisible(icon, false);
    auto* const panel = object().Get<engine::Panel>();
    // Only a window that wasn't open starts from transparent; between lines of one talk it stays
    // visible. Without a panel the flag isn't set, and Hide then returns at once.
    if (panel && !std::exchange(m_isOpen, true)) panel->alpha = 0;
    engine::Tween::AlphaTo(object(), 1, {.time = FadeTime(), .ignoreTimeScale = true});
    co_await Type(LocalizedText(line.text).Build());

    // Taps may already have moved the stage to complete or closing, and a closing must not be
    // undone.
    if (m_stage == Stage::typing) m_stage = Stage::complete;
    // A reference, so the loop below reads the running clock, while completed keeps the moment at
    // which the words were all there.
    const double& now = engine::Application::instance().time().sinceStart;
    const double completed = now;
    constexpr double readingTime = ClientConst::watingTimeOnAutoprocess;
    while (m_stage != Stage::closing && !(ClosesByItself(line.waiting) && now >= completed + readingTime)) {
        if (now >= completed + iconDelay) Util::SetObjectVisible(icon, true);
        co_await engine::NextFrame();
    }
    // Needed for a window that closes by itself: a late tap then neither sounds nor changes the
    // stage.
    m_stage = Stage::closing;
    Util::SetObjectVisible(icon, false);
    TakeTaps(false);
}

engine::Routine PopUpDialog::Hide() {
    if (!std::exchange(m_isOpen, false)) co_return;
    const float time = FadeTime();
    engine::Tween::AlphaTo(object(), 0, {.time = time, .ignoreTimeScale = true});
    // Waits as long as the fade takes, in real time like the fade itself, so that the caller
    // doesn't return a window to the pool that is still fading.
    co_await engine::RealSeconds(time);
}

// The window takes taps and the back key only while a line is spoken.
void PopUpDialog::TakeTaps(bool takes) const {
    if (auto* const area = object().Get<engine::BoxCollider>()) area->SetEnabled(takes);
    if (auto* const back = object().Get<BackButton>()) back->SetEnabled(takes);
}

bool PopUpDialog::ClosesByItself(bool needsClick) const {
    return !needsClick || (runningScript.isRunning && runningScript.isAuto()) || InstanceRun::IsOn();
}

// The sound belongs to the tap that closes the window; the one that only completes the words is
// silent.
void PopUpDialog::OnClick() {
    if (m_stage == Stage::complete) engine::SoundManager::PlaySE(SoundsLib::m_audioclip_enter());
    if (m_stage != Stage::closing) m_stage = m_stage == Stage::typing ? Stage::complete : Stage::closing;
}
