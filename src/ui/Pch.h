// Precompiled header of this module.
#pragma once

#include "base/Cancellation.h"
#include "base/CompositeFormat.h"
#include "base/FP.h"
#include "base/Operators.h"
#include "base/Task.h"
#include "base/Text.h"
#include "engine/assets/AssetHandle.h"
#include "engine/core/Node.h"
#include "engine/core/Object.h"
#include "engine/core/Routine.h"
#include "toolkit/core/Element.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/elements/VisualElementWithSubscriptionsOf.h"
#include "ui/foundation/tween/Animation.h"
