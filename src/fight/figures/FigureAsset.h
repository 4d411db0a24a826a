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

/// A body made of text and all its moves, for every figure that looks like it. What has been made
/// of the texts is kept until the program ends.
class FigureAsset final : public engine::DataAsset {
public:
    engine::Ref<engine::BytesAsset> Body, Anatomy;
    std::vector<engine::Ref<engine::BytesAsset>> Poses;  ///< later ones change earlier ones
    OBJECT_FIELDS(FigureAsset, DataAsset, Body, Anatomy, Poses)
    ~FigureAsset() override;

    /// Does on a worker what takes some tenths of a second. Without it the first figure waits for
    /// that. Doesn't fail.
    base::Task<> Prepare();
    /// False, and logged once, where the texts make no body. Nothing else may be called then.
    bool IsWhole();

    const fight::Skeleton& Skeleton();
    const PoseBook& Moves();
    /// Logs, once, that it lacks a move that somebody wants to show.
    bool HasMove(std::string_view move);

    /// So many effects can lie over the body at once.
    static constexpr int EffectLayers = 3;
    /// For each effect layer the body has its triangles twice and the ink line once, see
    /// `render::MxCharacterEffectRendererConfig`.
    engine::Mesh& Mesh(FigureLayer layer);
    /// A copy of the material in the figure's own colours; one for all who ask for the same.
    engine::Material& Look(const engine::Material& material, bool dissolves);
    /// The body standing still at the beginning of a move, facing right, in such a copy.
    engine::NodeAsset& Still(std::string_view move, const engine::Material& material);
    /// The colour of the light from behind, with its power.
    engine::Color Rim();

private:
    struct Made;
    using MadePtr = std::shared_ptr<const Made>;
    /// The body, the anatomy and all poses. Any thread may make something of them.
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
