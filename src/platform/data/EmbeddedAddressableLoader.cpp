/*
 * Reads chunk files through the engine's asset manager and returns nullopt for other extensions
 * without asking it.
 */
#include "platform/data/EmbeddedAddressableLoader.h"

#include "engine/assets/AddressableManager.h"
#include "engine/assets/ReadAsset.h"

namespace platform {

base::Task<std::optional<std::string>> EmbeddedAddressableLoader::LoadAssetAsync(std::string path) {
    std::optional<std::string> bytes;
    if (!path.ends_with(".chunklist") && !path.ends_with(".chunk")) co_return bytes;
    const engine::DisposableOperationHandleWrapper file =
        engine::AddressableManager::Instance().LoadManagedAssetAsync<engine::BytesAsset>(path);
    // A null asset leaves `bytes` unset, which the caller sees as a missing file.
    if (const auto* const asset = co_await file.Task()) bytes = asset->Bytes;
    co_return bytes;
}

}  // namespace platform
