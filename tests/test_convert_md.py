"""convert_md: what Markdown says is in the document, where the other functions find it."""
import base64
import json
import random
import struct
import zlib

import pytest
from markdown_judge import squeezed, texts_in, without_front_matter

import quirebox
from quirebox import QuireboxError


def convert(markdown, **options):
    return quirebox.convert_md(markdown, **options)[0]


def again(markdown):
    return without_front_matter(quirebox.to_md(convert(markdown))[0]).removesuffix("\n")


def tree(data):
    return quirebox.to_json(data)["document"]


def png(width, height):
    def chunk(content):
        return struct.pack(">I", len(content) - 4) + content + struct.pack(">I", zlib.crc32(content))

    return b"\x89PNG\r\n\x1a\n" + chunk(b"IHDR" + struct.pack(">IIBBBBB", width, height, 8, 0, 0, 0, 0)) + chunk(b"IEND")


def remark(value, content=""):
    return f"<span><!--hwpx {json.dumps(value)}-->{content}</span>"


EVERYTHING = """\
# One

###### Six

**bold**, *italic*, ***both***, ~~struck~~, <u>under</u>, H<sub>2</sub>O and [a **link**](https://example.org/?a=1&b=2).\x20\x20
A second line[^1]

- bullet
  1. first
  2. second
     - [x] done
     - [ ] open
- bullet

5. five
6. six

1) anew

| a | b |
| --- | --- |
| c \\| d | |

<table>
<tr><th colspan="2">head</th></tr>
<tr><td><ol start="3"><li>x<ul><li><input type="checkbox" checked>y</li></ul></li></ol></td><td><h2>z</h2></td></tr>
</table>

[^1]: word

    more"""


def test_structure_is_found_again():
    data, report = quirebox.convert_md(EVERYTHING)
    assert list(report.items()) == [("sections", 1), ("paragraphs", 14), ("assets", []), ("warnings", [])]
    assert quirebox.validate(data)["ok"]
    assert again(EVERYTHING) == EVERYTHING

    outline = quirebox.outline(data)["outline"]
    assert [(one["level"], one["text"]) for one in outline["headings"]][:2] == [(1, "One"), (6, "Six")]
    assert [(one["rows"], one["cols"]) for one in outline["tables"]] == [(2, 2), (2, 2)]
    items = quirebox.read(data, section=0, paras="3..7")["paragraphs"]["paragraphs"]
    found = [(one["numbered"], one["level"], one["checked"]) for one in items]
    assert found == [(False, 0, None), (True, 1, None), (True, 1, None), (False, 2, True), (False, 2, False)]


def test_styles_are_the_templates_with_the_font_of_the_preset():
    exported = tree(convert("### a\n\n#### b\n\n**c** d **e** `f`", preset="classic"))
    fonts, shapes = exported["styles"]["fonts"], exported["styles"]["char_shapes"]
    used = [run["char_shape_id"] for one in exported["document"]["sections"][0]["paragraphs"] for run in one["runs"]]
    looks = [(fonts[shapes[i]["font_ref"]["hangul"]]["face_name"], shapes[i]["height"], shapes[i]["bold"]) for i in used]
    heading, bold, body = ("바탕", 1200, True), ("바탕", 1000, True), ("바탕", 1000, False)
    assert looks == [heading, heading, bold, body, bold, body, ("D2Coding", 1000, False)]
    assert used[2] == used[4]


