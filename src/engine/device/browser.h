// A web page inside the client. What draws it is the platform's.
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
    virtual std::string address() const = 0;  // where the player is by now
    virtual bool IsClosed() const = 0;        // by itself

    virtual void SendButton(int button, bool down, Vec2 place) = 0;  // 0 left, 1 right, 2 middle
    virtual void SendMove(Vec2 place) = 0;
    virtual void SendWheel(float notches, Vec2 place) = 0;
    virtual void SendKey(Key key, bool down) = 0;

    // Opens a page of that size. Empty, or answering none, where pages can't be shown inside.
    using Opener = std::function<std::unique_ptr<Browser>(const std::string& url, int width, int height)>;
    static inline Opener Open;
};

}  // namespace engine
