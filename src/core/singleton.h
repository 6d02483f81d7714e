// The managers: components of which there is one, made when it is first asked for, on an object of its own.
//
//     class CentralTimer : public Singleton<CentralTimer> { … };      // lives across scenes
//     class TimeController : public SceneSingleton<TimeController> { … };  // goes with its scene
//
// Asking for the instance of a manager that is gone makes a new one: teardown code asks hasInstance first.
#pragma once

#include "engine/objects/object.h"

// The tag of every manager's object. A restart destroys all that carry it.
inline constexpr const char* singletonTag = "singleton";

namespace detail {

// Makes the manager's object in place of any left over from before.
engine::Component& MakeManager(const engine::ComponentClass& type, std::string_view objectName,
                               bool keepAcrossScenes);

}  // namespace detail

template <class T>
class Singleton : public engine::Component {
public:
    static T& instance() {
        if (T* const live = ms_instance) return *live;
        // The created hook of a singleton runs before the singleton counts as made.
        if (ms_isMaking) throw std::logic_error("----!!!!!!!!!!! recurive creating singleton !!!!!!!!!!----");
        ms_isMaking = true;
        const std::unique_ptr<bool, void (*)(bool*)> made(&ms_isMaking, [](bool* flag) { *flag = false; });
        const auto& type = engine::ComponentClass::Of<T>();
        T& manager = static_cast<T&>(::detail::MakeManager(type, "(singleton) " + type.name(), true));
        ms_instance = &manager;
        return manager;
    }
    static bool HasInstance() { return ms_instance != nullptr; }
    static void DestroyInstance() {
        if (T* const live = std::exchange(ms_instance, nullptr)) live->object().Destroy();
    }

    void OnApplicationQuit() override { DestroyInstance(); }

private:
    static inline engine::Ref<T> ms_instance;
    static inline bool ms_isMaking = false;
};

template <class T>
class SceneSingleton : public engine::Component {
public:
    static T& instance() {
        if (T* const live = ms_instance) return *live;
        const auto& type = engine::ComponentClass::Of<T>();
        T& manager = static_cast<T&>(::detail::MakeManager(type, "(scene (singleton) " + type.name(), false));
        ms_instance = &manager;
        return manager;
    }
    static bool hasInstance() { return ms_instance != nullptr; }

    void OnApplicationQuit() override {
        if (T* const live = ms_instance) live->object().DestroyNow();
    }

private:
    static inline engine::Ref<T> ms_instance;
};
