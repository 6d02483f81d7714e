/*
 * Multiplies the start size of the particle systems below it once, on creation; running it again
 * would scale them twice.
 */
#include "ui/widgets/particle_resizer.h"

#include "core/scene_util.h"
#include "engine/drawing/particle_system.h"

COMPONENT(ParticleResizer)

void ParticleResizer::OnCreated() {
    for (auto* const effect : object().GetAllInChildren<engine::ParticleSystem>(true))
        effect->startSizeMultiplier *= Util::GetAspectMagic();
}
