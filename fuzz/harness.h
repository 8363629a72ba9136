// What the fuzz targets share. A target is a file NAME_fuzz.cpp that defines try_input; its seeds are what the function
// NAME_seeds of seeds.py yields.
#pragma once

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

/// Asks all that can be asked about a package. If it can be read, it is written anew and read back.
void try_package(ops::Bytes package);

/// If a package can be made from the JSON tree, it must be readable.
void try_tree(std::string_view tree);

}  // namespace quirebox::fuzz
