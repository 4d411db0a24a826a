// Headers that a good part of this room includes; precompiled.
#pragma once

#include "base/CompositeFormat.h"
#include "base/Observable.h"
#include "base/Task.h"
