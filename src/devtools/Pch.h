// The precompiled header of this module. Contains what many of its files include.
#pragma once

#include "base/CompositeFormat.h"
#include "base/FP.h"
#include "base/Operators.h"
#include "base/Task.h"
#include "engine/core/Node.h"
#include "toolkit/core/Attributes.h"
#include "ui/foundation/elements/VisualElementData.h"
