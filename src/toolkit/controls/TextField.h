#pragma once

#include "toolkit/controls/Label.h"

namespace toolkit {

/// A text input with one or more lines. Sends a `ChangeEvent<std::string>` when the text changes,
/// and a `SubmitEvent` when the enter key is pressed.
class TextField : public TextElement {
public:
    TextField();

    const std::string& Value() const { return _value; }
    void SetValue(const std::string& value);
    void SetValueWithoutNotify(const std::string& value);
    const std::string& Placeholder() const { return _placeholder; }
    void SetPlaceholder(const std::string& text);
    /// The maximum number of characters, or -1 for no limit. Only applies to typed text.
    int MaxLength() const { return _maxLength; }
    void SetMaxLength(int characters) { _maxLength = characters; }
    bool IsReadOnly() const { return _readOnly; }
    void SetReadOnly(bool readOnly) { _readOnly = readOnly; }
    /// If set, lines wrap, the enter key starts a new line, and the field grows with its text as
    /// far as its style allows. Longer texts scroll with the caret.
    void SetMultiline(bool multiline);
    /// If set, the enter key submits multiline fields, too, and shift+enter starts a new line.
    void SetEnterSubmits(bool submits) { _enterSubmits = submits; }
    void SetSelectAllOnFocus(bool select) { _selectOnFocus = select; }
    void SetSelectAllOnMouseUp(bool select) { _selectOnUp = select; }

    void SelectAll() { Select(0, static_cast<uint32_t>(_value.size())); }
    /// Selects a range of bytes of the value. The caret is placed at `to`.
    void Select(uint32_t from, uint32_t to);
    /// Replaces the selection with the text in the clipboard.
    void Paste();

    void DeclareAttributes(Attributes& attributes) const override;

protected:
    void Draw(DrawContext& context) override;

private:
    void Type(std::string text);
    void Press(int key, bool shift, bool control);
    uint32_t Step(uint32_t from, int by) const;
    void ShowText();
    bool HasFocus() const;
    TextAlign Align() const;
    uint32_t ByteAt(Vector2 point) const;
    Rect CaretAt(uint32_t byte) const;
    void KeepInView(const Rect& caret, Vector2 text, Vector2 room);

    std::string _value, _placeholder;
    int _maxLength = -1;
    bool _multiline = false, _enterSubmits = false;
    bool _readOnly = false, _selectOnFocus = true, _selectOnUp = true;
    uint32_t _anchor = 0, _caret = 0;  // the ends of the selection
    Vector2 _scrolled;                 // keeps the caret of a long text in view
    int _pointer = -1;
    bool _caretShown = true;
    ItemPtr _blink;
};

}  // namespace toolkit
