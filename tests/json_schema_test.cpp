// The JSON Schema of the model: its shape, and that a validator accepts whatever the model writes.
#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>

#include "core/document.h"
#include "json/exchange.h"
#include "random_value.h"

namespace quirebox {

// The name must exist under $defs: find() gives a null pointer for an unknown key, and it is
// dereferenced here unchecked.
std::string definition(const Json& schema, std::string_view name) {
    return json_text(*schema.find("$defs")->find(name));
}

TEST(Schema, DescribesEachKindOfType) {
    const Json schema = json_schema<Document>();
    std::string keys;
    for (const auto& entry : *schema.get<Json::Object>()) keys.append(entry.key).append(" ");
    EXPECT_EQ(keys, "$schema title type properties required $defs ");
    // The root type is described at the top level and gets no definition, unless it holds itself
    // as Paragraph does in the next test.
    EXPECT_EQ(schema.find("$defs")->find("Document"), nullptr);
    EXPECT_EQ(schema.find("$defs")->find("CharShapeIndex"), nullptr);

    EXPECT_EQ(definition(schema, "Index"), R"({"type":"integer","format":"uint","minimum":0})");
    EXPECT_EQ(definition(schema, "HwpUnit"), R"({"type":"integer","format":"int32"})");
    EXPECT_EQ(definition(schema, "ArcType"), R"({"type":"string"})");
    EXPECT_EQ(
        definition(schema, "InlineSegment"),
        R"({"description":"One piece of an inline text.","oneOf":[{"description":"Plain text.","type":"object",)"
        R"("properties":{"Plain":{"type":"string"}},"required":["Plain"],"additionalProperties":false},)"
        R"({"description":"One tab with its own attributes.","type":"object",)"
        R"("properties":{"Tab":{"$ref":"#/$defs/InlineTabAttr"}},"required":["Tab"],"additionalProperties":false}]})");

    const Json& paragraph = *schema.find("$defs")->find("Paragraph");
    EXPECT_EQ(json_text(*paragraph.find("required")), R"(["runs","para_shape_id"])");
    // Drops the description, so that rewording a field's text does not break the comparisons
    // below.
    const auto without_text = [&](std::string_view property) {
        Json::Object rest;
        for (const auto& entry : *paragraph.find("properties")->find(property)->get<Json::Object>())
            if (entry.key != "description") rest.push_back(entry);
        return json_text(rest);
    };
    EXPECT_EQ(without_text("page_break"), R"({"type":"boolean","default":false})");
    EXPECT_EQ(without_text("heading_level"),
              R"({"type":["integer","null"],"format":"uint8","minimum":0,"maximum":255})");
    // A nullable number can list "null" among its types, but a nullable reference needs anyOf with
    // a null branch.
    EXPECT_EQ(without_text("style_id"), R"({"anyOf":[{"$ref":"#/$defs/Index"},{"type":"null"}]})");
}

TEST(Schema, KeepsTheDefinitionOfARootThatHoldsItself) {
    // The nested paragraphs refer to this definition, so it has to stay although the same type is
    // also the root.
    EXPECT_NE(json_schema<Paragraph>().find("$defs")->find("Paragraph"), nullptr);
}

TEST(Schema, AcceptsWhateverTheModelWrites) {
    Json::Array documents;
    for (unsigned seed = 0; seed < 20; ++seed) {
        RandomValues random(seed);
        // Must be set before make() draws the document.
        random.unnamed_codes = false;
        documents.push_back(to_json(random.make<Document>()));
    }
    const auto path =
        std::filesystem::temp_directory_path() / ("quirebox-schema-" + std::to_string(std::random_device()()));
    // The temporary stream is closed at the end of this statement, so the file is complete before
    // the script opens it.
    std::ofstream(path) << json_text(Json::Array{json_schema<Document>(), std::move(documents)});
    // The script stands between double quotes on the shell's command line and therefore uses only
    // single quotes inside. After the loop, `document` is still the last one; it gets a
    // para_shape_id of -1, below the minimum of 0, and must then fail. This shows that the
    // validator does not simply accept everything.
    const std::string check =
        "import json, sys, jsonschema\n"
        "schema, documents = json.load(open(sys.argv[1]))\n"
        "jsonschema.Draft202012Validator.check_schema(schema)\n"
        "validator = jsonschema.Draft202012Validator(schema)\n"
        "for document in documents: validator.validate(document)\n"
        "document['sections'][0:] = [{'paragraphs': [{'runs': [], 'para_shape_id': -1}], 'page_settings': {}}]\n"
        "assert not validator.is_valid(document)\n";
    // An exception or a failed assertion in the script gives a nonzero result, and so does a
    // Python without the jsonschema module. The result is checked only after the file is removed.
    const int result = std::system(("/usr/bin/python3 -c \"" + check + "\" " + path.string()).c_str());
    std::filesystem::remove(path);
    EXPECT_EQ(result, 0);
}

}  // namespace quirebox
