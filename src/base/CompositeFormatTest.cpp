/*
 * Checks composite formatting from the parsing of items to the text of numbers, times and the
 * test's own type. Most tests are tables of a value, a format and the expected text, so a new case
 * is usually one more row. Rows without a culture use the invariant one, and separate checks cover
 * German, Japanese, Indian and American conventions. The last test puts a custom formatter in
 * front of the default formatting.
 */
#include "base/CompositeFormat.h"

#include <google/protobuf/struct.pb.h>
#include <gtest/gtest.h>

#include "base/Exception.h"

using base::CompositeFormat;
using base::FormatArg;

namespace {

struct Distance {
    int Metres;
};
// Found through the namespace of `Distance` by argument-dependent lookup, which is what lets
// `FormatArg` accept the type.
std::string FormatValue(const Distance& distance, std::string_view format,
                        const base::Culture& culture) {
    // Passing on the format and culture makes "{0:N0}" give "4,200 m".
    return base::FormatOne(distance.Metres, format, culture) + " m";
}

}  // namespace

TEST(CompositeFormat, FillsItems) {
    const std::optional<int> none;
    google::protobuf::Struct message;
    (*message.mutable_fields())["a"].set_number_value(1);
    // The null pointer and the empty optional both write nothing, so only "True" remains of three
    // items. The exception pointer holds an int, which has no message, hence the text about an
    // unknown type. In the aligned row, 1234.5 rounds to "1,235" and gets three blanks to fill
    // eight characters.
    const std::pair<std::string, std::string> cases[] = {
        {CompositeFormat("Win {0} fights", 3), "Win 3 fights"},
        {CompositeFormat("{1}{0}{1}", "a", std::string("b")), "bab"},
        {CompositeFormat("{{{0}}} }}{{", 1), "{1} }{"},
        {CompositeFormat("[{0,5}|{0,-5}|{0,1}]", "né"), "[   né|né   |né]"},
        {CompositeFormat("{0,-8:N0}|{1, 4 }", 1234.5, 7), "1,235   |   7"},
        {CompositeFormat("{0}{1}{2}", nullptr, none, true), "True"},
        {CompositeFormat("{0:N0}", Distance{4200}), "4,200 m"},
        {CompositeFormat("{0}: {1}", base::IoError("full"), std::make_exception_ptr(1)),
         "full: an error of unknown type"},
        {CompositeFormat("{0}", message), R"({"a":1})"},
        {CompositeFormat("no items"), "no items"},
    };
    for (const auto& [text, expected] : cases) EXPECT_EQ(text, expected);
}

TEST(CompositeFormat, RefusesMalformedFormats) {
    // There is one argument, so "{1}" is well-formed but has nothing to show. "{0,99999}" exceeds
    // the reader's limit for numbers. "{0:Q2}" passes the reader and is only refused when the
    // number is formatted.
    for (const char* format : {"{", "}", "{0", "{0:N0", "{}", "{x}", "{1}", "{-1}", "{0,}", "{0:{}",
                               "a } b", "{0}}", "{99999999999999999999}", "{0,99999}", "{0:Q2}"}) {
        EXPECT_THROW(CompositeFormat(format, 1), base::FormatError) << format;
    }
}

TEST(CompositeFormat, WritesNumbers) {
    struct Case {
        // Keeps the type of the value, which matters for hexadecimal: -1 is a 32-bit integer and
        // gives eight digits, while the `uint8_t` is widened to 32 bits and "X4" pads it to
        // "000A".
        FormatArg Value;
        const char* Format;
        const char* Expected;
    };
    // Rounding follows the decimal digits as written: the double for 1.005 lies slightly below it,
    // yet "f2" gives "1.01". A negative number that rounds to zero loses its sign, so -0.04 gives
    // "0.0". In digit patterns, surplus digits go before the first placeholder: 12345 with "00-00"
    // gives "123-45".
    const Case cases[] = {
        // without a format
        {3.0, "", "3"},
        {0.5, "", "0.5"},
        {1234.5, "", "1234.5"},
        {100000.0, "", "100000"},
        {0.1 + 0.2, "", "0.3"},
        {0.1f, "", "0.1"},
        {-0.0, "", "0"},
        {1e15, "", "1E+15"},
        {0.00001234, "", "1.234E-05"},
        {0.1 + 0.2, "R", "0.30000000000000004"},
        {std::numeric_limits<int64_t>::min(), "", "-9223372036854775808"},
        {std::numeric_limits<uint64_t>::max(), "", "18446744073709551615"},
        // standard formats; halves are rounded away from zero
        {1234.5, "N0", "1,235"},
        {-1234567, "N0", "-1,234,567"},
        {999.995, "N2", "1,000.00"},
        {2.5, "F0", "3"},
        {-0.04, "F1", "0.0"},
        {1.005, "f2", "1.01"},
        {1.5, "f", "1.50"},
        {0.125, "P1", "12.5%"},
        {7, "D3", "007"},
        {-7, "D3", "-007"},
        {255, "x2", "ff"},
        {-1, "X8", "FFFFFFFF"},
        {uint8_t{10}, "X4", "000A"},
        {12345.678, "E2", "1.23E+004"},
        {1234.5, "G3", "1.23E+03"},
        // digit patterns
        {3.14159, "0.0", "3.1"},
        {5, "00", "05"},
        {1234567.891, "#,0.##", "1,234,567.89"},
        {2.0, "0.##", "2"},
        {0, "#,0", "0"},
        {-1999, "#,0", "-1,999"},
        {1048576.04, "##,0.0", "1,048,576.0"},
        {0.25, "+0%", "+25%"},
        {99.96, "0.0", "100.0"},
        {12345, "00-00", "123-45"},
        {7, "0' m\\0'", "7 m\\0"},
    };
    for (const Case& c : cases)
        EXPECT_EQ(base::FormatOne(c.Value, c.Format), c.Expected) << c.Format;
}

