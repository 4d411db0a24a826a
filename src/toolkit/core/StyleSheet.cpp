/*
 * Turns the text of style sheets and inline styles into declarations. StyleParser reads a sheet in
 * one pass: it splits it into rules, fills tokens into each value and hands the value to
 * ParseStyle, which looks up a parser by the style's name. That is ParseOne for a single style, or
 * a function that calls ParseOne for each style of a shorthand; ParseAs then converts the text by
 * the style's type. Because of the single pass, a token must be defined above its use. A
 * declaration or selector that doesn't fit is logged and left out, and reading goes on.
 */
#include "toolkit/core/StyleSheet.h"

#include <algorithm>
#include <unordered_map>

#include "base/Text.h"
#include "engine/device/Log.h"
#include "toolkit/core/Convert.h"
#include "toolkit/look/Image.h"

namespace toolkit {

namespace {

/// Returns `key` for `url("key")`, `"key"` and `key`.
std::string_view Unquote(std::string_view text) {
    // The function goes first and the quotes after it, so both forms may be combined. The result
    // is a view into the caller's text and must not outlive it.
    for (const std::string_view function : {"url(", "resource("}) {
        if (text.starts_with(function) && text.ends_with(')')) {
            text = text.substr(function.size(), text.size() - function.size() - 1);
        }
    }
    if (text.size() > 1 && (text[0] == '"' || text[0] == '\'') && text.back() == text[0]) {
        text = text.substr(1, text.size() - 2);
    }
    return text;
}

// Converts the whole text to T, or returns nothing if it doesn't fit. The property is only looked
// at for vectors, to tell a rotation from the others.
template <class T>
std::optional<T> ParseAs(std::string_view text, StyleProperty property) {
    const auto words = Words(text);
    // Reads word i, or gives `whole` if there is no such word. A word that doesn't fit gives NaN,
    // which survives addition, so a caller can check several numbers by their sum. A number
    // without a unit fits any list, since an empty string is found in every string.
    const auto number = [&](size_t i, std::string_view units, float whole = 0) -> float {
        float value = whole;
        std::string_view unit;
        if (i >= words.size()) return whole;
        if (!ParseNumber(words[i], value, unit) || units.find(unit) == std::string_view::npos) {
            return std::numeric_limits<float>::quiet_NaN();
        }
        return value;
    };
    // A missing word counts as a default Length, not as an error, so callers that need the word
    // must check the number of words themselves.
    const auto length = [&](size_t i) -> std::optional<Length> {
        if (i >= words.size()) return Length();
        if (words[i] == "auto" || words[i] == "none") return Length::Auto();
        if (words[i] == "left" || words[i] == "top") return Length::Percent(0);
        if (words[i] == "center") return Length::Percent(50);
        if (words[i] == "right" || words[i] == "bottom") return Length::Percent(100);
        float value = 0;
        std::string_view unit;
        if (!ParseNumber(words[i], value, unit)) return std::nullopt;
        if (unit == "%") return Length::Percent(value);
        return unit.empty() || unit == "px" ? std::optional(Length(value)) : std::nullopt;
    };

    if constexpr (std::is_enum_v<T>) {
        const auto& names = EnumNames<T>::All;
        // The position of the name becomes the enum's value, so the names must be in the order of
        // the enumerators, which must count up from 0 without gaps.
        const auto found = std::find(std::begin(names), std::end(names), text);
        if (found == std::end(names)) return std::nullopt;
        return static_cast<T>(found - std::begin(names));
    } else if constexpr (std::is_same_v<T, float>) {
        const float value = number(0, "px");
        return words.size() != 1 || std::isnan(value) ? std::nullopt : std::optional(value);
    } else if constexpr (std::is_same_v<T, Length>) {
        return words.size() == 1 ? length(0) : std::nullopt;
    } else if constexpr (std::is_same_v<T, Color>) {
        Color color;
        return ParseColor(text, color) ? std::optional(color) : std::nullopt;
    } else if constexpr (std::is_same_v<T, Atom>) {
        return Atom(Unquote(text));
    } else if constexpr (std::is_same_v<T, Vector3>) {
        Vector3 value;
        if (property == StyleProperty::Rotate) {
            value.z = number(0, "deg");
        } else {
            // A missing second number takes over the first: "2" gives (2, 2, 1), and "2 3" gives
            // (2, 3, 1).
            value.x = number(0, "", 1);
            value.y = number(1, "", value.x);
            value.z = 1;
        }
        const bool good = !words.empty() && !std::isnan(value.x + value.y + value.z);
        return good ? std::optional(value) : std::nullopt;
    } else if constexpr (std::is_same_v<T, Translation> || std::is_same_v<T, Origin>) {
        const auto x = length(0), y = length(1);
        if (words.empty() || words.size() > 2 || !x || !y) return std::nullopt;
        return T{*x, *y};
    } else if constexpr (std::is_same_v<T, ImagePtr>) {
        // For "none" the result is set and holds a null image, which differs from the empty result
        // of a failed parse.
        return text == "none" ? ImagePtr() : ImageByKey(std::string(Unquote(text)));
    } else {
        static_assert(std::is_same_v<T, MaterialPtr>);
        // For example: portrait _Saturation 1 _Tint #fff
        if (text == "none") return MaterialPtr();
        auto material = std::make_shared<Material>();
        // A name followed by pairs makes an odd number of words, so an even number, including 0,
        // is an error.
        if (words.size() % 2 == 0) return std::nullopt;
        material->Name = Unquote(words[0]);
        for (size_t i = 1; i < words.size(); i += 2) {
            const std::string name(words[i]);
            float value = 0;
            std::string_view unit;
            // The index operator creates the entry even if the word turns out not to be a color,
            // so it is erased again before the word is tried as a number.
            if (ParseColor(words[i + 1], material->Colors[name])) continue;
            material->Colors.erase(name);
            if (!ParseNumber(words[i + 1], value, unit) || !unit.empty()) return std::nullopt;
            material->Floats[name] = value;
        }
        return material;
    }
}

// Built on the first call and then shared. It has only the styles of the list, so a transition
// can't name a shorthand that Parsers adds.
const std::unordered_map<std::string_view, StyleProperty>& Properties() {
    static const std::unordered_map<std::string_view, StyleProperty> properties{
#define TOOLKIT_NAME(type, name, sheetName, initial) {sheetName, StyleProperty::name},
        TOOLKIT_ALL_STYLES(TOOLKIT_NAME)
#undef TOOLKIT_NAME
    };
    return properties;
}

using Parser = bool (*)(std::string_view, std::vector<Declaration>&);

// Appends one declaration, or nothing if the text doesn't fit. As the type and the property are
// template arguments, each style gets a plain function that fits into the table of parsers.
template <class T, StyleProperty Property>
bool ParseOne(std::string_view text, std::vector<Declaration>& into) {
    auto value = ParseAs<T>(text, Property);
    if (value) into.push_back({Property, Style::To(std::move(*value))});
    return value.has_value();
}

/// Parses one to four values, for top, right, bottom and left, or for the corners, clockwise from
/// the top left one.
template <class T, StyleProperty... Sides>
bool ParseSides(std::string_view text, std::vector<Declaration>& into) {
    std::vector<std::string_view> words = Words(text);
    if (text.find('(') != std::string_view::npos) words = {text};  // one "rgb(…)"
    if (words.empty() || words.size() > 4) return false;
    // These three lines build on each other and must stay in this order: "1" becomes 1 1 1 1, "1
    // 2" becomes 1 2 1 2, and "1 2 3" becomes 1 2 3 2.
    if (words.size() == 1) words.push_back(words[0]);
    if (words.size() == 2) words.push_back(words[0]);
    if (words.size() == 3) words.push_back(words[1]);
    size_t i = 0;
    // The fold runs from left to right and stops at the first failure, so words and sides stay in
    // step. Sides added before a failure remain until ParseStyle removes them.
    return (ParseOne<T, Sides>(words[i++], into) && ...);
}

// Missing words have defaults: "2" gives a grow factor of 2, a shrink factor of 1 and a basis of
// 0%.
bool ParseFlex(std::string_view text, std::vector<Declaration>& into) {
    if (text == "none") text = "0 0 auto";
    const auto words = Words(text);
    return !words.empty() && words.size() <= 3 &&
           ParseOne<float, StyleProperty::FlexGrow>(words[0], into) &&
           ParseOne<float, StyleProperty::FlexShrink>(words.size() > 1 ? words[1] : "1", into) &&
           ParseOne<Length, StyleProperty::FlexBasis>(words.size() > 2 ? words[2] : "0%", into);
}

/// Parses "opacity 0.3s OutCirc 0.1s, width 1s": property, duration, easing, delay.
bool ParseTransitions(std::string_view text, std::vector<Transition>& into) {
    for (const std::string_view one : base::Split(text, ',')) {
        const auto words = Words(one);
        Transition transition;
        // The first time is the duration and a later one the delay, wherever the easing stands:
        // "width 300ms OutCirc 0.1s" gives 0.3 and 0.1 seconds.
        int times = 0;
        for (size_t i = 0; i < words.size(); ++i) {
            float seconds = 0;
            std::string_view unit;
            if (i == 0) {
                // Leaves the property of the transition at its default.
                if (words[0] == "all") continue;
                const auto property = Properties().find(words[0]);
                if (property == Properties().end()) return false;
                transition.Property = property->second;
            } else if (ParseNumber(words[i], seconds, unit)) {
                // A time needs its unit, so even a plain 0 is refused.
                if (unit != "s" && unit != "ms") return false;
                if (unit == "ms") seconds /= 1000;
                (times++ ? transition.Delay : transition.Duration) = seconds;
            } else if (const auto ease = ConvertTo<engine::Ease>(std::string(words[i]))) {
                transition.Ease = *ease;
            } else {
                return false;
            }
        }
        if (words.empty()) return false;
        into.push_back(transition);
    }
    return true;
}

// The order of the template arguments decides which word goes to which style, so they must run
// clockwise from the top, or from the top left corner.
const std::unordered_map<std::string_view, Parser>& Parsers() {
    using enum StyleProperty;
    static const std::unordered_map<std::string_view, Parser> parsers{
#define TOOLKIT_PARSER(type, name, sheetName, initial) \
    {sheetName, ParseOne<type, StyleProperty::name>},
        TOOLKIT_ALL_STYLES(TOOLKIT_PARSER)
#undef TOOLKIT_PARSER
            {"margin", ParseSides<Length, MarginTop, MarginRight, MarginBottom, MarginLeft>},
        {"padding", ParseSides<Length, PaddingTop, PaddingRight, PaddingBottom, PaddingLeft>},
        {"inset", ParseSides<Length, Top, Right, Bottom, Left>},
        {"border-width",
         ParseSides<float, BorderTopWidth, BorderRightWidth, BorderBottomWidth, BorderLeftWidth>},
        {"border-color", ParseSides<toolkit::Color, BorderTopColor, BorderRightColor,
                                    BorderBottomColor, BorderLeftColor>},
        {"border-radius",
         ParseSides<Length, TopLeftRadius, TopRightRadius, BottomRightRadius, BottomLeftRadius>},
        {"flex", ParseFlex},
    };
    return parsers;
}

}  // namespace

// Appends all the declarations of a value, or leaves `into` as it was. It logs nothing, because
// its callers report a failure with what they know about the place.
bool ParseStyle(std::string_view name, std::string_view value, std::vector<Declaration>& into) {
    const auto parser = Parsers().find(name);
    const size_t before = into.size();
    if (parser != Parsers().end() && parser->second(base::Trim(value), into)) return true;
    // A shorthand may fail halfway: "1 2 x" for a margin has already added the top and the right
    // side.
    into.resize(before);
    return false;
}

// Declarations stand alone: one that fails is logged and makes the result false, but the others
// are still added. Tokens aren't filled in here.
bool ParseInlineStyle(std::string_view text, std::vector<Declaration>& into) {
    bool allFit = true;
    for (std::string_view one : base::Split(text, ';')) {
        one = base::Trim(one);
        // Turns "not found" into the size, so that the check below has a single value to compare
        // with.
        const size_t colon = std::min(one.find(':'), one.size());
        if (one.empty()) continue;
        if (colon == one.size() ||
            !ParseStyle(base::Trim(one.substr(0, colon)), one.substr(colon + 1), into)) {
            engine::Log::Warning("\"" + std::string(one) + "\" isn't a valid style");
            allFit = false;
        }
    }
    return allFit;
}

/// Parses a style sheet, and keeps track of the current line.
class StyleParser {
public:
    StyleParser(std::string_view text, StyleSheet& sheet) : _text(text), _sheet(sheet) {}

