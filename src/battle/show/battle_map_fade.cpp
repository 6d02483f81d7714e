/*
 * Tints the battle map through one large sprite whenever a BattleMapFade is enabled. The component
 * only carries settings and passes itself on; the manager creates the sprite at the first request,
 * keeps it, and runs a colour tween on it. All fades write to the same sprite colour, so a request
 * from another object ends those still running.
 */
#include "battle/show/battle_map_fade.h"

#include "core/client_const.h"
#include "core/enum_field.h"
#include "core/texts/format.h"
#include "engine/drawing/sprite_renderer.h"
#include "engine/objects/stage.h"
#include "engine/objects/tween.h"

COMPONENT(BattleMapFade)

void BattleMapFade::Describe(engine::ComponentClass& type) {
    type.Field("from", &BattleMapFade::from);
    type.Field("to", &BattleMapFade::to);
    type.Field("duration", &BattleMapFade::duration);
    type.Field("delay", &BattleMapFade::delay);
    type.Field("ignoreTimescale", &BattleMapFade::ignoreTimescale);
    type.Field("targetType", &BattleMapFade::targetType);
}

void BattleMapFade::OnEnabled() { BattleMapFadeManager::instance().Request(*this); }

void BattleMapFadeManager::Request(const BattleMapFade& fade) {
    if (!m_cover) {
        m_cover = object().CreateChild("MapFade");
        m_cover->SetLayer("InvisibleOnMinimap");
        m_cover->SetLocalScale({500, 400});
        auto* const sprite = m_cover->Add<engine::SpriteRenderer>();
        sprite->SetSprite(engine::Textures::Current().LoadFrame("TextureAtlas/UI/Common", "white"));
        sprite->SetOrder(ClientConst::BATTLEMAPFADE_SORTINGORDER);
    }
    // Several fades of one object run side by side; a fade that begins again takes its own place.
    const std::string name = Format("{0}_MapFade", reinterpret_cast<std::uintptr_t>(&fade));
    // m_last tells objects apart, the name tells components of one object apart. A second fade of
    // the same object therefore leaves the first one's tween alone.
    if (m_last == &fade.object())
        engine::Tween::StopByName(*m_cover, name);
    else
        engine::Tween::Stop(*m_cover);
    m_last = &fade.object();
    auto* const sprite = m_cover->Get<engine::SpriteRenderer>();
    // Set before the tween begins, so that the cover has its starting colour during a delay too.
    sprite->color = fade.from;
    sprite->SetSortingLayer(fade.targetType == BattleMapFade::applyTarget::ExceptUnits ? "AttackRangeKnife"
                                                                                       : "Cloud");
    engine::Tween::ValueTo(*m_cover, fade.from, fade.to,
                           {.name = name,
                            .time = fade.duration,
                            .delay = fade.delay,
                            .ignoreTimeScale = fade.ignoreTimescale,
                            .onUpdate = {sprite, [sprite](engine::Color now) { sprite->color = now; }}});
}
