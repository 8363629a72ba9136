// The JSON form of documents and sections.
#include "core/document.h"
#include "json/engines.h"

namespace quirebox {

EXCHANGE(PageSettings);
EXCHANGE(ColumnDef);
EXCHANGE(ColumnLine);
EXCHANGE(ColumnSettings);
EXCHANGE(HeaderFooter);
EXCHANGE(MasterPage);
EXCHANGE(PageNumber);
EXCHANGE(BeginNum);
EXCHANGE(Visibility);
EXCHANGE(LineNumberShape);
EXCHANGE(PageBorderFillEntry);
EXCHANGE(Section);
EXCHANGE(Metadata);
EXCHANGE(Document);

}  // namespace quirebox
