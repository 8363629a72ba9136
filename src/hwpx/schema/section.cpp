#include "hwpx/schema/section.h"

#include "hwpx/schema/controls.h"
#include "hwpx/schema/section_properties.h"
#include "hwpx/schema/shapes.h"
#include "hwpx/schema/table.h"

namespace quirebox {

template const FieldList& field_list<HxSection>();
template const FieldList& field_list<HxSubList>();
template const FieldList& field_list<HxParagraph>();
template const FieldList& field_list<HxRun>();

}  // namespace quirebox
