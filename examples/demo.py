"""Shows what quirebox can do."""
import jsonschema

import quirebox

paragraph = {"runs": [{"content": {"Text": "안녕하세요"}, "char_shape_id": 0}], "para_shape_id": "본문"}
document = {"sections": [{"paragraphs": [paragraph]}], "metadata": {"title": "인사", "keywords": [], "extras": {}}}

print("What is wrong with a document written by hand as JSON, says the published schema:")
for error in jsonschema.Draft202012Validator(quirebox.schema()).iter_errors(document):
    print(f"  {error.json_path}: {error.message}")
