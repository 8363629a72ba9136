"""Documents as JSON trees and back."""
import hashlib
import io
import json
import re
import subprocess
import sys
import xml.etree.ElementTree as ElementTree
import zipfile
from collections import Counter

import jsonschema
import pytest

import quirebox
from packages import NAMESPACES, SAMPLES, cell, field, package, page_header, paragraph, sublist, table, text_box
from quirebox import QuireboxError


def without_saved_lines(tree):
    """The tree as `from_json` writes it."""
    if isinstance(tree, list):
        return [without_saved_lines(item) for item in tree]
    if isinstance(tree, dict):
        return {key: without_saved_lines(value) for key, value in tree.items() if key != "layout_cache"}
    return tree


@pytest.mark.parametrize("path", SAMPLES, ids=lambda path: path.name)
def test_real_documents_survive(path):
    data = path.read_bytes()
    tree = quirebox.to_json(data)["document"]
    jsonschema.validate(tree, quirebox.schema(kind="exported-document"))

    text = json.dumps(tree)
    written, report = quirebox.from_json(text, base=data)
    again = quirebox.to_json(written)["document"]
    del again["styles"]["tabs"][len(tree["styles"]["tabs"]) :]  # every written package has the usual three
    assert without_saved_lines(again) == without_saved_lines(tree)
    assert report["paragraphs"] == sum(len(section["paragraphs"]) for section in tree["document"]["sections"])

    script = """if True:
        import sys, quirebox
        base = open(sys.argv[1], "rb").read()
        sys.stdout.buffer.write(quirebox.from_json(sys.stdin.read(), base=base)[0])"""
    output = subprocess.run([sys.executable, "-c", script, path], input=text.encode(), capture_output=True, check=True)
    assert output.stdout == written


def exported(*sections, **parts):
    return json.dumps(quirebox.to_json(package(*sections, **parts), styles=False)["document"])


def test_a_section_is_the_same_alone_and_in_its_document():
    target = table(["a"]).replace("<hp:tbl ", '<hp:tbl id="12" ')
    reference = field("1", kind="CROSSREF", RefPath="?#12;", RefType="TARGET_TABLE")
    data = package(paragraph(target), paragraph(reference))
    tree = quirebox.export_section(data, section=0)["section"]
    section = tree["section"]
    assert section == quirebox.to_json(data)["document"]["document"]["sections"][0]
    assert section["paragraphs"][0]["runs"][0]["content"]["Table"]["inst_id"] == 12
    assert quirebox.patch(data, section=0, patch=json.dumps(tree))[0] == data


def test_characters_that_xml_forbids_are_read_and_not_written():
    written, report = quirebox.from_json(exported(paragraph("a\x01b&#11;")))
    assert [warning["code"] for warning in report["warnings"]] == ["XML_FORBIDDEN_CHARS_REMOVED"]
    assert quirebox.read(written, section=0)["paragraphs"]["paragraphs"][0]["text"] == "ab"


def caption(*paragraphs):
    return f"<hp:caption>{sublist(*paragraphs)}</hp:caption>"


def test_one_warning_for_the_saved_lines_of_each_section():
    plain = paragraph("plain")
    saved = paragraph("plain", lines="<hp:lineseg/>")
    size = '<hp:sz width="1" height="1"/>'
    places = {
        "section[0].para[1]": plain + saved + saved,
        "section[1].para[1].cell[0][1].npara[0]": plain + paragraph(table([cell(plain), cell(saved)])),
        "section[2].para[0].textbox.npara[1]": paragraph(text_box(plain, saved)),
        "section[3].para[0].group[1].caption.npara[0]": paragraph(
            f"<hp:container>{size}<hp:rect>{size}</hp:rect><hp:rect>{size}{caption(saved)}</hp:rect></hp:container>"
        ),
        "section[4].para[0].memo.npara[0]": paragraph(
            f'<hp:ctrl><hp:fieldBegin type="MEMO">{sublist(saved)}</hp:fieldBegin></hp:ctrl>'
        ),
        "section[5].footer[0].npara[0]": paragraph(f"<hp:ctrl><hp:footer>{sublist(saved)}</hp:footer></hp:ctrl>"),
        "section[6]": paragraph('<hp:secPr masterPageCnt="1"/>'),
        None: plain,
    }
    master_page = f"<hm:masterPage {NAMESPACES}>{sublist(saved)}</hm:masterPage>"
    text = exported(*places.values(), entries={"Contents/masterpage0.xml": master_page})
    _, report = quirebox.from_json(text)
    assert [(warning["code"], warning["message"].split(":")[0]) for warning in report["warnings"]] == [
        ("LAYOUT_CACHE_DROPPED", f"layout cache dropped at {place}") for place in places if place
    ]


