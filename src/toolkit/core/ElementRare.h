#pragma once

#include "toolkit/core/Element.h"

namespace toolkit {

/// What few elements have.
struct Element::Rare {
    struct Bound {
        std::string Id;
        BindingPtr Is;
        DataPtr Source;  // as of the last update
        int64_t Hash = 0;
        uint64_t ResolvedAt = 0;  // the panel's count of data changes
        bool Fresh = true;        // not updated since its activation
    };

    std::any UserData;
    uint32_t UsageHints = 0;
    std::vector<StyleSheetPtr> Sheets;
    std::vector<Bound> Bindings;
    int BoundAt = -1;  // in the panel's list of elements with bindings
    std::vector<ItemPtr> Items;
    using DrawCallbacks = std::vector<std::pair<uint32_t, std::function<void(DrawContext&)>>>;
    std::shared_ptr<DrawCallbacks> Drawers;
};

}  // namespace toolkit
