#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/graphics/Shader.h"

namespace engine {

/// A shader with values for its properties.
class Material final : public Object {
public:
    explicit Material(Shader& shader);

    engine::Shader* Shader() const { return _shader.Get(); }

    /// Properties that aren't set here have the shader's default values.
    PropertySet Properties;
    /// Returns whether the shader has the property.
    bool HasProperty(PropertyId id) const;
    /// These return the value that the shader gets: the one set here, or the shader's default.
    float GetFloat(PropertyId id) const;
    Vector4 GetVector(PropertyId id) const;

    bool IsKeywordEnabled(PropertyId keyword) const;
    void SetKeyword(PropertyId keyword, bool on);
    const std::vector<PropertyId>& Keywords() const { return _keywords; }

    /// Lower queues are drawn first. From 2501 on, materials are transparent and drawn from back to
    /// front. -1 selects the shader's queue.
    int RenderQueue() const;
    void SetRenderQueue(int queue) { _renderQueue = queue; }

    /// Returns the tag set with `SetOverrideTag`, or else that of the shader's first pass.
    std::string_view GetTag(std::string_view name) const;
    void SetOverrideTag(std::string name, std::string value) {
        _tags.insert_or_assign(std::move(name), std::move(value));
    }

    std::unique_ptr<Material> Copy() const;

private:
    Material() = default;

    Ref<engine::Shader> _shader;
    std::vector<PropertyId> _keywords;
    std::map<std::string, std::string, std::less<>> _tags;
    int _renderQueue = -1;
};

}  // namespace engine
