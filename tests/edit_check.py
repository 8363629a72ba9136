"""What an edit did to a package, as Python's own ZIP reader sees it."""
import io
import zipfile

import pytest

from quirebox import QuireboxError

LINE = '<hp:lineseg textpos="0"/>'
LINES = f"<hp:linesegarray>{LINE}</hp:linesegarray>"


def entries(data):
    """Names, methods and contents, in the order of the archive."""
    archive = zipfile.ZipFile(io.BytesIO(data))
    return [(entry.filename, entry.compress_type, archive.read(entry)) for entry in archive.infolist()]


def section_xml(data, section=0):
    return zipfile.ZipFile(io.BytesIO(data)).read(f"Contents/section{section}.xml").decode()


def refusal(edit, *data, **arguments):
    """The code and the message of an edit that must fail."""
    with pytest.raises(QuireboxError) as caught:
        edit(*data, **arguments)
    return caught.value.code, caught.value.message


def warnings(report):
    return [(warning["code"], warning["message"]) for warning in report["warnings"]]
