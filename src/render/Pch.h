// Headers that a good part of this room includes; precompiled.
#pragma once

#include "base/Observable.h"
#include "engine/core/Node.h"
#include "render/pipeline/MxRenderingConfig.h"
