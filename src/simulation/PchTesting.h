// Headers that a good part of this room's tests includes; precompiled.
#pragma once

#include <gtest/gtest.h>

#include "simulation/testing/TestSimulation.h"
#include "simulation/variables/VariablesService.h"
