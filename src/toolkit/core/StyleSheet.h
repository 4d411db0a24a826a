#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Ease.h"
#include "toolkit/core/Element.h"

namespace toolkit {

/// What stands between two blanks or '>' of a selector: `ui|Label.title#name:hover`.
struct Compound {
    Atom Type, Name;
    std::vector<Atom> Classes;
    uint8_t States = 0;
    bool IsParent = false;  // of the compound to its right, not just any ancestor
};

/// How a change that a sheet makes to a property comes about: `transition: opacity 0.3s OutCirc
/// 0.1s`.
struct Transition {
    StyleProperty Property = StyleProperty::Count;  // stands for all of them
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

/// What `var(--name)` stands for, by name.
using StyleTokens = std::map<std::string, std::string, std::less<>>;

/// A style sheet: a text file of rules like those of the web, with the properties that
/// `StyleProperties.h` lists, shorthands for their sides, and "--name" for properties of one's own.
/// Selectors know types (`PauseMenu`, the toolkit's own as `ui|Label`), `.class`, `#name`,
/// descendants, children (`>`), commas, and :hover :active :focus :disabled :checked. A rule for
/// `:root` styles nothing: its "--name"s are the tokens of what follows.
class StyleSheet {
public:
    /// A faulty rule or declaration is reported with `document` and its line, and left out.
    static StyleSheetPtr Parse(std::string_view text, std::string_view document,
                               StyleTokens tokens = {});

    const std::vector<StyleRule>& Rules() const { return _rules; }
    const std::string& Document() const { return _document; }
    /// The tokens that the sheet was given and its own.
    const StyleTokens& Tokens() const { return _tokens; }

private:
    friend class StyleParser;

    std::string _document;
    StyleTokens _tokens;
    std::vector<StyleRule> _rules;
};

/// The declarations that "name: value" stands for, appended to `into`; false when it isn't one.
bool ParseStyle(std::string_view name, std::string_view value, std::vector<Declaration>& into);
/// "name: value; name: value", appended to `into`. What is none is reported, and gives false.
bool ParseInlineStyle(std::string_view text, std::vector<Declaration>& into);

}  // namespace toolkit
