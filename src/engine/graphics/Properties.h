#pragma once

#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "engine/graphics/Texture.h"
#include "engine/math/Math.h"

namespace engine {

/// A number that identifies the name of a shader property, tag or keyword. It is only valid in this
/// process.
using PropertyId = int;
PropertyId ToPropertyId(std::string_view name);
const std::string& NameOf(PropertyId id);

using PropertyValue = std::variant<float, Vector4, Matrix4x4, Ref<Texture>, std::vector<Vector4>>;

/// Values for shader properties: of a material, of a renderer, or of everything that is drawn.
/// Integers are stored as floats, colors as vectors.
class PropertySet {
public:
    void Set(PropertyId id, PropertyValue value);
    void SetFloat(PropertyId id, float value) { Set(id, value); }
    void SetInt(PropertyId id, int value) { Set(id, static_cast<float>(value)); }
    void SetVector(PropertyId id, Vector4 value) { Set(id, value); }
    void SetColor(PropertyId id, Color c) { Set(id, Vector4{c.r, c.g, c.b, c.a}); }
    void SetMatrix(PropertyId id, const Matrix4x4& value) { Set(id, value); }
    void SetTexture(PropertyId id, Texture* value) { Set(id, Ref<Texture>(value)); }

    /// Returns a list that can be changed in place.
    std::vector<Vector4>& List(PropertyId id);

    const PropertyValue* Find(PropertyId id) const;
    /// These return zero or null if there is no value of that type.
    float GetFloat(PropertyId id) const { return Get<float>(id); }
    int GetInt(PropertyId id) const { return static_cast<int>(Get<float>(id)); }
    Vector4 GetVector(PropertyId id) const { return Get<Vector4>(id); }
    Color GetColor(PropertyId id) const {
        const Vector4 v = GetVector(id);
        return {v.x, v.y, v.z, v.w};
    }
    Texture* GetTexture(PropertyId id) const { return Get<Ref<Texture>>(id).Get(); }

    void Remove(PropertyId id);
    void Clear() { _entries.clear(); }
    bool IsEmpty() const { return _entries.empty(); }

private:
    template <class T>
    T Get(PropertyId id) const {
        const PropertyValue* value = Find(id);
        const T* typed = value ? std::get_if<T>(value) : nullptr;
        return typed ? *typed : T{};
    }

    struct Entry {
        PropertyId Id;
        PropertyValue Value;
    };
    std::vector<Entry> _entries;  // sorted by id
};

}  // namespace engine
