/*
 * Keeps one loader for the whole program in a function-local static, which is created empty on
 * first use.
 */
#include "ui/core/lattix/LattixAssetLoader.h"

namespace ui::LattixAssetLoader {
namespace {

std::shared_ptr<ILattixAssetLoader>& Current() {
    static std::shared_ptr<ILattixAssetLoader> loader;
    return loader;
}

}  // namespace

void SetLoader(std::shared_ptr<ILattixAssetLoader> loader) { Current() = std::move(loader); }
// The pointer doesn't share ownership, so fetch it anew instead of keeping it across `SetLoader`.
ILattixAssetLoader* Instance() { return Current().get(); }

}  // namespace ui::LattixAssetLoader
