"""seeds.py TARGET FOLDER writes what a fuzz target starts from: small documents, and those in QUIREBOX_SAMPLES."""
import io
import json
import sys
import zipfile
from contextlib import suppress
from pathlib import Path

import pages
from packages import NAMESPACES, SAMPLES, cell, field, package, page_header, paragraph, sublist, table, text_box
from test_convert_hwp5 import HWP5_SAMPLES, section_streams
from test_to_pdf import PICTURES

import quirebox

LARGEST = 100_000  # bytes; larger seeds cost more time than they find
SIZE = '<hp:sz width="9" height="9"/>'
PARAGRAPHS = [
    paragraph("one<hp:tab/>two", lines='<hp:lineseg textpos="0"/><hp:lineseg textpos="3"/>'),
    paragraph(field("value", name="name"), field("link", kind="HYPERLINK", Path="a.kr"), field("a", kind="MEMO")),
    paragraph(table([cell("A", rows=2), "B"], [cell(paragraph(table(["C"])))], caption="caption")),
    paragraph(page_header("header"), f'<hp:container>{SIZE}{text_box("box")}</hp:container>'),
]
SHAPES = "line rect ellipse polygon curve connectLine textart equation pic".split()
SHAPE = SIZE + '<hp:script>x</hp:script><hc:img binaryItemIDRef="a"/>' + '<hc:pt x="1" y="2"/>' * 3
POINTS = '<pt idx="0"><v>1</v></pt>'
OTHER_PARTS = {
    "Chart/chart1.xml": f"<c><chart><plotArea><barChart><ser><cat>{POINTS}</cat><val>{POINTS}</val></ser></barChart>"
    "</plotArea></chart></c>",
    "Contents/masterpage0.xml": f"<masterPage {NAMESPACES}>{sublist('behind')}</masterPage>",
}
CHART = f'<hp:switch><hp:case><hp:chart chartIDRef="Chart/chart1.xml">{SIZE}</hp:chart></hp:case></hp:switch>'
SMALL = [
    *(package(text) for text in PARAGRAPHS),
    *(package(paragraph(f"<hp:{name}>{SHAPE}</hp:{name}>")) for name in SHAPES),
    package(paragraph('<hp:secPr masterPageCnt="1"/>', CHART), entries=OTHER_PARTS),
]
DOCUMENTS = SMALL + [path.read_bytes() for path in SAMPLES]


def package_seeds():
    yield from SMALL
    zipfile.ZIP64_LIMIT = 1  # all numbers in their long form
    yield package(PARAGRAPHS[0], entries={"BinData/그림.png": "picture"})


def parts_seeds():
    names = "Contents/section0.xml Contents/header.xml Contents/content.hpf Chart/chart1.xml Contents/masterpage0.xml"
    for document in DOCUMENTS:
        archive = zipfile.ZipFile(io.BytesIO(document))
        yield b"\f".join(archive.read(name) if name in archive.namelist() else b"" for name in names.split())


def tree_seeds():
    for document in DOCUMENTS:
        with suppress(quirebox.QuireboxError):  # a sample may be one that is refused
            for styles in (False, True):
                tree = quirebox.to_json(document, styles=styles)["document"]
                yield json.dumps(tree, ensure_ascii=False, separators=(",", ":")).encode()


def markdown_seeds():
    yield b"# a\n\n> - [x] b[^1] $c_1$ &copy; ![d](e)\n\n[^1]: `f`\n\ng|h\n-|-"
    for document in DOCUMENTS:
        yield quirebox.to_md(document, mode="lossless")[0].encode()


def hwp5_seeds():
    for path in HWP5_SAMPLES:
        yield path.read_bytes()
        yield from section_streams(path)


def layout_seeds():
    lines = [pages.line(), pages.line(start=2)]
    tall = pages.cell(pages.para("a b", lines=lines), height=70000)
    notes = (pages.control(kind, pages.paragraphs("note")) for kind in ("footNote", "endNote", "header"))
    for document in [
        pages.document(pages.para("a b", *notes, pages.control("colPr", colCount=2), lines=lines)),
        pages.document(pages.beside(pages.table([pages.cell("head", header=1)], [tall])), pages.para("after")),
        *DOCUMENTS[len(SMALL) :],
    ]:
        archive = zipfile.ZipFile(io.BytesIO(document))
        yield archive.read("Contents/section0.xml") + b"\f" + archive.read("Contents/header.xml")


def bitmap_seeds():
    yield from (file for kind, file in PICTURES.items() if kind.startswith("BMP"))


if __name__ == "__main__":
    target, folder = sys.argv[1:]
    for number, seed in enumerate(globals()[f"{target}_seeds"]()):
        if len(seed) <= LARGEST:
            Path(folder, f"seed-{number}").write_bytes(seed)
