"""set_cell: which cell a request means, and that nothing else changes."""
import dataclasses
import types
import unicodedata

import pytest
from edit_check import refusal, warnings
from packages import cell, field, page_header, paragraph, run, sublist, table
from rewritten import HP, admitted, cell_texts, lines_by_text, with_lines, with_section

import quirebox

# 성명      | (empty) | 비고:
# 주 소     | 비고    | 값
#  (merged) | 값      | a field
FORM = admitted(
    paragraph("머리")
    + paragraph(
        table(
            ["성명", "", "비고:"],
            [cell("주", "소", rows=2), "비고", "값"],
            ["값", cell(paragraph(field("x", name="n")))],
        )
    ),
    paragraph(table([cell(paragraph("바깥", table(["안"])))]), table(["a", "b"], ["c"])),
)


def at(row, col):
    return {"row": row, "col": col}


@pytest.mark.parametrize(
    "target, requested, anchor, index",
    [
        ({"at": "+0,+1"}, at(0, 1), at(0, 1), 1),
        ({"at": "2,0"}, at(2, 0), at(1, 0), 3),
        ({"right_of": " 성명："}, at(0, 1), at(0, 1), 1),
        ({"below": unicodedata.normalize("NFD", "성명")}, at(1, 0), at(1, 0), 3),
        ({"right_of": "주\u3000 소"}, at(1, 1), at(1, 1), 4),
        ({"below": "비고"}, at(2, 1), at(2, 1), 6),  # the very text wins over one with a colon
        ({"below": "비고:"}, at(1, 2), at(1, 2), 5),
    ],
)
def test_the_cell_that_is_named_changes_and_no_other(target, requested, anchor, index):
    edited, report = quirebox.set_cell(FORM, table=0, text="새 <값>\n둘째", **target)
    resolution = "exact" if requested == anchor else "covered_to_anchor"
    result = {"table": 0, "requested": requested, "anchor": anchor, "resolution": resolution, "cleared": False}
    assert repr(report) == repr({"results": [result], "warnings": []})
    expected = cell_texts(FORM)
    expected[index] = "새 <값>\n둘째"
    assert cell_texts(edited) == expected
    changes = quirebox.diff(FORM, revised=edited)["semantic"]
    assert len(changes["cells"]) == 1 and not changes["paragraphs"] and not changes["raw"]


def test_a_batch_takes_many_shapes_and_reports_in_its_order():
    @dataclasses.dataclass
    class Edit:
        table: int
        text: str
        right_of: str

    specs = (
        {"table": 2, "text": "", "at": [0, 0], "note": {1: b""}},
        Edit(0, "홍\x0b길동", "성명"),
        types.MappingProxyType({"below": "비고", "at": "passed over", "text": "아래", "table": 0}),
    )
    edited, report = quirebox.set_cell(FORM, specs=specs)
    assert [(it["table"], it["anchor"], it["cleared"]) for it in report["results"]] == [
        (2, at(0, 0), True),
        (0, at(0, 1), False),
        (0, at(2, 1), False),
    ]
    assert cell_texts(edited, 2) == [""] and cell_texts(edited)[1::5] == ["홍길동", "아래"]
    assert [code for code, _ in warnings(report)] == ["XML_FORBIDDEN_CHARS_REMOVED"]


def test_the_new_text_looks_like_the_first_of_the_cell():
    first = f'<hp:p paraPrIDRef="3" styleIDRef="1">{run("a", shape=2)}{run("b", shape=4)}</hp:p>'
    edited, _ = quirebox.set_cell(admitted(paragraph(table([cell(first, "c")]))), table=0, at="0,0", text="x")
    body = quirebox.to_json(edited)["document"]["document"]["sections"][0]["paragraphs"]
    [new] = body[0]["runs"][0]["content"]["Table"]["rows"][0]["cells"][0]["paragraphs"]
    assert (new["runs"], new["para_shape_id"]) == ([{"content": {"Text": "x"}, "char_shape_id": 2}], 3)


LABELS = '["성명", "비고:", "주 소", "비고", "값"]'


@pytest.mark.parametrize(
    "table, target, code, message",
    [
        (4, {"at": "0,0"}, "TABLE_NOT_FOUND", "table #4 does not exist (document has 4 tables)"),
        (
            3,
            {"at": "0,0"},
            "TABLE_GRID_INVALID",
            "table #3 does not tile a well-formed grid: no cell covers logical position (1, 1)",
        ),
        (0, {"at": "0,3"}, "CELL_NOT_FOUND", "table #0: (0, 3) is outside the 3x3 grid"),
        (0, {"right_of": "비고:"}, "CELL_NOT_FOUND", "table #0: no cell right of label '비고:'"),
        (0, {"below": "주  소"}, "CELL_NOT_FOUND", "table #0: no cell below label '주  소'"),
        (0, {"below": "성명::"}, "CELL_NOT_FOUND", f"table #0: label '성명::' not found (available labels: {LABELS})"),
        (0, {"below": " 값:"}, "CELL_LABEL_AMBIGUOUS", "table #0: label '값:' matches 2 cells"),
        (
            0,
            {"at": "2,2"},
            "CELL_HAS_NON_TEXT_CONTENT",
            "table #0: cell (2, 2) contains non-text content (table/image/control)",
        ),
        (
            1,
            {"at": "0,0"},
            "CELL_HAS_NON_TEXT_CONTENT",
            "table #1: cell (0, 0) contains non-text content (table/image/control)",
        ),
    ],
)
def test_a_cell_that_cannot_be_set_is_refused(table, target, code, message):
    assert refusal(quirebox.set_cell, FORM, table=table, text="", **target) == (code, message)


