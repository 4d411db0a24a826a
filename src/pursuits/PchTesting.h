// The precompiled header of this module's tests. Contains what many of them include.
#pragma once

#include <gtest/gtest.h>

#include "economy/testing/EconomyTest.h"
