#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace ui {

enum class SegmentKind { Plaintext, Tag };

/// What isn't cut at a line's end: a word with the blanks after it, or "[text](tag:id)".
struct RichTextTagSegment {
    SegmentKind Kind = SegmentKind::Plaintext;
    std::string Text;
    std::string Tag, Id;
    bool MayBeginLine = true;  ///< a full stop after a keyword may not
};

namespace RichTextParser {

/// A plain text is cut wherever a label could end a line. Each of its segments repeats the style
/// tags ("<b>") that are open there.
std::vector<RichTextTagSegment> Parse(std::string_view text);

}  // namespace RichTextParser

}  // namespace ui
