/*
 * Flattens a renderer into a map from dotted paths to text, then writes one such map, or the
 * differences between two, as JSON. The description and the comparison share the collecting step,
 * so a value added there appears in both. The start of a path decides how a difference is treated:
 * one under "placement." is listed but not counted, and whatever else differs counts against the
 * pipeline.
 */
#include "render/prewarm/MxShaderPrewarmStateDump.h"

#include <algorithm>
#include <map>

#include "base/Json.h"
#include "base/Text.h"
#include "engine/core/Node.h"

namespace render {
namespace {

using Record = std::map<std::string, std::string>;

// A null material still gets a name entry, so an empty slot can be told from a filled one. Its
// other paths are missing, and a comparison with a filled slot shows them as "<absent>".
void AddMaterial(Record& record, const std::string& path, const engine::Material* material) {
    record[path + "name"] = material ? material->Name() : "<null>";
    if (!material) return;
    record[path + "shader"] = material->Shader() ? material->Shader()->Name() : "<null>";
    record[path + "renderQueue"] = std::to_string(material->RenderQueue());
    std::vector<std::string> keywords;
    for (const auto keyword : material->Keywords()) keywords.push_back(engine::NameOf(keyword));
    // Two materials with the same keywords in a different order have to give the same text.
    std::ranges::sort(keywords);
    record[path + "keywords"] = keywords.empty() ? "<none>" : base::Join(keywords, " ");
}

Record Collect(const engine::Renderer& renderer) {
    Record record;
    const engine::Node& node = renderer.SceneNode();
    record["pipeline.renderer.objectLayer"] = std::to_string(node.Layer);
    record["pipeline.mirrored"] = renderer.IsMirrored() ? "true" : "false";
    record["placement.name"] = node.Name();
    record["placement.position"] = base::TextOf(node.Position());
    // The fields that all renderers have, except for their materials.
    base::ForEachField(*base::TypeOf<engine::Renderer>, [&](const base::Field& field) {
        // Skipped because the loop further down spells out the materials slot by slot.
        if (field.Name == std::string_view("SharedMaterials")) return;
        // The cast yields the address of the complete object, not of the Renderer part within it.
        record[std::string("pipeline.") + field.Name] =
            base::TextOf(*field.Type, field.In(dynamic_cast<const void*>(&renderer)));
    });
    const engine::Mesh* const mesh = renderer.ShownMesh();
    record["pipeline.mesh.submeshCount"] = mesh ? std::to_string(mesh->SubMeshes.size()) : "<none>";
    record["pipeline.material.count"] = std::to_string(renderer.SharedMaterials.size());
    for (size_t i = 0; i < renderer.SharedMaterials.size(); ++i) {
        AddMaterial(record, "pipeline.material[" + std::to_string(i) + "].",
                    renderer.SharedMaterials[i].Get());
    }
    return record;
}

}  // namespace

std::string MxShaderPrewarmStateDump::Describe(const engine::Renderer& renderer) {
    return base::WriteJson(Collect(renderer), 2);
}

std::string MxShaderPrewarmStateDump::Compare(const std::string& expectedLabel,
                                              const engine::Renderer& expected,
                                              const std::string& actualLabel,
                                              const engine::Renderer& actual,
                                              int& pipelineDifferences) {
    const Record before = Collect(expected), after = Collect(actual);
    Record paths = before;
    // Adds the paths that `before` lacks. Paths in both maps keep their first value, which doesn't
    // matter since just the keys are read below.
    paths.insert(after.begin(), after.end());
    base::Json pipeline = base::Json::object(), placement = base::Json::object();
    for (const auto& [path, ignored] : paths) {
        const auto valueIn = [&path = path](const Record& record) {
            const auto found = record.find(path);
            return found == record.end() ? "<absent>" : found->second;
        };
        // For example, if one renderer has two materials and the other has one,
        // "pipeline.material[1].name" has a value on one side and "<absent>" on the other, so it
        // is listed.
        if (valueIn(before) == valueIn(after)) continue;
        (path.starts_with("placement.") ? placement : pipeline)[path] = {
            {expectedLabel, valueIn(before)}, {actualLabel, valueIn(after)}};
    }
    pipelineDifferences = static_cast<int>(pipeline.size());
    return base::WriteJson({{"verdict", pipeline.empty() ? "pipeline state matches"
                                                         : std::to_string(pipeline.size()) +
                                                               " pipeline difference(s)"},
                            {"pipeline", pipeline},
                            {"placement", placement}},
                           2);
}

}  // namespace render
