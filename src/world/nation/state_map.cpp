/*
 * Colours the child areas of a map by who holds their state, and sets up a colour tween on those
 * whose state should blink.
 */
#include "world/nation/state_map.h"

#include "data/tables/towns.h"
#include "engine/objects/tweener.h"
#include "player/land/user_states.h"
#include "player/my_user_data.h"

void StateMap::Show(engine::Object* areas, std::span<const int> blinking) {
    constexpr engine::Color own{180 / 255.0f, 0, 0, 0.7f}, lit{1, 0.8f, 0.3f, 0.5f}, none{0, 0, 0, 0};
    for (int i = 0; areas && i < areas->childCount(); ++i) {
        engine::Object& area = *areas->Child(i);
        // The area's object name is the town id. A name that is no number is looked up as 0, and
        // an area without a town row is left untouched.
        const Town* const town = Rows<Town>()[text::Parse<int>(area.name()).value_or(0)];
        if (!town) continue;
        const auto& state = (*Mine().states)[town->state];
        const bool isOwn = state && state->isConquered;
        auto& blink = *area.GetOrAdd<engine::TweenColor>();
        // A tween from an earlier call may still be running on this area; it stops before the
        // plain colour is set.
        blink.SetEnabled(false);
        engine::SetColor(area, isOwn ? own : none, false);
        if (std::ranges::find(blinking, town->state) == blinking.end()) continue;
        // Blinking starts from red in both cases: an own state swings to yellow, one that is not
        // held fades to transparent.
        blink.from = own;
        blink.to = isOwn ? lit : none;
        blink.duration = 0.5f;
        blink.loopType = engine::LoopType::pingPong;
        blink.SetEnabled(true);
    }
}
