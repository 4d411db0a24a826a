/*
 * Turns integers and floating-point numbers into text by way of a decimal digit string. Whole and
 * Broken parse the format into a Standard, build a Decimal from the value and pass it to one of
 * the layouts: Fixed, Exponential, General or Custom. Each of these receives its number ready to
 * print or rounds it with Decimal::Round first, so rounding works on decimal digits and not on
 * binary values. The formats D and X skip the Decimal and work on the integer itself. The culture
 * supplies the negative sign, separators and currency texts.
 */
#include "base/NumberFormat.h"

#include <charconv>
#include <cmath>

#include "base/Exception.h"

namespace base {

namespace {

/// The value 0.DIGITS * 10^Point. Zero has no digits.
struct Decimal {
    bool Negative = false;
    std::string Digits;
    // Position of the decimal point relative to the start of `Digits`; it may lie outside them.
    // 123.45 is "12345" with 3, and 0.05 is "5" with -1.
    int Point = 0;

    // Positions before or after the stored digits read as '0', so the layouts can pad without
    // checks. 0.05 with two decimals reads the indexes -1 and 0, which gives "05".
    char Digit(int index) const {
        return index >= 0 && index < static_cast<int>(Digits.size()) ? Digits[index] : '0';
    }

    /// Rounds to `count` digits, with halves away from zero.
    void Round(int count) {
        if (count < static_cast<int>(Digits.size())) {
            // A count of 0 can still round up: 0.005 to two decimals is "5" with Point -2, and
            // becomes "1" with Point -1, which is 0.01. With a negative count the value is below
            // half a unit and becomes zero.
            const bool up = count >= 0 && Digits[count] >= '5';
            Digits.resize(std::max(count, 0));
            if (up) {
                while (!Digits.empty() && Digits.back() == '9') Digits.pop_back();
                // All kept digits were nines, so the carry adds an integer place: 9.99 to two
                // digits becomes "1" with Point 2, which is 10.
                if (Digits.empty()) {
                    Digits = "1";
                    ++Point;
                } else {
                    // The trailing nines are gone, so this digit is at most '8' and stays a digit.
                    // The removed places read as zeros later.
                    ++Digits.back();
                }
            }
        }
        while (!Digits.empty() && Digits.back() == '0') Digits.pop_back();
        // Zero has a single form without a sign, so -0.001 with two decimals is written as "0.00".
        if (Digits.empty()) {
            Point = 0;
            Negative = false;
        }
    }
};

// Trailing zeros stay in `Digits` until Round is called: 1200 is "1200" with Point 4.
Decimal FromInteger(bool negative, uint64_t magnitude) {
    Decimal number{negative, magnitude ? std::to_string(magnitude) : "", 0};
    number.Point = static_cast<int>(number.Digits.size());
    return number;
}

/// Returns `digits` significant digits, or if that is 0, the fewest that parse back to the same
/// value.
template <typename T>
Decimal FromFloating(T value, int digits) {
    char text[128] = {};  // zero-filled, because `atoi` reads from it
    const T magnitude = std::abs(value);
    // With at most 100 digits, the text needs no more than 106 characters for a double, which
    // leaves zeros behind it in the buffer.
    const auto end =
        digits ? std::to_chars(text, std::end(text), magnitude, std::chars_format::scientific,
                               std::min(digits, 100) - 1)
               : std::to_chars(text, std::end(text), magnitude, std::chars_format::scientific);
    const std::string_view all(text, end.ptr - text);
    const size_t e = all.find('e');
    // Scientific notation has the point after the first digit, Decimal has it before, hence the
    // added 1: 12.5 is "1.25e+01" and becomes "125" with Point 2.
    Decimal number{std::signbit(value), std::string(all.substr(0, 1)), std::atoi(text + e + 1) + 1};
    if (e > 2) number.Digits += all.substr(2, e - 2);
    if (value == 0) number.Digits.clear();
    // Drops no significant digit, since the count equals the size. It strips trailing zeros and
    // removes the sign of a negative zero.
    number.Round(static_cast<int>(number.Digits.size()));
    return number;
}

/// Returns whether a group separator precedes the last `right` digits of the integer part.
bool GroupEndsAt(int right, const Culture& culture) {
    if (culture.FirstGroup <= 0 || right < culture.FirstGroup) return false;
    // With a first group of 3 and other groups of 2, separators come before the last 3, 5 and 7
    // digits, as in 12,34,567.
    return right == culture.FirstGroup || (right - culture.FirstGroup) % culture.OtherGroups == 0;
}

std::string Fixed(Decimal number, int decimals, bool grouped, const Culture& culture) {
    // Has to come before the sign and the integer digits are written, because it can clear
    // `Negative` and increase `Point`: 9.99 with one decimal becomes 10.0.
    number.Round(number.Point + decimals);
    std::string out = number.Negative ? culture.NegativeSign : "";
    if (number.Point <= 0) out += '0';
    for (int i = 0; i < number.Point; ++i) {
        out += number.Digit(i);
        // Number of integer digits that follow this one. At 0 the integer part is complete and
        // gets no separator.
        const int right = number.Point - 1 - i;
        if (grouped && right && GroupEndsAt(right, culture)) out += culture.GroupSeparator;
    }
    if (decimals > 0) out += culture.DecimalSeparator;
    for (int i = 0; i < decimals; ++i) out += number.Digit(number.Point + i);
    return out;
}

std::string Exponential(Decimal number, int decimals, char e, int exponentDigits,
                        const Culture& culture) {
    number.Round(decimals + 1);
    std::string out = number.Negative ? culture.NegativeSign : "";
    out += number.Digit(0);
    if (decimals > 0) out += culture.DecimalSeparator;
    for (int i = 1; i <= decimals; ++i) out += number.Digit(i);
    // Zero has Point 0, which would otherwise give the exponent -1. For 1234.5, Point is 4 and the
    // exponent 3.
    const int exponent = number.Digits.empty() ? 0 : number.Point - 1;
    const std::string digits = std::to_string(std::abs(exponent));
    out += e;
    out += exponent < 0 ? '-' : '+';
    out.append(std::max(0, exponentDigits - static_cast<int>(digits.size())), '0');
    return out + digits;
}

/// Writes all digits. If `longest` isn't 0, numbers with more integer digits and very small numbers
/// are written with an exponent.
std::string General(const Decimal& number, int longest, char e, const Culture& culture) {
    const int size = static_cast<int>(number.Digits.size());
    // 0.0001 has Point -3 and is still written in full, while 0.00001 has Point -4 and becomes
    // 1E-05.
    if (longest && (number.Point > longest || number.Point < -3)) {
        return Exponential(number, size - 1, e, 2, culture);
    }
    return Fixed(number, std::max(0, size - number.Point), false, culture);
}

/// The meaning of a digit pattern such as "#,0.##".
struct Pattern {
    int IntegerPlaces = 0;
    int IntegerDigits = 0;  ///< minimum number of digits
    int FractionPlaces = 0;
    int FractionDigits = 0;  ///< minimum number of digits
    bool Grouped = false;
    bool Percent = false;

