// Headers that a good part of this room includes; precompiled.
#pragma once

#include "base/Cancellation.h"
#include "base/Task.h"
#include "engine/core/Object.h"
#include "toolkit/core/Element.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/elements/VisualElementWithSubscriptionsOf.h"
#include "ui/foundation/tween/Animation.h"
