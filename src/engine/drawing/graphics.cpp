/*
 * Keeps the cameras and drawables that are shown, sorts them when something has changed, and draws
 * them through one canvas. For a frame, Draw records what the cameras see, compares the record
 * with that of the last frame and paints the areas that differ; Present then waits for its time
 * and shows the result. Pictures and camera targets take the same way without the comparison.
 * Whatever draws calls Open first, because a headless application has no renderer until then.
 */
#include "engine/drawing/graphics.h"

#include <SDL2/SDL.h>

#include "engine/application.h"
#include "engine/drawing/camera.h"
#include "engine/drawing/drawable.h"
#include "engine/drawing/font.h"
#include "engine/files/resources.h"
#include "engine/log.h"

namespace engine {
namespace {

// The process has one window; applications that follow each other in tests share it.
struct Window {
    SDL_Window* window = nullptr;
    SDL_Renderer* renderer = nullptr;
    bool keepsPicture = false;  // what was drawn into the window is still there after it was shown
} shared;

// Whether the processor draws: then the window has one buffer, and to copy a picture there costs as much as
// to draw it.
bool IsWithoutCard(SDL_Renderer* renderer) {
    SDL_RendererInfo info;
    if (SDL_GetRendererInfo(renderer, &info) == 0 && info.flags & SDL_RENDERER_SOFTWARE) return true;
    constexpr unsigned nameOfRenderer = 0x1F01;  // GL_RENDERER
    using GetString = const char* (*)(unsigned);
    // A driver that computes on the processor can pass for a graphics card in SDL's flags, so the
    // name of the OpenGL renderer is asked, too.
    const auto getString = reinterpret_cast<GetString>(SDL_GL_GetProcAddress("glGetString"));
    const char* const name = getString ? getString(nameOfRenderer) : nullptr;
    return name && std::string_view(name).starts_with("llvmpipe");
}

// Draws into a texture for a while, also in the middle of another picture: sheets are recoloured when they
// are first seen.
struct TargetScope {
    explicit TargetScope(SDL_Texture* target) { SDL_SetRenderTarget(shared.renderer, target); }
    ~TargetScope() { SDL_SetRenderTarget(shared.renderer, before); }
    // Initialized before the constructor's body runs, so it holds the old target and not the new
    // one.
    SDL_Texture* const before = SDL_GetRenderTarget(shared.renderer);
};

// Reads whatever target is set, so the caller's TargetScope must still be alive.
Pixels ReadTarget(int width, int height) {
    Pixels picture(width, height);
    SDL_RenderReadPixels(shared.renderer, nullptr, SDL_PIXELFORMAT_RGBA32, picture.data.data(),
                         width * static_cast<int>(sizeof(Rgba)));
    return picture;
}

// The viewport is in fractions with y upwards, the result in pixels with y downwards. Edges are
// rounded, not sizes, so that neighbours meet: on 101 pixels the left half goes from 0 to 51 and
// the right half begins at 51, with a width of 50.
SDL_Rect PixelArea(const Camera& camera, Vec2 target) {
    const Rect& part = camera.viewport;
    const auto pixel = [](float value) { return static_cast<int>(std::lround(value)); };
    const int left = pixel(part.x * target.x), right = pixel((part.x + part.width) * target.x);
    const int top = pixel((1 - part.y - part.height) * target.y), bottom = pixel((1 - part.y) * target.y);
    return {left, top, right - left, bottom - top};
}

}  // namespace

Graphics& Graphics::Current() { return Application::instance().graphics(); }

Graphics::Graphics(const Options& options, const Resources& resources) : m_options(options) {
    const auto file = resources.Read("SortingLayers.txt");
    // A line break at the end adds no layer, but an empty line in between counts as one and moves
    // those after it.
    for (std::string_view text = file ? *file : std::string_view(); !text.empty();) {
        const std::size_t end = text.find('\n');
        m_sortingLayers.emplace_back(text.substr(0, end));
        text = end == std::string_view::npos ? std::string_view() : text.substr(end + 1);
    }
    if (!m_options.headless) Open();
}

void Graphics::Open() {
    if (!shared.window) {
        if (m_options.headless) SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
        SDL_InitSubSystem(SDL_INIT_VIDEO);
        shared.window =
            SDL_CreateWindow(m_options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width(),
                             height(), m_options.headless ? SDL_WINDOW_HIDDEN : SDL_WINDOW_RESIZABLE);
        if (shared.window) {
            const Uint32 wish = m_options.headless ? 0 : SDL_RENDERER_PRESENTVSYNC;
            shared.renderer = SDL_CreateRenderer(shared.window, -1, wish);
        }
        if (!shared.renderer) throw std::runtime_error(std::string("no window: ") + SDL_GetError());
        shared.keepsPicture = !m_options.headless && IsWithoutCard(shared.renderer);
    }
    m_canvas.m_renderer = shared.renderer;
}

void Graphics::SetResolution(int width, int height, bool fullScreen) {
    m_options.width = width;
    m_options.height = height;
    m_isFullScreen = fullScreen;
    if (m_options.headless) return;
    SDL_DisplayMode wanted{}, mode;
    wanted.w = width;
    wanted.h = height;
    if (SDL_GetClosestDisplayMode(SDL_GetWindowDisplayIndex(shared.window), &wanted, &mode))
        SDL_SetWindowDisplayMode(shared.window, &mode);
    // Full screen takes the display mode that was set just before; the size and position below are
    // for a window.
    SDL_SetWindowFullscreen(shared.window, fullScreen ? SDL_WINDOW_FULLSCREEN : 0);
    if (fullScreen) return;
    SDL_SetWindowSize(shared.window, width, height);
    const int middle = SDL_WINDOWPOS_CENTERED_DISPLAY(SDL_GetWindowDisplayIndex(shared.window));
    SDL_SetWindowPosition(shared.window, middle, middle);  // a larger window could leave the screen
}

std::vector<Vec2> Graphics::ScreenSizes() const {
    std::vector<Vec2> sizes = {{1920, 1080}, {1600, 900}, {1280, 720}};  // common ones, for windows
    if (m_options.headless) return sizes;
    const int display = SDL_GetWindowDisplayIndex(shared.window);
    for (int i = 0; i < SDL_GetNumDisplayModes(display); ++i) {
        SDL_DisplayMode mode;
        if (SDL_GetDisplayMode(display, i, &mode) != 0) continue;
        sizes.emplace_back(static_cast<float>(mode.w), static_cast<float>(mode.h));
    }
    if (SDL_Rect screen; SDL_GetDisplayBounds(display, &screen) == 0)
        std::erase_if(sizes, [&](Vec2 size) {
            return size.x > static_cast<float>(screen.w) || size.y > static_cast<float>(screen.h);
        });
    // A screen lists a size again for each refresh rate. Sorting puts equal sizes side by side,
    // which std::unique needs.
    std::ranges::sort(sizes, std::greater(), [](Vec2 size) { return std::pair(size.x, size.y); });
    sizes.erase(std::unique(sizes.begin(), sizes.end()), sizes.end());
    return sizes;
}

void Graphics::SetVSyncCount(int count) {
    m_vSyncCount = count;
    if (!m_options.headless) SDL_RenderSetVSync(shared.renderer, count > 0);
}

// ---- Showing and hiding

void Graphics::Show(Camera& camera, bool shown) {
    // A camera that is shown again goes to the end without being listed twice. As Sort is stable,
    // it is then drawn after others of its depth.
    std::erase(m_cameras, &camera);
    if (shown) m_cameras.push_back(&camera);
}

void Graphics::Show(Drawable& drawable, bool shown) {
    m_orderChanged = true;
    // The place alone proves nothing: it starts at 0 and remains after hiding, when another
    // drawable may stand there. The entry must point back.
    const bool isListed =
        drawable.m_place < m_entries.size() && m_entries[drawable.m_place].drawable == &drawable;
    if (shown == isListed) return;  // its own disabled hook can switch a drawable on again
    if (shown) {
        if (m_entries.size() == m_entries.capacity()) {  // runs without drawing never sort
            // A full list first drops its empty entries and may then have room without growing.
            // The others move up, so their places are written anew.
            std::erase_if(m_entries, [](const Entry& entry) { return !entry.drawable; });
            for (std::size_t i = 0; i < m_entries.size(); ++i) m_entries[i].drawable->m_place = i;
        }
        drawable.m_place = m_entries.size();
        m_entries.push_back({&drawable, nullptr, {}, {}});
    } else {
        // The entry is emptied but not removed, so that the places of the others stay right and
        // DrawCamera can go on with its index.
        m_entries[drawable.m_place].drawable = nullptr;
    }
}

int Graphics::SortingLayer(Name layer) const {
    static const Name common = "Default";
    const auto place = std::ranges::find(m_sortingLayers, layer);
    // An unlisted layer counts as "Default": with Back, Default and Front listed, it gets 1. If
    // "Default" isn't listed either, the result is 0, which also ends the recursion.
    if (place != m_sortingLayers.end()) return static_cast<int>(place - m_sortingLayers.begin());
    return layer == common ? 0 : SortingLayer(common);
}

Graphics::Order Graphics::OrderOf(const Drawable& drawable) const {
    const int layer = SortingLayer(drawable.sortingLayer()), order = drawable.order();
    const DrawGroup* const group = drawable.group();
    // Without a group, the drawable's own layer and order stand where a panel's layer and depth
    // would. So a sprite of order 5 covers a whole panel of depth 3 in the same layer, whatever
    // the orders within the panel.
    if (!group) return {layer, order, 0, 0, 0, drawable.m_age};
    return {SortingLayer(group->sortingLayer()),
            group->depth(),
            group->object().id(),
            layer,
            order,
            drawable.m_age};
}

void Graphics::Sort() {
    // Nothing announces a new camera depth, so this is checked each time, before the early return
    // for drawables.
    if (!std::ranges::is_sorted(m_cameras, {}, &Camera::depth))
        std::ranges::stable_sort(m_cameras, {}, &Camera::depth);
    // A drawable that moves in the tree can come under another group without any setter being
    // called.
    const unsigned treeVersion = Stage::Current().treeVersion();
    if (!m_orderChanged && treeVersion == m_treeVersion) return;
    m_orderChanged = false;
    m_treeVersion = treeVersion;

    // Must come first: the loop below follows each pointer.
    std::erase_if(m_entries, [](const Entry& entry) { return !entry.drawable; });
    for (Entry& entry : m_entries) {
        const Drawable& drawable = *entry.drawable;
        entry.layer = drawable.object().layer();
        entry.group = drawable.group();
        entry.order = OrderOf(drawable);
    }
    std::ranges::sort(m_entries, {}, &Entry::order);
    for (std::size_t i = 0; i < m_entries.size(); ++i) m_entries[i].drawable->m_place = i;
}

// ---- Drawing

void Graphics::Draw() {
    Open();
    m_hasChanged = false;
    if (!m_options.headless) {
        if (SDL_GetWindowFlags(shared.window) & SDL_WINDOW_MINIMIZED) return;
        // The player can resize the window, so the size is taken from it for each frame. A new
        // size then leads to a new picture below.
        SDL_GetRendererOutputSize(shared.renderer, &m_options.width, &m_options.height);
    }
    DrawCameras();
    const bool isNew = !m_picture || m_picture->size() != size();
    if (isNew) m_picture = Texture::ForDrawing(width(), height());
    // Without an earlier picture of this size there is nothing to build on, so everything counts
    // as changed.
    const auto changed = isNew ? std::vector{whole()} : m_canvas.m_drawing.DifferencesFrom(m_shown, whole());
    m_hasChanged = !changed.empty();
    if (m_hasChanged) {
        // No target means the window itself, which is possible if it keeps its contents. Otherwise
        // the areas go into m_picture, since a window's buffer may hold anything after it was
        // shown.
        const TargetScope scope(shared.keepsPicture ? nullptr : m_picture->Upload(shared.renderer));
        for (const Drawing::Area& part : changed) Paint(part);
    }
    // The new record becomes the one to compare with next time; swapping spares a copy.
    std::swap(m_shown, m_canvas.m_drawing);
}

void Graphics::Present() {
    constexpr int inBackground = 4, withoutCard = 2;  // in refreshes of the screen
    const bool isResting = !isWatched && !(SDL_GetWindowFlags(shared.window) & SDL_WINDOW_INPUT_FOCUS);
    // A frame without changes isn't handed to the driver, which then can't wait for the screen. At
    // least one refresh is waited for here, or the loop would run without pause even when the
    // count is 0.
    const int least = !m_hasChanged ? 1 : shared.keepsPicture ? withoutCard : 0;
    const int refreshes = isResting ? inBackground : std::max(m_vSyncCount, least);
    if (refreshes > 0 && !m_options.headless) {
        SDL_DisplayMode screen{};
        SDL_GetWindowDisplayMode(shared.window, &screen);
        // Drivers wait for one refresh at most, when they show a picture, and some don't wait at all: they
        // get the last half of the time.
        const int halves = 2 * refreshes - m_hasChanged,
                  rate = screen.refresh_rate > 0 ? screen.refresh_rate : 60;
        const auto due = m_presentedAt + static_cast<std::uint64_t>(halves * 500 / rate);
        const auto now = SDL_GetTicks64();
        if (now < due) SDL_Delay(static_cast<Uint32>(due - now));
    }
    if (m_hasChanged) {
        if (!shared.keepsPicture) {
            SDL_Texture* const picture = m_picture->Upload(shared.renderer);
            // The picture replaces the window's contents, whatever its alpha is.
            SDL_SetTextureBlendMode(picture, SDL_BLENDMODE_NONE);
            SDL_RenderCopy(shared.renderer, picture, nullptr, nullptr);
        }
        SDL_RenderPresent(shared.renderer);
    }
    m_presentedAt = SDL_GetTicks64();
}

// Leaves m_picture and m_shown alone, so the next frame is still compared with what the window
// shows. The pixels are read before the scope sets the old target again.
Pixels Graphics::TakePicture() {
    Open();
    const auto target = Texture::ForDrawing(width(), height());
    const TargetScope scope(target->Upload(shared.renderer));
    DrawCameras();
    Paint(whole());
    return ReadTarget(width(), height());
}

// Reads part by part: the renderer keeps the memory of a target for each size that was ever read.
Pixels Graphics::Read(const Texture& texture) {
    Open();
    constexpr int side = 1024;
    const auto target = Texture::ForDrawing(side, side);
    const TargetScope scope(target->Upload(shared.renderer));
    SDL_Texture* const source = texture.Upload(shared.renderer);
    // Without blending, colours and alpha arrive as they are, and nothing of the part before
    // shines through.
    SDL_SetTextureBlendMode(source, SDL_BLENDMODE_NONE);
    Pixels picture(texture.width(), texture.height());
    for (int y = 0; y < picture.height; y += side) {
        for (int x = 0; x < picture.width; x += side) {
            // A texture 1500 wide is read in parts of 1024 and 476. The line length given below is
            // that of the whole picture, so each part's rows land in their place.
            const SDL_Rect part{x, y, std::min(side, picture.width - x), std::min(side, picture.height - y)};
            const SDL_Rect place{0, 0, part.w, part.h};
            SDL_RenderCopy(shared.renderer, source, &part, &place);
            SDL_RenderReadPixels(shared.renderer, &place, SDL_PIXELFORMAT_RGBA32, &picture.At(x, y),
                                 picture.width * static_cast<int>(sizeof(Rgba)));
        }
    }
    return picture;
}

void Graphics::DrawCameras() {
    // Must come before anything is recorded, as the record would otherwise refer to letters that
    // have lost their pages.
    Fonts::Current().MakeRoom();
    m_canvas.Begin();
    Sort();
    for (Camera* camera : m_cameras)
        if (!camera->target) DrawCamera(*camera, size());
}

// Black without blending wipes the area before the record is drawn over it, so see-through things
// don't add up from frame to frame. It remains where no camera draws.
void Graphics::Paint(const Drawing::Area& part) {
    const SDL_Rect area{part.x, part.y, part.width, part.height};
    SDL_SetRenderDrawBlendMode(shared.renderer, SDL_BLENDMODE_NONE);
    SDL_SetRenderDrawColor(shared.renderer, 0, 0, 0, 255);
    SDL_RenderFillRect(shared.renderer, &area);
    m_canvas.Submit(part);
}

// The camera must have a target. Recording starts anew in the canvas that frames use, too, so this
// can't be called while a drawable is drawing.
void Graphics::Render(Camera& camera) {
    Open();
    Sort();
    const Texture& target = *camera.target;
    const TargetScope scope(target.Upload(shared.renderer));
    m_canvas.Begin();
    DrawCamera(camera, target.size());
    m_canvas.Submit({0, 0, target.width(), target.height()});
    target.NoteChange();
}

void Graphics::DrawCamera(Camera& camera, Vec2 targetSize) {
    const Rect view = camera.View();
    const SDL_Rect area = PixelArea(camera, targetSize);
    // Scene y points up and pixel y down, hence the negative scale. A view from -5 to 5 on both
    // axes in an area of 100 by 100 has scale 10: the point (0, 0) goes to (50, 50), and (0, 5) to
    // (50, 0).
    const Vec2 scale{static_cast<float>(area.w) / view.width, static_cast<float>(area.h) / view.height};
    const Placement toPixels{{scale.x, 0},
                             {0, -scale.y},
                             Vec2{static_cast<float>(area.x) - view.x * scale.x,
                                  static_cast<float>(area.y + area.h) + view.y * scale.y}};

    // The first clip is the camera's area. It stays for the whole camera, while groups and
    // drawables put theirs on top.
    m_canvas.m_clips.assign(1, {area.x, area.y, area.w, area.h});
    m_canvas.m_toScreen = toPixels;
    // A background without alpha leaves what earlier cameras have drawn.
    if (camera.background.a > 0) m_canvas.Fill(view, camera.background);

    DrawGroup* group = nullptr;
    // Counts by index, since a Draw that shows or hides something changes the list during the
    // loop.
    for (std::size_t i = 0; i < m_entries.size(); ++i) {
        Drawable* const drawable = m_entries[i].drawable;
        if (!drawable || !camera.Sees(m_entries[i].layer)) continue;
        // Sorting has put a group's drawables side by side, so its clips are set up once on
        // entering and not for each drawable.
        if (group != m_entries[i].group) {
            group = m_entries[i].group;
            m_canvas.m_clips.resize(1);
            EnterGroup(group, toPixels);
        }
        // Must be set before IsSeen, and anew for each drawable, because EnterGroup and the
        // previous drawable leave their own placement here.
        m_canvas.m_toScreen = toPixels * drawable->object().placement();
        if (!m_canvas.IsSeen(drawable->Bounds())) continue;
        const std::size_t clips = m_canvas.m_clips.size();
        Guard(drawable->type().name(), [&] { drawable->Draw(m_canvas); });
        // Drops clips that Draw has left behind, which would otherwise cut the next drawables of
        // the group.
        m_canvas.m_clips.resize(clips);
    }
    m_canvas.Flush();
}

void Graphics::EnterGroup(DrawGroup* group, const Placement& view) {
    if (!group) return;
    // The outer groups come first, so clips are pushed from the outside in, each in the axes of
    // its own group. The search starts at the parent, or the group would find itself without end.
    if (const Object* const outside = group->object().parent())
        EnterGroup(outside->GetInParents<DrawGroup>(), view);
    if (const auto clip = group->Clip()) {
        m_canvas.m_toScreen = view * group->object().placement();
        m_canvas.PushClip(*clip);
    }
}

}  // namespace engine
