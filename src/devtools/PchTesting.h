// The precompiled header of this module's tests. Contains what many of them include.
#pragma once

#include <gtest/gtest.h>

#include "render/Renderer.h"
#include "simulation/testing/TestSimulation.h"
#include "toolkit/controls/Button.h"
#include "ui/foundation/InterfaceTesting.h"
#include "ui/foundation/screens/ScreenManager.h"
