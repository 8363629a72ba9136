"""to_pdf as its callers meet it: arguments, faults, fonts, pictures, hostile input and real documents."""
import base64
import os
import random
import re
import shutil
import struct
import subprocess
import sys
import zlib
from collections import Counter
from concurrent.futures import ThreadPoolExecutor
from pathlib import Path

import packages
import pytest
from pages import *
from test_hostile import damage

import quirebox
from quirebox import QuireboxError

PLAIN = document(para("one 하나"), para("two"))


def failure(data, **options):
    with pytest.raises(QuireboxError) as caught:
        render(data, **options)
    return caught.value


def warnings_of(data, **options):
    return [warning["code"] for warning in render(data, degraded=True, **options)[1]["warnings"]]


def check_degrades(data, *codes, **options):
    """The first fault ends the work, unless the page may be degraded: then each is told once."""
    assert failure(data, **options).details["code"] == codes[0]
    assert warnings_of(data, **options) == list(codes)


# ---- Calls


def test_the_same_document_gives_the_same_sound_file_on_any_thread(tmp_path):
    bold = styles(chars=[char_shape("<hh:bold/><hh:italic/>")])
    data = document(
        para("one 하나", picture("a", place(900, 900))), para("two"), header=bold, entries={"BinData/a.jpg": JPEG}
    )
    pdf, report = render(bytearray(data), font_dirs=(Path(NANUM),), degraded=True)
    assert list(report) == ["pages", "warnings"] and report["pages"] == 2
    (tmp_path / "a.pdf").write_bytes(pdf)
    subprocess.run(["qpdf", "--check", tmp_path / "a.pdf"], check=True, capture_output=True)
    with ThreadPoolExecutor(8) as threads:
        assert set(threads.map(lambda _: render(data, degraded=True)[0], range(16))) == {pdf}


@pytest.mark.parametrize(
    "options, parameter",
    [
        ({"font_dirs": NANUM}, "font_dirs"),
        ({"font_dirs": [b"/"]}, "font_dirs"),
        ({"discovery": "nowhere", "degraded": 1}, "degraded"),
    ],
)
def test_wrong_arguments(options, parameter):
    with pytest.raises(TypeError) as caught:
        quirebox.to_pdf(PLAIN, **options)
    assert caught.value.__notes__ == [f"while processing '{parameter}'"]


@pytest.mark.parametrize(
    "data, options, code, message",
    [
        (
            b"",
            {"discovery": "Platform"},
            "INVALID_DISCOVERY",
            "invalid input: unknown discovery mode 'Platform' (expected",
        ),
        (b"P", {}, "UNRECOGNIZED_FORMAT", "input is neither an OLE2 (HWP5) nor a ZIP (HWPX) container"),
        (b"PK", {}, "DECODE_FAILED", "ZIP"),
        (bytes.fromhex("D0CF11E0A1B11AE1"), {}, "HWP5_DECODE_FAILED", ""),
        (document(para(table([]))), {}, "VALIDATION_FAILED", "no cells"),
    ],
)
def test_failures_before_rendering(data, options, code, message):
    error = failure(data, **options)
    assert (error.code, error.details) == (code, None) and message in error.message


HEADER = control("header", paragraphs("a"))
EQUATION = element("hp:equation", place(900, 900), "<hp:script>x</hp:script>")
UPRIGHT = table([cell("a").replace("vertAlign", 'textDirection="VERTICAL" vertAlign')])
FIRST = "section[0].para[0]"


@pytest.mark.parametrize(
    "data, details",
    [
        (packages.package(packages.paragraph("a")), {"code": "NO_RENDERABLE_CACHE"}),
        (
            document(para("a", EQUATION)),
            {"code": "UNSUPPORTED_CONTENT", "kind": "equation", "location": FIRST + ".run[1]"},
        ),
        (
            document(para(UPRIGHT)),
            {"code": "UNSUPPORTED_CONTENT", "kind": "vertical_text", "location": FIRST + ".run[0].cell[0][0]"},
        ),
        (document(para("a", HEADER, HEADER)), {"code": "AMBIGUOUS_HEADER_FOOTER", "location": FIRST}),
        (
            document(para("abc", lines=[line(start=2), line(1600, start=1)])),
            {"code": "INVALID_CACHE", "location": FIRST},
        ),
        (document(para("a", lines=[line(width=-1)])), {"code": "INVALID_CACHE", "location": FIRST}),
        (document(para("a", shape=1)), {"code": "STYLE_UNAVAILABLE", "location": FIRST}),
        (document(para("a", char=1)), {"code": "STYLE_UNAVAILABLE", "location": FIRST + ".run[0]"}),
        (
            document(para(table([cell("a", border=7)]))),
            {"code": "STYLE_UNAVAILABLE", "location": FIRST + ".run[0].cell[0][0]"},
        ),
    ],
)
def test_faults_that_nothing_can_stand_in_for(data, details):
    error = failure(data, degraded=True)
    assert (error.code, error.details) == ("PDF_RENDER_FAILED", {"stage": "render"} | details)
    assert error.hint.startswith("cacheless documents need")


