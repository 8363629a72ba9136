// What the fuzz targets share. A target is a file NAME_fuzz.cpp that defines try_input; its seeds are what the function
// NAME_seeds of seeds.py yields.
#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "ops/error.h"
#include "ops/operation.h"

namespace quirebox::fuzz {

/// Any exception that leaves it is a finding.
void try_input(std::string_view input);

/// Whether `work` came to its end. It may refuse its input, as operations do.
template <class Refusal = ops::OpsError>
bool accepts(auto work) try {
    work();
    return true;
} catch (const Refusal&) {
    return false;
}

/// A finding unless it holds.
void require(bool holds, const char* what);

/// Gives the package that `operation` makes, which must be readable; nothing if it refuses.
std::string try_writing(const std::function<ops::Output()>& operation);

/// Asks all that can be asked about a package. If it can be read, it is written anew, and both are edited.
void try_package(ops::Bytes package);

/// All edits for each input would be slow, so any number chooses one.
void try_an_edit(ops::Bytes package, std::size_t choice);

}  // namespace quirebox::fuzz
