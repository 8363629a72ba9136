// Makes an object again from its remark and from what stands in its element.
#pragma once

#include <vector>

#include "markdown/remark.h"

namespace quirebox::md {

// Each turns `content`, which has a paragraph at least, into one with the object. What the object has no place for,
// since somebody added it, stays; and where the content does not fit the remark at all, it stays as it is.
void restore(Control control, std::vector<Paragraph>& content);
void restore(Image image, std::vector<Paragraph>& content);
void restore(Caption caption, std::vector<Paragraph>& content);

}  // namespace quirebox::md
