/*
 * Gives a manager component a fresh tagged object of its own, after destroying leftovers with the
 * same tag and name.
 */
#include "core/singleton.h"

#include "engine/objects/stage.h"

engine::Component& detail::MakeManager(const engine::ComponentClass& type, std::string_view objectName,
                                       bool keepAcrossScenes) {
    engine::Stage& stage = engine::Stage::Current();
    // Other managers carry the tag too, so the name decides which object goes.
    for (engine::Object* left : stage.FindByTag(singletonTag))
        if (left->name() == objectName) left->DestroyNow();
    engine::Object* const object = stage.Create(objectName);
    object->tag = singletonTag;
    if (keepAcrossScenes) object->KeepAcrossScenes();
    return *object->Add(type);
}
