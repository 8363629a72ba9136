"""Shows what quirebox can do: on the HWPX or HWP 5.0 file that is named, or on documents that it makes."""
import io
import itertools
import re
import sys
import textwrap
import zipfile
from pathlib import Path

import quirebox

OUTPUT = Path("build/demo")
FONTS = "/usr/share/fonts/truetype/nanum"

APPLICATION = """\
# 시설 사용 신청서

| **신청인** | |
|---|---|
| **사용일** | |

사용 인원: (   )명
"""
ANSWERS = {"신청인": "홍길동", "사용일": "3월 2일", "인원": "12"}

NOTICE = """\
# 시설 사용 안내

신청서는 사용일 **사흘 전**까지 내 주십시오.

1. 회의실은 9시부터 18시까지 엽니다.
2. 사용한 뒤에는 정리해 주십시오.
"""


def step(title, *lines):
    print(title, textwrap.indent("\n".join(lines), "    "), sep="\n")


def save(name, content):
    OUTPUT.mkdir(parents=True, exist_ok=True)
    (OUTPUT / name).write_bytes(content)
    return OUTPUT / name


def show_pdf(document, name):
    """With our fonts standing in for those that the document names."""
    pdf, report = quirebox.to_pdf(document, font_dirs=[FONTS], degraded=True)
    step("Its saved lines as PDF:", f"{save(name, pdf)}, {report['pages']} page(s)")


# ---- The whole road


def stamp_all(document):
    """Approves all that the plan offers. Each becomes a click-here field."""
    plan = quirebox.stamp_plan(document)
    text = [marker | {"action": {"field": {"name": "인원"}}} for marker in plan["text"]]
    cells = []
    for cell in plan["cells"]:
        field = {"name": cell["suggested_name"], "hint": cell["suggested_hint"]}
        cells.append({"table": cell["table"], "at": cell["at"], "action": {"field": field}})
    request = {"schema_version": 2, "source_sha256": plan["source_sha256"], "text": text, "cells": cells}
    return quirebox.stamp(document, request=request)[0]


def with_saved_lines(document):
    """Does for paragraphs of one line what the word processor does when it saves: it notes where each line stands."""
    tops = itertools.count(0, 3000)

    def add_line(end):
        place = f'vertpos="{next(tops)}" vertsize="2000" textheight="2000" baseline="1700" horzsize="48000"'
        return f'<hp:linesegarray><hp:lineseg textpos="0" {place} flags="{0x260000}"/></hp:linesegarray>{end[0]}'

    file = io.BytesIO()
    with zipfile.ZipFile(io.BytesIO(document)) as source, zipfile.ZipFile(file, "w") as saved:
        for entry in source.infolist():
            content = source.read(entry)
            if entry.filename == "Contents/section0.xml":
                content = re.sub("</hp:p>", add_line, content.decode())
            saved.writestr(entry, content)
    return file.getvalue()


def show_the_road():
    document, _ = quirebox.convert_md(APPLICATION)
    step("From this Markdown:", APPLICATION.replace("\n\n", "\n").rstrip())

    form = stamp_all(document)
    names = [field["name"] for field in quirebox.fields(form)["fields"]]
    step(f"Its blanks stamped as fields, in {save('form.hwpx', form)}:", ", ".join(names))

    filled, _ = quirebox.fill(form, values=ANSWERS)
    changes = quirebox.diff(form, revised=filled)["semantic"]["field_values"]
    step(
        f"Filled, in {save('filled.hwpx', filled)}, and compared with the form:",
        *(f"{change['name']}: {change['before']!r} -> {change['after']!r}" for change in changes),
    )

    markdown, _ = quirebox.to_md(filled, mode="lossy")
    step("Back to Markdown:", markdown.replace("\n\n", "\n").rstrip())

    notice = with_saved_lines(quirebox.convert_md(NOTICE)[0])
    print(f"\nAnother document, with lines as the word processor saves them: {save('notice.hwpx', notice)}")
    show_pdf(notice, "notice.pdf")


# ---- A file of your own


def show_file(file):
    original = document = file.read_bytes()
    if not original.startswith(b"PK"):
        document, report = quirebox.convert_hwp5(original)
        step("As HWPX:", f"{save(file.stem + '.hwpx', document)}, {len(report['warnings'])} warning(s)")

    counts = quirebox.inspect(document)
    kinds = "sections", "paragraphs", "tables", "images", "charts"
    step("It holds:", ", ".join(f"{kind}: {counts[kind]}" for kind in kinds) + f", fields: {len(counts['fields'])}")

    markdown, _ = quirebox.to_md(document, mode="lossy")
    lines = [textwrap.shorten(line, 70, placeholder=" …") for line in markdown.splitlines() if line]
    step(f"As Markdown, in {save(file.stem + '.md', markdown.encode())}:", *lines[:12])
    show_pdf(original, file.stem + ".pdf")


if __name__ == "__main__":
    try:
        show_file(Path(sys.argv[1])) if len(sys.argv) > 1 else show_the_road()
    except (quirebox.QuireboxError, OSError) as error:
        sys.exit(str(error))
