"""Packages made to do harm, by accident or on purpose: each is refused, or read at a price that fits its size."""
import io
import json
import os
import random
import re
import subprocess
import sys
import zipfile

import pytest
from packages import NAMESPACES, QUERIES, SAMPLES, cell, field, package, page_header, paragraph, table, text_box
from rewritten import admitted, with_lines

import quirebox
from quirebox import QuireboxError

# ---- Damaged copies

SIZE = '<hp:sz width="9" height="9"/>'
FORM = package(
    paragraph("one", field("value", name="name"), f"<hp:equation>{SIZE}<hp:script>x</hp:script></hp:equation>")
    + paragraph(table([cell("A", rows=2), "B"], [cell(paragraph(table(["C"])))], caption="caption"))
    + paragraph(page_header("header"), field("under it", kind="MEMO"))
    + paragraph(f"<hp:container>{SIZE}{text_box('box')}</hp:container>")
)
ODD_VALUES = ["", "0", "-1", "4294967295", "99999999999999999999", "x y", "none", "0.5", "65536", "MEMO", "&#13;"]
ALL_QUERIES = QUERIES | {
    "read a table": lambda data: quirebox.read(data, table=0),
    "compare with a form": lambda data: quirebox.diff(FORM, revised=data),
    "build anew": lambda data: quirebox.from_json(json.dumps(quirebox.to_json(data)["document"]), base=data),
    "patch": lambda data: quirebox.patch(
        data, section=0, patch=json.dumps(QUERIES["export_section"](data)["section"]).replace('"Text": "', '"Text": "x')
    ),
    "fill": lambda data: quirebox.fill(data, values={"name": "new"}),
    "insert_para": lambda data: quirebox.insert_para(data, section=0, anchor=0, text="new"),
    "delete_para": lambda data: quirebox.delete_para(data, section=0, indexes=[1]),
    "restyle": lambda data: quirebox.restyle(data, preset="modern"),
    "set_cell": lambda data: quirebox.set_cell(data, table=0, at="0,0", text="new"),
    "stamp_plan": quirebox.stamp_plan,
    "stamp": lambda data: quirebox.stamp(data, request=[]),
}


def damage(document, chance):
    """A copy with one part in which values are odd, and elements twice, gone or in a wrong place."""
    source = zipfile.ZipFile(io.BytesIO(document))
    changed = chance.choice([name for name in source.namelist() if re.match("Contents/.*xml", name)])
    xml = source.read(changed).decode()
    for _ in range(chance.randint(1, 4)):
        place = chance.randrange(len(xml))
        if value := chance.random() < 0.5 and re.compile('(?<==")[^"]*').search(xml, place):
            xml = xml[: value.start()] + chance.choice(ODD_VALUES) + xml[value.end() :]
        elif element := re.compile(r"<([\w:]+)[^<>]*?(/>|>.*?</\1>)", re.DOTALL).search(xml, place):
            xml = xml[: element.start()] + xml[element.end() :]
            pieces = re.split("(?=<)", xml)
            for _ in range(chance.randint(0, 2)):
                pieces.insert(chance.randint(0, len(pieces)), element[0])
            xml = "".join(pieces)
    copy = io.BytesIO()
    with zipfile.ZipFile(copy, "w") as target:
        for name in source.namelist():
            target.writestr(name, xml if name == changed else source.read(name))
    return copy.getvalue()


def test_damaged_documents_are_refused_or_served():
    documents = [FORM, with_lines(admitted(paragraph("※ □") + paragraph(table(["label", ""]))))]
    documents += [path.read_bytes() for path in SAMPLES if path.stat().st_size < 50_000]
    served = 0
    for seed in range(int(os.environ.get("QUIREBOX_DAMAGED_DOCUMENTS", 100))):
        chance = random.Random(seed)
        document = damage(chance.choice(documents), chance)
        for name, ask in ALL_QUERIES.items():
            try:
                ask(document)
                served += 1
            except QuireboxError:
                pass
            except BaseException as error:
                raise AssertionError(f"document {seed}, {name}") from error
    assert served > 100


