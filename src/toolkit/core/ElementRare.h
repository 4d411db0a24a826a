#pragma once

#include "toolkit/core/Element.h"

namespace toolkit {

/// Data that only a few elements need. Allocated on demand.
struct Element::Rare {
    struct Bound {
        std::string Id;
        BindingPtr Is;
        DataPtr Source;  // as of the last update
        int64_t Hash = 0;
        uint64_t ResolvedAt = 0;  // the panel's count of data changes at that time
        bool Fresh = true;        // not updated since it was activated
    };

    std::any UserData;
    uint32_t UsageHints = 0;
    std::vector<StyleSheetPtr> Sheets;
    std::vector<Bound> Bindings;
    int BoundAt = -1;  // index in the panel's list of elements with bindings
    std::vector<ItemPtr> Items;
    using DrawCallbacks = std::vector<std::pair<uint32_t, std::function<void(DrawContext&)>>>;
    std::shared_ptr<DrawCallbacks> Drawers;
};

}  // namespace toolkit
