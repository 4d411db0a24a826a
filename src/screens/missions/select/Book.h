#pragma once

#include "screens/missions/select/VolumeData.h"
#include "ui/foundation/elements/VisualElementWithSubscriptionsOf.h"
#include "ui/widgets/base/PressHandler.h"

namespace ui {

/// Shows how many missions of a book the player has completed, in "progress-text" and in the bar's
/// "fill".
class BookProgressBar final : public VisualElementWithSubscriptions {
public:
    void SetData(int total, int completed);
};

/// A book of the story, drawn as a comic with cover, title and progress, or the reason why it is
/// locked.
class Book final : public VisualElementWithSubscriptionsOf<BookData> {
public:
    Book();

    std::function<void(Book&)> OnSelected;

protected:
    void Bind() override;

private:
    PressHandler _press;
};

}  // namespace ui
