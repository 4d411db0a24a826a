#pragma once

#include "screens/missions/select/Book.h"

namespace ui {

/// A volume of the story: a spine from which its books unfold. A tap only calls `OnVolumeToggled`;
/// the owner decides whether to unfold the books.
class Volume final : public VisualElementWithSubscriptionsOf<VolumeData> {
public:
    Volume();

    std::function<void(const std::string& volumeId)> OnVolumeToggled;
    std::function<void(Book&)> OnBookSelected;

    /// Unfolds the books, one after the other, or folds them up.
    void SetExpanded(bool isExpanded, bool skipAnim = false);

protected:
    void Bind() override;

private:
    void MakeBooks(const VolumeData::BookList& books);
    void Toggle();

    std::vector<Book*> _books;
    bool _isExpanded = false;
    PressHandler _press;
    Animation _animExpand{*this}, _animFlash{*this};
};

}  // namespace ui
