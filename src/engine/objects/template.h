// Object trees from text files. Every element is a component by its class name with its fields as attributes,
// except these:
//
//     <object name="Bg" position="0,40" scale="1,1" rotation="0" active="false" tag="…" layer="…">
//         <Sprite atlas="UI/Common" sprite="frame" size="640,400"/>
//         <Label>확인</Label>                          the element's text is the field "text"
//         <use template="Prefabs/UI/Button" name="btn_yes" position="0,-150">
//             <Button click="/:Close"/>                changes what the template has already, also
//                                                      a component of a derived class
//             <at path="Label"><Label>예</Label></at>   … or those of its children
//         </use>
//     </object>
//
// An unknown component, field or template is told once in the log and left out.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>

#include "engine/objects/object.h"

namespace engine {

class Resources;

class Templates {
public:
    explicit Templates(const Resources& resources) : m_resources(resources) {}

    // The template at that path ("Prefabs/Popup/BlackBG"), read once; none when there is none.
    const Object* Load(std::string_view path);
    // A tree of its own, for a scene or a test.
    std::unique_ptr<Object> Read(std::string_view xml, std::string_view source);
    void Clear() { m_loaded.clear(); }

private:
    const Resources& m_resources;
    std::unordered_map<std::string, std::unique_ptr<Object>> m_loaded;
    int m_nesting = 0;  // templates that are being read, each for the one before
};

}  // namespace engine
