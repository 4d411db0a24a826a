#pragma once

#include <memory>
#include <nlohmann/json_fwd.hpp>

#include "engine/core/Template.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Mesh.h"

namespace engine {

/// These read the JSON forms of graphics assets and throw `FormatError`.

/// {"shader": "shaders/Lit", "properties": {"_BaseColor": [1, 0, 0, 1], "_BaseMap":
/// "textures/brick",
///  "_Smoothness": 0.3}, "keywords": ["_ALPHATEST_ON"], "queue": 2450, "tags": {"RenderType":
///  "Opaque"}}
std::unique_ptr<Material> ReadMaterial(const nlohmann::ordered_json& json,
                                       const AssetFinder& assets);

/// Flat lists: {"positions": [x, y, z, ...], "normals": [...], "uv": [u, v, ...], "colors": [r, g,
/// b, a, ...],
///  "triangles": [[corner, corner, corner, ...], ...]}, with one list of triangles for each
///  material. Normals
/// that are missing are made smooth.
std::unique_ptr<Mesh> ReadMesh(const nlohmann::ordered_json& json);

}  // namespace engine