    void Run() {
        while (true) {
            const std::string selectors = Until("{");
            if (base::Trim(selectors).empty()) {
                // An empty selector is the normal end only when the text is used up. Otherwise the
                // block is still read, so that the next selector starts after its "}".
                if (_at < _text.size()) Complain("a rule without a selector");
                if (_at >= _text.size()) return;
            } else if (_at >= _text.size()) {
                return Complain("\"" + std::string(base::Trim(selectors)) + "\" has no \"{\"");
            }
            ++_at;
            // Kept for messages about the selectors, which Rule checks after the block, when the
            // current line has moved on.
            const int line = _line;
            Rule(selectors, line);
        }
    }

private:
    void Complain(const std::string& what, int line = 0) {
        engine::Log::Warning(_sheet._document + ":" + std::to_string(line ? line : _line) + ": " +
                             what);
    }

    /// Returns the text up to one of the stop characters, without comments. Ignores stop characters
    /// in quotes.
    std::string Until(std::string_view stops) {
        std::string passed;
        char quote = 0;
        // Ends with _at on the stop character, which the caller must step over, or at the end of
        // the text.
        for (; _at < _text.size(); ++_at) {
            const char c = _text[_at];
            if (!quote && _text.substr(_at).starts_with("/*")) {
                // A comment that isn't closed reaches to the end: with end at size - 2, the steps
                // here and in the loop's ++_at lead exactly to size. Its line breaks are counted
                // here because the loop skips them.
                const size_t end = std::min(_text.find("*/", _at + 2), _text.size() - 2);
                _line += std::count(_text.begin() + _at, _text.begin() + end, '\n');
                _at = end + 1;
                continue;
            }
            if (!quote && stops.find(c) != std::string_view::npos) return passed;
            if (c == '\n') ++_line;
            // Only the same kind of quote ends the quoted text, so the other kind may stand inside
            // it.
            if (c == quote) {
                quote = 0;
            } else if (!quote && (c == '"' || c == '\'')) {
                quote = c;
            }
            passed += c;
        }
        return passed;
    }