# ---- Bombs: packages of a few kilobytes

PRICE = """if True:
    import sys, time, quirebox
    data = sys.stdin.buffer.read()
    quirebox.validate(data)
    quirebox.outline(data)
    quirebox.stamp_plan(data)
    peak = next(line.split()[1] for line in open("/proc/self/status") if line.startswith("VmHWM"))
    print(time.process_time(), peak)"""


def price(document):
    """The time and the memory that it takes to look at a document."""
    # What the address sanitizer keeps of the freed memory would hide what was in use.
    options = os.environ.get("ASAN_OPTIONS", "") + ":quarantine_size_mb=1"
    run = subprocess.run(
        [sys.executable, "-c", PRICE],
        input=document,
        capture_output=True,
        check=True,
        env=os.environ | {"ASAN_OPTIONS": options},
    )
    return [float(number) for number in run.stdout.split()]


def fill(item, size=2_000_000):
    return item * (size // len(item))


def deep(inner, depth=10):
    for _ in range(depth):
        inner = paragraph(table([cell(inner)]))
    return inner


LONG_NAME = f'<opf:manifest><opf:item id="i" href="{"a" * 60_000}"/></opf:manifest>'
TALL_CELLS = '<hp:tc><hp:cellSpan rowSpan="2000"/></hp:tc>' * 500
BOMBS = {
    "drawings": lambda: package(paragraph(fill("<hp:rect/>"))),
    "pictures with one long name": lambda: package(
        paragraph(fill('<hp:pic><hc:img binaryItemIDRef="i"/></hp:pic>')),
        entries={"Contents/content.hpf": f"<opf:package {NAMESPACES}>{LONG_NAME}</opf:package>"},
    ),
    "styles that are not there": lambda: package(
        fill('<hp:p styleIDRef="1"/>'), header="<hh:styles>" + fill('<hh:style id="0"/>') + "</hh:styles>"
    ),
    "style ids that collide in a hash table": lambda: package(
        fill('<hp:p styleIDRef="1"/>'),
        header="<hh:styles>" + "".join(f'<hh:style id="{i * 85_229}"/>' for i in range(50_000)) + "</hh:styles>",
    ),
    "cells over thousands of rows": lambda: package(
        fill(paragraph(f'<hp:tbl rowCnt="2000"><hp:tr>{TALL_CELLS}</hp:tr>{"<hp:tr/>" * 1999}</hp:tbl>'))
    ),
    "unknown content in deep tables": lambda: package(deep(paragraph(fill("<hp:x/>")))),
}


@pytest.fixture(scope="module")
def price_of_paragraphs():
    return price(package(fill("<hp:p/>")))


@pytest.mark.parametrize("bomb", BOMBS)
def test_bombs_cost_little_more_than_as_much_text(bomb, price_of_paragraphs):
    seconds, memory = (mine / usual for mine, usual in zip(price(BOMBS[bomb]()), price_of_paragraphs))
    # A busy machine can double a time. Work that grows with the square of the size costs far more.
    assert seconds < 6 and memory < 3


# ---- Beyond the limits


def long_link():
    looks = "".join(f'</hp:run><hp:run charPrIDRef="{i % 2}"><hp:t>x</hp:t>' for i in range(10_000))
    return package(paragraph(field(looks, kind="HYPERLINK", Path="a" * 100_000)))


def pictures_with_one_name():
    pictures = '<hp:pic><hc:img binaryItemIDRef="i"/></hp:pic>' * 150_000
    manifest = f'<opf:manifest><opf:item id="i" href="BinData/{"a" * 1000}"/></opf:manifest>'
    parts = {"Contents/content.hpf": f"<opf:package {NAMESPACES}>{manifest}</opf:package>", f"BinData/{'a' * 1000}": ""}
    return package(paragraph(pictures), entries=parts)


def with_styles(around, name):
    return package(paragraph("a"), header=around.format(f'<hh:{name} id="0"/>' * 400_001))


FONTS = '<hh:fontfaces><hh:fontface lang="USER">{}</hh:fontface></hh:fontfaces>'
MANY_NODES = "<a/>" * 3_400_000
UNREADABLE = {
    "a long link over many runs": (long_link, "repeat too much data"),
    "pictures with one name": (pictures_with_one_name, "repeat too much data"),
    "a long entry name": (lambda: package(entries={"a" * 1025: ""}), "1025 bytes exceeds limit of 1024"),
    "nodes in the header": (lambda: package(MANY_NODES, MANY_NODES, header=MANY_NODES), "more than 10000000 elements"),
    "objects": (lambda: package(paragraph(f"<hp:container>{'<hp:line/>' * 2_000_001}</hp:container>")), "object count"),
    "fonts": (lambda: with_styles(FONTS, "font"), "shape count"),
    "character shapes": (lambda: with_styles("<hh:charProperties>{}</hh:charProperties>", "charPr"), "shape count"),
    "paragraph shapes": (lambda: with_styles("<hh:paraProperties>{}</hh:paraProperties>", "paraPr"), "shape count"),
    "a long mimetype": (lambda: package(entries={"mimetype": "가" * 100_000}), "got '가가"),
    "a long tag": (lambda: package(f"<{'a' * 100_000}>"), "expected `</aa"),
    "a long text before the root": (lambda: package(entries={"Contents/header.xml": "a" * 100_000}), 'string "aa'),
}


@pytest.mark.parametrize("case", UNREADABLE)
def test_too_much_is_refused_in_few_words(case):
    make, message = UNREADABLE[case]
    with pytest.raises(QuireboxError, match=message) as caught:
        quirebox.outline(make())
    assert len(caught.value.message) < 500


def chart(series, categories):
    data = {"Category": {"categories": categories, "series": [{"name": "s", "values": [1.0]}] * series}}
    layout = {"width": 9, "height": 9, "title": None, "legend": "None", "grouping": "Clustered"}
    return {"Control": {"Chart": {"chart_type": "Bar", "data": data, **layout}}}


UNWRITABLE = {
    "series": (lambda: chart(257, ["a"]), 1, "series count exceeds limit of 256"),
    "categories": (lambda: chart(1, ["a"] * 10_001), 1, "category count exceeds limit of 10000"),
    "a long category in each series": (lambda: chart(256, ["&" * 4_000_000]), 1, "exceed limit of 52428800 bytes"),
    "text": (lambda: {"Text": "&" * 11_000_000}, 1, "exceed limit of 52428800 bytes"),
    "line breaks": (lambda: {"Text": "\n\xa0" * 2_000_001}, 1, "exceed limit of 4000000 elements"),
    "sections": (lambda: {"Text": "a"}, 10_001, "exceeds limit of 10000"),
}


@pytest.mark.parametrize("case", UNWRITABLE)
def test_nothing_is_written_that_could_not_be_read(case):
    content, sections, message = UNWRITABLE[case]
    tree = quirebox.to_json(package(paragraph("a")))["document"]
    tree["document"]["sections"][0]["paragraphs"][0]["runs"][0]["content"] = content()
    tree["document"]["sections"] *= sections
    with pytest.raises(QuireboxError, match=message) as caught:
        quirebox.from_json(json.dumps(tree))
    assert caught.value.code == "ENCODE_FAILED"


@pytest.mark.parametrize(
    "metadata, most",
    [
        (lambda size: {"title": "a" * size}, 65_536),
        (lambda size: {"keywords": ["a" * size]}, 65_536),
        (lambda count: {"extras": {f"key{number}": "a" for number in range(count)}}, 248),
    ],
)
def test_no_metadata_is_written_that_would_be_read_as_none(metadata, most):
    tree = quirebox.to_json(package(paragraph("a")))["document"]
    given = tree["document"]["metadata"]
    given.update(metadata(most))
    assert quirebox.to_json(quirebox.from_json(json.dumps(tree))[0])["document"]["document"]["metadata"] == given
    given.update(metadata(most + 1))
    with pytest.raises(QuireboxError, match="ENCODE_FAILED.*metadata .* exceeds limit"):
        quirebox.from_json(json.dumps(tree))
