// Why a document breaks the rules of the document model.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "foundation/message.h"

namespace quirebox {

class CoreError : public Failure {
public:
    enum Kind : std::uint8_t {  // with the values that each carries, in the order of its message
        // Broken rules. Each ends with the place: section, paragraph and run, for tables also row and cell.
        EmptyDocument,
        EmptySection,
        EmptyParagraph,
        EmptyTable,
        EmptyTableRow,
        InvalidSpan,  ///< the field's name, its value
        EmptyTextBox,
        NonShapeGroupChild,
        EmptyFootnote,
        EmptyEndnote,
        InvalidPolygon,  ///< the number of vertices
        ZeroDimension,   ///< the kind of shape
        EmptyChartData,
        EmptyEquation,
        EmptyCategoryLabels,
        XySeriesLengthMismatch,  ///< the series, its number of x and of y values
        EmptyTableCell,
        HeaderRowOutsideBlock,
        InvalidSummaryToken,  ///< the token
        // Values that cannot be made.
        Foundation,        ///< the message of the value type's error
        InvalidStructure,  ///< the operation, the reason
    };

    CoreError(Kind kind, std::vector<std::string> values);

    Kind kind;
    std::vector<std::string> values;
};

}  // namespace quirebox
