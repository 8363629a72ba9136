/*
 * Applies EXCHANGE to ParagraphAt, which reports hold as a field.
 */
#include "ops/place.h"

#include "json/engines.h"

namespace quirebox::ops {

EXCHANGE(ParagraphAt);

}  // namespace quirebox::ops
