/*
 * Builds the bar once at the start from three child sprites: the base, the value and the blinking
 * change. The fields are read only then.
 */
#include "ui/widgets/custom_2d_slider.h"

#include "core/looks/sprites_lib.h"
#include "engine/drawing/sprite_renderer.h"
#include "engine/objects/tweener.h"

COMPONENT(Custom2DSlider)

void Custom2DSlider::Describe(engine::ComponentClass& type) {
    type.Field("currentValue", &Custom2DSlider::m_currentValue);
    type.Field("deltaValue", &Custom2DSlider::m_deltaValue);
    type.Field("size", &Custom2DSlider::m_size);
    type.Field("colorGreen", &Custom2DSlider::m_colorGreen);
}

void Custom2DSlider::OnStarted() {
    const float width = m_size.x / 100;
    const auto add = [&](std::string_view name, engine::SpriteFrame picture, float from, float to, int order,
                         engine::Color color) {
        engine::Object* const part = object().CreateChild(name);
        constexpr float marginTop = 0.375f;
        // from and to are shares of the bar, whose centre is x = 0. With a value of 0.6 and a
        // change of -0.2, the change runs from 0.6 to 0.4: x is 0 and the scale 0.2. A loss runs
        // backwards, hence the absolute value for the scale.
        part->SetLocalPosition({((from + to) / 2 - 0.5f) * width, -marginTop, 0});
        part->SetLocalScale({std::abs(to - from), 1});
        auto* const sprite = part->Add<engine::SpriteRenderer>();
        sprite->SetSprite(std::move(picture));
        sprite->SetSortingLayer("GUI");
        sprite->SetOrder(order);
        sprite->color = color;
        return part;
    };
    add("Base", SpritesLib::m_sprite_stat_bar_base(), 0, 1, 0, {});
    add("Green", SpritesLib::m_sprite_stat_bar_battle(), 0, m_currentValue, 2, m_colorGreen);
    // Order 3 draws it over the value, so a loss shows as red on the end of the green part, which
    // reappears with each blink.
    engine::Object* const change = add("DeltaValue", SpritesLib::m_sprite_stat_bar_battle(), m_currentValue,
                                       m_currentValue + m_deltaValue, 3,
                                       m_deltaValue < 0 ? engine::Color{1, 0, 0} : engine::Color{0, 0, 1});
    auto* const blink = change->Add<engine::TweenAlpha>();
    blink->from = 1;
    blink->to = 0;
    blink->duration = 0.5f;
    blink->easeType = engine::EaseType::easeInCubic;
    blink->loopType = engine::LoopType::pingPong;
}