def with_master_page(*body, content):
    master = f'<masterPage {packages.NAMESPACES} type="BOTH">{content}</masterPage>'
    return packages.package(
        section(*body, masterPageCnt=1), header=styles(), entries={"Contents/masterpage0.xml": master}
    )


def in_run(content):
    return document(para("a", content), para("page 2"))


BOX = place(900, 900)
# Each takes a list of paragraphs. The first page is furnished while the second paragraph is at hand.
PLACES = {
    "section[0].npara[0]": lambda content: with_master_page(para("a"), para("page 2"), content=content),
    "section[0].header[0]": lambda content: in_run(control("header", content)),
    "section[0].footer[0]": lambda content: in_run(control("footer", content)),
    ".footnote": lambda content: in_run(control("footNote", content)),
    ".endnote": lambda content: in_run(control("endNote", content)),
    ".cell[0][0]": lambda content: in_run(table([element("hp:tc", content)])),
    ".caption": lambda content: in_run(table([cell("a")], more=element("hp:caption", content))),
    ".textbox": lambda content: in_run(element("hp:rect", BOX, element("hp:drawText", content))),
    ".group[0].textbox": lambda content: in_run(
        element("hp:container", BOX, element("hp:rect", BOX, element("hp:drawText", content)))
    ),
}


@pytest.mark.parametrize("where", PLACES)
def test_a_fault_ends_the_render_wherever_paragraphs_stand(where):
    details = failure(PLACES[where](paragraphs(para(EQUATION)))).details
    assert details["kind"] == "equation" and where in details["location"]


def test_a_paragraph_without_lines_is_left_out_or_refused():
    data = document(para("a"), packages.paragraph("lost"), para("b", at=1600))
    message = "section[0].para[1]: the paragraph has no saved lines; it is left out"
    assert render(data)[1] == {"pages": 1, "warnings": [{"code": "MISSING_LAYOUT_CACHE", "message": message}]}
    assert failure(data, partial_cache_reject=True, degraded=True).details["code"] == "MISSING_LAYOUT_CACHE"


def test_text_beyond_the_paper_is_told_of_by_its_page():
    far = [beside(table([cell(text)], x=-20000)) for text in ("a", " ")]
    message = "text on page 2 lies beyond the paper and does not show"
    expected = {"pages": 3, "warnings": [{"code": "INVALID_CACHE", "message": message}]}
    assert render(document(para("x"), *far))[1] == expected


# ---- Fonts

SMALL_FONT = Path(NANUM, "NanumSquareR.ttf")


def in_font(name, *looks, text="가a"):
    return document(para(text), para(text), header=styles(name, [char_shape(*looks)]))


def embedded(data, **options):
    pdf, _ = render(data, degraded=True, **options)
    listed = subprocess.run(["pdffonts", "-"], input=pdf, capture_output=True, check=True).stdout.decode()
    return set(re.findall(r"^[A-Z]{6}\+(\S+)", listed, re.MULTILINE))


def patched_font(tag, offset, value, as_tag=None):
    """A copy of a font with other bytes in one table, which may also get another name."""
    font = bytearray(SMALL_FONT.read_bytes())
    record = font.index(tag, 12)
    start = int.from_bytes(font[record + 8 : record + 12]) + offset
    font[start : start + len(value)] = value
    font[record : record + 4] = as_tag or tag
    return font


def weights_from_400_to(most):
    axis = b"wght" + struct.pack(">3i2H", 400 << 16, 400 << 16, most << 16, 0, 256)
    return patched_font(b"kern", 0, struct.pack(">8H", 1, 0, 16, 2, 1, 20, 0, 8) + axis, as_tag=b"fvar")


@pytest.mark.parametrize(
    "name, looks, face, codes",
    [
        ("나눔 고딕", "", "NanumGothic", []),
        ("nanumgothic", "<hh:bold/>", "NanumGothicBold", []),
        ("휴먼명조", "", "NanumMyeongjo", ["FONT_UNRESOLVED"]),
        ("Some Sans Serif", "", "NanumBarunGothic", ["FONT_UNRESOLVED"]),
        ("HY헤드라인M", "", "NanumBarunGothicBold", ["FONT_UNRESOLVED"]),
    ],
)
def test_fonts_are_found_by_any_of_their_names_or_stood_in_for(name, looks, face, codes):
    assert (embedded(in_font(name, looks)), warnings_of(in_font(name, looks))) == ({face}, codes)


