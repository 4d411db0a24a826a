#pragma once

#include <memory>
#include <nlohmann/json_fwd.hpp>

#include "engine/core/Template.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Mesh.h"

namespace engine {

/// These functions read the JSON forms of graphics assets. They throw `FormatError`.

/// Reads a material:
///
///     {"shader": "shaders/Lit",
///      "properties": {"_BaseColor": [1, 0, 0, 1], "_BaseMap": "textures/brick"},
///      "keywords": ["_ALPHATEST_ON"], "queue": 2450, "tags": {"RenderType": "Opaque"}}
std::unique_ptr<Material> ReadMaterial(const nlohmann::ordered_json& json,
                                       const AssetFinder& assets);

/// Reads a mesh, with one list of triangles for each material:
///
///     {"positions": [x, y, z, ...], "normals": [...], "uv": [u, v, ...],
///      "colors": [r, g, b, a, ...],
///      "triangles": [[corner, corner, corner, ...], ...]}
///
/// If normals are missing, smooth ones are computed.
std::unique_ptr<Mesh> ReadMesh(const nlohmann::ordered_json& json);

}  // namespace engine
