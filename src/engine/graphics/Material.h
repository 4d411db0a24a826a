#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/graphics/Shader.h"

namespace engine {

/// A shader with its values.
class Material final : public Object {
public:
    explicit Material(Shader& shader);

    engine::Shader* Shader() const { return _shader.Get(); }

    /// Properties that aren't set here have the shader's defaults.
    PropertySet Properties;
    /// Whether its shader has the property.
    bool HasProperty(PropertyId id) const;
    /// What the shader gets: the value set here, or the shader's default.
    float GetFloat(PropertyId id) const;
    Vector4 GetVector(PropertyId id) const;

    bool IsKeywordEnabled(PropertyId keyword) const;
    void SetKeyword(PropertyId keyword, bool on);
    const std::vector<PropertyId>& Keywords() const { return _keywords; }

    /// The lower ones are drawn first; from 2501 on as transparent, back to front. −1 takes the
    /// shader's.
    int RenderQueue() const;
    void SetRenderQueue(int queue) { _renderQueue = queue; }

    /// Tags that stand in for those of the shader's passes.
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
