#pragma once

#include "toolkit/core/Element.h"

namespace toolkit {

/// Gives every displayed element its place, and tells those whose place changed.
class FlexLayout {
public:
    /// Whether there was something to do.
    static bool Update(Element& root);
};

}  // namespace toolkit