@pytest.mark.parametrize(
    "change, base, code, message",
    [
        (lambda text: text[:9], None, "JSON_PARSE_FAILED", "JSON error: EOF while parsing a string at line 1 column 9"),
        (lambda text: "{}", None, "JSON_PARSE_FAILED", "JSON error: missing field `document`"),
        (
            lambda text: text.replace('{"row": 0', '{"row": 1'),
            None,
            "GRID_ADDR_INVALID",
            "cell addr at document.sections[0].paragraphs[0].runs[0].content.Table.rows[0].cells[0] is (1, 0) but the"
            " derived grid anchor is (0, 0)",
        ),
        (
            lambda text: text.replace('"col_span": 1', '"col_span": 0'),
            b"no package",
            "VALIDATION_FAILED",
            "Document validation failed: Invalid span: col_span = 0 (section 0, paragraph 0, run 0, row 0, cell 0)",
        ),
        (str, b"no package", "DECODE_FAILED", "ZIP error: "),
        # What nobody could read again:
        (
            lambda text: text.replace('"char_shape_id": 0', '"char_shape_id": 100001'),
            None,
            "ENCODE_FAILED",
            "Invalid HWPX structure: charPrIDRef 100001 exceeds maximum allowed index 100000",
        ),
        (
            lambda text: text.replace('"is_header": false}]', '"is_header": true}]', 1),  # the inner table's last row
            None,
            "ENCODE_FAILED",
            "Invalid HWPX structure: non-leading table header row at index 1; header rows must form a leading block",
        ),
    ],
)
def test_trees_that_are_refused(change, base, code, message):
    inner = table(["a"], ["b"])
    text = exported(paragraph(table([cell(paragraph(inner))])))
    with pytest.raises(QuireboxError) as caught:
        quirebox.from_json(change(text), base=base)
    assert caught.value.code == code
    assert caught.value.message.startswith(message)


def test_a_base_gives_its_pictures_only():
    base = package(paragraph("old"), entries={"BinData/photo.png": b"pixels", "Contents/extra.xml": "<a/>"})
    text = exported(paragraph("new", '<hp:pic><hc:img binaryItemIDRef="photo.png"/></hp:pic>'))
    written, report = quirebox.from_json(text, base=base)
    assert report["warnings"] == []
    parts = zipfile.ZipFile(io.BytesIO(written))
    assert parts.read("BinData/photo.png") == b"pixels"
    assert "Contents/extra.xml" not in parts.namelist()
    assert 'href="BinData/photo.png"' in parts.read("Contents/content.hpf").decode()

    _, report = quirebox.from_json(text)
    assert [warning["message"] for warning in report["warnings"]] == [
        'image "BinData/photo.png" not embedded (file not found) — image dropped'
    ]


