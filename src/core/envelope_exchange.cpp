/*
 * The JSON form of the export envelopes and their parts.
 */
#include "core/exchange.h"
#include "json/engines.h"

namespace quirebox {

EXCHANGE(ExportedDocument);
EXCHANGE(ExportedSection);
EXCHANGE(SectionPreservation);
EXCHANGE(PreservedTextSlot);
EXCHANGE(TextLocator);

}  // namespace quirebox
