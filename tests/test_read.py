"""What `read` and `fields` tell about the parts of a document."""
import os
import re
import zipfile
from pathlib import Path

import pytest
from packages import cell, field, package, page_header, paragraph, sublist, table

import quirebox
from quirebox import QuireboxError

SHAPES = [
    "",
    '<hh:heading type="OUTLINE" level="0"/>',
    '<hh:heading type="OUTLINE" level="8"/>',
    '<hh:heading type="NUMBER" idRef="1" level="2"/>',
    '<hh:heading type="BULLET" idRef="1" level="0"/>',
    '<hh:heading type="BULLET" idRef="2" level="1"/>',
]
STYLES = ["바탕글", " 개요 3 ", "개요 12", "개요 x", "제목", "글머리 번호", "번호 문단", "outline by its shape"]
HEADER = (
    '<hh:bullets><hh:bullet id="1" char="-"/><hh:bullet id="2" char="□" checkedChar="■"/></hh:bullets>'
    "<hh:paraProperties>"
    + "".join(f'<hh:paraPr id="{i}" checked="1">{heading}</hh:paraPr>' for i, heading in enumerate(SHAPES))
    + "</hh:paraProperties><hh:styles>"
    + "".join(
        f'<hh:style id="{i}" type="PARA" name="{name}" paraPrIDRef="{2 if "shape" in name else 0}"/>'
        for i, name in enumerate(STYLES)
    )
    + "</hh:styles>"
)


def heading(level):
    return {"kind": "heading", "level": level}


def item(numbered, level=0, checked=None):
    return {"kind": "list", "numbered": numbered, "level": level, "checked": checked}


@pytest.mark.parametrize(
    "look, kind",
    [
        ({}, {"kind": "body"}),
        ({"shape": 1}, heading(1)),
        ({"shape": 2}, heading(6)),
        ({"shape": 3}, item(True, 2)),
        ({"shape": 4}, item(False)),
        ({"shape": 5}, item(False, 1, checked=True)),
        ({"style": 1}, heading(3)),
        ({"style": 2}, heading(6)),
        ({"style": 3}, {"kind": "body"}),
        ({"style": 4}, heading(1)),
        ({"style": 5}, item(False)),
        ({"style": 6}, item(True)),
        ({"style": 7}, heading(6)),
        ({"style": 4, "shape": 3}, item(True, 2)),
        ({"style": 99, "shape": 99}, {"kind": "body"}),
    ],
)
def test_paragraphs_tell_what_they_are(look, kind):
    document = package(paragraph("text", **look), header=HEADER)
    read = quirebox.read(document, section=0)
    assert read["paragraphs"]["paragraphs"] == [{"at": {"section": 0, "para": 0}, **kind, "text": "text"}]


DOCUMENT = package(
    paragraph("one")
    + paragraph("before ", table([cell(paragraph(table(["inner"])))], caption="caption"), "<hp:equation/>", " after")
    + paragraph("under ", field("a ", table(["memo"]), "memo", kind="MEMO", begin=sublist("the memo")), " too"),
    paragraph(
        table(
            [cell("A", "", rows=2), cell("B", cols=2)],
            [cell(paragraph("C", table(["nested"]))), "D"],
        )
    ),
)


def test_paragraphs_name_what_is_no_text():
    read = quirebox.read(DOCUMENT, section=0, paras="1..2")
    assert list(read) == ["paragraphs", "table", "fields", "warnings"]
    section = read.pop("paragraphs")
    assert read == {"table": None, "fields": None, "warnings": []}
    texts = [paragraph["text"] for paragraph in section["paragraphs"]]
    assert texts == ["before  after", "under a memo too"]
    contents = [
        [thing.get("control", thing.get("ordinal", thing["type"])) for thing in paragraph["contains"]]
        for paragraph in section.pop("paragraphs")
    ]
    assert contents == [[0, "equation"], ["memo", 2]]
    assert section == {"section": 0, "from": 1, "to": 2}


