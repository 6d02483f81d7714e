/*
 * Reads XML into trees of objects. Templates::Read parses the text and hands the top element to a
 * Builder, which makes the objects, copies the templates that they use, and notes field values as
 * text until the tree stands. Make, Load and Read call one another in turn, as a template may use
 * others, and Load keeps results by path. An unknown name or a bad value costs a warning; text
 * that doesn't parse or breaks a limit gives no tree at all.
 */
#include "engine/objects/template.h"

#include <pugixml.hpp>

#include "engine/files/resources.h"
#include "engine/log.h"

namespace engine {
namespace {

// Builds the tree first and fills the fields afterwards, since they may point to any object of it.
class Builder {
public:
    Builder(Templates& templates, std::string_view source) : m_templates(templates), m_source(source) {}

    std::unique_ptr<Object> Build(pugi::xml_node root) {
        auto object = Make(root);
        Fill(root, *object);
        for (const Pending& pending : m_fields) {
            if (!pending.field->Read(*pending.component, pending.component->object(), pending.text))
                Warn(pending.component->type().name() + "." + pending.field->name() + " can't be \"" +
                     pending.text + "\"");
        }
        return object;
    }

private:
    struct Pending {
        Component* component;
        const ComponentClass::FieldInfo* field;
        std::string text;
    };

    // Templates may be downloaded: those that use each other over and over must not fill stack or memory.
    static constexpr int deepest = 200, most = 100'000;
    // m_count runs on through the whole build. With one root, a template of 1,000 objects can be
    // used 99 times; the hundredth copy would bring the 100,001st object and throws.
    void Count(const Object& object, int depth) {
        if (depth > deepest || ++m_count > most) throw std::length_error("too many objects, or too deep");
        for (int i = 0; i < object.childCount(); ++i) Count(*object.Child(i), depth + 1);
    }

    std::unique_ptr<Object> Make(pugi::xml_node node, const Object* parent = nullptr) {
        // The new object isn't attached yet, so its depth comes from its parent: 0 for the root, 1
        // for its children.
        int depth = 0;
        for (const Object* above = parent; above; above = above->parent()) ++depth;
        if (std::string_view(node.name()) != "use") {
            auto object = std::make_unique<Object>(node.attribute("name").value());
            Count(*object, depth);
            return object;
        }
        const Object* const original = m_templates.Load(node.attribute("template").value());
        if (original) {
            // Counts before cloning, so a copy that is too large isn't made.
            Count(*original, depth);
            return original->Clone();
        }
        Warn(std::string("no template ") + node.attribute("template").value());
        // An empty object takes the template's place, so the element's attributes and children
        // still have somewhere to go.
        return std::make_unique<Object>(node.attribute("name").value());
    }

    void Fill(pugi::xml_node node, Object& object, int nesting = 0) {
        // Count sees objects only; `at` elements nest without adding any, so they need this limit
        // of their own.
        if (nesting > deepest) throw std::length_error("elements nest too deep");
        for (const pugi::xml_attribute attribute : node.attributes())
            ReadOwn(object, attribute.name(), attribute.value());
        for (const pugi::xml_node child : node.children()) {
            const std::string_view kind = child.name();
            if (child.type() != pugi::node_element) continue;
            if (kind == "object" || kind == "use") {
                // Attached before it is filled, because Make measures the depth of its children
                // through the parents.
                Fill(child, *object.AddChild(Make(child, &object)), nesting + 1);
            } else if (kind == "at") {
                // Elements are handled in document order, so a path reaches what the template
                // brought and what earlier elements added.
                Object* const place = object.Find(child.attribute("path").value());
                if (place) {
                    Fill(child, *place, nesting + 1);
                } else {
                    Warn(object.name() + " has no " + child.attribute("path").value());
                }
            } else {
                FillComponent(child, object);
            }
        }
    }

    void ReadOwn(Object& object, std::string_view name, std::string_view text) {
        Vec2 pair;
        Vec3 place;
        float number = 0;
        bool flag = false, good = true;
        if (name == "name") {
            object.SetName(text);
        } else if (name == "tag") {
            object.tag = text;
        } else if (name == "layer") {
            object.SetLayer(text);
        } else if (name == "position") {
            if ((good = ReadField(object, text, place))) object.SetLocalPosition(place);
        } else if (name == "scale") {
            if ((good = ReadField(object, text, pair))) object.SetLocalScale(pair);
        } else if (name == "rotation") {
            if ((good = ReadField(object, text, number))) object.SetLocalRotation(number);
        } else if (name == "active") {
            if ((good = ReadField(object, text, flag))) object.SetActive(flag);
        } else {
            good = name == "template" || name == "path";
        }
        if (!good) Warn(object.name() + ": " + std::string(name) + " can't be \"" + std::string(text) + "\"");
    }

    void FillComponent(pugi::xml_node node, Object& object) {
        const ComponentClass* const type = ComponentClass::Find(node.name());
        if (!type) return Warn(std::string("no component ") + node.name());
        Component* component = FindComponent(object, [&](Component& c) { return type->Covers(c); });
        // An element changes a component that is already there, such as one from a used template;
        // `another` adds a second one instead.
        if (!component || node.attribute("another").as_bool()) component = object.Add(*type);
        for (const pugi::xml_attribute attribute : node.attributes()) {
            const std::string_view name = attribute.name();
            if (name == "enabled") {
                component->SetEnabled(attribute.as_bool());
            } else if (name != "another") {
                Note(*component, name, attribute.value());
            }
        }
        if (const char* const text = node.text().get(); *text) Note(*component, "text", text);
    }

    void Note(Component& component, std::string_view name, std::string_view text) {
        const ComponentClass::FieldInfo* const field = component.type().FindField(name);
        if (!field) return Warn(component.type().name() + " has no field " + std::string(name));
        m_fields.push_back({&component, field, std::string(text)});
    }

    void Warn(const std::string& what) { LogWarning(m_source + ": " + what); }

    Templates& m_templates;
    std::string m_source;
    std::vector<Pending> m_fields;
    int m_count = 0;
};

}  // namespace

std::unique_ptr<Object> Templates::Read(std::string_view xml, std::string_view source) {
    pugi::xml_document document;
    const pugi::xml_parse_result result = document.load_buffer(xml.data(), xml.size());
    if (!result || !document.document_element()) {
        LogError(std::string(source) + ": " + result.description());
        return nullptr;
    }
    // Exceptions from the limits end here, and the half-built tree is freed on the way.
    try {
        return Builder(*this, source).Build(document.document_element());
    } catch (const std::exception& fault) {
        LogError(std::string(source) + ": " + fault.what());
        return nullptr;
    }
}

const Object* Templates::Load(std::string_view path) {
    constexpr int deepest = 50;
    // The empty entry comes before the reading. If A uses B and B uses A, the inner Load of A
    // finds it and answers none. A missing file leaves it empty too, so it isn't looked for again.
    const auto [place, isNew] = m_loaded.try_emplace(std::string(path));
    if (!isNew) return place->second.get();  // also for one that is being read: a template can't hold itself
    if (m_nesting >= deepest) return nullptr;
    const auto text = m_resources.Read(path, {".xml"});
    if (!text) return nullptr;
    ++m_nesting;
    auto object = Read(*text, path);
    --m_nesting;
    // Looks the entry up anew: nested loads may have added others, and an iterator into a hash map
    // need not outlast that.
    return (m_loaded[std::string(path)] = std::move(object)).get();
}

}  // namespace engine
