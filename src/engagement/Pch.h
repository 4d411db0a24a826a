// The precompiled header of this module. Contains what many of its files include.
#pragma once

#include "base/CompositeFormat.h"
#include "base/Observable.h"
#include "base/Task.h"
