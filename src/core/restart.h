// Back to the first scene without ending the process: after a logout, a change of language, a lost
// connection.
#pragma once

#include "core/steps.h"
#include "engine/objects/object.h"

namespace Util {

// Begins the restart. Ask for it from anywhere; the scene "Restart" does the rest.
void Restart();
// Ends the client. Where the device's maker doesn't let it do so, it begins anew.
void QuitApplication();

}  // namespace Util

// The steps of a restart, in order; features register code for them.
enum class RestartStep {
    clearRequests,
    dropMyUserData,
    clearGuildData,
    // In the scene "Restart", once all objects are marked to go:
    dropServerSetting,
    clearLocalisation,
    leaveClassicMode,
    count
};

// Sits in the scene "Restart".
class Restart : public engine::Component {
public:
    // Objects at the top of the scene that a restart spares, unless they are managers.
    static void AddDontDestroyGameObject(engine::Object* go);
    static void RemoveDontDestroyGameObject(engine::Object* go);

    void OnCreated() override { AddDontDestroyGameObject(&object()); }
    void OnStarted() override { StartRoutine(Sweep()); }

private:
    engine::Routine Sweep();

    static inline std::vector<engine::Ref<engine::Object>> ms_dontDestroyGameObjects;
};