@pytest.mark.parametrize(
    "markdown, expected",
    [
        ("", ""),
        ("a\nb &copy; &#xAC00; &nosuch; &#0;", "a b © 가 \\&nosuch; \ufffd"),
        ("[a](javascript:alert(1)) <a href='file:///b'>b</a>", "a b"),
        # Tables as people write them.
        ("text\n|a|b|\n|-|:-:|\n|-|-|\n|`c\\|d`|", "text\n\n| a | b |\n| --- | --- |\n| - | - |\n| c\\|d | |"),
        ("> a|b\n> -|-", "| a | b |\n| --- | --- |"),
        ("```\na|b\n-|-\n[^1]: $\\,$\n```\n\n`[^1]`", "a|b  \n\\-|-  \n\\[^1]: \\$\\\\,\\$\n\n\\[^1]"),
        ("||a|b|\n|-|-|-|\n|c||`d||e`|", "| | a | b |\n| --- | --- | --- |\n| c | | d\\|\\|e |"),
        ("|a|\n|-|\n|b|c| |\n# d", "| a | |\n| --- | --- |\n| b | c |\n\n# d"),
        ("- a|b|c\n  -|-:", "| a | b | c |\n| --- | --- | --- |"),
        ("|a|\r|-|\r|b|c|", "| a | |\n| --- | --- |\n| b | c |"),
        ("a|b\n---\f|", "| a | b |\n| --- | --- |"),
        ('|a\n|-\n<i title="`">b</i>|c`', "| a | |\n| --- | --- |\n| *b* | c\\` |"),
        ("> a\n> -|\nb\n---|\nc|d", "| a |\n| --- |\n\n| b | |\n| --- | --- |\n| c | d |"),
        ("|a\n|-\n    - b|c", "| a |\n| --- |\n\n\\- b|c"),
        # Korean prose.
        ("1~2, 3~4 (월)~(금) `5~6` ~~a~~", "1\\~2, 3\\~4 (월)\\~(금) 5\\~6 ~~a~~"),
        ("<10:00> <[a:](http://b.c)>", "\\<10:00> <[a:](http://b.c)>"),
        ("<2=:[^1]> <a@[^1]>\n\n[^1]: b", "\\<2=:[^1]> \\<a@[^2]>\n\n[^1]: b\n\n[^2]: b"),
        ("[a](<#b:c>) ![d](<1:e f>) [g]\n\n[g]:\n<#b:c>\n\n[h](<10:00> i)", "[a](#b:c) d [g](#b:c)\n\n[h]\\(\\<10:00> i)"),
        ("a[^1](<10:00>)\n\n[^1]: [b](<#c:d>)", "a[^1]\\(\\<10:00>)\n\n[^1]: [b](#c:d)"),
        ("[a[^1]](<#b:c>)\n\n[^1]: d", "[a](#b:c)[^1]\n\n[^1]: d"),
        ("<https://a.b/~c>", "[https://a.b/~c](https://a.b/~c)"),
        ("**(가)**나 **50%**는 다**「라」**마 `**(a)**나`", "<b>(가)</b>나 <b>50%</b>는 다<b>「라」</b>마 \\*\\*(a)\\*\\*나"),
        ("김**(30), 이**(25)", "김\\*\\*(30), 이\\*\\*(25)"),
        ("010-****-1, 010-****-2", "010-\\*\\*\\*\\*-1, 010-\\*\\*\\*\\*-2"),
        ("2026. 3. 1.\n\n- 2026. 3. 2.(월)", "2026\\. 3. 1.\n\n- 2026\\. 3. 2.(월)"),
        ("- [담당]: 홍길동\n\n[누리집]\n\n[누리집]: 예시.kr", "- [담당]\\: 홍길동\n\n[누리집](http://예시.kr)"),
        ("---\n\n# 제목\n\n참고: 내용\n\n---", "# 제목\n\n참고: 내용"),
        # Equations stay as they are written, and prices are none.
        ("$5 and **$10**", "\\$5 and **\\$10**"),
        ("$a$와 [링크](http://x.y/a_b)·$b$", "\\$a\\$와 [링크](http://x.y/a_b)·\\$b\\$"),
        ("**5$**나 **6$**", "<b>5\\$</b>나 **6\\$**"),
        # Notes.
        ("[^A]: word\n\na[^a] b[^a] c[^b]", "a[^1] b[^2] c\\[^b]\n\n[^1]: word\n\n[^2]: word"),
        ("a[^1]\n\n[^1]: b[^2]\n[^2]: c[^1]", "a[^1]\n\n\\[^2]: c\\[^1]\n\n[^1]: b\\[^2]"),
        ("a[^1]\n\n[^1]: b\n\n    1~2, 3~4", "a[^1]\n\n[^1]: b\n\n    1\\~2, 3\\~4"),
        # HTML that is not ours, or not well made.
        ("<section><p>a\n  b</p><video>c</video><!-- d --></section>", "a b\n\nc"),
        ("<TABLE><caption>a</caption><tr><td>b<td>c<tr><td>d</TABLE>", "a\n\n| b | c |\n| --- | --- |\n| d | |"),
        ("<td>a</td><li>b</b></table>", "a\n\n- b"),
        ("a <b>b\n\nc", "a **b**\n\nc"),
    ],
)
def test_what_is_read(markdown, expected):
    assert again(markdown) == expected


@pytest.mark.parametrize(
    "latex",
    [r"$\{a\}_{1} * \sum_{i} b * c$", "$$\na_{1} \\\\ \\{b\\}_{2}\n$$", "$$\n[0,1]: <u_*, v_*>\n$$"],
)
def test_latex_stays_as_it_is_written(latex):
    assert squeezed(texts_in(convert(latex))) == squeezed(latex)


