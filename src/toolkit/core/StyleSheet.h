#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Ease.h"
#include "toolkit/core/Element.h"

namespace toolkit {

/// The part of a selector between two spaces or '>': `ui|Label.title#name:hover`.
struct Compound {
    Atom Type, Name;
    std::vector<Atom> Classes;
    uint8_t States = 0;
    bool IsParent = false;  // matches only the direct parent, not any ancestor
};

/// Animates a property when a style sheet changes its value: `transition: opacity 0.3s OutCirc
/// 0.1s`.
struct Transition {
    StyleProperty Property = StyleProperty::Count;  // `Count` means all properties
    float Duration = 0, Delay = 0;                  // seconds
    engine::Ease Ease = engine::Ease::OutQuad;
};

struct StyleRule {
    std::vector<Compound> Selector;  // from right to left
    uint32_t Specificity = 0;
    std::shared_ptr<const std::vector<Declaration>> Declarations;
    std::shared_ptr<const CustomStyles> Custom;
    std::shared_ptr<const std::vector<Transition>> Transitions;
};

/// The values that replace `var(--name)`, by name.
using StyleTokens = std::map<std::string, std::string, std::less<>>;

/// A style sheet: a text file with rules like those of CSS. Supports the properties listed in
/// `StyleProperties.h`, shorthands for their sides, and custom "--name" properties. Selectors may
/// contain types (`PauseMenu`, or `ui|Label` for the toolkit's own), `.class`, `#name`,
/// descendants, children (`>`), commas, and :hover :active :focus :disabled :checked. A rule for
/// `:root` doesn't style any element: its "--name" properties are tokens for the rest of the sheet.
class StyleSheet {
public:
    /// Invalid rules and declarations are reported with `document` and the line, and skipped.
    static StyleSheetPtr Parse(std::string_view text, std::string_view document,
                               StyleTokens tokens = {});

    const std::vector<StyleRule>& Rules() const { return _rules; }
    const std::string& Document() const { return _document; }
    /// The tokens passed to `Parse` and those that the sheet defines.
    const StyleTokens& Tokens() const { return _tokens; }

private:
    friend class StyleParser;

    std::string _document;
    StyleTokens _tokens;
    std::vector<StyleRule> _rules;
};

/// Appends the declarations for "name: value" to `into`. Returns false if it isn't valid.
bool ParseStyle(std::string_view name, std::string_view value, std::vector<Declaration>& into);
/// Appends the declarations for "name: value; name: value" to `into`. If any are invalid, reports
/// them and returns false.
bool ParseInlineStyle(std::string_view text, std::vector<Declaration>& into);

}  // namespace toolkit
