/*
 * Builds the numbered list of component types that frames use to index their storage, and looks
 * types up in it. The constructor puts the built-in types first, writes each type's position back
 * through its `Number` pointer and records where its collection handles are. Lookups skip entry 0,
 * so 0 can mean "none".
 */
#include "simulation/core/Components.h"

#include <string>

#include "base/Exception.h"
#include "simulation/core/System.h"

namespace simulation {

ComponentTable::ComponentTable(std::initializer_list<ComponentInfo> components) {
    _components.push_back({.Type = base::TypeOf<EntityRef>});
    _components.push_back(Component<Transform3D>());
    _components.push_back(Component<View>());
    _components.insert(_components.end(), components);

    for (size_t i = 1; i < _components.size(); ++i) {
        ComponentInfo& component = _components[i];
        // The number is stored outside the table. A type listed at 3 and 5 gets 3 first and throws
        // at 5, while a second table with the same order passes.
        if (*component.Number && *component.Number != i) {
            throw base::InvalidOperationError(std::string(component.Type->Name) +
                                              " is listed twice in the component tables");
        }
        *component.Number = static_cast<uint16_t>(i);
        uint32_t listed = 0;
        base::ForEachField(*component.Type, [&](const base::Field& field) {
            if (IsCollection(*field.Type)) component.Collections.push_back(field.Offset);
            listed += field.Type->Size;
        });
        // Padding counts as unlisted: a uint8_t followed by a uint32_t lists 5 bytes of 8.
        if (listed != component.Size) {
            throw base::InvalidOperationError(std::string(component.Type->Name) +
                                              " doesn't list all of its fields");
        }
    }
}

uint16_t ComponentTable::Find(std::string_view name) const {
    // The order matters: "View_Prototype" becomes "View_" and then "View".
    for (const std::string_view ending : {"Prototype", "_"}) {
        if (name.ends_with(ending)) name.remove_suffix(ending.size());
    }
    for (size_t i = 1; i < _components.size(); ++i) {
        if (name == _components[i].Type->Name) return static_cast<uint16_t>(i);
    }
    return 0;
}

uint64_t ComponentTable::LayoutHash() const {
    uint64_t hash = 0;
    // Each hash seeds the next, so the order of the types counts too.
    for (const ComponentInfo& component : _components) {
        const std::string_view name = component.Type->Name;
        hash = base::HashBytes(name.data(), name.size(), hash + component.Size);
    }
    return hash;
}

uint16_t ComponentTable::Find(const base::TypeInfo& type) const {
    for (size_t i = 1; i < _components.size(); ++i) {
        if (&type == _components[i].Type) return static_cast<uint16_t>(i);
    }
    throw base::ArgumentError(std::string("No component table contains ") + type.Name);
}

}  // namespace simulation
