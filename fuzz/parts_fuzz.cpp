// The XML parts of a package, one behind the other with form feeds between them.
#include <vector>

#include "foundation/text.h"
#include "harness.h"
#include "zip/write.h"

void quirebox::fuzz::try_input(std::string_view input) {
    std::vector<NewEntry> entries{{"mimetype", "application/hwp+zip", false}};
    for (const char* name : {"Contents/section0.xml", "Contents/header.xml", "Contents/content.hpf", "Chart/chart1.xml",
                             "Contents/masterpage0.xml"})
        if (const std::string_view part = take_until('\f', input); !part.empty())
            entries.push_back({name, part, false});
    try_package(ops::Bytes(write_archive(entries)));
}
