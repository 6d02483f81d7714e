/*
 * Shows effects by name and lets numbers rise over what is hurt or healed. Effects come from one
 * pool per name: ShowLastingEffect takes one out, and its caller must hand it back through
 * DisposeGuildWarEffect. ShowGuildWarEffect builds on it, adding the sound and the wait for the
 * end. Numbers aren't pooled; each is instantiated and destroyed after it has faded.
 */
#include "guildwar/render/field_effects.h"

#include "core/build.h"
#include "core/looks/game_object_pool.h"
#include "core/looks/prefabs_lib.h"
#include "engine/drawing/text_mesh.h"
#include "engine/objects/stage.h"
#include "engine/objects/tween.h"
#include "player/my_user_data.h"
#include "player/user_info.h"
#include "player/user_options.h"
#include "ui/effects.h"

COMPONENT(GuildWarPlaySoundBridge)

using engine::Object;
using engine::Vec2;

void GuildWarPlaySoundBridge::Describe(engine::ComponentClass& type) {
    PlaySoundBridge::Describe(type);
    type.Field("IsAlwaysPlay", &GuildWarPlaySoundBridge::IsAlwaysPlay);
}

// Developers can switch these effects off.
static bool IsOn(const Preference<bool>& option) { return !Debug::isDebugBuild || option; }

void GuildWarPlaySoundBridge::PlaySound(bool concernsMe) const {
    if ((concernsMe || IsAlwaysPlay) && IsOn(UserOptions::instance().debugGuildWarSound)) Play();
}

namespace GuildWar {

engine::Ref<Object> ShowLastingEffect(std::string_view name, Object& parent, Vec2 place) {
    if (!IsOn(UserOptions::instance().debugGuildWarEffect)) return nullptr;
    GameObjectPool& pool = GameObjectPool::instance();
    const std::string poolName = Format("GuildWarEffects_{0}", name);
    // The pool is made when a name is first shown. An unknown name makes none and gives null.
    if (!pool.IsExist(poolName)) {
        const Object* const prefab = PrefabsLib::GetGuildWarFxPrefab(name);
        if (!prefab) return nullptr;
        pool.MakePool(poolName, prefab, true, 1);
    }
    Object* const effect = pool.GetObject(poolName);
    if (!effect) return nullptr;
    // A pooled object can still carry the parent, place and scale of its last use, so all are set
    // anew before it is switched on.
    effect->SetParent(&parent, false);
    effect->SetLocalPosition(place);
    effect->SetLocalScale({1, 1});
    effect->SetActive(true);
    return effect;
}

engine::Ref<Object> ShowGuildWarEffect(std::string_view name, Object& parent, bool isHeard, Vec2 place) {
    const engine::Ref<Object> effect = ShowLastingEffect(name, parent, place);
    if (!effect) return nullptr;
    if (const auto* const sound = effect->Get<GuildWarPlaySoundBridge>()) sound->PlaySound(isHeard);
    GameObjectPool::instance().StartRoutine(Util::AwaitEffect(effect));
    return effect;
}

void DisposeGuildWarEffect(Object* effect) {
    if (effect) GameObjectPool::instance().DisposeObject(effect);
}

bool IsMyEffect(std::uint64_t sourceUserId, std::uint64_t targetUserId) {
    const std::uint64_t me = Mine().info->uid;
    // An id of 0 never matches, so callers can pass 0 where there is no second user.
    return me != 0 && (sourceUserId == me || targetUserId == me);
}

void ShowStrengthChange(const Object& over, int change, bool isMine) {
    // The font tells healing from damage, since the sign is dropped below: -250 is written as
    // "250".
    const Object* const font = change >= 0 ? PrefabsLib::m_corpsHealHPFont()
                               : isMine    ? PrefabsLib::m_corpsMyDamageHPFont()
                                           : PrefabsLib::m_corpsDamageHPFont();
    if (!font || !over.IsActive() || !IsOn(UserOptions::instance().debugGuildWarFont)) return;
    Object* const number = engine::Stage::Current().Instantiate(*font);
    const Vec2 start = over.position().xy() + font->localPosition().xy();
    number->SetPosition(start);
    engine::Tween::MoveTo(*number, start + Vec2{0, 0.4f}, {.time = 1.2f});
    auto* const text = number->GetInChildren<engine::TextMesh>();
    // Without a text nothing would fade, and so nothing would destroy the number later.
    if (!text) return number->Destroy();
    text->SetText(std::to_string(std::abs(change)));
    // The delay of 0.3 and the fade of 0.9 seconds end together with the rise of 1.2.
    engine::Tween::ValueTo(*number, 1.0f, 0.0f,
                           {.time = 0.9f,
                            .delay = 0.3f,
                            .easeType = engine::EaseType::easeInQuart,
                            .onUpdate = {text, [text](float alpha) { text->tint.a = alpha; }},
                            .onComplete = {text, [number] { number->Destroy(); }}});
}

}  // namespace GuildWar
