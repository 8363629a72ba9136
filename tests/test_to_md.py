"""to_md: all text arrives as text, and structure as structure. GitHub's reader is the judge."""
import io
import os
import random
import re
import zipfile
from collections import Counter
from functools import partial
from html import escape, unescape
from xml.etree import ElementTree

import pytest
from markdown_judge import MODES, rendered, shown, squeezed, texts_in, without_front_matter
from packages import SAMPLES, cell, field, package, page_header, paragraph, run, sublist, table, text_box

import quirebox
from quirebox import QuireboxError

# Character shapes: the marks are the bits of their number.
BOLD, ITALIC, STRUCK, UNDERLINED, RAISED = 1, 2, 4, 8, 16
MARKS = ["<hh:bold/>", "<hh:italic/>", '<hh:strikeout shape="SOLID"/>', '<hh:underline type="BOTTOM"/>', "<hh:supscript/>"]
# Paragraph shapes.
HEADS = [("NONE", 0, 0), ("OUTLINE", 0, 1), ("BULLET", 1, 0), ("BULLET", 1, 2), ("BULLET", 2, 0)]
HEADS += [("NUMBER", 1, 0), ("NUMBER", 1, 1), ("NUMBER", 2, 0)]
BODY, HEADING, BULLET, DEEP_BULLET, TASK, NUMBER, DEEP_NUMBER, OTHER_NUMBER = range(8)
HEADER = (
    '<hh:fontfaces><hh:fontface lang="HANGUL"><hh:font id="0" face="바탕"/></hh:fontface></hh:fontfaces><hh:charProperties>'
    + "".join(
        f'<hh:charPr id="{i}" height="{1050 + i}">{"".join(MARKS[bit] for bit in range(5) if i >> bit & 1)}</hh:charPr>'
        for i in range(32)
    )
    + '</hh:charProperties><hh:numberings><hh:numbering id="1"><hh:paraHead start="1" level="1"/>'
    '<hh:paraHead start="7" level="2"/></hh:numbering><hh:numbering id="2"><hh:paraHead start="1" level="1"/>'
    '</hh:numbering></hh:numberings><hh:bullets><hh:bullet id="1" char="-"/>'
    '<hh:bullet id="2" char="□" checkedChar="■"/></hh:bullets><hh:paraProperties>'
    + "".join(
        f'<hh:paraPr id="{i}" checked="1"><hh:heading type="{kind}" idRef="{definition}" level="{level}"/></hh:paraPr>'
        for i, (kind, definition, level) in enumerate(HEADS)
    )
    + "</hh:paraProperties>"
)
SIZE = '<hp:sz width="900" height="600"/>'
PICTURE = f'<hp:pic>{SIZE}<hp:caption>{sublist("A [cat]")}</hp:caption><hc:img binaryItemIDRef="cat"/></hp:pic>'
EQUATION = f"<hp:equation>{SIZE}<hp:script>{{a}} over {{b}}</hp:script></hp:equation>"


def text(words):
    return "<hp:t>" + escape(words).replace("\n", "<hp:lineBreak/>") + "</hp:t>"


def marked(*pieces, shape=BODY):
    """A paragraph of pairs: a text and its marks."""
    return f'<hp:p paraPrIDRef="{shape}">{"".join(run(text(words), shape=marks) for words, marks in pieces)}</hp:p>'


def link(words, address="https://example.org/"):
    return field(text(words), kind="HYPERLINK", Path=escape(address))


def note(*paragraphs, kind="footNote"):
    return f"<hp:ctrl><hp:{kind}>{sublist(*paragraphs)}</hp:{kind}></hp:ctrl>"


def document(*paragraphs):
    return package("".join(paragraphs), header=HEADER, entries={"BinData/cat.png": b"\x89PNG"})


def markdown(*paragraphs, mode="styled"):
    return without_front_matter(quirebox.to_md(document(*paragraphs), mode=mode)[0]).removesuffix("\n")


# ---- Text stays text

