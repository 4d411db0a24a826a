#pragma once

#include <functional>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "base/Subscription.h"
#include "base/UtcTime.h"

namespace platform {

class Root;

/// Reports when things have ended, according to the server's clock. By default it waits two more
/// seconds, for things that the server needs a moment to end. Each end is reported once, even if
/// the server keeps listing the item. Main thread only.
class EndsWatch {
public:
    /// `ended` is called with the ids of all items that have ended since its last call.
    EndsWatch(Root& root, std::function<void(const std::vector<std::string>&)> ended,
              base::Ticks delay = std::chrono::seconds(2));

    /// Sets or changes the end of an item; nullopt means that it doesn't end.
    void Set(const std::string& id, std::optional<base::UtcTime> end);
    void Clear();

private:
    base::UtcTime ServerNow() const;
    void Wait();
    void Tell();

    Root& _root;
    const std::function<void(const std::vector<std::string>&)> _ended;
    const base::Ticks _delay;
    std::map<std::string, base::UtcTime> _ends;  ///< includes ends that were already reported
    std::set<std::pair<base::UtcTime, std::string>> _waiting;
    base::Subscription _timer;
};

}  // namespace platform
