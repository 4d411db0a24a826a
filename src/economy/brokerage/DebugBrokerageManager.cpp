/*
 * Sends requests to the diagnostic service that give goods to the local entity or take them away,
 * and wraps each response as an exchange result. Both directions build their request in the same
 * way and differ only in the call they make. The free functions find the manager in a root and
 * pass it a single item.
 */
#include "economy/brokerage/DebugBrokerageManager.h"

#include "platform/core/Root.h"
#include "zek/services/brokerage/common/brokerage.pb.h"
#include "zek/services/brokerage/diagnostic/brokerage.pb.h"

namespace economy {

DebugBrokerageManager::DebugBrokerageManager(platform::Root& root)
    : Manager(root, "debug_brokerage"), _client{root.CallInvoker()} {}

base::Task<ExchangeResultPtr> DebugBrokerageManager::DEBUG_GiveMeItems(
    Items items, google::protobuf::Struct context) {
    const auto result = co_await _client.DebugGiveItems(RequestFor(items, std::move(context)));
    // The result makes its own copy of the response, so it can outlive this coroutine.
    co_return std::make_shared<const ExchangeResult>(result);
}

base::Task<ExchangeResultPtr> DebugBrokerageManager::DEBUG_TakeItemsFromMe(
    Items items, google::protobuf::Struct context) {
    const auto result = co_await _client.DebugTakeItems(RequestFor(items, std::move(context)));
    co_return std::make_shared<const ExchangeResult>(result);
}

DebugBrokerageManager::Request DebugBrokerageManager::RequestFor(
    const Items& items, google::protobuf::Struct context) const {
    Request request;
    request.set_entity_i_d(
        Root().MustGetManagerOfType<platform::ILocalEntityProvider>().LocalEntityID());
    request.mutable_items()->mutable_entries()->Assign(items.begin(), items.end());
    // Merely calling the mutable accessor would mark the field as present, even with nothing in
    // it. Hence the check comes first.
    if (!context.fields().empty()) *request.mutable_context_data() = std::move(context);
    return request;
}

base::Task<ExchangeResultPtr> DebugGive(platform::Root& root, BrokerageEntryAsset::Message item) {
    auto* const manager = root.GetManagerOfType<DebugBrokerageManager>();
    // A root may lack this manager, so callers must be ready for a null result.
    if (!manager) co_return nullptr;
    co_return co_await manager->DEBUG_GiveMeItems({std::move(item)});
}

base::Task<ExchangeResultPtr> DebugTake(platform::Root& root, BrokerageEntryAsset::Message item) {
    auto* const manager = root.GetManagerOfType<DebugBrokerageManager>();
    if (!manager) co_return nullptr;
    co_return co_await manager->DEBUG_TakeItemsFromMe({std::move(item)});
}

}  // namespace economy
