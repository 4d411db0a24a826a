// Headers that a good part of this room includes; precompiled.
#pragma once

#include "economy/brokerage/BrokerageEntry.h"
#include "platform/core/Root.h"
#include "platform/data/TypedAssetBehaviorSubject.h"
#include "platform/notifications/PlayerFeed.h"
#include "zek/assets/brokerage/common/brokerage.pb.h"
