// Precompiled header with the includes that many tests of this module share.
#pragma once

#include <gtest/gtest.h>

#include "economy/testing/EconomyTest.h"
#include "zek/services/brokerage/common/brokerage.pb.h"
