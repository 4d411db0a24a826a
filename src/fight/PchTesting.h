// Precompiled header with headers that many tests of this module include.
#pragma once

#include <gtest/gtest.h>

#include "engine/core/World.h"
#include "engine/graphics/Renderer.h"
