#pragma once

#include <string>
#include <vector>

#include "toolkit/controls/Documents.h"

namespace ui {

/// A pool of reusable instances of a layout document, such as the numbers that fly up in a fight.
/// The caller adds them to the tree and removes them again.
class Pool {
public:
    Pool(int initialSize, bool willGrow, toolkit::TemplatePtr poolItemAsset);

    int Size() const { return static_cast<int>(_poolItems.size() + _usedItems.size()); }
    /// Returns an unused instance, if possible one with that name. Returns null if all are in use
    /// and the pool can't grow.
    toolkit::ElementPtr GetItem(const std::string& name = {});
    void ReturnToPool(const toolkit::ElementPtr& item);
    void RecallAllUsedItems();

private:
    std::vector<toolkit::ElementPtr> _poolItems, _usedItems;
    const bool _willGrow;
    const toolkit::TemplatePtr _poolItemAsset;
};

}  // namespace ui
