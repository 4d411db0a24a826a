/*
 * Checks the filtering and the line format of the logger by listening to the engine's log.
 */
#include "platform/core/NorvuLogger.h"

#include <gtest/gtest.h>

#include "base/Exception.h"
#include "engine/device/Log.h"

namespace platform {
namespace {

TEST(NorvuLogger, FiltersMessagesByTheLevelOfTheirChannel) {
    NorvuLoggerFactory factory(LogLevel::Info,
                               {{"login", LogLevel::Debug}, {"quiet", LogLevel::Disabled}});
    const auto grpc = factory.CreateLogger("grpc");
    const auto login = factory.CreateLogger("login");
    const auto quiet = factory.CreateLogger("quiet");

    std::string lines;
    base::Subscription listener = engine::Log::Listen([&](const engine::Log::Message& message) {
        const char* const types = "EAWIX";
        lines += types[static_cast<int>(message.Type)] + message.Text + "\n";
    });
    grpc->Logf(LogLevel::Info, "call {0}", 1);
    grpc->Logf(LogLevel::Debug, "{malformed");  // isn't even formatted
    grpc->Log(LogLevel::Debug, "x");
    login->Log(LogLevel::Debug, "token");
    login->Log(LogLevel::Warn, "late");
    login->Log(LogLevel::Error, "refused");
    // Fatal is 1 and Disabled is 0, so even the most severe message is dropped.
    quiet->Log(LogLevel::Fatal, "x");
    listener.End();

    EXPECT_EQ(lines,
              "I[INFO] grpc: call 1\n"
              "I[DEBUG] login: token\n"
              "W[WARN] login: late\n"
              "E[ERROR] login: refused\n");
    // The same format string passed unnoticed at Debug, but Info is on for this channel, so it is
    // parsed here.
    EXPECT_THROW(grpc->Logf(LogLevel::Info, "{malformed"), base::FormatError);
}

}  // namespace
}  // namespace platform
