#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace ui {

enum class SegmentKind { Plaintext, Tag };

/// A part of the text that isn't broken across lines: a word with the spaces after it, or
/// "[text](tag:id)".
struct RichTextTagSegment {
    SegmentKind Kind = SegmentKind::Plaintext;
    std::string Text;
    std::string Tag, Id;
    bool MayBeginLine = true;  ///< false for a period after a keyword, for example
};

namespace RichTextParser {

/// Splits the text into segments. Plain text is split wherever a label could break the line. Each
/// of its segments repeats the style tags that are open there, such as "<b>".
std::vector<RichTextTagSegment> Parse(std::string_view text);

}  // namespace RichTextParser

}  // namespace ui
