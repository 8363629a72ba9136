"""seeds.py TARGET FOLDER writes what a fuzz target starts from: small documents, and excerpts of QUIREBOX_SAMPLES."""
import io
import json
import sys
import zipfile
import zlib
from collections import Counter
from contextlib import suppress
from pathlib import Path
from xml.etree import ElementTree

import olefile
import pages
from packages import NAMESPACES, SAMPLES, cell, field, package, page_header, paragraph, sublist, table, text_box
from test_convert_hwp5 import CTRL_HEADER, HWP5_SAMPLES, section_streams
from test_to_pdf import EQUATION, PICTURES, PLACES

import quirebox

LARGEST = 32_768  # bytes; larger seeds cost more time than they find
EDITS = 10  # in edits.cpp; the size of a package chooses one
SECTION, HEADER = "Contents/section0.xml", "Contents/header.xml"
MASTER_PAGE, PICTURE = "Contents/masterpage0.xml", "BinData/a.bin"
SIZE = '<hp:sz width="9" height="9"/>'
PARAGRAPHS = [
    paragraph("one<hp:tab/>two", lines='<hp:lineseg textpos="0"/><hp:lineseg textpos="3"/>'),
    paragraph(field("value", name="name"), field("link", kind="HYPERLINK", Path="a.kr"), field("a", kind="MEMO")),
    paragraph(table([cell("A", rows=2), "B"], [cell(paragraph(table(["C"])))], caption="caption")),
    paragraph("□ (인)", table(["A", ""])),
    paragraph(page_header("header"), f'<hp:container>{SIZE}{text_box("box")}</hp:container>'),
]
SHAPES = "line rect ellipse polygon curve connectLine textart equation pic".split()
SHAPE = SIZE + '<hp:script>x</hp:script><hc:img binaryItemIDRef="a"/>' + '<hc:pt x="1" y="2"/>' * 3
POINTS = '<pt idx="0"><v>1</v></pt>'
OTHER_PARTS = {
    "Chart/chart1.xml": f"<c><chart><plotArea><barChart><ser><cat>{POINTS}</cat><val>{POINTS}</val></ser></barChart>"
    "</plotArea></chart></c>",
    MASTER_PAGE: f"<masterPage {NAMESPACES}>{sublist('behind')}</masterPage>",
}
CHART = f'<hp:switch><hp:case><hp:chart chartIDRef="Chart/chart1.xml">{SIZE}</hp:chart></hp:case></hp:switch>'
SMALL = [
    *(package(paragraph("first") + text + paragraph("last")) for text in PARAGRAPHS),  # so that one can be deleted
    *(package(paragraph(f"<hp:{name}>{SHAPE}</hp:{name}>")) for name in SHAPES),
    package(paragraph('<hp:secPr masterPageCnt="1"/>', CHART), entries=OTHER_PARTS),
]


def first_two(items, kind):
    """Of each kind."""
    seen = Counter()
    for item in items:
        seen[kind(item)] += 1
        if seen[kind(item)] <= 2:
            yield item


def readable(paths, read):
    """What `read` makes of each sample that it can read: a folder may also hold encrypted files, or other formats."""
    for path in paths:
        try:
            yield read(path)
        except Exception as error:  # each library has errors of its own
            print(f"passed over {path.name}: {error}", file=sys.stderr)


def package_parts(path):
    quirebox.validate(path.read_bytes())
    archive = zipfile.ZipFile(path)
    return {name: ElementTree.parse(archive.open(name)).getroot() for name in (SECTION, HEADER)}


def excerpts():
    """Packages of one paragraph of a sample, for each that shows an element which none before did."""
    known = set()
    for parts in readable(SAMPLES, package_parts):
        for parent in parts[HEADER].iter():
            parent[:] = list(first_two(parent, lambda child: child.tag))
        for one in list(parts[SECTION]):
            shown = {element.tag for element in one.iter()}
            if not shown <= known and len(ElementTree.tostring(one, "utf-8")) < LARGEST / 2:
                known |= shown
                parts[SECTION][:] = [one]
                yield package(entries={name: ElementTree.tostring(it, "utf-8") for name, it in parts.items()})


DOCUMENTS = [*SMALL, *excerpts()]


def package_seeds():
    yield from SMALL
    zipfile.ZIP64_LIMIT = 1  # all numbers in their long form
    yield package(PARAGRAPHS[0], entries={"BinData/그림.png": "picture"})


def parts_seeds():
    names = SECTION, HEADER, "Contents/content.hpf", *OTHER_PARTS
    for document in DOCUMENTS:
        archive = zipfile.ZipFile(io.BytesIO(document))
        parts = b"\f".join(archive.read(name) if name in archive.namelist() else b"" for name in names)
        for padding in range(EDITS if document in SMALL[: len(PARAGRAPHS)] else 1):
            yield parts.replace(b"\f", b" " * padding + b"\f", 1)


def tree_seeds():
    for document in DOCUMENTS:
        with suppress(quirebox.QuireboxError):  # a sample may be one that is refused
            for styles in (False, True):
                tree = quirebox.to_json(document, styles=styles)["document"]
                yield json.dumps(tree, ensure_ascii=False, separators=(",", ":")).encode()


