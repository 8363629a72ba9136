// The JSON form of tables and images.
#include "core/table.h"
#include "json/engines.h"

namespace quirebox {

EXCHANGE(ObjectPlacement);
EXCHANGE(TableMargin);
EXCHANGE(Caption);
EXCHANGE(Image);
EXCHANGE(TableCell);
EXCHANGE(TableRow);
EXCHANGE(TableLayoutCache);
EXCHANGE(Table);

}  // namespace quirebox
