/*
 * Implements several small components that don't depend on one another. The one with a course over
 * time is PlaceInformation: ShowDescription fades the label in and notes the time, OnUpdate or a
 * tap closes it, and a routine switches the object off after the fade. The noted time doubles as
 * the state, so a label that is already closing isn't closed again.
 */
#include "world/map/map_widgets.h"

#include "core/rounding.h"
#include "core/texts/number_util.h"
#include "engine/application.h"
#include "engine/drawing/tint.h"
#include "engine/objects/tween.h"
#include "player/goods/goods.h"
#include "ui/click_handler.h"
#include "ui/widget_util.h"
#include "world/map/world_map_controller.h"

void ReconLootInfoUI::Describe(engine::ComponentClass& type) {
    type.Field("icon", &ReconLootInfoUI::m_icon);
    type.Field("value", &ReconLootInfoUI::m_value);
}
COMPONENT(ReconLootInfoUI)

void ReconLootInfoUI::Init(bool isGoods, int typeId, int value, int bonus) {
    // The meaning of typeId depends on isGoods: a GoodsType or an item's id, each with its own way
    // to a sprite name.
    Util::SetUISprite(m_icon, isGoods ? Util::GetGoodsSpriteNameOfIconAtlas(EnumData::GoodsType{typeId})
                                      : Util::GetItemSpriteNameOfIconAtlas(typeId));
    const bool isMore = bonus >= 1;
    const float share = static_cast<float>(bonus) / 100;
    // The bonus is cut to a whole number before it is added: 250 with 15 percent gives 37.5, so 37
    // is added and 287 is shown in green. Without a bonus the value and the default colour stay.
    if (isMore) value += TruncToInt(share * static_cast<float>(value));
    Util::SetUILabel(m_value, isMore ? engine::Color{25 / 255.f, 1, 24 / 255.f} : engine::Color{},
                     Util::Commify(value));
}

COMPONENT(ClickOpenRegionBtn)

void ClickOpenRegionBtn::OnStarted() {
    object().GetOrAdd<ClickHandler>()->OnClickEvent.Add(
        {this, [this] {
             if (WorldMapController* const map = WorldMapController::instance())
                 map->FocusCloud(text::Parse<int>(object().name()).value_or(0));
         }});
}

COMPONENT(GuideTownPosition)

// ---- Names of places

void PlaceInformation::Describe(engine::ComponentClass& type) {
    type.Operation("OnClick", &PlaceInformation::OnClick);
}
COMPONENT(PlaceInformation)

void PlaceInformation::FadeTo(float alpha) {
    // The fade starts from the opposite end, whatever the alpha was before: FadeTo(1) sets 0 and
    // then rises to 1.
    engine::SetAlpha(object(), 1 - alpha);
    engine::Tween::AlphaTo(object(), alpha, {.time = 0.5f});
}

void PlaceInformation::ShowDescription(std::string_view placeName) {
    // CloseWindow leaves the object inactive after its fade, so it has to be switched on again.
    object().SetActive(true);
    FadeTo(1);
    if (auto* const label = object().GetInChildren<UILabelLocalized>()) label->SetKey(placeName);
    m_lastTime = engine::Application::instance().time().sinceStart;
}

void PlaceInformation::OnUpdate() {
    constexpr double shownFor = 2;
    if (m_lastTime > 0 && engine::Application::instance().time().sinceStart > m_lastTime + shownFor)
        CloseWindow();
}
void PlaceInformation::OnClick() {
    // During the fade out m_lastTime is already 0, so a tap then does nothing.
    if (m_lastTime > 0) CloseWindow();
}

static engine::Routine HideFaded(engine::Ref<engine::Object> caption) {
    // This wait matches the tween's time in FadeTo; change both together, or the label vanishes
    // too early or lingers. The reference is tested afterwards because the object may be destroyed
    // during the wait.
    co_await engine::Seconds(0.5f);
    if (caption) caption->SetActive(false);
}
void PlaceInformation::CloseWindow() {
    m_lastTime = 0;
    FadeTo(0);
    StartRoutine(HideFaded(&object()));
}
