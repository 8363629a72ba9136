"""Edited texts of an exported section go back into the file, and nothing else changes."""
import json
import random
import re

import pytest
from edit_check import LINE, entries, refusal, section_xml, warnings
from packages import NAMESPACES, SAMPLES, field, package, page_header, paragraph, sublist, table, text_box

import quirebox
from quirebox import QuireboxError

JSON_NAMES = {
    "table": "content.Table",
    "image": "content.Image",
    "control": "content.Control",
    "textbox": "TextBox",
    "header": "headers[0]",
    "footer": "footers[0]",
    "text": "content.Text",
    "field": "Field.display_text",
} | {kind: kind.title() for kind in ("memo", "footnote", "endnote", "ellipse", "polygon", "rect", "line")}


def put(tree, path, value):
    """Sets what a path such as "section.paragraphs[0].page_break" leads to."""
    *steps, last = (int(step) if step.isdigit() else step for step in re.findall(r"\w+", path))
    for step in steps:
        tree = tree[step]
    tree[last] = value


def put_text(tree, slot_path, text):
    put(tree["section"], re.sub(r"\w+", lambda name: JSON_NAMES.get(name[0], name[0]), slot_path), text)


def export(data, section=0):
    return quirebox.export_section(data, section=section)["section"]


def patch(data, tree):
    return quirebox.patch(data, section=tree["section_index"], patch=json.dumps(tree))


def patch_texts(data, *texts, section=0):
    """Gives the slots these texts, in their order."""
    tree = export(data, section)
    for slot, text in zip(tree["preservation"]["text_slots"], texts, strict=True):
        put_text(tree, slot["path"], text)
    return patch(data, tree)


@pytest.mark.parametrize("path", SAMPLES, ids=lambda path: path.name)
def test_one_text_of_a_real_document_changes_and_no_other_byte(path):
    data = path.read_bytes()
    tree = export(data)
    assert patch(data, tree)[0] == data

    slots = [slot for slot in tree["preservation"]["text_slots"] if slot["original_text"]]
    plain = [slot for slot in slots if not slot["has_inline_markup"]]
    for slot in random.Random(0).sample(plain, min(len(plain), 4)):
        put_text(tree, slot["path"], "새 글" + slot["original_text"])
        patched, _ = patch(data, tree)
        put_text(tree, slot["path"], slot["original_text"])

        start = slot["locator"]["TextElement"]["content_start"]
        assert entries(patched) == [
            (name, method, old[:start] + "새 글".encode() + old[start:] if name == "Contents/section0.xml" else old)
            for name, method, old in entries(data)
        ]
        found = quirebox.diff(data, revised=patched)["semantic"]
        assert len(found["cells"] + found["paragraphs"] + found["raw"]) == 1


def test_texts_change_wherever_they_stand():
    def document(*texts):
        body, value, caption, cell, box, note, anchor, top = texts
        footnote = f"<hp:ctrl><hp:footNote>{sublist(note)}</hp:footNote></hp:ctrl>"
        return package(
            paragraph("other section"),
            paragraph(page_header(top), body, field(value), lines=LINE)  # the header is the last slot, but stands first
            + paragraph(table([cell], caption=caption), text_box(box), footnote, field(anchor, kind="MEMO")),
        )

    texts = [f"the new text number {number}" for number in range(8)]
    patched, report = patch_texts(document(*"abcdefgh"), *texts, section=1)
    assert entries(patched) == entries(document(*texts))
    assert report == {"section": 1, "warnings": []}


MARKS = "a<hp:tab/>b<hp:lineBreak/>c<hp:lineBreak/><hp:fwSpace/><hp:nbSpace/>"


