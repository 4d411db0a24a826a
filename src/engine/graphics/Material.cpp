/*
 * Resolves what a shader is drawn with: values, queue and tags set on the material win, and the
 * shader's own serve as fallback. The shader reference can become empty, so each fallback checks
 * it first.
 */
#include "engine/graphics/Material.h"

#include <algorithm>

namespace engine {

Material::Material(engine::Shader& shader) : _shader(shader) { SetName(shader.Name()); }

bool Material::HasProperty(PropertyId id) const { return _shader && _shader->FindProperty(id); }

float Material::GetFloat(PropertyId id) const {
    // A value set here wins even if the shader lacks the property. If neither has it, the property
    // set decides what to return.
    if (Properties.Find(id) || !HasProperty(id)) return Properties.GetFloat(id);
    return _shader->FindProperty(id)->Default.x;
}

Vector4 Material::GetVector(PropertyId id) const {
    if (Properties.Find(id) || !HasProperty(id)) return Properties.GetVector(id);
    return _shader->FindProperty(id)->Default;
}

bool Material::IsKeywordEnabled(PropertyId keyword) const {
    return std::find(_keywords.begin(), _keywords.end(), keyword) != _keywords.end();
}

void Material::SetKeyword(PropertyId keyword, bool on) {
    // Erasing first keeps a keyword from being listed twice when it is enabled again.
    std::erase(_keywords, keyword);
    if (on) _keywords.push_back(keyword);
}

int Material::RenderQueue() const {
    if (_renderQueue >= 0) return _renderQueue;
    return _shader ? _shader->RenderQueue() : 2000;
}

std::string_view Material::GetTag(std::string_view name) const {
    if (const auto own = _tags.find(name); own != _tags.end()) return own->second;
    // The fallback needs a shader with at least one pass.
    return _shader ? _shader->Passes().front().Tag(ToPropertyId(name)) : "";
}

std::unique_ptr<Material> Material::Copy() const {
    std::unique_ptr<Material> copy(new Material);  // its shader may have been destroyed
    copy->_shader = _shader;
    copy->SetName(Name());
    copy->Properties = Properties;
    copy->_keywords = _keywords;
    copy->_tags = _tags;
    copy->_renderQueue = _renderQueue;
    return copy;
}

}  // namespace engine