LIKE_MARKUP = r"""1. one ¦ 2026. 3. 1. ¦ 1) one ¦ - a ¦ + a ¦ * a ¦ # a ¦ # ¦ a # ¦ > a ¦ --- ¦ *** ¦ ___ ¦ - - ¦ | ¦ a | b ¦ `
¦ `a` ¦ ``` ¦ ~~~ ¦ <b>a</b> ¦ <!-- a --> ¦ <1@b.c> ¦ <http://a.b> ¦ [a](b) ¦ ![a](b) ¦ [a]: b ¦ [^1] ¦ [^1]: b ¦ [ ] a ¦ [x] a
¦ ] ¦ [ ¦ a! ¦ $ ¦ $a_1\,b$ ¦ a\ ¦ \* ¦ \| ¦ *a* ¦ _a_ ¦ 1~2, 3~4 ¦ &amp; ¦ &#35; ¦ http://a.b/_c_*d* ¦ www.a.b/~c~d"""
LIKE_MARKUP = [case.strip() for case in LIKE_MARKUP.split("¦")] + ["a\n===", "a\n- b", "a | b\n-|-", "a\n\n    b", "    a"]
LIKE_MARKUP += ["방안*을\n * 품질", "9시~12시\n ~ 18시"]
PLACES = {
    "paragraph": lambda words: paragraph(text(words)),
    "heading": lambda words: paragraph(text(words), shape=HEADING),
    "list": lambda words: paragraph(text(words), shape=BULLET),
    "bold": lambda words: marked(("가", 0), (words, BOLD), ("나", 0)),
    "before a link": lambda words: paragraph(text(words), link("a")),
    "link": lambda words: paragraph(link(words)),
    "cell": lambda words: paragraph(table([cell(paragraph(text(words))), "b"])),
    "merged cell": lambda words: paragraph(table([cell(paragraph(text(words)), cols=2)], ["a", "b"])),
    "box": lambda words: paragraph(text_box(paragraph(text(words)))),
    "field": lambda words: paragraph(field(text(words), name="a --> | `b`")),
}


@pytest.mark.parametrize("mode", MODES)
@pytest.mark.parametrize("place", PLACES)
def test_what_looks_like_markup_stays_text(place, mode):
    data = document(*map(PLACES[place], LIKE_MARKUP))
    written, _ = quirebox.to_md(data, mode=mode)
    assert squeezed(shown(written)) == squeezed(texts_in(data))
    assert squeezed(texts_in(quirebox.convert_md(written)[0])) == squeezed(texts_in(data))


SIGNS = [*"*_~`$\\|[]()<>!#-+&:=^2a가", "**", "~~", "$$", "1.", "www.a.b", "http://a.b", "&lt;", "</span>", "\u3000"]
BLANKS = [" ", " ", "  ", "\t", "\n", "\n", " \n ", "\n\n"]
SCRIPTS = {"x": "x", "2": "2", "a_1": "a_{1}", "a`b": r"a\,b", "[a": "[a", "a]": "a]", "a<b": "a< b", "a@b>": "a@ b>"}
LINE_PLACES = {
    "paragraph": lambda line: line(BODY),
    "heading": lambda line: line(HEADING),
    "list": lambda line: line(TASK) + line(NUMBER),
    "cell": lambda line: paragraph(table([cell(line(BODY)), cell(line(BODY))])),
    "merged cell": lambda line: paragraph(table([cell(line(BODY), line(BODY), cols=2)], ["a", cell(line(BODY))])),
    "box": lambda line: paragraph(text_box(line(BODY), line(BULLET))),
    "note": lambda line: paragraph("a", note(line(BODY, has_notes=False), line(BODY, has_notes=False))),
}


def random_line(chance, shape, has_notes=True):
    def words():
        return "".join(chance.choice(chance.choice([SIGNS, SIGNS, BLANKS])) for _ in range(chance.randint(1, 5)))

    def equation():
        return EQUATION.replace("{a} over {b}", escape(chance.choice(list(SCRIPTS))))

    kinds = [lambda: text(words())] * 4 + [equation] * 2 + [lambda: field(text(words()), name="$a_")]
    kinds += [lambda: link(words() + "a", "http://x.y/a_b$")] + [lambda: note(paragraph(text(words())))] * has_notes
    runs = [run(chance.choice(kinds)(), shape=chance.choice([0] * 6 + [1, 2, 4, 8])) for _ in range(chance.randint(1, 6))]
    return f'<hp:p paraPrIDRef="{shape}">{"".join(runs)}</hp:p>'


