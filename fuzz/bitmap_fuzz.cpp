// A BMP file, the one format of pictures that no library reads for us.
#include "harness.h"
#include "pdf/pictures/picture.h"

void quirebox::fuzz::try_input(std::string_view input) {
    const pdf::Faults faults({});
    pdf::Budget budget(input.size(), faults);
    pdf::read_bmp(input, budget);
}
