/*
 * Sends developers' requests to activate or deactivate buffs to the diagnostic service. Both
 * methods are coroutines that build a request, await the call and return no buffs, so callers read
 * the outcome from `BuffsManager`.
 */
#include "platform/buffs/DebugBuffsManager.h"

#include "platform/buffs/BuffsErrors.h"
#include "zek/services/buffs/diagnostic/buffs.pb.h"

namespace platform {

DebugBuffsManager::DebugBuffsManager(platform::Root& root)
    : Manager(root, "debugbuffs"), _client{root.CallInvoker()} {}

// Makes service failures arrive as typed exceptions, such as `BuffsException_ActivateBuffsError`
// for an empty container id.
void DebugBuffsManager::Init() { RegisterBuffsExceptions(Root()); }

// Parameters are taken by value, so the coroutine owns them and doesn't depend on the caller's
// strings.
base::Task<> DebugBuffsManager::Debug_ActivateBuffs(std::string activatableBuffTemplatesContainerID,
                                                    std::string targetID, std::string targetType,
                                                    std::map<std::string, std::string> extras) {
    const auto hold = Hold();
    zek::services::buffs::diagnostic::DebugActivateBuffsRequest request;
    request.set_activatable_buff_templates_container_i_d(activatableBuffTemplatesContainerID);
    auto& target = *request.mutable_buff_target();
    target.set_i_d(targetID);
    target.set_type(targetType);
    target.mutable_extras()->insert(extras.begin(), extras.end());
    co_await _client.DebugActivateBuffs(std::move(request));
}

base::Task<> DebugBuffsManager::Debug_DeactivateBuffs(std::vector<std::string> buffInstanceIDs) {
    // Lives in the coroutine's frame until the awaited call has ended.
    const auto hold = Hold();
    zek::services::buffs::diagnostic::DebugDeactivateBuffsRequest request;
    request.mutable_buff_instance_i_ds()->Assign(buffInstanceIDs.begin(), buffInstanceIDs.end());
    co_await _client.DebugDeactivateBuffs(std::move(request));
}

}  // namespace platform