    // Only counts places; Custom walks through the same text again to write the output. "#,0.##"
    // gives two integer places with one required digit, two optional fraction places and grouping.
    explicit Pattern(std::string_view text) {
        bool fraction = false;
        bool comma = false;
        ForEach(text, [&](char c, bool literal) {
            if (literal) return;
            if (c == '.') fraction = true;
            if (c == '%') Percent = true;
            // A comma groups only between two integer places. One before the first place is
            // ignored here, and one after the last never reaches the assignment to `Grouped`.
            if (c == ',') comma = IntegerPlaces > 0;
            if (c != '0' && c != '#') return;
            if (fraction) {
                ++FractionPlaces;
                // A '0' also makes the places before it mandatory, so "0.#0" requires two fraction
                // digits.
                if (c == '0') FractionDigits = FractionPlaces;
            } else {
                Grouped = Grouped || comma;
                ++IntegerPlaces;
                // Every place from the first '0' on is mandatory, so "#0#" requires two integer
                // digits.
                if (c == '0' || IntegerDigits) ++IntegerDigits;
            }
        });
    }

    /// Calls `f` with each character and whether it is a literal.
    template <typename F>
    static void ForEach(std::string_view text, F f) {
        char quote = 0;
        for (size_t i = 0; i < text.size(); ++i) {
            const char c = text[i];
            // Only the same kind of quote ends a quoted section. If it is never closed, the rest
            // of the text is literal.
            if (quote ? c == quote : c == '\'' || c == '"') {
                quote = quote ? 0 : c;
            } else if (!quote && c == '\\' && i + 1 < text.size()) {
                // The backslash itself is dropped. Inside quotes or at the end of the text, it is
                // an ordinary literal instead.
                f(text[++i], true);
            } else {
                f(c, quote != 0 || std::string_view("0#.,%").find(c) == std::string_view::npos);
            }
        }
    }
};

std::string Custom(Decimal number, std::string_view text, const Culture& culture) {
    const Pattern pattern(text);
    // Moving the point multiplies by 100: 0.256 becomes 25.6. Zero must keep Point 0. This
    // precedes rounding, so that the pattern's decimals apply to the percentage.
    if (pattern.Percent && !number.Digits.empty()) number.Point += 2;
    number.Round(number.Point + pattern.FractionPlaces);

    const int integers = std::max({number.Point, pattern.IntegerDigits, 0});
    const int fractions =
        std::max(static_cast<int>(number.Digits.size()) - number.Point, pattern.FractionDigits);
    // The sign precedes everything in the pattern, including leading literals.
    std::string out = number.Negative ? culture.NegativeSign : "";
    int right = std::max(integers, pattern.IntegerPlaces);  // integer digits still to be written
    int placesLeft = pattern.IntegerPlaces;
    int fraction = -1;
    // Writes integer digits until `end` of them remain, so the first place also takes the digits
    // for which the pattern has no place. For 1234567 and "#,0", the '#' writes "1,234,56" and the
    // '0' writes "7".
    const auto writeIntegersDownTo = [&](int end) {
        while (right > end) {
            --right;
            // The pattern has more places than the number needs, and this one is optional.
            if (right >= integers) continue;
            out += number.Digit(number.Point - 1 - right);
            if (pattern.Grouped && right && GroupEndsAt(right, culture))
                out += culture.GroupSeparator;
        }
    };
    Pattern::ForEach(text, [&](char c, bool literal) {
        if (literal) {
            out += c;
        } else if (c == '%') {
            out += '%';
        } else if (c == '.' && fraction < 0) {
            // Needed if no place precedes the point: ".00" writes 12.5 as "12.50".
            writeIntegersDownTo(0);
            fraction = 0;
            if (fractions > 0) out += culture.DecimalSeparator;
        } else if (c == '0' || c == '#') {
            if (fraction < 0) {
                // Literals between places therefore land between the digits: "00-00" writes 1234
                // as "12-34".
                writeIntegersDownTo(--placesLeft);
            } else if (fraction++ < fractions) {
                out += number.Digit(number.Point + fraction - 1);
            }
        }
    });
    return out;
}

/// A standard format: a letter with up to two digits. `Letter` is 0 if the format is a digit
/// pattern.
struct Standard {
    char Letter = 0;
    // -1 means that no precision was given, which differs from an explicit 0: "F0" asks for no
    // decimals, "F" for the culture's default.
    int Precision = -1;

