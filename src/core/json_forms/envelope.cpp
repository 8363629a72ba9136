/*
 * The JSON form of the export envelopes, their text locators, and ParagraphAt.
 */
#include "core/exchange.h"
#include "core/paragraph_at.h"
#include "json/engines.h"

namespace quirebox {

EXCHANGE(ExportedDocument);
EXCHANGE(ExportedSection);
EXCHANGE(SectionPreservation);
EXCHANGE(PreservedTextSlot);
EXCHANGE(TextLocator);
EXCHANGE(ParagraphAt);

}  // namespace quirebox
