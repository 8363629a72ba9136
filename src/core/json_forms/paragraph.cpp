// The JSON form of text.
#include "core/paragraph.h"
#include "json/engines.h"

namespace quirebox {

EXCHANGE(InlineTabAttr);
EXCHANGE(InlineSegment);
EXCHANGE(InlineText);
EXCHANGE(RunContent);
EXCHANGE(Run);
EXCHANGE(LineSeg);
EXCHANGE(LayoutCache);
EXCHANGE(Paragraph);

}  // namespace quirebox