TEST(CompositeFormat, WritesTimes) {
    using namespace std::chrono_literals;
    // A tick is 100 ns, so the added 1234567 ticks are 0.1234567 s, the seven decimals that "o"
    // writes.
    const auto time = base::UtcTime::FromDate(2024, 3, 5, 14, 7, 9) + 1234567 * base::Ticks(1);
    // Hour 0 must appear as 12 AM on the 12-hour clock.
    const auto midnight = base::UtcTime::FromDate(2024, 12, 31);
    struct Case {
        FormatArg Value;
        const char* Format;
        const char* Expected;
    };
    // Named variables are needed because `FormatArg` only points to times and durations;
    // temporaries would be gone before the loop reads them. The second span, 26 hours and 1 ms,
    // shows the day part: "1.02:00:00.0010000".
    const base::Ticks spans[] = {62min + 5s, 26h + 1ms, -90s};
    const Case cases[] = {
        {time, "", "03/05/2024 14:07:09"},
        {time, "o", "2024-03-05T14:07:09.1234567Z"},
        {time, "yyyy-MM-ddTHH:mm:ss.fff", "2024-03-05T14:07:09.123"},
        {time, "h:mm tt, MMMM d", "2:07 PM, March 5"},
        {midnight, "hh tt MMM 'd'", "12 AM Dec d"},
        {spans[0], "", "01:02:05"},
        {spans[0], "mm\\:ss", "02:05"},
        {spans[1], "", "1.02:00:00.0010000"},
        {spans[2], "", "-00:01:30"},
    };
    for (const Case& c : cases)
        EXPECT_EQ(base::FormatOne(c.Value, c.Format), c.Expected) << c.Format;
    EXPECT_EQ(CompositeFormat(base::Culture::Of("de-DE"), "{0:d. MMMM}", time), "5. März");
    EXPECT_EQ(CompositeFormat(base::Culture::Of("de-DE"), "{0:g}", time), "05.03.2024, 14:07");
    EXPECT_EQ(CompositeFormat(base::Culture::Of("ja-JP"), "{0:g}", time), "2024/03/05 14:07");
    // An unquoted letter without a meaning is an error, not literal text.
    EXPECT_THROW(CompositeFormat("{0:q}", time), base::FormatError);
}

TEST(CompositeFormat, FollowsTheCulture) {
    const auto german = base::Culture::Of("de-DE");
    // German swaps the roles of point and comma, and no-break spaces precede the percent and euro
    // signs. 1234567.25 lies halfway between two results with one decimal and rounds up to ",3".
    EXPECT_EQ(CompositeFormat(german, "{0:N1} {1:P0} {2:C}", 1234567.25, 0.5, -3),
              "1.234.567,3 50\u00a0% -3,00\u00a0€");
    // Indian grouping takes three digits first and then pairs.
    EXPECT_EQ(CompositeFormat(base::Culture::Of("hi-IN"), "{0:N0}", 12345678), "1,23,45,678");
    EXPECT_EQ(CompositeFormat(base::Culture::Of("en-US"), "{0:#,0.##}", 1234.5), "1,234.5");
}

TEST(CompositeFormat, AsksTheCustomFormatterFirst) {
    // The inner vector is wrapped so that the whole list counts as one argument, at index 0.
    const std::vector<FormatArg> args = {FormatArg(std::vector<FormatArg>{1, 2}), 5};
    const auto formatter = [](std::string_view format,
                              const FormatArg& arg) -> std::optional<std::string> {
        const auto* list = std::get_if<std::vector<FormatArg>>(&arg.Variant());
        // Returning no value hands the item to the default formatting, which is how 5 with "00"
        // becomes "05".
        if (format != "Range" || !list) return std::nullopt;
        // The list's elements serve as the arguments here, so "{0}" and "{1}" are 1 and 2.
        return base::FormatArgs("{0} to {1}", *list);
    };
    EXPECT_EQ(base::FormatArgs("{0:Range}, {1:00}", args, base::Culture::Invariant(), formatter),
              "1 to 2, 05");
}