def request_seeds():
    text = "a □ (인)\n\n| b | c |\n|-|-|\n| d | |\n\n**e** [f](http://g.kr)[^1]\n\n[^1]: h"
    form = quirebox.convert_md(text)[0]
    plan = quirebox.stamp_plan(form)
    markers = [it | {"action": {"field": {"name": it["pattern"]}}} for it in plan["text"]]
    label = {"at": {"row": 1, "col": 0}, "text": "d"}
    cells = [{"table": 0, "at": [1, 1], "label": label, "action": {"field": {"name": "n", "hint": "h"}}}]
    section = quirebox.export_section(form, section=0, styles=False)["section"]
    section["section"]["paragraphs"][0]["runs"][0]["content"]["Text"] = "changed"
    versioned = {"schema_version": 2, "source_sha256": "DIGEST", "text": markers, "cells": cells}
    for request in (markers, versioned, section):
        yield f"{json.dumps(request, ensure_ascii=False)}\f{text}".encode()


def equation_seeds():
    yield from (b"{a} over {b} + root 3 of x_i^2'", b"LEFT ( sum from a to b rm c RIGHT )", b'cases {a & "b" # vec c}')
    yield from (Path(__file__).parents[1] / "src/markdown/equation/keywords.cpp").read_bytes().splitlines()


def markdown_seeds():
    yield b"---\ntitle: a\nauthor: 'b'\ndate: 2026-01-02\ntemplate: default\nkeywords: [c, d]\ne: {f: g}\n---\ne"
    yield b"# a\n\n> - [x] b[^1] $c_1$ &copy; ![d](e)\n\n[^1]: `f`\n\ng|h\n-|-"
    for document in DOCUMENTS:
        yield quirebox.to_md(document, mode="lossless")[0].encode()


def compound_seeds():
    yield from (path.read_bytes() for path in HWP5_SAMPLES)


def records(stream):
    """The tag, level and bytes of each."""
    while stream:
        header, long_size = (int.from_bytes(stream[place : place + 4], "little") for place in (0, 4))
        end = 4 + (header >> 20) if header >> 20 < 0xFFF else 8 + long_size
        yield header & 0x3FF, header >> 10 & 0x3FF, stream[:end]
        stream = stream[end:]


def hwp5_streams(path):
    quirebox.convert_hwp5(path.read_bytes())
    file = olefile.OleFileIO(str(path))
    info, summary = (file.openstream(name).read() for name in ("DocInfo", "\5HwpSummaryInformation"))
    info = zlib.decompress(info, -15) if file.openstream("FileHeader").read()[36] & 1 else info
    return section_streams(path)[0], info, summary


def hwp5_seeds():
    """As with the excerpts of packages: few styles, and the paragraphs that show a new kind of record or control."""
    known = set()
    for section, info, summary in readable(HWP5_SAMPLES, hwp5_streams):
        styles = b"".join(data for _, _, data in first_two(records(info), lambda record: record[0]))
        paragraphs = []
        for tag, level, data in records(section):
            if level == 0:
                paragraphs.append([])
            paragraphs[-1].append((data[4:8] if tag == CTRL_HEADER else tag, data))
        for kinds, data in (zip(*it) for it in paragraphs):
            if not known.issuperset(kinds):
                known.update(kinds)
                yield b"\f\f\f\f".join([b"".join(data), styles, summary])


def layout_seeds():
    lines = [pages.line(), pages.line(start=2)]
    tall = pages.cell(pages.para("a b", lines=lines), height=70000)
    notes = (pages.control(kind, pages.paragraphs("note")) for kind in ("footNote", "endNote", "header"))
    picture = pages.picture("a", pages.place(900, 900, x=0), look={"bright": 0, "alpha": 0})
    pen = pages.element("hp:lineShape", style="DASH", width=99)
    brush = pages.element("hc:imgBrush", pages.element("hc:img", binaryItemIDRef="a"), mode="TILE")
    looks = pages.styles(
        chars=[pages.char_shape('<hh:outline type="SOLID"/><hh:shadow type="DROP"/>', borderFillIDRef=1)],
        borders=[pages.border_fill(1, line="WAVE", brush=brush)],
    )
    # What is drawn, what only a stand-in can show, and what fails the render.
    contents = ["a", picture, pages.element("hp:ellipse", pen, pages.place(900, 900))], ["\u0e01"], [EQUATION]
    for document in [
        pages.document(pages.para("a b", *notes, pages.control("colPr", colCount=2), lines=lines)),
        pages.document(pages.beside(pages.table([pages.cell("head", header=1)], [tall])), pages.para("after")),
        *(place(pages.paragraphs(pages.para(*content))) for place in PLACES.values() for content in contents),
        *(pages.document(pages.para("a", picture), header=looks, entries={PICTURE: it}) for it in PICTURES.values()),
        *DOCUMENTS[len(SMALL) :],
    ]:
        archive = zipfile.ZipFile(io.BytesIO(document))
        parts = {PICTURE: PICTURES["BMP of 4 bits"]} | {name: archive.read(name) for name in archive.namelist()}
        yield b"\f".join(parts.get(name, b"") for name in (SECTION, HEADER, MASTER_PAGE, PICTURE))


def bitmap_seeds():
    yield from (file for kind, file in PICTURES.items() if kind.startswith("BMP"))


if __name__ == "__main__":
    target, folder = sys.argv[1:]
    for number, seed in enumerate(globals()[f"{target}_seeds"]()):
        if len(seed) <= LARGEST:
            Path(folder, f"seed-{number}").write_bytes(seed)