def said(data):
    """The text with its equations as LaTeX, "※" for a note, and the notes at the end."""
    body, notes = [], []

    def walk(element, out):
        name = element.tag.split("}")[-1]
        if name == "t":
            out.extend(element.itertext())
        elif name == "script":
            out.append(f"${SCRIPTS[element.text]}$")
        else:
            out.append("※" * (name == "footNote"))
            for child in element:
                walk(child, notes if name == "footNote" else out)

    walk(ElementTree.fromstring(zipfile.ZipFile(io.BytesIO(data)).read("Contents/section0.xml")), body)
    return squeezed(body + notes)


@pytest.mark.parametrize("mode", MODES)
@pytest.mark.parametrize("place", LINE_PLACES)
def test_whatever_stands_together_in_a_line_stays(place, mode):
    def kinds(data):
        return [kind for kind, _ in controls(tree(data)) if kind in ("Equation", "Field")]

    for seed in range(int(os.environ.get("QUIREBOX_MARKDOWN_DOCUMENTS", 2))):
        line = partial(random_line, random.Random(f"{place} {mode} {seed}"))
        data = document(*(LINE_PLACES[place](line) for _ in range(100)))
        written, _ = quirebox.to_md(data, mode=mode)
        page = re.sub(r'<sup class="footnote-ref">.*?</sup>', "※", rendered(written)).replace("↩", "")
        # The judge knows no LaTeX, and takes its "\," for a comma outside HTML.
        judged = squeezed(unescape(re.sub("<[^>]*>", "", page)))
        assert judged.replace("\\,", ",") == said(data).replace("\\,", ","), seed
        back = quirebox.convert_md(written)[0]
        assert said(back) == said(data), seed
        assert mode != "lossless" or kinds(back) == kinds(data), seed


def test_what_means_nothing_is_not_escaped():
    harmless = r"[별지 제1호] <표 1> 3~5명 a_b_c 2 * 3 * 4 R&D C:\dir $5 `24년 #1 a|b -3 1.5 (가) http://a.b/c_d?e=1&f=2"
    assert markdown(paragraph(text(harmless))) == harmless


def test_marks_cover_their_characters_whatever_stands_beside_them():
    chance = random.Random(1)
    signs = ["가", "a", " ", "(", ")", "*", "_", "~", "「", "○", "\\", "!", "[", "]", "<", "1.", "\n"]
    lines = [
        [("".join(chance.choices(signs, k=chance.randint(1, 3))), chance.choice([0, 0, 1, 1, 2, 3, 4, 5, 7, 9])) for _ in range(5)]
        for _ in range(1000)
    ]
    written = markdown(*(marked(*line) for line in lines))
    expected = [(sign, marks) for line in lines for words, marks in line for sign in squeezed(words)]

    tags = {"strong": BOLD, "b": BOLD, "em": ITALIC, "i": ITALIC, "del": STRUCK, "u": UNDERLINED}
    found, marks = [], 0
    for tag, words in re.findall(r"</?(\w+)[^>]*>|([^<]+)", rendered(written)):
        marks ^= tags.get(tag, 0)
        found += [(sign, marks) for sign in squeezed(unescape(words))]
    assert found == expected
    assert squeezed(texts_in(quirebox.convert_md(written)[0])) == "".join(sign for sign, _ in expected)


# ---- Structure

