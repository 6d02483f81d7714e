// A material says how pictures of the scene are drawn, as plain data. There are no shaders: renderers know
// what these names ask of them, and content may use others for its own purposes.
//     _MainTex                                   the picture, where the renderer has none of its own
//     _Color                                     multiplies the renderer's colour
//     _DyeTex, _RedColor, _GreenColor, _BlueColor    dyes: how much of each channel's colour a pixel takes
//     _StatusColor                               lies over the picture, as strongly as its alpha says
//     _RippleTex       laid over a sprite: where it is dark the sprite is not seen, such as legs in high
//     grass
#pragma once

#include <memory>
#include <string>
#include <variant>
#include <vector>

#include "engine/drawing/canvas.h"
#include "engine/objects/name.h"

namespace engine {

class MaterialValues {
public:
    void Set(Name name, const Color& color) { Place(name) = color; }
    void Set(Name name, std::shared_ptr<Texture> texture) { Place(name) = std::move(texture); }
    const Color* FindColor(Name name) const { return Find<Color>(name); }
    const std::shared_ptr<Texture>* FindTexture(Name name) const {
        return Find<std::shared_ptr<Texture>>(name);
    }
    void Clear() { m_values.clear(); }
    bool IsEmpty() const { return m_values.empty(); }

private:
    using Value = std::variant<Color, std::shared_ptr<Texture>>;
    Value& Place(Name name) {
        for (auto& [key, value] : m_values)
            if (key == name) return value;
        return m_values.emplace_back(name, Value()).second;
    }
    template <class T>
    const T* Find(Name name) const {
        for (const auto& [key, value] : m_values)
            if (key == name) return std::get_if<T>(&value);
        return nullptr;
    }

    std::vector<std::pair<Name, Value>> m_values;  // a handful, so that searching is quick
};

struct Material {
    std::string name;
    std::string shader;  // a name by which content tells kinds of pictures apart
    Blend blend = Blend::alpha;
    MaterialValues values;
};

}  // namespace engine
