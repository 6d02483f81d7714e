/*
 * Creates a scene's listed screens step by step. The function registered for loadInterface calls
 * LoadNext on the current loader; each call uses up one entry and returns how many remain, or 0
 * when there is no loader.
 */
#include "ui/async_loader_on_ui_root.h"

#include "core/resource_manager.h"
#include "core/zorvik_load_indicator.h"
#include "ui/construction.h"

COMPONENT(AsyncLoaderOnUIRoot)

[[maybe_unused]] static const bool loadsScreens = Steps<SceneStep>::Fill(SceneStep::loadInterface, [] {
    AsyncLoaderOnUIRoot* const loader = AsyncLoaderOnUIRoot::instance();
    return loader ? loader->LoadNext() : 0;
});

void AsyncLoaderOnUIRoot::Describe(engine::ComponentClass& type) {
    type.Field("asyncLoadInfos", &AsyncLoaderOnUIRoot::m_asyncLoadInfos);
}

int AsyncLoaderOnUIRoot::LoadNext() {
    if (m_asyncLoadInfos.empty()) return 0;
    // The list is used from its end, so an entry that is another's parent must stand after it.
    const UIComponentsHolder::PathInfo info = m_asyncLoadInfos.back();
    m_asyncLoadInfos.pop_back();
    const auto* const screen = ResourceManager::instance().LoadResource<engine::Object>(info.path);
    if (!screen) engine::LogWarning("no template " + info.path);
    const std::size_t slash = info.name.rfind('/');
    engine::Object* const parent =
        slash == std::string::npos ? Util::GetUIRoot() : Util::GetUIObjectOnRoot(info.name.substr(0, slash));
    // Without a slash, npos + 1 wraps to 0 and substr keeps the whole name; "Side/Chat" has its
    // slash at 4 and gives "Chat".
    engine::Object* const object = Util::InstantiateOn(
        screen, parent, {.preserveLocalPosition = true, .targetName = info.name.substr(slash + 1)});
    if (object) object->SetActive(true);
    return static_cast<int>(m_asyncLoadInfos.size());
}