    void Rule(const std::string& selectors, int selectorLine) {
        // Shared by all selectors of the rule: "a, b" makes two rules that point to the same
        // declarations.
        auto declarations = std::make_shared<std::vector<Declaration>>();
        auto custom = std::make_shared<CustomStyles>();
        auto transitions = std::make_shared<std::vector<Transition>>();
        const bool isRoot = base::Trim(selectors) == ":root";
        while (true) {
            const std::string declaration = Until(";}");
            const std::string_view text = base::Trim(declaration);
            if (!text.empty()) Declare(text, *declarations, *custom, *transitions);
            if (isRoot) {  // the next declaration may use the token
                for (const auto& [name, value] : *custom) _sheet._tokens[name.Text()] = value;
            }
            if (_at >= _text.size()) {
                Complain("a \"}\" is missing");
                break;
            }
            if (_text[_at++] == '}') break;
        }
        // This block only defines tokens; its ordinary declarations are dropped.
        if (isRoot) return;
        for (std::string_view one : base::Split(selectors, ',')) {
            one = base::Trim(one);
            StyleRule rule;
            // A bad selector costs only itself, and the others in the list still get the
            // declarations.
            if (!Select(one, rule)) {
                Complain("\"" + std::string(one) + "\" isn't a valid selector", selectorLine);
                continue;
            }
            rule.Declarations = declarations;
            if (!custom->empty()) rule.Custom = custom;
            if (!transitions->empty()) rule.Transitions = transitions;
            _sheet._rules.push_back(std::move(rule));
        }
    }

