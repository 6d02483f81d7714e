/*
 * Gets the listed templates one at a time: the first list in the scene's preload step, the second
 * in OnUpdate while the load indicator isn't loading. OnCreated has to fill both lists before.
 */
#include "core/looks/prefab_preloader.h"

#include "core/looks/prefabs_lib.h"
#include "core/zorvik_load_indicator.h"
#include "engine/drawing/text.h"

COMPONENT(PrefabPreloader)

static engine::Ref<PrefabPreloader> ofThisScene;
// Only registers the step at program start; the scene's preloader is looked up when the step runs,
// and without one nothing is left to load.
static const bool preloads =
    Steps<SceneStep>::Fill(SceneStep::preload, [] { return ofThisScene ? ofThisScene->LoadAtOnce() : 0; });

void PrefabPreloader::Describe(engine::ComponentClass& type) {
    type.Field("atOnce", &PrefabPreloader::m_atOnceList);
    type.Field("later", &PrefabPreloader::m_laterList);
}

void PrefabPreloader::OnCreated() {
    ofThisScene = this;
    const auto split = [](const std::string& list) {
        const auto paths = text::SplitFilled(list, '|');
        // Reversed, so that pop_back takes the paths in the written order without moving the rest.
        return std::vector<std::string>(paths.rbegin(), paths.rend());
    };
    m_atOnce = split(m_atOnceList);
    m_later = split(m_laterList);
}

int PrefabPreloader::LoadNext(std::vector<std::string>& paths) {
    if (paths.empty()) return 0;
    PrefabsLib::GetPrefab(paths.back());
    paths.pop_back();
    return static_cast<int>(paths.size());
}

int PrefabPreloader::LoadAtOnce() { return LoadNext(m_atOnce); }

void PrefabPreloader::OnUpdate() {
    if (!ZorvikLoadIndicator::instance().isLoading()) LoadNext(m_later);
}
