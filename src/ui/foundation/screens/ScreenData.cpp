/*
 * Numbers newly constructed screen data from 1 upwards and describes stack entries as text.
 */
#include "ui/foundation/screens/ScreenData.h"

#include <atomic>

namespace ui {

ScreenData::ScreenData()
    : DataInstanceID([] {
          static std::atomic<int> last = 0;
          // Atomic, so data created on different threads gets different numbers.
          return ++last;
      }()) {}

std::string ScreenStackEntry::Describe() const {
    std::string text = "ID: '" + Id + "'";
    if (!Data) return text;
    if (const HeaderDataPtr& header = Data->HeaderData) {
        return text + " D.HD: '" + header->Title + "' (" + header->State + ")";
    }
    // A missing state prints as empty parentheses.
    return text + " D: '" + Data->HeaderTitle + "' (" + Data->HeaderState.value_or("") + ")";
}

}  // namespace ui
