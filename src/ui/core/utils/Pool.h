#pragma once

#include <string>
#include <vector>

#include "toolkit/controls/Documents.h"

namespace ui {

/// Instances of one layout document that are used again, such as the numbers that fly up in a
/// fight. Whoever takes one puts it into the tree and takes it out again.
class Pool {
public:
    Pool(int initialSize, bool willGrow, toolkit::TemplatePtr poolItemAsset);

    int Size() const { return static_cast<int>(_poolItems.size() + _usedItems.size()); }
    /// One of that name if there is one, else any. None where all are in use and it doesn't grow.
    toolkit::ElementPtr GetItem(const std::string& name = {});
    void ReturnToPool(const toolkit::ElementPtr& item);
    void RecallAllUsedItems();

private:
    std::vector<toolkit::ElementPtr> _poolItems, _usedItems;
    const bool _willGrow;
    const toolkit::TemplatePtr _poolItemAsset;
};

}  // namespace ui
