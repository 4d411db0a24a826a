// Headers that a good part of this room's tests includes; precompiled.
#pragma once

#include <gtest/gtest.h>

#include "economy/testing/EconomyTest.h"
#include "zek/services/brokerage/common/brokerage.pb.h"
