#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptions.h"
#include "ui/foundation/elements/WhileAlive.h"

namespace ui {

enum class ContentState { Ready, Waiting, Empty, Failed };
ENUM_NAMES(ContentState, Ready, Waiting, Empty, Failed)

/// Stands around a list, or whatever else has to be fetched. In its place it shows that it is on
/// its way, that there is nothing, or that it can't be had, with a button that tries again:
///
///     <FetchedContent name="friends" class="flex-grow" empty-text="ID_…" empty-icon="icon-…">
///       <ItemListView name="list"/>
///     </FetchedContent>
///
///     MustQ<FetchedContent>(*this, "friends")
///         .Fetch([&] { return manager.GetFriends(); },
///                [this](const Friends& friends) { return ShowFriends(friends) > 0; });
///
/// Where the content comes by itself, its owner or a binding sets the state.
class FetchedContent : public VisualElementWithSubscriptions {
public:
    FetchedContent();

    /// `fetch` returns a task, and `show` takes its result and tells whether there is anything to
    /// see. Another call takes the place of an earlier one; what is on show stays until its result
    /// is there.
    template <class F, class S>
    void Fetch(F fetch, S show) {
        OnTryAgain = [this, fetch = std::move(fetch), show = std::move(show)] {
            const auto result = fetch();
            Await(result, [result, show] { return show(result.Get()); });
        };
        const auto first = OnTryAgain;
        first();
    }
    /// Without it there is no button.
    std::function<void()> OnTryAgain;

    ContentState State() const { return _state; }
    void SetState(ContentState state);
    /// A text or its id.
    void SetEmptyText(const std::string& text);
    /// The icon's style class.
    void SetEmptyIcon(const std::string& icon);

    Element& ContentContainer() override { return *_content; }
    void DeclareAttributes(toolkit::Attributes& attributes) const override;

private:
    void Await(const base::AnyTask& result, std::function<bool()> show);
    void Update();
    void ShowNotice();

    const toolkit::ElementPtr _content;
    toolkit::ElementPtr _notice;  // once there is something to say
    ContentState _state = ContentState::Ready;
    bool _isFilled = false;  // with what was fetched last
    std::string _emptyText, _emptyIcon;
    std::string _icon;  // the class that the notice's icon has
    toolkit::ItemPtr _patience;
    LatestRequest _result;
};

}  // namespace ui
