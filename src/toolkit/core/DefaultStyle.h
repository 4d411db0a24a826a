#pragma once

#include "toolkit/core/Element.h"

namespace toolkit {

/// What the controls look like where no other sheet says anything. It lies under every panel.
const StyleSheetPtr& DefaultStyle();

}  // namespace toolkit
