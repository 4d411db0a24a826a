#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "toolkit/look/Fonts.h"
#include "toolkit/look/Style.h"

namespace toolkit {

/// The formatting of a part of a text by the tags `b`, `u`, `color`, `line-height` and `link`.
struct TextSpan {
    uint32_t Begin = 0, End = 0;  // bytes of the plain text
    bool Bold = false, Underlined = false;
    std::optional<toolkit::Color> Color;
    std::string Link;
    Length LineHeight = Length::Auto();  // percentages refer to the font size
};

/// A text without its tags. Unknown tags are kept as text.
struct RichText {
    std::string Plain;
    std::vector<TextSpan> Spans;  // consecutive, without gaps

    static RichText Parse(std::string_view text, bool tags);
    /// Returns the text in uppercase, with the same formatting.
    RichText ToUpper() const;
};

/// Returns for each byte, and for the end of the text, whether a line may end before it.
std::vector<bool> LineBreaks(std::string_view text);

struct Glyph {
    uint32_t Id = 0;
    uint32_t At = 0;     // byte of the text
    float Advance = 0;   // all lengths are relative to the font size
    float x = 0, y = 0;  // offset; y points down
};

/// Consecutive glyphs with the same font, direction and span, from left to right.
struct GlyphRun {
    const toolkit::Font* Font = nullptr;
    uint32_t Begin = 0, End = 0;
    uint8_t Level = 0;  // odd: written from right to left
    uint32_t Span = 0;
    std::vector<Glyph> Glyphs;
};

/// A text converted to glyphs, for any script. Depends on the font's family, weight and style, but
/// not on its size or the width of the lines.
class ShapedText {
public:
    ShapedText(RichText text, const TextStyle& style);

    const RichText& Text() const { return _text; }
    /// The glyph runs in the order of the text.
    const std::vector<GlyphRun>& Runs() const { return _runs; }
    /// Returns whether the text is written from right to left, apart from numbers and foreign
    /// words.
    bool IsRightToLeft() const;
    /// Returns the size of the text if its lines are wrapped at this width.
    Vector2 Measure(float width, const TextStyle& style) const;
    /// Returns the width of the longest part that can't be wrapped.
    float LongestWord(const TextStyle& style) const;
    /// Returns the nearest position, forward or backward from `at`, at which a cluster begins or
    /// the text ends.
    uint32_t ClusterAt(uint32_t at, bool forward) const;

private:
    friend class TextBlock;

    void Itemize(const TextStyle& style);
    void Shape(GlyphRun& run);

    RichText _text;
    std::vector<GlyphRun> _runs;
    std::vector<float> _advance;  // by byte; 0 inside a cluster
    std::vector<bool> _breaks;    // by byte: whether a line may end before it
    float _width = 0;             // on one line
    int _clusters = 0;
    float _ascent = 0, _descent = 0;
    bool _isPlain = true;  // one line at any width, with the natural height
};

/// The lines of a text for a certain width and font size.
class TextBlock {
public:
    struct PlacedRun {
        uint32_t Run;
        uint32_t First, Last;  // of its glyphs
        float x;
    };
    struct Line {
        uint32_t Begin = 0, End = 0;  // bytes, without the line break
        float Width = 0, Height = 0;
        float Baseline = 0;           // distance from the top of the line
        std::vector<PlacedRun> Runs;  // from left to right; x is relative to the line
    };

    TextBlock(std::shared_ptr<const ShapedText> text, float width, const TextStyle& style);

    const ShapedText& Shaped() const { return *_shaped; }
    const std::vector<Line>& Lines() const { return _lines; }
    Vector2 Size() const { return _size; }
    float FontSize() const { return _fontSize; }
    float AdvanceOf(const Glyph& glyph) const {
        return glyph.Advance * _fontSize + (glyph.Advance > 0 ? _spacing : 0);
    }

    /// Returns the top left corner of a line, if the text is aligned in a box of this size.
    Vector2 LineAt(const Line& line, Vector2 box, TextAlign align) const;
    /// `ByteAt` returns the text position at a point in the box, and `CaretAt` the position of the
    /// caret before a byte.
    uint32_t ByteAt(Vector2 point, Vector2 box, TextAlign align) const;
    Rect CaretAt(uint32_t byte, Vector2 box, TextAlign align) const;
    /// Returns the areas in the box that the characters from `begin` to `end` cover.
    std::vector<Rect> AreasOf(uint32_t begin, uint32_t end, Vector2 box, TextAlign align) const;
    /// Returns the span at the point, or null.
    const TextSpan* SpanAt(Vector2 point, Vector2 box, TextAlign align) const;

private:
    void AddLine(uint32_t begin, uint32_t end, bool wrapped);

    std::shared_ptr<const ShapedText> _shaped;
    std::vector<Line> _lines;
    Vector2 _size;
    float _fontSize, _spacing;
    Length _lineHeight;
};

}  // namespace toolkit
