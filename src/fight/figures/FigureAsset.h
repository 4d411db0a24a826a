#pragma once

#include <memory>
#include <set>

#include "base/Task.h"
#include "engine/assets/ReadAsset.h"
#include "engine/core/DataAsset.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Mesh.h"
#include "fight/figures/PoseBook.h"
#include "fight/figures/Sculptor.h"

namespace fight {

/// A body and all its moves, generated from JSON descriptions and shared by all figures that look
/// the same. The generated data is cached until the program ends.
class FigureAsset final : public engine::DataAsset {
public:
    engine::Ref<engine::BytesAsset> Body, Anatomy;
    std::vector<engine::Ref<engine::BytesAsset>> Poses;  ///< later ones override earlier ones
    OBJECT_FIELDS(FigureAsset, DataAsset, Body, Anatomy, Poses)
    ~FigureAsset() override;

    /// Generates the figure on a worker thread, which takes some tenths of a second. Without this
    /// call, the first figure that is shown waits for it. Never throws.
    base::Task<> Prepare();
    /// Returns false if the descriptions are invalid, which is logged once. The other functions
    /// must not be called in that case.
    bool IsWhole();

    const fight::Skeleton& Skeleton();
    const PoseBook& Moves();
    /// Returns whether the figure has a move. A missing move is logged once.
    bool HasMove(std::string_view move);

    /// The number of effects that can be shown on the body at the same time.
    static constexpr int EffectLayers = 3;
    /// Returns the mesh of a layer. For each effect layer, the body's mesh has its triangles twice
    /// and the outline's mesh once, see `render::MxCharacterEffectRendererConfig`.
    engine::Mesh& Mesh(FigureLayer layer);
    /// Returns a copy of the material with the figure's own colors. The same arguments always
    /// return the same copy.
    engine::Material& Look(const engine::Material& material, bool dissolves);
    /// Returns a static model of the body, facing right, in the first pose of a move. Its material
    /// is a copy from `Look`.
    engine::NodeAsset& Still(std::string_view move, const engine::Material& material);
    /// Returns the color of the light from behind, which is also that of the hero's power.
    engine::Color Rim();

private:
    struct Made;
    using MadePtr = std::shared_ptr<const Made>;
    /// The descriptions of the body, the anatomy and all poses. They can be processed on any
    /// thread.
    using Texts = std::vector<std::string>;
    Texts AllTexts() const;
    static MadePtr Make(const Texts& texts);
    void Take(MadePtr made);
    void OnDamaged();
    const Made& Get();

    struct OwnLook {
        engine::Ref<const engine::Material> Original;
        bool Dissolves;
        std::unique_ptr<engine::Material> Material;
    };
    struct OwnStill {
        std::string Move;
        std::unique_ptr<engine::Mesh> Mesh;
        std::unique_ptr<engine::NodeAsset> Tree;
    };
    MadePtr _made;
    bool _isDamaged = false;
    std::array<std::unique_ptr<engine::Mesh>, FigureLayers> _meshes;
    std::vector<OwnLook> _looks;
    std::vector<OwnStill> _stills;
    std::set<std::string, std::less<>> _missingMoves;
};

}  // namespace fight
