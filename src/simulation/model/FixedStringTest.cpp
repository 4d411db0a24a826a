/*
 * Checks the capacity limit in both encodings and that text survives the round trip through
 * UTF-16.
 */
#include "simulation/model/FixedString.h"

#include <gtest/gtest.h>

#include "base/Exception.h"

namespace simulation {
namespace {

TEST(FixedString, RejectsStringsThatAreTooLong) {
    EXPECT_EQ(QStringUtf8_64(std::string(62, 'x')).ToString(), std::string(62, 'x'));
    EXPECT_THROW(QStringUtf8_64(std::string(63, 'x')), base::ArgumentError);
    EXPECT_EQ(QString64("Ä𝄞").Length(), 6);  // the second character takes two UTF-16 units
    EXPECT_EQ(QString64("Ä𝄞").ToString(), "Ä𝄞");
    // 32 units need 64 bytes, two more than the capacity of 62.
    EXPECT_FALSE(QString64::CanHold(std::string(32, 'x')));
}

}  // namespace
}  // namespace simulation
