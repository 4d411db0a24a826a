// Headers that a good part of this room includes; precompiled.
#pragma once

#include "base/Task.h"
