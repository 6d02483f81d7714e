/*
 * Types captions into one box on the UI root. Show finds the box or makes it, then waits for Tell,
 * which puts the text together, lets Type reveal it, waits for a tap or a pause, and keeps or
 * destroys the box. The text told so far stays in m_told, so a later caption can go on from it as
 * long as the box lives. OnClick only sets m_isTapped, which Type and Tell each watch in turn.
 */
#include "script/show/under_descript.h"

#include "core/battle/running_script.h"
#include "core/client_const.h"
#include "core/looks/prefabs_lib.h"
#include "core/looks/sounds_lib.h"
#include "core/texts/localization.h"
#include "engine/application.h"
#include "engine/device/sound.h"
#include "engine/drawing/tint.h"
#include "engine/objects/tween.h"
#include "player/user_options.h"
#include "script/show/popup_dialog.h"
#include "ui/construction.h"
#include "ui/ui_label_localized.h"
#include "ui/widget_util.h"

COMPONENT(UnderDescript)

static float TimeToFade() { return UserOptions::instance().dialogAuto ? 0.01f : 0.3f; }

void UnderDescript::Describe(engine::ComponentClass& type) {
    type.Operation("OnClick", &UnderDescript::OnClick);
}
void UnderDescript::OnCreated() { runningScript.OnSkip.Add({this, &UnderDescript::OnSkip}); }

engine::Routine UnderDescript::Show(Caption caption) {
    engine::Object* object = Util::GetUIObjectOnRoot("UnderDescript");
    if (!object) {
        object = Util::InstantiateOnUIRoot(PrefabsLib::underDescript());
        if (!object) co_return;
        engine::SetAlpha(*object, 0);
        // Nobody waits for this fade, so the letters begin to appear while the box is still fading
        // in.
        engine::Tween::AlphaTo(*object, 1, {.time = TimeToFade()});
    }
    object->SetActive(true);
    if (auto* const box = object->Get<UnderDescript>())
        co_await box->StartRoutine(box->Tell(std::move(caption)));
}

engine::Routine UnderDescript::Tell(Caption caption) {
    if (!caption.continues) m_told.clear();
    if (caption.continues && caption.newLine) m_told += '\n';
    // Taken after the line break and before the new text, so only the new text is typed: "abc"
    // continued in a new line by "de" gives "abc\nde", and typing starts at 4.
    const std::size_t shown = m_told.size();
    m_told += Localization::Get(caption.text);
    engine::Object* const icon = object().Find("Next");
    Util::SetObjectVisible(icon, false);
    co_await Type(shown);

    // The tap that completed the text in Type must not also close the caption.
    m_isTapped = false;
    if (caption.waiting && !runningScript.isAuto()) {
        Util::SetObjectVisible(icon, true);
        co_await engine::Until([this] { return m_isTapped || runningScript.isAuto(); });
        engine::SoundManager::PlaySE(SoundsLib::m_audioclip_enter());
    } else if (runningScript.isAutoProcess && !runningScript.isFastForwardProcess) {
        co_await engine::Seconds(ClientConst::watingTimeOnAutoprocess);
    }
    // The box stays on the root, where the next Show finds it with its m_told. A caption that
    // waits closes its box even when it is ongoing.
    if (caption.ongoing && !caption.waiting) co_return;
    if (caption.waiting) {
        engine::Tween::AlphaTo(object(), 0, {.time = TimeToFade()});
        // The tween runs on its own, so the same time has to pass here before the box is
        // destroyed.
        co_await engine::Seconds(TimeToFade());
    }
    object().Destroy();
}

// Shows the text letter by letter; a tap completes it.
engine::Routine UnderDescript::Type(std::size_t shown) {
    constexpr double secondsForOne = 0.03;
    auto* const label = object().GetInChildren<UILabelLocalized>(true);
    if (!label) co_return;
    const engine::Time& time = engine::Application::instance().time();
    m_isTapped = false;
    for (double next = time.now + secondsForOne;
         shown < m_told.size() && !m_isTapped && !UserOptions::instance().dialogAuto;) {
        // Catches up with the clock, so the speed doesn't depend on the frame rate: 0.1 seconds
        // after the start, the steps at 0.03, 0.06 and 0.09 are due and three letters appear.
        for (; next <= time.now && shown < m_told.size(); next += secondsForOne)
            shown = AfterLetter(m_told, shown);
        label->SetText(std::string_view(m_told).substr(0, shown));
        co_await engine::NextFrame();
    }
    // Shows the rest when a tap or automatic dialogs ended the loop early, or kept it from running
    // at all.
    label->SetText(m_told);
}
