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

/// The classes that markup can name, by tag. Each room's table of elements adds its own.
class ElementRegistry {
public:
    /// The toolkit's own elements are in it.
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
    /// Two classes of one name are a programming error.
    void Add(Atom tag, std::function<ElementPtr()> make);

    /// A kind of binding, written inside the element that it binds.
    template <class T>
    void AddBinding() {
        AddBinding(TagOf<T>(), [] { return std::make_shared<T>(); });
    }
    void AddBinding(Atom tag, std::function<BindingPtr()> make) {
        _bindings[tag] = std::move(make);
    }

    /// None when there is no such class.
    ElementPtr Make(Atom tag) const;
    BindingPtr MakeBinding(Atom tag) const;
    bool IsBinding(Atom tag) const { return _bindings.contains(tag); }
    std::vector<Atom> Tags() const;

private:
    std::unordered_map<Atom, std::function<ElementPtr()>> _elements;
    std::unordered_map<Atom, std::function<BindingPtr()>> _bindings;
};

/// An instance of a layout document: it holds the document's elements, and its style sheets act on
/// them. Pointers go through it.
class TemplateInstance : public Element {
public:
    TemplateInstance() { SetPicking(toolkit::Picking::Ignore); }
};

/// A layout document, read once and instantiated any number of times:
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
/// An attribute that takes a document is given the name of its `ui:Template`. What an instance has
/// no attribute for is said to the one element that its document holds. A fault is reported
/// with the document and line. An unknown element is shown as a placeholder.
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
        TemplatePtr Instance;  // of `ui:Instance`
    };

    ElementPtr Make(const Node& node) const;
    void SetAttributes(Element& element, const Node& node, const NamedTexts& texts) const;
    void Bind(Element& element, const Node& node) const;
    void Complain(const Node& node, const std::string& what) const;

    const ElementRegistry* _registry = nullptr;
    std::string _document;
    std::vector<StyleSheetPtr> _sheets;
    std::vector<Node> _roots;
    std::unordered_map<std::string, TemplatePtr> _templates;  // by their names in the document
};

/// The layout documents and style sheets of the program, by key. Main thread.
class Documents {
public:
    /// Gives the text of "KEY.xml" or "KEY.css"; none when there is no such file.
    using Reader = std::function<std::optional<std::string>(const std::string& file)>;
    explicit Documents(Reader read) : _read(std::move(read)) {}
    Documents(const Documents&) = delete;
    Documents& operator=(const Documents&) = delete;

    ElementRegistry& Registry() { return _registry; }

    /// None when there is no such document. Kept for as long as somebody uses it.
    TemplatePtr Layout(const std::string& key);
    /// A new copy of its elements; null when there is no such document.
    ElementPtr Instantiate(const std::string& key) {
        const TemplatePtr layout = Layout(key);
        return layout ? layout->Instantiate() : nullptr;
    }
    /// The sheet "tokens" gives all others their tokens.
    StyleSheetPtr Sheet(const std::string& key);
    /// A document that has no file.
    TemplatePtr Parse(const std::string& text, const std::string& document);

    /// Reads the documents and sheets of a folder and the folders in it. No two may have the same
    /// name.
    static Reader ReadFolder(const std::string& folder);

private:
    friend class MarkupReader;

    Reader _read;
    ElementRegistry _registry;
    std::unordered_map<std::string, std::weak_ptr<const Template>> _layouts;
    std::unordered_map<std::string, std::weak_ptr<const StyleSheet>> _sheets;
    std::optional<StyleTokens> _tokens;  // read with the first sheet
    std::vector<std::string> _reading;   // documents that include each other would never end
};

}  // namespace toolkit
