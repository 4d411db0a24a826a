/*
 * Checks the texts that the exceptions produce, and the line wrapping of connection errors through
 * the public formatting function. Each case compares the complete output, so a change to the fixed
 * wording fails as well.
 */
#include "platform/core/Errors.h"

#include <gtest/gtest.h>

#include "zek/services/errors/common/v1/errors.pb.h"

namespace platform {
namespace {

TEST(Errors, ManyErrorsShowAllTheirMessages) {
    const MultiErrorException error({std::make_exception_ptr(CustomException("alpha")),
                                     std::make_exception_ptr(std::runtime_error("beta"))});
    EXPECT_STREQ(error.what(), "multiple errors: [alpha, beta]");
}

TEST(Errors, ATitleMayBeMissingOrEmpty) {
    zek::services::errors::common::v1::LocalizedErrorDetails details;
    EXPECT_EQ(LocalizedErrorException(details).LocalizedTitle, std::nullopt);
    details.set_localized_title("");
    EXPECT_EQ(LocalizedErrorException(details).LocalizedTitle, "");
}

TEST(ErrorFormatting, BreaksSentencesIntoLines) {
    // Length 8 would cut into "three", so it gives the same lines as 7. Words longer than the
    // limit stay whole, however long they are, and an empty detail produces no line at all.
    const std::tuple<std::string, int, std::string> cases[] = {
        {"", 80, ""},
        {"No route. Try again", 80, "No route\n\tTry again\n"},
        {"one two three", 7, "one two\nthree\n"},
        {"one two three", 8, "one two\nthree\n"},
        {"unbreakable word", 4, "unbreakable\nword\n"},
        {"a\nb", 80, "a\nb\n"},
        {std::string(100'000, 'x'), 80, std::string(100'000, 'x') + "\n"},
    };
    for (const auto& [detail, length, lines] : cases) {
        EXPECT_EQ(
            ErrorFormatting::ConvertRpcExceptionToError(
                "host", RpcException(grpc::UNAVAILABLE, detail), length),
            "Unable to connect to server. \"host\"\nStatusCode: Unavailable\nDetails: " + lines);
    }
}

}  // namespace
}  // namespace platform
