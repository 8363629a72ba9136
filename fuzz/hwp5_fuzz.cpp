// The bytes of a HWP 5.0 file. Deflate keeps most changes from its records, so any other input stands for these: as a
// section and as the styles.
#include "../tests/hwp5_files.h"
#include "harness.h"
#include "ops/convert_hwp5.h"
#include "ops/validate.h"

void quirebox::fuzz::try_input(std::string_view input) {
    std::string file(input);
    if (!input.starts_with(hwp5::CompoundFile::signature))
        file = hwp5::hwp5_file({}, {}, {{"DocInfo", file}, {"BodyText/Section0", file}});
    std::string package;
    if (accepts([&] { package = ops::convert_hwp5(ops::Bytes(file), true).file; }))
        require(accepts([&] { ops::validate(ops::Bytes(package)); }), "a converted package can be read");
}
