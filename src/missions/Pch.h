// The precompiled header of this module. Contains what many of its files include.
#pragma once

#include "missions/services/missions/game/v1/mission.pb.h"
#include "missions/state/MapElements.h"
#include "platform/core/Root.h"
#include "platform/data/Asset.h"
