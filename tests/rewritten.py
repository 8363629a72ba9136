"""Packages that the checked edits take, and what an edit that writes them anew left of them."""
import io
import json
import re
import zipfile
from xml.etree import ElementTree

from edit_check import entries, section_xml
from packages import package

import quirebox

HP = "{http://www.hancom.co.kr/hwpml/2011/paragraph}"


def written_anew(data):
    return quirebox.from_json(json.dumps(quirebox.to_json(data)["document"]), base=data)[0]


def admitted(*sections):
    return written_anew(package(*sections))


def with_section(data, change):
    """The package with what `change` makes of the text of its first section."""
    file = io.BytesIO()
    with zipfile.ZipFile(file, "w") as archive:
        for name, method, content in entries(data):
            archive.writestr(name, change(content.decode()) if name == "Contents/section0.xml" else content, method)
    return file.getvalue()


def with_lines(data):
    """Each paragraph gets a saved line whose vertpos is its own."""
    line = '<hp:linesegarray><hp:lineseg textpos="0" vertpos="{}"/></hp:linesegarray></hp:p>'
    return with_section(data, lambda xml: re.sub("</hp:p>", lambda end: line.format(end.start()), xml))


def lines_by_text(data):
    """The own text of each paragraph of the first section, with the vertpos of its saved line or None."""
    found = {}
    for p in ElementTree.fromstring(section_xml(data)).iter(HP + "p"):
        line = p.find(f"{HP}linesegarray/{HP}lineseg")
        text = "".join(piece for t in p.findall(f"{HP}run/{HP}t") for piece in t.itertext())
        found[text] = None if line is None else line.get("vertpos")
    return found


def cell_texts(data, table=0):
    return [cell["text"] for cell in quirebox.read(data, table=table)["table"]["cells"]]
