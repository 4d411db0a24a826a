/*
 * Numbers threads, keeps the state of a spied observable current and shortens type names for the
 * log.
 */
#include "platform/core/Spy.h"

#include "base/ClassName.h"

namespace platform {

namespace {

int32_t CurrentThread() {
    static std::atomic<int32_t> count = 0;
    // Drawn once per thread, at its first call; the first thread to come here gets 1.
    thread_local const int32_t id = ++count;
    return id;
}

}  // namespace

SpyContext::SpyContext(std::string operationName)
    : OperationName(std::move(operationName)),
      ObtentionThreadId(CurrentThread()),
      CurrentThreadId(CurrentThread()) {}

SpyContext& SpyContext::OnSubsription() {
    SubscriptionThreadId = CurrentThreadId = CurrentThread();
    return *this;
}

SpyContext& SpyContext::RecordCurrentThread(int32_t subscriptionCount) {
    SubscriptionCount = subscriptionCount;
    CurrentThreadId = CurrentThread();
    return *this;
}

std::string detail::ShortName(const std::type_info& type) {
    std::string name = base::ClassName(type);
    // Cutting at '<' first keeps a "::" in the template arguments from being found below:
    // "a::B<c::D>" becomes "a::B", then "B".
    name.resize(std::min(name.find('<'), name.size()));
    const size_t colons = name.rfind("::");
    return colons == std::string::npos ? name : name.substr(colons + 2);
}

}  // namespace platform
