"""convert_hwp5 on documents that the word processor saved, judged by a reading of their records that is not ours."""
import io
import re
import struct
import zipfile
import zlib
from collections import Counter
from xml.etree import ElementTree

import olefile
import pytest
from packages import FOLDER, HWP5_SAMPLES

import quirebox
from quirebox import QuireboxError

needs_samples = pytest.mark.skipif(not FOLDER, reason="no samples")
each_sample = pytest.mark.parametrize("path", HWP5_SAMPLES, ids=lambda path: path.name)

PARA_TEXT, PARA_LINE_SEG, CTRL_HEADER = 67, 69, 71
HP = "{http://www.hancom.co.kr/hwpml/2011/paragraph}"


def section_streams(path):
    file = olefile.OleFileIO(str(path))
    is_compressed = file.openstream("FileHeader").read()[36] & 1
    streams = (file.openstream(name).read() for name in file.listdir() if name[0] == "BodyText")
    return [zlib.decompress(data, -15) if is_compressed else data for data in streams]


def records(path, wanted):
    """The data of all records with this tag, from all sections."""
    for stream in map(io.BytesIO, section_streams(path)):
        dropped = None  # the level of a header in a cell or box, which packages cannot have there
        while header := int.from_bytes(stream.read(4), "little"):
            tag, level, size = header & 0x3FF, header >> 10 & 0x3FF, header >> 20
            data = stream.read(size if size < 0xFFF else int.from_bytes(stream.read(4), "little"))
            if dropped is None or level <= dropped:
                dropped = level if tag == CTRL_HEADER and level > 1 and data.startswith(b"daeh") else None
            if tag == wanted and dropped is None:
                yield data


def text_parts(package):
    archive = zipfile.ZipFile(io.BytesIO(package))
    names = (name for name in archive.namelist() if re.match("Contents/(section|masterpage)", name))
    return [ElementTree.fromstring(archive.read(name)) for name in names]


def visible(text):
    return re.sub(r"[\0- \xA0]", "", text)


@each_sample
def test_no_text_and_no_saved_line_is_lost(path):
    package, report = quirebox.convert_hwp5(path.read_bytes(), carry_layout_cache=True)
    checked = quirebox.validate(package)
    assert checked["ok"] and not checked["warnings"]
    assert all(list(warning) == ["code", "message"] for warning in report["warnings"])
    parts = text_parts(package)

    saved = Counter()
    for data in records(path, PARA_TEXT):
        text = data.decode("utf-16-le", "replace").replace("\x18", "-")
        saved[visible(re.sub(r"([\1-\t\v\f\x0E-\x17]).{5,6}?\1", "", text, flags=re.DOTALL))] += 1
    del saved[""]
    paragraphs = (paragraph for part in parts for paragraph in part.iter(HP + "p"))
    texts = ("".join(text for t in p.iterfind(f"{HP}run/{HP}t") for text in t.itertext()) for p in paragraphs)
    assert not saved - Counter(map(visible, texts))

    heights = Counter(line[1] for data in records(path, PARA_LINE_SEG) for line in struct.iter_unpack("<9i", data))
    assert Counter(int(line.get("vertpos")) for part in parts for line in part.iter(HP + "lineseg")) == heights


@each_sample
def test_the_text_begins_like_the_preview(path):
    preview = olefile.OleFileIO(str(path)).openstream("PrvText").read().decode("utf-16-le", "ignore")
    parts = text_parts(quirebox.convert_hwp5(path.read_bytes())[0])
    assert not any(part.find(f".//{HP}lineseg") is not None for part in parts)
    rest = iter("".join(text for part in parts for text in part.itertext()))
    assert [letter for letter in preview if letter.isalpha() and letter not in rest] == []


@each_sample
def test_the_checked_edits_take_the_result(path):
    package, _ = quirebox.convert_hwp5(path.read_bytes(), carry_layout_cache=True)
    assert quirebox.insert_para(package, section=0, anchor=0, text="new")[1]["inserted"] == 1


@needs_samples
def test_both_formats_of_one_document_agree():
    def content(package):
        tree = quirebox.to_json(package)["document"]
        return tree["document"]["sections"], tree["styles"]

    package, report = quirebox.convert_hwp5((FOLDER / "four-lines.hwp").read_bytes(), carry_layout_cache=True)
    assert report == {"warnings": []}
    assert content(package) == content((FOLDER / "four-lines.hwpx").read_bytes())


def test_failures_have_the_hint_of_the_pipeline():
    with pytest.raises(QuireboxError) as caught:
        quirebox.convert_hwp5(bytearray(b"HWP Document File V3.00"))
    assert vars(caught.value) == {
        "code": "HWP5_DECODE_FAILED",
        "message": "OLE2/CFB error: open: input is HWP 3.0 or older, not an HWP5 OLE2/CFB container; "
        "re-save it as HWP 5.0",
        "hint": "Check that the file is a valid HWP5 document",
        "details": None,
        "diagnostics": None,
    }
