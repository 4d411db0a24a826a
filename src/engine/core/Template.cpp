/*
 * Builds node trees in two passes, either as copies of existing ones or from JSON. The first pass
 * creates all nodes and components and notes what each came from: a map from original to copy, or
 * a list of components with their JSON. The second fills in the fields, once every object of the
 * tree that a reference may mean exists. `CloneTree` and `ReadTemplate` return a tree outside any
 * scene; `Instantiate` also puts the clone into one.
 */
#include "engine/core/Template.h"

#include <cstring>
#include <map>
#include <typeinfo>

#include "base/Exception.h"
#include "base/FieldsJson.h"
#include "base/Json.h"
#include "engine/core/Curve.h"
#include "engine/core/FieldTypes.h"
#include "engine/core/World.h"

namespace engine {
namespace {

using Kinds = base::TypeInfo::Kinds;
using Copies = std::map<const Object*, Object*>;

// Copies one value as its type describes it, and calls itself for fields and elements. References
// come first: a target found in `copies` is replaced by its copy, and any other target, null
// included, is kept.
void CopyValue(const base::TypeInfo& type, const void* from, void* to, const Copies& copies) {
    void* source = const_cast<void*>(from);
    if (const RefInfo* ref = RefInfo::Of(type)) {
        Object* target = ref->Get(from);
        const auto copy = copies.find(target);
        ref->Set(to, copy == copies.end() ? target : copy->second);
        return;
    }
    switch (type.Kind) {
        case Kinds::Text:
            type.SetText(to, type.GetText(from));
            break;
        case Kinds::Record:
            base::ForEachField(type, [&](const base::Field& field) {
                CopyValue(*field.Type, field.In(from), field.In(to), copies);
            });
            break;
        case Kinds::List:
        case Kinds::Optional: {
            const size_t count = type.Count(from);
            // A type with `Make` holds an object whose class is known only at run time, so one of
            // the same class is created first and then filled.
            if (count > 0 && type.Make) {
                const base::TypeInfo& classOf = type.ClassOf(from);
                type.Make(to, classOf.Name);
                CopyValue(classOf, type.At(source, 0), type.At(to, 0), copies);
                break;
            }
            // Without `Resize`, the elements that `to` already has are overwritten in place.
            if (type.Resize) type.Resize(to, count);
            for (size_t i = 0; i < count; ++i) {
                CopyValue(*type.Element, type.At(source, i), type.At(to, i), copies);
            }
            break;
        }
        default:
            // Suits only kinds whose bytes are their whole value; one that owns memory needs a
            // case of its own above.
            std::memcpy(to, from, type.Size);
    }
}

// Field offsets are relative to the start of the complete object.
void* FieldsOf(Component& component) { return dynamic_cast<void*>(&component); }

}  // namespace

// The first pass of both paths. Each node gets its own values, then its components, then its
// children in their order.
class TreeBuilder {
public:
    // Creates all nodes and components. The fields are copied afterwards, because they may refer to
    // any of these.
    static std::unique_ptr<Node> Copy(const Node& from, const ComponentFilter& takes,
                                      Copies& copies) {
        auto to = std::make_unique<Node>(from.Name());
        to->Layer = from.Layer;
        to->Tag = from.Tag;
        to->_activeSelf = from._activeSelf;
        to->_position = from._position;
        to->_rotation = from._rotation;
        to->_scale = from._scale;
        to->_moved = true;
        copies.emplace(&from, to.get());
        for (const auto& component : from._components) {
            // A component that is left out isn't in `copies` either, so references to it still
            // lead to the original.
            if (takes && !takes(*component)) continue;
            auto copy = ComponentClasses::Create(component->Class().Name);
            const Component& original = *component;
            const Component* made = copy.get();
            // A class that doesn't describe itself may report the name of its base, and an object
            // of the base would be created. Comparing the dynamic types catches this, and the null
            // check an unknown name.
            if (!made || typeid(*made) != typeid(original)) {
                throw base::InvalidOperationError("A component of " + from.Name() +
                                                  " has a class that content files can't refer to");
            }
            copy->_enabled = component->_enabled;
            copies.emplace(component.get(), copy.get());
            to->Add(std::move(copy));
        }
        for (const auto& child : from._children) to->Attach(Copy(*child, takes, copies));
        return to;
    }

