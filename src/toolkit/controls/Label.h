#pragma once

#include <memory>
#include <string>

#include "toolkit/core/Element.h"

namespace toolkit {

class ShapedText;
class TextBlock;

/// The base class of elements with a text, such as labels and buttons. The text wraps at the width
/// that the layout assigns to the element. By default, the element is as large as its text.
class TextElement : public Element {
public:
    TextElement() { MeasuresItself(); }

    const std::string& Text() const { return _text; }
    virtual void SetText(const std::string& text);
    /// Whether `<b>`, `<u>`, `<color=…>`, `<line-height=…>` and `<link=…>` are interpreted as tags.
    /// The default is true.
    bool IsRichText() const { return _rich; }
    void SetRichText(bool rich);

    void DeclareAttributes(Attributes& attributes) const override;

protected:
    Vector2 Measure(Vector2 available) override;
    float LeastWidth() override;
    void Draw(DrawContext& context) override;
    /// Returns the text in its current layout.
    std::shared_ptr<const TextBlock> Block() const;

private:
    const std::shared_ptr<const ShapedText>& Shaped() const;

    std::string _text;
    bool _rich = true;
    mutable std::shared_ptr<const ShapedText> _shaped;
    using Shaping = std::tuple<Atom, FontWeight, FontStyle, TextTransform>;
    mutable Shaping _shapedWith;
};

/// Shows a text. Tapping a link in it sends a `LinkUpEvent`.
class Label : public TextElement {
public:
    Label() = default;
    explicit Label(const std::string& text) { SetText(text); }

    void SetText(const std::string& text) override;

private:
    bool _followsLinks = false;
};

/// Creates the element that replaces an unknown element of a document.
ElementPtr MakePlaceholder(const std::string& what);

}  // namespace toolkit
