#pragma once

#include <functional>
#include <optional>
#include <string>

namespace localserver {

class Call;

/// Intercepts all calls to the servers of this process while it exists. For tests. There can be
/// only one at a time.
class Interceptor {
public:
    /// Returns the answer to send instead of calling the method with this path ("/service/Method"),
    /// or none to call the method. May also fail or hold the call; a stream that is held stays
    /// silent. Called from any thread.
    using Answer = std::function<std::optional<std::string>(const std::string& path, Call&)>;
    /// Returns true if the answer of the method with this path should be lost on its way to the
    /// client. The method has already run. Not called for streams. Called from any thread.
    using Loss = std::function<bool(const std::string& path, const Call&)>;

    explicit Interceptor(Answer answer, Loss isLost = {});
    Interceptor(const Interceptor&) = delete;
    Interceptor& operator=(const Interceptor&) = delete;
    ~Interceptor();
};

}  // namespace localserver
