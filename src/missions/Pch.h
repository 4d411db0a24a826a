// Headers that a good part of this room includes; precompiled.
#pragma once

#include "missions/state/MapElements.h"
#include "missions/services/missions/game/v1/mission.pb.h"
#include "platform/core/Root.h"
#include "platform/data/Asset.h"
