"""Packages as ZIP archives, with Python's zipfile on the other side."""
import io
import json
import struct
import zipfile
import zlib

import pytest
from packages import package, paragraph

import quirebox

PICTURE = bytes(range(256))
PLAIN = package(paragraph("text"), entries={"BinData/그림.png": PICTURE})


def contents(archive):
    opened = zipfile.ZipFile(io.BytesIO(archive))
    return {name: opened.read(name) for name in opened.namelist()}


def written_anew(base):
    return quirebox.from_json(json.dumps(quirebox.to_json(base)["document"]), base=base)[0]


class Pipe(io.BytesIO):
    """Makes zipfile put sizes and checksums behind the data."""

    def seek(self, *_):
        raise OSError


def repack(file=io.BytesIO, comment=b"", **header):
    file = file()
    with zipfile.ZipFile(file, "w") as archive:
        archive.comment = comment
        for name, content in contents(PLAIN).items():
            entry = zipfile.ZipInfo(name)
            for field, value in header.items():
                setattr(entry, field, value)
            archive.writestr(entry, content)
    return file.getvalue()


@pytest.mark.parametrize("long_numbers", [False, True])
@pytest.mark.parametrize(
    "habit",
    [
        {"file": Pipe},
        {"file": Pipe, "compress_type": zipfile.ZIP_DEFLATED},
        {"comment": b"said about the whole"},
        {"extra": b"UT\5\0\1time" + b"\0\0"},
        {"extra": bytes(65_000) + b"\x99\x99\0\0"},
    ],
)
def test_archives_of_other_programs_are_read(habit, long_numbers, monkeypatch):
    with monkeypatch.context() as patch:
        if long_numbers:
            patch.setattr(zipfile, "ZIP64_LIMIT", 20)
        archive = repack(**habit)
    assert (b"PK\6\6" in archive) == long_numbers
    assert written_anew(archive) == written_anew(PLAIN)


def with_picture_named(name, extra=b""):
    """A package in which nothing says how the bytes of the name are meant."""
    stand_in = zipfile.ZipInfo("?" * len(name))
    stand_in.extra = extra
    return package(paragraph("text"), entries={stand_in: PICTURE}).replace(stand_in.filename.encode(), name)


def unicode_name(name, of):
    return struct.pack("<HHBI", 0x7075, 5 + len(name.encode()), 1, zlib.crc32(of)) + name.encode()


KOREAN = "BinData/그림.png".encode("cp949")
UPPER_HALF = b"BinData/" + bytes(range(128, 256))


@pytest.mark.parametrize(
    "name, extra, meant",
    [
        ("BinData/그림.png".encode(), b"", "BinData/그림.png"),
        (UPPER_HALF, b"", UPPER_HALF.decode("cp437")),
        (b"BinData/\xed\xa0\x80", b"", "BinData/φáÇ"),  # half a surrogate pair is no UTF-8
        (KOREAN, unicode_name("BinData/그림.png", of=KOREAN), "BinData/그림.png"),
        (KOREAN, unicode_name("BinData/old.png", of=b"BinData/old.png"), KOREAN.decode("cp437")),
    ],
)
def test_names_become_unicode(name, extra, meant):
    assert contents(written_anew(with_picture_named(name, extra)))[meant] == PICTURE


def test_written_archives_say_nothing_of_their_time_and_place():
    archive = zipfile.ZipFile(io.BytesIO(written_anew(PLAIN)))
    assert archive.testzip() is None
    for entry in archive.infolist():
        assert (entry.date_time, entry.external_attr >> 16, entry.extra) == ((1980, 1, 1, 0, 0, 0), 0o100644, b"")
        assert (entry.compress_type == zipfile.ZIP_STORED) == (entry.filename in ("mimetype", "BinData/그림.png"))
