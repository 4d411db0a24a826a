#pragma once

namespace toolkit {

class Drawing {};

}  // namespace toolkit
