// Documents saved by the word processor. They lie in and below the folder that QUIREBOX_SAMPLES names.
#pragma once

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <string>
#include <vector>

namespace quirebox {

struct Sample {
    std::string name;
    std::string bytes;
};

/// Those with a name that ends like this, in the order of their names; none without the folder.
inline std::vector<Sample> samples(const char* extension = ".hwpx") {
    std::vector<Sample> documents;
    const char* folder = std::getenv("QUIREBOX_SAMPLES");
    if (!folder) return documents;
    for (const auto& file : std::filesystem::recursive_directory_iterator(folder)) {
        if (file.path().extension() != extension) continue;
        std::ifstream input(file.path(), std::ios::binary);
        documents.push_back({file.path().filename().string(), {std::istreambuf_iterator<char>(input), {}}});
    }
    std::ranges::sort(documents, {}, &Sample::name);
    return documents;
}

}  // namespace quirebox
