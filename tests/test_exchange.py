"""Documents as JSON trees and back."""
import io
import json
import subprocess
import sys
import zipfile

import jsonschema
import pytest

import quirebox
from packages import NAMESPACES, SAMPLES, package, paragraph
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
    assert without_saved_lines(quirebox.to_json(written)["document"]) == without_saved_lines(tree)
    assert report["paragraphs"] == sum(len(section["paragraphs"]) for section in tree["document"]["sections"])

    script = """if True:
        import sys, quirebox
        base = open(sys.argv[1], "rb").read()
        sys.stdout.buffer.write(quirebox.from_json(sys.stdin.read(), base=base)[0])"""
    output = subprocess.run([sys.executable, "-c", script, path], input=text.encode(), capture_output=True, check=True)
    assert output.stdout == written


def exported(*sections, **parts):
    return json.dumps(quirebox.to_json(package(*sections, **parts), styles=False)["document"])


def texts(*paragraphs):
    return f"<hp:subList>{''.join(paragraphs)}</hp:subList>"


def table(*rows):
    """Each cell is given by its paragraph and its spans."""
    cells = '<hp:tc>{}<hp:cellSpan colSpan="{}" rowSpan="{}"/></hp:tc>'
    rows = [f"<hp:tr>{''.join(cells.format(texts(text), *spans) for text, *spans in row)}</hp:tr>" for row in rows]
    return f'<hp:tbl rowCnt="{len(rows)}">{"".join(rows)}</hp:tbl>'


def test_one_warning_for_the_saved_lines_of_each_section():
    plain = paragraph("plain")
    saved = plain.replace("</hp:p>", "<hp:linesegarray><hp:lineseg/></hp:linesegarray></hp:p>")
    size = '<hp:sz width="1" height="1"/>'
    caption = f"<hp:caption>{texts(saved)}</hp:caption>"
    places = {
        "section[0].para[1]": plain + saved + saved,
        "section[1].para[1].cell[0][1].npara[0]": plain + paragraph(table([(plain, 1, 1), (saved, 1, 1)])),
        "section[2].para[0].textbox.npara[1]": paragraph(
            f"<hp:rect>{size}<hp:drawText>{texts(plain, saved)}</hp:drawText></hp:rect>"
        ),
        "section[3].para[0].group[1].caption.npara[0]": paragraph(
            f"<hp:container>{size}<hp:rect>{size}</hp:rect><hp:rect>{size}{caption}</hp:rect></hp:container>"
        ),
        "section[4].para[0].memo.npara[0]": paragraph(
            f'<hp:ctrl><hp:fieldBegin type="MEMO">{texts(saved)}</hp:fieldBegin></hp:ctrl>'
        ),
        "section[5].footer[0].npara[0]": paragraph(f"<hp:ctrl><hp:footer>{texts(saved)}</hp:footer></hp:ctrl>"),
        "section[6]": paragraph('<hp:secPr masterPageCnt="1"/>'),
        None: plain,
    }
    master_page = f"<hm:masterPage {NAMESPACES}>{texts(saved)}</hm:masterPage>"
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
    ],
)
def test_trees_that_are_refused(change, base, code, message):
    text = exported(paragraph(table([(paragraph("a"), 1, 1)])))
    with pytest.raises(QuireboxError) as caught:
        quirebox.from_json(change(text), base=base)
    assert caught.value.code == code
    assert caught.value.message.startswith(message)


def test_a_base_gives_its_pictures_only():
    base = package(paragraph("old"), entries={"BinData/photo.png": b"pixels", "Contents/extra.xml": "<a/>"})
    written, _ = quirebox.from_json(exported(paragraph("new")), base=base)
    parts = zipfile.ZipFile(io.BytesIO(written))
    assert parts.read("BinData/photo.png") == b"pixels"
    assert "Contents/extra.xml" not in parts.namelist()
    assert 'href="BinData/photo.png"' in parts.read("Contents/content.hpf").decode()


def test_documents_without_styles_get_the_default_ones():
    written, _ = quirebox.from_json(exported(paragraph("text")), base=None)
    fonts = quirebox.to_json(written)["document"]["styles"]["fonts"]
    assert {font["face_name"] for font in fonts} == {"함초롬돋움"}


def test_cells_are_exported_with_their_place_on_the_grid():
    cell = paragraph("cell")
    whole = table([(cell, 1, 2), (cell, 1, 1)], [(cell, 1, 1)])
    with_hole = table([(cell, 1, 1), (cell, 1, 1)], [(cell, 1, 1)])
    report = quirebox.to_json(package(paragraph(whole, with_hole)), styles=False)
    assert list(report["document"]) == ["document"]
    runs = report["document"]["document"]["sections"][0]["paragraphs"][0]["runs"]
    places = [[cell.get("addr") for row in run["content"]["Table"]["rows"] for cell in row["cells"]] for run in runs]
    assert places == [[{"row": 0, "col": 0}, {"row": 0, "col": 1}, {"row": 1, "col": 1}], [None, None, None]]
    assert [warning["code"] for warning in report["warnings"]] == ["TABLE_GRID_UNADDRESSABLE"]
    assert report["warnings"][0]["message"].startswith("table #1 in section 0 exported without grid addresses: ")


def test_documents_that_cannot_be_read():
    with pytest.raises(QuireboxError) as caught:
        quirebox.to_json(b"PK")
    assert (caught.value.code, caught.value.hint) == ("DECODE_FAILED", "Check that the file is a valid HWPX document")