def test_a_batch_is_resolved_before_its_duplicates_are_refused():
    twice = [{"table": 0, "text": "", "at": place} for place in (at(1, 0), at(2, 0))]
    message = "table #0: two edits resolve to the same cell (1, 0)"
    assert refusal(quirebox.set_cell, FORM, specs=twice) == ("CELL_TARGET_DUPLICATE", message)
    assert refusal(quirebox.set_cell, FORM, specs=[*twice, twice[0] | {"table": 9}])[0] == "TABLE_NOT_FOUND"


@pytest.mark.parametrize(
    "arguments, message",
    [
        ({}, "table is required (or pass specs)"),
        ({"at": "0,0", "text": ""}, "table is required (or pass specs)"),
        ({"table": 0, "at": "0,0"}, "text is required (the empty string clears the cell)"),
        ({"table": 0, "text": ""}, "exactly one of at / right_of / below is required"),
        ({"table": 0, "text": "", "at": "x", "below": "y"}, "exactly one of at / right_of / below is required"),
        ({"specs": [], "text": ""}, "specs cannot be combined with table/at/right_of/below/text"),
        *[
            ({"table": 0, "text": "", "at": text}, f"at expects \"row,col\", got '{text}'")
            for text in ("1, 0", "-1,0", "1,0,0", "1", "1,", "4294967296,0")
        ],
    ],
)
def test_arguments_are_judged_before_the_package(arguments, message):
    assert refusal(quirebox.set_cell, b"", **arguments) == ("INVALID_SET_CELL_ARGS", "invalid input: " + message)


def test_an_empty_batch_and_a_broken_package_have_codes_of_their_own():
    assert refusal(quirebox.set_cell, b"", specs=[]) == ("INVALID_SET_CELL_MAP", "invalid input: spec list is empty")
    code, message = refusal(quirebox.set_cell, b"", table=0, at="0,0", text="")
    assert code == "SET_CELL_CODEC_FAILED" and message.startswith("codec failure: ZIP error: ")


@pytest.mark.parametrize(
    "specs, error, message",
    [
        ([{"at": [0, 0]}], ValueError, "missing field `table`"),
        ([{"table": 0}], ValueError, "missing field `text`"),
        ([{"table": 0, "text": ""}], ValueError, "no variant of enum CellTarget found in flattened data"),
        ([{"table": 0, "text": "", "at": {"row": 0}}], ValueError, "missing field `col`"),
        ([{"table": 0, "text": "", "at": "1,0"}], ValueError, 'invalid type: string "1,0", expected struct GridCoord'),
        ([{"table": 0, "text": "", "at": (-1, 0)}], ValueError, "invalid value: integer `-1`, expected u32"),
        ([{"table": 0, "text": "", "below": 1}], ValueError, "invalid type: integer `1`, expected a string"),
        ([{"table": 0, "text": "\ud800"}], ValueError, "'utf-8' codec can't encode"),
        ([{"table": -1}], OverflowError, "can't convert negative"),
        ([{"text": 1}], TypeError, "expected str, not int"),
        ([{1: 1}], TypeError, "dict keys must have type str"),
        ([{"note": object()}], TypeError, "unsupported type object"),
        ({"table": 0}, TypeError, "unsupported type dict"),
        ("abc", TypeError, "unsupported type str"),
    ],
)
def test_a_batch_of_the_wrong_shape_is_the_interpreters_error(specs, error, message):
    with pytest.raises(error) as caught:
        quirebox.set_cell(FORM, specs=specs)
    assert type(caught.value) is error and str(caught.value).startswith("specs: " + message)
    assert not hasattr(caught.value, "__notes__")


def test_saved_lines_stay_with_the_paragraphs_that_did_not_change():
    data = with_lines(admitted(paragraph("앞") + paragraph("표", table(["가", "나", cell("다", "라")])) + paragraph("뒤")))
    expected = lines_by_text(data) | {"표": None, "새": None}
    del expected["나"]
    assert lines_by_text(quirebox.set_cell(data, table=0, at="0,1", text="새")[0]) == expected
    # With a paragraph less, places no longer tell which is which.
    assert not any(lines_by_text(quirebox.set_cell(data, table=0, at="0,2", text="새")[0]).values())


def test_a_header_does_not_get_the_lines_of_a_footer_that_stood_before_it():
    def footer_first(xml):
        return xml.replace("hp:header", "hp:x").replace("hp:footer", "hp:header").replace("hp:x", "hp:footer")

    footer = f"<hp:ctrl><hp:footer>{sublist('둘')}</hp:footer></hp:ctrl>"
    data = admitted(paragraph(page_header("하나"), footer, "앞") + paragraph(table(["가"])))
    data = with_lines(with_section(data, footer_first))
    lines = lines_by_text(quirebox.set_cell(data, table=0, at="0,0", text="새")[0])
    assert (lines["하나"], lines["둘"], lines["앞"]) == (None, None, lines_by_text(data)["앞"])


def test_saved_lines_under_a_prefix_that_the_output_lacks_are_not_carried():
    def with_other_prefix(xml):
        declared = xml.replace("<hs:sec ", f'<hs:sec xmlns:x="{HP[1:-1]}" ')
        return declared.replace("hp:linesegarray>", "x:linesegarray>", 2)

    data = with_lines(admitted(paragraph("앞") + paragraph("뒤") + paragraph(table(["가"]))))
    data = with_section(data, with_other_prefix)
    lines = lines_by_text(quirebox.set_cell(data, table=0, at="0,0", text="새")[0])
    assert (lines["앞"], lines["뒤"]) == (None, lines_by_text(data)["뒤"])