    explicit Standard(std::string_view format) {
        if (format.empty()) {
            Letter = 'G';
            return;
        }
        if (format.size() > 3 || !std::isalpha(static_cast<unsigned char>(format[0]))) return;
        for (const char c : format.substr(1)) {
            if (c < '0' || c > '9') return;
            Precision = std::max(Precision, 0) * 10 + (c - '0');
        }
        // Set last, so that text such as "N2x" leaves `Letter` at 0 and is treated as a digit
        // pattern.
        Letter = format[0];
    }

    char Upper() const {
        return static_cast<char>(std::toupper(static_cast<unsigned char>(Letter)));
    }
    int Or(int precision) const { return Precision < 0 ? precision : Precision; }
};

[[noreturn]] void Refuse(std::string_view format) {
    throw FormatError("\"" + std::string(format) + "\" isn't a valid format for this number");
}

/// Handles the formats that integers and floating-point numbers share.
std::string Write(Decimal number, const Standard& standard, std::string_view format,
                  const Culture& culture) {
    switch (standard.Upper()) {
        case 0:
            return Custom(std::move(number), format, culture);
        case 'C': {
            std::string amount =
                Fixed(std::move(number), standard.Or(culture.CurrencyDecimals), true, culture);
            // The currency prefix goes between the sign and the digits.
            const size_t sign =
                amount.starts_with(culture.NegativeSign) ? culture.NegativeSign.size() : 0;
            return amount.insert(sign, culture.CurrencyPrefix) + culture.CurrencySuffix;
        }
        case 'E':
            return Exponential(std::move(number), standard.Or(6), standard.Letter, 3, culture);
        case 'F':
            return Fixed(std::move(number), standard.Or(culture.NumberDecimals), false, culture);
        case 'N':
            return Fixed(std::move(number), standard.Or(culture.NumberDecimals), true, culture);
        case 'P':
            if (!number.Digits.empty()) number.Point += 2;
            return Fixed(std::move(number), standard.Or(culture.NumberDecimals), true, culture) +
                   culture.PercentSuffix;
        default:
            // Also reached for D and X with floating-point values, since only Whole handles those.
            Refuse(format);
    }
}

template <typename T>
std::string Whole(T value, std::string_view format, const Culture& culture) {
    const Standard standard(format);
    const bool negative = value < 0;
    // Negates in unsigned arithmetic, because the smallest int64_t has no positive counterpart in
    // its own type.
    const uint64_t magnitude =
        negative ? 0 - static_cast<uint64_t>(value) : static_cast<uint64_t>(value);
    // The precision is a minimum width that excludes the sign: "D4" writes -5 as "-0005".
    const auto padded = [&](std::string digits) {
        const size_t width = std::max(standard.Precision, 0);
        if (digits.size() < width) digits.insert(0, width - digits.size(), '0');
        return digits;
    };
    switch (standard.Upper()) {
        case 'D':
            return (negative ? culture.NegativeSign : "") + padded(std::to_string(magnitude));
        case 'G':
        case 'R': {
            Decimal number = FromInteger(negative, magnitude);
            if (standard.Precision > 0) number.Round(standard.Precision);
            // Without a precision, integers never get an exponent. "G2" rounds 1200 to "12" with
            // Point 4, which exceeds 2, and so writes 1.2E+03.
            return General(number, std::max(standard.Precision, 0),
                           standard.Letter == 'g' ? 'e' : 'E', culture);
        }
        case 'X': {
            char digits[17];
            // Negative values appear in two's complement at the width of their own type: -1 has 8
            // digits as int32_t and 16 as int64_t.
            const auto end = std::to_chars(digits, std::end(digits),
                                           static_cast<std::make_unsigned_t<T>>(value), 16);
            std::string text(digits, end.ptr);
            if (standard.Letter == 'X') {
                for (char& c : text)
                    c = static_cast<char>(std::toupper(static_cast<unsigned char>(c)));
            }
            return padded(std::move(text));
        }
        default:
            return Write(FromInteger(negative, magnitude), standard, format, culture);
    }
}

template <typename T>
std::string Broken(T value, std::string_view format, const Culture& culture) {
    // NaN and infinity return before the format is parsed, so even an invalid format isn't refused
    // for them.
    if (std::isnan(value)) return "NaN";
    if (std::isinf(value)) return value < 0 ? culture.NegativeSign + "Infinity" : "Infinity";
    const Standard standard(format);
    // More digits would show the rounding errors of the binary format: 0.30000000000000004.
    const int reliable = std::is_same_v<T, float> ? 7 : 15;
    switch (standard.Upper()) {
        case 'R':
            // Here `reliable` limits only the integer places before an exponent is used, not the
            // digits shown.
            return General(FromFloating(value, 0), reliable, 'E', culture);
        case 'G': {
            const int digits = standard.Precision > 0 ? standard.Precision : reliable;
            // Produces at least the reliable digits and then rounds in decimal. The double nearest
            // to 2.675 lies slightly below it, but 15 digits restore 2.675, and "G3" gives 2.68.
            Decimal number = FromFloating(value, std::max(digits, reliable));
            number.Round(digits);
            return General(number, digits, standard.Letter == 'g' ? 'e' : 'E', culture);
        }
        case 'E':
            return Write(FromFloating(value, std::max(standard.Or(6) + 1, reliable)), standard,
                         format, culture);
        default:
            // Decimals beyond the reliable digits are written as zeros.
            return Write(FromFloating(value, reliable), standard, format, culture);
    }
}

}  // namespace

std::string FormatNumber(int32_t value, std::string_view format, const Culture& culture) {
    return Whole(value, format, culture);
}
std::string FormatNumber(int64_t value, std::string_view format, const Culture& culture) {
    return Whole(value, format, culture);
}
std::string FormatNumber(uint32_t value, std::string_view format, const Culture& culture) {
    return Whole(value, format, culture);
}
std::string FormatNumber(uint64_t value, std::string_view format, const Culture& culture) {
    return Whole(value, format, culture);
}
// The value stays a float, so the 7-digit limit and the shortest form apply: 0.1f with "R" is 0.1,
// whereas as a double it would be 0.10000000149011612.
std::string FormatNumber(float value, std::string_view format, const Culture& culture) {
    return Broken(value, format, culture);
}
std::string FormatNumber(double value, std::string_view format, const Culture& culture) {
    return Broken(value, format, culture);
}

}  // namespace base