def test_cells_stand_at_their_place():
    assert quirebox.read(DOCUMENT, table=3)["table"] == {
        "ordinal": 3,
        "at": {"section": 1, "para": 0},
        "rows": 2,
        "cols": 3,
        "cells": [
            {"row": 0, "col": 0, "row_span": 2, "col_span": 1, "text": "A\n"},
            {"row": 0, "col": 1, "row_span": 1, "col_span": 2, "text": "B"},
            {
                "row": 1,
                "col": 1,
                "row_span": 1,
                "col_span": 1,
                "text": "C",
                "contains": [{"type": "table", "ordinal": 4}],
            },
            {"row": 1, "col": 2, "row_span": 1, "col_span": 1, "text": "D"},
        ],
    }
    inner = quirebox.read(DOCUMENT, table=1)["table"]
    assert (inner["at"], inner["cells"][0]["text"]) == ({"section": 0, "para": 1}, "inner")


WRONG_PARAS = 'READ_PARAS_INVALID: invalid input: Cannot parse paras %s: use "A..B" (inclusive) or a single "N"'


@pytest.mark.parametrize(
    "paras, outcome",
    [
        ("\u3000 1 .. +2\n", (1, 2)),
        ("02", (2, 2)),
        (None, (0, 2)),
        ("1..3", "READ_PARA_RANGE_INVALID: paragraph range 1..=3 invalid for section 0 (3 paragraph(s))"),
        ("2..1", "READ_PARA_RANGE_INVALID: paragraph range 2..=1 invalid for section 0 (3 paragraph(s))"),
        *((text, WRONG_PARAS % text) for text in ["", " 1.. ", "..1", "-1", "1...2", "0..1..2", "x", "1" + 20 * "0"]),
    ],
)
def test_ranges_of_paragraphs(paras, outcome):
    try:
        section = quirebox.read(DOCUMENT, section=0, paras=paras)["paragraphs"]
    except QuireboxError as error:
        assert f"{error.code}: {error.message}" == outcome
    else:
        assert (section["from"], section["to"]) == outcome
        assert [paragraph["at"]["para"] for paragraph in section["paragraphs"]] == [*range(outcome[0], outcome[1] + 1)]


FORM = package(
    paragraph(
        field("in the body", name="이름", Direction="hint"),
        table([cell(paragraph(field("in a cell", name="b")))], caption=paragraph(field("in the caption"))),
        field("of another kind", name="c", kind="SUMMERY", Command="$title"),
        field(field("under a memo", name="d"), kind="MEMO"),
        page_header(paragraph(field("in the header", name="e"))),
    ),
    paragraph(field(name="이름")),
)


def test_fields_are_listed_in_reading_order():
    report = quirebox.fields(FORM)
    assert list(report) == ["fields", "warnings"] and report["warnings"] == []
    assert report["fields"] == [
        {"name": "이름", "hint": "hint", "current": "in the body", "section": 0, "fillable": True},
        {"name": None, "hint": None, "current": "in the caption", "section": 0, "fillable": False},
        {"name": "b", "hint": None, "current": "in a cell", "section": 0, "fillable": True},
        {"name": "d", "hint": None, "current": "under a memo", "section": 0, "fillable": True},
        {"name": "이름", "hint": None, "current": "", "section": 1, "fillable": False},
    ]
    both = [found for found in report["fields"] if found["name"] == "이름"]
    assert quirebox.read(FORM, field="이름") == {"paragraphs": None, "table": None, "fields": both, "warnings": []}


HOLE = package(paragraph(table(["A", "B"], ["C"])))
ONE_TARGET = "invalid input: Pass exactly one of section, table, field"
NOT_FOUND = 'no field named "a \\"b\\"" (available: ["이름", "b", "d", "이름"])'


