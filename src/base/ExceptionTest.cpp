/*
 * Checks that an exception thrown while another is being handled keeps its own message and can
 * rethrow the first by type.
 */
#include "base/Exception.h"

#include <gtest/gtest.h>

TEST(Exception, KeepsItsCause) {
    try {
        try {
            throw base::TimeoutError("first");
        } catch (...) {
            throw base::InvalidOperationError("second", std::current_exception());
        }
    } catch (const base::Exception& e) {
        EXPECT_STREQ(e.what(), "second");
        EXPECT_THROW(std::rethrow_exception(e.Inner()), base::TimeoutError);
    }
}
