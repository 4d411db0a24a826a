/*
 * Edits UTF-8 text with a caret, a selection, the clipboard and an optional placeholder. The
 * selection lies between the byte offsets _anchor and _caret, in either order, and is empty when
 * they are equal. Key and pointer events move these offsets through Select, while typing, pasting
 * and deleting go through Type, which replaces the selection. Draw scrolls to the caret and
 * paints. An empty field puts the placeholder into the same text block, so code that asks the
 * block about positions must first handle an empty value.
 */
#include "toolkit/controls/TextField.h"

#include <algorithm>

#include "base/Text.h"
#include "engine/device/Device.h"
#include "toolkit/core/Attributes.h"
#include "toolkit/core/DrawContext.h"
#include "toolkit/core/Panel.h"
#include "toolkit/look/TextBlock.h"

namespace toolkit {

namespace {

constexpr int KeyBackspace = 8, KeyEnter = 13, KeyEnterPad = 271, KeyDelete = 127, KeyUp = 273,
              KeyDown = 274, KeyRight = 275, KeyLeft = 276, KeyHome = 278, KeyEnd = 279, KeyA = 'a',
              KeyC = 'c', KeyV = 'v', KeyX = 'x';

// Tells whether an offset would split a UTF-8 character, whose further bytes have the form
// 10xxxxxx. In "é", stored as C3 A9, offset 1 does and offset 2, the end, doesn't.
bool InsideCharacter(const std::string& text, size_t at) {
    return at < text.size() && (text[at] & 0xC0) == 0x80;
}

}  // namespace

TextField::TextField() {
    AddClass("ui-text-field");
    // Typed tags must appear as they are and not format the text.
    SetRichText(false);
    SetFocusable(true);
    InlineStyle().SetWhiteSpace(WhiteSpace::Pre);
    InlineStyle().SetOverflow(Overflow::Hidden);
    ShowText();
    On<TextInputEvent>([this](TextInputEvent& input) { Type(input.Text); }).Keep();
    On<KeyDownEvent>([this](KeyDownEvent& key) {
        Press(key.KeyCode, key.Shift, key.Control);
    }).Keep();
    On<FocusInEvent>([this](auto&) {
        engine::Device::Current().AcceptText(true);
        if (_selectOnFocus) SelectAll();
        _caretShown = true;
        _blink = Schedule([this](auto) {
                     _caretShown = !_caretShown;
                     Repaint();
                 })
                     ->StartingIn(500)
                     ->Every(500);
        Repaint();
    }).Keep();
    On<FocusOutEvent>([this](auto&) {
        engine::Device::Current().AcceptText(false);
        if (_blink) _blink->Pause();
        // Drops the selection but keeps the caret where it was.
        _anchor = _caret;
        Repaint();
    }).Keep();
    const auto at = [this](const PointerEvent& event) -> uint32_t {
        // Turns the pointer's position into one within the text, using the scroll distance from
        // the last Draw.
        return ByteAt(event.LocalPosition() - ContentRect().Position() + _scrolled);
    };
    On<PointerDownEvent>([this, at](PointerDownEvent& down) {
        const uint32_t byte = at(down);
        // A press that finds the field without focus starts no selection. The -1 it leaves lets
        // the release select everything if that option is on.
        _pointer = HasFocus() ? down.PointerId : -1;
        if (_pointer >= 0) Select(byte, byte);
    }).Keep();
    On<PointerMoveEvent>([this, at](PointerMoveEvent& move) {
        if (move.PointerId == _pointer) Select(_anchor, at(move));
    }).Keep();
    On<PointerUpEvent>([this](auto&) {
        if (_pointer < 0 && _selectOnUp && HasFocus()) SelectAll();
        _pointer = -1;
    }).Keep();
}

void TextField::SetMultiline(bool multiline) {
    _multiline = multiline;
    EnableClass("ui-text-field--lines", multiline);
    InlineStyle().SetWhiteSpace(multiline ? WhiteSpace::PreWrap : WhiteSpace::Pre);
}

/// Returns the text's alignment. Multiline text always begins at the top.
TextAlign TextField::Align() const {
    const TextAlign align = ResolvedStyle().TextAlign;
    // The remainder keeps the horizontal part and drops the vertical one, for example 7 becomes 1.
    // This relies on the enum listing three alignments per row, the top row first.
    return _multiline ? static_cast<TextAlign>(static_cast<int>(align) % 3) : align;
}

uint32_t TextField::ByteAt(Vector2 point) const {
    if (_value.empty()) return 0;
    const uint32_t at = Block()->ByteAt(point, ContentRect().Size(), Align());
    // After the space at which a line wraps, the caret would be on the next line.
    const bool wraps = at > 0 && _value[at - 1] == ' ' && CaretAt(at).y > point.y;
    // One byte back is a whole character here, since it is a space.
    return wraps ? at - 1 : at;
}

Rect TextField::CaretAt(uint32_t byte) const {
    return Block()->CaretAt(_value.empty() ? 0 : byte, ContentRect().Size(), Align());
}

bool TextField::HasFocus() const { return GetPanel() && GetPanel()->FocusedElement() == this; }

// The length limit, the read-only flag and the removal of line breaks apply to Type alone; code
// can set any text.
void TextField::SetValue(const std::string& value) {
    if (value == _value) return;
    const std::string old = _value;
    SetValueWithoutNotify(value);
    Send(ChangeEvent<std::string>(old, _value));
}

void TextField::SetValueWithoutNotify(const std::string& value) {
    if (value == _value) return;
    _value = value;
    // Moves an offset into the new text and back to the start of a character. A caret at 2 in "ab"
    // moves to 1 when the text becomes "aé", whose last two bytes belong together.
    const auto inside = [&](uint32_t at) {
        at = std::min(at, static_cast<uint32_t>(_value.size()));
        while (InsideCharacter(_value, at)) --at;
        return at;
    };
    _anchor = inside(_anchor);
    _caret = inside(_caret);
    ShowText();
}

void TextField::SetPlaceholder(const std::string& text) {
    _placeholder = text;
    ShowText();
}

void TextField::ShowText() {
    EnableClass("ui-text-field--empty", _value.empty());
    SetText(_value.empty() ? _placeholder : _value);
}

// Limits the offsets to the text but doesn't align them to characters, so callers must pass
// character boundaries.
void TextField::Select(uint32_t from, uint32_t to) {
    _anchor = std::min(from, static_cast<uint32_t>(_value.size()));
    _caret = std::min(to, static_cast<uint32_t>(_value.size()));
    // Shows the caret at once after a move, even if it was in the dark half of its blinking.
    _caretShown = true;
    Repaint();
}

void TextField::Type(std::string text) {
    if (_readOnly) return;
    // Bytes of multi-byte characters are negative where char is signed, and the check for c >= 0
    // keeps them.
    std::erase_if(text, [](char c) { return c >= 0 && c < ' ' && c != '\n'; });
    if (!_multiline) {
        // Trailing line breaks vanish and inner ones become spaces: "a\nb\n" is inserted as "a b".
        // For text of nothing but line breaks, npos + 1 is 0 and everything is erased.
        text.erase(text.find_last_not_of('\n') + 1);
        std::ranges::replace(text, '\n', ' ');
    }
    // std::minmax returns references, so from and to change along with _anchor and _caret. They
    // must not be used after those are assigned below.
    const auto [from, to] = std::minmax(_anchor, _caret);
    std::string value = _value;
    value.erase(from, to - from);
    if (_maxLength >= 0) {
        // Counted after the selection is removed, so that replaced characters make room for new
        // ones. A negative maximum means no limit.
        int room = _maxLength - static_cast<int>(base::CountCharacters(value));
        size_t end = 0;
        // Takes whole characters while there is room. With a maximum of 5 and 3 characters left,
        // "abc" is cut to "ab".
        while (end < text.size() && (room > 0 || InsideCharacter(text, end))) {
            room -= !InsideCharacter(text, end++);
            while (InsideCharacter(text, end)) ++end;
        }
        text.resize(end);
    }
    value.insert(from, text);
    _anchor = _caret = from + static_cast<uint32_t>(text.size());
    const std::string old = std::exchange(_value, value);
    ShowText();
    Repaint();
    // Sent last, so that handlers find the new text and caret. Replacing a selection with the same
    // text sends nothing.
    if (_value != old) Send(ChangeEvent<std::string>(old, _value));
}

void TextField::Paste() { Type(engine::Device::Current().GetClipboard()); }

uint32_t TextField::Step(uint32_t from, int by) const {
    const int64_t to = int64_t{from} + by;
    // At either end the offset stays, so Backspace at the start deletes nothing.
    if (to < 0 || to > static_cast<int64_t>(_value.size())) return from;
    // Asks the shaped text for the cluster at the neighboring byte, so that the caret doesn't stop
    // inside a character. The caller must make sure that the value isn't empty.
    return Block()->Shaped().ClusterAt(static_cast<uint32_t>(to), by > 0);
}

void TextField::Press(int key, bool shift, bool control) {
    // With shift the anchor stays and the selection grows or shrinks; without it both offsets meet
    // at the target.
    const auto go = [&](uint32_t to) { Select(shift ? _anchor : to, to); };
    const auto end = static_cast<uint32_t>(_value.size());
    const Rect caret = _multiline ? CaretAt(_caret) : Rect();
    const auto inLine = [&](float x, float lines) {
        // Aims at the middle of a line. With the caret at y 40 and a height of 20, one line down
        // gives 40 + 20 * 1.5 = 70, the middle of the line from 60 to 80.
        return ByteAt({x, caret.y + caret.height * (0.5f + lines)});
    };
    constexpr float far = 1e6f;
    switch (key) {
        case KeyBackspace:
        case KeyDelete:
            if (_readOnly || _value.empty()) return;
            // Without a selection, the neighboring cluster is selected first, so that Type removes
            // it like any other selection.
            if (_anchor == _caret) _anchor = Step(_caret, key == KeyDelete ? 1 : -1);
            return Type("");
        case KeyLeft:
        case KeyRight: {
            if (_value.empty()) return;
            // In right-to-left text the left key moves forward through the bytes.
            const bool forward = (key == KeyRight) != Block()->Shaped().IsRightToLeft();
            if (shift || _anchor == _caret) return go(Step(_caret, forward ? 1 : -1));
            // Without shift, an arrow key closes a selection at the side it points to instead of
            // moving further.
            return go(forward ? std::max(_anchor, _caret) : std::min(_anchor, _caret));
        }
        case KeyUp:
        case KeyDown:
            if (_multiline) go(inLine(caret.x, key == KeyDown ? 1.f : -1.f));
            return;
        case KeyHome:
            return go(_multiline ? inLine(-far, 0) : 0);
        case KeyEnd:
            return go(_multiline ? inLine(far, 0) : end);
        case KeyEnter:
        case KeyEnterPad:
            if (_multiline && (shift || !_enterSubmits)) return Type("\n");
            return Send(SubmitEvent());
        case KeyA:
            if (control) SelectAll();
            return;
        case KeyC:
        case KeyX: {
            const auto [from, to] = std::minmax(_anchor, _caret);
            if (!control || from == to) return;
            engine::Device::Current().SetClipboard(_value.substr(from, to - from));
            // In a read-only field Type returns at once, so cutting only copies.
            if (key == KeyX) Type("");
            return;
        }
        case KeyV:
            if (control) Paste();
            return;
        default:
            return;
    }
}

void TextField::KeepInView(const Rect& caret, Vector2 text, Vector2 room) {
    const auto keep = [](float& scrolled, float from, float to, float all, float space) {
        // Scrolls just far enough: in a space of 100, a caret from 130 to 132 moves the text by
        // 32. The start of the caret wins if it doesn't fit.
        scrolled = std::min(std::max(scrolled, to - space), from);
        // After a deletion this pulls the text back, so that no gap remains behind its end.
        scrolled = std::clamp(scrolled, 0.f, std::max(0.f, all - space));
    };
    if (!HasFocus()) {
        _scrolled = {};
    } else if (_multiline) {
        keep(_scrolled.y, caret.y, caret.Bottom(), text.y, room.y);
    } else {
        // The 2 is the width at which Draw paints the caret, which needs room behind the last
        // character too.
        keep(_scrolled.x, caret.x, caret.x + 2, text.x + 2, room.x);
    }
}

void TextField::Draw(DrawContext& context) {
    InkStyle ink = ResolvedStyle();
    ink.TextAlign = Align();
    const Rect content = ContentRect();
    const auto block = Block();
    if (_value.empty()) {
        InkStyle faint = ink;
        faint.Color.a *= 0.5f;
        if (!_placeholder.empty()) context.Text(block, content, faint);
    }
    const Rect caret = CaretAt(_caret);
    // Must come before the shift is computed, as it updates _scrolled.
    KeepInView(caret, block->Size(), content.Size());
    const Vector2 shift = content.Position() - _scrolled;
    if (HasFocus() && _anchor != _caret) {
        const auto [first, last] = std::minmax(_anchor, _caret);
        Color color = ink.Color;
        color.a *= 0.3f;
        // Painted before the text, so that the letters stay on top. Each area is cut to the
        // content, since scrolled text may reach beyond it.
        for (Rect area : block->AreasOf(first, last, content.Size(), ink.TextAlign)) {
            area.x += shift.x;
            area.y += shift.y;
            context.Fill(area.Intersect(content), color);
        }
    }
    if (!_value.empty()) {
        context.Text(block, {shift.x, shift.y, content.width, content.height}, ink, content);
    }
    if (HasFocus() && _caretShown && !_readOnly) {
        context.Fill({shift.x + caret.x, shift.y + caret.y, 2, caret.height}, ink.Color);
    }
}

void TextField::DeclareAttributes(Attributes& attributes) const {
    Element::DeclareAttributes(attributes);  // not those of `TextElement`: the text is the value
    attributes.Add("value", &TextField::SetValue);
    attributes.Add("placeholder-text", &TextField::SetPlaceholder);
    attributes.Add("max-length", &TextField::SetMaxLength);
    attributes.Add("multiline", &TextField::SetMultiline);
    attributes.Add("enter-submits", &TextField::SetEnterSubmits);
    attributes.Add("readonly", &TextField::SetReadOnly);
    attributes.Add("select-all-on-focus", &TextField::SetSelectAllOnFocus);
    attributes.Add("select-all-on-mouse-up", &TextField::SetSelectAllOnMouseUp);
}

}  // namespace toolkit
