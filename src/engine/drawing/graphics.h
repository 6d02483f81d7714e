// The window, or its headless stand-in, and the order in which everything appears in it.
#pragma once

#include <compare>
#include <string>
#include <vector>

#include "engine/drawing/canvas.h"
#include "engine/objects/name.h"

namespace engine {

class Camera;
class DrawGroup;
class Drawable;
class Resources;

class Graphics {
public:
    struct Options {
        int width = 1280, height = 720;
        bool headless = true;  // only main shows a window; pictures can be taken without one
        std::string title;
    };

    Graphics(const Options& options, const Resources& resources);
    Graphics(const Graphics&) = delete;
    static Graphics& Current();  // the graphics of the running application

    int width() const { return m_options.width; }
    int height() const { return m_options.height; }
    Vec2 size() const { return {static_cast<float>(width()), static_cast<float>(height())}; }
    void SetResolution(int width, int height, bool fullScreen = false);
    bool isFullScreen() const { return m_isFullScreen; }
    // The sizes that a full screen can have, the largest first; a headless application makes some up.
    std::vector<Vec2> ScreenSizes() const;
    // The number of the screen's refreshes for which a frame stands; 0 doesn't wait for them.
    void SetVSyncCount(int count);

    // Draws what all cameras see and shows it; a headless application doesn't show its frames. What looks as
    // in the frame before isn't drawn again.
    void DrawFrame() {
        if (m_options.headless) return;
        Draw();
        Present();
    }
    void Draw();
    void Present();
    void DrawAnew() { m_picture = nullptr; }          // for a window that has lost its picture
    const Drawing& shown() const { return m_shown; }  // the last frame
    // Whether the player looks on while another window has the focus. If not, there are fewer frames then.
    bool isWatched = false;
    // Draws a frame and gives it as a picture.
    Pixels TakePicture();
    bool SavePicture(const std::string& file) { return TakePicture().SavePng(file); }

    // For cameras and drawables.
    const std::vector<Camera*>& cameras() const { return m_cameras; }  // ordered by depth
    void Show(Camera& camera, bool shown);
    void Show(Drawable& drawable, bool shown);
    void ChangeOrder() { m_orderChanged = true; }
    void Render(Camera& camera);  // draws the camera's view into its target
    int SortingLayer(Name layer) const;
    Pixels Read(const Texture& texture);  // reads the texture back from the graphics card

    // The order in which drawables cover each other; see drawable.h.
    struct Order {
        int outerLayer, outerOrder;
        std::int64_t group;  // panels of one depth don't mix
        int innerLayer, innerOrder;
        std::int64_t age;
        friend auto operator<=>(const Order&, const Order&) = default;
    };
    Order OrderOf(const Drawable& drawable) const;

private:
    struct Entry {
        Drawable* drawable;  // none once the drawable has gone
        DrawGroup* group;
        Name layer;
        Order order;
    };

    void Open();
    void Sort();
    void DrawCameras();
    void Paint(const Drawing::Area& part);
    Drawing::Area whole() const { return {0, 0, width(), height()}; }
    void DrawCamera(Camera& camera, Vec2 targetSize);
    void EnterGroup(DrawGroup* group, const Placement& view);

    Options m_options;
    std::vector<Name> m_sortingLayers;
    std::vector<Camera*> m_cameras;
    std::vector<Entry> m_entries;
    bool m_orderChanged = false;
    unsigned m_treeVersion = 0;
    int m_vSyncCount = 1;
    bool m_isFullScreen = false;
    std::uint64_t m_presentedAt = 0;  // in milliseconds
    Canvas m_canvas;
    Drawing m_shown;
    std::shared_ptr<Texture> m_picture;  // what the window shows; none when all must be drawn
    bool m_hasChanged = true;
};

}  // namespace engine
