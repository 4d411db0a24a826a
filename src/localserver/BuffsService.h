#pragma once

#include <functional>
#include <mutex>

#include "zek/services/buffs/common/buffs.pb.h"

namespace localserver {

class NotificationsService;
class Server;

/// Keeps the player's active buffs. Developers' calls change them, which pushes the new set. Any
/// thread.
class BuffsService {
public:
    using ActiveBuffs = zek::services::buffs::common::ActiveBuffs;

    BuffsService(Server& server, NotificationsService& notifications);

    /// Replaces the set and pushes it.
    void Set(ActiveBuffs buffs);

private:
    ActiveBuffs Change(const std::function<void(ActiveBuffs&)>& change);

    NotificationsService& _notifications;
    std::mutex _lock;
    ActiveBuffs _buffs;
    int _lastInstance = 0;
};

}  // namespace localserver
