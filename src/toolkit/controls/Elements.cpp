#include "toolkit/controls/Label.h"
#include "toolkit/look/Documents.h"

namespace toolkit {

// The toolkit's own elements, all there are in markup.
ElementRegistry::ElementRegistry() { Add<Element, Label>(); }

}  // namespace toolkit