@pytest.mark.parametrize(
    "angle, sizes, around, size",
    [
        (90, '<hp:sz width="100" height="200"/>', "{}", (200, 100)),
        (45, '<hp:curSz width="200" height="100"/><hp:sz width="212" height="212"/>', "{}", (200, 100)),
        (45, '<hp:orgSz width="200" height="100"/><hp:curSz/><hp:sz width="212" height="212"/>', "{}", (200, 100)),
        (
            90,
            '<hp:orgSz width="200" height="100"/>',
            '<hp:container><hp:sz width="300" height="300"/>{}</hp:container>',
            (200, 100),
        ),
        (90, '<hp:sz width="9000" height="96380"/>', "{}", (48190, 4500)),  # as wide as the text
        (90, '<hp:sz width="50000" height="100000"/>', "{}", (50000, 25000)),  # as wide as it was
    ],
    ids=str,
)
def test_a_picture_that_loses_its_turn_keeps_its_proportions(angle, sizes, around, size):
    picture = f'<hp:pic>{sizes}<hp:rotationInfo angle="{angle}"/><hc:img binaryItemIDRef="a.png"/></hp:pic>'
    data = package(paragraph(around.format(picture)))
    tree = quirebox.export_section(data, section=0)["section"]
    shown = tree["section"]["paragraphs"][0]["runs"][0]["content"]["Image"]
    assert (shown["width"], shown["height"]) == size
    assert tree["section"] == quirebox.to_json(data)["document"]["document"]["sections"][0]
    assert '"width":%d,"height":%d' % size in quirebox.to_md(data, mode="lossless")[0]
    assert quirebox.patch(data, section=0, patch=json.dumps(tree))[0] == data


def test_documents_without_styles_get_the_default_ones():
    written, _ = quirebox.from_json(exported(paragraph("text")), base=None)
    fonts = quirebox.to_json(written)["document"]["styles"]["fonts"]
    assert {font["face_name"] for font in fonts} == {"함초롬돋움"}


def test_cells_are_exported_with_their_place_on_the_grid():
    whole = table([cell("a", rows=2), "a"], ["a"])
    with_hole = table(["a", "a"], ["a"])
    report = quirebox.to_json(package(paragraph(whole, with_hole)), styles=False)
    assert list(report["document"]) == ["document"]
    runs = report["document"]["document"]["sections"][0]["paragraphs"][0]["runs"]
    places = [[cell.get("addr") for row in run["content"]["Table"]["rows"] for cell in row["cells"]] for run in runs]
    assert places == [[{"row": 0, "col": 0}, {"row": 0, "col": 1}, {"row": 1, "col": 1}], [None, None, None]]
    assert [warning["code"] for warning in report["warnings"]] == ["TABLE_GRID_UNADDRESSABLE"]
    assert report["warnings"][0]["message"].startswith("table #1 in section 0 exported without grid addresses: ")


@pytest.mark.parametrize(
    "export, code, message",
    [
        (lambda: quirebox.to_json(b"PK"), "DECODE_FAILED", "ZIP error: "),
        (lambda: quirebox.export_section(b"PK", section=0), "DECODE_FAILED", "HWPX decode failed: ZIP error: "),
        (
            lambda: quirebox.export_section(package(paragraph("text")), section=1),
            "SECTION_OUT_OF_RANGE",
            "Section 1 does not exist (document has 1 sections)",
        ),
    ],
)
def test_exports_that_fail(export, code, message):
    with pytest.raises(QuireboxError) as caught:
        export()
    assert caught.value.code == code
    assert caught.value.message.startswith(message)


# ---- Where the texts of an exported section stand in the file


def slots_with_bytes(data, section):
    """Each slot's path, its text, and what stands at its place in the file."""
    tree = quirebox.export_section(data, section=section, styles=False)["section"]
    jsonschema.validate(tree, quirebox.schema(kind="exported-section"))
    assert list(tree) == ["section_index", "section", "preservation"]
    preservation = tree["preservation"]
    part = zipfile.ZipFile(io.BytesIO(data)).read(preservation["section_path"])
    assert preservation["section_sha256"] == hashlib.sha256(part).hexdigest()

    for slot in preservation["text_slots"]:
        ((kind, place),) = slot["locator"].items()
        if kind == "TextElement":
            assert part[place["element_start"] :].startswith(b"<hp:t")
            assert part[: place["element_end"]].endswith(b">")
            content = part[place["content_start"] : place["content_end"]].decode()
            assert slot["has_inline_markup"] == ("<hp:" in content)
        else:
            content = part[place["run_start"] : place["run_end"]].decode()
            assert content.startswith("<hp:run") and not slot["has_inline_markup"]
        yield slot["path"], slot["original_text"], content


