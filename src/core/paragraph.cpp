#include "core/paragraph.h"

namespace quirebox {

template class Box<Control>;
template class Box<Image>;
template class Box<Table>;

}  // namespace quirebox