def test_a_made_italic_leans_to_the_right():
    bar = document(
        para("|", lines=[line(height=20000)]), header=styles(chars=[char_shape("<hh:italic/>", height=20000)])
    )
    pdf, _ = render(bar, degraded=True)
    above, below = (colors(pdf, *((x, y) for x in range(200))).index("black") for y in (60, 160))
    assert above - below == 20


def test_what_a_font_lacks_is_made_or_taken_from_another():
    check_degrades(in_font("NanumGothic", "<hh:italic/>"), "FONT_STYLE_UNAVAILABLE")
    rare = in_font("NanumSquare", text="가 ® \U00013000")
    check_degrades(rare, "GLYPHS_UNAVAILABLE", "GLYPHS_UNAVAILABLE")
    check_degrades(in_font("NanumMyeongjo", text="漢字"), "GLYPHS_UNAVAILABLE")
    check_degrades(in_font("NanumMyeongjo", text="a\u0335"), "GLYPHS_UNAVAILABLE")  # a mark stays with its letter
    check_degrades(document(para("a"), header=styles().replace('font id="0"', 'font id="1"')), "FONT_UNRESOLVED")
    assert embedded(rare) == {"NanumSquareR", "NanumBarunGothic"} and "®" in words(rare, degraded=True)


@pytest.mark.parametrize(
    "files, looks, code",
    [
        ({"a.ttf": lambda: patched_font(b"OS/2", 8, b"\0\2")}, "", "FONT_EMBED_RESTRICTED"),
        (
            {"a.ttf": SMALL_FONT.read_bytes, "b.ttf": lambda: patched_font(b"head", 8, b"else")},
            "",
            "FONT_FACE_AMBIGUOUS",
        ),
        ({"a.ttf": lambda: weights_from_400_to(500)}, "<hh:bold/>", "FONT_AXIS_MISMATCH"),
        ({"a.ttf": SMALL_FONT.read_bytes}, "<hh:bold/>", "FONT_STYLE_UNAVAILABLE"),
        ({"a.ttf": lambda: patched_font(b"head", 18, b"\0\0")}, "", "FONT_UNRESOLVED"),  # FreeType refuses it
    ],
)
def test_odd_fonts(tmp_path, files, looks, code):
    shutil.copy(Path(NANUM, "NanumSquareRoundR.ttf"), tmp_path)
    for name, make in files.items():
        (tmp_path / name).write_bytes(make())
    check_degrades(in_font("NanumSquare", looks), code, font_dirs=[tmp_path])


# Fonts "Bar", whose "a" is a bar of 0.2 em. In the variable one it grows to 0.8 em in bold.
CFF_FONT = base64.b64decode(
    "T1RUTwAHAEAAAgAwQ0ZGIBeYZFsAAAE4AAAARGNtYXAADAC0AAABBAAAADRoZWFkLoknHgAAAHwAAAA2aGhlYQPqBkIAAAC0AAAAJGhtdHgD6AAA"
    "AAABfAAAAAZtYXhwAAJQAAAAANgAAAAGbmFtZQCICNoAAADgAAAAJAABAAAAAQAACY20JV8PPPUAAwPoAAAAAOdVcY8AAAAA51VxjwAAAAAAyAMg"
    "AAAAAwACAAAAAAAAAAEAAAMg/zgAAAPoAAADIADIAAEAAAAAAAAAAAAAAAAAAAABAABQAAACAAAAAAACAB4AAwABBAkAAQAGAAAAAwABBAkABgAG"
    "AAAAQgBhAHIAAAACAAAAAwAAABQAAwABAAAAFAAEACAAAAAEAAQAAQAAAGH//wAAAGH///+gAAEAAAAAAQAEAQABAQEEQmFyAAEBAQ+Li/dc+bQF"
    "rg+LzxKxEQAAAAAAAEIAAgEBDRn6fIsW+bT3XP20Bw76fIsW+bT3XP20Bw4D6AAAAAAAAA=="
)
VARIABLE_FONT = base64.b64decode(
    "AAEAAAAKAIAAAwAgY21hcAAMALQAAAEwAAAANGZ2YXJ9VWmSAAAB3AAAACRnbHlmrl+zvgAAAWwAAAAwZ3Zhcl+cWcIAAAIAAAAALmhlYWQuiSce"
    "AAAArAAAADZoaGVhA+oGQgAAAOQAAAAkaG10eAPoAAAAAAEoAAAABmxvY2EAGAAMAAABZAAAAAZtYXhwAAQABgAAAQgAAAAgbmFtZbZKGzgAAAGc"
    "AAAAPwABAAAAAQAApzD9Wl8PPPUAAwPoAAAAAOdVcY8AAAAA51VxjwAAAAAAyAMgAAAAAwACAAAAAAAAAAEAAAMg/zgAAAPoAAADIADIAAEAAAAA"
    "AAAAAAAAAAAAAAABAAEAAAACAAQAAQAAAAAAAgAAAAAAAAAAAAAAAAAAAAAD6AAAAAAAAAAAAAIAAAADAAAAFAADAAEAAAAUAAQAIAAAAAQABAAB"
    "AAAAYf//AAAAYf///6AAAQAAAAAAAAAMABgAAAABAAAAAADIAyAAAwAAMREzEcgDIPzgAAABAAAAAADIAyAAAwAAMREzEcgDIPzgAAAAAAQANgAB"
    "AAAAAAEAAAEAAAADAAEECQABAAYAAQADAAEECQAGAAYAAQADAAEECQEAAAIAB1cAQgBhAHIAVwAAAQAAABAAAgABABQAAAAId2dodAGQAAABkAAA"
    "ArwAAAAAAQAAAQAAAAEAAAAAABoAAgAAAAAAGgAAAAAACoABAAoACIAAQAAAgUECWAJYg4cAAAA="
)


