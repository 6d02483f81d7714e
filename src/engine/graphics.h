// The window, or its headless stand-in, and everything that is to be seen in it.
#pragma once

#include <string>
#include <vector>

#include "engine/canvas.h"
#include "engine/name.h"

namespace engine {

class Camera;
class DrawGroup;
class Drawable;
class Resources;

class Graphics {
public:
    struct Options {
        int width = 1280, height = 720;
        bool headless = true;  // nothing is shown; pictures can still be taken
        std::string title;
    };

    explicit Graphics(const Options& options, const Resources& resources);
    ~Graphics();
    Graphics(const Graphics&) = delete;
    static Graphics& Current();  // the running application's

    int width() const { return m_options.width; }
    int height() const { return m_options.height; }

private:
    friend class DrawGroup;
    friend class Drawable;
    friend int SortingLayerOrder(Name layer);

    Options m_options;
    std::vector<Name> m_sortingLayers;
    std::vector<Drawable*> m_drawables;
    bool m_orderChanged = false;
};

}  // namespace engine
