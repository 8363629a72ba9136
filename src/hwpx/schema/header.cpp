/*
 * Compiles the two field lists that header.h declares as extern.
 */
#include "hwpx/schema/header.h"

namespace quirebox {

template const FieldList& field_list<HxHead>();
template const FieldList& field_list<HxRefList>();

}  // namespace quirebox
