// Many small pictures that fly off and fade: dust, sparks, snow.
#pragma once

#include "engine/drawing/renderer.h"

namespace engine {

class ParticleSystem : public Renderer {
public:
    static void Describe(ComponentClass& type);

    void Play();                  // goes on where it was stopped
    void Stop();                  // those in the air fly on
    void Restart();               // from its first moment, with none in the air
    void Prewarm(float seconds);  // as if it had been playing for so long
    bool IsPlaying() const { return m_isPlaying; }
    bool IsAlive() const { return m_isPlaying || !m_particles.empty(); }

    SpriteFrame sprite;
    bool playsAtOnce = true;  // whenever it becomes active
    bool loops = true;
    float duration = 1;  // how long it sends them out
    float rate = 10;     // how many a second …
    int burst = 0;       // … and at the beginning
    int most = 200;      // at a time
    // What each begins with; the ranges run from x to y.
    Vec2 area;  // they come from anywhere within, around the object's place
    Vec2 lifetime{1, 1};
    Vec2 speed{1, 1};
    Vec2 direction{0, 360};  // degrees
    Vec2 startSize{0.1f, 0.1f};
    float startLifetimeMultiplier = 1, startSizeMultiplier = 1;
    // What becomes of them.
    Vec2 gravity;
    float endSize = 1;  // times what it began with
    Color startColor, endColor{1, 1, 1, 0};

    void OnEnabled() final;
    void OnUpdate() final;
    void Draw(Canvas& canvas) override;

private:
    struct Particle {
        Vec2 place, velocity;
        float size, age, lifetime;
    };

    void Advance(float seconds);
    void Emit(int count);
    float Pick(Vec2 range);

    std::vector<Particle> m_particles;
    float m_time = 0, m_due = 0;
    bool m_isPlaying = false;
    std::uint32_t m_random = 1;  // of its own: the game's draws must not depend on what is shown
};

}  // namespace engine