    void Declare(std::string_view text, std::vector<Declaration>& declarations,
                 CustomStyles& custom, std::vector<Transition>& transitions) {
        const size_t colon = text.find(':');
        if (colon == std::string_view::npos) {
            return Complain("\"" + std::string(text) + "\" has no \":\"");
        }
        const std::string_view name = base::Trim(text.substr(0, colon));
        std::string value(base::Trim(text.substr(colon + 1)));
        // Comes before the name is examined, so that custom styles and transitions can use tokens
        // as well. The failure has already been logged.
        if (!FillInTokens(value)) return;
        if (name.starts_with("--")) {
            custom.emplace_back(name, Unquote(value));
        } else if (name == "transition") {
            if (!ParseTransitions(value, transitions)) {
                Complain("\"" + value + "\" isn't a valid transition");
            }
        } else if (!Parsers().contains(name)) {
            Complain("unknown style \"" + std::string(name) + "\"");
        } else if (!ParseStyle(name, value, declarations)) {
            Complain("\"" + value + "\" isn't a valid value for \"" + std::string(name) + "\"");
        }
    }

    /// Replaces `var(--name)` with the token's value. Returns false if there is no such token.
    bool FillInTokens(std::string& value) {
        // With 10 for --a, "var(--a) 2" becomes "10 2". The search goes on behind the inserted
        // text, so a token's value isn't expanded again and can't lead to an endless loop.
        for (size_t at = 0; (at = value.find("var(", at)) != std::string::npos;) {
            const size_t end = value.find(')', at);
            const std::string name(base::Trim(value.substr(at + 4, end - at - 4)));
            const auto token = _sheet._tokens.find(name);
            // Without a ")", the name is the whole rest of the text. This check must come before
            // the replacement, which needs a real end.
            if (end == std::string::npos || token == _sheet._tokens.end()) {
                Complain("unknown token \"" + name + "\"");
                return false;
            }
            value.replace(at, end + 1 - at, token->second);
            at += token->second.size();
        }
        return true;
    }

