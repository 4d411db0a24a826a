#pragma once

#include "toolkit/core/Element.h"

namespace toolkit {

/// Returns the default style sheet of the controls. Every panel uses it; all other sheets override
/// it.
const StyleSheetPtr& DefaultStyle();

}  // namespace toolkit
