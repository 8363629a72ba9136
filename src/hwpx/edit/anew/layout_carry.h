// Writes an edited document anew, and gives the paragraphs that the edit left alone the saved lines of the input.
#pragma once

#include "hwpx/edit/admission.h"
#include "hwpx/writer/encode.h"

namespace quirebox {

/// The document of `package.input` is the edited one. A section whose number of paragraphs changed stays without saved
/// lines. Throws HwpxError.
HwpxEncoded encode_with_carried_layout(const AdmittedPackage& package);

}  // namespace quirebox
