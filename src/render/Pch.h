// Precompiled header with what many files of this module include.
#pragma once

#include "base/Observable.h"
#include "engine/core/Node.h"
#include "render/pipeline/MxRenderingConfig.h"
