#pragma once

#include <string>

#include "base/Task.h"
#include "engine/core/DataAsset.h"

namespace game {

/// Describes the simulation's content. Created when the content is packed.
class LattixContentManifest : public engine::DataAsset {
public:
    static constexpr const char* Address = "Assets/Lattix/LattixContentManifest.asset";

    std::string Digest;
    std::string ShortHash;
    int AssetCount = 0;
    OBJECT_FIELDS(LattixContentManifest, DataAsset, Digest, ShortHash, AssetCount)
};

/// Adds the hash of the simulation's content to crash reports. Main thread only.
namespace LattixContentHashService {

/// The hash until the manifest is loaded, and if it can't be loaded.
inline constexpr const char *PendingHash = "qh-pending", *FailedHash = "qh-failed";

/// Loads the manifest once and returns its short hash.
base::Task<std::string> LoadAsync();
std::string CurrentHash();

}  // namespace LattixContentHashService
}  // namespace game
