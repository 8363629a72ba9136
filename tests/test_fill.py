"""Values go into click-here fields, and nothing else changes."""
import pytest
from edit_check import LINE, entries, refusal, warnings
from packages import cell, field, package, page_header, paragraph, table, text_box

import quirebox


def test_fields_are_filled_and_only_their_own_paragraphs_lose_their_lines():
    def form(z, y, x, w, v, lines):
        link = field("link", kind="HYPERLINK", name="z")
        boxed = [paragraph("label", lines=LINE), paragraph(field(y, name="y"), lines=lines)]
        return package(
            paragraph(field("same", name="same"), lines=LINE),
            paragraph(link, lines=LINE)
            + paragraph(table([cell(paragraph("cell", lines=LINE))]), field(z, name="z"), lines=lines)
            + paragraph(text_box(*boxed), lines=LINE),
            paragraph(field(x, name="x&amp;"), field(field(w, name="w"), kind="MEMO"), field(v, name="v"), lines=lines),
        )

    values = {"same": "same", "v": "V", "w": "W", "x&": "X", "y": "Y", "z": "<Z>"}
    filled, report = quirebox.fill(form(*"12345", lines=LINE), values=values)
    assert entries(filled) == entries(form("&lt;Z&gt;", *"YXWV", lines=""))
    assert list(report) == ["filled", "warnings"]
    assert [list(one.items()) for one in report["filled"]] == [
        [("name", name), ("section", section), ("previous", previous)]
        for name, section, previous in [("z", 1, "1"), ("y", 1, "2"), ("x&", 2, "3"), ("w", 2, "4"), ("v", 2, "5")]
    ]


def test_values_that_stand_there_already_give_the_input_back():
    form = package(paragraph(field("same", name="a"), lines=LINE))
    assert quirebox.fill(form, values={"a": "same"}) == (form, {"filled": [], "warnings": []})


@pytest.mark.parametrize(
    "before, value, after",
    [
        (["o", "<hp:t/>", "l", "d"], "new", ["new", "<hp:t/>", "<hp:t></hp:t>", "<hp:t></hp:t>"]),
        ([field("inner"), "o", "ld"], " ", [field("inner"), " ", "<hp:t></hp:t>"]),
        (['a<hp:lineBreak/><hp:tab width="9"/><hp:fwSpace/><hp:nbSpace/>'], "b\nc", ["b<hp:lineBreak/>c"]),
        (["old"], "\x1f", ["<hp:t><hp:fwSpace/></hp:t>"]),
    ],
)
def test_what_a_field_may_hold(before, value, after):
    filled, _ = quirebox.fill(package(paragraph(field(*before, name="a"))), values={"a": value})
    assert entries(filled) == entries(package(paragraph(field(*after, name="a"))))
    assert quirebox.read(filled, field="a")["fields"][0]["current"] == value


def test_characters_that_xml_cannot_hold_are_reported_behind_the_warnings_of_reading():
    filled, report = quirebox.fill(package(paragraph(field("old", name="a"), "<hp:ole/>")), values={"a": "b\x0bc"})
    assert quirebox.fields(filled)["fields"][0]["current"] == "bc"
    assert [code for code, _ in warnings(report)] == ["CONTENT_LEFT_OUT", "XML_FORBIDDEN_CHARS_REMOVED"]


FORM = package(
    paragraph(page_header(paragraph(field("x", name="top"))), field("x", name="twice"), field("x", name="good")),
    paragraph(field("x", name="twice"), field(name="empty"), field("x", "y<hp:markpenEnd/>", name="marked")),
)
INVALID = package(paragraph(field("x", name="a"), table()))
EMPTY = "field '{}': empty value is not fillable (빈 값 채우기 미지원 — 비우기는 별도 연산)"


@pytest.mark.parametrize(
    "data, values, code, message",
    [
        (b"", {}, "NO_VALUES", "invalid input: no field values given"),
        (b"", {"c": "", "b": "", "a": "x"}, "EMPTY_FIELD_VALUE", EMPTY.format("b")),
        (FORM, {"good": "\x0b\0"}, "EMPTY_FIELD_VALUE", EMPTY.format("good")),
        (b"", {"a": "x"}, "FILL_FAILED", "fill workflow error: ZIP error: "),
        (INVALID, {"a": "y"}, "FILL_FAILED", "fill workflow error: Core error: "),
        (
            FORM,
            {"twice": "y", "top": "y", "good": "y"},
            "FIELD_NOT_FOUND",
            "field 'top' not found; available: [twice, good, empty, marked]",
        ),
        (
            FORM,
            {"twice": "x"},
            "FIELD_NAME_AMBIGUOUS",
            "field 'twice' appears 2 times; ambiguous target (이름 중복 — 문서에서 이름을 유일하게 하세요)",
        ),
        (
            FORM,
            {"empty": "y"},
            "FIELD_NOT_FILLABLE",
            "field 'empty' in section 1 has no patchable body "
            "(병합-run 모호 필드 또는 빈 본문 — 한컴 재저장 또는 from-json --base 필요)",
        ),
        (
            FORM,
            {"marked": "y"},
            "FILL_FAILED",
            "fill workflow error: Invalid HWPX structure: preserving patch does not support editing text-slot "
            "'paragraphs[0].runs[2].control.field' with inline HWPX markup yet",
        ),
    ],
    ids=lambda value: value[:20] if isinstance(value, str) else "",
)
def test_refusals(data, values, code, message):
    found, text = refusal(quirebox.fill, data, values=values)
    assert found == code and text.startswith(message)


def test_a_form_of_ten_thousand_fields():
    names = [f"field {number}" for number in range(10_000)]
    form = package(paragraph(*(field("old", name=name) for name in names), lines=LINE))
    filled, _ = quirebox.fill(form, values={name: name for name in names})
    assert entries(filled) == entries(package(paragraph(*(field(name, name=name) for name in names))))


@pytest.mark.parametrize("piece, count", [("&", 11_000_000), ("a\t", 2_000_000)], ids=["bytes", "elements"])
def test_nothing_is_written_that_could_not_be_read(piece, count):
    code, message = refusal(quirebox.fill, FORM, values={"good": piece * count})
    assert code == "FILL_FAILED" and "limit" in message
