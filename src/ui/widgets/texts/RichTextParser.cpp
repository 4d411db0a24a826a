#include "ui/widgets/texts/RichTextParser.h"

#include "toolkit/look/TextBlock.h"

namespace ui {

namespace {

constexpr auto None = std::string_view::npos;

/// A "[text](tag:id)" or a style tag, with its position in the visible text.
struct Mark {
    size_t At;
    RichTextTagSegment Segment;
    std::string_view Style;
};

/// Parses a "[text](tag:id)" at `at`, and moves `at` past it. Returns false if there is none.
bool ReadTag(std::string_view text, size_t& at, RichTextTagSegment& tag) {
    const size_t end = text.find(']', at);
    if (end == None || !text.substr(end + 1).starts_with('(')) return false;
    const size_t colon = text.find(':', end + 2);
    const size_t close = colon == None ? None : text.find(')', colon);
    if (close == None) return false;
    tag = {SegmentKind::Tag, std::string(text.substr(at + 1, end - at - 1)),
           std::string(text.substr(end + 2, colon - end - 2)),
           std::string(text.substr(colon + 1, close - colon - 1))};
    at = close + 1;
    return true;
}

/// The style tags that are open at a certain position of a text.
class OpenStyles {
public:
    /// Processes the style tag at the beginning of the text, and returns it. Returns an empty text
    /// if there is none.
    std::string_view Take(std::string_view text) {
        const size_t end = text.starts_with('<') ? text.find('>') : None;
        if (end == None) return {};
        const std::string_view tag = text.substr(0, end + 1);
        if (tag.starts_with("</")) {
            if (_open.empty() || NameOf(_open.back()) != tag.substr(2, end - 2)) return {};
            _open.pop_back();
        } else {
            if (!toolkit::RichText::Parse(tag, true).Plain.empty()) return {};
            _open.push_back(tag);
        }
        return tag;
    }
    std::string Text() const {
        std::string text;
        for (const std::string_view tag : _open) text += tag;
        return text;
    }

private:
    static std::string_view NameOf(std::string_view tag) {
        return tag.substr(1, tag.find_first_of("=>") - 1);
    }
    std::vector<std::string_view> _open;
};

}  // namespace

std::vector<RichTextTagSegment> RichTextParser::Parse(std::string_view text) {
    std::string shown;  // without any markup
    std::vector<Mark> marks;
    OpenStyles styles;
    for (size_t at = 0; at < text.size();) {
        RichTextTagSegment tag;
        if (text[at] == '[' && ReadTag(text, at, tag)) {
            marks.push_back({shown.size(), tag, {}});
            shown += tag.Text;
        } else if (const auto style = styles.Take(text.substr(at)); !style.empty()) {
            marks.push_back({shown.size(), {}, style});
            at += style.size();
        } else {
            shown += text[at++];
        }
    }

    const std::vector<bool> breaks = toolkit::LineBreaks(shown);
    std::vector<RichTextTagSegment> segments;
    bool inWord = false;
    styles = {};
    auto mark = marks.begin();
    for (size_t at = 0; at < shown.size() || mark != marks.end();) {
        if (mark == marks.end() || mark->At != at) {
            if (!inWord || breaks[at]) {
                segments.push_back({.Text = styles.Text(), .MayBeginLine = breaks[at]});
            }
            inWord = true;
            segments.back().Text += shown[at++];
            continue;
        }
        if (mark->Style.empty()) {
            mark->Segment.MayBeginLine = breaks[at];
            at += mark->Segment.Text.size();
            segments.push_back(std::move(mark->Segment));
            inWord = false;
        } else {
            styles.Take(mark->Style);
            if (inWord && !breaks[at]) segments.back().Text += mark->Style;
        }
        ++mark;
    }
    return segments;
}

}  // namespace ui
