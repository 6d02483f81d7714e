/*
 * Lays a cover over a button and takes it off again. The cover is a child found by its name:
 * RemoveFrom merely hides it, and the next AddTo shows the same one again, fitted anew to the
 * button's size and depth.
 */
#include "ui/widgets/buttons/button_dim.h"

#include "core/looks/prefabs_lib.h"
#include "core/looks/sounds_lib.h"
#include "engine/widgets/sprite.h"
#include "ui/construction.h"

COMPONENT(ButtonDim)

static constexpr const char* coverName = "BtnDim";

void ButtonDim::Describe(engine::ComponentClass& type) { type.Operation("OnClick", &ButtonDim::OnClick); }

void ButtonDim::AddTo(engine::Object* button) {
    if (!button) return;
    engine::Object* cover = button->Find(coverName);
    if (!cover) cover = Util::InstantiateOn(PrefabsLib::btnDim(), button, {.targetName = coverName});
    if (!cover) return;
    cover->SetActive(true);
    cover->SetLocalPosition({});

    const auto* const picture = button->Get<engine::Sprite>();
    auto* const dim = cover->Get<engine::Sprite>();
    if (!picture || !dim) return;
    int depth = picture->depth();
    // The cover itself is left out, or its depth would rise with each call. A picture at 5 with a
    // child at 7 puts it at 8.
    for (int i = 0; i < button->childCount(); ++i)
        if (const auto* const widget = button->Child(i)->Get<engine::Widget>(); widget && widget != dim)
            depth = std::max(depth, widget->depth());
    dim->SetSize(picture->size());
    dim->SetDepth(depth + 1);
}

void ButtonDim::RemoveFrom(engine::Object* button) {
    if (engine::Object* const cover = button ? button->Find(coverName) : nullptr) cover->SetActive(false);
}

void ButtonDim::OnClick() { engine::SoundManager::PlaySE(SoundsLib::GetAudioClip("SE/SE_Error")); }
