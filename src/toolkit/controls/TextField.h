#pragma once

#include "toolkit/controls/Label.h"

namespace toolkit {

/// One line of text that the player types, or several. It sends a `ChangeEvent<std::string>` when
/// the text becomes a different one, and a `SubmitEvent` for the enter key.
class TextField : public TextElement {
public:
    TextField();

    const std::string& Value() const { return _value; }
    void SetValue(const std::string& value);
    void SetValueWithoutNotify(const std::string& value);
    const std::string& Placeholder() const { return _placeholder; }
    void SetPlaceholder(const std::string& text);
    /// In characters; -1 for no limit. It holds for what is typed.
    int MaxLength() const { return _maxLength; }
    void SetMaxLength(int characters) { _maxLength = characters; }
    bool IsReadOnly() const { return _readOnly; }
    void SetReadOnly(bool readOnly) { _readOnly = readOnly; }
    /// Lines wrap, the enter key begins a new one, and the field grows with them as far as its
    /// style allows. What has no room scrolls with the caret.
    void SetMultiline(bool multiline);
    /// The enter key submits several lines, too; with shift it begins a new one.
    void SetEnterSubmits(bool submits) { _enterSubmits = submits; }
    void SetSelectAllOnFocus(bool select) { _selectOnFocus = select; }
    void SetSelectAllOnMouseUp(bool select) { _selectOnUp = select; }

    void SelectAll() { Select(0, static_cast<uint32_t>(_value.size())); }
    /// Bytes of the value; the caret stands at `to`.
    void Select(uint32_t from, uint32_t to);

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
    uint32_t _anchor = 0, _caret = 0;  // the selection lies between them
    Vector2 _scrolled;                 // a long text moves with the caret
    int _pointer = -1;
    bool _caretShown = true;
    ItemPtr _blink;
};

}  // namespace toolkit
