#include "toolkit/look/Image.h"

namespace toolkit {

ImagePtr ImageByKey(std::string key) { return nullptr; }

}  // namespace toolkit
