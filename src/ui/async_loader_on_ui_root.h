// Creates the screens that a scene needs from its first moment, behind the loading screen, one a frame:
//     <AsyncLoaderOnUIRoot asyncLoadInfos="Menu=Prefabs/WorldMap/Menu|Side/Chat=Prefabs/Chat/Chat"/>
// "Side/Chat" is created below the scene's object "Side", others on the UI root.
#pragma once

#include "ui/ui_components.h"

class AsyncLoaderOnUIRoot : public engine::Component {
public:
    static void Describe(engine::ComponentClass& type);
    static AsyncLoaderOnUIRoot* instance() { return ms_instance; }  // the scene's loader, or none

    // Creates the last screen that is left, and answers how many are left after that.
    int LoadNext();

    void OnCreated() override { ms_instance = this; }

private:
    static inline engine::Ref<AsyncLoaderOnUIRoot> ms_instance;
    std::vector<UIComponentsHolder::PathInfo> m_asyncLoadInfos;
};
