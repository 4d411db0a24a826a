/*
 * Shapes UTF-8 text into glyphs and arranges them in lines. ShapedText splits the text into runs
 * of one font, script, direction and span, shapes them with HarfBuzz and finds the possible line
 * breaks with ICU. Its measures are in ems, so one shaped text serves different font sizes and
 * widths. TextBlock applies the size, the letter spacing and the width, and then answers where a
 * byte is or what is at a point. Positions in the text are byte offsets throughout. Shaping and
 * line breaking use static objects, so they must not run on several threads at once.
 */
#include "toolkit/look/TextBlock.h"

#include "engine/device/Log.h"

#include <fribidi.h>
#include <hb.h>
#include <unicode/ubrk.h>
#include <unicode/utext.h>

#include <algorithm>
#include <set>

namespace toolkit {

namespace {

// A code point and the offset of its first byte in the UTF-8 text.
struct Character {
    char32_t Code;
    uint32_t At;
};

// The first byte tells the length, and each further byte adds six bits. For "é", C3 A9, the length
// is 2, C3 & 1F gives 3, and 3 << 6 | 29 gives E9. A sequence that is cut short becomes one
// U+FFFD. At least one byte is consumed per step, so broken text can't stall the loop.
std::vector<Character> Decode(std::string_view text) {
    std::vector<Character> result;
    result.reserve(text.size());
    for (size_t i = 0; i < text.size();) {
        const auto byte = static_cast<uint8_t>(text[i]);
        const int length = byte < 0x80 ? 1 : byte >> 5 == 6 ? 2 : byte >> 4 == 14 ? 3 : 4;
        char32_t code = length == 1 ? byte : byte & (0x7F >> length);
        size_t next = i + 1;
        for (; next < text.size() && next < i + length && (text[next] & 0xC0) == 0x80; ++next) {
            code = code << 6 | (text[next] & 0x3F);
        }
        result.push_back({next == i + length ? code : 0xFFFD, static_cast<uint32_t>(i)});
        i = next;
    }
    return result;
}

/// Returns the embedding level of each character. Odd levels are written from right to left.
std::vector<uint8_t> LevelsOf(const std::vector<Character>& text) {
    std::vector<uint8_t> levels(text.size());
    // The scripts written from right to left start at U+0590, with Hebrew. Text below that keeps
    // level 0 and needs no analysis.
    const auto mayTurn = [](const Character& c) { return c.Code >= 0x590; };
    if (std::none_of(text.begin(), text.end(), mayTurn)) return levels;
    for (size_t begin = 0; begin < text.size();) {
        size_t end = begin;
        while (end < text.size() && text[end].Code != '\n') ++end;
        // Each paragraph is analyzed by itself, as its first character with a strong direction
        // decides the base direction. If FriBidi fails, the paragraph stays at level 0, as do the
        // line breaks.
        const auto count = static_cast<FriBidiStrIndex>(end - begin);
        std::vector<FriBidiChar> codes(count);
        std::vector<FriBidiCharType> types(count);
        std::vector<FriBidiBracketType> brackets(count);
        std::vector<FriBidiLevel> found(count);
        for (int i = 0; i < count; ++i) codes[i] = text[begin + i].Code;
        fribidi_get_bidi_types(codes.data(), count, types.data());
        fribidi_get_bracket_types(codes.data(), count, types.data(), brackets.data());
        FriBidiParType direction = FRIBIDI_PAR_ON;
        if (count && fribidi_get_par_embedding_levels_ex(types.data(), brackets.data(), count,
                                                         &direction, found.data())) {
            std::copy(found.begin(), found.end(), levels.begin() + begin);
        }
        begin = end + 1;
    }
    return levels;
}

// Marks, and format characters such as the zero-width joiner, have to be shaped in one run with
// the character before them, or they couldn't combine with it.
bool GoesWithTheLast(char32_t c) {
    const hb_unicode_general_category_t category =
        hb_unicode_general_category(hb_unicode_funcs_get_default(), c);
    return category == HB_UNICODE_GENERAL_CATEGORY_NON_SPACING_MARK ||
           category == HB_UNICODE_GENERAL_CATEGORY_ENCLOSING_MARK ||
           category == HB_UNICODE_GENERAL_CATEGORY_SPACING_MARK ||
           category == HB_UNICODE_GENERAL_CATEGORY_FORMAT;
}

/// An ellipsis looks different in Japanese, so it needs the font of the text before it.
bool IsEllipsisIn(const Font* font, char32_t c) {
    hb_codepoint_t glyph = 0;
    return c == U'…' && font && hb_font_get_nominal_glyph(font->Shaper, c, &glyph);
}

bool Wraps(const TextStyle& style) {
    return style.WhiteSpace == WhiteSpace::Normal || style.WhiteSpace == WhiteSpace::PreWrap;
}

constexpr float FixedAscent = 0.95f, FixedDescent = 0.25f, FixedAdvance = 0.5f;

}  // namespace

// The order matters: Itemize creates the runs, Shape fills in their glyphs and the advances, and
// the totals are sums of these advances.
ShapedText::ShapedText(RichText text, const TextStyle& style) : _text(std::move(text)) {
    // Indexed by byte. The advance of a cluster is stored at its first byte and the other bytes
    // have 0. The additional entry makes the end of the text a valid index.
    _advance.resize(_text.Plain.size() + 1);
    Itemize(style);
    for (GlyphRun& run : _runs) Shape(run);
    _breaks = LineBreaks(_text.Plain);
    for (const float advance : _advance) {
        _width += advance;
        _clusters += advance > 0;
    }
    // Without line breaks and special line heights, Measure can do without a TextBlock if the text
    // fits.
    const bool oneHeight =
        std::all_of(_text.Spans.begin(), _text.Spans.end(),
                    [](const TextSpan& span) { return span.LineHeight.IsAuto(); });
    _isPlain = oneHeight && _text.Plain.find('\n') == std::string::npos;
    for (const GlyphRun& run : _runs) {
        _ascent = std::max(_ascent, run.Font ? run.Font->Ascent : FixedAscent);
        _descent = std::max(_descent, run.Font ? run.Font->Descent : FixedDescent);
    }
    // Text that is empty or consists of line breaks still needs a line height, so the font for a
    // space provides it.
    if (_runs.empty()) {
        bool hasIt = false;
        const Font* font = Fonts::AreFixed() ? nullptr
                                             : Fonts::For(style.FontFamily, style.FontWeight,
                                                          style.FontStyle, ' ', hasIt);
        _ascent = font ? font->Ascent : FixedAscent;
        _descent = font ? font->Descent : FixedDescent;
    }
}

// Moves from a byte without an advance, such as the second one of "é", to the nearest byte that
// has one in the given direction. The start and the end of the text are returned unchanged.
uint32_t ShapedText::ClusterAt(uint32_t at, bool forward) const {
    while (at > 0 && at < _text.Plain.size() && _advance[at] == 0) at += forward ? 1 : -1;
    return at;
}

// A text without runs counts as left to right. Latin words in a paragraph from right to left have
// level 2, so they don't change the result.
bool ShapedText::IsRightToLeft() const {
    // Only texts from left to right have characters of level 0.
    return !_runs.empty() &&
           std::ranges::none_of(_runs, [](const GlyphRun& run) { return run.Level == 0; });
}

Vector2 ShapedText::Measure(float width, const TextStyle& style) const {
    // The letter spacing is added once per cluster. Four characters without a font at size 20 and
    // spacing 1 take 4 * 10 + 4 * 1 = 44. The result must agree with what AddLine computes for a
    // single line.
    const float whole = _width * style.FontSize + _clusters * style.LetterSpacing;
    if (_isPlain && whole <= width) {
        return {whole, style.LineHeight.Of(style.FontSize, (_ascent + _descent) * style.FontSize)};
    }
    // The pointer needn't own the text, because the block doesn't outlive it.
    return TextBlock({std::shared_ptr<const ShapedText>(), this}, width, style).Size();
}

// The smallest width at which no word has to be split. The width restarts at each possible break,
// and spaces at the end of a word are left out. In "to the sea" with 10 per character, the result
// is 30. Text that doesn't wrap needs the width of its longest line.
float ShapedText::LongestWord(const TextStyle& style) const {
    if (!Wraps(style)) return Measure(std::numeric_limits<float>::infinity(), style).x;
    float longest = 0, x = 0;
    for (uint32_t at = 0; at < _text.Plain.size(); ++at) {
        if (_breaks[at]) x = 0;
        if (_advance[at] == 0) continue;
        x += _advance[at] * style.FontSize + style.LetterSpacing;
        if (_text.Plain[at] != ' ') longest = std::max(longest, x);
    }
    return longest;
}

// Goes through the characters and extends the last run as long as the font, script, level and span
// stay the same. Line breaks belong to no run.
void ShapedText::Itemize(const TextStyle& style) {
    const std::vector<Character> characters = Decode(_text.Plain);
    const std::vector<uint8_t> levels = LevelsOf(characters);
    hb_script_t script = HB_SCRIPT_COMMON;
    uint32_t span = 0;
    for (size_t i = 0; i < characters.size(); ++i) {
        const auto& [code, at] = characters[i];
        while (at >= _text.Spans[span].End && span + 1 < _text.Spans.size()) ++span;
        if (code == '\n') continue;
        GlyphRun* last = _runs.empty() ? nullptr : &_runs.back();
        if (last && last->End != at) last = nullptr;  // there is a line break in between

        hb_script_t own = hb_unicode_script(hb_unicode_funcs_get_default(), code);
        // Spaces, punctuation and marks have no script of their own and fit into a run of any
        // script.
        const bool neutral = own == HB_SCRIPT_COMMON || own == HB_SCRIPT_INHERITED;
        // While the script is still "common", the run has no definite script yet and takes that of
        // the first character that has one.
        const bool sameScript = neutral || own == script || script == HB_SCRIPT_COMMON || !last;
        const Font* font = last ? last->Font : nullptr;
        // Fixed fonts leave the pointer null, which makes Shape use the fixed measures.
        if (!Fonts::AreFixed() && !(last && (GoesWithTheLast(code) || IsEllipsisIn(font, code)))) {
            const bool bold = _text.Spans[span].Bold;
            bool hasIt = true;
            font = Fonts::For(style.FontFamily, bold ? FontWeight::Bold : style.FontWeight,
                              style.FontStyle, code, hasIt);
            // The set keeps the log to one warning per script.
            static std::set<hb_script_t> reported;
            if (!hasIt && code >= ' ' && reported.insert(own).second) {
                char name[5] = {};
                hb_tag_to_string(own, name);
                engine::Log::Warning("no font supports the script " + std::string(name));
            }
        }
        // The run ends where the next character starts, so it includes all bytes of this one.
        const uint32_t end =
            i + 1 < characters.size() ? characters[i + 1].At : uint32_t(_text.Plain.size());
        if (last && sameScript && font == last->Font && levels[i] == last->Level &&
            span == last->Span) {
            last->End = end;
        } else {
            // A neutral character that starts a run directly after another run keeps the script of
            // the text before it.
            if (!neutral || !last) script = HB_SCRIPT_COMMON;
            _runs.push_back({font, at, end, levels[i], span, {}});
        }
        if (!neutral) script = own;
    }
}

// Fills in the glyphs of the run from left to right as displayed, and adds their advances to the
// clusters they belong to.
void ShapedText::Shape(GlyphRun& run) {
    if (!run.Font) {
        for (uint32_t at = run.Begin; at < run.End; ++at) {
            // Continuation bytes get no glyph, so there is one per character.
            if ((_text.Plain[at] & 0xC0) == 0x80) continue;
            run.Glyphs.push_back({0, at, FixedAdvance, 0, 0});
            _advance[at] = FixedAdvance;
        }
        // HarfBuzz returns runs from right to left in display order, and the other methods expect
        // the same here.
        if (run.Level & 1) std::reverse(run.Glyphs.begin(), run.Glyphs.end());
        return;
    }
    static hb_buffer_t* const buffer = hb_buffer_create();
    hb_buffer_clear_contents(buffer);
    // HarfBuzz gets the whole text with the range to shape. It can thus see the neighboring
    // letters, which matters for joined scripts such as Arabic, and its cluster numbers are
    // offsets in the whole text.
    hb_buffer_add_utf8(buffer, _text.Plain.data(), static_cast<int>(_text.Plain.size()), run.Begin,
                       static_cast<int>(run.End - run.Begin));
    // Guessing fills in just what is unset, so the direction from the levels has to be set first.
    hb_buffer_set_direction(buffer, run.Level & 1 ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
    hb_buffer_guess_segment_properties(buffer);
    hb_shape(run.Font->Shaper, buffer, nullptr, 0);

    unsigned count = 0;
    const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(buffer, &count);
    const hb_glyph_position_t* positions = hb_buffer_get_glyph_positions(buffer, &count);
    // Dividing by the units per em makes the values independent of the size: an advance of 600 in
    // a font with 1000 units is 0.6, or 12 at size 20.
    const float em = hb_face_get_upem(hb_font_get_face(run.Font->Shaper));
    run.Glyphs.reserve(count);
    // Leave out marks that are far from their letter. Players can stack any number of them, which
    // would cover the texts above and below.
    constexpr float highestMark = 0.5f;
    for (unsigned i = 0; i < count; ++i) {
        if (!positions[i].x_advance && std::abs(positions[i].y_offset / em) > highestMark) continue;
        // HarfBuzz measures y upward, while positions here grow downward.
        run.Glyphs.push_back({infos[i].codepoint, infos[i].cluster, positions[i].x_advance / em,
                              positions[i].x_offset / em, -positions[i].y_offset / em});
        // Several glyphs can share a cluster, so their advances are added up. In a ligature such
        // as "fi", the first letter gets the whole advance and the second keeps 0.
        _advance[infos[i].cluster] += positions[i].x_advance / em;
    }
}

static bool IsHiragana(char32_t code) { return code >= 0x3041 && code <= 0x309F; }

/// Returns whether two neighboring characters belong to the same Japanese word. The library breaks
/// lines between phrases, but also in words that its dictionary doesn't know.
static bool ContinuesWord(char32_t before, char32_t code) {
    const auto isKatakana = [](char32_t c) { return c >= 0x30A1 && c <= 0x30FC; };
    const auto isHan = [](char32_t c) { return c >= 0x4E00 && c <= 0x9FFF; };
    // Hiragana after another script is the word's ending: 選|ぶ. A number belongs to what it
    // counts: レベル|5.
    const bool isEnding = IsHiragana(code) || (code >= '0' && code <= '9');
    // A break between two kanji is removed, as is one before hiragana or a digit.
    if (isHan(before)) return isHan(code) || isEnding;
    // A break between two katakana stays, as does one before kanji.
    if (isKatakana(before)) return isEnding;
    // A particle belongs to the word before it, even after a bracket: 「はい」|と.
    if (before == U'」' || before == U'）') return IsHiragana(code);
    // Other scripts keep the breaks of the library. This also covers the code 0 that stands for
    // the start of the text.
    if (!IsHiragana(before)) return false;
    // Within hiragana, only these characters often end a word, as particles (は, を) or as the last
    // part of a verb (る). Others are in the middle of one: くだ|さい.
    constexpr std::u32string_view ends = U"はがをにでとものへてたるく";
    if (IsHiragana(code)) return ends.find(before) == ends.npos;
    // Before another script, these are polite prefixes (お|店), or the first part of a compound
    // verb (受け|取る).
    constexpr std::u32string_view stems = U"おごみけきりえべ";
    // In 本を|読む, the break stays because を is no such stem.
    return stems.find(before) != stems.npos;
}

// Returns for each byte whether a line may start there, including the end of the text. ICU
// proposes the breaks, and a second pass over the characters corrects those in Japanese words.
std::vector<bool> LineBreaks(std::string_view plain) {
    std::vector<bool> breaks(plain.size() + 1);
    UErrorCode error = U_ZERO_ERROR;
    // The iterator is opened once and then pointed at each new text.
    static UBreakIterator* const breaker = [] {
        UErrorCode opened = U_ZERO_ERROR;
        // Japanese has no spaces, so its lines are broken between phrases.
        return ubrk_open(UBRK_LINE, "ja@lw=phrase", nullptr, 0, &opened);
    }();
    // With a UTF-8 text, ICU reports byte offsets, so they can be used as indices directly.
    UText* text = utext_openUTF8(nullptr, plain.data(), static_cast<int64_t>(plain.size()), &error);
    ubrk_setUText(breaker, text, &error);
    if (U_SUCCESS(error)) {
        for (int32_t at = ubrk_first(breaker); at != UBRK_DONE; at = ubrk_next(breaker)) {
            breaks[at] = true;
        }
    }
    utext_close(text);
    Character before{0, 0};
    for (const Character& character : Decode(plain)) {
        if (breaks[character.At] && ContinuesWord(before.Code, character.Code)) {
            breaks[character.At] = false;
            // The break moves to the front of the prefix instead of vanishing. In このお|店, the break
            // at byte 9 is removed and one at byte 6 is set, which gives この|お店.
            const bool isPrefix = before.Code == U'お' || before.Code == U'ご';  // as in お店
            if (isPrefix) breaks[before.At] = true;
        }
        // The particle を always ends a phrase. The library misses that before hiragana.
        if (before.Code == U'を' && IsHiragana(character.Code)) breaks[character.At] = true;
        before = character;
    }
    return breaks;
}

TextBlock::TextBlock(std::shared_ptr<const ShapedText> shaped, float width, const TextStyle& style)
    : _shaped(std::move(shaped)),
      _fontSize(style.FontSize),
      _spacing(style.LetterSpacing),
      _lineHeight(style.LineHeight) {
    // With an infinite width, lines end at line breaks in the text and nowhere else.
    if (!Wraps(style)) width = std::numeric_limits<float>::infinity();

    const std::string& text = _shaped->_text.Plain;
    const auto& advances = _shaped->_advance;
    const auto count = static_cast<uint32_t>(text.size());
    uint32_t begin = 0, last = 0;  // start of the line, and its last possible end
    // The width of the line so far, and the part of it after the last possible end.
    float x = 0, sinceLast = 0;
    for (uint32_t at = 0; at < count; ++at) {
        if (text[at] == '\n') {
            // The line break itself is in neither line. If the text ends with one, the call after
            // the loop adds an empty line.
            AddLine(begin, at, false);
            begin = last = at + 1;
            x = 0;
            continue;
        }
        // A break at the start of the line is ignored, as ending there would leave the line empty.
        if (_shaped->_breaks[at] && at > begin) {
            last = at;
            sinceLast = 0;
        }
        // This byte is inside a cluster whose advance was counted at its first byte.
        if (advances[at] == 0) continue;
        const float advance = advances[at] * _fontSize + _spacing;
        // Spaces at the end of a line may exceed the width.
        if (x + advance > width + 0.01f && text[at] != ' ' && at > begin) {
            if (last > begin) {
                AddLine(begin, last, true);
                begin = last;
                // What follows the break moves to the next line. With 10 per character and a width
                // of 45, "aa bb" overflows at the last "b". The line ends at byte 3, and the next
                // one starts with the 10 of the first "b".
                x = sinceLast;
            } else {
                AddLine(begin, at, true);  // a word that is longer than a line
                begin = at;
                x = 0;
            }
            last = begin;
        }
        x += advance;
        sinceLast += advance;
    }
    // This also runs for empty text, so there is at least one line, which the methods below need
    // when they look at the last one.
    AddLine(begin, count, false);
}

// Collects the glyphs between two bytes, puts their runs in display order and computes the size of
// the line. The stored end still includes the spaces at a wrap, so that the bytes of neighboring
// lines connect.
void TextBlock::AddLine(uint32_t begin, uint32_t end, bool wrapped) {
    Line line;
    line.Begin = begin;
    line.End = end;
    while (wrapped && end > begin && _shaped->_text.Plain[end - 1] == ' ') --end;  // doesn't count

    const auto& runs = _shaped->_runs;
    // The runs are in the order of the text, so a binary search finds the first one that reaches
    // into the line.
    const auto first = std::partition_point(runs.begin(), runs.end(),
                                            [&](const GlyphRun& run) { return run.End <= begin; });
    float ascent = 0, descent = 0;
    Length height = _lineHeight;
    for (auto run = first; run != runs.end() && run->Begin < end; ++run) {
        const auto inside = [&](const Glyph& glyph) { return glyph.At >= begin && glyph.At < end; };
        // The glyphs of a run are sorted by byte, ascending or descending, so those of the line
        // are next to each other.
        const auto from = std::find_if(run->Glyphs.begin(), run->Glyphs.end(), inside);
        const auto to = std::find_if_not(from, run->Glyphs.end(), inside);
        line.Runs.push_back({uint32_t(run - runs.begin()), uint32_t(from - run->Glyphs.begin()),
                             uint32_t(to - run->Glyphs.begin()), 0});
        ascent = std::max(ascent, run->Font ? run->Font->Ascent : FixedAscent);
        descent = std::max(descent, run->Font ? run->Font->Descent : FixedDescent);
        // If several spans in the line have their own height, the last one in the text applies.
        const Length& own = _shaped->_text.Spans[run->Span].LineHeight;
        if (!own.IsAuto()) height = own;
    }
    // An empty line is as high as the font measures of the whole text make it.
    if (line.Runs.empty()) {
        ascent = _shaped->_ascent;
        descent = _shaped->_descent;
    }
    // Put the runs in display order: from the highest level down, reverse each sequence of runs
    // that have at least this level.
    uint8_t highest = 0;
    for (const PlacedRun& run : line.Runs) highest = std::max(highest, runs[run.Run].Level);
    // For runs A, B, C, D with levels 0, 1, 2, 1, level 2 reverses C alone and level 1 reverses B
    // to D. The result is A, D, C, B.
    for (uint8_t level = highest; level > 0; --level) {
        for (auto from = line.Runs.begin(); from != line.Runs.end();) {
            const auto deep = [&](const PlacedRun& run) { return runs[run.Run].Level >= level; };
            from = std::find_if(from, line.Runs.end(), deep);
            const auto to = std::find_if_not(from, line.Runs.end(), deep);
            std::reverse(from, to);
            from = to;
        }
    }
    for (PlacedRun& placed : line.Runs) {
        placed.x = line.Width;
        for (uint32_t i = placed.First; i < placed.Last; ++i) {
            const Glyph& glyph = runs[placed.Run].Glyphs[i];
            line.Width += AdvanceOf(glyph);
        }
    }
    const float natural = (ascent + descent) * _fontSize;
    line.Height = height.Of(_fontSize, natural);
    // Additional height is split evenly above and below the text. Without a font at size 20, a
    // line height of 30 leaves 6 more than the natural 24, so the baseline is at 3 + 19 = 22.
    line.Baseline = (line.Height - natural) / 2 + ascent * _fontSize;
    _size.x = std::max(_size.x, line.Width);
    _size.y += line.Height;
    _lines.push_back(std::move(line));
}

// Returns the upper left corner of the line in the box. The line is found by its address, so it
// must be an element of the list and not a copy.
Vector2 TextBlock::LineAt(const Line& line, Vector2 box, TextAlign align) const {
    float top = 0;
    for (const Line& before : _lines) {
        if (&before == &line) break;
        top += before.Height;
    }
    // This relies on TextAlign listing its values in rows of three. MiddleRight is 5, so across is
    // 2, which uses all of the free width, and down is 1, which uses half of the free height.
    const int across = static_cast<int>(align) % 3, down = static_cast<int>(align) / 3;
    return {(box.x - line.Width) * across / 2, (box.y - _size.y) * down / 2 + top};
}

// Finds the gap between characters that is closest to the point. A point above the text counts for
// the first line, one below it for the last line, and one to the right of the glyphs for the end
// of the line.
uint32_t TextBlock::ByteAt(Vector2 point, Vector2 box, TextAlign align) const {
    const auto next = [&](uint32_t at) { return _shaped->ClusterAt(at + 1, true); };
    for (const Line& line : _lines) {
        const Vector2 start = LineAt(line, box, align);
        if (point.y >= start.y + line.Height && &line != &_lines.back()) continue;
        for (const PlacedRun& placed : line.Runs) {
            const GlyphRun& run = _shaped->_runs[placed.Run];
            float x = start.x + placed.x;
            for (uint32_t i = placed.First; i < placed.Last; ++i) {
                const float advance = AdvanceOf(run.Glyphs[i]);
                const bool fromRight = run.Level & 1;
                // The left half of a glyph means the gap on its left. In text from right to left,
                // that gap comes after the character.
                if (point.x < x + advance / 2) {
                    return fromRight ? next(run.Glyphs[i].At) : run.Glyphs[i].At;
                }
                if (point.x < x + advance) {
                    return fromRight ? run.Glyphs[i].At : next(run.Glyphs[i].At);
                }
                x += advance;
            }
        }
        return line.End;
    }
    return 0;
}

Rect TextBlock::CaretAt(uint32_t byte, Vector2 box, TextAlign align) const {
    for (const Line& line : _lines) {
        // At a wrap, the end of a line and the start of the next are the same byte, and the caret
        // goes to the next line. Before a line break it stays at the end of the line.
        if (byte > line.End || (byte == line.End && &line != &_lines.back() &&
                                _shaped->_text.Plain[line.End] != '\n')) {
            continue;
        }
        const Vector2 start = LineAt(line, box, align);
        float end = 0;
        for (const PlacedRun& placed : line.Runs) {
            const GlyphRun& run = _shaped->_runs[placed.Run];
            float x = placed.x;
            for (uint32_t i = placed.First; i < placed.Last; ++i) {
                const float advance = AdvanceOf(run.Glyphs[i]);
                if (run.Glyphs[i].At == byte) {
                    // The caret stands before the character, which is its right edge in text from
                    // right to left.
                    return {start.x + x + (run.Level & 1 ? advance : 0), start.y, 0, line.Height};
                }
                x += advance;
            }
            // No glyph starts at the end of a line, so the caret goes to the far edge of a run
            // that reaches this byte. This is the left edge if the run goes from right to left.
            if (run.End >= byte) end = run.Level & 1 ? placed.x : x;
        }
        return {start.x + end, start.y, 0, line.Height};
    }
    return {};
}

// Returns a rectangle for each unbroken stretch of glyphs in the range. A line with both
// directions can have several, because neighboring bytes may be displayed apart.
std::vector<Rect> TextBlock::AreasOf(uint32_t begin, uint32_t end, Vector2 box,
                                     TextAlign align) const {
    std::vector<Rect> areas;
    for (const Line& line : _lines) {
        const Vector2 start = LineAt(line, box, align);
        Rect area{start.x, start.y, 0, line.Height};
        // Stores the current stretch, if there is one, and moves the start of the next one behind
        // it. With glyphs of 10, the bytes 1 to 3 of "abcd" give x = 10 and a width of 20.
        const auto finish = [&] {
            if (area.width > 0) areas.push_back(area);
            area.x += std::exchange(area.width, 0);
        };
        for (const PlacedRun& placed : line.Runs) {
            const GlyphRun& run = _shaped->_runs[placed.Run];
            for (uint32_t i = placed.First; i < placed.Last; ++i) {
                const Glyph& glyph = run.Glyphs[i];
                const bool isInside = glyph.At >= begin && glyph.At < end;
                if (!isInside) finish();
                (isInside ? area.width : area.x) += AdvanceOf(glyph);
            }
        }
        finish();
    }
    return areas;
}

// Unlike ByteAt, this returns null for a point beside the glyphs. A run lies in a single span, so
// the extent of the run is enough to decide. The pointer refers to the shaped text and is valid as
// long as that exists.
const TextSpan* TextBlock::SpanAt(Vector2 point, Vector2 box, TextAlign align) const {
    for (const Line& line : _lines) {
        const Vector2 start = LineAt(line, box, align);
        if (point.y < start.y || point.y >= start.y + line.Height) continue;
        for (const PlacedRun& placed : line.Runs) {
            const GlyphRun& run = _shaped->_runs[placed.Run];
            float end = start.x + placed.x;
            for (uint32_t i = placed.First; i < placed.Last; ++i) {
                end += AdvanceOf(run.Glyphs[i]);
            }
            if (point.x >= start.x + placed.x && point.x < end)
                return &_shaped->_text.Spans[run.Span];
        }
    }
    return nullptr;
}

}  // namespace toolkit
