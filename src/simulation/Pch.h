// The precompiled header of this module. Contains what many of its files include.
#pragma once

#include "simulation/core/System.h"
#include "simulation/model/FighterComponents.h"
