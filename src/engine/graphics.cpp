/*
 * Sets up the graphics with the sorting layers from a content file, in the order of its lines;
 * without the file there are none.
 */
#include "engine/graphics.h"

#include "engine/application.h"
#include "engine/resources.h"

namespace engine {

Graphics& Graphics::Current() { return Application::instance().graphics(); }

Graphics::Graphics(const Options& options, const Resources& resources) : m_options(options) {
    std::string_view text;
    const auto file = resources.Read("SortingLayers.txt");
    for (text = file ? *file : std::string_view(); !text.empty();) {
        // A closing line break adds no layer, but a blank line in between does.
        const std::size_t end = text.find('\n');
        m_sortingLayers.emplace_back(text.substr(0, end));
        text = end == std::string_view::npos ? std::string_view() : text.substr(end + 1);
    }
}

Graphics::~Graphics() = default;

}  // namespace engine