@pytest.mark.parametrize(
    "font, looks, beside",
    [(CFF_FONT, "", "white"), (VARIABLE_FONT, "", "white"), (VARIABLE_FONT, "<hh:bold/>", "black")],
    ids=["CFF", "variable", "variable in bold"],
)
def test_kinds_of_outlines(tmp_path, font, looks, beside):
    (tmp_path / "a.otf").write_bytes(font)
    pdf, _ = render(in_font("Bar", looks, text="a"), font_dirs=[tmp_path])
    assert colors(pdf, (1, 4), (6, 4)) == ["black", beside]


def test_a_damaged_font_is_drawn_as_far_as_it_goes_or_passed_over(tmp_path, capfd):
    data = in_font("Bar", text="a")
    for place in range(len(CFF_FONT)):
        (tmp_path / "a.otf").write_bytes(CFF_FONT[:place] + b"\x0a" + CFF_FONT[place + 1 :])  # calls a subroutine
        try:
            render(data, font_dirs=[tmp_path], degraded=True)
        except QuireboxError as error:
            assert error.details["code"] == "FONT_UNRESOLVED", place
    assert capfd.readouterr() == ("", "")


def test_font_folders(tmp_path, monkeypatch):
    assert failure(PLAIN, font_dirs=[], degraded=True).details["code"] == "FONT_UNRESOLVED"
    assert failure(PLAIN, font_dirs=[tmp_path / "none"], degraded=True).details["code"] == "FONT_IO"

    folder = tmp_path / ".fonts" / "below"
    folder.mkdir(parents=True)
    os.mkfifo(folder / "a pipe.ttf")
    (folder / "a device.ttf").symlink_to("/dev/zero")
    (folder / "a loop").symlink_to(tmp_path)
    (folder / "a half.ttf").write_bytes(SMALL_FONT.read_bytes()[:5000])
    for copy in ("one.TTF", "the same.ttf"):
        shutil.copy(SMALL_FONT, folder / copy)
    assert render(in_font("NanumSquare"), font_dirs=[tmp_path])[1]["warnings"] == []

    # The user's fonts come before those of the system.
    (folder / "one.TTF").write_bytes(patched_font(b"OS/2", 8, b"\0\2"))
    monkeypatch.setenv("HOME", str(tmp_path))
    assert warnings_of(in_font("NanumSquare"), font_dirs=[], discovery="platform") == ["FONT_EMBED_RESTRICTED"]
    assert warnings_of(in_font("NanumSquare"), discovery="platform") == []


# ---- Pictures: each is red and green above, blue and white below

QUARTERS = [(5, 5), (95, 5), (5, 95), (95, 95)]
FOUR = ["red", "green", "blue", "white"]


def chunk(kind, content):
    return len(content).to_bytes(4) + kind + content + zlib.crc32(kind + content).to_bytes(4)


ROWS = bytes.fromhex("00 FF0000FF 00FF00FF 00 0000FFFF 00000000")


def png(width=2, height=2, rows=ROWS, more=b""):
    head = chunk(b"IHDR", struct.pack(">2I5B", width, height, 8, 6, 0, 0, 0))
    return b"\x89PNG\r\n\x1a\n" + head + more + chunk(b"IDAT", zlib.compress(rows)) + chunk(b"IEND", b"")


