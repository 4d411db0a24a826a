// Headers that a good part of this room's tests includes; precompiled.
#pragma once

#include <gtest/gtest.h>

#include "render/Renderer.h"
#include "simulation/testing/TestSimulation.h"
#include "toolkit/controls/Button.h"
#include "ui/foundation/InterfaceTesting.h"
#include "ui/foundation/screens/ScreenManager.h"
