#pragma once

#include <google/protobuf/struct.pb.h>

#include <string>
#include <vector>

#include "economy/brokerage/ExchangeResult.h"
#include "platform/core/Manager.h"
#include "zek/services/brokerage/diagnostic/brokerage.client.h"

namespace economy {

/// Lets developers give goods to the player and take them away. For some types of entries,
/// `context` tells what the goods belong to; an empty context isn't sent.
class DebugBrokerageManager : public platform::Manager {
public:
    using Items = std::vector<BrokerageEntryAsset::Message>;

    explicit DebugBrokerageManager(platform::Root& root);

    base::Task<ExchangeResultPtr> DEBUG_GiveMeItems(Items items,
                                                    google::protobuf::Struct context = {});
    base::Task<ExchangeResultPtr> DEBUG_TakeItemsFromMe(Items items,
                                                        google::protobuf::Struct context = {});

private:
    using Request = zek::services::brokerage::diagnostic::DebugItemRequest;
    Request RequestFor(const Items& items, google::protobuf::Struct context) const;

    const zek::services::brokerage::diagnostic::DebugBrokerageServiceClient _client;
};

// Give or take a single item. Return null if the root has no `DebugBrokerageManager`.
base::Task<ExchangeResultPtr> DebugGive(platform::Root& root, BrokerageEntryAsset::Message item);
base::Task<ExchangeResultPtr> DebugTake(platform::Root& root, BrokerageEntryAsset::Message item);

}  // namespace economy
