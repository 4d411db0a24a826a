// Headers that a good part of this room includes; precompiled.
#pragma once

#include "base/CompositeFormat.h"
#include "base/FP.h"
#include "base/Operators.h"
#include "base/Task.h"
#include "engine/core/Node.h"
#include "toolkit/core/Attributes.h"
#include "ui/foundation/elements/VisualElementData.h"