@pytest.mark.parametrize(
    "document, target, code, message",
    [
        # A request that makes no sense is refused before anyone looks at the document.
        (b"", {}, "READ_TARGET_REQUIRED", ONE_TARGET),
        (b"", {"paras": "1"}, "READ_TARGET_REQUIRED", ONE_TARGET),
        (b"", {"section": 0, "field": ""}, "READ_TARGET_REQUIRED", ONE_TARGET),
        (b"", {"table": 0, "paras": "1"}, "READ_PARAS_WITHOUT_SECTION", "invalid input: paras requires section"),
        (b"", {"section": 0, "paras": "x"}, "READ_PARAS_INVALID", None),
        (b"", {"section": 99}, "DECODE_FAILED", None),
        (FORM, {"section": 2}, "READ_SECTION_OUT_OF_RANGE", "section 2 out of range (document has 2 section(s))"),
        (FORM, {"table": 1}, "READ_TABLE_OUT_OF_RANGE", "table 1 out of range (document has 1 table(s))"),
        (HOLE, {"table": 0}, "TABLE_GRID_INVALID", "table 0 grid underivable: no cell covers logical position (1, 1)"),
        (FORM, {"field": 'a "b"'}, "READ_FIELD_NOT_FOUND", NOT_FOUND),
        (HOLE, {"field": "b"}, "READ_FIELD_NOT_FOUND", 'no field named "b" (available: [])'),
    ],
)
def test_what_is_not_there(document, target, code, message):
    with pytest.raises(QuireboxError) as caught:
        quirebox.read(document, **target)
    assert caught.value.code == code
    assert message in (None, caught.value.message)


def test_unreadable_documents_are_told_apart_from_other_failures():
    with pytest.raises(QuireboxError) as caught:
        quirebox.fields(b"no archive")
    plain = caught.value
    with pytest.raises(QuireboxError) as caught:
        quirebox.read(b"no archive", table=0)
    assert (plain.code, "codec: " + plain.message) == ("DECODE_FAILED", caught.value.message)


@pytest.mark.parametrize(
    "broken, encrypted, message",
    [
        ("header", "header", "The package is encrypted ('Contents/header.xml' cannot be read)"),
        ("section0", "section0", "The package is encrypted ('Contents/section0.xml' cannot be read)"),
        ("section0", "header", "XML parse error in 'Contents/section0.xml': broken UTF-8"),
        ("header", "<", "XML parse error in 'header.xml': broken UTF-8"),
    ],
)
def test_an_encrypted_package_is_told_from_a_broken_one(broken, encrypted, message):
    entry = '<odf:file-entry full-path="Contents/{}.xml">{}</odf:file-entry>'
    listed = entry.format(broken, "") + entry.format(encrypted, "<odf:encryption-data/>")
    entries = {f"Contents/{broken}.xml": b"abc\xff", "META-INF/manifest.xml": f"<odf:manifest>{listed}</odf:manifest>"}
    with pytest.raises(QuireboxError) as caught:
        quirebox.read(package(paragraph("a"), entries=entries), section=0)
    assert caught.value.code == "DECODE_FAILED" and message in caught.value.message


def test_reports_tell_what_the_reader_worked_around():
    document = package(paragraph("text", "<hp:odd/>", lines='<hp:lineseg textpos="0"/>'))
    warnings = [
        {
            "code": "CONTENT_LEFT_OUT",
            "message": "content left out at section[0].para[0].run[0]: hp:odd",
        },
        {
            "code": "LAYOUT_CACHE_DROPPED",
            "message": "layout cache dropped at section[0].para[0]: unknown run child element",
        },
    ]
    assert quirebox.fields(document)["warnings"] == quirebox.read(document, section=0)["warnings"] == warnings


@pytest.mark.skipif("QUIREBOX_SAMPLES" not in os.environ, reason="QUIREBOX_SAMPLES names no folder with documents")
@pytest.mark.parametrize("name", ["form-fields.hwpx", "form-memos.hwpx"])
def test_real_forms_read_as_the_word_processor_previews_them(name):
    file = Path(os.environ["QUIREBOX_SAMPLES"], name)
    preview = zipfile.ZipFile(file).read("Preview/PrvText.txt").decode()
    cells = [cell["text"].split() for cell in quirebox.read(file.read_bytes(), table=0)["table"]["cells"]]
    assert cells == [text.split() for text in re.findall("<(.*?)>", preview)]
