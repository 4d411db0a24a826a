#pragma once

#include <memory>

#include "base/Task.h"
#include "engine/assets/ReadAsset.h"
#include "engine/core/DataAsset.h"
#include "engine/graphics/Mesh.h"
#include "fight/figures/PoseBook.h"

namespace fight {

struct Surface;

/// A body made of text and all its moves, for every figure that looks like it. What has been made
/// of the texts is kept until the program ends.
class FigureAsset final : public engine::DataAsset {
public:
    engine::Ref<engine::BytesAsset> Body, Anatomy;
    std::vector<engine::Ref<engine::BytesAsset>> Poses;  ///< later ones change earlier ones
    OBJECT_FIELDS(FigureAsset, DataAsset, Body, Anatomy, Poses)
    ~FigureAsset() override;

    /// Does on a worker what takes some tenths of a second. Without it the first figure waits for
    /// that.
    base::Task<> Prepare();

    const fight::Skeleton& Skeleton();
    const PoseBook& Moves();
    engine::Mesh& Mesh();
    /// Of the light from behind.
    engine::Color Rim();

private:
    struct Made;
    using MadePtr = std::shared_ptr<const Made>;
    /// The body, the anatomy and all poses. Any thread may make something of them.
    using Texts = std::vector<std::string>;
    Texts AllTexts() const;
    static MadePtr Make(const Texts& texts);
    void Take(MadePtr made);
    const Made& Get();

    MadePtr _made;
    std::unique_ptr<engine::Mesh> _mesh;
};

}  // namespace fight