def test_nothing_like_a_table_loses_a_cell():
    starts = [""] * 6 + [" ", "    ", "> ", ">", "- ", "2. ", "# ", "[^1]: "]
    signs = ["w"] * 8 + ["", " ", "` ", "`` ", "\\|", "\\", "*", "$_", "[", "-", '<i a="`">', "<ab:`>", "&#35;"]
    for seed in range(1500):
        chance = random.Random(seed)

        def row(is_of_dashes):
            pieces, most = (["-", "---", ":-:"], 1) if is_of_dashes else (signs, 3)
            cells = ["".join(chance.choices(pieces, k=chance.randint(1, most))) for _ in range(chance.randint(1, 4))]
            return chance.choice(starts) + chance.choice(["", "|"]) + "|".join(cells) + chance.choice(["", "|"])

        markdown = "".join("\n" + row(number == 1 or chance.random() < 0.3) for number in range(6))
        assert squeezed(texts_in(convert(markdown))).count("w") == markdown.count("w"), markdown


def test_spans_end_where_the_table_or_another_cell_does():
    rows = '<tr><td>a<td rowspan="65535">b<tr><td colspan="65535">c<td colspan="0">d'
    cells = quirebox.read(convert(f"<table>{rows}</table>"), table=0)["table"]["cells"]
    found = [(one["text"], one["row_span"], one["col_span"]) for one in cells]
    assert found == [("a", 1, 1), ("b", 2, 1), ("", 1, 1), ("c", 1, 1), ("d", 1, 1)]


def test_a_long_text_takes_several_sections():
    data, report = quirebox.convert_md(("a" * 1_000_000 + "\n\n") * 52)
    assert (report["sections"], report["paragraphs"]) == (2, 52) and quirebox.validate(data)["ok"]


def test_front_matter_is_the_documents_metadata():
    data = convert("---\ntitle: Plan\nteam: 3\n---\ntext")
    assert texts_in(data) == ["text"]
    metadata = tree(convert(quirebox.to_md(data, mode="lossless")[0]))["document"]["metadata"]
    assert metadata["title"] == "Plan" and metadata["extras"] == {"team": "3"}


def test_front_matter_is_kept_whole_or_refused():
    def extras(values):
        return tree(convert(f"---\n{json.dumps(values)}\n---"))["document"]["metadata"]["extras"]

    assert extras({"creator": "a", "x-creator": "b", "keyword": "c"}) == {"x-x-creator": "a", "x-creator": "b", "x-keyword": "c"}
    fullest = {f"k{i}": "v" for i in range(248)} | {"date": "a" * 65_536}
    assert extras(fullest) == fullest
    for more in {"k": "v"}, {"title": "a" * 65_537}, {"keywords": ["a" * 32_768] * 2}:
        with pytest.raises(QuireboxError, match="MD_DECODE_FAILED.*front matter"):
            extras(fullest | more)


def test_pictures_go_through_the_asset_plan_wherever_they_stand(tmp_path):
    base = tmp_path / "base"
    base.mkdir()
    (base / "a b.png").write_bytes(png(96, 48))
    (tmp_path / "secret.png").write_bytes(png(1, 1))
    described = {"path": "../secret.png", "width": 300, "height": 200, "format": "Png"}
    markdown = f"""![one](a%20b.png) <img src="../secret.png" alt="two"> {remark({"Image": described})}

![three ![inner](../secret.png)](https://example.org/a.png)

{remark({"Image": described}, f"![](data:image/png;base64,{base64.b64encode(png(96, 48)).decode()})")}"""
    data, report = quirebox.convert_md(markdown, base_dir=base)

    key = report["assets"][0]["key"]
    assert [list(asset.items()) for asset in report["assets"]] == [
        [("kind", "embedded"), ("occurrence", {"paragraph": 0, "run": 0}), ("key", key), ("format", "Png")],
        [("kind", "dropped"), ("occurrence", {"paragraph": 0, "run": 2}), ("reason", "path_escapes")],
        [("kind", "dropped"), ("occurrence", {"paragraph": 0, "run": 4}), ("reason", "path_escapes")],
        [("kind", "remote"), ("occurrence", {"paragraph": 1, "run": 0})],
        [("kind", "embedded"), ("occurrence", {"paragraph": 2, "run": 0}), ("key", key), ("format", "Png")],
    ]
    skipped = 'image "../secret.png" not embedded (path escapes the document directory) — image dropped'
    assert len(report["warnings"]) == 3 and report["warnings"][0] == {"code": "IMAGE_EMBED_SKIPPED", "message": skipped}
    written, report = quirebox.to_md(data)
    assert without_front_matter(written) == f"![one]({key}) two\n\nthree inner\n\n![]({key})\n"
    assert report["images"] == {key: png(96, 48)}
    pictures = [one["runs"][0]["content"].get("Image") for one in tree(data)["document"]["sections"][0]["paragraphs"]]
    assert [(one["width"], one["height"]) for one in pictures if one] == [(7200, 3600), (300, 200)]
    assert quirebox.convert_md("![](a%20b.png)")[1]["assets"][0]["reason"] == "no_base_dir"


