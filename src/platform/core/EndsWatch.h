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

/// Tells when things have ended, by the server's clock. It is two seconds late where the server
/// needs a moment for them. Each end is told once, also when the server goes on naming it. Main
/// thread.
class EndsWatch {
public:
    /// `ended` gets the ids of all that have ended since it was last called.
    EndsWatch(Root& root, std::function<void(const std::vector<std::string>&)> ended,
              base::Ticks delay = std::chrono::seconds(2));

    /// None for what doesn't end.
    void Set(const std::string& id, std::optional<base::UtcTime> end);
    void Clear();

private:
    base::UtcTime ServerNow() const;
    void Wait();
    void Tell();

    Root& _root;
    const std::function<void(const std::vector<std::string>&)> _ended;
    const base::Ticks _delay;
    std::map<std::string, base::UtcTime> _ends;  ///< those that were told too
    std::set<std::pair<base::UtcTime, std::string>> _waiting;
    base::Subscription _timer;
};

}  // namespace platform