@pytest.mark.parametrize(
    "before, text, after",
    [
        ("<hp:run><hp:t>old</hp:t></hp:run>", "<&>\"'", "<hp:run><hp:t>&lt;&amp;&gt;&quot;'</hp:t></hp:run>"),
        ("<hp:run><hp:t>old</hp:t></hp:run>", "a\tb\nc\r\n\x1f\xa0", f"<hp:run><hp:t>{MARKS}</hp:t></hp:run>"),
        ('<hp:run><hp:t x="1">o<!---->ld</hp:t ></hp:run>', "", '<hp:run><hp:t x="1"></hp:t ></hp:run>'),
        (
            '<run xmlns="urn:x"><t>old</t></run>',
            "a\tb",
            '<run xmlns="urn:x"><t>a<tab/>b</t></run>',
        ),
        # Paragraphs without text.
        ("<hp:run /><hp:run/>", "new", "<hp:run ><hp:t>new</hp:t></hp:run><hp:run/>"),
        ("<hp:run><hp:t/></hp:run>", "new", "<hp:run><hp:t>new</hp:t></hp:run>"),
        (
            "<hp:run><hp:t><hp:markpenEnd/></hp:t></hp:run>",
            "new",
            "<hp:run><hp:t><hp:markpenEnd/></hp:t><hp:t>new</hp:t></hp:run>",
        ),
    ],
)
def test_how_a_text_is_written(before, text, after):
    patched, _ = patch_texts(package(f"<hp:p>{before}</hp:p>"), text)
    assert entries(patched) == entries(package(f"<hp:p>{after}</hp:p>"))


def test_an_empty_paragraph_and_the_header_in_it_get_their_own_texts():
    patched, _ = patch_texts(package(paragraph(page_header(paragraph("<hp:t/>")))), "body", "top")
    assert entries(patched) == entries(package(paragraph(page_header("top"), "body")))


def test_characters_that_xml_cannot_hold_are_reported_behind_the_warnings_of_reading():
    patched, report = patch_texts(package(paragraph("a", "<hp:ole/>", "b")), "c\x0b", "\0d\uffff")
    assert section_xml(patched) == section_xml(package(paragraph("c", "<hp:ole/>", "d")))
    assert [code for code, _ in warnings(report)] == ["CONTENT_LEFT_OUT", "XML_FORBIDDEN_CHARS_REMOVED"]
    assert warnings(report)[1][1] == "removed 3 XML-forbidden character(s) from hp:t in Contents/section0.xml"


# ---- Refusals

FORM = package(
    paragraph('<hp:secPr masterPageCnt="1"/>', "plain")
    + paragraph('a<hp:tab width="100"/>b')
    + paragraph(field("o", "ne"), field("value"), field())
    + paragraph(field("link", kind="HYPERLINK"), table(["cell"])),
    entries={"Contents/masterpage0.xml": f"<masterPage {NAMESPACES}>{sublist('behind')}</masterPage>"},
)
PLAIN, TABBED, FIELDS, OBJECTS = (f"section.paragraphs[{index}].runs" for index in range(4))
WIDE_TAB = {"InlineText": {"segments": [{"Tab": {"width": 9, "leader": 0, "tab_type": 0}}]}}
ANEW = "; re-export the section with the current to-json command"
STALE = "stale or tampered preservation metadata" + ANEW
STRUCTURE = "preserving patch currently supports text-only section edits; structural change detected"
MASTER_PAGES = "preserving patch does not support master page edits yet; master pages live outside section XML"
MARKUP = "preserving patch does not support editing text-slot 'paragraphs{}' with inline HWPX markup yet"


