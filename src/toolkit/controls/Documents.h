#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

#include "toolkit/core/Element.h"
#include "toolkit/core/StyleSheet.h"

namespace toolkit {

class Documents;

/// The element classes that can be used in markup, by tag. Each module registers its own.
class ElementRegistry {
public:
    /// Registers the toolkit's own elements.
    ElementRegistry();

    template <class T>
    void Add() {
        Add(TagOf<T>(), [] { return std::make_shared<T>(); });
    }
    template <class T, class... More>
    requires(sizeof...(More) > 0) void Add() {
        Add<T>();
        Add<More...>();
    }
    /// Registering two classes with the same tag is a programming error.
    void Add(Atom tag, std::function<ElementPtr()> make);

    /// Registers a kind of binding. In markup, bindings are written inside the element that they
    /// bind.
    template <class T>
    void AddBinding() {
        AddBinding(TagOf<T>(), [] { return std::make_shared<T>(); });
    }
    void AddBinding(Atom tag, std::function<BindingPtr()> make) {
        _bindings[tag] = std::move(make);
    }

    /// Returns null if there is no such class.
    ElementPtr Make(Atom tag) const;
    BindingPtr MakeBinding(Atom tag) const;
    bool IsBinding(Atom tag) const { return _bindings.contains(tag); }
    std::vector<Atom> Tags() const;

private:
    std::unordered_map<Atom, std::function<ElementPtr()>> _elements;
    std::unordered_map<Atom, std::function<BindingPtr()>> _bindings;
};

/// The root of an instantiated layout document. Contains the document's elements and applies its
/// style sheets to them. Pointer events pass through it.
class TemplateInstance : public Element {
public:
    TemplateInstance() { SetPicking(toolkit::Picking::Ignore); }
};

/// A layout document, which is parsed once and can be instantiated any number of times:
///
///     <ui:Document>
///       <ui:Style src="base"/>
///       <ui:Template name="Icon" src="IconButton"/>
///       <PauseMenu class="layer">
///         <ui:Instance template="Icon" name="button-pause"/>
///         <ui:Label name="title"><ui:Bind property="text" path="Title"/></ui:Label>
///       </PauseMenu>
///     </ui:Document>
///
/// To set an attribute to a document, write the name of the document's `ui:Template`. Attributes
/// that a `ui:Instance` itself doesn't have are set on the document's outermost element, if there
/// is only one. Errors are reported with the document and the line. Unknown elements are replaced
/// with a placeholder.
class Template {
public:
    std::shared_ptr<TemplateInstance> Instantiate() const;

    const std::string& Document() const { return _document; }
    const std::vector<StyleSheetPtr>& StyleSheets() const { return _sheets; }

private:
    friend class Documents;
    friend class MarkupReader;

    using NamedTexts = std::vector<std::pair<Atom, std::string>>;
    struct Node {
        Atom Tag;
        int Line = 0;
        NamedTexts Attributes;
        std::vector<Node> Children;
        TemplatePtr Instance;  // the document of a `ui:Instance`
    };

    ElementPtr Make(const Node& node) const;
    void SetAttributes(Element& element, const Node& node, const NamedTexts& texts) const;
    void Bind(Element& element, const Node& node) const;
    void Complain(const Node& node, const std::string& what) const;

    const ElementRegistry* _registry = nullptr;
    std::string _document;
    std::vector<StyleSheetPtr> _sheets;
    std::vector<Node> _roots;
    std::unordered_map<std::string, TemplatePtr> _templates;  // by their names in this document
};

/// Loads and caches the program's layout documents and style sheets by key. Main thread only.
class Documents {
public:
    /// Returns the text of "KEY.xml" or "KEY.css", or no value if the file doesn't exist.
    using Reader = std::function<std::optional<std::string>(const std::string& file)>;
    explicit Documents(Reader read) : _read(std::move(read)) {}
    Documents(const Documents&) = delete;
    Documents& operator=(const Documents&) = delete;

    ElementRegistry& Registry() { return _registry; }

    /// Returns null if the document doesn't exist. Documents stay cached while they are in use.
    TemplatePtr Layout(const std::string& key);
    /// Creates the document's elements. Returns null if the document doesn't exist.
    ElementPtr Instantiate(const std::string& key) {
        const TemplatePtr layout = Layout(key);
        return layout ? layout->Instantiate() : nullptr;
    }
    /// Returns null if the sheet doesn't exist. Tokens defined in the sheet "tokens" are available
    /// in all others.
    StyleSheetPtr Sheet(const std::string& key);
    /// Parses a document that has no file. `document` is its name in error messages.
    TemplatePtr Parse(const std::string& text, const std::string& document);

    /// Reads documents and style sheets from a folder and its subfolders. File names must be
    /// unique.
    static Reader ReadFolder(const std::string& folder);

private:
    friend class MarkupReader;

    Reader _read;
    ElementRegistry _registry;
    std::unordered_map<std::string, std::weak_ptr<const Template>> _layouts;
    std::unordered_map<std::string, std::weak_ptr<const StyleSheet>> _sheets;
    std::optional<StyleTokens> _tokens;  // loaded with the first sheet
    std::vector<std::string> _reading;   // being parsed now; detects circular includes
};

}  // namespace toolkit