MERGED = paragraph(table([cell("a", rows=2), cell("b", cols=2)], ["c", cell("d", "e")]))
FLOATING = text_box("box").replace("<hp:drawText>", '<hp:pos treatAsChar="0"/><hp:drawText>')
STRUCTURES = {
    "marks": (
        [marked(("a ", BOLD), ("b", BOLD), (" ", ITALIC), ("c", BOLD | ITALIC), (" d ", 0), ("(가)", BOLD), ("나", 0))],
        "**a b <i>c</i>** d <b>(가)</b>나",
    ),
    "fine marks": ([marked(("m", UNDERLINED), ("2", RAISED), (" x", STRUCK))], "<u>m</u><sup>2</sup> ~~x~~", "m2 ~~x~~"),
    "a heading is bold anyway": ([marked(("Title", BOLD), shape=HEADING), paragraph(" "), paragraph("a")], "## Title\n\na"),
    "lists": (
        [paragraph(words, shape=shape) for words, shape in zip("abcd", [BULLET, DEEP_BULLET, BULLET, TASK])],
        "- a\n  - b\n- c\n- [x] d",
    ),
    "numbers": (
        [paragraph("a", shape=shape) for shape in [NUMBER, DEEP_NUMBER, DEEP_NUMBER, BODY, NUMBER, OTHER_NUMBER]],
        "1. a\n\n   7. a\n   8. a\n\na\n\n2. a\n\n1) a",
    ),
    "link": ([paragraph(link("a", "https://a.b/c (d)"))], r"[a](<https://a.b/c \(d\)>)"),
    "grid": ([paragraph(table(["a", ""], ["b", "c"], caption="Caption"))], "| a | |\n| --- | --- |\n| b | c |\n\nCaption"),
    "merged cells": (
        [MERGED],
        '<table>\n<tr><td rowspan="2">a</td><td colspan="2">b</td></tr>\n'
        "<tr><td>c</td><td><p>d</p><p>e</p></td></tr>\n</table>",
        "| a | b | |\n| --- | --- | --- |\n| | c | d<br>e |",
    ),
    "nested table": (
        [paragraph(table([cell(paragraph(table(["a", "b"], ["c", "d"])))]))],
        "<table>\n<tr><td>\n<table>\n<tr><td>a</td><td>b</td></tr>\n<tr><td>c</td><td>d</td></tr>\n</table></td></tr>\n</table>",
        "| a b<br>c d |\n| --- |",
    ),
    "picture": ([paragraph(PICTURE)], r"![A \[cat\]](cat.png)", r"![A \[cat\]](BinData/cat.png)"),
    "notes": (
        [paragraph("a", note("one", "two"), "(b)", note("three", kind="endNote"))],
        "a[^1]\\(b)[^2]\n\n[^1]: one\n\n    two\n\n[^2]: three",
    ),
    "equation": ([paragraph(EQUATION)], r"$\frac{a}{b}$"),
    "a floating box cuts no sentence": ([paragraph("sen", FLOATING, "tence", page_header("head"))], "sentence\n\nbox"),
}


@pytest.mark.parametrize("name", STRUCTURES)
def test_structure(name):
    paragraphs, styled, *lossy = STRUCTURES[name]
    assert markdown(*paragraphs) == styled
    assert markdown(*paragraphs, mode="lossy") == (lossy or [styled])[0]


def test_a_note_in_a_table_of_html_is_still_a_note():
    data = document(paragraph(table([cell(paragraph("a", note("word")), cols=2)], ["b", "c"])))
    written, _ = quirebox.to_md(data)
    assert "word" in shown(written) and "[^" not in shown(written)
    assert quirebox.to_md(quirebox.convert_md(written)[0])[0].endswith(without_front_matter(written))


def test_reports():
    data = document(MERGED, paragraph(PICTURE), marked(("the most text", BOLD)))
    styled, report = quirebox.to_md(data)
    assert styled.startswith("---\n") and "바탕" in styled and "10.51pt" in styled
    assert list(report.items()) == [("mode", "styled"), ("images", {"cat.png": b"\x89PNG"}), ("warnings", [])]
    flattened = "table with 2 merged cell(s) flattened to a plain GFM grid (use styled mode to keep spans as HTML)"
    warnings = [{"code": "TABLE_MERGE_FLATTENED", "message": flattened}]
    assert quirebox.to_md(data, mode="lossy")[1] == {"mode": "lossy", "images": {}, "warnings": warnings}
    assert quirebox.to_md(data, mode="lossless")[1] == {"mode": "lossless", "images": {}, "warnings": []}


