/*
 * Decodes pictures and hands out textures, atlases and sprite frames by path, keeping one shared
 * copy of each. Load often reads no more than a picture's size; Unpacked decodes the pixels once
 * they are needed, and Upload moves them to the graphics card and drops them from memory.
 * LoadAhead lets threads decode a list of pictures beforehand, and Unpack takes their results or
 * decodes a picture itself. ReleaseUnshown ends that phase, and MakeRoom lets go of what nobody
 * holds any more.
 */
#include "engine/drawing/texture.h"

#include <SDL2/SDL_image.h>
#include <SDL2/SDL_render.h>
#include <malloc.h>

#include <atomic>
#include <charconv>
#include <set>

#include "engine/application.h"
#include "engine/background.h"
#include "engine/drawing/recolor.h"
#include "engine/files/resources.h"
#include "engine/log.h"

namespace engine {
namespace {

using Surface = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;

// The size that a picture file tells before it is decoded.
struct PictureHead {
    const char* type;
    std::uint32_t width, height;
};
std::optional<PictureHead> ReadAnyHead(std::string_view file) {
    using namespace std::string_view_literals;
    // Both formats store the high byte first: 01 02 is 258. A file that ends before its size gives
    // 0, which ReadHead turns down.
    const auto number = [file](std::size_t at, std::size_t bytes) {  // gives 0 beyond the file's end
        std::uint32_t value = 0;
        for (const char byte : file.substr(std::min(at, file.size()), bytes))
            value = value << 8 | static_cast<unsigned char>(byte);
        return value;
    };
    // The signature takes 8 bytes, and the first chunk's length and kind 4 each, so the width
    // stands at 16.
    if (file.starts_with("\x89PNG\r\n\x1a\n"sv)) return PictureHead{"PNG", number(16, 4), number(20, 4)};
    if (!file.starts_with("\xff\xd8"sv)) return {};
    // A JPEG file has sections, each with its length; some kinds tell the picture's size.
    for (std::size_t at = 2; at < file.size() && number(at, 1) == 0xff;) {
        const std::uint32_t kind = number(at + 1, 1);
        if (kind == 0xff) {  // a filling byte
            ++at;
            continue;
        }
        // The three kinds left out lie in the same range but tell no size. Height comes before
        // width, behind the marker, the length and a byte for the depth.
        if (kind >= 0xc0 && kind <= 0xcf && kind != 0xc4 && kind != 0xc8 && kind != 0xcc)
            return PictureHead{"JPG", number(at + 7, 2), number(at + 5, 2)};
        // The length counts itself but not the two bytes of the marker: 16 moves on by 18. Even a
        // length of 0 moves on, so the loop ends.
        at += 2 + number(at + 2, 2);
    }
    return {};
}

// None when the picture is empty or too large: a few bytes can ask for all memory, or for minutes.
std::optional<PictureHead> ReadHead(std::string_view file) {
    // A picture of this size on both sides already takes 256 MB at four bytes a pixel.
    constexpr std::uint32_t largest = 8192;
    const auto isSound = [](std::uint32_t size) { return size > 0 && size <= largest; };
    const auto head = ReadAnyHead(file);
    return head && isSound(head->width) && isSound(head->height) ? head : std::nullopt;
}

// A JPG may come in steps, each of which takes as long as a whole picture.
std::size_t CountSteps(std::string_view jpg) {
    // A plain search will do, since compressed picture data writes a 0xff of its own as 0xff 0x00.
    constexpr std::string_view beginOfStep = "\xff\xda";
    std::size_t count = 0;
    for (std::size_t at = 0; (at = jpg.find(beginOfStep, at)) != jpg.npos; at += beginOfStep.size()) ++count;
    return count;
}

}  // namespace

// Gives null for whatever can't be read. Size and steps are checked first, as SDL_image would
// otherwise spend the memory and time before anyone could say no.
std::shared_ptr<Pixels> Pixels::Decode(std::string_view file) {
    constexpr std::size_t mostSteps = 100;
    const auto head = ReadHead(file);
    if (!head) return nullptr;
    if (std::string_view(head->type) == "JPG" && CountSteps(file) > mostSteps) return nullptr;
    // The stream only borrows the file's bytes, and the 1 has SDL_image close it.
    Surface raw(
        IMG_LoadTyped_RW(SDL_RWFromConstMem(file.data(), static_cast<int>(file.size())), 1, head->type),
        SDL_FreeSurface);
    if (!raw) return nullptr;
    // Files come in many pixel formats; this one has the four bytes of Rgba in order, so rows can
    // be copied as they are.
    const Surface surface(SDL_ConvertSurfaceFormat(raw.get(), SDL_PIXELFORMAT_RGBA32, 0), SDL_FreeSurface);
    if (!surface) return nullptr;
    auto pixels = std::make_shared<Pixels>(surface->w, surface->h);
    // Copied row by row, because a surface's rows may be padded: pitch, not width, leads to the
    // next one.
    for (int y = 0; y < surface->h; ++y) {
        std::memcpy(&pixels->At(0, y), static_cast<const char*>(surface->pixels) + y * surface->pitch,
                    static_cast<std::size_t>(surface->w) * sizeof(Rgba));
    }
    return pixels;
}

bool Pixels::SavePng(const std::string& file) const {
    // The surface doesn't copy the pixels; SDL merely asks for a pointer without const, and saving
    // only reads them.
    const Surface surface(
        SDL_CreateRGBSurfaceWithFormatFrom(const_cast<Rgba*>(data.data()), width, height, 32,
                                           width * static_cast<int>(sizeof(Rgba)), SDL_PIXELFORMAT_RGBA32),
        SDL_FreeSurface);
    return surface && IMG_SavePNG(surface.get(), file.c_str()) == 0;
}

Texture::Texture(Pixels pixels) { Update(std::move(pixels)); }

Texture::~Texture() {
    if (m_handle) SDL_DestroyTexture(m_handle);
}

void Texture::Update(Pixels pixels) {
    // A handle of the same size is kept and filled again by the next Upload; another size needs a
    // new one.
    if (m_handle && (pixels.width != m_width || pixels.height != m_height))
        SDL_DestroyTexture(std::exchange(m_handle, nullptr));
    m_width = pixels.width;
    m_height = pixels.height;
    m_pixels = std::move(pixels);
    // The texture no longer shows its file. Without a path ReleaseUnshown and Read leave the
    // pixels in place, as they couldn't be read again.
    m_path.clear();
}

void Texture::NoteChange() const {
    // One counter serves all textures, so a number isn't shared between two of them.
    static unsigned contents = 0;
    m_content = ++contents;
}

void Texture::Update(int x, int y, const Pixels& part) {
    // Has to come before the path is cleared, since Unpacked may need it to fetch the pixels that
    // this part changes.
    const bool isOnCard = Unpacked().data.empty();
    m_path.clear();
    if (isOnCard) {
        const SDL_Rect area{x, y, part.width, part.height};
        NoteChange();
        SDL_UpdateTexture(m_handle, &area, part.data.data(), part.width * static_cast<int>(sizeof(Rgba)));
        return;
    }
    // Nothing is clipped here: the part must lie within the texture.
    for (int row = 0; row < part.height; ++row)
        std::copy_n(&part.At(0, row), part.width, &m_pixels.At(x, y + row));
}

std::shared_ptr<Texture> Texture::ForDrawing(int width, int height) {
    std::shared_ptr<Texture> texture(new Texture);
    texture->m_width = width;
    texture->m_height = height;
    texture->m_isTarget = true;
    return texture;
}

SDL_Texture* Texture::Upload(SDL_Renderer* renderer) const {
    if (!m_handle) {
        // Must run before m_handle is set, for Unpacked fetches no pixels for a texture that has a
        // handle.
        Unpacked();
        const int access = m_isTarget ? SDL_TEXTUREACCESS_TARGET : SDL_TEXTUREACCESS_STATIC;
        SDL_Texture* const made =
            SDL_CreateTexture(renderer, SDL_PIXELFORMAT_RGBA32, access, m_width, m_height);
        if (!made) LogError(std::string("no texture: ") + SDL_GetError());
        SDL_SetTextureScaleMode(made, SDL_ScaleModeLinear);
        m_handle = made;
    }
    // Nothing new to send: the pixels went up earlier, or the texture is only drawn into.
    if (m_pixels.data.empty()) return m_handle;
    NoteChange();
    SDL_UpdateTexture(m_handle, nullptr, m_pixels.data.data(), m_width * static_cast<int>(sizeof(Rgba)));
    // The card now holds the only copy; Read gets it back through Graphics.
    m_pixels = {};
    return m_handle;
}

// Within is told in pixels from the frame's corner, the result in shares of the texture: a part at
// x 64 of a texture 256 wide begins at 0.25.
Rect SpriteFrame::Coordinates(const Rect& within) const {
    const Vec2 whole = texture->size();
    return {(part.x + within.x) / whole.x, (part.y + within.y) / whole.y, within.width / whole.x,
            within.height / whole.y};
}

int Atlas::IndexOf(std::string_view name) const {
    const auto found = m_places.find(name);
    return found == m_places.end() ? -1 : found->second;
}

// The pointer leads into the atlas, so it is good only as long as the atlas lives.
const SpriteFrame* Atlas::Find(std::string_view name) const {
    const int index = IndexOf(name);
    return index < 0 ? nullptr : &m_frames[static_cast<std::size_t>(index)].second;
}

bool ReadField(Object&, std::string_view text, SpriteFrame& value) {
    // The last colon divides, so the atlas path may hold others: ui:icons:star is frame star of
    // ui:icons. Without a colon the text names a whole picture.
    const std::size_t colon = text.rfind(':');
    const bool isPart = colon != std::string_view::npos;
    value = Textures::Current().LoadFrame(isPart ? text.substr(0, colon) : "",
                                          isPart ? text.substr(colon + 1) : text);
    return value || text.empty();
}

bool ReadField(Object&, std::string_view text, std::shared_ptr<Texture>& value) {
    value = text.empty() ? nullptr : Textures::Current().Load(text);
    return value || text.empty();
}

// Pictures that threads unpack. Whoever comes first, one of them or Load, takes a picture.
struct Textures::Ahead {
    std::vector<std::string> paths;
    std::set<std::string> needed;  // large pictures that were shown or read since
    struct Picture {
        explicit Picture(std::string file)
            : m_task([file = std::move(file)] { return Pixels::Decode(file); }) {}
        void Unpack() {
            // Only the first caller finds the flag unset and runs the task; a packaged task must
            // not run twice.
            if (!m_isTaken.test_and_set()) m_task();
        }

