// The document: sections and properties. Includes the whole document model.
#pragma once

#include <map>

#include "core/section.h"

namespace quirebox {

using Properties = std::map<std::string, std::string>;

// Empty optionals mean that a property is absent, which differs from a property that is present
// with empty text.
struct Metadata {
    RECORD(Metadata, "Document properties.");
    FIELD(std::optional<std::string>, title, nullable, "Document title.");
    FIELD(std::optional<std::string>, author, nullable, "Creator.");
    FIELD(std::optional<std::string>, subject, nullable, "The one-line subject.");
    FIELD(std::optional<std::string>, description, nullable, "Longer free-form summary.");
    FIELD(std::optional<std::string>, last_saved_by, nullable, "The most recent editor.");
    FIELD(std::vector<std::string>, keywords, required, "Searchable keywords.");
    // Kept as text and not checked here, so code that compares times must parse it first.
    FIELD(std::optional<std::string>, created, nullable, "Creation time as ISO 8601 text.");
    FIELD(std::optional<std::string>, modified, nullable, "Time of the last modification as ISO 8601 text.");
    // The map holds one value for a name and iterates in sorted order, not in the order of the
    // file.
    FIELD(Properties, extras, required, "Further properties by their names in the file.");
};

struct Document {
    RECORD(Document, "");
    // Separate from the type's name, so renaming the struct leaves this text unchanged.
    static constexpr std::string_view name_in_errors = "DocumentData";
    FIELD(std::vector<Section>, sections, required, "");
    FIELD(Metadata, metadata, required, "");
};

}  // namespace quirebox
