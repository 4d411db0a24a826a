#pragma once

#include <functional>
#include <optional>
#include <string>

namespace localserver {

class Call;

/// For tests: from its making to its end it is asked before each method of this process's servers.
/// One at a time.
class Interceptor {
public:
    /// Gives the answer in place of the method of this path, "/service/Method", or none to let it
    /// answer. It may also fail the call or hold it; a stream that is held stays silent. Any
    /// thread.
    using Answer = std::function<std::optional<std::string>(const std::string& path, Call&)>;
    /// Whether the client doesn't get what the method of this path has answered, whatever it has
    /// done. Not for streams. Any thread.
    using Loss = std::function<bool(const std::string& path, const Call&)>;

    explicit Interceptor(Answer answer, Loss isLost = {});
    Interceptor(const Interceptor&) = delete;
    Interceptor& operator=(const Interceptor&) = delete;
    ~Interceptor();
};

}  // namespace localserver
