"""Small HWPX packages, written down as the pieces that a test is about, and what can be asked about any package."""
import io
import os
import zipfile
from pathlib import Path

import quirebox

NAMESPACES = " ".join(
    f'xmlns:{prefix}="{uri}"'
    for prefix, uri in {
        "hp": "http://www.hancom.co.kr/hwpml/2011/paragraph",
        "hs": "http://www.hancom.co.kr/hwpml/2011/section",
        "hc": "http://www.hancom.co.kr/hwpml/2011/core",
        "hh": "http://www.hancom.co.kr/hwpml/2011/head",
        "hm": "http://www.hancom.co.kr/hwpml/2011/master-page",
        "opf": "http://www.idpf.org/2007/opf/",
    }.items()
)

# Documents saved by the word processor. Without the folder, tests of them are skipped.
FOLDER = Path(os.environ["QUIREBOX_SAMPLES"]) if "QUIREBOX_SAMPLES" in os.environ else None
SAMPLES = sorted(FOLDER.rglob("*.hwpx")) if FOLDER else []
HWP_FILES = sorted(FOLDER.rglob("*.hwp")) if FOLDER else []
HWP5_SAMPLES = [path for path in HWP_FILES if path.read_bytes().startswith(b"\xd0\xcf")]  # compound files


def pieces(*contents):
    """What a run holds: texts, and elements, which begin with "<"."""
    return "".join(piece if piece.startswith("<") else f"<hp:t>{piece}</hp:t>" for piece in contents)


def run(*contents, shape=0):
    return f'<hp:run charPrIDRef="{shape}">{pieces(*contents)}</hp:run>'


def paragraph(*contents, shape=0, style=0, lines=""):
    """A paragraph of one run. `lines` are the hp:lineseg elements that the word processor saved with it."""
    lines = lines and f"<hp:linesegarray>{lines}</hp:linesegarray>"
    return f'<hp:p id="0" paraPrIDRef="{shape}" styleIDRef="{style}">{run(*contents)}{lines}</hp:p>'


def table(*rows, caption=""):
    """A table of rows, which are lists of cells. Like the caption, a text stands for one paragraph of it."""
    cells = ("".join(one if one.startswith("<") else cell(one) for one in row) for row in rows)
    caption = caption and f"<hp:caption>{sublist(caption)}</hp:caption>"
    return f'<hp:tbl rowCnt="{len(rows)}">{caption}{"".join(f"<hp:tr>{row}</hp:tr>" for row in cells)}</hp:tbl>'


def cell(*paragraphs, rows=1, cols=1):
    return f'<hp:tc>{sublist(*paragraphs)}<hp:cellSpan rowSpan="{rows}" colSpan="{cols}"/></hp:tc>'


def sublist(*paragraphs):
    """The paragraphs of a cell, a caption, a note and so on."""
    texts = (one if one.startswith("<hp:p ") else paragraph(one) for one in paragraphs)
    return f"<hp:subList>{''.join(texts)}</hp:subList>"


def text_box(*paragraphs):
    return f'<hp:rect><hp:sz width="500" height="500"/><hp:drawText>{sublist(*paragraphs)}</hp:drawText></hp:rect>'


def page_header(*paragraphs):
    return f"<hp:ctrl><hp:header>{sublist(*paragraphs)}</hp:header></hp:ctrl>"


def field(*contents, kind="CLICK_HERE", name="", begin="", **parameters):
    """A field around texts and elements; `begin` is what else its first end holds."""
    texts = "".join(f'<hp:stringParam name="{key}">{value}</hp:stringParam>' for key, value in parameters.items())
    return (
        f'<hp:ctrl><hp:fieldBegin id="1" type="{kind}" name="{name}"><hp:parameters>{texts}</hp:parameters>{begin}'
        f'</hp:fieldBegin></hp:ctrl>{pieces(*contents)}<hp:ctrl><hp:fieldEnd beginIDRef="1"/></hp:ctrl>'
    )


def package(*sections, header="", entries={}):
    """The bytes of a package. Each section is the text of its paragraphs, `header` what hh:refList holds; an entry
    given as None is left out."""
    parts = {
        "mimetype": "application/hwp+zip",
        "Contents/header.xml": f'<hh:head {NAMESPACES} version="1.4" secCnt="{len(sections)}">'
        f"<hh:refList>{header}</hh:refList></hh:head>",
    }
    for number, paragraphs in enumerate(sections):
        parts[f"Contents/section{number}.xml"] = f"<hs:sec {NAMESPACES}>{paragraphs}</hs:sec>"
    file = io.BytesIO()
    with zipfile.ZipFile(file, "w", zipfile.ZIP_DEFLATED) as archive:
        for name, content in (parts | entries).items():
            if content is not None:
                archive.writestr(name, content)
    return file.getvalue()


QUERIES = {
    "validate": quirebox.validate,
    "inspect": lambda data: quirebox.inspect(data, styles=True),
    "fields": quirebox.fields,
    "outline": quirebox.outline,
    "read": lambda data: quirebox.read(data, section=0),
    "to_json": quirebox.to_json,
    "export_section": lambda data: quirebox.export_section(data, section=0),
    "diff": lambda data: quirebox.diff(data, revised=data),
}
