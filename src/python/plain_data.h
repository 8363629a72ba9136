// Arguments that are whole trees of dicts and lists: a stamp map, a batch of cell edits. Their errors begin with the
// parameter's name, and come after those of all other arguments.
#pragma once

#include "ops/set_cell.h"
#include "ops/stamp.h"
#include "python/arguments.h"

namespace quirebox::python {

void read_plain_data(PyObject* object, ops::JsonText& text);
void read_plain_data(PyObject* object, ops::CellBatch& specs);

/// Puts "parameter: " before the message of the exception that is set.
void name_parameter(std::string_view parameter);

template <class T>
struct PlainData : T {
    PyObject* object = nullptr;

    friend void read(PyObject* object, PlainData& value) { value.object = object; }
    void read_last(std::string_view parameter) try {
        if (object) read_plain_data(object, *this);
    } catch (const Raised&) {
        name_parameter(parameter);
        throw;
    }
};

template <>
struct Holder<ops::JsonText> {
    using type = PlainData<ops::JsonText>;
};
template <>
struct Holder<ops::CellBatch> {
    using type = PlainData<ops::CellBatch>;
};

}  // namespace quirebox::python
