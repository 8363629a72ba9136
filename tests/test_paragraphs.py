"""Paragraphs are inserted into and deleted from the body of a section."""
import json
import re
from collections import UserList

import pytest
from edit_check import LINE, LINES, entries, refusal, section_xml, warnings
from packages import SAMPLES, field, package, page_header, paragraph, run, sublist, table, text_box
from rewritten import written_anew

import quirebox


def numbered(*paragraphs):
    return "".join(text.replace('id="0"', f'id="{index}"', 1) for index, text in enumerate(paragraphs))


def written(text, shape=0, style=0, characters=0):
    """A paragraph as the writer makes it."""
    attributes = f'paraPrIDRef="{shape}" styleIDRef="{style}" pageBreak="0" columnBreak="0" merged="0"'
    return f'<hp:p id="0" {attributes}>{run(text, shape=characters)}</hp:p>'


def texts(data, section=0):
    return [one["text"] for one in quirebox.read(data, section=section)["paragraphs"]["paragraphs"]]


def control(element):
    return f"<hp:ctrl>{element}</hp:ctrl>"


def note(*paragraphs, attributes=""):
    return control(f"<hp:footNote{attributes}>{sublist(*paragraphs)}</hp:footNote>")


def moved(text):
    """Without the saved lines of the paragraph itself."""
    return text.removesuffix(LINES + "</hp:p>") + "</hp:p>"


FIRST = paragraph("<hp:secPr/>", "first", lines=LINE)
ANCHOR = paragraph("anchor", shape=2, style=1, lines=LINE).replace('charPrIDRef="0"', 'charPrIDRef="3"')
# The section remembers in which paragraph each of these stands.
PAGE_CONTROLS = [page_header("top"), control('<hp:pageNum pos="TOP_LEFT"/>'), control('<hp:colPr colCount="2"/>')]
LAST = paragraph(*PAGE_CONTROLS, note(paragraph("note", lines=LINE)), lines=LINE)
OTHER = paragraph("other", lines=LINE) * 2
DOCUMENT = package(OTHER, FIRST + ANCHOR + LAST)


@pytest.mark.parametrize("before", [False, True])
def test_new_paragraphs_look_like_their_anchor(before):
    edited, report = quirebox.insert_para(DOCUMENT, section=1, anchor=1, text=["a\t<", ""], before=before)
    new = [written(text, shape=2, style=1, characters=3) for text in ("a<hp:tab/>&lt;", "<hp:t/>")]
    middle = [*new, moved(ANCHOR)] if before else [ANCHOR, *new]
    assert entries(edited) == entries(package(OTHER, numbered(FIRST, *middle, moved(LAST))))
    assert list(report.items()) == [("inserted", 2), ("deleted", 0), ("warnings", [])]


def test_deleted_paragraphs_are_named_as_the_input_has_them():
    gone = paragraph("gone", lines=LINE)
    data = package(OTHER, FIRST + gone + ANCHOR + gone + LAST + gone)
    edited, report = quirebox.delete_para(data, section=1, indexes=(5, 1, 3))
    assert entries(edited) == entries(package(OTHER, numbered(FIRST, moved(ANCHOR), moved(LAST))))
    assert report == {"inserted": 0, "deleted": 3, "warnings": []}


def test_a_part_with_other_prefixes_gets_its_own():
    xml = section_xml(package(paragraph("a"))).replace("hp:", "").replace("xmlns:hp", "xmlns")
    edited, _ = quirebox.insert_para(package(entries={"Contents/section0.xml": xml}), section=0, anchor=0, text="b")
    assert texts(edited) == ["a", "b"] and "hp:" not in section_xml(edited)


def test_what_is_worth_a_warning():
    mark = control("<hp:indexmark><hp:firstKey>key</hp:firstKey></hp:indexmark>")
    data = package(paragraph("a", "<hp:ole/>") + paragraph(mark) + paragraph(mark, note(paragraph(mark))))

    edited, report = quirebox.insert_para(data, section=0, anchor=0, text="b\x0b&\x1f")
    assert texts(edited)[1] == "b&\x1f" and "<hp:ole/>" in section_xml(edited)
    assert [code for code, _ in warnings(report)] == ["CONTENT_LEFT_OUT", "XML_FORBIDDEN_CHARS_REMOVED"]

    _, report = quirebox.delete_para(data, section=0, indexes=[2, 1])
    assert warnings(report)[1:] == [
        ("INDEX_MARK_REMOVED", "deleting paragraph 0:2 removes 2 index-mark entries from the document index"),
        ("INDEX_MARK_REMOVED", "deleting paragraph 0:1 removes 1 index-mark entry from the document index"),
    ]


