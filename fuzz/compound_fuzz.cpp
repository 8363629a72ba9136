// The bytes of a HWP 5.0 file. Deflate keeps most changes from its records: this one is about the compound file.
#include "../tests/hwp5_files.h"
#include "harness.h"
#include "ops/convert_hwp5.h"

void quirebox::fuzz::try_input(std::string_view input) {
    accepts<hwp5::CompoundFileError>([&] {
        hwp5::CompoundFile file(input);
        std::size_t total = 0;
        for (const char* storage : {"/BodyText", "/BinData"})
            for (const auto* stream : file.streams_in(storage)) {
                const std::string content = file.read(*stream);
                require(content.size() == stream->size, "a stream is read whole");
                require((total += content.size()) <= input.size(), "the streams are no larger than their file");
            }
    });
    try_writing([&] { return ops::convert_hwp5(ops::Bytes(input), true); });
}
