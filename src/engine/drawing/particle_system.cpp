/*
 * Moves, sends out and draws particles. Each frame OnUpdate hands the time passed to Advance,
 * which moves and removes the old particles first and then, while playing, sends out new ones
 * through Emit. Stopping ends only the sending. m_time measures the current round and m_due
 * carries the fraction of a particle still owed from one frame to the next.
 */
#include "engine/drawing/particle_system.h"

#include "engine/application.h"

namespace engine {

COMPONENT(ParticleSystem)

void ParticleSystem::Describe(ComponentClass& type) {
    Renderer::Describe(type);
    type.Field("sprite", &ParticleSystem::sprite);
    type.Field("playsAtOnce", &ParticleSystem::playsAtOnce);
    type.Field("loops", &ParticleSystem::loops);
    type.Field("duration", &ParticleSystem::duration);
    type.Field("rate", &ParticleSystem::rate);
    type.Field("burst", &ParticleSystem::burst);
    type.Field("most", &ParticleSystem::most);
    type.Field("area", &ParticleSystem::area);
    type.Field("lifetime", &ParticleSystem::lifetime);
    type.Field("speed", &ParticleSystem::speed);
    type.Field("direction", &ParticleSystem::direction);
    type.Field("startSize", &ParticleSystem::startSize);
    type.Field("startLifetimeMultiplier", &ParticleSystem::startLifetimeMultiplier);
    type.Field("startSizeMultiplier", &ParticleSystem::startSizeMultiplier);
    type.Field("gravity", &ParticleSystem::gravity);
    type.Field("endSize", &ParticleSystem::endSize);
    type.Field("startColor", &ParticleSystem::startColor);
    type.Field("endColor", &ParticleSystem::endColor);
    type.Operation("Play", &ParticleSystem::Play);
    type.Operation("Stop", &ParticleSystem::Stop);
    type.Operation("Restart", &ParticleSystem::Restart);
}

void ParticleSystem::OnEnabled() {
    if (playsAtOnce) Restart();
}

void ParticleSystem::OnUpdate() { Advance(Application::instance().time().delta); }

void ParticleSystem::Play() {
    if (m_isPlaying) return;
    m_isPlaying = true;
    // The time is zero only at the start of a round, so going on after a stop in the middle
    // doesn't repeat the burst.
    if (m_time == 0) Emit(burst);
}

void ParticleSystem::Stop() { m_isPlaying = false; }

void ParticleSystem::Restart() {
    m_particles.clear();
    m_time = m_due = 0;
    // Play does nothing while this is set, so it must be cleared before the call.
    m_isPlaying = false;
    Play();
}

void ParticleSystem::Prewarm(float seconds) {
    // Short steps spread the particles over the time, instead of sending all out at one age. For
    // 0.6 seconds the steps are 0.25, 0.25 and 0.1.
    constexpr float step = 0.25f;
    for (; seconds > 0; seconds -= step) Advance(std::min(step, seconds));
}

float ParticleSystem::Pick(Vec2 range) {
    // The unsigned product wraps around by design. The upper 24 bits are used since a float holds
    // them exactly, which gives a share from 0 to just below 1.
    m_random = m_random * 1664525 + 1013904223;
    return Lerp(range.x, range.y, static_cast<float>(m_random >> 8) / (1 << 24));
}

void ParticleSystem::Emit(int count) {
    m_particles.reserve(static_cast<std::size_t>(most));
    // What goes beyond the limit is dropped, not sent later.
    for (; count > 0 && m_particles.size() < static_cast<std::size_t>(most); --count) {
        Particle particle;
        particle.place.x = Pick({-area.x / 2, area.x / 2});
        particle.place.y = Pick({-area.y / 2, area.y / 2});
        // The factor is pi / 180, from degrees to radians.
        const float angle = Pick(direction) * 0.017453292f, pace = Pick(speed);
        particle.velocity = Vec2{std::cos(angle), std::sin(angle)} * pace;
        particle.size = Pick(startSize) * startSizeMultiplier;
        particle.lifetime = Pick(lifetime) * startLifetimeMultiplier;
        particle.age = 0;
        m_particles.push_back(particle);
    }
}

void ParticleSystem::Advance(float seconds) {
    for (Particle& particle : m_particles) {
        particle.age += seconds;
        particle.velocity += gravity * seconds;
        particle.place += particle.velocity * seconds;
    }
    // Goes before Emit, so that the particles that have ended make room below the limit.
    std::erase_if(m_particles, [](const Particle& particle) { return particle.age >= particle.lifetime; });
    if (!m_isPlaying) return;

    m_time += seconds;
    m_due += rate * seconds;
    Emit(static_cast<int>(m_due));
    // With a rate of 10 and frames of 0.016 seconds, m_due grows by 0.16. The seventh frame brings
    // it to 1.12: one particle is sent and 0.12 is kept.
    m_due -= std::floor(m_due);
    if (m_time < duration) return;
    if (loops) {
        // Keeps what went beyond the end: 1.02 of 1 second becomes 0.02. The lower bound keeps
        // fmod from dividing by zero.
        m_time = std::fmod(m_time, std::max(duration, 0.01f));
        Emit(burst);
    } else {
        Stop();
    }
}

void ParticleSystem::Draw(Canvas& canvas) {
    if (m_particles.empty()) return;
    const Look look = LookOf(sprite.texture);
    const Rect part = sprite ? sprite.Coordinates() : Rect{0, 0, 1, 1};
    for (const Particle& particle : m_particles) {
        const float share = particle.age / particle.lifetime,
                    size = particle.size * Lerp(1.f, endSize, share);
        canvas.Quad(look.texture, {particle.place.x - size / 2, particle.place.y - size / 2, size, size},
                    part, look.tint * Lerp(startColor, endColor, share), look.blend);
    }
}

}  // namespace engine