@pytest.mark.parametrize("path", SAMPLES, ids=lambda path: path.name)
def test_real_documents_are_edited_once_they_were_written_anew(path):
    saved = path.read_bytes()
    assert refusal(quirebox.insert_para, saved, section=0, anchor=0, text="x")[0] == "INPUT_ENTRIES_NOT_CARRIED"

    data = written_anew(saved)
    longer, _ = quirebox.insert_para(data, section=0, anchor=0, text=["하나", "둘"])
    assert texts(longer) == [texts(data)[0], "하나", "둘", *texts(data)[1:]]
    assert entries(quirebox.delete_para(longer, section=0, indexes=[1, 2])[0]) == entries(data)


def test_a_document_can_be_edited_again_once_one_of_its_charts_is_gone():
    tree = quirebox.to_json(package(paragraph("a") * 3))["document"]
    for number, one in enumerate(tree["document"]["sections"][0]["paragraphs"][1:]):
        data = {"Category": {"categories": ["a"], "series": [{"name": f"series {number}", "values": [1.0]}]}}
        chart = {"chart_type": "Bar", "data": data, "width": 9, "height": 9, "legend": "None", "grouping": "Clustered"}
        one["runs"][0]["content"] = {"Control": {"Chart": chart}}
    shorter, _ = quirebox.delete_para(quirebox.from_json(json.dumps(tree))[0], section=0, indexes=[1])
    longer, _ = quirebox.insert_para(shorter, section=0, anchor=0, text="b")
    assert re.findall(r"series \d", json.dumps(quirebox.to_json(longer))) == ["series 1"]


def test_ten_thousand_paragraphs_come_and_go():
    longer, _ = quirebox.insert_para(DOCUMENT, section=0, anchor=0, text=UserList(map(str, range(10_000))))
    shorter, _ = quirebox.delete_para(longer, section=0, indexes=range(10_000))
    assert texts(shorter) == ["9999", "other"]


# ---- Refusals

STRANDED = "deleting paragraph {}:{} would strand a reference (bookmark/cross-ref/object)"
BOOKMARK = control('<hp:bookmark name="here"/>')


def table_with(id):
    return table(["cell"]).replace("<hp:tbl", f'<hp:tbl id="{id}"')


@pytest.mark.parametrize(
    "content",
    [
        BOOKMARK,
        field("see there", kind="CROSSREF", RefType="TARGET_BOOKMARK", RefPath="?there;"),
        table_with(id=77),
        note("note", attributes=' instId="5"'),
        field("text", kind="MEMO", begin=sublist(paragraph(BOOKMARK))),
        f'<hp:container><hp:sz width="9" height="9"/>{text_box(paragraph(BOOKMARK))}</hp:container>',
    ],
    ids=["bookmark", "reference", "its target", "note", "in a memo", "in a group"],
)
def test_references_and_their_targets_stay(content):
    reference = field("Table 1", kind="CROSSREF", RefType="TARGET_TABLE", RefPath="?#77;")
    body = paragraph("a") + paragraph(table_with(id=76)) + paragraph(content)
    data = written_anew(package(paragraph(reference), body))
    assert refusal(quirebox.delete_para, data, section=1, indexes=[2]) == ("REFERENCE_STRANDED", STRANDED.format(1, 2))
    quirebox.delete_para(data, section=1, indexes=[1])  # nothing names this table


@pytest.mark.parametrize("end_id", ["7", ""])
def test_the_ends_of_a_field_go_together(end_id):
    begin = control('<hp:fieldBegin id="7" type="HYPERLINK"/>')
    end = control(f'<hp:fieldEnd beginIDRef="{end_id}"/>')
    data = package(paragraph("0") + paragraph(begin, "1") + paragraph(field("2")) + paragraph("3", end))
    for indexes in [1], [2, 3]:
        assert refusal(quirebox.delete_para, data, section=0, indexes=indexes)[1] == STRANDED.format(0, indexes[-1])
    assert texts(quirebox.delete_para(data, section=0, indexes=[2])[0]) == ["0", "1", "3"]
    assert not re.search("field(Begin|End)", section_xml(quirebox.delete_para(data, section=0, indexes=[3, 2, 1])[0]))


