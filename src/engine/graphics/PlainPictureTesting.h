#pragma once

#include <memory>

#include "engine/graphics/CommandList.h"
#include "engine/graphics/Shader.h"

namespace engine {

/// For benchmarks: a picture to hold others against. It shows thirty spheres, of 30,000 lit
/// triangles in all, and takes nothing but their draws. Needs an application that has drawn.
class PlainPicture {
public:
    PlainPicture();

    /// Returns once it is drawn.
    void Draw();
    /// Makes nodes that show the same, with a light and a camera.
    void AddToScene();

private:
    Shader _shader;
    Material _material;
    std::unique_ptr<Mesh> _sphere;
    CommandList _draws;
};

}  // namespace engine