    // Stores the compounds from right to left, so the one for the element itself comes first: "A >
    // B C" becomes C, B, A, with IsParent set on A.
    static bool Select(std::string_view text, StyleRule& rule) {
        bool child = false;
        std::vector<Compound> parts;  // from left to right
        while (!(text = base::Trim(text)).empty()) {
            if (text[0] == '>') {
                // Refuses a ">" at the start or after another one. One at the end is caught after
                // the loop.
                if (parts.empty() || child) return false;
                child = true;
                text.remove_prefix(1);
                continue;
            }
            const size_t end = std::min(text.find_first_of(" \t\r\n>"), text.size());
            Compound part;
            if (!One(text.substr(0, end), part, rule.Specificity)) return false;
            if (child) parts.back().IsParent = true;
            child = false;
            parts.push_back(std::move(part));
            text.remove_prefix(end);
        }
        if (parts.empty() || child) return false;
        rule.Selector.assign(std::make_move_iterator(parts.rbegin()),
                             std::make_move_iterator(parts.rend()));
        return true;
    }

    // Adds to the specificity of the whole selector, with ten bits for each level:
    // "Label.big:hover" gives 1 + 1024 + 1024 = 2049, while a single name gives 1048576. The text
    // must not be empty, as its first character is read at once.
    static bool One(std::string_view text, Compound& part, uint32_t& specificity) {
        constexpr std::string_view marks = ".#:";
        // Each state has a bit of its own, so ":hover:checked" gives 1 | 8 = 9.
        static constexpr std::pair<std::string_view, int> states[] = {
            {"hover", 1}, {"active", 2}, {"focus", 4}, {"checked", 8}, {"disabled", 16}};
        char kind = marks.find(text[0]) == std::string_view::npos ? ' ' : text[0];
        if (kind != ' ') text.remove_prefix(1);
        while (true) {
            const size_t end = std::min(text.find_first_of(marks), text.size());
            const std::string_view word = text.substr(0, end);
            // Refuses a mark with nothing behind it, as in "a." or "a..b".
            if (word.empty()) return false;
            if (kind == '.') {
                part.Classes.emplace_back(word);
                specificity += 1 << 10;
            } else if (kind == '#') {
                part.Name = word;
                specificity += 1 << 20;
            } else if (kind == ':') {
                const auto state = std::find_if(std::begin(states), std::end(states),
                                                [&](const auto& s) { return s.first == word; });
                if (state == std::end(states)) return false;
                part.States |= state->second;
                specificity += 1 << 10;
            } else if (word != "*") {
                std::string type(word);
                // In a selector, ":" starts a state, so a type with a colon in its name is written
                // with "|": "a|B" becomes "a:B".
                std::replace(type.begin(), type.end(), '|', ':');
                part.Type = type;
                specificity += 1;
            }
            if (end == text.size()) return true;
            kind = text[end];
            text.remove_prefix(end + 1);
        }
    }

    std::string_view _text;
    StyleSheet& _sheet;
    size_t _at = 0;
    // Only Until moves this on, so text with line breaks must be read through it.
    int _line = 1;
};

// Returns a sheet even if parts of the text are faulty. The document and the tokens are set before
// Run, which needs them for messages and for var(). A token in :root replaces one of the same name
// that was passed in.
StyleSheetPtr StyleSheet::Parse(std::string_view text, std::string_view document,
                                StyleTokens tokens) {
    auto sheet = std::make_shared<StyleSheet>();
    sheet->_document = document;
    sheet->_tokens = std::move(tokens);
    StyleParser(text, *sheet).Run();
    return sheet;
}

}  // namespace toolkit
