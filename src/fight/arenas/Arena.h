#pragma once

#include <memory>
#include <vector>

#include "engine/assets/ReadAsset.h"
#include "engine/core/Node.h"
#include "engine/graphics/Renderer.h"
#include "fight/arenas/Mason.h"

namespace fight {

/// Builds an arena from its JSON description, as child nodes. The arena extends along the x axis,
/// and the viewer looks along +z. All static scenery is one mesh; moving things, the sky and the
/// floating motes have meshes of their own.
class Arena final : public engine::Component {
public:
    engine::Ref<engine::BytesAsset> Text;
    engine::Ref<engine::Shader> Solid, Sky, Motes;
    OBJECT_FIELDS(Arena, Component, Text, Solid, Sky, Motes)

    void OnCreate() override;

private:
    void BuildThings(const base::Json& text);
    void BuildSky(const base::Json& text);
    void BuildMotes(const base::Json& text);
    engine::Material& AddLook(engine::Shader& shader);
    engine::MeshRenderer& Show(std::unique_ptr<engine::Mesh> mesh, engine::Material& look,
                               engine::Node& node);

    std::vector<std::unique_ptr<engine::Mesh>> _meshes;
    std::vector<std::unique_ptr<engine::Material>> _looks;
};

}  // namespace fight
