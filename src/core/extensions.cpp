#include "core/extensions.h"

#include "core/game_object_pool.h"

void Extensions::DeleteChild(engine::Object& parent) {
    while (parent.childCount() > 0) parent.Child(parent.childCount() - 1)->DestroyNow();
}

void Extensions::DisposeChild(engine::Object& parent) {
    GameObjectPool& pool = GameObjectPool::instance();
    while (parent.childCount() > 0) {
        engine::Object* const child = parent.Child(parent.childCount() - 1);
        child->SetParent(
            &pool.parentTrans());  // hidden at once, also when it only goes at the end of the frame
        pool.DisposeObject(child);
    }
}
