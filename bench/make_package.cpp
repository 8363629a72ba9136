// The document of the benchmarks for those in Python: make_package PAGES >FILE
#include <cstdio>

#include "document.h"

int main(int, char** arguments) {
    const std::string package = quirebox::make_package(quirebox::make_document(std::stoul(arguments[1])));
    std::fwrite(package.data(), 1, package.size(), stdout);
}
