// A web page inside the client. The platform draws it.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/device/key.h"
#include "engine/drawing/texture.h"

namespace engine {

// Places are pixels of the page from its upper left corner.
class Browser {
public:
    virtual ~Browser() = default;

    virtual std::shared_ptr<Texture> picture() = 0;
    // the page that is shown now; the player may have followed links
    virtual std::string address() const = 0;
    virtual bool IsClosed() const = 0;  // the page was closed from within

    virtual void SendButton(int button, bool down, Vec2 place) = 0;  // 0 left, 1 right, 2 middle
    virtual void SendMove(Vec2 place) = 0;
    virtual void SendWheel(float notches, Vec2 place) = 0;
    virtual void SendKey(Key key, bool down) = 0;

    // Opens a page of that size. Empty, or answering none, where pages can't be shown inside the client.
    using Opener = std::function<std::unique_ptr<Browser>(const std::string& url, int width, int height)>;
    static inline Opener Open;
};

}  // namespace engine