def bmp(bits, rows, table="", width=2, height=2, compression=0):
    table, rows = bytes.fromhex(table), bytes.fromhex(rows)
    return (
        b"BM"
        + struct.pack("<4I2i2H6I", 0, 0, 54 + len(table), 40, width, height, 1, bits, compression, *[0] * 5)
        + table
        + rows
    )


JPEG = base64.b64decode(
    "/9j/4AAQSkZJRgABAQAAAQABAAD/2wBDABALDA4MChAODQ4SERATGCgaGBYWGDEjJR0oOjM9PDkzODdASFxOQERXRTc4UG1RV19iZ2hnPk1x"
    "eXBkeFxlZ2P/2wBDARESEhgVGC8aGi9jQjhCY2NjY2NjY2NjY2NjY2NjY2NjY2NjY2NjY2NjY2NjY2NjY2NjY2NjY2NjY2NjY2NjY2P/wAAR"
    "CAAQABADAREAAhEBAxEB/8QAFgABAQEAAAAAAAAAAAAAAAAABgUH/8QAFBABAAAAAAAAAAAAAAAAAAAAAP/EABcBAAMBAAAAAAAAAAAAAAAA"
    "AAUGBwT/xAAUEQEAAAAAAAAAAAAAAAAAAAAA/9oADAMBAAIRAxEAPwCKFnwlC0RAlkNDciG1P//Z"
)
PICTURES = {
    "PNG with a clear corner": png(),
    "JPEG": JPEG,
    "JPEG of four inks": base64.b64decode(
        "/9j/7gAOQWRvYmUAZAAAAAAA/9sAQwAQCwwODAoQDg0OEhEQExgoGhgWFhgxIyUdKDozPTw5Mzg3QEhcTkBEV0U3OFBtUVdfYmdoZz5NcXlw"
        "ZHhcZWdj/8AAFAgAEAAQBEMRAE0RAFkRAEsRAP/EABYAAQEBAAAAAAAAAAAAAAAAAAAIB//EABQQAQAAAAAAAAAAAAAAAAAAAAD/2gAOBEMA"
        "TQBZAEsAAD8A0Bn7P2gJ/UAAn9QAoBQAP//Z"
    ),
    "GIF": base64.b64decode(
        "R0lGODdhEAAQAIcAAP///wD/AP8AAAAA/wAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAA"
        "AAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAA"
        "AAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAA"
        "AAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAA"
        "AAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAA"
        "AAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAA"
        "AAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAA"
        "AAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAA"
        "AAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAA"
        "AAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAACwAAAAAEAAQAEAIRgAFCBwoMIDBgwYHKFyoEIDD"
        "hw4JEkSIkCFDiBAlDqR4UGNBjgEsLsT4UGRDkgA8CgAZQCVLlyBhcjQ5ACUAmjZxotRJMiAAOw=="
    ),
    "WebP": base64.b64decode("UklGRjYAAABXRUJQVlA4TCoAAAAvD8ADAB8gEEjeHzqN+RcQFPwf3fxHZA+AMNtokpOc5L3PIKL/UfrB9gE="),
    "BMP of 24 bits": bmp(24, "FF0000 FFFFFF 0000  0000FF 00FF00 0000"),
    "BMP of 32 bits, from the top": bmp(32, "0000FF00 00FF0000  FF000000 FFFFFF00", height=-2),
    "BMP of 16 bits with masks": bmp(16, "1F00 FFFF  00F8 E007", "00F80000 E0070000 1F000000", compression=3),
    "BMP of 4 bits": bmp(4, "23000000 01000000", "0000FF00 00FF0000 FF000000 FFFFFF00"),
}
SQUARE = place(10000, 10000, x=0)


@pytest.mark.parametrize("kind", PICTURES)
def test_formats_of_pictures(kind):
    pdf, report = render(document(para(picture("a", SQUARE)), entries={"BinData/a.bin": PICTURES[kind]}))
    assert (colors(pdf, *QUARTERS), report["warnings"]) == (FOUR, [])


RIGHT_HALF = element("hp:imgClip", left=5, right=10, top=0, bottom=10) + element("hp:imgDim", dimwidth=10, dimheight=10)


@pytest.mark.parametrize(
    "shown, expected",
    [
        (picture("a", SQUARE, element("hp:flip", horizontal=1)), ["green", "red", "white", "blue"]),
        (picture("a", SQUARE, element("hp:rotationInfo", angle=90)), ["blue", "red", "white", "green"]),
        (picture("a", SQUARE, RIGHT_HALF), ["green", "green", "white", "white"]),
        (picture("a", SQUARE, look={"effect": "GRAY_SCALE"}), ["black", "white", "black", "white"]),
        (picture("a", SQUARE, look={"bright": 20, "contrast": -70}), FOUR),  # black stays darker than grey
        (table([cell("", height=10000, border=1)]), FOUR),
    ],
)
def test_pictures_are_mirrored_turned_cropped_and_used_as_fills(shown, expected):
    brush = element("hc:imgBrush", element("hc:img", binaryItemIDRef="a"), mode="TOTAL")
    data = document(para(shown), header=styles(borders=[border_fill(1, brush=brush)]), entries={"BinData/a.jpg": JPEG})
    assert colors(render(data)[0], *QUARTERS) == expected


