#include "core/extensions.h"

#include "core/game_object_pool.h"

void Extensions::DeleteChild(engine::Object& parent) {
    for (int i = parent.childCount(); i-- > 0;)
        if (engine::Object* const child = parent.Child(i)) child->DestroyNow();
}

void Extensions::DisposeChild(engine::Object& parent) {
    GameObjectPool& pool = GameObjectPool::instance();
    for (int i = parent.childCount(); i-- > 0;) {
        engine::Object* const child = parent.Child(i);
        if (!child) continue;
        child->SetParent(
            &pool.parentTrans());  // hidden at once, also when it only goes at the end of the frame
        pool.DisposeObject(child);
    }
}