@pytest.mark.parametrize(
    "data, mode, code, message",
    [
        (b"", "Styled", "INVALID_INPUT", "unknown markdown mode 'Styled' — available modes: styled, lossy, lossless"),
        (b"", "lossy", "DECODE_FAILED", "ZIP"),
        (package(paragraph("<hp:tbl/>")), "lossless", "VALIDATION_FAILED", "Document validation failed"),
        (package(paragraph(EQUATION.replace("{a}", "LE" * 4_200_000))), "styled", "ENCODE_FAILED", "bytes in equations"),
    ],
    ids=["mode", "package", "document", "equations"],
)
def test_refusals(data, mode, code, message):
    with pytest.raises(QuireboxError) as caught:
        quirebox.to_md(data, mode=mode)
    assert caught.value.code == code and message in caught.value.message


def test_spans_do_not_blow_up_a_plain_grid():
    stairs = [[cell("a", rows=300 - row)] for row in range(300)]
    for rows in [[cell("a", cols=65535), "b"]] * 300, stairs:
        written = markdown(paragraph(table(*rows)), mode="lossy")
        assert written.count("a") == 300 and len(written) < 10_000


# ---- Reading back


def tree(data):
    return quirebox.to_json(data)["document"]["document"]


def controls(value):
    if isinstance(value, dict) and "Control" in value:
        yield next(iter(value["Control"].items()))
    for inner in value.values() if isinstance(value, dict) else value if isinstance(value, list) else []:
        yield from controls(inner)


def test_lossless_markdown_reads_back_what_markdown_cannot_say():
    first = paragraph(field("Kim", name="writer", Direction="Your name"), " wrote ", EQUATION, page_header("head"))
    first += paragraph(f"<hp:container>{SIZE}{text_box('box')}</hp:container>", note("end", kind="endNote"))
    second = paragraph(table([cell(paragraph(field("", name="empty")), "b")], caption="Caption"))
    data = package(first, second, header=HEADER)
    written, _ = quirebox.to_md(data, mode="lossless")
    back, report = quirebox.convert_md(written.replace("Kim", "Lee"))

    assert report["sections"] == 2 and report["warnings"] == []
    assert sorted(text.strip() for text in texts_in(back) if text.strip()) == "Caption Lee b box end head wrote".split()
    found = [(one["name"], one["hint"], one["current"]) for one in quirebox.fields(back)["fields"]]
    assert found == [("writer", "Your name", "Lee"), ("empty", None, "")]
    assert [kind for kind, _ in controls(tree(back))] == [kind for kind, _ in controls(tree(data))]
    assert dict(controls(tree(back)))["Equation"]["script"] == "{a} over {b}"
    assert len(tree(back)["sections"][0]["headers"]) == 1
    assert quirebox.outline(back)["outline"]["tables"][0]["caption"] == "Caption"


def test_lossless_markdown_keeps_page_and_column_breaks():
    def breaking(kind, content):
        return content.replace("<hp:p ", f'<hp:p {kind}Break="1" ', 1)

    starts = [("page", paragraph("a", shape=HEADING)), ("column", paragraph(table(["b"]))), ("page", paragraph(text_box("c")))]
    items = paragraph("d", shape=BULLET) + breaking("page", paragraph("e", shape=DEEP_BULLET)) + paragraph("f")
    data = document(paragraph("first"), *(breaking(*start) for start in starts), items)
    back = quirebox.convert_md(quirebox.to_md(data, mode="lossless")[0])[0]

    found = [(one["page_break"], one["column_break"]) for one in tree(back)["sections"][0]["paragraphs"]]
    none, page, column = (False, False), (True, False), (False, True)
    assert found == [none, page, column, page, none, page, none]
    assert "- d\n  - e" in quirebox.to_md(back)[0]


FOLDERS = {path.parent for path in SAMPLES}
HWP5 = [path for folder in FOLDERS for path in folder.glob("*.hwp") if path.read_bytes().startswith(b"\xd0\xcf")]


@pytest.mark.parametrize("path", SAMPLES + sorted(HWP5), ids=lambda path: path.name)
def test_samples_keep_their_text(path):
    data = quirebox.convert_hwp5(path.read_bytes())[0] if path in HWP5 else path.read_bytes()
    body = texts_in(data, but_in=("header", "footer"))
    for mode in MODES:
        written, _ = quirebox.to_md(data, mode=mode)
        for found in squeezed(shown(written)), squeezed(texts_in(quirebox.convert_md(written)[0])):
            assert [text for text in body if squeezed(text) not in found] == []
            assert not Counter(squeezed(body)) - Counter(found)
