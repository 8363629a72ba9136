// A BMP file, the one format of pictures that no library reads for us.
#include "harness.h"
#include "pdf/pictures/picture.h"

void quirebox::fuzz::try_input(std::string_view input) { pdf::read_bmp(input); }
