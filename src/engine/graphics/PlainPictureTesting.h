#pragma once

#include <memory>

#include "engine/graphics/CommandList.h"
#include "engine/graphics/Shader.h"

namespace engine {

/// A reference for benchmarks: a picture of thirty spheres with 30,000 lit triangles in total,
/// which takes no more time than its draws. Needs an application that has already drawn a frame.
class PlainPicture {
public:
    PlainPicture();

    /// Returns once the picture has been drawn.
    void Draw();
    /// Adds nodes that show the same picture, with a light and a camera.
    void AddToScene();

private:
    Shader _shader;
    Material _material;
    std::unique_ptr<Mesh> _sphere;
    CommandList _draws;
};

}  // namespace engine
