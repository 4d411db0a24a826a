#pragma once

#include <memory>
#include <string>

#include "engine/graphics/Mesh.h"

namespace render {

/// A text to be drawn in the world, by any material: a mesh that faces −z. Its font is 1 high, and
/// its first line begins at the origin.
class MxTextMesh {
public:
    explicit MxTextMesh(std::string text) : _text(std::move(text)) {}

    /// Made when it is first asked for. It belongs to this.
    engine::Mesh& GetMesh();
    void Destroy() { _mesh = nullptr; }

private:
    const std::string _text;
    std::unique_ptr<engine::Mesh> _mesh;
};

}  // namespace render