    private:
        std::packaged_task<std::shared_ptr<Pixels>()> m_task;
        std::atomic_flag m_isTaken = {};

    public:
        // Stands below m_task because members are set up in the order of their declaration, and
        // this one asks the task for its future.
        std::future<std::shared_ptr<Pixels>> pixels = m_task.get_future();  // serves once
    };
    // Threads walk this map without a lock, so it must be complete before Begin and stay unchanged
    // after.
    std::unordered_map<std::string, Picture> pictures;
    std::atomic<bool> isOver = false;
    // Stands last so that its futures are destroyed first, while the pictures that the threads use
    // still exist.
    std::vector<std::future<void>> work;

    void Begin() {
        constexpr int threads = 4;
        for (int i = 0; i < threads; ++i)
            work.push_back(engine::Begin([this] {
                // Each thread goes through the whole map and passes over what others have taken,
                // so no queue is needed.
                for (auto& [path, picture] : pictures)
                    if (!isOver) picture.Unpack();
            }));
    }
    ~Ahead() { isOver = true; }  // and waits for the pictures at hand
};

void Textures::LoadAhead(const std::vector<std::string>& paths) {
    // The same list again keeps its work, and only the notes about needed pictures start afresh.
    if (m_ahead && m_ahead->paths == paths) return m_ahead->needed.clear();
    m_ahead = std::make_unique<Ahead>();
    m_ahead->paths = paths;
    for (const std::string& path : paths) {
        // Files are read here, one after the other; only the decoding goes to the threads. A
        // missing file is left out, and Load warns when it is asked for.
        if (auto file = m_resources.Read(path, endings))
            m_ahead->pictures.try_emplace(path, std::move(*file));
    }
    m_ahead->Begin();
}

bool Textures::IsLoadingAhead() const {
    // Turns false once the threads are done, though m_ahead stays until ReleaseUnshown.
    return m_ahead && !std::ranges::all_of(m_ahead->work, IsReady<void>);
}

void Textures::ReleaseUnshown() {
    // Goes first: it waits for the threads and ends the phase in which Read keeps pixels.
    m_ahead = nullptr;
    // Only pixels that can come from their file again are dropped. Those of changed textures,
    // which have no path, stay.
    for (const auto& [path, texture] : m_textures)
        if (texture && !texture->m_handle && !texture->m_path.empty()) texture->m_pixels = {};
}

std::shared_ptr<Pixels> Textures::Unpack(const std::string& path) {
    if (m_ahead) {
        const auto found = m_ahead->pictures.find(path);
        // A future gives its result once; whoever asks for the picture a second time gets it from
        // the file.
        if (found != m_ahead->pictures.end() && found->second.pixels.valid()) {
            // Decodes here if no thread has begun with it; otherwise get waits for the thread that
            // has.
            found->second.Unpack();
            return found->second.pixels.get();
        }
    }
    const auto file = m_resources.Read(path, endings);
    return file ? Pixels::Decode(*file) : nullptr;
}

const Pixels& Texture::Unpacked() const {
    constexpr int large = 256 * 256;  // in pixels
    // Notes pictures of 65536 pixels or more that are wanted before they are on the card, for
    // LargePictures to tell.
    if (!m_handle && !m_path.empty() && m_width * m_height >= large && Textures::Current().m_ahead)
        Textures::Current().m_ahead->needed.insert(m_path);
    if (m_pixels.data.empty() && !m_handle && !m_path.empty()) {
        const auto again = Textures::Current().Unpack(m_path);
        // The file may have changed since its size was read. Other code goes by m_width and
        // m_height, so pixels of another size are replaced by a new picture of the known one,
        // which also keeps the file from being tried at each call.
        const bool isSame = again && again->width == m_width && again->height == m_height;
        if (!isSame) LogWarning("no picture " + m_path);
        m_pixels = isSame ? std::move(*again) : Pixels(m_width, m_height);
    }
    return m_pixels;
}

// Pixels that are only read go again. While a scene comes they stay until ReleaseUnshown, since it needs
// sheets in several colours.
Pixels Texture::Read() const {
    // Still empty after Unpacked means that the pixels are on the card.
    if (Unpacked().data.empty()) return Graphics::Current().Read(*this);
    // Pixels without a path have no file to come back from, so the caller gets a copy instead of
    // the originals.
    const bool stays = m_path.empty() || Textures::Current().m_ahead;
    return stays ? m_pixels : std::exchange(m_pixels, {});
}

Textures::Textures(const Resources& resources)
    : m_resources(resources), m_recolored(std::make_unique<Recolored>()) {}
// Defined here because the owning pointer can only delete an Ahead where its full type is known.
Textures::~Textures() = default;
Textures& Textures::Current() { return Application::instance().textures(); }

std::shared_ptr<Texture> Textures::Load(std::string_view path) {
    // The entry is made before loading, so a picture that fails stays as null: it is warned about
    // once and not read at each call.
    const auto [place, isNew] = m_textures.try_emplace(std::string(path));
    if (!isNew) return place->second;
    // Many pictures that a scene loads are never shown: their pixels are unpacked for whoever needs them.
    std::optional<Pixels> pixels;
    if (m_ahead && m_ahead->pictures.contains(place->first)) {
        if (const auto unpacked = Unpack(place->first)) pixels = std::move(*unpacked);
    } else if (const auto file = m_resources.Read(path, endings)) {
        if (const auto head = ReadHead(*file)) {
            // Only the size is filled in. The data stays empty, which tells Unpacked to decode the
            // file later.
            pixels.emplace();
            pixels->width = static_cast<int>(head->width);
            pixels->height = static_cast<int>(head->height);
        }
    }
    if (pixels) {
        // Counts the full size even where nothing is decoded yet: 512 by 512 adds 1 MB.
        m_newBytes += sizeof(Rgba) * static_cast<std::size_t>(pixels->width) * pixels->height;
        place->second = std::make_shared<Texture>(std::move(*pixels));
        // Set after the constructor, whose Update clears the path.
        place->second->m_path = place->first;
    } else {
        LogWarning("no picture " + std::string(path));
    }
    return place->second;
}

std::shared_ptr<const Atlas> Textures::LoadAtlas(std::string_view path) {
    const auto [place, isNew] = m_atlases.try_emplace(std::string(path));
    if (!isNew) return place->second;
    const auto text = m_resources.Read(path, {".atlas"});
    if (!text) {
        LogWarning("no atlas " + std::string(path));
        return nullptr;
    }
    auto atlas = std::make_shared<Atlas>();
    const auto texture = Load(path);
    // Without its picture the atlas stays empty but is kept, so Find gives null for every name.
    if (texture) atlas->Read(*text, texture, path);
    return place->second = atlas;
}

// Each line is a name and up to eight numbers. Lines for pixels-per-unit and pivot change the
// frame that later lines start from, so their order in the file matters.
void Atlas::Read(std::string_view text, const std::shared_ptr<Texture>& texture, std::string_view source) {
    SpriteFrame frame;
    frame.texture = texture;
    while (!text.empty()) {
        const std::size_t end = text.find('\n');
        std::string_view line = text.substr(0, end);
        text = end == std::string_view::npos ? std::string_view() : text.substr(end + 1);
        const std::size_t nameEnd = line.find(' ');
        if (line.empty() || line.front() == '#') continue;
        const std::string_view name = line.substr(0, nameEnd);
        line.remove_prefix(std::min(nameEnd, line.size()));

        // A rectangle with four numbers leaves the other four at 0 and so gets no border.
        float n[8] = {};
        int count = 0;
        // from_chars doesn't skip spaces, so that is done by hand. The first thing that is no
        // number ends the line: "star 0 0 32 32" gives a count of 4.
        for (const char* at = line.data(); count < 8; ++count) {
            while (at < line.end() && *at == ' ') ++at;
            const auto result = std::from_chars(at, line.end(), n[count]);
            if (result.ec != std::errc()) break;
            at = result.ptr;
        }
        if (name == "pixels-per-unit" && count == 1 && n[0] > 0) {
            frame.pixelsPerUnit = n[0];
        } else if (name == "pivot" && count == 2) {
            frame.pivot = {n[0], n[1]};
        } else if (count == 4 || count == 8) {
            frame.part = {n[0], n[1], n[2], n[3]};
            frame.border = {n[4], n[5], n[6], n[7]};
            m_frames.emplace_back(name, frame);
        } else {
            LogWarning(std::string(source) + ": " + std::string(name) + " has no rectangle");
        }
    }
    // Of two frames with the same name emplace keeps the first; the later one can't be found by
    // name.
    for (std::size_t i = 0; i < m_frames.size(); ++i)
        m_places.emplace(m_frames[i].first, static_cast<int>(i));
}

SpriteFrame Textures::LoadFrame(std::string_view atlas, std::string_view name) {
    if (!atlas.empty()) {
        const auto found = LoadAtlas(atlas);
        const SpriteFrame* const frame = found ? found->Find(name) : nullptr;
        return frame ? *frame : SpriteFrame();
    }
    SpriteFrame frame;
    frame.texture = Load(name);
    // A picture without an atlas is one frame that covers all of it. If it is missing, the frame
    // has no texture.
    if (frame.texture) frame.part = {0, 0, frame.texture->size().x, frame.texture->size().y};
    return frame;
}

std::vector<std::string> Textures::LargePictures() const {
    return m_ahead ? std::vector(m_ahead->needed.begin(), m_ahead->needed.end()) : std::vector<std::string>();
}

// Textures of which only the size is known take no room yet and are left out.
std::size_t Textures::bytes() const {
    std::size_t sum = 0;
    for (const auto& [path, texture] : m_textures)
        if (texture && (texture->m_handle || !texture->m_pixels.data.empty()))
            sum += sizeof(Rgba) * static_cast<std::size_t>(texture->width()) * texture->height();
    return sum;
}

void Textures::MakeRoom() {
    // Eight pictures of 1024 by 1024 reach this. It is held against what came since the last
    // release, not against all that is loaded.
    constexpr std::size_t many = 32 << 20;
    if (m_newBytes + m_recolored->newBytes() < many) return;
    ReleaseUnused();
    malloc_trim(0);  // what has gone leaves gaps
}

void Textures::ReleaseUnused() {
    m_newBytes = 0;
    // A count of 1 is the map's own. Failed entries are null and count 0, so they go too and may
    // be tried again.
    const auto isUnused = [](const auto& entry) { return entry.second.use_count() <= 1; };
    m_recolored->ReleaseUnused();
    // Atlases hold their textures, so they must go before the textures are counted.
    std::erase_if(m_atlases, isUnused);
    std::erase_if(m_textures, isUnused);
}

}  // namespace engine
