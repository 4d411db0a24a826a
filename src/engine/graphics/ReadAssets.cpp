/*
 * Turns parsed JSON into materials and meshes. Both readers run inside `Guarded`, so that callers
 * see malformed input as a `FormatError`, and an object is returned only once it is complete. A
 * material gets its shader and textures through the asset finder, while a mesh is checked, given
 * normals if it has none, and then applied.
 */
#include "engine/graphics/ReadAssets.h"

#include "base/Exception.h"
#include "base/FieldsJson.h"
#include "base/Json.h"

namespace engine {
namespace {

// Errors of the JSON library, such as a missing key or a wrong type, become a `FormatError` that
// starts with `what`. Other exceptions pass through unchanged.
template <class Read>
auto Guarded(const char* what, Read&& read) {
    try {
        return read();
    } catch (const base::Json::exception& error) {
        throw base::FormatError(std::string(what) + ": " + error.what());
    }
}

// Reads a list of numbers as a list of vectors.
template <class T>
std::vector<T> ReadVectors(const base::Json& json, const char* name) {
    // `T` has to consist of floats only, as the numbers are written straight into its memory. A
    // `Vector3` takes 3, so a list of 7 numbers is rejected.
    constexpr size_t Floats = sizeof(T) / sizeof(float);
    std::vector<T> vectors;
    const auto list = json.find(name);
    // An absent list isn't an error: the mesh just lacks that attribute.
    if (list == json.end()) return vectors;
    if (list->size() % Floats != 0) {
        throw base::FormatError(std::string("Mesh: ") + name +
                                " has an incomplete vector at the end");
    }
    vectors.resize(list->size() / Floats);
    for (size_t i = 0; i < list->size(); ++i) {
        reinterpret_cast<float*>(vectors.data())[i] = (*list)[i].get<float>();
    }
    return vectors;
}

// Expects indices that have been checked. Vertices that share a position but have separate entries
// keep separate normals, which leaves a hard edge between them.
void MakeNormals(Mesh& mesh) {
    mesh.Normals.assign(mesh.Positions.size(), {});
    // Adding to `i` rather than subtracting from the size avoids an unsigned underflow if there
    // are no indices.
    for (size_t i = 0; i + 2 < mesh.Indices.size(); i += 3) {
        const std::uint32_t* corner = &mesh.Indices[i];
        const Vector3 a = mesh.Positions[corner[0]], b = mesh.Positions[corner[1]],
                      c = mesh.Positions[corner[2]];
        // The length of the cross product is twice the triangle's area, so large triangles weigh
        // more. With clockwise corners (0, 0, 0), (0, 1, 0), (1, 0, 0), it is (0, 0, -1), which
        // points at the viewer.
        for (int k = 0; k < 3; ++k) mesh.Normals[corner[k]] += Cross(b - a, c - a);
    }
    for (Vector3& normal : mesh.Normals) normal = normal.Normalized();
}

}  // namespace

std::unique_ptr<Material> ReadMaterial(const base::Json& json, const AssetFinder& assets) {
    return Guarded("Material", [&] {
        // The unnamed pointer only tells the compiler which type to look for. An asset of another
        // type is treated like a missing one, because the cast gives null in both cases.
        const auto find = [&]<class T>(const base::Json& address, T*) -> T& {
            auto* asset = dynamic_cast<T*>(assets(address.get_ref<const std::string&>()));
            if (!asset) throw base::FormatError("Material: no asset " + address.get<std::string>());
            return *asset;
        };
        auto material =
            std::make_unique<Material>(find(json.at("shader"), static_cast<Shader*>(nullptr)));
        if (const auto properties = json.find("properties"); properties != json.end()) {
            for (const auto& [name, value] : properties->items()) {
                const PropertyId id = ToPropertyId(name);
                // The JSON type alone decides how a property is stored: strings name textures,
                // arrays become vectors, and the rest has to convert to a number.
                if (value.is_string()) {
                    material->Properties.SetTexture(id,
                                                    &find(value, static_cast<Texture*>(nullptr)));
                } else if (value.is_array()) {
                    Vector4 vector;
                    base::ReadJson(value, vector);
                    material->Properties.SetVector(id, vector);
                } else {
                    material->Properties.SetFloat(id, value.get<float>());
                }
            }
        }
        for (const auto& keyword : json.value("keywords", std::vector<std::string>())) {
            material->SetKeyword(ToPropertyId(keyword), true);
        }
        if (const auto tags = json.find("tags"); tags != json.end()) {
            for (const auto& [name, value] : tags->items()) {
                material->SetOverrideTag(name, value.get<std::string>());
            }
        }
        material->SetRenderQueue(json.value("queue", -1));
        return material;
    });
}

std::unique_ptr<Mesh> ReadMesh(const base::Json& json) {
    return Guarded("Mesh", [&] {
        auto mesh = std::make_unique<Mesh>();
        mesh->Positions = ReadVectors<Vector3>(json, "positions");
        mesh->Normals = ReadVectors<Vector3>(json, "normals");
        mesh->Tangents = ReadVectors<Vector4>(json, "tangents");
        mesh->Colors = ReadVectors<Color>(json, "colors");
        mesh->Uv = ReadVectors<Vector2>(json, "uv");
        mesh->Uv2 = ReadVectors<Vector2>(json, "uv2");
        for (const base::Json& triangles : json.at("triangles")) {
            const auto first = static_cast<std::uint32_t>(mesh->Indices.size());
            for (const base::Json& corner : triangles) {
                const auto index = corner.get<std::uint32_t>();
                // Has to be checked before `MakeNormals`, which uses indices without a check. An
                // index of -1 wraps around to a huge number and is caught here as well.
                if (index >= mesh->Positions.size())
                    throw base::FormatError("Mesh: an index refers to a missing vertex");
                mesh->Indices.push_back(index);
            }
            const auto count = static_cast<std::uint32_t>(mesh->Indices.size()) - first;
            if (count % 3 != 0)
                throw base::FormatError("Mesh: the number of indices isn't a multiple of 3");
            // Lists of 6 and 3 indices give the ranges {0, 6} and {6, 3}. An empty list still gets
            // a range, so that later ones keep their material slots.
            mesh->SubMeshes.push_back({first, count});
        }
        // Needs the complete indices, and has to precede `Apply`, which hands the lists over to
        // the device.
        if (mesh->Normals.empty()) MakeNormals(*mesh);
        mesh->Apply();
        return mesh;
    });
}

}  // namespace engine
