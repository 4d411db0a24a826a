/*
 * Keeps its instances in two lists, unused and used, and moves them from one to the other, so that
 * `Size` counts both.
 */
#include "ui/core/utils/Pool.h"

#include <algorithm>

namespace ui {

Pool::Pool(int initialSize, bool willGrow, toolkit::TemplatePtr poolItemAsset)
    : _willGrow(willGrow), _poolItemAsset(std::move(poolItemAsset)) {
    for (int i = 0; i < initialSize; ++i) _poolItems.push_back(_poolItemAsset->Instantiate());
}

toolkit::ElementPtr Pool::GetItem(const std::string& name) {
    if (_poolItems.empty()) {
        if (!_willGrow) return nullptr;
        _poolItems.push_back(_poolItemAsset->Instantiate());
    }
    auto at = std::ranges::find_if(
        _poolItems, [&](const auto& item) { return !name.empty() && item->Name() == name; });
    // Without a name or a match, the last unused instance is taken. The list can't be empty here,
    // so stepping back from the end is valid.
    if (at == _poolItems.end()) --at;
    const toolkit::ElementPtr item = *at;
    _poolItems.erase(at);
    _usedItems.push_back(item);
    return item;
}

void Pool::ReturnToPool(const toolkit::ElementPtr& item) {
    std::erase(_usedItems, item);
    _poolItems.push_back(item);
}

void Pool::RecallAllUsedItems() {
    // The recalled items go to the end, so the next `GetItem` without a name returns the one
    // handed out last.
    _poolItems.insert(_poolItems.end(), _usedItems.begin(), _usedItems.end());
    _usedItems.clear();
}

}  // namespace ui
