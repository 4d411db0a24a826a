// Headers that a good part of this room includes; precompiled.
#pragma once

#include "simulation/core/System.h"
#include "simulation/model/FighterComponents.h"