def text_of(element):
    """The text of an hp:t element, by another reader than ours."""
    marks = {"lineBreak": "\n", "tab": "\t", "fwSpace": "\x1f", "nbSpace": "\xa0"}
    inner = (marks.get(child.tag.split("}")[1], "") + (child.tail or "") for child in element)
    return (element.text or "") + "".join(inner)


@pytest.mark.parametrize("path", SAMPLES, ids=lambda path: path.name)
def test_all_texts_of_real_documents_have_their_place(path):
    data = path.read_bytes()
    found = Counter()
    for _, text, content in slots_with_bytes(data, section=0):
        if text:
            assert text_of(ElementTree.fromstring(f"<hp:t {NAMESPACES}>{content}</hp:t>")) == text
            found[text] += 1

    root = ElementTree.fromstring(zipfile.ZipFile(path).read("Contents/section0.xml"))
    name = "{http://www.hancom.co.kr/hwpml/2011/paragraph}"
    # What memos, groups and links say cannot be changed in place.
    for holder in [*root.iter(name + "fieldBegin"), *root.iter(name + "container")]:
        del holder[:]
    texts, fields = [], []
    for element in root.iter():
        if element.tag == name + "fieldBegin":
            fields.append(element.get("type"))
        elif element.tag == name + "fieldEnd":
            fields.pop()
        elif element.tag == name + "t" and "HYPERLINK" not in fields:
            texts.append(text_of(element))
    assert found == Counter(filter(None, texts))


@pytest.mark.parametrize(
    "contents, slots",
    [
        (["a&amp;", "<hp:t/>", "<hp:t>b<!--c-->d</hp:t >"], {"runs[0].text": "a&amp;", "runs[1].text": "b<!--c-->d"}),
        (["<hp:t/>"], {"runs[0].text": '<hp:run charPrIDRef="0"><hp:t/></hp:run>'}),
        ([field("one"), "two"], {"runs[0].control.field": "one", "runs[1].text": "two"}),
        # No single element holds what these fields show.
        ([field("o", "ne"), field(), "two"], {"runs[2].text": "two"}),
        ([field("link", kind="HYPERLINK"), field("text", kind="MAILMERGE")], {"runs[1].text": "text"}),
        ([field("anchor", kind="MEMO")], {"runs[0].control.memo.anchor_runs[0].text": "anchor"}),
        (["body", page_header("top")], {"runs[0].text": "body", "header.paragraphs[0].runs[0].text": "top"}),
        (
            [page_header("one"), "body", page_header("two")],
            {
                "runs[0].text": "body",
                "headers[0].paragraphs[0].runs[0].text": "one",
                "headers[1].paragraphs[0].runs[0].text": "two",
            },
        ),
        (
            [f"<hp:connectLine><hp:startPt/><hp:endPt/>{caption(paragraph('line'))}</hp:connectLine>"],
            {"runs[0].control.connect_line.caption.paragraphs[0].runs[0].text": "line"},
        ),
    ],
)
def test_places_of_sublist(contents, slots):
    found = slots_with_bytes(package(paragraph("other section"), paragraph(*contents)), section=1)
    assert {path.removeprefix("paragraphs[0]."): content for path, _, content in found} == slots


def test_references_find_their_objects_again():
    reference = field("Table 1", kind="CROSSREF", RefType="TARGET_TABLE", RefPath="?#77;")
    one, other = (table(["cell"]).replace("<hp:tbl", f'<hp:tbl id="{id}"') for id in (76, 77))
    tree = quirebox.to_json(package(paragraph(page_header(paragraph(reference))) + paragraph(one) + paragraph(other)))["document"]
    tree["document"]["sections"][0]["paragraphs"].append(tree["document"]["sections"][0]["paragraphs"][2])
    written, _ = quirebox.from_json(json.dumps(tree))
    section = zipfile.ZipFile(io.BytesIO(written)).read("Contents/section0.xml").decode()
    ids = re.findall('<hp:tbl id="(.*?)"', section)
    assert ids[1] == "77" and len(set(ids)) == 3
    assert "#77" in section
