// The streams of a HWP 5.0 file, not compressed, one behind the other with four form feeds between them.
#include "../tests/hwp5_files.h"
#include "harness.h"
#include "ops/convert_hwp5.h"

void quirebox::fuzz::try_input(std::string_view input) {
    constexpr std::string_view divider = "\f\f\f\f";
    hwp5::Streams streams{{"BinData/BIN0001.png", "picture"}};
    for (const char* path : {"BodyText/Section0", "DocInfo", "\5HwpSummaryInformation"}) {
        const std::string& stream = streams[path] = input.substr(0, input.find(divider));
        input.remove_prefix(std::min(input.size(), stream.size() + divider.size()));
    }
    const std::string file = hwp5::hwp5_file({}, {}, streams);
    try_writing([&] { return ops::convert_hwp5(ops::Bytes(file), true); });
}
