/*
 * Formats points in time and time spans by a pattern of letters. Each `FormatValue` first replaces
 * its short formats by a full pattern, then splits the value into fields and lets `WritePattern`
 * walk through the pattern, asking a callback for the text of each run of letters. Names of months
 * and halves of the day come from ICU in the culture's language, and the format "g" is left to ICU
 * entirely.
 */
#include <unicode/udat.h>
#include <unicode/ustring.h>

#include <cctype>

#include "base/CompositeFormat.h"
#include "base/Exception.h"

namespace base {

namespace {

using std::chrono::duration_cast;

// `width` is a minimum: 7 with width 2 gives "07", but 123 stays "123".
std::string Padded(int64_t value, int width) {
    std::string text = std::to_string(value);
    if (static_cast<int>(text.size()) < width) text.insert(0, width - text.size(), '0');
    return text;
}

/// Returns the first digits of the fraction of a second.
std::string Fraction(Ticks time, int digits) {
    const int64_t ticks = time.count() % Ticks(std::chrono::seconds(1)).count();
    // The ticks are padded to all seven digits before cutting, so leading zeros survive: 0.05
    // seconds is 500000 ticks, then "0500000", and two digits give "05". The rest is cut off, not
    // rounded.
    return Padded(ticks, 7).substr(0, std::min(digits, 7));
}

/// Replaces each run of the same letter with `part(letter, count)`. If that returns no value, the
/// run is copied.
template <typename Part>
std::string WritePattern(std::string_view pattern, Part part) {
    std::string out;
    for (size_t i = 0; i < pattern.size();) {
        const char c = pattern[i];
        // The next character is copied as it stands. A backslash at the very end has none, so it
        // falls through to the last branch.
        if (c == '\\' && i + 1 < pattern.size()) {
            out += pattern[i + 1];
            i += 2;
        } else if (c == '\'' || c == '"') {
            // Without a closing quote, the quoted part reaches to the end of the pattern. `i` then
            // ends one past the size, which stops the loop.
            const size_t end = std::min(pattern.find(c, i + 1), pattern.size());
            out += pattern.substr(i + 1, end - i - 1);
            i = end + 1;
        } else {
            // The run's length selects the form, so "MM" and "MMMM" each arrive as one call.
            // Letters without a meaning, such as the "T" between date and time, are copied.
            const size_t end = std::min(pattern.find_first_not_of(c, i), pattern.size());
            const std::optional<std::string> text = part(c, static_cast<int>(end - i));
            out += text ? *text : std::string(pattern.substr(i, end - i));
            i = end;
        }
    }
    return out;
}

// Looks up a name by its index, which starts at 0. On failure it returns an empty string, which
// still counts as a value, so `WritePattern` writes nothing instead of copying the letters.
std::string Name(const Culture& culture, UDateFormatSymbolType type, int index) {
    UErrorCode status = U_ZERO_ERROR;
    UDateFormat* format = udat_open(UDAT_DEFAULT, UDAT_DEFAULT, culture.Locale.c_str(), nullptr, 0,
                                    nullptr, 0, &status);
    UChar name[64];
    const int32_t length = udat_getSymbols(format, type, index, name, 64, &status);
    char utf8[256];
    int32_t size = 0;
    u_strToUTF8(utf8, sizeof utf8, &size, name, length, &status);
    udat_close(format);
    return U_SUCCESS(status) ? std::string(utf8, size) : std::string();
}

/// Returns date and time in the culture's own format.
std::string General(const UtcTime& time, const Culture& culture) {
    UErrorCode status = U_ZERO_ERROR;
    // Passed explicitly, because ICU would otherwise convert to the default time zone of the
    // process.
    const UChar utc[] = u"UTC";
    UDateFormat* format =
        udat_open(UDAT_SHORT, UDAT_MEDIUM, culture.Locale.c_str(), utc, 3, nullptr, 0, &status);
    // ICU counts dates in milliseconds since 1970, so finer ticks are dropped here.
    const auto passed =
        duration_cast<std::chrono::milliseconds>(time - UtcTime::FromDate(1970, 1, 1));
    UChar text[128];
    const int32_t length =
        udat_format(format, static_cast<double>(passed.count()), text, 128, nullptr, &status);
    char utf8[512];
    int32_t size = 0;
    u_strToUTF8(utf8, sizeof utf8, &size, text, length, &status);
    udat_close(format);
    return U_SUCCESS(status) ? std::string(utf8, size) : std::string();
}

}  // namespace

std::string FormatValue(const UtcTime& time, std::string_view format, const Culture& culture) {
    if (format.empty()) format = "MM/dd/yyyy HH:mm:ss";
    if (format == "g") return General(time, culture);
    if (format == "o" || format == "O") format = "yyyy-MM-ddTHH:mm:ss.fffffffZ";
    // The short formats have been replaced or handled by now, so any other single character is an
    // error. "d" throws, although "dd" is a valid pattern.
    if (format.size() == 1)
        throw FormatError("\"" + std::string(format) + "\" isn't a valid time format");

    const std::chrono::year_month_day date = time.Date();
    const std::chrono::hh_mm_ss clock(time.TimeOfDay());
    const int month = static_cast<int>(static_cast<unsigned>(date.month()));
    const int hour = static_cast<int>(clock.hours().count());
    return WritePattern(format, [&](char letter, int count) -> std::optional<std::string> {
        switch (letter) {
            case 'y':
                // One or two letters give the year within its century: 2005 is "5" for "y" and
                // "05" for "yy". From three letters on, the whole year is written.
                return Padded(
                    count > 2 ? static_cast<int>(date.year()) : static_cast<int>(date.year()) % 100,
                    count);
            case 'M':
                if (count == 3) return Name(culture, UDAT_SHORT_MONTHS, month - 1);
                if (count > 3) return Name(culture, UDAT_MONTHS, month - 1);
                return Padded(month, count);
            case 'd':
                return Padded(static_cast<unsigned>(date.day()), count);
            case 'H':
                return Padded(hour, count);
            case 'h':
                // Maps 0 to 23 onto the 12-hour clock: 0 gives 11 % 12 + 1 = 12, and 13 gives 24 %
                // 12 + 1 = 1.
                return Padded((hour + 11) % 12 + 1, count);
            case 'm':
                return Padded(clock.minutes().count(), count);
            case 's':
                return Padded(clock.seconds().count(), count);
            case 'f':
                return Fraction(time.TimeOfDay(), count);
            case 't':
                // The index is 0 before noon and 1 from 12 o'clock on. The number of letters makes
                // no difference.
                return Name(culture, UDAT_AM_PMS, hour / 12);
            default:
                return std::nullopt;
        }
    });
}

std::string FormatValue(const Ticks& span, std::string_view format, const Culture&) {
    // The smallest value has no positive counterpart, so taking its absolute value would overflow.
    // The largest value, one tick less, stands in for it.
    const Ticks length = span == Ticks::min() ? Ticks::max() : std::chrono::abs(span);
    const auto days = duration_cast<std::chrono::days>(length);
    // The days are taken off first, so hours stay between 0 and 23: 30 hours are one day and "06".
    const std::chrono::hh_mm_ss clock(length - days);
    std::string out;
    if (format.empty() || format == "c") {
        // Writes the fraction only if there is one. Sign and days are put in front here and not by
        // the pattern: minus 30 hours gives "-1.06:00:00". A custom pattern gets no sign, and
        // shows days only where it has a "d".
        format = Fraction(length, 7) == "0000000" ? "hh:mm:ss" : "hh:mm:ss.fffffff";
        if (span.count() < 0) out += '-';
        if (days.count()) out += std::to_string(days.count()) + ".";
    }
    return out + WritePattern(format, [&](char letter, int count) -> std::optional<std::string> {
               switch (letter) {
                   case 'd':
                       return Padded(days.count(), count);
                   case 'h':
                       return Padded(clock.hours().count(), count);
                   case 'm':
                       return Padded(clock.minutes().count(), count);
                   case 's':
                       return Padded(clock.seconds().count(), count);
                   case 'f':
                       return Fraction(length, count);
                   default:
                       return std::nullopt;
               }
           });
}

}  // namespace base