@pytest.mark.parametrize("alpha, expected", [(100, "black"), (150, "white")])
def test_what_lies_below_a_transparent_fill_shines_through(alpha, expected):
    plain = element("hc:winBrush", faceColor="#000000", alpha=alpha)
    gradient = element("hc:gradation", element("hc:color", value="#000000") * 2, type="LINEAR", alpha=alpha)
    for brush in (plain, gradient):
        box = element("hp:rect", element("hc:fillBrush", brush), SQUARE)
        for shown in (box, table([cell("", height=10000, border=1)])):
            data = document(para(shown), header=styles(borders=[border_fill(1, brush=brush)]))
            assert colors(render(data)[0], (50, 50)) == [expected]


def test_the_pictures_of_a_group_in_a_line_keep_their_places():
    members = (
        picture("a", "", element("hp:offset", x=0, y=y), element("hp:orgSz", width=5000, height=5000))
        for y in (0, 5000)
    )
    group = element("hp:container", *members, place(5000, 10000))
    data = document(para(group, lines=[line(height=10000)]), entries={"BinData/a.jpg": JPEG})
    assert colors(render(data)[0], (12, 12), (12, 62), (62, 62)) == ["red", "red", "white"]


def test_a_jpeg_passes_through_once_however_often_it_shows():
    pdf, _ = render(document(*[para(picture("a", SQUARE))] * 3, entries={"BinData/a.jpg": JPEG}))
    assert pdf.count(JPEG) == 1


@pytest.mark.parametrize(
    "file, code",
    [
        (None, "IMAGE_DATA_MISSING"),
        (b"II*\0 a TIFF", "UNSUPPORTED_IMAGE_FORMAT"),
        (png(30_000, 30_000), "IMAGE_DECODE_FAILED"),
        (png(rows=ROWS + bytes(10**6)), "IMAGE_DECODE_FAILED"),
        (bmp(24, "00", width=2**31 - 1, height=-(2**31)), "IMAGE_DECODE_FAILED"),
        *(
            (file[:-14], "IMAGE_DECODE_FAILED")
            for file in (png()[:-12], JPEG, PICTURES["GIF"], PICTURES["WebP"], PICTURES["BMP of 24 bits"])
        ),
    ],
    ids=lambda value: value if isinstance(value, str) else repr(value)[2:12],
)
def test_a_bad_picture_costs_only_itself(file, code, capfd):
    bad = picture("bad", place(900, 900, x=20000))
    data = document(para(bad, bad, picture("a", SQUARE)), entries={"BinData/a.jpg": JPEG, "BinData/bad.bin": file})
    check_degrades(data, code)
    assert colors(render(data, degraded=True)[0], *QUARTERS) == FOUR and capfd.readouterr() == ("", "")


def test_pictures_without_a_size_or_with_two_files():
    check_degrades(
        document(para(picture("a", place(0, 900))), entries={"BinData/a.jpg": JPEG}), "INVALID_IMAGE_GEOMETRY"
    )
    item = element("opf:manifest", element("opf:item", id="i", href="BinData/a"))
    manifest = f"<opf:package {packages.NAMESPACES}>{item}</opf:package>"
    entries = {"BinData/a.jpg": JPEG, "BinData/a.png": png(), "Contents/content.hpf": manifest}
    check_degrades(document(para(picture("i", SQUARE)), entries=entries), "IMAGE_ASSET_CONFLICT")


# ---- Hostile input

FAR, HUGE = 2**31 - 1, 100_000_000
HOSTILE = {
    "a page for each line": (lambda: [para("", lines=[line()] * 10_001)], "more than 10000 pages"),
    "a cell over all pages": (
        lambda: [beside(table([cell(para("", lines=[line()] * 10_002))]))],
        "more than 10000 pages",
    ),
    "a long header on each page": (
        lambda: [para("", control("header", paragraphs(*[para("")] * 5000))), para("", lines=[line()] * 9000)],
        "too much work",
    ),
    "a line without end": (lambda: [para("a" * 200_000)], "a line is too long"),
    "huge spans": (lambda: [beside(table([cell("a", rows=65535, cols=65535)]))], "span too many"),
    "a row of a thousand pages": (lambda: [beside(table([cell("a", height=HUGE)]))], 2),
    "a header row higher than the page": (
        lambda: [beside(table([cell("a", height=70000, header=1)], *[[cell("b")]] * 40))],
        3,
    ),
    "the ends of the ranges": (
        lambda: [
            para("a b", lines=[line(-FAR, left=-FAR, width=FAR), line(FAR, start=2, left=FAR, height=FAR)]),
            para(table([cell("a", width=HUGE)], x=-HUGE, y=-HUGE), picture("a", place(HUGE, 1, x=HUGE)), at=FAR),
        ],
        2,
    ),
}


