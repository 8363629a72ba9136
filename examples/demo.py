"""Shows what quirebox can do: on the document that is named, or on one that it makes."""
import json
import sys
from pathlib import Path

import jsonschema

import quirebox


def show(document):
    outline = quirebox.outline(document)["outline"]
    print(outline["title"] or "A document without a title")
    for heading in outline["headings"]:
        print("  " * heading["level"] + heading["text"])
    for table in outline["tables"]:
        print(f"Table {table['ordinal']}, {table['rows']} by {table['cols']}")
        if table["addressable"]:
            for cell in quirebox.read(document, table=table["ordinal"])["table"]["cells"]:
                print(f"  {cell['row']}, {cell['col']}: {cell['text']}")
    for field in outline["fields"]:
        print(f"Field {field['name']}: {field['current']}")


# ---- A document in the form that quirebox.schema() describes


def paragraph(*contents, shape=0):
    runs = [{"content": {"Text": one} if isinstance(one, str) else one, "char_shape_id": 0} for one in contents]
    return {"runs": runs, "para_shape_id": shape}


def heading(text, level):
    return paragraph(text, shape=level + 1)


def table(*rows):
    def cell(text):
        return {"paragraphs": [paragraph(text)], "row_span": 1, "col_span": 1, "width": 20000, "background": None}

    return {"Table": {"rows": [{"cells": [cell(text) for text in row]} for row in rows]}}


def field(name, value):
    return {"Control": {"Field": {"field_type": "ClickHere", "name": name, "display_text": value}}}


def minutes(decision):
    margins = ["margin_left", "margin_right", "margin_top", "margin_bottom", "header_margin", "footer_margin"]
    page = {"width": 59528, "height": 84189, **dict.fromkeys(margins, 5000)}
    paragraphs = [
        heading("일정", 1),
        paragraph(table(["일시", "3월 2일 10시"], ["장소", "회의실"])),
        heading("안건", 1),
        heading("예산", 2),
        paragraph(decision),
        paragraph("작성자: ", field("작성자", "이름을 넣으세요")),
    ]
    return {
        "sections": [{"paragraphs": paragraphs, "page_settings": page}],
        "metadata": {"title": "회의록", "keywords": [], "extras": {}},
    }


def main():
    if len(sys.argv) > 1:
        return show(Path(sys.argv[1]).read_bytes())

    before, after = (
        quirebox.from_json(json.dumps({"document": minutes(decision)}))[0]
        for decision in ("다음 회의에서 다시 논의한다.", "원안대로 의결한다.")
    )
    Path("build/demo.hwpx").write_bytes(before)
    print("What stands in build/demo.hwpx:\n")
    show(before)

    print("\nWhat another version of it changes:\n")
    for change in quirebox.diff(before, revised=after)["semantic"]["paragraphs"]:
        print(f"- {change['before']}\n+ {change['after']}")

    print("\nWhat the published schema finds wrong with a document written by hand:\n")
    document = minutes(decision=5)
    for error in jsonschema.Draft202012Validator(quirebox.schema()).iter_errors(document):
        print(f"{error.json_path}: {error.message}")


if __name__ == "__main__":
    main()
