#include "toolkit/controls/TextField.h"

#include <algorithm>

#include "base/Text.h"
#include "toolkit/core/Attributes.h"
#include "toolkit/core/Panel.h"
#include "toolkit/look/DrawContext.h"
#include "toolkit/look/TextBlock.h"

namespace toolkit {

namespace {

constexpr int KeyBackspace = 8, KeyEnter = 13, KeyEnterPad = 271, KeyDelete = 127, KeyRight = 275,
              KeyLeft = 276, KeyHome = 278, KeyEnd = 279, KeyA = 'a';

bool InsideCharacter(const std::string& text, size_t at) {
    return at < text.size() && (text[at] & 0xC0) == 0x80;
}

}  // namespace

TextField::TextField() {
    AddClass("ui-text-field");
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
        if (_blink) _blink->Pause();
        _anchor = _caret;
        Repaint();
    }).Keep();
    const auto at = [this](const PointerEvent& event) -> uint32_t {
        if (_value.empty()) return 0;
        const Rect content = ContentRect();
        const Vector2 point = event.LocalPosition() - content.Position() + Vector2{_scrolled, 0};
        return Block()->ByteAt(point, content.Size(), ResolvedStyle().TextAlign);
    };
    On<PointerDownEvent>([this, at](PointerDownEvent& down) {
        const uint32_t byte = at(down);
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

bool TextField::HasFocus() const { return GetPanel() && GetPanel()->FocusedElement() == this; }

void TextField::SetValue(const std::string& value) {
    if (value == _value) return;
    const std::string old = _value;
    SetValueWithoutNotify(value);
    Send(ChangeEvent<std::string>(old, _value));
}

void TextField::SetValueWithoutNotify(const std::string& value) {
    if (value == _value) return;
    _value = value;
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

void TextField::Select(uint32_t from, uint32_t to) {
    _anchor = std::min(from, static_cast<uint32_t>(_value.size()));
    _caret = std::min(to, static_cast<uint32_t>(_value.size()));
    _caretShown = true;
    Repaint();
}

std::string TextField::SelectedText() const {
    const auto [from, to] = std::minmax(_anchor, _caret);
    return _value.substr(from, to - from);
}

void TextField::Type(std::string text) {
    if (_readOnly) return;
    std::erase_if(text, [](char c) { return c >= 0 && c < ' '; });
    const auto [from, to] = std::minmax(_anchor, _caret);
    std::string value = _value;
    value.erase(from, to - from);
    if (_maxLength >= 0) {
        int room = _maxLength - static_cast<int>(base::CountCharacters(value));
        size_t end = 0;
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
    if (_value != old) Send(ChangeEvent<std::string>(old, _value));
}

uint32_t TextField::Step(uint32_t from, int by) const {
    const int64_t to = int64_t{from} + by;
    if (to < 0 || to > static_cast<int64_t>(_value.size())) return from;
    return Block()->Shaped().ClusterAt(static_cast<uint32_t>(to), by > 0);
}

void TextField::Press(int key, bool shift, bool control) {
    const auto go = [&](uint32_t to) { Select(shift ? _anchor : to, to); };
    const auto end = static_cast<uint32_t>(_value.size());
    switch (key) {
        case KeyBackspace:
        case KeyDelete:
            if (_readOnly || _value.empty()) return;
            if (_anchor == _caret) _anchor = Step(_caret, key == KeyDelete ? 1 : -1);
            return Type("");
        case KeyLeft:
        case KeyRight:
            if (!_value.empty()) go(Step(_caret, key == KeyRight ? 1 : -1));
            return;
        case KeyHome:
            return go(0);
        case KeyEnd:
            return go(end);
        case KeyEnter:
        case KeyEnterPad:
            return Send(SubmitEvent());
        case KeyA:
            if (control) SelectAll();
            return;
        default:
            return;
    }
}

void TextField::Draw(DrawContext& context) {
    const InkStyle& ink = ResolvedStyle();
    const Rect content = ContentRect();
    const auto block = Block();
    if (_value.empty()) {
        InkStyle faint = ink;
        faint.Color.a *= 0.5f;
        if (!_placeholder.empty()) context.Text(block, content, faint);
    }
    const bool focused = HasFocus();
    const auto place = [&](uint32_t byte) {
        if (_value.empty()) byte = 0;
        return block->CaretAt(byte, content.Size(), ink.TextAlign);
    };
    const Rect caret = place(_caret);
    // The caret stays in view.
    _scrolled = std::clamp(_scrolled, caret.x - content.width + 2, std::max(0.f, caret.x));
    if (!focused || block->Size().x <= content.width) _scrolled = 0;
    const Vector2 shift{content.x - _scrolled, content.y};
    if (focused && _anchor != _caret) {
        const Rect other = place(_anchor);
        const float from = std::min(caret.x, other.x), to = std::max(caret.x, other.x);
        Color color = ink.Color;
        color.a *= 0.3f;
        const Rect selected{shift.x + from, shift.y + caret.y, to - from, caret.height};
        context.Fill(selected.Intersect(content), color);
    }
    if (!_value.empty()) {
        context.Text(block, {shift.x, shift.y, content.width, content.height}, ink);
    }
    if (focused && _caretShown && !_readOnly) {
        context.Fill({shift.x + caret.x, shift.y + caret.y, 2, caret.height}, ink.Color);
    }
}

void TextField::DeclareAttributes(Attributes& attributes) const {
    Element::DeclareAttributes(attributes);  // its text is its value
    attributes.Add("value", &TextField::SetValue);
    attributes.Add("placeholder-text", &TextField::SetPlaceholder);
    attributes.Add("max-length", &TextField::SetMaxLength);
    attributes.Add("readonly", &TextField::SetReadOnly);
    attributes.Add("select-all-on-focus", &TextField::SetSelectAllOnFocus);
    attributes.Add("select-all-on-mouse-up", &TextField::SetSelectAllOnMouseUp);
}

}  // namespace toolkit
