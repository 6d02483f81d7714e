/*
 * Passes touches on an icon's frame to the icon above it, and draws the frame's pictures, the rows
 * of stars and the badges that icons share.
 */
#include "ui/widgets/goods/icon.h"

#include "core/looks/color_util.h"
#include "engine/widgets/button.h"
#include "engine/widgets/grid.h"
#include "engine/widgets/scroll_view.h"
#include "ui/widget_util.h"

COMPONENT(IconFrame)

void IconFrame::Describe(engine::ComponentClass& type) {
    type.Operation("OnClick", &IconFrame::OnClick);
    type.Operation("OnDoubleClick", &IconFrame::OnDoubleClick);
    type.Operation("OnSelect", &IconFrame::OnSelect);
    type.Operation("OnPress", &IconFrame::OnPress);
}

void IconFrame::PassOn(const char* touch, const engine::Value& argument) const {
    // The search starts at the parent because the frame itself offers operations with the same
    // names. Without a receiver above, the touch is dropped.
    engine::Object* const above = object().parent();
    if (engine::Object* const icon = above ? above->FindOffering(touch) : nullptr)
        icon->Send(touch, argument);
}

void IconFrame::SetSprites(std::string_view normal, std::string_view pressed, std::string_view disabled) {
    auto* const button = object().GetOrAdd<engine::Button>();
    button->SetSprite(engine::Button::State::normal, normal);
    button->SetSprite(engine::Button::State::pressed, pressed);
    button->SetSprite(engine::Button::State::disabled, disabled);
}
void IconFrame::SetLook(const std::string& name) { SetSprites(name + "_n", name + "_o", name + "_p"); }
void IconFrame::SetPicture(std::string_view spriteName) { SetSprites(spriteName, spriteName, spriteName); }

bool IconFrame::isScrollable() const {
    const auto* const drag = object().Get<engine::DragScrollView>();
    // A frame without the drag component counts as not scrollable; SetIsScrollable adds the
    // component when it is first called.
    return drag && drag->IsEnabled();
}
void IconFrame::SetIsScrollable(bool isScrollable) {
    object().GetOrAdd<engine::DragScrollView>()->SetEnabled(isScrollable);
}

void Util::ShowStars(engine::Object* grid, int count, std::span<const engine::Rgba> colors) {
    SetObjectVisible(grid, count > 0);
    // Also keeps a count of 0 from the index below, where subtracting 1 would wrap around.
    if (!grid || count <= 0) return;
    // With seven colours, a count of 3 takes colors[2] and a count of 9 takes the last one,
    // colors[6]. The list needs at least one colour.
    const engine::Color color =
        Util::ToColor(colors[std::min(static_cast<std::size_t>(count), colors.size()) - 1]);
    for (int i = 0; i < grid->childCount(); ++i) {
        grid->Child(i)->SetActive(i < count);
        SetUISpriteColor(grid->Child(i), color);
    }
    // The number of active stars may have changed, so the grid is laid out again.
    if (auto* const layout = grid->Get<engine::Grid>()) layout->Reposition();
}

void Util::ShowBadge(engine::Object* badge, std::string_view spriteName, LocalizedText text) {
    // The text is tested before it is moved into the label below.
    SetObjectVisible(badge, !text.IsEmpty());
    if (!badge || text.IsEmpty()) return;
    SetUISprite(badge, spriteName);
    SetUILabel(badge->Find("Label"), std::move(text));
}
