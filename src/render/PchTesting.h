// Precompiled header with what many tests of this module include.
#pragma once

#include <gtest/gtest.h>

#include "render/Renderer.h"
