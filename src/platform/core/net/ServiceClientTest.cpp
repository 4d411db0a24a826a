#include <gtest/gtest.h>

#include <cstdio>

namespace platform {
namespace {

/// Returns the client code that the build generates for a schema.
std::string ClientsOf(const char* schema) {
    const auto command = std::string("printf '") + schema + "' | awk -f tools/schema/client.awk";
    FILE* const output = popen(command.c_str(), "r");
    std::string text;
    for (int c; (c = std::fgetc(output)) != EOF;) text += static_cast<char>(c);
    EXPECT_EQ(pclose(output), 0);
    return text;
}

TEST(ServiceClient, CanBeGeneratedForAServiceWithoutMethods) {
    for (const char* empty : {"service Chat {}", "service Chat {\\n}"}) {
        const std::string text = ClientsOf(
            (std::string("package social;\\n") + empty + "\\nservice Clock {\\n}\\n").c_str());
        const size_t chat = text.find("struct ChatClient {");
        EXPECT_LT(text.find("};", chat), text.find("struct ClockClient {")) << text;
    }
}

}  // namespace
}  // namespace platform