    static std::unique_ptr<Node> Read(
        const base::Json& json, std::vector<std::pair<Component*, const base::Json*>>& fields) {
        auto node = std::make_unique<Node>(json.at("name").get<std::string>());
        const std::string layer = json.value("layer", "Default");
        node->Layer = LayerByName(layer);
        if (node->Layer < 0) throw base::FormatError("No layer " + layer);
        node->Tag = json.value("tag", "");
        node->_activeSelf = json.value("active", true);
        const auto vector = [&](const char* name, Vector3 value) {
            if (const auto member = json.find(name); member != json.end()) {
                base::ReadJson(*member, value);
            }
            return value;
        };
        node->_position = vector("position", {});
        // The angles are in degrees: [0, 90, 0] makes the node face right.
        node->_rotation = Quaternion::Euler(vector("rotation", {}));
        node->_scale = vector("scale", Vector3::One);
        node->_moved = true;
        if (const auto components = json.find("components"); components != json.end()) {
            for (const base::Json& each : *components) {
                const auto& className = each.at("class").get_ref<const std::string&>();
                auto component = ComponentClasses::Create(className);
                if (!component) throw base::FormatError("No component class " + className);
                // Keeps a pointer to the component, which the node is about to own, and one into
                // `json`, which must therefore outlive `fields`.
                fields.emplace_back(component.get(), &each);
                node->Add(std::move(component));
            }
        }
        if (const auto children = json.find("children"); children != json.end()) {
            for (const base::Json& child : *children) node->Attach(Read(child, fields));
        }
        return node;
    }
};

std::unique_ptr<Node> CloneTree(const Node& tmpl, const ComponentFilter& takes) {
    Copies copies;
    auto clone = TreeBuilder::Copy(tmpl, takes, copies);
    for (const auto& [from, to] : copies) {
        const auto* component = dynamic_cast<const Component*>(from);
        // The map holds nodes as well, but their values were already copied in the first pass.
        if (!component) continue;
        CopyValue(component->Class(), FieldsOf(const_cast<Component&>(*component)),
                  FieldsOf(static_cast<Component&>(*to)), copies);
    }
    clone->SetName(tmpl.Name() + "(Clone)");
    return clone;
}

// The clone joins a scene only after its fields are set, so its hooks see the copied values.
Node& Instantiate(const Node& tmpl, Node* parent) {
    auto clone = CloneTree(tmpl);
    if (!parent) return World::Current().ActiveScene().Adopt(std::move(clone));
    return parent->AddChild(std::move(clone));
}

void ReadFields(const base::Json& json, const base::TypeInfo& type, void* value, const Node* root,
                const AssetFinder& assets) {
    const auto readRef = [&](const base::TypeInfo& inner, const base::Json& name, void* ref) {
        const RefInfo* info = RefInfo::Of(inner);
        // Tells `ReadJson` that this is no reference and has to be read as a plain value.
        if (!info) return false;
        if (name.is_null() || name == "") return info->Set(ref, nullptr);
        const auto& text = name.get_ref<const std::string&>();
        if (!info->PointsIntoScene) {
            Object* asset = assets ? assets(text) : nullptr;
            if (!asset || !info->Set(ref, asset)) throw base::FormatError("No asset " + text);
            return true;
        }
        Node* node = !root ? nullptr : text == "." ? const_cast<Node*>(root) : root->Find(text);
        if (!node) throw base::FormatError("No node " + text);
        // A path names a node even where the field wants a component. The components are tried in
        // order, so of two that fit, the earlier one is taken.
        if (info->Set(ref, node)) return true;
        for (const auto& component : node->Components()) {
            if (info->Set(ref, component.get())) return true;
        }
        throw base::FormatError("No such component on " + text);
    };
    base::ReadJson(json, type, value, readRef);
}

std::unique_ptr<Node> ReadTemplate(const base::Json& json, const AssetFinder& assets) {
    try {
        std::vector<std::pair<Component*, const base::Json*>> fields;
        auto root = TreeBuilder::Read(json, fields);
        for (const auto& [component, values] : fields) {
            ReadFields(*values, component->Class(), FieldsOf(*component), root.get(), assets);
        }
        return root;
    } catch (const base::Json::exception& error) {
        throw base::FormatError(std::string("Template: ") + error.what());
    }
}

}  // namespace engine
