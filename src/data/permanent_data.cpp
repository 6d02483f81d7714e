#include "data/permanent_data.h"

#include <atomic>
#include <thread>

#include "core/resource_manager.h"

PermanentData::PermanentData() = default;
PermanentData::~PermanentData() = default;

PermanentData& PermanentData::instance() {
    static PermanentData data;
    return TableBase::inUse ? *static_cast<PermanentData*>(TableBase::inUse) : data;
}

PermanentData::Use::Use(PermanentData& data) { TableBase::inUse = &data; }
PermanentData::Use::~Use() { TableBase::inUse = nullptr; }

void PermanentData::Reload(const ReadAsset& readAsset) {
    std::vector<std::optional<std::string>> assets;
    std::size_t size = 0;
    for (const TableBase* table : m_loadOrder) {
        assets.push_back(readAsset("PermanentData/" + table->name() + ".asset"));
        if (assets.back()) size += assets.back()->size();
    }

    std::vector<std::exception_ptr> errors(m_loadOrder.size());
    std::atomic<std::size_t> next = 0;
    const auto loadTables = [&] {
        for (std::size_t i; (i = next++) < m_loadOrder.size();) {
            try {
                m_loadOrder[i]->Load(std::move(assets[i]));
            } catch (...) {
                errors[i] = std::current_exception();
            }
        }
    };
    {
        // The player waits until the tables are loaded, so another core helps for each megabyte.
        std::vector<std::jthread> helpers(
            std::min<std::size_t>(std::thread::hardware_concurrency(), size >> 20));
        for (std::jthread& helper : helpers) helper = std::jthread(loadTables);
        loadTables();
    }
    for (const std::exception_ptr& error : errors)
        if (error) std::rethrow_exception(error);
}

void PermanentData::Reload() {
    Reload(
        [](const std::string& path) { return ResourceManager::instance().LoadResource<std::string>(path); });
}
