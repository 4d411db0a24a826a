// Precompiled header with headers that many files of this module include.
#pragma once

#include "base/Observable.h"
#include "base/Task.h"
#include "engine/assets/ReadAsset.h"
#include "engine/core/Node.h"
#include "engine/graphics/Image.h"