EQUATION = {"Control": {"Equation": {"script": "x", "width": 9, "height": 9, "base_line": 71, "text_color": 0, "font": "a"}}}
FIELD = {"Control": {"Field": {"field_type": "ClickHere", "name": "writer", "display_text": ""}}}
HEADER = {"Header": {"paragraphs": [], "apply_page_type": "Both"}}


@pytest.mark.parametrize(
    "markdown, kept",
    [
        (f"a {remark(EQUATION, '$x$')} b {remark(EQUATION, '$x$')} c", "abc"),
        (f"a {remark(EQUATION, '$x$ b $y$')} c", "a$x$b$y$c"),
        (remark(EQUATION, "$x$").removesuffix("</span>") + " b", "$x$b"),
        (remark(FIELD, "a").removesuffix("</span>") + " b", "ab"),
        (f"<div><!--hwpx {json.dumps(HEADER)}-->\n\na\n\nb", "ab"),
    ],
    ids=["ends", "ends too late", "equation without end", "field without end", "header without end"],
)
def test_a_remark_swallows_no_neighbours(markdown, kept):
    data = convert(markdown)
    assert squeezed(texts_in(data, but_in=["header"])) == kept
    assert not any(field["current"] for field in quirebox.fields(data)["fields"])


def test_a_comment_brings_no_styles_of_its_own():
    foreign = {"runs": [{"content": {"Text": "hidden"}, "char_shape_id": 999}], "para_shape_id": 999}
    box = {"Control": {"TextBox": {"paragraphs": [foreign], "width": 900, "height": 900}}}
    data = convert(remark(box, "shown"))
    assert texts_in(data) == ["shown"] and quirebox.inspect(data)["section_details"][0]["all_text_boxes"] == 1


@pytest.mark.parametrize(
    "markdown, options, code, message",
    [
        ("---\n[\n---", {"preset": "Default"}, "PRESET_NOT_FOUND", "preset not found: Default"),
        ("---\n[\n---", {}, "MD_DECODE_FAILED", "line"),
        ('<!--hwpx {"Control":{"Rect":{"width":1}}}-->', {}, "MD_DECODE_FAILED", "missing field `height`"),
        (None, {}, "INPUT_TOO_LARGE", "file too large: 52428801 bytes exceeds 52428800 byte limit"),
    ],
)
def test_refusals(markdown, options, code, message):
    with pytest.raises(QuireboxError) as caught:
        quirebox.convert_md(markdown or "a" * 52_428_801, **options)
    assert caught.value.code == code and message in caught.value.message


# ---- Hostile texts

