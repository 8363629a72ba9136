"""seeds.py TARGET FOLDER writes what a fuzz target starts from: small documents, and those in QUIREBOX_SAMPLES."""
import io
import json
import sys
import zipfile
from pathlib import Path

from packages import SAMPLES, cell, field, package, page_header, paragraph, table, text_box
from test_convert_hwp5 import HWP5_SAMPLES, section_streams

import quirebox

LARGEST = 100_000  # bytes; larger seeds cost more time than they find
PARAGRAPHS = [
    paragraph("one<hp:tab/>two", lines='<hp:lineseg textpos="0"/><hp:lineseg textpos="3"/>'),
    paragraph(field("value", name="name"), field("link", kind="HYPERLINK", Path="a.kr"), field("a", kind="MEMO")),
    paragraph(table([cell("A", rows=2), "B"], [cell(paragraph(table(["C"])))], caption="caption")),
    paragraph(page_header("header"), f'<hp:container><hp:sz width="9" height="9"/>{text_box("box")}</hp:container>'),
]
SMALL = [package(text) for text in PARAGRAPHS]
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


if __name__ == "__main__":
    target, folder = sys.argv[1:]
    for number, seed in enumerate(globals()[f"{target}_seeds"]()):
        if len(seed) <= LARGEST:
            Path(folder, f"seed-{number}").write_bytes(seed)
