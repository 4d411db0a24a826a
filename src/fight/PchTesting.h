// Headers that a good part of this room's tests includes; precompiled.
#pragma once

#include <gtest/gtest.h>

#include "engine/core/World.h"
#include "engine/graphics/Renderer.h"
