#pragma once

#include <string>

#include "base/Task.h"
#include "engine/core/DataAsset.h"

namespace game {

/// What the packing of the content has found out about the simulation's part of it.
class LattixContentManifest : public engine::DataAsset {
public:
    static constexpr const char* Address = "Assets/Lattix/LattixContentManifest.asset";

    std::string Digest;
    std::string ShortHash;
    int AssetCount = 0;
    OBJECT_FIELDS(LattixContentManifest, DataAsset, Digest, ShortHash, AssetCount)
};

/// Tells crash reports which content the simulation runs on. Main thread.
namespace LattixContentHashService {

/// Before the manifest is there, and without one.
inline constexpr const char *PendingHash = "qh-pending", *FailedHash = "qh-failed";

/// Loads the manifest once; all callers get its short hash.
base::Task<std::string> LoadAsync();
std::string CurrentHash();

}  // namespace LattixContentHashService
}  // namespace game
