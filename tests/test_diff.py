"""What `diff` tells about two versions of a document."""
import io
import os
import zipfile
from pathlib import Path

import pytest
from packages import cell, field, package, paragraph, table, text_box

import quirebox
from quirebox import QuireboxError


def changes(before, after):
    """What changed in the document, without the lists that are empty."""
    return {kind: found for kind, found in quirebox.diff(before, revised=after)["semantic"].items() if found}


def body(*paragraphs):
    return package("".join(paragraph(one) if not one.startswith("<hp:p ") else one for one in paragraphs))


def named(name, value):
    return paragraph(field(value, name=name))


def with_lines(text, place):
    """A paragraph with the place of the line that the word processor saved."""
    return paragraph(text, lines=f'<hp:lineseg textpos="0" vertpos="{place}"/>')


def change(place, before, after, section=0):
    kind = "added" if before is None else "removed" if after is None else "changed"
    return {"at": {"section": section, "para": place}, "kind": kind, "before": before, "after": after}


def cell_change(number, row, col, before, after):
    return {"table": number, "row": row, "col": col, "before": before, "after": after}


def value_change(name, before, after):
    kind = "added" if before is None else "removed" if after is None else "value_changed"
    return {"name": name, "kind": kind, "before": before, "after": after}


def count(before, after, scope="section 0 paragraphs"):
    return [{"scope": scope, "before": before, "after": after}]


def raw(place, detail):
    return {"path": f"$.sections[0].paragraphs[{place}]", "detail": detail}


@pytest.mark.parametrize(
    "before, after, expected",
    [
        (body("a", "b"), body("a", "b"), {}),
        (body("a", "b", "c"), body("a", "B", "C"), {"paragraphs": [change(1, "b", "B"), change(2, "c", "C")]}),
        (body("a", "b", "c"), body("a", "c"), {"paragraphs": [change(1, "b", None)], "structure": count(3, 2)}),
        (body("a", "a"), body("a", "a", "a"), {"paragraphs": [change(2, None, "a")], "structure": count(2, 3)}),
        (
            package(paragraph("a")),
            package(paragraph("a"), paragraph("b") + paragraph("c")),
            {"paragraphs": [change(0, None, "b", 1), change(1, None, "c", 1)], "structure": count(1, 2, "sections")},
        ),
        # A new line moves all lines behind it, and may come with a filled form.
        (
            body(with_lines("a", 0), named("n", "1"), with_lines("b", 5)),
            body("new", with_lines("a", 5), named("n", "2"), with_lines("b", 9)),
            {
                "field_values": [value_change("n", "1", "2")],
                "paragraphs": [change(0, None, "new")],
                "structure": count(3, 4),
                "raw": [raw(0, "$.layout_cache.lines[0].vertpos"), raw(2, "$.layout_cache.lines[0].vertpos")],
            },
        ),
    ],
)
def test_paragraphs(before, after, expected):
    assert changes(before, after) == expected


TALL = '<hp:cellSz width="0" height="9"/></hp:tc>'


@pytest.mark.parametrize(
    "before, after, expected",
    [
        (
            [[cell("A", rows=2), "B"], ["C"]],
            [[cell("A", rows=2), "B"], [cell("C", "D")]],
            {"cells": [cell_change(1, 1, 1, "C", "C\nD")]},
        ),
        ([["A", "B"]], [["A", "B"], ["C", "D"]], {"raw": [raw(1, "$.runs[0].content.Table.rows (len 1 vs 2)")]}),
        # Rows grow with their texts.
        (
            [["A", "B"]],
            [["A", cell("B", "b").replace("</hp:tc>", TALL)]],
            {
                "cells": [cell_change(1, 0, 1, "B", "B\nb")],
                "raw": [raw(1, "$.runs[0].content.Table.rows[0].cells[1].height")],
            },
        ),
        (
            [[cell("A", paragraph(table(["inner"]))), "B"]],
            [[cell("A", paragraph(table(["other"]))), "b"]],
            {"cells": [cell_change(2, 0, 0, "inner", "other"), cell_change(1, 0, 1, "B", "b")]},
        ),
        ([[cell(named("n", "1"))]], [[cell(named("n", "2"))]], {"field_values": [value_change("n", "1", "2")]}),
    ],
)
def test_tables(before, after, expected):
    first = paragraph(table(["number 0"]))
    assert changes(*(body(first, paragraph(table(*rows))) for rows in (before, after))) == expected


def test_text_around_a_table_hides_no_cell():
    before, after = (body(paragraph(text, table([text]))) for text in "ab")
    assert changes(before, after) == {"paragraphs": [change(0, "a", "b")], "cells": [cell_change(0, 0, 0, "a", "b")]}


LONG = "가" * 120


@pytest.mark.parametrize(
    "before, after, expected",
    [
        ([("n", LONG + "나")], [("n", "x")], [value_change("n", LONG + "…", "x")]),
        ([("n", LONG)], [("n", "x")], [value_change("n", LONG, "x")]),
        ([("n", LONG + "나")], [("n", LONG + "다")], [value_change("n", LONG + "…", LONG + "…")]),
        ([("n", "1"), ("n", "2")], [("n", "2"), ("n", "1")], [value_change("n", "1", "2"), value_change("n", "2", "1")]),
        ([("b", "1")], [("a", "1")], [value_change("b", "1", None), value_change("a", None, "1")]),
    ],
)
def test_fields(before, after, expected):
    versions = (body(*(named(name, value) for name, value in fields)) for fields in (before, after))
    assert changes(*versions)["field_values"] == expected


