// A particle system sends out many small pictures that fly off and fade: dust, sparks, snow.
#pragma once

#include "engine/drawing/renderer.h"

namespace engine {

class ParticleSystem : public Renderer {
public:
    static void Describe(ComponentClass& type);

    void Play();                  // goes on where it was stopped
    void Stop();                  // particles in the air fly on
    void Restart();               // starts from the first moment, without particles in the air
    void Prewarm(float seconds);  // continues as if it had been playing for so many seconds
    bool IsPlaying() const { return m_isPlaying; }
    bool IsAlive() const { return m_isPlaying || !m_particles.empty(); }

    SpriteFrame sprite;
    bool playsAtOnce = true;  // plays whenever its object becomes active
    bool loops = true;
    float duration = 1;  // seconds for which particles are sent out
    float rate = 10;     // particles a second
    int burst = 0;       // particles at the first moment
    int most = 200;      // particles in the air at most
    // Ranges for the first values of each particle, from x to y.
    Vec2 area;  // particles start anywhere within, around the object's place
    Vec2 lifetime{1, 1};
    Vec2 speed{1, 1};
    Vec2 direction{0, 360};  // in degrees
    Vec2 startSize{0.1f, 0.1f};
    float startLifetimeMultiplier = 1, startSizeMultiplier = 1;
    // How particles change while they fly.
    Vec2 gravity;
    float endSize = 1;  // factor of the size at the end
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
    // a random source of its own: the game's draws must not depend on what is shown
    std::uint32_t m_random = 1;
};

}  // namespace engine