@pytest.mark.parametrize("case", HOSTILE)
def test_hostile_layouts_come_to_an_end(case):
    body, outcome = HOSTILE[case]
    data = document(*body(), entries={"BinData/a.jpg": JPEG})
    assert outcome in failure(data).message if isinstance(outcome, str) else render(data)[1]["pages"] == outcome


def on_each_page(content, count):
    return [para("", control("header", paragraphs(content))), para("", lines=[line()] * (count - 1))]


def polygon(corners, *more, style="SOLID"):
    points = "".join(element("hc:pt", x=x, y=y) for x, y in corners)
    return element("hp:polygon", element("hp:lineShape", style=style, width=12), *more, points, BOX)


def gradient(number):
    stops = (element("hc:color", value=f"#{16 * number + stop:06X}") for stop in range(16))
    return element("hc:fillBrush", element("hc:gradation", *stops, type="LINEAR"))


def vertical_cell(text):
    return table([element("hp:tc", paragraphs(edited(text), textDirection="VERTICAL"))], x=None)


def split_table(head, pieces):
    """Its header row is repeated for each line of the row below."""
    tall = cell(para("b" * pieces, lines=[line(start=n) for n in range(pieces)]), width=1000)
    return beside(table([cell(head, header=1, height=10)], [tall], saved=3000))


def repeats_in_a_header_row():
    inner = split_table(para("a" * 2000, lines=[line(height=10)]), 1000)
    return [split_table(para("a", element("hp:rect", BOX, element("hp:drawText", paragraphs(inner)))), 100)]


TRIANGLE = [(0, 0), (900, 0), (0, 900)]
COMB = [corner for x in range(0, 40_000, 20) for corner in [(x, 0), (x, 900), (x + 10, 900), (x + 10, 0)]]
# Each would take minutes or gigabytes.
COSTLY = {
    "gradients": lambda: [para(*(polygon(TRIANGLE, gradient(number)) for number in range(17_000)))],
    "a clip that crosses itself": lambda: [para(polygon(COMB + [(y, x) for x, y in COMB], gradient(0)))],
    "repeats that are repeated": repeats_in_a_header_row,
    "blank vertical text": lambda: on_each_page(para(vertical_cell(" " * 10**7)), 10_000),
    "the name of a picture": lambda: on_each_page(para(picture("a" * 10**7, BOX)), 10_000),
    "combining marks": lambda: on_each_page(para("a" + "\u0301" * 49_000), 10_000),
}


@pytest.mark.parametrize("case", COSTLY)
def test_costly_pages_are_refused(case):
    assert "too much" in failure(document(*COSTLY[case]()), degraded=True).message


@pytest.mark.parametrize("side, is_dashed", [(40_000, True), (2_900_000, False)])
def test_dashes_that_cannot_be_afforded_are_left_out(side, is_dashed):
    pdf, _ = render(document(para(polygon([(0, 0), (side, side), (0, side), (side, 0)] * 25, style="DASH"))))
    content = subprocess.run(["pdftocairo", "-svg", "-", "-"], input=pdf, capture_output=True, check=True).stdout
    assert b"stroke-width" in content and (b"stroke-dasharray" in content) == is_dashed


def test_only_the_pixels_of_a_png_are_read():
    texts = chunk(b"zTXt", b"key\0\0" + zlib.compress(b"a" * 7_900_000)) * 900
    pdf, _ = render(document(para(picture("a", SQUARE)), entries={"BinData/a.png": png(more=texts)}))
    assert colors(pdf, *QUARTERS) == FOUR


def test_pictures_that_cannot_be_afforded_leave_room_for_the_text():
    # The damaged file claims many pixels, but is paid for only once.
    entries = {"BinData/damaged.png": png(8000, 8000), "BinData/a.png": png(more=chunk(b"tEXt", bytes(10**6)))}
    tones = (picture(name, BOX, look={"bright": bright}) for name in ("damaged", "a") for bright in range(40))
    data = document(para(*tones), para("text"), entries=entries)
    pdf, report = render(data, degraded=True)
    assert [warning["code"] for warning in report["warnings"]] == ["IMAGE_DECODE_FAILED"] * 2
    assert b"/Subtype /Image" in pdf and "text" in words(data, degraded=True)


