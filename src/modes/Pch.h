// This module's precompiled header: headers that many of its files include.
#pragma once

#include "base/FP.h"
#include "economy/brokerage/BrokeragePresentation.h"
#include "missions/state/MissionWithState.h"
#include "platform/core/Root.h"
#include "platform/data/TypedAssetBehaviorSubject.h"
#include "platform/notifications/PlayerFeed.h"
#include "platform/statestore/WithChanges.h"
#include "trov/assets/fighting/common/encounters/encounters.pb.h"
