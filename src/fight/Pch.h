// Headers that a good part of this room includes; precompiled.
#pragma once

#include "base/Observable.h"
#include "base/Task.h"
#include "engine/assets/ReadAsset.h"
#include "engine/core/Node.h"
#include "engine/graphics/Image.h"