def segment(marker, data):
    return struct.pack(">BBH", 255, marker, len(data) + 2) + data


# Sound files that take their decoders a second.
SLOW_PICTURES = {
    "a GIF that clears its table with each bit": b"GIF89a"
    + struct.pack("<HHB8xc4xHH2x", 1, 1, 0x80, b",", 1, 1)
    + b"\xff" * 256 * 1500
    + b"\2\0\0\0;",
    "a JPEG whose only scan has the least of its colours": b"\xff\xd8"
    + segment(0xDB, b"\0" + b"\1" * 64)
    + segment(0xC2, struct.pack(">BHH", 8, 8000, 8000) + b"\3\1\x11\0\2\x44\0\3\x44\0")
    + segment(0xC4, b"\0\1" + bytes(16))
    + segment(0xDA, b"\1\1\0\0\0\0")
    + bytes(7813)
    + b"\xff\xd9",
}


@pytest.mark.parametrize("case", SLOW_PICTURES)
def test_a_slow_picture_is_not_decoded_when_little_is_left(case):
    damaged = [png(8000, 8000)] * 5 + [png(4000, 4000)]
    entries = {f"BinData/{number}.bin": file for number, file in enumerate([*damaged, SLOW_PICTURES[case], JPEG])}
    data = document(para(*(picture(number, BOX) for number in range(len(entries)))), entries=entries)
    assert warnings_of(data) == ["IMAGE_DECODE_FAILED"] * (len(damaged) + 1)


def test_damaged_documents_are_refused_or_rendered():
    documents = [path.read_bytes() for path in SAMPLES if path.suffix == ".hwpx" and path.stat().st_size < 50_000]
    documents.append(
        document(
            para("a", HEADER, control("footNote", paragraphs("b"))), beside(table(*[[cell("c", height=20000)]] * 4))
        )
    )
    rendered = 0
    for seed in range(int(os.environ.get("QUIREBOX_DAMAGED_DOCUMENTS", 80))):
        chance = random.Random(seed)
        try:
            render(damage(chance.choice(documents), chance), degraded=True)
            rendered += 1
        except QuireboxError as error:
            assert not error.details or error.details["code"] != "BACKEND", seed
    assert rendered > 10


@pytest.mark.skipif("asan" in os.environ.get("LD_PRELOAD", ""), reason="the sanitizers need more stack and keep memory")
def test_calls_hold_on_a_small_stack_and_do_not_grow_the_process():
    deep = para("innermost")
    for _ in range(31):
        deep = para(table([cell(deep)], x=None))
    script = f"""if True:
        import sys, threading, quirebox
        data = sys.stdin.buffer.read()
        def size_after(calls):
            for _ in range(calls):
                quirebox.to_pdf(data, font_dirs=[{NANUM!r}])
            print(open("/proc/self/statm").read().split()[1])
        threading.stack_size(256 * 1024)
        threading.Thread(target=lambda: (size_after(5), size_after(150))).start()"""
    run = subprocess.run([sys.executable, "-c", script], input=document(deep), capture_output=True, check=True)
    first, later = map(int, run.stdout.split())
    assert later - first < 1500  # pages of memory


# ---- Real documents

SAMPLES = sorted(Path(os.environ["QUIREBOX_SAMPLES"]).rglob("*.hwp*")) if "QUIREBOX_SAMPLES" in os.environ else []


def texts_of(tree):
    """The texts of the body and of what stands in it."""
    if isinstance(tree, list):
        return "".join(map(texts_of, tree))
    if not isinstance(tree, dict) or ("runs" in tree and "layout_cache" not in tree):
        return ""
    elsewhere = {"headers", "footers", "master_pages", "Memo"}
    return "".join(
        value if key in ("Text", "Plain") else texts_of(value) for key, value in tree.items() if key not in elsewhere
    )


@pytest.mark.parametrize("path", [path for path in SAMPLES if "version-3" not in path.name], ids=lambda path: path.name)
def test_samples_show_all_their_text(path):
    data = path.read_bytes()
    try:
        pdf, _ = render(data, degraded=True)
    except QuireboxError as error:
        assert error.details["kind"] in ("equation", "chart")
        return
    if path.suffix == ".hwp":
        data, _ = quirebox.convert_hwp5(data, carry_layout_cache=True)
    shown = subprocess.run(["pdftotext", "-raw", "-", "-"], input=pdf, capture_output=True, check=True)
    written = Counter(filter(str.isalnum, texts_of(quirebox.to_json(data)["document"]["document"])))
    assert (written - Counter(shown.stdout.decode()), shown.stderr) == (Counter(), b"")