LONG = "a" * 100_000
BOX = f'<div><!--hwpx {json.dumps({"Control": {"TextBox": {"paragraphs": [], "width": 9, "height": 9}}})}-->'
HOSTILE = {  # with what the refusal says, or None for a result
    "quotes": (lambda: ">" * 100_000 + "a", "128 levels"),
    "lists": (lambda: "- " * 100_000 + "a", "128 levels"),
    "marks": (lambda: "*" * 100_000 + "a" + "*" * 100_000, "128 levels"),
    "brackets": (lambda: "[^" * 100_000 + "]" * 100_000, None),
    "lines with brackets": (lambda: "[a]\n" * 1_000_000, "empty lines would help"),
    "brackets and a definition": (lambda: "[a]: b\n\n" + "[" * 200_000 + "]" * 200_000, "steps to match"),
    "brackets around lines": (lambda: "![" * 200_000 + "\na" + "]" * 200_000, "steps to match"),
    "brackets that code hides": (lambda: "[a]: b\n\n" + "[`]`" * 100_000 + "`[`]" * 100_000, "steps to match"),
    "brackets that tags hide": (lambda: "[a]: b\n\n" + '[<a b=">]">' * 40_000 + '<a\n> b="[">]' * 40_000, "steps to match"),
    "many struck links in one list": (lambda: "- ~~[a](#b)~~\n" * 25_000, None),
    "many links around tags": (lambda: "[a]: b\n\n" + '1. [`Vec<T>` -> <img alt="c"> <표 1>](#d)\n' * 5000, None),
    "long code with arrows": (lambda: "[a]: b\n\n```\n" + "x[i->n] = y[i < 3];\n" * 10_000, None),
    "many links in one list": (lambda: "[a]: b\n\n" + "- [`c`](#d) ~~e~~ <b>[0, 1)</b>\n" * 15_000, None),
    "long code with links and tags": (lambda: "[a]: b\n\n- ```\n" + "  [<a href='b'>c</a>](d) ~/e\n" * 20_000, None),
    "a long table with links and tags": (lambda: "[a]: b\n\n|a\n|-\n" + "|[<img alt='b'> c](d) ~12\n" * 15_000, None),
    "a fence in a comment": (lambda: "<!--\n```\n-->\n" + "[a]\n" * 1_000_000, "empty lines would help"),
    "many brackets in one table": (lambda: "<table>\n" + "<tr><td>[a<br>b]: ~12\n" * 40_000, None),
    "tildes": (lambda: "~~a " * 100_000 + "a~~ " * 100_000, "steps to match"),
    "items and empty lines": (lambda: "- " * 250_000 + "a" + "\n" * 490_000, "nested lists"),
    "items in a quote": (lambda: "> 26. 3. 1. " + "1) " * 150_000 + "a" + "\r>" * 250_000, "nested lists"),
    "stairs of items": (lambda: "".join("\t" * 50 * i + "+ " * 100 + "a\n" for i in range(140)) + "\n" * 490_000, "nested lists"),
    "a long rule": (lambda: "- " * 300 + "\n\na" * 10_000, None),
    "dollars": (lambda: "$ _" * 100_000, None),
    "mended signs": (lambda: "가**(]:~<a" * 100_000, None),
    "surplus cells": (lambda: "|a\n|-\n" + "|`a`" * 100_000, "256 columns"),
    "tags without end": (lambda: "<div>" + '<a b="' * 100_000, None),
    "tables": (lambda: "<table><tr><td>" * 100_000 + "a", "nesting"),
    "boxes": (lambda: BOX * 1000 + "a" + "</div>" * 1000, "nesting"),
    "columns": (lambda: "|a" * 5000 + "\n" + "|-" * 5000 + "\n" + "|a\n" * 5000, "256 columns"),
    "columns beyond counting": (lambda: "|a\n|-\n" + "|a" * 65_537, "256 columns"),
    "short rows": (lambda: "|a" * 256 + "\n" + "|-" * 256 + "\n" + "|a\n" * 5000, "table cells"),
    "wide spans": (lambda: "<table><td colspan=65535>" + "<tr><td>" * 900, "bytes in"),
    "one link": (lambda: f"[a]: {LONG}\n\n" + "[a] " * 50_000, "bytes in"),
    "one picture": (lambda: f"[a]: b '{LONG}'\n\n" + "![a] " * 50_000, "bytes in"),
    "one note": (lambda: f"[^a]: b {LONG}\n\n" + "[^a] " * 50_000, "bytes in"),
    "one link in many looks": (lambda: "[" + "*a* " * 50_000 + f"]({LONG})", "bytes in"),
}


@pytest.mark.parametrize("name", HOSTILE)
def test_hostile_texts_end_soon(name):
    make, refusal = HOSTILE[name]
    try:
        convert(make())
        assert refusal is None
    except QuireboxError as error:
        assert refusal and refusal in error.message


def test_any_order_of_signs_makes_a_valid_document():
    signs = ["\n", "\n\n", "    ", "a", "- ", "1. ", "> ", "# ", "*", "`", "|", "|-|-|", "[^1]", "[^1]: ", "&noteDef0;"]
    signs += ["[", "](b)", "![", "$", "<table>", "<tr>", "<td rowspan=2>", "</td>", "</table>", "<li>", "<ol>", "</div>"]
    signs += [BOX, "</span>", '<span><!--hwpx {"Control":{"Endnote":{"paragraphs":[]}}}-->', "<hr>", "<br>"]
    signs += ['<div><!--hwpx {"Caption":{"side":"Top","gap":0,"paragraphs":[]}}-->']
    signs += ['<div><!--hwpx {"Control":{"Group":{"children":[],"width":9,"height":9}}}-->']
    signs += ['<div><!--hwpx {"Header":{"paragraphs":[],"apply_page_type":"Both"}}-->']
    for seed in range(200):
        chance = random.Random(seed)
        data = convert("".join(chance.choices(signs, k=40)))
        assert all(table["addressable"] for table in quirebox.outline(data)["outline"]["tables"]), seed
        convert(quirebox.to_md(data, mode="lossless")[0])
