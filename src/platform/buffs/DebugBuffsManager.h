#pragma once

#include <map>
#include <string>
#include <vector>

#include "platform/core/Manager.h"
#include "zek/services/buffs/diagnostic/buffs.client.h"

namespace platform {

/// Lets developers activate and deactivate buffs. The server pushes the change to the
/// `BuffsManager`.
class DebugBuffsManager : public Manager {
public:
    explicit DebugBuffsManager(platform::Root& root);
    void Init() override;

    base::Task<> Debug_ActivateBuffs(std::string activatableBuffTemplatesContainerID,
                                     std::string targetID, std::string targetType,
                                     std::map<std::string, std::string> extras = {});
    base::Task<> Debug_DeactivateBuffs(std::vector<std::string> buffInstanceIDs);

private:
    const zek::services::buffs::diagnostic::DebugBuffsServiceClient _client;
};

}  // namespace platform