@pytest.mark.parametrize(
    "changes, reason",
    [
        ({"preservation": None}, "missing preservation metadata" + ANEW),
        (
            {"preservation.section_path": "x", "preservation.preservation_version": 1},
            "preservation metadata targets 'x' but patch requested 'Contents/section0.xml'",
        ),
        ({"preservation.preservation_version": 1}, "preservation metadata version 1 is unsupported" + ANEW),
        (
            {"styles.fonts": [{"id": 0, "face_name": "x", "lang": "HANGUL"}], "section.master_pages": None},
            "preserving patch does not support style-store changes yet",
        ),
        ({"section.master_pages": None}, MASTER_PAGES),
        ({"section.master_pages[0].paragraphs[0].runs[0].content.Text": "x"}, MASTER_PAGES),
        ({PLAIN + "[0].char_shape_id": 1, "preservation.section_sha256": "0"}, STRUCTURE),
        ({"section.page_settings.landscape": True}, STRUCTURE),
        ({OBJECTS + "[0].content.Control.Hyperlink.text": "x"}, STRUCTURE),
        (
            {"preservation.section_sha256": "0"},
            "preservation metadata hash mismatch for 'Contents/section0.xml': expected 0 actual "
            + export(FORM)["preservation"]["section_sha256"],
        ),
        ({"preservation.text_slots[0].locator.TextElement.content_end": 2**40}, STALE),
        ({"preservation.text_slots[0].original_text": "x"}, STALE),
        ({"preservation.text_slots[0].path": "x"}, STALE),
        ({"preservation.text_slots[1].has_inline_markup": False}, STALE),
        ({"preservation.text_slots": []}, STALE),
        ({"preservation.text_slots": export(FORM)["preservation"]["text_slots"] * 2}, STALE),
        (
            {FIELDS + "[1].content.Control.Field.display_text": ""},
            "replacement semantic text-slot count mismatch: expected 5 actual 4",
        ),
        (
            {FIELDS + f"[{run}].content.Control.Field.display_text": text for run, text in [(1, ""), (2, "x")]},
            "replacement text-slot path mismatch at index 3: expected 'paragraphs[2].runs[1].control.field' "
            "actual 'paragraphs[2].runs[2].control.field'",
        ),
        ({TABBED + "[0].content": {"Text": "a\tc"}}, MARKUP.format("[1].runs[0].text")),
        ({TABBED + "[0].content.InlineText.segments[1].Tab.width": 0}, MARKUP.format("[1].runs[0].text")),
        ({PLAIN + "[0].content": WIDE_TAB}, MARKUP.format("[0].runs[0].text")),
        ({FIELDS + "[0].content.Control.Field.display_text": "x"}, MARKUP.format("[2].runs[0].control.field")),
    ],
)
def test_changes_that_cannot_be_made(changes, reason):
    tree = export(FORM)
    assert patch(FORM, tree)[0] == FORM
    for path, value in changes.items():
        put(tree, path, value)
    assert refusal(patch, FORM, tree) == ("PATCH_FAILED", "Preserving patch failed: Invalid HWPX structure: " + reason)


@pytest.mark.parametrize(
    "data, section, changes, code, message",
    [
        (b"", 0, {"section_index": -1}, "JSON_PARSE_FAILED", "JSON error: invalid value"),
        (b"", 0, {OBJECTS + "[1].content.Table.rows[0].cells[0].addr.col": 1}, "GRID_ADDR_INVALID", "cell addr at "),
        (b"", 1, {}, "DECODE_FAILED", "HWPX decode failed: ZIP error: "),
        (FORM, 1, {}, "SECTION_INDEX_MISMATCH", "Requested section 1 but JSON contains section 0 data"),
        (FORM, 1, {"section_index": 1}, "SECTION_OUT_OF_RANGE", "Section 1 does not exist (document has 1 sections)"),
        (package("<hp:p>"), 0, {}, "PATCH_FAILED", "Preserving patch failed: XML parse error in "),
    ],
    ids=lambda value: value if isinstance(value, str) else "",
)
def test_the_tree_is_checked_before_the_package(data, section, changes, code, message):
    tree = export(FORM)
    for path, value in changes.items():
        put(tree, path, value)
    found, text = refusal(quirebox.patch, data, section=section, patch=json.dumps(tree))
    assert found == code and text.startswith(message)


def test_an_invalid_document_is_refused():
    data = package(paragraph("text"), paragraph(table()))
    assert refusal(patch_texts, data, "new")[1].startswith("Preserving patch failed: Core error: ")


def test_a_damaged_tree_is_refused_or_changes_texts_only():
    text = json.dumps(export(FORM))
    values = list(re.finditer(r'(?<=: )("[^"]*"|\w+)', text))
    markup = re.findall("<.*?>", section_xml(FORM))
    for value in values:
        for odd in ['"</hp:t>"', "4294967295", "null", "[]"]:
            try:
                patched, _ = quirebox.patch(FORM, section=0, patch=text[: value.start()] + odd + text[value.end() :])
            except QuireboxError:
                continue
            assert re.findall("<.*?>", section_xml(patched)) == markup