def test_other_differences_are_named_by_their_places():
    before = body(*"abcde", paragraph(text_box(named("n", "1"))), paragraph(field("1")))
    after = body(
        "a",
        paragraph("b", shape=1),
        paragraph("c", style=1, lines="<hp:lineseg/>"),
        *"de",
        paragraph(text_box(named("n", "2"))),
        paragraph(field("2")),
    )
    assert changes(before, after) == {
        "field_values": [value_change("n", "1", "2")],
        "raw": [
            raw(1, "$.para_shape_id"),
            raw(2, "$.style_id"),
            raw(5, "$.runs[0].content.Control.TextBox.paragraphs[0].runs[0].content.Control.Field.display_text"),
            raw(6, "$.runs[0].content.Control.Field.display_text"),
        ],
    }


def test_objects_that_are_only_numbered_anew_have_not_changed():
    def drawing(z_order):
        return paragraph(f'<hp:rect zOrder="{z_order}"><hp:sz width="9" height="9"/><hp:pos/></hp:rect>')

    assert changes(body(drawing(0)), body(drawing(1))) == {}


def test_the_first_hundred_places_are_named():
    fonts = '<hh:fontfaces><hh:fontface lang="HANGUL"><hh:font id="0" face="F"/></hh:fontface></hh:fontfaces>'
    before = package(with_lines("moved", 1) + paragraph("a") * 98, entries={"BinData/a.png": "1"})
    after = package(
        with_lines("moved", 2) + paragraph("a", shape=1) * 98,
        header=fonts,
        entries={
            "BinData/a.png": "2",
            "Contents/content.hpf": '<opf:package xmlns:opf="http://www.idpf.org/2007/opf/"><opf:metadata>'
            "<opf:title>T</opf:title></opf:metadata></opf:package>",
        },
    )
    found = changes(before, after)
    assert found["raw"][0] == {"path": "$.metadata", "detail": "$.title"}
    assert found["raw"][1:99] == [raw(place, "$.para_shape_id") for place in range(1, 99)]
    assert found["raw"][99:] == [{"path": "$.style_store", "detail": "$.fonts (len 0 vs 1)"}]
    assert found["raw_dropped"] == 2  # the picture and the moved line


def test_entries_of_the_package():
    before = package(paragraph("a"), entries={"z": "1", "same": "2", "folder/": "", "x": "3", "gone": "4", "away": "5"})
    after = package(paragraph("a"), entries={"new": "1", "x": "33", "folder/": "", "same": "2", "z": "0", "more": "5"})
    report = quirebox.diff(before, revised=bytearray(after))
    assert report["package"] == {"added": ["new", "more"], "removed": ["gone", "away"], "changed": ["z", "x"]}
    assert not report["identical"] and not any(report["semantic"].values())

    stored = io.BytesIO()
    with zipfile.ZipFile(io.BytesIO(before)) as source, zipfile.ZipFile(stored, "w") as archive:
        for name in reversed(source.namelist()):
            archive.writestr(name, source.read(name))
    report = quirebox.diff(before, revised=stored.getvalue())
    assert report == {
        "identical": True,
        "note": "semantic = decoded Core structure; package = ZIP entries compared by bytes. Wire-internal layout "
        "caches (e.g. hp:linesegarray) inside changed entries are not itemized.",
        "semantic": {
            **dict.fromkeys(["field_values", "cells", "paragraphs", "structure", "raw"], []),
            "raw_dropped": 0,
        },
        "package": dict.fromkeys(["added", "removed", "changed"], []),
        "warnings": [],
    }


def test_errors_and_warnings_name_the_base_first():
    good = package(paragraph("a"))
    for before, after, message in [
        (b"PK", package(entries={"mimetype": "x"}), "ZIP error"),
        (good, package(entries={"mimetype": "x"}), "mimetype"),
    ]:
        with pytest.raises(QuireboxError, match=message) as caught:
            quirebox.diff(before, revised=after)
        assert caught.value.code == "DECODE_FAILED"

    odd = [package(paragraph(f'<hp:ctrl><hp:pageNum pos="{word}"/></hp:ctrl>')) for word in ("FIRST", "SECOND")]
    warnings = quirebox.diff(odd[0], revised=odd[1])["warnings"]
    assert [warning["message"].split('"')[1] for warning in warnings] == ["FIRST", "SECOND"]


@pytest.mark.skipif("QUIREBOX_SAMPLES" not in os.environ, reason="QUIREBOX_SAMPLES names no folder")
@pytest.mark.parametrize(
    "name, old, new, expected",
    [
        ("lesson-plan.hwpx", "사용 도구", "도구", {"cells": [cell_change(4, 1, 0, "사용 도구\n(교사용)", "도구\n(교사용)")]}),
        ("form-memos.hwpx", "부장(전결)", "부장", {"cells": [cell_change(0, 0, 6, "부장(전결)", "부장")]}),
    ],
)
def test_a_word_in_a_real_document(name, old, new, expected):
    before = Path(os.environ["QUIREBOX_SAMPLES"], name).read_bytes()
    after = io.BytesIO()
    with zipfile.ZipFile(io.BytesIO(before)) as source, zipfile.ZipFile(after, "w") as archive:
        for entry in source.namelist():
            archive.writestr(entry, source.read(entry).replace(old.encode(), new.encode(), 1))
    assert changes(before, after.getvalue()) == expected