def insert(data=DOCUMENT, **arguments):
    return lambda: quirebox.insert_para(data, **{"section": 1, "anchor": 0, "text": "x"} | arguments)


def delete(*indexes, data=DOCUMENT, section=1):
    return lambda: quirebox.delete_para(data, section=section, indexes=indexes)


BREAKS = package(OTHER, FIRST + "".join(f'<hp:p {kind}Break="1">{run()}</hp:p>' for kind in ("page", "column")))
WITH_PREVIEW = package(OTHER, entries={"Preview/PrvText.txt": "", "Preview/PrvImage.png": ""})


@pytest.mark.parametrize(
    "edit, code, message",
    [
        (insert(b"", text=[]), "INSERT_TEXT_REQUIRED", "invalid input: insert_para needs at least one paragraph text"),
        (delete(data=b""), "DELETE_NO_TARGET", "invalid input: delete_para needs at least one paragraph index"),
        (insert(b"", text=["a", "b\r"]), "MULTI_PARAGRAPH_TEXT", "insertion text spans multiple paragraphs; use one "),
        (insert(b""), "STRUCTURAL_CODEC", "codec: ZIP error: "),
        (delete(0, data=package(paragraph(table()))), "STRUCTURAL_CODEC", "codec: codec failure: validate: "),
        (
            delete(9, data=WITH_PREVIEW),
            "INPUT_ENTRIES_NOT_CARRIED",
            "uncarried ZIP entries: Preview/PrvText.txt, Preview/PrvImage.png",
        ),
        (insert(section=2), "SECTION_OUT_OF_RANGE", "section 2 out of range (2 sections)"),
        (delete(0, section=2**64 - 1), "SECTION_OUT_OF_RANGE", f"section {2**64 - 1} out of range (2 sections)"),
        (insert(anchor=3), "PARAGRAPH_OUT_OF_RANGE", "paragraph 3 out of range in section 1 (3 paragraphs)"),
        (delete(0, 4, 0), "PARAGRAPH_OUT_OF_RANGE", "paragraph 4 out of range in section 1 (3 paragraphs)"),
        (delete(1, 1, 4), "DUPLICATE_TARGET", "paragraph 1:1 targeted twice"),
        (delete(1, data=BREAKS), "HARD_BREAK_LOSS", "deleting paragraph 1:1 would lose a hard page/column break"),
        (delete(0, 2, data=BREAKS), "HARD_BREAK_LOSS", "deleting paragraph 1:2 would lose a hard page/column break"),
        (delete(0, 1, 2), "EMPTY_SECTION", "edit would leave section 1 empty"),
        (
            delete(1, 0),
            "SECTION_PROPERTIES_PARAGRAPH",
            "paragraph 1:0 carries the section properties (secPr) and cannot be deleted",
        ),
        (
            insert(before=True),
            "INSERT_BEFORE_SECTION_PROPERTIES",
            "cannot insert before paragraph 1:0 — it carries the section properties (secPr)",
        ),
        (delete(2), "SELF_VERIFY_FAILED", "self-verify failed: document diverges at $.sections[1]."),
    ],
    ids=lambda value: value[:20] if isinstance(value, str) else "",
)
def test_refusals(edit, code, message):
    found, text = refusal(edit)
    assert found == code and text.startswith(message)


@pytest.mark.parametrize(
    "arguments, message",
    [
        ({"text": b"a"}, "text: expected a str or a sequence of str, got bytes"),
        ({"text": memoryview(b"a")}, "text: expected a str or a sequence of str, got memoryview"),
        ({"text": {"a"}}, "text: expected a str or a sequence of str, got set"),
        ({"text": ["a", 3]}, "text[1]: expected str, got int"),
        ({"text": 5, "before": 1}, "expected bool, not int"),
    ],
)
def test_texts_of_a_wrong_type(arguments, message):
    with pytest.raises(TypeError) as caught:
        insert(**arguments)()
    assert str(caught.value) == message
    assert hasattr(caught.value, "__notes__") == ("before" in arguments)
