#pragma once

#include <memory>
#include <string>

#include "engine/graphics/Mesh.h"

namespace render {

/// A text as a mesh, which any material can draw in the world. It faces −z. The font size is 1, and
/// the first line begins at the origin.
class MxTextMesh {
public:
    explicit MxTextMesh(std::string text) : _text(std::move(text)) {}

    /// Creates the mesh on the first call. The mesh belongs to this object.
    engine::Mesh& GetMesh();
    void Destroy() { _mesh = nullptr; }

private:
    const std::string _text;
    std::unique_ptr<engine::Mesh> _mesh;
};

}  // namespace render
