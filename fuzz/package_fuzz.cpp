// The bytes of a package. Checksums keep most changes from the parts: this one is about the archive.
#include "harness.h"
#include "zip/error.h"
#include "zip/write.h"

void quirebox::fuzz::try_input(std::string_view input) {
    accepts<ZipError>([&] {
        Archive archive(input);
        const std::string copy = replace_entries(archive, {});
        require(accepts<ZipError>([&] { Archive{copy}; }), "a copy can be opened");
        Archive reopened(copy);
        require(reopened.names() == archive.names(), "a copy has the same entries");
        for (const std::string& name : archive.names()) {
            const std::string content = archive.read(name);
            std::string copied;
            require(accepts<ZipError>([&] { copied = reopened.read(name); }) && copied == content, "and contents");
        }
    });
    try_package(ops::Bytes(input));
}
