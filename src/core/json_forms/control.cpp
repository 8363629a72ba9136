/*
 * The JSON form of controls, dutmal and memo metadata, and reference targets.
 */
#include "core/control.h"
#include "json/engines.h"

namespace quirebox {

EXCHANGE(Control);
EXCHANGE(DutmalMetadata);
EXCHANGE(MemoMetadata);
EXCHANGE(RefTarget);

}  // namespace quirebox
