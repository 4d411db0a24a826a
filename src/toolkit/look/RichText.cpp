/*
 * Turns text with simple tags into plain text and a list of formatting spans, given as byte ranges
 * of the plain text. Parse keeps a stack of open tags. When a tag opens or closes, the text since
 * the last span gets the formatting on top of the stack. The spans therefore follow each other
 * without gaps, which ToUpper relies on when it rebuilds the text span by span.
 */
#include <algorithm>

#include "base/Text.h"
#include "toolkit/look/ReadText.h"
#include "toolkit/look/TextBlock.h"

namespace toolkit {

namespace {

constexpr size_t MaxOpenTags = 32, MaxTagLength = 1000;

// Removes a pair of equal quotes. Text with a quote at one end, or with two different ones, stays
// as it is.
std::string_view Unquoted(std::string_view text) {
    const bool quoted = text.size() > 1 && (text[0] == '"' || text[0] == '\'');
    return quoted && text.back() == text[0] ? text.substr(1, text.size() - 2) : text;
}

/// Applies a tag to the span. Returns false if the tag is unknown or invalid.
bool Open(std::string_view tag, TextSpan& span) {
    // A tag without "=" is all name and has an empty value.
    const size_t equals = std::min(tag.find('='), tag.size());
    const std::string_view name = tag.substr(0, equals);
    const std::string_view value =
        equals < tag.size() ? Unquoted(tag.substr(equals + 1)) : std::string_view();
    if (name == "b") return span.Bold = true;
    if (name == "u") return span.Underlined = true;
    if (name == "color") {
        Color color;
        if (!ParseColor(value, color)) return false;
        span.Color = color;
        return true;
    }
    if (name == "link") {
        // The span may already be changed when this returns false. Parse passes a copy and drops
        // it in that case.
        span.Link = value;
        return !value.empty();
    }
    if (name != "line-height") return false;
    // Relative heights become percentages of the font size: "1.5em" is stored as 150%, which makes
    // 30 at size 20. A number with "px" or without a unit is in panel units.
    const bool em = value.ends_with("em"), percent = value.ends_with('%');
    const size_t unit = em || value.ends_with("px") ? 2 : percent ? 1 : 0;
    const auto number = base::ParseNumber<float>(value.substr(0, value.size() - unit));
    if (!number) return false;
    span.LineHeight = em        ? Length::Percent(*number * 100)
                      : percent ? Length::Percent(*number)
                                : Length(*number);
    return true;
}

}  // namespace

RichText RichText::Parse(std::string_view text, bool tags) {
    RichText result;
    // Tags, each with the formatting inside it.
    std::vector<std::pair<std::string, TextSpan>> open{{"", {}}};
    // Ends the current span at the end of the plain text so far. It must run before the stack
    // changes, or the text would get the wrong formatting. Two tags in a row leave no text between
    // them and thus no span.
    const auto close = [&] {
        TextSpan span = open.back().second;
        span.Begin = result.Spans.empty() ? 0 : result.Spans.back().End;
        span.End = static_cast<uint32_t>(result.Plain.size());
        if (span.End > span.Begin) result.Spans.push_back(std::move(span));
    };
    const auto add = [&result](char c) {
        // Bytes of multibyte UTF-8 characters are negative where char is signed, and must pass
        // unchanged.
        const bool isControl = c >= 0 && c < ' ' && c != '\n';  // fonts have no glyph for it
        result.Plain += isControl ? ' ' : c;
    };
    size_t at = 0;
    while (at < text.size()) {
        // The limit keeps a text with many "<" and no ">" from being searched to its end for each
        // of them.
        const size_t length = tags && text[at] == '<' ? text.substr(at, MaxTagLength).find('>')
                                                      : std::string_view::npos;
        if (length == std::string_view::npos) {
            add(text[at++]);
            continue;
        }
        const std::string_view tag = text.substr(at + 1, length - 1);
        // Starting from a copy of the outer formatting makes nested tags add up.
        TextSpan inner = open.back().second;
        // A closing tag must match the innermost open one. Otherwise it is treated as text, like
        // an unknown tag.
        if (tag.starts_with('/') && open.size() > 1 && open.back().first == tag.substr(1)) {
            close();
            open.pop_back();
        } else if (open.size() <= MaxOpenTags && Open(tag, inner)) {
            close();
            open.emplace_back(tag.substr(0, tag.find('=')), std::move(inner));
        } else {
            // Only the "<" is copied, so a valid tag further on is still found.
            result.Plain += text[at++];
            continue;
        }
        at += length + 1;
    }
    // Tags that are still open apply up to the end of the text.
    close();
    // ShapedText looks up a span by index without checking that there is one.
    if (result.Spans.empty()) result.Spans.emplace_back();
    return result;
}

// Uppercase letters can take a different number of bytes than lowercase ones, so the bounds of
// each span are computed anew. The old bounds refer to this object's text and are read before they
// are overwritten.
RichText RichText::ToUpper() const {
    RichText result{.Spans = Spans};
    for (TextSpan& span : result.Spans) {
        const std::string_view old =
            std::string_view(Plain).substr(span.Begin, span.End - span.Begin);
        span.Begin = static_cast<uint32_t>(result.Plain.size());
        result.Plain += base::ToUpper(old);
        span.End = static_cast<uint32_t>(result.Plain.size());
    }
    return result;
}

}  // namespace toolkit
