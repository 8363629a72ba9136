/*
 * Holds the one compiled copy of what section.h declares as extern template: four field lists and
 * the Box types for run contents. The includes supply the complete types that these instantiations
 * need. A declaration there without its partner here leaves users with a link error.
 */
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
template class Box<HxSecPr>;
template class Box<HxTable>;
template class Box<HxPic>;
template class Box<HxCtrl>;
template class Box<HxRect>;
template class Box<HxLine>;
template class Box<HxEllipse>;
template class Box<HxPolygon>;
template class Box<HxCurve>;
template class Box<HxConnectLine>;
template class Box<HxEquation>;
template class Box<HxRunSwitch>;
template class Box<HxContainer>;
template class Box<HxTextArt>;
template class Box<HxDutmal>;
template class Box<HxCompose>;

}  // namespace quirebox
