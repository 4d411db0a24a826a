#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "toolkit/look/Fonts.h"
#include "toolkit/look/Style.h"

namespace toolkit {

/// What a tag says of a part of a text: `b`, `u`, `color`, `line-height` and `link`.
struct TextSpan {
    uint32_t Begin = 0, End = 0;  // bytes of the plain text
    bool Bold = false, Underlined = false;
    std::optional<toolkit::Color> Color;
    std::string Link;
    Length LineHeight = Length::Auto();  // percent: of the font size
};

/// A text without its tags. What isn't a known tag stays as it is.
struct RichText {
    std::string Plain;
    std::vector<TextSpan> Spans;  // without gaps

    static RichText Parse(std::string_view text, bool tags);
    /// The text in capitals.
    RichText ToUpper() const;
};

/// By byte, with one more for the end: whether a line may end before it.
std::vector<bool> LineBreaks(std::string_view text);

struct Glyph {
    uint32_t Id = 0;
    uint32_t At = 0;     // byte of the text
    float Advance = 0;   // all lengths are shares of the font size
    float x = 0, y = 0;  // offset, y down
};

/// Neighbouring glyphs of one font, direction and span, from left to right.
struct GlyphRun {
    const toolkit::Font* Font = nullptr;
    uint32_t Begin = 0, End = 0;
    uint8_t Level = 0;  // odd: written from right to left
    uint32_t Span = 0;
    std::vector<Glyph> Glyphs;
};

/// A text as glyphs, for any script. It depends on the font's family, weight and style, but not on
/// its size or on the width of the lines.
class ShapedText {
public:
    ShapedText(RichText text, const TextStyle& style);

    const RichText& Text() const { return _text; }
    /// The runs of glyphs in the order of the text.
    const std::vector<GlyphRun>& Runs() const { return _runs; }
    /// What its lines would take, as broken for the width.
    Vector2 Measure(float width, const TextStyle& style) const;
    /// The widest part that a line's end may not cut.
    float LongestWord(const TextStyle& style) const;
    /// The nearest byte at which a cluster begins or the text ends, from `at` on or back.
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
    bool _isPlain = true;  // one line at any width, and of the natural height
};

/// The lines of a text for some width and size.
class TextBlock {
public:
    struct PlacedRun {
        uint32_t Run;
        uint32_t First, Last;  // of its glyphs
        float x;
    };
    struct Line {
        uint32_t Begin = 0, End = 0;  // bytes, without the break
        float Width = 0, Height = 0;
        float Baseline = 0;           // below the line's top
        std::vector<PlacedRun> Runs;  // from left to right; x from the line's start
    };

    TextBlock(std::shared_ptr<const ShapedText> text, float width, const TextStyle& style);

    const ShapedText& Shaped() const { return *_shaped; }
    const std::vector<Line>& Lines() const { return _lines; }
    Vector2 Size() const { return _size; }
    float FontSize() const { return _fontSize; }
    float AdvanceOf(const Glyph& glyph) const {
        return glyph.Advance * _fontSize + (glyph.Advance > 0 ? _spacing : 0);
    }

    /// The top left corner of a line of the text aligned in a box.
    Vector2 LineAt(const Line& line, Vector2 box, TextAlign align) const;
    /// The byte before which a point of the box lies, and the caret's place before a byte.
    uint32_t ByteAt(Vector2 point, Vector2 box, TextAlign align) const;
    Rect CaretAt(uint32_t byte, Vector2 box, TextAlign align) const;
    /// The span that is written at the point, or none.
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
