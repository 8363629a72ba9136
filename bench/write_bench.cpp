// Writing a package with one large section, against deflating the text of that section.
#include "document.h"
#include "measure.h"
#include "zip/archive.h"

using namespace quirebox;

int main() {
    const Document document = make_document(1000);
    const std::string part = Archive(make_package(document)).read("Contents/section0.xml");
    const auto [deflated, written] = measure([&] { return deflate(part); }, [&] { return make_package(document); });

    std::printf("a package with a section of %.0f MB\n", static_cast<double>(part.size()) / 1e6);
    report("model to package", written, "deflating the section", deflated, 1.5);
}
